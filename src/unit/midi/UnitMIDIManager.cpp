/*
 * Translates between MIDI controllers and the mixer, in both directions. ProcessMessage sorts what
 * a controller sends; InTurn carries it out at once or hangs it behind the last waiting recall, so
 * that the order of arrival holds across scene changes. Values gather in mPending, and ActionTock
 * applies them, begins the next recall if none is running, and reports what has changed. mKnown
 * holds the byte that controllers are taken to have for a target: a change that comes out as the
 * same byte is not reported, which keeps a controller from hearing its own move.
 */
#include "UnitMIDIManager.h"

#include "MIDILaws.h"
#include "MIDISoftControlManager.h"

#include "base/Trace.h"
#include "model/protocol/MIDI.h"
#include "model/protocol/Playback.h"
#include "unit/channels/NameColourManager.h"
#include "unit/mixer/AnalogueInput.h"
#include "unit/mixer/ChannelMapper.h"
#include "unit/mixer/SourceSelectorController.h"
#include "unit/surfaces/QueueLink.h"
#include "zunet/objects/RegistryRouter.h"

#include <algorithm>

using enum eMIDIValue;

namespace {

constexpr UBYTE NRPN_LEVEL_STEP = 0x20;
constexpr UBYTE STEP_DOWN = 63, STEP_UP = 127;

constexpr int MAX_NUMBER_BANK_SELECTS = 4;
constexpr int SCENES_PER_BANK = 128;
constexpr int HIGHEST_SCENE = 500;
/// One more pushes out the oldest.
constexpr std::size_t MOST_WAITING_RECALLS = 32;

/// No data byte.
constexpr UBYTE NOT_TOLD = 0xFF;

/// As many as fit a message.
constexpr std::size_t MOST_BYTES_OF_REPORTS = 30000;

/// More key presses than fit into what a connection reads in a tick.
constexpr int MOST_ACTIONS_PER_TICK = 100;

} // namespace

cUnitMIDIManager::cUnitMIDIManager(sMIDITargets Targets, const cNetObject &Playback,
                                   cMIDISoftControlManager &SoftControls, sUnitFollowers &Followers)
    : cMIDIManager(nMIDI::OBJECT.mName, nullptr, nMIDI::OBJECT.mParameters), cUnitFollower(Followers),
      mTargets(std::move(Targets)), mPlayback(Playback), mSoftControls(SoftControls)
{
    mTargets.ReportTo(*this);
    QueueLink({GetName(), nMIDI::SCENE_RECALL.mId}, {nScenes::OBJECT.mName, P_SCENE_RECALL});
    QueueLink({nScenes::OBJECT.mName, P_SCENE_CURRENT}, {GetName(), nMIDI::CURRENT_SCENE.mId}, {.mSync = true});
}

cUnitMIDIManager::~cUnitMIDIManager()
{
    Unregister();
}

void cUnitMIDIManager::AddPreamps(eAudioSourceType Sockets, cInputDriverBase &Driver)
{
    mTargets.mPreamps[Sockets] = &Driver;
    Driver.ReportTo(*this, Sockets);
}

void cUnitMIDIManager::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == M_OBJECT_DELETED)
        mSenders.erase({Message.mConnectionId, Message.mSource});
    if (Message.mMethod == nMIDI::OTHER_BYTES.mId) {
        // A preset's bytes are for the controllers only: a program change in them must not recall the next preset, or
        // this one again.
        InformOtherObjects(Message);
    } else if (Message.mMethod == nMIDI::CURRENT_SCENE.mId) {
        if (Message.GetValues(mLastScene))
            SendScene();
    } else if (Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL) {
        // Either reply means that the question put by Recall has had its turn. A failure must end
        // the recall as well, or the queue behind it would stand still.
        RecallHasEnded();
    } else if (Message.mMethod != nMIDI::SCENE_RECALL.mId) {
        cMIDIManager::EntrypointMessage(Message);
    }
}

void cUnitMIDIManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cMIDIManager::ConnectionTerminated(ConnectionId, LostComms);
    std::erase_if(mSenders, [&](const auto &Sender) { return Sender.first.first == ConnectionId; });
}

void cUnitMIDIManager::ActionTock()
{
    for (auto &[Address, Sender] : mSenders)
        Sender.mActionsInThisTick = 0;
    // Before the recall, so that values sent ahead of it can't overwrite what the scene sets.
    ApplyPending();
    if (!mIsRecalling && !mRecalls.empty())
        Recall(mRecalls.front());
    TellChanges();
}

