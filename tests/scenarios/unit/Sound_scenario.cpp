// Edits, pairs, zones, ways and recalls in every order that random steps make. However one got there, the unit sounds
// as it does when it starts again, and a change leaves alone what is not its business.

#include "ErrorTraces.h"
#include "EverySetting.h"
#include "Stories.h"
#include "VelBoxTest.h"

#include "base/FormatText.h"
#include "base/UnitTypeNames.h"
#include "model/protocol/AmbientCompensator.h"
#include "model/protocol/AutoMicMixer.h"
#include "model/protocol/Compressor.h"
#include "model/protocol/Delay.h"
#include "model/protocol/DirectOutput.h"
#include "model/protocol/EmbeddedRecall.h"
#include "model/protocol/Gate.h"
#include "model/protocol/GraphicEQ.h"
#include "model/protocol/Limiter.h"
#include "model/protocol/MixMixer.h"
#include "model/protocol/ParametricEQ.h"
#include "model/protocol/PriorityDucker.h"
#include "model/protocol/Scenes.h"
#include "unit/dsp/FPGAMixProc.h"
#include "unit/midi/MIDITargets.h"

#include <QDir>

namespace {

/// The channels that stories are about: more would meet too seldom.
constexpr int CHANNELS = 6;

// The order counts. operator<< finds a step's text by its number below SET_INPUT, EditOf takes
// Kind - SET_INPUT as its row, and KindBetween draws from ranges. CHANGE_ALL comes first so that
// ranges from PAIR_INPUTS leave it out, and CHANGE_MODEL ends the transitions so that a range can
// stop just before it.
enum eKind {
    /// Every setting that the unit tells gets another value. That takes a second, so few stories have it.
    CHANGE_ALL,
    PAIR_INPUTS,
    PAIR_ZONES,
    // From two to eight zones: a value of 2 means four of them, a value of 4 means six.
    ZONES,
    // An odd value splits the zone's output into two to four ways, an even one ends that.
    WAYS,
    STORE,
    /// A preset recalls the other one, too.
    EMBED,
    RECALL,
    UNDO,
    /// A preset is recalled once or several times, and all of that undone.
    TRY_OUT,
    /// Two inputs for a zone's selector, and the choice between them.
    OFFER_SOURCES,
    SELECT_SOURCE,
    /// All that pages can copy from one input or zone to another.
    COPY_BLOCKS,
    /// As a library does, with what was copied last.
    LOAD_BLOCKS,
    RESET_BLOCKS,
    MIX_MICROPHONES,
    /// The next step comes within the fades.
    HURRY,
    BACK_UP,
    // Does nothing unless a BACK_UP came before it in the same story, on the same model.
    RESTORE,
    /// The settings move to a unit of another model, and the story goes on there.
    CHANGE_MODEL,
    // From here on, rows of EDITS.
    SET_INPUT,
    MUTE_INPUT,
    SET_ZONE,
    MUTE_ZONE,
    SET_SEND,
    SWITCH_SEND,
    FADE_SEND,
    SET_ZONE_SEND,
    SWITCH_ZONE_SEND,
    SET_GROUP,
    JOIN_GROUP,
    PRIORITY_INPUT,
    DIRECT_OUTPUT,
    SET_WAY,
    INVERT_WAY,
    KEY_COMPRESSOR,
    SET_GATE,
    SET_LIMITER,
    // Not a step, but the end for KindBetween and for the size check in EditOf.
    KINDS
};

// The numbers are drawn without regard to the kind, and Do brings them into range with remainders.
// So any combination is a step that can be played, also when RapidCheck shortens a story.
struct sStep {
    eKind mKind;
    /// A channel, a pair, a preset, or a sender and six times a zone.
    int mWhich;
    int mValue;
};
using tStory = std::vector<sStep>;

// How Do makes arguments of a step's value: a gain as a word, 0 or 1 as a byte, a channel as a
// byte, the plain value as a word, or a channel type and a channel as two bytes.
enum eForm { GAIN_WORD, FLAG, BYTE, TICKS, KEY };
struct sEdit {
    const char *mText;
    std::string mObject;
    UWORD mParameter;
    eForm mForm;
};

// Kind must be SET_INPUT or later, since it is the index into the rows. Which names both ends of a
// send: 20 is channel 2 and zone 3, as 20 % 6 = 2 and 20 / 6 = 3. Edits of one channel use the
// first part only, and groups and ways are chosen by the second.
sEdit EditOf(eKind Kind, int Which)
{
    const int Channel = Which % CHANNELS, Zone = Which / CHANNELS % CHANNELS;
    const std::string Mixer = nMixer::OBJECT.mName, MixMixer = nMixMixer::OBJECT.mName;
    // Made anew in each call because the names and ids depend on Which. The rows stand in the
    // order of eKind.
    const sEdit EDITS[] = {
        {"set input", Mixer, nMixer::INPUT_LEVEL[Channel].mId, GAIN_WORD},
        {"mute input", Mixer, nMixer::INPUT_MUTE[Channel].mId, FLAG},
        {"set zone", Mixer, nMixer::ZONE_LEVEL[Channel].mId, GAIN_WORD},
        {"mute zone", Mixer, nMixer::ZONE_MUTE[Channel].mId, FLAG},
        {"set send", Mixer, nMixer::SENDS.mLevel[Channel][Zone].mId, GAIN_WORD},
        {"switch send", Mixer, nMixer::SENDS.mOn[Channel][Zone].mId, FLAG},
        {"fade send", Mixer, nMixer::SENDS.mFadeTime[Channel][Zone].mId, TICKS},
        {"set zone send", MixMixer, nMixMixer::SENDS.mLevel[Channel][Zone].mId, GAIN_WORD},
        {"switch zone send", MixMixer, nMixMixer::SENDS.mOn[Channel][Zone].mId, FLAG},
        {"set group", Mixer, nMixer::GROUP_LEVEL[Zone].mId, GAIN_WORD},
        {"join group", Mixer, nMixer::INPUT_IN_GROUP[Channel][Zone].mId, FLAG},
        {"priority input", nPriorityDucker::OBJECT.mName, nPriorityDucker::PRIORITY_INPUT[0][Channel].mId, BYTE},
        {"direct output", nDirectOutput::OF_INPUT.Name(Channel), nDirectOutput::TRIM.mId, GAIN_WORD},
        {"set way", nXOverLevels::OF_ZONE.Name(Channel), nXOverLevels::LEVEL[Zone % 2].mId, GAIN_WORD},
        {"invert way", nXOverLevels::OF_ZONE.Name(Channel), nXOverLevels::POLARITY[Zone % 2].mId, FLAG},
        {"key compressor", nSideChain::SOURCE_OF_COMPRESSOR.mOfInput.Intermediate(Channel), nSideChain::SOURCE.mId,
         KEY},
        {"set gate", nGate::OF_INPUT.Intermediate(Channel), nGate::THRESHOLD.mId, GAIN_WORD},
        {"set limiter", nLimiter::BLOCKS.mOfZone.Intermediate(Channel), nLimiter::THRESHOLD.mId, GAIN_WORD},
    };
    // Finds a row too few or too many, but not two rows in the wrong order.
    static_assert(std::size(EDITS) == KINDS - SET_INPUT);
    return EDITS[Kind - SET_INPUT];
}

// RapidCheck prints a failing story with this, so that it can be copied into the list of stories
// below. The text of a row does not depend on the channel, so EditOf may get 0 here.
std::ostream &operator<<(std::ostream &Out, const sStep &Step)
{
    constexpr const char *TEXTS[] = {"change all",      "pair inputs",   "pair zones",  "zones",       "ways",
                                     "store",           "embed",         "recall",      "undo",        "try out",
                                     "offer sources",   "select source", "copy blocks", "load blocks", "reset blocks",
                                     "mix microphones", "hurry",         "back up",     "restore",     "change model"};
    static_assert(std::size(TEXTS) == SET_INPUT);
    return Out << (Step.mKind < SET_INPUT ? TEXTS[Step.mKind] : EditOf(Step.mKind, 0).mText) << ' ' << Step.mWhich
               << ' ' << Step.mValue;
}

// End itself is not drawn. RapidCheck shrinks towards First.
rc::Gen<eKind> KindBetween(eKind First, eKind End)
{
    return rc::gen::cast<eKind>(rc::gen::inRange(int(First), int(End)));
}

rc::Gen<sStep> AnyStep(const rc::Gen<eKind> &Kind)
{
    // A short story has steps of all kinds, too: RapidCheck would begin with the first ones only.
    return rc::gen::resize(rc::kNominalSize, rc::gen::construct<sStep>(Kind, rc::gen::inRange(0, CHANNELS * CHANNELS),
                                                                       rc::gen::inRange(0, 40)));
}

/// Where the DSP is meant to differ after a start, and between the halves of a pair.
bool IsMeantToDiffer(int Processor, ULONG Address, const cMixerConfigurationBase &Configuration)
{
    // Inputs have blocks of 128 words and mixes blocks of 256, both below FLAGS. From FLAGS on, a
    // mix has a single word each. So input address 0x182 is word 2 of input 3, and mix address
    // 0xA10 belongs to mix 10.
    constexpr ULONG FLAGS = 0x4000, MIC_MIXER_OUTPUT = 2;
    // The gates of the mic mixer begin anew.
    if (Processor == PROCESSOR_INPUT)
        return Address < FLAGS && Address % 128 == MIC_MIXER_OUTPUT;
    // A way has no side chain, and a mix that is neither zone nor way is not heard.
    if (Processor == PROCESSOR_MIX && Address >= FLAGS)
        return Address >= FLAGS + Configuration.GetNumberOfZones();
    // The ways come after the zones. The mix number for the first way of a zone one past the last
    // is thus the first mix that is in no use.
    if (Processor == PROCESSOR_MIX)
        return int(Address / 256) >= Configuration.GetMixNumberForXOver(Configuration.GetNumberOfZones(), 0);
    // The monitor is left out altogether; what is left of the other processors has to be the same.
    return Processor == PROCESSOR_MONITOR;
}

// Keeps the words as its base does and also counts the commands. The count shows writes that put
// the same word again, which a comparison of memories cannot.
class cCountingDSP : public cDSPMemory {
public:
    using cDSPMemory::cDSPMemory;

