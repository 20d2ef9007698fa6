#pragma once

#include "base/Fields.h"
#include "base/ZemUnitType.h"

#include <algorithm>
#include <span>

class QIODevice;
class cMixerConfigurationBase;
class cZuNetMessage;

/// Entries that messages and files carry interleaved: entry 0 of each run, then entry 1 of each, and so on.
struct sParallelRuns {
    int mFirst;
    int mRuns;
    int mLength;
    /// The first version of the file form that has them.
    UBYTE mSince = 1;
};

/// One flag for each item of a part of the unit. A new section has every flag set.
template <int tEntries>
struct sSceneSafeRecallFilter {
    static constexpr sParallelRuns ORDER[] = {{0, 1, tEntries}};

    sSceneSafeRecallFilter() { std::ranges::fill(mEntries, true); }

    bool &operator[](int Entry) { return mEntries[Entry]; }
    const bool &operator[](int Entry) const { return mEntries[Entry]; }

    bool mEntries[tEntries];
};

/// One input channel. What belongs to zone z is the named entry + z.
struct sInputSceneSafeRecallFilter : sSceneSafeRecallFilter<204> {
    enum eEntry {
        eTrim,
        eStereoImage,
        eGate,
        ePEQ,
        eCompressor,
        eDelay,
        eLevel,
        eMute,
        eNameAndColour,
        eInserts,
        eDirectOutput,
        eControlGroups,
        eZoneCrosspoints = 12,
        eZoneOns = 76,
        eZoneMutes = 140,
    };
    static constexpr sParallelRuns ORDER[] = {{0, 1, 12}, {12, 3, 64}};
};

/// One mix. What belongs to zone z, or to channel c of the echo canceller, is the named entry + z or + c.
struct sMixSceneSafeRecallFilter : sSceneSafeRecallFilter<302> {
    enum eEntry {
        ePriorityInputs,
        eInserts,
        ePEQ,
        eGEQ,
        eCompressor,
        eDelay,
        eLimiter,
        eLevel,
        eMute,
        eBalance,
        eNameAndColour,
        eSourceSelector,
        eControlGroups,
        eSpeakerProcessing,
        eZoneCrosspoints = 14,
        eZoneOns = 78,
        eZoneMutes = 142,
        eEchoCancellerSends = 206,
        eEchoCancellerOns = 238,
        eEchoCancellerMutes = 270,
    };
    static constexpr sParallelRuns ORDER[] = {{0, 1, 14}, {14, 3, 64}, {206, 3, 32, 2}};
};

struct sGroupSceneSafeRecallFilter : sSceneSafeRecallFilter<3> {
    enum eEntry { eLevel, eMute, eNameAndColour };
};

/// One preamp.
using sIOSceneSafeRecallFilter = sSceneSafeRecallFilter<1>;

/// The state of each wall controller.
struct sIPControllersSceneSafeRecallFilter : sSceneSafeRecallFilter<96> {
    enum eEntry { eRemo6 = 0, eRemo8 = 16, eRemo1 = 32 };
};

struct sGPIOControllerSceneSafeRecallFilter : sSceneSafeRecallFilter<16> {
    enum eEntry { eInputs = 0, eOutputs = 8 };
};

struct sChannelMapperSceneSafeRecallFilter : sSceneSafeRecallFilter<3> {
    enum eEntry { eInputPatch, eInsertPatch, eOutputPatch };
};

/// What the unit has once.
struct sOtherSceneSafeRecallFilter : sSceneSafeRecallFilter<36> {
    enum eEntry {
        eIOPort,
        eOutputPolarity,
        eAutoMicMixing,
        ePriorityInputs,
        /// No page shows entry 4.
        eFrontPanelBrightness = 5,
        eGPInputs = 6,
        eGPOutputs = 8,
        eLevelSensing = 10,
        eFrontPanelSwitches = 20,
        eFrontPanelLEDs = 28,
    };
    static constexpr sParallelRuns ORDER[] = {{0, 1, 5}, {5, 1, 1, 3}, {6, 1, 14}, {20, 2, 8, 3}};
};

/// The ambient noise compensation of each mix.
using sANCSceneSafeRecallFilter = sSceneSafeRecallFilter<64>;

/// The channels of the echo canceller.
struct sExpanderControlSceneSafeRecallFilter : sSceneSafeRecallFilter<64> {
    static constexpr sParallelRuns ORDER[] = {{0, 1, 64, 2}};
};