void cUnitMIDIManager::RecallLater(UWORD Scene, std::function<void()> Begin)
{
    // With a 33rd recall the second is dropped, and the actions behind it move to the end of those
    // behind the first, so they still run, and in the order in which they came.
    mRecalls.push_back({Scene, std::move(Begin), {}});
    if (mRecalls.size() <= MOST_WAITING_RECALLS)
        return;
    // The first recall may be under way, so the second gives way.
    std::ranges::move(mRecalls[1].mBehind, std::back_inserter(mRecalls[0].mBehind));
    mRecalls.erase(mRecalls.begin() + 1);
}

void cUnitMIDIManager::Recall(const sWaitingRecall &Next)
{
    mIsRecalling = true;
    Next.mBegin();
    // The scene manager answers a question only when the recall before it has ended.
    SendValues(LOCAL_CONNECTION, gRegistryRouter->GetObjectHandle(nScenes::OBJECT.mName), M_SCENE_GET_HEADER,
               Next.mScene);
}

void cUnitMIDIManager::RecallHasEnded()
{
    if (!std::exchange(mIsRecalling, false))
        return;
    const sWaitingRecall Ended = std::move(mRecalls.front());
    mRecalls.pop_front();
    // An empty preset is not recalled, but controllers have heard that one asked for it.
    if (Ended.mScene != mLastScene)
        SendScene();
    // Values among these only reach mPending; the next tick applies them before it begins the next
    // recall.
    for (const auto &Action : Ended.mBehind)
        Action();
}

// After recall 5, a fader, recall 6 and a mute, the fader waits for the end of 5 and the mute for
// the end of 6.
void cUnitMIDIManager::InTurn(std::function<void()> Action)
{
    if (mRecalls.empty())
        Action();
    else
        mRecalls.back().mBehind.push_back(std::move(Action));
}

void cUnitMIDIManager::ApplyPending()
{
    // The list is emptied before the loop, so whatever setting a value adds to it waits for the
    // next call.
    for (const auto &[Target, Byte] : std::exchange(mPending, {})) {
        // The zones may have become fewer.
        if (!mTargets.Has(Target))
            continue;
        mTargets.Set(Target, LawOf(Target.mValue).mFromByte(Byte));
        // An input without a preamp has not taken it.
        Report(Target);
    }
}

void cUnitMIDIManager::TellChanges()
{
    if (mChanged.empty())
        return;
    // While mReports has a value, Send collects instead of sending; the exchange below ends that
    // and takes the rest.
    mReports.emplace();
    for (const sMIDITarget &Target : std::exchange(mChanged, {})) {
        // What waits is told when it is set, and the left half of a pair speaks for both.
        if (!mTargets.Has(Target) || mPending.contains(Target) || mTargets.LeftOf(Target) != Target)
            continue;
        const int Value = mTargets.Get(Target);
        const auto Known = mKnown.find(Target);
        if (Known == mKnown.end() || Known->second != LawOf(Target.mValue).mToByte(Value))
            SendValue(Target, Value);
    }
    const std::vector<UBYTE> Reports = *std::exchange(mReports, {});
    if (!Reports.empty())
        SendOffNodeMessage(Reports);
}

void cUnitMIDIManager::ProcessMessage(tMIDIBytes Bytes, const cZuNetMessage &Sent)
{
    sSender &Sender = mSenders.try_emplace({Sent.mConnectionId, Sent.mSource}, sSender{mBank}).first->second;
    const int Type = Bytes[0] & ~MIDI_CHANNEL_BITS;
    // The channel of a message says which kind of strip it means. A program change is compared
    // with its whole status byte, so it counts on the first channel only, and a note with velocity
    // 0 is a release and does nothing.
    const auto Kind = eStripKind(Bytes[0] & MIDI_CHANNEL_BITS);
    if (const auto Request = cMIDISysex::Read(Bytes))
        ProcessSysex(*Request, Sender);
    else if (Bytes[0] == MIDI_PROGRAM_CHANGE)
        ProcessProgramChange(Bytes[1], Sender);
    else if (Type == MIDI_CONTROL_CHANGE && Kind <= eStripKind::eGroup)
        ProcessControlChange(Kind, Bytes[1], Bytes[2], Sender);
    else if (Type == MIDI_NOTE_ON && Bytes[2] != 0)
        SetLater({Kind, Bytes[1], eMute}, Bytes[2]);
}