    // One command counts once, however many words it carries.
    void SetDSPCommand(eFPGAProcessors Processor, ULONG Address, const ULONG *Words, UBYTE Count) override
    {
        ++mCommands;
        cDSPMemory::SetDSPCommand(Processor, Address, Words, Count);
    }

    // Never set back, so whoever wants a number of writes takes the difference of two readings.
    int mCommands = 0;
};

// A test fixture that is made as a plain object, so that one of them can play many stories. Play
// begins each from an empty folder, lets Do carry out the steps, and gathers in mComplaints what
// the checks find.
class cStoryteller : public cVelBoxTest {
public:
    // The driver has to be in the hardware before the first StartUnit hands that to a unit.
    cStoryteller() { mHardware.mFDSPDriver = mDSP; }

    // GoogleTest demands a body from each fixture. An empty one lets TellStoriesOf and the list of
    // stories create this class themselves.
    void TestBody() override { }

    /// Plays a story and tells what is wrong with the unit; empty for nothing.
    std::string Play(const tStory &Story)
    {
        // The unit of the last story is stopped before its folders go, lest it write into them
        // again.
        Stop();
        for (const char *Model : UNIT_MODEL_NAMES)
            QDir(mFolder.filePath(Model)).removeRecursively();
        // The last story may have ended on another model.
        mModel = FIRST_MODEL;
        StartUnit();
        mComplaints.clear();
        ForgetFiles();
        Begin();
        for (const sStep &Step : Story) {
            Do(Step);
            if (Step.mKind != HURRY)
                Settle();
        }
        // A story may be empty or end with HURRY, and the checks need a unit at rest.
        Settle();
        CheckSelectors();
        CheckRecallInForce();
        // Reading all that the unit tells is worth the time only if a step has changed all of it.
        const bool IsAboutAll = std::ranges::find(Story, CHANGE_ALL, &sStep::mKind) != Story.end();
        // Read before CheckRestart, which replaces the unit whose settings these are.
        const tToldState Told = IsAboutAll ? cWitness().mState : tToldState();
        CheckRestart();
        if (IsAboutAll)
            mComplaints += cEverySetting(mModel, Now()).Differences(Told, cWitness().mState);
        return mComplaints;
    }

private:
    /// What a recall must not touch in a zone.
    struct sZone {
        GAIN mLevel;
        bool mMute;
        std::string mName;
        // The sends from the first six inputs and the first six zones by turns, each with its
        // gain, whether it is on, and whether it is muted.
        std::vector<std::tuple<GAIN, bool, bool>> mSends;
        bool operator==(const sZone &) const = default;
    };

