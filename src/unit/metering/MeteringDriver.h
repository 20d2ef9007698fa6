#pragma once

#include "base/Types.h"

#include <array>
#include <memory>

class cMeteringSources;

/// Where the meters of the DSP lie in the meter memory. Inputs and zones have a set of 64 words for each point.
enum eMeterWord : UWORD {
    INPUT_METERS = 0,
    MIC_MIXER_GATE_METERS = 640,
    MIC_MIXER_LEVEL_METERS = 704,
    ZONE_METERS = 768,
    SINGLE_METERS = 1408,
    FIRST_BAND_METERS = 1416,
    SECOND_BAND_METERS = 1447,
    NUMBER_OF_METER_WORDS = 1478,
};

/// Holds the raw meter words of the DSP and owns "Metering Sources", which publishes them. Without a DSP everything is
/// silent and nothing is reduced.
class cMeteringDriverBase {
public:
    using tMeterData = std::array<ULONG, NUMBER_OF_METER_WORDS>;
    static constexpr int NUMBER_OF_AEC_METERS = 48;

    cMeteringDriverBase(UBYTE NumberOfInputs, UBYTE NumberOfZones);
    ~cMeteringDriverBase();

    tMeterData &GetMeterData() { return mMeterData; }

    /// The words of the echo canceller; null without one.
    void SetMeterAECDataPointer(const ULONG *Words) { mAECWords = Words; }
    const ULONG *GetMeterAECDataPointer() const { return mAECWords; }

private:
    tMeterData mMeterData{};
    const ULONG *mAECWords = nullptr;
    std::unique_ptr<cMeteringSources> mSources;
};
