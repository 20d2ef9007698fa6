#pragma once

#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/PriorityDucker.h"
#include "unit/objects/Recall.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

class cSendMatrix;

/// "Multi Priority Ducker": lowers what else a zone plays while one of its two priority inputs carries signal.
class cMultiPriorityDucker : public cUnitObject {
public:
    cMultiPriorityDucker(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                         const sRecall &Recall);
    ~cMultiPriorityDucker() override;

    /// The mixers are told when the ducking of a zone changes. The first is that of the inputs.
    void SetMixers(std::vector<cSendMatrix *> Mixers) { mMixers = std::move(Mixers); }

    /// The right member of a pair takes what the left one has; when there is no pair, it tells what it has. Call them
    /// before those of the mixers.
    void InputStereoChanged(UBYTE Pair);
    void ZoneStereoChanged(UBYTE Pair);

    /// How far a zone lowers an input now: 0 or less. What is no input asks as nPriorityDucker::NO_INPUT.
    GAIN GetDuckerDepth(UBYTE Input, UBYTE Zone) const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    static constexpr int MOST_CHANNELS = nMixer::MOST_MIXES;
    static constexpr int PRIORITIES = nPriorityDucker::PRIORITIES;

    /// An input's settings as they travel: gain words.
    enum eInputWord { eThreshold, eDepth, eRelease, NUMBER_OF_INPUT_WORDS };
    using tInputWords = UWORD[NUMBER_OF_INPUT_WORDS];
    using tPriorityInputs = UBYTE[PRIORITIES];

    /// The input itself, or the left half of its pair.
    UBYTE SpeakerOf(UBYTE Input) const;
    /// The left member speaks for a pair, and the right one is ignored. All are true when the value has changed.
    bool SetInputWord(int Input, int Word, UWORD Value);
    bool SetPriorityInputOfPair(int Zone, int Priority, UBYTE Input);
    bool SetPriorityInput(int Zone, int Priority, UBYTE Input);
    bool IsPriorityInput(UBYTE Input) const;
    void LinkMeter(UBYTE Input, bool Remove);
    void NewLevel(UBYTE Input, GAIN Level);
    void SetReduction(int Zone, int Priority, SWORD Reduction);

    const cMixerConfigurationBase &mConfiguration;
    const sRecall &mRecall;
    cStoredBlock mBlock;
    tInputWords *const mInputs;
    tPriorityInputs *const mZones;
    SWORD mReductions[MOST_CHANNELS][PRIORITIES] = {};
    std::vector<cSendMatrix *> mMixers;
};