    // What BackUp has downloaded, and the DSP's words at that time, which a restore has to bring
    // back.
    struct sBackup {
        cMixerConfiguration mConfiguration;
        std::vector<std::vector<int>> mReplies;
        cDSPMemory::tWords mWords;
    };

    // The configuration in force, which changes with the unit. Code that needs the one from before
    // a change makes a copy first.
    const cMixerConfigurationBase &Now() { return mUnit->GetAudioCore().GetMixerConfiguration(); }

    // The folder has the model's name, so a second start of the same model finds the settings of
    // the first.
    void StartUnit() { Start(mModel, UNIT_MODEL_NAMES[mModel]); }

    // Presets, backup and copied blocks belong to one unit's files. If they outlived these, later
    // steps would recall presets that the unit has not got.
    void ForgetFiles()
    {
        mStored.clear();
        mIsEmbedded = false;
        mBackup.reset();
        mLibrary.clear();
    }

    /// Until fades have ended. A noise compensator hears a silent room, and turns its zone down as far as it may.
    void Settle()
    {
        WaitForLinks();
        Tick(30);
        WaitForLinks();
        // Before is empty at first, so there is at least one round. The loop ends when three ticks
        // have left all zone levels as they were.
        for (std::vector<GAIN> Before; Before != ZoneLevels(); Tick(3))
            Before = ZoneLevels();
    }

    std::vector<GAIN> ZoneLevels()
    {
        const cMixer &Mixer = mUnit->GetAudioCore().GetMIDITargets().mMixer;
        std::vector<GAIN> Levels;
        for (int Zone = 0; Zone < Now().GetNumberOfZones(); ++Zone)
            Levels.push_back(Mixer.GetLevel(cMixer::eZone, Zone));
        return Levels;
    }

    // For objects that may be missing: the edit is then left out without a complaint. Send is for
    // those that have to be there.
    template <class... tValues>
    void Edit(const std::string &Object, UWORD Parameter, const tValues &...Values)
    {
        // Right halves and zones that are not there have no intermediates.
        if (mClient.Find(Object) != INVALID_HANDLE)
            Send(Object, Parameter, Values...);
    }

    /// Everything is heard, each at a level of its own.
    void Begin()
    {
        // A new unit may have another number of zones, but the steps below need six.
        cMixerConfiguration Zones(Now());
        Zones.SetNumberOfZones(CHANNELS);
        Configure(Zones);
        for (int Channel = 0; Channel < CHANNELS; ++Channel) {
            // The values stay below those that Do takes for "off". Channel 5 gets 0x7B00 as an
            // input, 0x7600 as a zone and 0x7A00 in its sends, so a mix-up of channels shows in
            // the words.
            Do({SET_INPUT, Channel, Channel});
            Do({SET_ZONE, Channel, 2 * Channel});
            for (int Zone = 0; Zone < CHANNELS; ++Zone) {
                Do({SET_SEND, Channel + CHANNELS * Zone, 1 + Channel});
                Do({SWITCH_SEND, Channel + CHANNELS * Zone, 1});
            }
        }
        Settle();
    }

