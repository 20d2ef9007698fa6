#pragma once

#include "zunet/objects/NetObject.h"

#include <initializer_list>
#include <vector>

/// The meters that a metering repeater tells. That of input, mix, band or generator n is the named method + n. Each is
/// a level and its peak in 1/256 dB, a gain reduction only the level and a 0.
enum eMeteringMethod : UWORD {
    M_METERING_INPUT_POST_TRIM = 4104,
    M_METERING_INPUT_POST_PEQ = 4168,
    M_METERING_INPUT_POST_COMPRESSOR = 4232,
    M_METERING_INPUT_POST_DELAY = 4296,
    M_METERING_INPUT_PRE_FADER = 4360,
    M_METERING_INPUT_GATE_SIDE_CHAIN = 4424,
    M_METERING_INPUT_COMPRESSOR_SIDE_CHAIN = 4488,
    M_METERING_INPUT_GATE_REDUCTION = 4552,
    M_METERING_INPUT_COMPRESSOR_REDUCTION = 4616,
    M_METERING_INPUT_POST_FADER = 4680,
    M_METERING_MIX_POST_EXTERNAL_INPUT = 4744,
    M_METERING_MIX_POST_MATRIX = 4808,
    M_METERING_MIX_POST_PEQ = 4872,
    M_METERING_MIX_POST_GEQ = 4936,
    M_METERING_MIX_POST_COMPRESSOR = 5000,
    M_METERING_MIX_POST_FADER = 5064,
    M_METERING_MIX_POST_LIMITER = 5128,
    /// Nothing measures there.
    M_METERING_MIX_POST_INSERT = 5192,
    M_METERING_MIX_COMPRESSOR_SIDE_CHAIN = 5256,
    M_METERING_MIX_COMPRESSOR_REDUCTION = 5320,
    M_METERING_MIX_LIMITER_REDUCTION = 5384,
    M_METERING_SIGNAL_GENERATOR = 5448,
    M_METERING_ANALYSER_LEFT = 5456,
    M_METERING_ANALYSER_RIGHT = 5487,
    /// The larger level of each of the 31 bands, and a byte with the loudest band.
    M_METERING_ANALYSER = 5580,
    M_METERING_LOUDEST_BAND = 5581,
    M_METERING_SILENCE = 5584,
    M_METERING_ZERO = 5585,
    M_METERING_HIGHEST = 5586,
    /// Settings: see sMeteringBallistics.
    M_METERING_ATTACK = 5587,
    M_METERING_DECAY = 5588,
    M_METERING_PEAK_HOLD = 5589,
    /// Forgets the peaks.
    M_METERING_PEAK_RESET = 5590,
    /// The gain of each input's fader, from the mixer.
    M_METERING_INPUT_GAIN = 5591,
    /// Four for each channel of the echo canceller.
    M_METERING_ECHO_CANCELLER = 5655,
};

/// The points that users can pick for a meter.
enum eMeterType : UBYTE {
    eMeterInputPostTrim = 1,
    eMeterInputPostPEQ = 2,
    eMeterInputPostDelay = 4,
    eMeterZonePostPEQ = 11,
    eMeterZonePostFader = 14,
    eMeterZonePostLimiter = 18,
    eMeterSignalGenerator = 19,
    NUMBER_OF_METER_TYPES
};

/// The method that tells the meter at a point; 0, with an error trace, for an unknown type.
UWORD GetMeteringParameter(eMeterType Type, UBYTE Index);

/// How fast displayed levels follow measured ones, in steps for each measurement.
struct sMeteringBallistics {
    /// 32767 jumps to a higher level.
    GAIN mAttack = 40 * 256;
    /// -32767 jumps to a lower one.
    GAIN mDecay = -384;
    /// How many measurements a peak lasts; 0 for ever.
    UWORD mPeakHold = 25;
};

struct sMeterGroup;

/// Takes the blocks in which a unit publishes all its meters, and tells each meter as a parameter of its own, with
/// ballistics and peak.
class cMeteringRepeaterBase : public cNetObject {
public:
    static constexpr UWORD NUMBER_OF_PARAMETERS = 1607;

    struct sMeteringData {
        SWORD mValue = GAIN_OFF;
        SWORD mPeak = GAIN_OFF;
        /// Measurements left before the peak follows the level again.
        UWORD mHoldCounter = 0;
    };

    /// Unit path prefix: the unit's name and "/", or nothing for objects of this process.
    cMeteringRepeaterBase(const std::string &Name, const std::string &UnitPathPrefix, UBYTE NumberOfInputs,
                          UBYTE NumberOfMixes);
    ~cMeteringRepeaterBase() override { Unregister(); }

    /// Begins to take meters from the unit's metering sources, or ends it.
    void CreateAssignments(const std::string &MeteringSourcesPath, bool Remove, bool DataGram);
    /// Informs nobody.
    void LoadDefaults();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    /// A derived class may keep them in memory of its own.
    sMeteringBallistics *mBallistics = &mOwnBallistics;

private:
    /// False when the block is short, or when so many messages wait that meters must not add to them.
    bool RepeatBlock(const cZuNetMessage &Message, std::initializer_list<sMeterGroup> Groups);
    void RepeatMeter(UWORD Method, SWORD Reading);
    void RepeatPostFader(UBYTE Input, SWORD Reading);
    void RepeatAnalyser();
    void RampMeter(sMeteringData &Meter, SWORD Reading) const;
    void ResetPeaks();
    UWORD GetSetting(UWORD Method) const;
    void SetStatus(const cZuNetMessage &Message);
    void InformSettings();

    sMeteringData &MeterOf(UWORD Method) { return mMeters[std::size_t(Method - PARAMETER_BASE)]; }

    const UBYTE mNumberOfInputs;
    const UBYTE mNumberOfMixes;
    sMeteringBallistics mOwnBallistics;
    /// One for each parameter.
    std::vector<sMeteringData> mMeters;
    /// Since the last block of the mixes.
    SWORD mHighestReading = GAIN_OFF;
    GAIN mInputGains[64];
};
