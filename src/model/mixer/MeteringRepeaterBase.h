#pragma once

#include "model/protocol/Metering.h"
#include "zunet/objects/NetObject.h"

#include <initializer_list>
#include <vector>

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
/// ballistics and peak. Subscribers hear every reading; those of this process that link with sync hear the next one,
/// and then only changes.
class cMeteringRepeaterBase : public cNetObject {
public:
    static constexpr UWORD NUMBER_OF_PARAMETERS = nMetering::OBJECT.mParameters;

    struct sMeteringData {
        SWORD mValue = GAIN_OFF;
        SWORD mPeak = GAIN_OFF;
        /// Measurements left before the peak follows the level again.
        UWORD mHoldCounter = 0;
        /// Every subscriber has heard this value and peak.
        bool mIsTold = false;
    };

    /// Unit path prefix: the unit's name and "/", or nothing for objects of this process.
    cMeteringRepeaterBase(const std::string &Name, const std::string &UnitPathPrefix, UBYTE NumberOfInputs,
                          UBYTE NumberOfMixes, bool Scan = false);
    ~cMeteringRepeaterBase() override { Unregister(); }

    /// Begins to take meters from the unit's metering sources, or ends it.
    void CreateAssignments(const std::string &MeteringSourcesPath, bool Remove, bool DataGram);
    /// The same for one block.
    void LinkBlock(const sRecordParameter &Block, const std::string &MeteringSourcesPath, bool Remove, bool DataGram);
    /// Informs nobody.
    void LoadDefaults();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    /// A derived class may keep them in memory of its own.
    sMeteringBallistics *mBallistics = &mOwnBallistics;

    /// Forgets the level of a meter that was not told for a while: it starts from silence. A peak that lasts for ever
    /// stays.
    void Restart(UWORD Method);

private:
    /// False when the block is short, or when so many messages wait that meters must not add to them.
    bool RepeatBlock(const cZuNetMessage &Message, std::initializer_list<sMeterGroup> Groups);
    void RepeatMeter(UWORD Method, SWORD Reading);
    void RepeatReduction(UWORD Method, SWORD Reading);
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