    // Plays one step, without waiting for its fades unless the step itself has to compare
    // something. Kinds with a case of their own return from it; the rest go on to the table of
    // edits at the end.
    void Do(const sStep &Step)
    {
        const auto [Kind, Which, Value] = Step;
        const int Channel = Which % CHANNELS, From = Value % CHANNELS;
        // The steps that pair, add zones or split ways change this copy, and Reconfigure decides
        // whether it is a valid one.
        cMixerConfiguration Wanted(Now());
        switch (Kind) {
        case PAIR_INPUTS:
            Wanted.SetInputPairStereo(UBYTE(Which % 3), Value % 2);
            return Reconfigure(Wanted);
        case PAIR_ZONES:
            Wanted.SetZonePairStereo(UBYTE(Which % 3), Value % 2);
            return Reconfigure(Wanted);
        case ZONES:
            Wanted.SetNumberOfZones(UBYTE(2 + Value % 7));
            return Reconfigure(Wanted);
        case WAYS:
            Wanted.SetXOverWays(UBYTE(Which % 4), UBYTE(Value % 2 ? 2 + Value % 3 : 0));
            return Reconfigure(Wanted);
        case STORE:
            // Recall needs the number of zones at this moment to know which zones the preset does
            // not have. Storing again replaces it.
            mStored.insert_or_assign(Which % 2, Now().GetNumberOfZones());
            return Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(Which % 2));
        case EMBED: {
            // A preset that embeds one which was never stored would have nothing to recall.
            if (!mStored.contains(0) || !mStored.contains(1))
                return;
            // From now on Recall reckons with the zones of both presets, as either may bring in
            // the other.
            mIsEmbedded = true;
            // Names go out with their final zero, hence one more than strlen counts.
            const auto Terminated = [](const char *Text) { return std::span(Text, std::strlen(Text) + 1); };
            Send(nEmbeddedRecall::OBJECT.mName, nEmbeddedRecall::M_SET, UWORD(1 - Which % 2), UWORD(Value),
                 Terminated(nEmbeddedRecall::LOCAL_UNIT));
            return Send(nScenes::OBJECT.mName, M_SCENE_ADD_OBJECT, UWORD(Which % 2),
                        Terminated(nEmbeddedRecall::OBJECT.mName));
        }
        case RECALL:
            return Recall(P_SCENE_RECALL, Which % 2);
        case UNDO:
            return Recall(M_SCENE_UNDO_RECALL, BEFORE_RECALL);
        case TRY_OUT: {
            if (!mStored.contains(Which % 2))
                return;
            // After an edit a recall is none that is repeated.
            Edit(nMixer::OBJECT.mName, nMixer::GROUP_LEVEL[CHANNELS].mId, UWORD(0x7000 + ++mTrials));
            Settle();
            // Taken after the edit above and before the first recall: this is the state that the
            // undo must bring back.
            const auto Words = mDSPWords;
            // One to three recalls: a value of 2 makes three.
            for (int Times = 0; Times <= Value % 3; ++Times)
                Recall(P_SCENE_RECALL, Which % 2);
            // A single undo, also after three recalls. It must lead back to before the first of
            // them, not to before the last.
            Recall(M_SCENE_UNDO_RECALL, BEFORE_RECALL);
            return CompareAll("undone", Words, mDSPWords);
        }
        case OFFER_SOURCES: {
            nSourceSelector::sSource Sources[nSourceSelector::MOST_SOURCES];
            // The second input is one to four further on, counted round six, so the two are never
            // the same. A value of 38 offers inputs 2 and 5: 38 % 6 = 2, and (38 + 1 + 2) % 6 = 5.
            Sources[0] = {1, nSourceSelector::INPUT_SOURCE, UWORD(Value % CHANNELS)};
            Sources[1] = {1, nSourceSelector::INPUT_SOURCE, UWORD((Value + 1 + Value / CHANNELS % 4) % CHANNELS)};
            Edit(nSourceSelector::OF_ZONE.Name(Which % CHANNELS), nSourceSelector::SOURCES.mId, Sources);
            return Edit(nSourceSelector::OF_ZONE.Name(Which % CHANNELS), nSourceSelector::OFF_FADE_TIME.mId,
                        UWORD(Value));
        }
        case SELECT_SOURCE:
            return Edit(nSourceSelector::OF_ZONE.Name(Which % CHANNELS), nSourceSelector::CURRENT_SOURCE.mId,
                        UBYTE(Value % 2));
        case COPY_BLOCKS:
            return ForEachBlock([&](const sBlock &Block, eAudioChannelType Type) {
                if (!IsShown(Type, From))
                    return;
                const auto Store = Status(Block.Name(From));
                // Kept for later LOAD_BLOCKS steps. If the source is not shown, the block copied
                // before it stays.
                mLibrary[Block.mPrefix].assign(Store.begin(), Store.end());
                Load(Block, Type, Channel);
            });
        case LOAD_BLOCKS:
            return ForEachBlock([&](const sBlock &Block, eAudioChannelType Type) { Load(Block, Type, Channel); });
        case RESET_BLOCKS:
            return ForEachBlock([&](const sBlock &Block, eAudioChannelType Type) {
                SendToBlock(Block, Type, Channel, M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
            });
        case MIX_MICROPHONES: {
            // As many slots as the unit has inputs, and all empty but for those filled below.
            std::vector<UBYTE> Slots(Now().GetNumberOfInputs(), nAutoMicMixer::EMPTY_SLOT);
            for (UBYTE Input = 0; Input < CHANNELS; ++Input) {
                // Each bit of the value puts one input into the mixer: 7 stands for inputs 0, 1
                // and 2. Which moves them all on by as many slots, round the end.
                if (Value >> Input & 1)
                    Slots[std::size_t(Input + Which) % Slots.size()] = Input;
            }
            return Edit(nAutoMicMixer::OBJECT.mName, nAutoMicMixer::SLOTS.mId, std::span(Slots));
        }
        case HURRY:
            return Tick(1 + Value % 10);
        case BACK_UP:
            mBackup.emplace(BackUp());
            return;
        case RESTORE:
            if (!mBackup)
                return;
            Restore(*mBackup);
            // The steps since the backup must leave no trace in the DSP.
            return CompareAll("restored", mBackup->mWords, mDSPWords);
        case CHANGE_MODEL:
            // One of three models that follow each other in the enumeration. It may be the present
            // one, and then ChangeModel does nothing.
            return ChangeModel(nZemUnitType::eZemUnitType(nZemUnitType::ZEM_64_VARROW + Which % 3));
        case CHANGE_ALL: {
            // Some settings get the names of other zones.
            if (Now().GetNumberOfZones() < CHANNELS)
                return;
            cWitness Editor;
            return cEverySetting(mModel, Now())
                .Change(
                    Editor, 1, [] {}, [this] { Settle(); });
        }
        default:
            break;
        }
        // Pages show neither right halves nor zones that are not there.
        if (((Kind == SET_ZONE || Kind == MUTE_ZONE) && Channel >= Now().GetNumberOfZones()) ||
            (Kind == DIRECT_OUTPUT && Now().IsInputStereoRight(Channel)))
            return;
        // Only kinds from SET_INPUT on get here, as EditOf demands.
        const sEdit Target = EditOf(Kind, Which);
        // Every eighth value, such as 7 or 39, is "off". The others go down from 0x8000 in steps
        // of 0x100, so 38 gives 0x5A00. The casts decide how many bytes are sent, so they have to
        // fit the parameter.
        if (Target.mForm == GAIN_WORD)
            Edit(Target.mObject, Target.mParameter, UWORD(Value % 8 == 7 ? 0 : 0x8000 - 0x100 * Value));
        else if (Target.mForm == TICKS)
            Edit(Target.mObject, Target.mParameter, UWORD(Value));
        else if (Target.mForm == KEY)
            Edit(Target.mObject, Target.mParameter, UBYTE(INPUT_CHANNEL), UBYTE(Value % CHANNELS));
        else
            Edit(Target.mObject, Target.mParameter, UBYTE(Target.mForm == FLAG ? Value % 2 : Value % CHANNELS));
    }