/// Which items of a unit the recall of a scene changes: those whose flag is set. The others are safe.
class cUnitSceneSafesOrRecallFilter {
public:
    static constexpr int NUMBER_OF_ENTRIES = 33139;
    static constexpr UBYTE VERSION = 3;

    void Reset() { *this = {}; }
    bool operator==(const cUnitSceneSafesOrRecallFilter &Other) const;
    /// Every flag is set.
    bool IsAsNew() const;
    /// All flags, one section behind the other.
    std::span<bool> Entries() { return {reinterpret_cast<bool *>(this), NUMBER_OF_ENTRIES}; }
    std::span<const bool> Entries() const { return {reinterpret_cast<const bool *>(this), NUMBER_OF_ENTRIES}; }

    /// Sets the flags of all that belongs to a zone, the sends into it included.
    void SetZone(int Zone, bool Flag);
    /// Zones from First to before End are new: of them a recall changes what it changes of all the others.
    void AddZones(int First, int End);
    /// The same for the inputs, sockets and controllers that only larger models than this one have.
    void AddWhatIsMissingOn(nZemUnitType::eZemUnitType Model);

    /// Both look only at what the configuration has: its zones, and of a stereo pair the left channel.
    bool AreAnyFiltersSet(const cMixerConfigurationBase &Configuration) const { return Has(true, Configuration); }
    bool AreAllFiltersSet(const cMixerConfigurationBase &Configuration) const { return !Has(false, Configuration); }

    static constexpr int GetMessageLength() { return NUMBER_OF_ENTRIES; }
    /// Both move the offset behind the filter. The message has its length already.
    void AddSceneSafesOrRecallFilterToZuNetMessage(cZuNetMessage &Message, int &Offset) const;
    /// False, with nothing changed, when the message does not hold all of it.
    bool GetSceneSafesOrRecallFilterFromZuNetMessage(const cZuNetMessage &Message, int &Offset);

    static void Fields(auto &Record, auto &Fields, UBYTE Version = VERSION)
    {
        const auto One = [&](auto &Section) {
            for (const sParallelRuns &Runs : std::remove_cvref_t<decltype(Section)>::ORDER) {
                for (int i = 0; Version >= Runs.mSince && i < Runs.mLength; ++i) {
                    for (int Run = 0; Run < Runs.mRuns; ++Run)
                        Fields.Field(Section.mEntries[Runs.mFirst + Run * Runs.mLength + i]);
                }
            }
        };
        const auto All = [&](auto &Sections) { std::ranges::for_each(Sections, One); };
        All(Record.mInputs);
        All(Record.mMixes);
        All(Record.mGroups);
        All(Record.mUnitMicPres);
        All(Record.mTetherMicPres);
        All(Record.mIOPortMicPres);
        One(Record.mIPControllers);
        All(Record.mGPIOControllers);
        One(Record.mChannelMapper);
        One(Record.mOther);
        One(Record.mANC);
        One(Record.mExpanderControl);
    }

    sInputSceneSafeRecallFilter mInputs[64];
    sMixSceneSafeRecallFilter mMixes[64];
    sGroupSceneSafeRecallFilter mGroups[32];
    sIOSceneSafeRecallFilter mUnitMicPres[12];
    sIOSceneSafeRecallFilter mTetherMicPres[128];
    sIOSceneSafeRecallFilter mIOPortMicPres[128];
    sIPControllersSceneSafeRecallFilter mIPControllers;
    sGPIOControllerSceneSafeRecallFilter mGPIOControllers[8];
    sChannelMapperSceneSafeRecallFilter mChannelMapper;
    sOtherSceneSafeRecallFilter mOther;
    sANCSceneSafeRecallFilter mANC;
    sExpanderControlSceneSafeRecallFilter mExpanderControl;

private:
    bool Has(bool Flag, const cMixerConfigurationBase &Configuration) const;
};

static_assert(sizeof(cUnitSceneSafesOrRecallFilter) == cUnitSceneSafesOrRecallFilter::NUMBER_OF_ENTRIES);

/// The form in scene files. Both trace what goes wrong and return false then. A filter that can't be read keeps its
/// flags; one with only a wrong last byte is taken.
bool operator<<(QIODevice &Device, const cUnitSceneSafesOrRecallFilter &Filter);
bool operator>>(QIODevice &Device, cUnitSceneSafesOrRecallFilter &Filter);
