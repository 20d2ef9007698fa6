#pragma once

#include "model/protocol/EchoCanceller.h"
#include "unit/board/SPIDevice.h"
#include "unit/objects/Recall.h"

#include <array>
#include <deque>
#include <memory>

class cAECGangingNetObject;
class cAECNetObject;
class cNonVolatileStorageManager;

namespace AECHostCommunication {
/// Those that the module's FPGAs take.
enum eHostCommand : UBYTE {
    FAR_END_TRIM = 1,
    AGC_ON = 2,
    COMFORT_NOISE_LEVEL = 5,
    ADAPTIVE_FILTER_LEVEL = 6,
    ADAPTIVE_FILTER_ON = 9,
    GATE_ON = 10,
    NLP_ON = 18,
    NLP_LEVEL = 19,
    NOISE_REDUCTION_ON = 20,
    NOISE_REDUCTION_LEVEL = 21,
};
} // namespace AECHostCommunication

/// The channels of the echo canceller, and the way of their settings to the two FPGAs of the expansion module and of
/// the meters back. Under the poll lock.
class cAECController {
public:
    cAECController(cSPIMasterBase &SPIMaster, cNonVolatileStorageManager &Storage, const sRecall &Recall);
    ~cAECController();

    /// A command that still waits gets the new value, so no queue outgrows the settings. Gang also gives a setting of
    /// the far end to the channels with the same one.
    void AddCommandToQueue(UBYTE Channel, AECHostCommunication::eHostCommand Command, ULONG Value, bool Gang);
    /// Queues the settings of all channels again.
    void PushBatteryBackedSettings();
    /// For each channel the input that is its far end. A channel that joins others takes over what they have set for
    /// it.
    using tFarEnds = std::array<UBYTE, nEchoCanceller::CHANNELS>;
    void SetFarEndSources(const tFarEnds &Inputs);
    /// Each channel has its own, and none is an input.
    static tFarEnds NoFarEnds();
    /// Serves the FPGAs in turn: two commands out, all meters in.
    void TickEvent();

    ULONG GetMeter(UBYTE Channel, UBYTE Meter) const
    {
        return mMeterData.at(std::size_t(nEchoCanceller::PLACES_PER_CHANNEL * Channel + Meter));
    }
    const ULONG *GetMeterDataPointer() const { return mMeterData.data(); }

private:
    static constexpr int FPGAS = 2;
    static constexpr int CHANNELS_PER_FPGA = nEchoCanceller::CHANNELS / FPGAS;

    struct sHostCommand {
        AECHostCommunication::eHostCommand mCommand;
        /// Within its FPGA.
        UBYTE mChannel;
        ULONG mValue;
    };

    const sSPIDevice mModule;
    UBYTE mCurrentFPGA = 0;
    std::array<ULONG, nEchoCanceller::CHANNELS *nEchoCanceller::PLACES_PER_CHANNEL> mMeterData = {};
    std::deque<sHostCommand> mCommandQueue[FPGAS];
    tFarEnds mFarEndSource = NoFarEnds();
    std::unique_ptr<cAECGangingNetObject> mGangingObject;
    std::vector<std::unique_ptr<cAECNetObject>> mChannels;
};