    static void ForEachBlock(const std::function<void(const sBlock &, eAudioChannelType)> &Visit)
    {
        for (const sBlocks &Blocks :
             {nDelay::BLOCKS, sBlocks{.mOfInput = nGate::OF_INPUT}, sBlocks{.mOfInput = nSideChain::FILTER_OF_GATE},
              nCompressor::BLOCKS, nParametricEQ::BLOCKS, nGraphicEQ::BLOCKS, nParametricEQ::SECOND_BLOCKS,
              nLimiter::BLOCKS, sBlocks{.mOfZone = nSourceSelector::OF_ZONE},
              sBlocks{.mOfZone = nAmbientCompensator::OF_ZONE}}) {
            // Entries that name only inputs or only zones have no prefix on the other side, and
            // are visited on one side only.
            if (Blocks.mOfInput.mPrefix)
                Visit(Blocks.mOfInput, INPUT_CHANNEL);
            if (Blocks.mOfZone.mPrefix)
                Visit(Blocks.mOfZone, ZONE_CHANNEL);
        }
    }

    // A right half has no page of its own. A zone must also be there, since stories speak of six
    // and the unit may have only two.
    bool IsShown(eAudioChannelType Type, int Channel)
    {
        return Type == INPUT_CHANNEL ? !Now().IsInputStereoRight(Channel)
                                     : Channel < Now().GetNumberOfZones() && !Now().IsZoneStereoRight(Channel);
    }

    void Load(const sBlock &Block, eAudioChannelType Type, int Channel)
    {
        // Before the first copy there is nothing in the library, and the step has no effect.
        if (const auto Entry = mLibrary.find(Block.mPrefix); Entry != mLibrary.end())
            SendToBlock(Block, Type, Channel, M_ALL_SET_CURRENT_STORE, std::span(std::as_const(Entry->second)));
    }

    /// As pages do: to what they show, and to both halves of a pair.
    template <class... tValues>
    void SendToBlock(const sBlock &Block, eAudioChannelType Type, int Channel, UWORD Method, const tValues &...Values)
    {
        if (!IsShown(Type, Channel))
            return;
        Send(Block.Name(Channel), Method, Values...);
        // IsShown has turned right halves away, so Channel is the left one here and Channel + 1
        // its partner.
        if (Type == INPUT_CHANNEL ? Now().IsInputPairStereo(Channel / 2) : Now().IsZonePairStereo(Channel / 2))
            Send(Block.Name(Channel + 1), Method, Values...);
    }

    void Reconfigure(cMixerConfiguration &Wanted)
    {
        // The zones of a pair need the same ways, but a WAYS step sets only one zone. The left
        // one's ways go to the right one: for pair 1 from zone 2 to zone 3.
        for (int Pair = 0; Pair < Wanted.GetNumberOfMixes() / 2; ++Pair) {
            if (Wanted.GetZonePairFlag(Pair))
                Wanted.SetXOverWays(UBYTE(2 * Pair + 1), Wanted.GetXOverWays(2 * Pair));
        }
        // Random steps also ask for more than the unit has. Such a wish is dropped, and the story
        // goes on.
        if (!Wanted.IsConfigValid())
            return;
        // Copies, because both the configuration and the words change under Configure.
        const cMixerConfiguration Before(Now());
        const auto Words = mDSPWords;
        Configure(Wanted);
        Settle();
        for (int Pair = 0; Pair < CHANNELS / 2; ++Pair) {
            // Only a pair that has really been parted is compared. With another number of zones
            // the pair may have gone altogether, and its mixes may serve something else.
            if (Before.IsZonePairStereo(Pair) && !Now().IsZonePairStereo(Pair) &&
                Now().GetNumberOfZones() == Before.GetNumberOfZones())
                CheckParted(PROCESSOR_MIX, 256 * (2 * Pair + 1), 256, MIX_DIRECT_OUT, Words);
            // The first two words of an input's block are left out. For pair 1 the comparison runs
            // from 128 * 3 + 2 = 386 to 511.
            if (Before.IsInputPairStereo(Pair) && !Now().IsInputPairStereo(Pair))
                CheckParted(PROCESSOR_INPUT, 128 * (2 * Pair + 1) + 2, 126, 0, Words);
        }
    }