// The strip and the parameter stay chosen until the same sender changes them, so data entries can
// follow one another. Each sender has its own choice, or two controllers that send at once would
// move each other's strips. The kind is not part of that choice: it comes from the channel of the
// data entry itself.
void cUnitMIDIManager::ProcessControlChange(eStripKind Kind, UBYTE Controller, UBYTE Value, sSender &Sender)
{
    if (Controller == NRPN_MSB)
        Sender.mStrip = Value;
    else if (Controller == NRPN_LSB)
        Sender.mNRPN = Value;
    else if (Controller == BANK_SELECT && Value < MAX_NUMBER_BANK_SELECTS)
        Sender.mBank = Value;
    else if (Controller == DATA_ENTRY && Sender.mNRPN == NRPN_LEVEL_STEP)
        StepLater({Kind, Sender.mStrip, eLevel}, Value);
    else if (const sMIDILaw *Law = LawOfNRPN(Sender.mNRPN); Controller == DATA_ENTRY && Law)
        SetLater({Kind, Sender.mStrip, Law->mValue}, Value);
}

void cUnitMIDIManager::ProcessProgramChange(UBYTE Program, const sSender &Sender)
{
    // Bank 3 and program 116 give 3 * 128 + 116 = 500, the highest scene; program 117 there is
    // ignored. Worked out on arrival, because recalls still waiting change the bank when SendScene
    // tells them.
    const auto Scene = UWORD(Sender.mBank * SCENES_PER_BANK + Program);
    if (Scene <= HIGHEST_SCENE)
        RecallLater(Scene, [=, this] { InformEverybody(nMIDI::SCENE_RECALL.mId, Scene); });
}

bool cUnitMIDIManager::MayAct(sSender &Sender)
{
    // Equal rather than greater, so the trace comes once per tick, at the 101st action, and not
    // for each one after it.
    if (++Sender.mActionsInThisTick == MOST_ACTIONS_PER_TICK + 1)
        ERR_TRACE("MIDI asks for too many soft controls or sources at once: the rest is ignored");
    return Sender.mActionsInThisTick <= MOST_ACTIONS_PER_TICK;
}

void cUnitMIDIManager::SetLater(const sMIDITarget &Target, UBYTE Byte)
{
    const sMIDILaw &Law = LawOf(Target.mValue);
    // Behind a recall it is told again: the recall may report another value to those who know this one.
    const UBYTE Known = mRecalls.empty() ? Law.mToByte(Law.mFromByte(Byte)) : NOT_TOLD;
    InTurn([=, this] {
        if (!mTargets.Has(Target))
            return;
        // For the right half of a pair the byte is known under the right and waits under the left,
        // so the left's new value is still reported. A second byte before the tick replaces the
        // first.
        mKnown[Target] = Known;
        mPending[mTargets.LeftOf(Target)] = Byte;
    });
}

void cUnitMIDIManager::StepLater(const sMIDITarget &Target, UBYTE Direction)
{
    InTurn([=, this] {
        if (!mTargets.Has(Target) || (Direction != STEP_DOWN && Direction != STEP_UP))
            return;
        // Steps add up on the waiting byte: from 60, three steps up before a tick make 61, 62, 63
        // and a single change. mKnown stays as it was, so the controller hears where the steps
        // have led.
        const UBYTE Present = LawOf(Target.mValue).mToByte(mTargets.Get(Target));
        UBYTE &Byte = mPending.try_emplace(mTargets.LeftOf(Target), Present).first->second;
        Byte = UBYTE(std::clamp<int>(Byte + (Direction == STEP_UP ? 1 : -1), 0, MIDI_HIGHEST_DATA));
    });
}

void cUnitMIDIManager::ReportPreamp(const sAudioSource &Socket, eMIDIValue Which)
{
    for (int Input = 0; mTargets.Has(eStripKind::eInput, Input); ++Input) {
        if (mTargets.mPatchBay.GetInputChannelSource(UBYTE(Input)) == Socket)
            Report({eStripKind::eInput, Input, Which});
    }
}

void cUnitMIDIManager::NewMixerConfiguration(const cMixerConfigurationBase &)
{
    // Of the right half of a pair that has ended, controllers have what it was before the pair.
    for (const auto &[Target, Byte] : mKnown)
        Report(Target);
}

void cUnitMIDIManager::Answer(const sMIDITarget &Target)
{
    if (!mTargets.Has(Target))
        return;
    // A question right behind a change neither undoes it nor gets the old value.
    const sMIDITarget Left = mTargets.LeftOf(Target);
    if (const auto Waiting = mPending.extract(Left))
        mTargets.Set(Left, LawOf(Left.mValue).mFromByte(Waiting.mapped()));
    // Who asks for the right half of a pair hears of it when the pair ends.
    mKnown[Target] = NOT_TOLD;
    // A send of a zone is answered under the target that was asked for, other values under the
    // left one; the value is that of the left one in both cases.
    const bool IsZoneSend = Target.mKind == eStripKind::eZone && Target.mValue >= eSendMute;
    SendValue(IsZoneSend ? Target : Left, mTargets.Get(Left));
}