    /// The right half of a pair that has ended sounds as before, but for a zone's balance.
    void CheckParted(int Processor, int First, int Count, int Except, const cDSPMemory::tWords &Before)
    {
        // Except counts from First, not from the start of the block: the 0 for inputs is word 2.
        for (int Offset = 0; Offset < Count; ++Offset) {
            const std::pair<int, ULONG> Place{Processor, ULONG(First + Offset)};
            if (Offset != Except && !IsMeantToDiffer(Processor, Place.second, Now()))
                Compare("parted", Place, Before, mDSPWords);
        }
    }

    void Recall(UWORD Method, int Preset)
    {
        // This also skips an undo before any recall, since BEFORE_RECALL gets its entry only from
        // a recall.
        if (!mStored.contains(Preset))
            return;
        Settle();
        const int Zones = Now().GetNumberOfZones();
        // The right half of a pair sounds as its left one, which is recalled.
        const int Stored =
            mIsEmbedded && Preset != BEFORE_RECALL ? std::max(mStored.at(0), mStored.at(1)) : mStored.at(Preset);
        // Stored is also the index of the first zone that the preset lacks. If that is a right
        // half, its left one is in the preset and the check begins one later: with three zones
        // stored and zones 2 and 3 paired, at zone 4.
        const int Known = Stored + Now().IsZoneStereoRight(Stored);
        std::vector<sZone> Before;
        for (int Zone = Known; Zone < Zones; ++Zone)
            Before.push_back(StateOf(Zone));
        if (Method == P_SCENE_RECALL) {
            // An undo goes back to the state before this recall, which knew all zones that are
            // there now. Zones added afterwards are the ones that it must leave alone.
            mStored.insert_or_assign(BEFORE_RECALL, Zones);
            Send(nScenes::OBJECT.mName, Method, UWORD(Preset));
        } else {
            Send(nScenes::OBJECT.mName, Method);
        }
        Settle();
        for (int Zone = Known; Zone < Zones; ++Zone) {
            if (StateOf(Zone) != Before[std::size_t(Zone - Known)])
                mComplaints += FormatText("a recall changes zone %d, which it does not have\n", Zone + 1);
        }
    }

    sBackup BackUp()
    {
        Settle();
        // So that only replies to the download are collected.
        mClient.mMessages.clear();
        Send(nScenes::OBJECT.mName, M_SCENE_DOWNLOAD, CURRENT_SETTINGS_SCENE);
        Settle();
        return {cMixerConfiguration(Now()), mClient.Received(M_REPLY_OK), mDSPWords};
    }

    void Restore(const sBackup &Backup)
    {
        // The configuration goes first, since the settings uploaded next are for its channels and
        // zones.
        Configure(Backup.mConfiguration, true);
        Settle();
        Send(nScenes::OBJECT.mName, M_SCENE_UPLOAD_START, CURRENT_SETTINGS_SCENE);
        // The first reply was the router's, that it has found the scene manager.
        for (const std::vector<int> &Part : std::span(Backup.mReplies).subspan(1)) {
            // The client keeps what it receives as ints, but the upload has to send single bytes.
            const std::vector<UBYTE> Bytes(Part.begin(), Part.end());
            Send(nScenes::OBJECT.mName, M_SCENE_UPLOAD, std::span(Bytes));
        }
        Settle();
    }

    /// One that had other settings before sounds as a new one, also where zones are added later.
    void ChangeModel(nZemUnitType::eZemUnitType Model)
    {
        // The present configuration is fitted into one of the new model's size, and only then can
        // one tell whether it is valid there.
        const UBYTE Channels = cAudioCoreDM::NumberOfChannels(Model);
        cMixerConfiguration Configuration(Channels, Channels);
        Configuration = Now();
        if (Model == mModel || !Configuration.IsConfigValid())
            return;
        const sBackup Here = BackUp();
        const sBackup Backup{Configuration, Here.mReplies, {}};
        // The presets stay behind in the other model's folder. The backup goes too, so RESTORE
        // needs a new one.
        ForgetFiles();
        mModel = Model;

        // Done once in an empty folder and once in the model's own, with the same steps, so that
        // any difference comes from what the folder held before. It ends with eight zones, more
        // than the backup may have.
        const auto RestoreAndAddZones = [&] {
            Restore(Backup);
            cMixerConfiguration Zones(Channels, Channels);
            Zones.SetNumberOfZones(CHANNELS + 2);
            Configure(Zones);
            Settle();
        };

        Stop();
        Start(Model, "New");
        RestoreAndAddZones();
        const auto Words = mDSPWords;
        Stop();
        // Removed once the unit has stopped, so that the next change of model finds it empty
        // again.
        QDir(mFolder.filePath("New")).removeRecursively();
        StartUnit();
        RestoreAndAddZones();
        CompareAll("in a used unit", Words, mDSPWords);
    }

    sZone StateOf(int Zone)
    {
        const sMIDITargets Unit = mUnit->GetAudioCore().GetMIDITargets();
        sZone State{Unit.mMixer.GetLevel(cMixer::eZone, Zone),
                    Unit.mMixer.IsMuted(cMixer::eZone, Zone),
                    Unit.mNames[int(eStripKind::eZone)]->GetChannelName(UBYTE(Zone)),
                    {}};
        // The gain that a send is heading for, so that a fade on its way does not count as a
        // change.
        const auto Add = [&](const sSend &Send) {
            State.mSends.emplace_back(Send.mGain.mTarget, Send.mOn, Send.mMute);
        };
        for (int Sender = 0; Sender < CHANNELS; ++Sender) {
            Add(Unit.mMixer.GetSend(Sender, Zone));
            Add(mUnit->GetAudioCore().GetMixMixer().GetSend(Sender, Zone));
        }
        return State;
    }

    /// What a selector shows as current is heard.
    void CheckSelectors()
    {
        using namespace nSourceSelector;
        const cMixer &Mixer = mUnit->GetAudioCore().GetMIDITargets().mMixer;
        for (int Zone = 0; Zone < std::min<int>(CHANNELS, Now().GetNumberOfZones()); ++Zone) {
            const auto List = Status(OF_ZONE.Name(Zone));
            const int Current = mUnit->GetAudioCore().GetSourceSelector(Zone).CurrentSource();
            const bool HasSources = mUnit->GetAudioCore().GetSourceSelector(Zone).NumberOfSources() > 0;
            // The selector's status has four bytes for each source, and the input is read from
            // byte 4 for the first and byte 8 for the second. NO_SOURCE is ruled out before it can
            // become an index. Right halves are skipped.
            if (HasSources && Current != NO_SOURCE && !Now().IsZoneStereoRight(Zone) &&
                Mixer.GetSend(List.at(std::size_t(4 + 4 * Current)), Zone).mGain.mTarget == GAIN_OFF)
                mComplaints += FormatText("zone %d shows source %d, which is not heard\n", Zone + 1, Current + 1);
        }
    }

    /// Whoever recalls what plays already hears nothing of it.
    void CheckRecallInForce()
    {
        // Stories use presets 0 and 1 only, so this one overwrites none of theirs.
        constexpr UWORD PRESET = 2;
        Send(nScenes::OBJECT.mName, M_SCENE_STORE, PRESET);
        Settle();
        const int Before = mDSP->mCommands;
        Send(nScenes::OBJECT.mName, P_SCENE_RECALL, PRESET);
        Settle();
        if (mDSP->mCommands != Before)
            mComplaints += FormatText("a recall of what is in force writes %d times\n", mDSP->mCommands - Before);
    }

    void CheckRestart()
    {
        // A copy, as the new unit writes into the same mDSPWords.
        const auto Words = mDSPWords;
        Stop();
        StartUnit();
        Settle();
        CompareAll("started again", Words, mDSPWords);
    }

    void CompareAll(const char *When, const cDSPMemory::tWords &Before, const cDSPMemory::tWords &After)
    {
        // The places of both memories together, so that a word which only one of them has is
        // compared, too.
        std::set<std::pair<int, ULONG>> Places;
        for (const auto &Memory : {Before, After}) {
            for (const auto &[Place, Word] : Memory)
                Places.insert(Place);
        }
        for (const auto &Place : Places) {
            if (!IsMeantToDiffer(Place.first, Place.second, Now()))
                Compare(When, Place, Before, After);
        }
    }

    void Compare(const char *When, const std::pair<int, ULONG> &Place, const cDSPMemory::tWords &Before,
                 const cDSPMemory::tWords &After)
    {
        const auto WordIn = [&](const cDSPMemory::tWords &Words) {
            const auto Found = Words.find(Place);
            // A word that was never written counts as 0, so writing a 0 there is no difference.
            return Found == Words.end() ? 0 : Found->second;
        };
        // One fault can change thousands of words. The list stops growing once it has 1000
        // characters.
        if (WordIn(Before) != WordIn(After) && mComplaints.size() < 1000)
            mComplaints += FormatText("processor %d, %04X is %08X, %s %08X\n", Place.first, Place.second,
                                      WordIn(Before), When, WordIn(After));
    }

    // The key in mStored for the state that an undo brings back. No preset has a negative number.
    static constexpr int BEFORE_RECALL = -1;