void cUnitMIDIManager::SendValue(const sMIDITarget &Target, int Value)
{
    const sMIDILaw &Law = LawOf(Target.mValue);
    const UBYTE Byte = Law.mToByte(Value);
    mKnown[Target] = Byte;
    const int Channel = int(Target.mKind);
    // The status byte is sent once and holds for the pairs of data bytes after it, as MIDI allows.
    // A mute of strip 5 is a note 5 with the value as velocity and then the same note with
    // velocity 0, its release.
    if (Law.mNRPN)
        Send({MIDI_CONTROL_CHANGE + Channel, NRPN_MSB, Target.mStrip, NRPN_LSB, *Law.mNRPN, DATA_ENTRY, Byte});
    else if (Target.mValue == eMute)
        Send({MIDI_NOTE_ON + Channel, Target.mStrip, Byte, Target.mStrip, 0});
    else
        Send(cMIDISysex(Target.mKind, Target.mValue == eSendMute ? cMIDISysex::SEND_MUTE : cMIDISysex::SEND_LEVEL,
                        {Target.mStrip, ZONE_CHANNEL_BYTE, Target.mZone, Byte}));
}

void cUnitMIDIManager::SendScene()
{
    if (mLastScene > HIGHEST_SCENE)
        return;
    // Every controller hears this bank select, and goes on from it.
    mBank = UBYTE(mLastScene / SCENES_PER_BANK);
    for (auto &[Address, Sender] : mSenders)
        Sender.mBank = mBank;
    // Scene 300 goes out as bank 300 / 128 = 2 and program 300 - 256 = 44.
    Send({MIDI_CONTROL_CHANGE, BANK_SELECT, mBank, MIDI_PROGRAM_CHANGE, mLastScene % SCENES_PER_BANK});
}

void cUnitMIDIManager::Send(const std::vector<UBYTE> &Bytes)
{
    if (!mReports)
        return SendOffNodeMessage(Bytes);
    // Sent before the new message is added, so none is split: with 29,995 bytes held, 7 more would
    // make 30,002.
    if (mReports->size() + Bytes.size() > MOST_BYTES_OF_REPORTS)
        SendOffNodeMessage(std::exchange(*mReports, {}));
    mReports->insert(mReports->end(), Bytes.begin(), Bytes.end());
}

// Take reads on through the request, so a message that is too short fails its condition and does
// nothing. Questions are answered in turn, so behind a recall they give the state after it.
void cUnitMIDIManager::ProcessSysex(cMIDISysex Request, sSender &Sender)
{
    UBYTE Number = 0, Value = 0;
    switch (const UBYTE Command = Request.Command()) {
    case cMIDISysex::GET_VALUE:
        return InTurn([=, this] { GetValue(Request); });
    case cMIDISysex::SEND_LEVEL:
    case cMIDISysex::SEND_MUTE:
        if (const auto Target = Request.TakeSend(Command == cMIDISysex::SEND_MUTE); Target && Request.Take(Value))
            SetLater(*Target, Value);
        break;
    case cMIDISysex::STEP_SEND_LEVEL:
        if (const auto Target = Request.TakeSend(false); Target && Request.Take(Value))
            StepLater(*Target, Value);
        break;
    case cMIDISysex::PLAY_TRACK:
        // The second byte counts from 0 and the player from 1: 0 asks for track 1.
        if (Request.Take(Number, Value) && Number <= cPlayback::Mono2) {
            InTurn([=, this] {
                SendValues(LOCAL_CONNECTION, mPlayback.GetHandle(), nPlayback::START_PLAYING.mId,
                           nPlayback::sStartPlaying{Number, UWORD(Value + 1)});
            });
        }
        break;
    case cMIDISysex::PRESS_SOFT_CONTROL:
        // MayAct stands last, so that incomplete requests do not use up the sender's share of the
        // tick.
        if (Request.Take(Number) && MayAct(Sender))
            InTurn([=, this] { mSoftControls.MIDISoftControlRxed(Number); });
        break;
    case cMIDISysex::SOURCE:
        if (Request.Take(Number, Value) && mTargets.SelectorOf(Number) && MayAct(Sender)) {
            const auto Select = [=, this] { SelectSource(*mTargets.SelectorOf(Number), Value); };
            // A source that belongs to a preset counts as a recall, so what comes after it waits
            // until that has ended.
            if (const auto Preset = mTargets.SelectorOf(Number)->PresetOf(Value))
                RecallLater(*Preset, Select);
            else
                InTurn(Select);
        }
        break;
    case cMIDISysex::GET_NAME:
        if (Request.Take(Number))
            InTurn([=, this] { SendName(Request.Kind(), Number); });
        break;
    case cMIDISysex::GET_COLOUR:
        if (Request.Take(Number))
            InTurn([=, this] { SendColour(Request.Kind(), Number); });
        break;
    }
}