    /// ZEM=64 or ZEM=32 tells the stories of larger units.
    const nZemUnitType::eZemUnitType FIRST_MODEL = [] {
        const std::string Model = "Zem-" + qEnvironmentVariable("ZEM", "16").toStdString();
        // The position of the name in UNIT_MODEL_NAMES is the model's number, so the variable has
        // to give one of those names.
        return nZemUnitType::eZemUnitType(std::ranges::find(UNIT_MODEL_NAMES, Model) - UNIT_MODEL_NAMES);
    }();
    const std::shared_ptr<cCountingDSP> mDSP = std::make_shared<cCountingDSP>(mDSPWords);
    // Has to stand after FIRST_MODEL, as members get their values in the order of their
    // declaration.
    nZemUnitType::eZemUnitType mModel = FIRST_MODEL;
    std::string mComplaints;
    // Goes on counting from story to story, so that each TRY_OUT sends a level that differs from
    // the last one.
    int mTrials = 0;
    /// The zones that each preset knows.
    std::map<int, int> mStored;
    bool mIsEmbedded = false;
    std::optional<sBackup> mBackup;
    /// The store of each kind of block, by its objects' prefix.
    std::map<std::string, std::vector<UBYTE>> mLibrary;
};

// One storyteller plays all the stories, also the shorter ones that RapidCheck tries after a
// failure. That works because Play starts each from nothing.
void TellStoriesOf(const rc::Gen<tStory> &Any, int Count)
{
    cStoryteller Teller;
    TellStories(Count, [&] {
        const tStory Story = *Any;
        const std::string Complaints = Teller.Play(Story);
        // RC_FAIL makes RapidCheck look for a shorter story that still fails.
        if (!Complaints.empty())
            RC_FAIL(Complaints);
    });
}

TEST(cSoundScenario, TheUnitSoundsAsItDoesWhenItStartsAgain)
{
    // Transitions are as frequent as edits.
    const auto Kind = rc::gen::oneOf(KindBetween(PAIR_INPUTS, SET_INPUT), KindBetween(PAIR_INPUTS, KINDS));
    TellStoriesOf(rc::gen::container<tStory>(AnyStep(Kind)), 12);
}

/// Also those that have no steps of their own: names, sockets, 48 V, keys, all blocks.
TEST(cSoundScenario, EverySettingIsHeardAndToldAsWhenTheUnitStartsAgain)
{
    // Settings that name a zone which has gone, or a microphone which is in no mixer.
    AllowErrorTrace("no such zone");
    AllowErrorTrace("Invalid AMMNumber");
    // Gates and compressors of inputs that only one model has keep their types there, so the unit does not change.
    const auto Kind =
        rc::gen::weightedOneOf<eKind>({{5, KindBetween(PAIR_INPUTS, CHANGE_MODEL)}, {1, rc::gen::just(CHANGE_ALL)}});
    // The size of 12 limits the length of a story, while AnyStep sets the usual size again for the
    // steps in it. CHANGE_ALL is one step in six, on average.
    TellStoriesOf(rc::gen::resize(12, rc::gen::container<tStory>(AnyStep(Kind))), 3);
}

/// Each has once gone wrong; random stories were shortened to them.
TEST(cSoundScenario, StoriesThatOnceWentWrong)
{
    // Each step is a kind, Which and a value, counted from 0. In "a preset with fewer zones" the
    // preset has four zones, then there are six, and 24 is the send from input 0 to zone 4, which
    // the recall must not touch.
    const struct {
        const char *mWhat;
        tStory mStory;
    } STORIES[] = {
        {"a muted microphone of a pair opens", {{MUTE_INPUT, 2, 1}, {PAIR_INPUTS, 1, 1}, {MUTE_INPUT, 2, 0}}},
        {"a muted microphone leaves its pair", {{MUTE_INPUT, 1, 1}, {PAIR_INPUTS, 0, 1}, {PAIR_INPUTS, 0, 0}}},
        {"a key mutes a right half", {{PAIR_INPUTS, 0, 1}, {MUTE_INPUT, 1, 1}}},
        {"a microphone from the mic mixer joins a pair", {{MIX_MICROPHONES, 0, 7}, {PAIR_INPUTS, 0, 1}}},
        {"the right loudspeaker's tweeter leaves its pair",
         {{WAYS, 0, 3}, {WAYS, 1, 3}, {PAIR_ZONES, 0, 1}, {SET_WAY, 6, 20}, {INVERT_WAY, 6, 1}, {PAIR_ZONES, 0, 0}}},
        {"a right half in a preset from before its pair",
         {{DIRECT_OUTPUT, 1, 16}, {STORE, 0, 0}, {DIRECT_OUTPUT, 1, 0}, {PAIR_INPUTS, 0, 1}, {RECALL, 0, 0}}},
        {"a key joins a pair", {{KEY_COMPRESSOR, 5, 1}, {PAIR_INPUTS, 0, 1}}},
        {"a side-chain filter of a pair, with its band-pass off",
         {{PAIR_INPUTS, 0, 1}, {CHANGE_ALL, 0, 0}, {CHANGE_ALL, 0, 0}}},
        {"a key leaves its pair", {{KEY_COMPRESSOR, 5, 1}, {PAIR_INPUTS, 0, 1}, {PAIR_INPUTS, 0, 0}}},
        {"a preset whose mix was a way",
         {{ZONES, 0, 2}, {WAYS, 0, 3}, {STORE, 0, 0}, {WAYS, 0, 0}, {ZONES, 0, 4}, {SET_ZONE, 4, 39}, {RECALL, 0, 0}}},
        {"a preset with fewer zones",
         {{ZONES, 0, 2}, {STORE, 0, 0}, {ZONES, 0, 4}, {SWITCH_SEND, 24, 0}, {RECALL, 0, 0}}},
        {"an undo with fewer zones",
         {{ZONES, 0, 2}, {STORE, 0, 0}, {RECALL, 0, 0}, {ZONES, 0, 4}, {SWITCH_ZONE_SEND, 24, 1}, {UNDO, 0, 0}}},
        {"a selector fades while a zone joins",
         {{OFFER_SOURCES, 0, 38}, {SELECT_SOURCE, 0, 1}, {HURRY, 0, 9}, {ZONES, 0, 5}}},
        {"a preset is stored in a fade",
         {{OFFER_SOURCES, 0, 38}, {SELECT_SOURCE, 0, 1}, {HURRY, 0, 9}, {STORE, 0, 0}, {RECALL, 0, 0}}},
        {"the source that plays becomes a right half",
         {{OFFER_SOURCES, 0, 2}, {SELECT_SOURCE, 0, 1}, {PAIR_INPUTS, 1, 1}}},
        {"a selector leaves its pair",
         {{OFFER_SOURCES, 0, 2}, {OFFER_SOURCES, 1, 4}, {SELECT_SOURCE, 1, 1}, {PAIR_ZONES, 0, 1}, {PAIR_ZONES, 0, 0}}},
        {"sources are copied to a zone that plays another",
         {{OFFER_SOURCES, 0, 0}, {SELECT_SOURCE, 0, 1}, {COPY_BLOCKS, 1, 0}}},
        {"a recall closes the current source",
         {{OFFER_SOURCES, 0, 0}, {SELECT_SOURCE, 0, 1}, {STORE, 0, 0}, {SELECT_SOURCE, 0, 0}, {RECALL, 0, 0}}},
    };
    cStoryteller Teller;
    // EXPECT_EQ lets the other stories be played after one has failed.
    for (const auto &[What, Story] : STORIES)
        EXPECT_EQ(Teller.Play(Story), "") << What;
}

} // namespace