void cUnitMIDIManager::GetValue(cMIDISysex Request)
{
    UBYTE Type = 0, Which = 0, Number = 0;
    if (!Request.Take(Type))
        return;
    // The kind of message that is asked for, as the upper half of its status byte.
    switch (UBYTE(Type << 4)) {
    case MIDI_NOTE_ON:
        if (Request.Take(Number))
            Answer({Request.Kind(), Number, eMute});
        break;
    case MIDI_CONTROL_CHANGE:
        if (Request.Take(Which, Number) && LawOfNRPN(Which))
            Answer({Request.Kind(), Number, LawOfNRPN(Which)->mValue});
        break;
    case MIDI_PROGRAM_CHANGE:
        return SendScene();
    case MIDI_SYSEX:
        if (!Request.Take(Which))
            break;
        if (Which == cMIDISysex::SOURCE && Request.Take(Number) && mTargets.SelectorOf(Number)) {
            SendSources(*mTargets.SelectorOf(Number));
        } else if (Which == cMIDISysex::SEND_LEVEL || Which == cMIDISysex::SEND_MUTE) {
            if (const auto Target = Request.TakeSend(Which == cMIDISysex::SEND_MUTE))
                Answer(*Target);
        }
        break;
    }
}

void cUnitMIDIManager::SendName(eStripKind Kind, UBYTE Strip)
{
    if (!mTargets.Has(Kind, Strip))
        return;
    std::string Name = mTargets.mNames[Kind]->GetChannelName(Strip);
    // Cut or filled with NULs, so that the text has the same length for any name.
    Name.resize(sNamesAndColours::NAME_LENGTH);
    cMIDISysex Message(Kind, cMIDISysex::NAME, {Strip});
    Message.AddText(Name);
    Send(Message);
}

// Unlike SendName this answers even for a strip that there is not, with colour 0.
void cUnitMIDIManager::SendColour(eStripKind Kind, UBYTE Strip)
{
    // The unit keeps whatever colour it is sent.
    const int Colour = mTargets.Has(Kind, Strip) ? mTargets.mNames[Kind]->GetChannelColour(Strip) : 0;
    Send(cMIDISysex(Kind, cMIDISysex::COLOUR, {Strip, Colour}));
}

void cUnitMIDIManager::SelectSource(cSourceSelectorController &Selector, UBYTE Source)
{
    // Levels that came before it must not replace that of the source.
    ApplyPending();
    if (Source < Selector.NumberOfSources())
        Selector.SetSourceAndInform(Source);
    else
        // The list has become shorter since the controller has asked for it.
        SendSources(Selector);
}

void cUnitMIDIManager::SendSources(const cSourceSelectorController &Selector)
{
    const int Sources = Selector.NumberOfSources();
    // Two sources go out as zone, 2, current source, two colours and two names, each name ended by
    // a NUL. The count comes first because the reader needs it to tell where the colours end and
    // the names begin.
    cMIDISysex Message({}, cMIDISysex::SOURCE, {Selector.Zone(), Sources, Selector.CurrentSource()});
    for (int Source = 0; Source < Sources; ++Source)
        Message.Add(Selector.ColourOf(Source));
    for (int Source = 0; Source < Sources; ++Source)
        Message.AddText(Selector.NameOf(Source) + '\0');
    Send(Message);
}

void cUnitMIDIManager::ReportSource(const cSourceSelectorController &Selector)
{
    const UBYTE Source = Selector.CurrentSource();
    // A current source outside the list has no name or colour to give, so the whole list goes
    // instead.
    if (Source >= Selector.NumberOfSources())
        return SendSources(Selector);
    cMIDISysex Message({}, cMIDISysex::SOURCE, {Selector.Zone(), Source, Selector.ColourOf(Source)});
    Message.AddText(Selector.NameOf(Source));
    Send(Message);
}
