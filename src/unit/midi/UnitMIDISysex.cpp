// The system-exclusive messages of cUnitMIDIManager: maker, version, channel, command, the command's data.

#include "MIDILaws.h"
#include "MIDISoftControlManager.h"
#include "UnitMIDIManager.h"

#include "model/protocol/Playback.h"
#include "unit/channels/NameColourManager.h"
#include "unit/mixer/SourceSelectorController.h"

#include <algorithm>

using enum eMIDIValue;

namespace {

// Starts with the status byte of a system-exclusive message, so one comparison in ProcessSysex()
// checks both that and the maker, and SendSysex() can begin a message with it.
constexpr UBYTE MAKER[] = {MIDI_SYSEX, 0x00, 0x7F, 0x3C, 0x50, 0x12};
/// Requests may have any.
constexpr UBYTE VERSION[] = {1, 0};

// These numbers are part of the messages. SOURCE, SEND_LEVEL and SEND_MUTE go both ways; NAME and
// COLOUR are answers, which ProcessSysex() ignores when they arrive.
enum eCommand : UBYTE {
    GET_VALUE = 1,
    SEND_LEVEL = 2,
    SEND_MUTE = 3,
    STEP_SEND_LEVEL = 4,
    PLAY_TRACK = 6,
    PRESS_SOFT_CONTROL = 7,
    SOURCE = 8,
    GET_NAME = 9,
    NAME = 10,
    GET_COLOUR = 11,
    COLOUR = 12,
};

constexpr auto ZONE_CHANNEL_BYTE = UBYTE(eStripKind::eZone);

/// Takes bytes off the front; false, with nothing taken, when there are too few.
bool Take(tMIDIBytes &Data, auto &...Bytes)
{
    // The fold below goes from left to right, so the first argument gets the first byte.
    if (Data.size() < sizeof...(Bytes))
        return false;
    ((Bytes = Data.front(), Data = Data.subspan(1)), ...);
    return true;
}

std::optional<sMIDITarget> TakeSend(tMIDIBytes &Data, eStripKind Kind, UBYTE Command)
{
    // Strip, channel byte and zone, in the order in which SendCrosspoint() writes them. A value
    // behind them stays in Data for the caller.
    UBYTE Sender = 0, Channel = 0, Zone = 0;
    if (!Take(Data, Sender, Channel, Zone) || Channel != ZONE_CHANNEL_BYTE)
        return {};
    return sMIDITarget{Kind, Sender, Command == SEND_MUTE ? eSendMute : eSendLevel, Zone};
}

void AppendText(std::vector<int> &Data, const std::string &Text)
{
    // As a UBYTE, a character above 127 is not negative, so the test catches it. Each byte of a
    // multi-byte character becomes a '?' of its own, since MIDI data bytes must keep their top bit
    // clear.
    for (const UBYTE Character : Text)
        Data.push_back(Character > MIDI_HIGHEST_DATA ? '?' : Character);
}

} // namespace

void cUnitMIDIManager::ProcessSysex(tMIDIBytes Bytes, sSender &Sender)
{
    constexpr std::size_t HEAD = std::size(MAKER) + std::size(VERSION);
    // HEAD is 6 + 2 = 8 bytes. At least one more must follow, or cutting off the end mark below
    // would leave less than the head that subspan() skips. With 9 bytes Data is empty, and Take()
    // then ends it.
    if (Bytes.size() <= HEAD || !std::ranges::equal(Bytes.first(std::size(MAKER)), MAKER))
        return;
    tMIDIBytes Data = Bytes.first(Bytes.size() - 1).subspan(HEAD);
    UBYTE Channel = 0, Command = 0, Number = 0, Value = 0;
    if (!Take(Data, Channel, Command))
        return;
    const auto Kind = eStripKind(Channel & MIDI_CHANNEL_BITS);
    // Kind is an index into mNames further down, so nothing beyond the groups may pass.
    if (Kind > eStripKind::eGroup)
        return;

    switch (Command) {
    case GET_VALUE:
        return GetValue(Kind, Data);
    case SEND_LEVEL:
    case SEND_MUTE:
        if (const auto Target = TakeSend(Data, Kind, Command); Target && Take(Data, Value))
            SetLater(*Target, Value);
        break;
    case STEP_SEND_LEVEL:
        if (const auto Target = TakeSend(Data, Kind, Command); Target && Take(Data, Value))
            StepLater(*Target, Value);
        break;
    case PLAY_TRACK:
        // The data byte counts from 0 and the message to the playback object from 1: byte 0 asks
        // for track 1.
        if (Take(Data, Number, Value) && Number <= cPlayback::Mono2) {
            SendValues(LOCAL_CONNECTION, mPlayback.GetHandle(), nPlayback::START_PLAYING.mId,
                       nPlayback::sStartPlaying{Number, UWORD(Value + 1)});
        }
        break;
    case PRESS_SOFT_CONTROL:
        // MayAct() comes last because it counts: a message that is too short uses up none of the
        // sender's actions.
        if (Take(Data, Number) && MayAct(Sender))
            mSoftControls.MIDISoftControlRxed(Number);
        break;
    case SOURCE:
        if (Take(Data, Number, Value) && Number < mTargets.mSelectors.size() && MayAct(Sender))
            mTargets.mSelectors[Number]->SetSourceAndInform(Value);
        break;
    case GET_NAME:
        if (Take(Data, Number) && mTargets.Has(Kind, Number))
            SendName(Kind, Number);
        break;
    case GET_COLOUR:
        // Unlike a name, a colour is answered for a strip that does not exist, too: with 0, and
        // without asking the name manager.
        if (Take(Data, Number)) {
            const bool Exists = mTargets.Has(Kind, Number);
            SendSysex(Kind, COLOUR, {Number, Exists ? mTargets.mNames[Kind]->GetChannelColour(Number) : 0});
        }
        break;
    }
}

void cUnitMIDIManager::GetValue(eStripKind Kind, tMIDIBytes Request)
{
    UBYTE Type = 0, Which = 0, Number = 0;
    if (!Take(Request, Type))
        return;
    // The kind of message that is asked for, as the upper half of its status byte.
    switch (UBYTE(Type << 4)) {
    // The request carries 9 for this case, as 9 << 4 is 0x90, the status of a note-on. Mutes are
    // asked for as notes.
    case MIDI_NOTE_ON:
        if (Take(Request, Number))
            Answer({Kind, Number, eMute});
        break;
    case MIDI_CONTROL_CHANGE:
        // A controller number without a law ends here, before the law is dereferenced.
        if (Take(Request, Which, Number) && LawOfNRPN(Which))
            Answer({Kind, Number, LawOfNRPN(Which)->mValue});
        break;
    case MIDI_PROGRAM_CHANGE:
        return SendScene();
    case MIDI_SYSEX:
        if (!Take(Request, Which))
            break;
        // From here the request is laid out like the command that it names, but without the value.
        if (Which == SOURCE && Take(Request, Number) && Number < mTargets.mSelectors.size()) {
            SourceSelectorSettings(*mTargets.mSelectors[Number]);
        } else if (Which == SEND_LEVEL || Which == SEND_MUTE) {
            if (const auto Target = TakeSend(Request, Kind, Which))
                Answer(*Target);
        }
        break;
    }
}

void cUnitMIDIManager::SendCrosspoint(const sMIDITarget &Target, UBYTE Byte)
{
    // Built like the command that sets the send, so ProcessSysex() would understand it if it came
    // back.
    SendSysex(Target.mKind, Target.mValue == eSendMute ? SEND_MUTE : SEND_LEVEL,
              {Target.mStrip, ZONE_CHANNEL_BYTE, Target.mZone, Byte});
}

void cUnitMIDIManager::SendName(eStripKind Kind, UBYTE Strip)
{
    std::string Name = mTargets.mNames[Kind]->GetChannelName(Strip);
    // Pads a short name with zeros and cuts a long one, so the answer has one length for all
    // names. The caller has checked that the strip exists.
    Name.resize(sNamesAndColours::NAME_LENGTH);
    std::vector<int> Data = {Strip};
    AppendText(Data, Name);
    SendSysex(Kind, NAME, Data);
}

void cUnitMIDIManager::SourceSelectorSettings(const cSourceSelectorController &Selector)
{
    // The colours of all sources come before the names, which differ in length and so need a zero
    // at their ends. Two sources called CD and TV make 3 + 2 + 3 + 3 = 11 data bytes.
    const int Sources = Selector.NumberOfSources();
    std::vector<int> Data = {Selector.Zone(), Sources, Selector.CurrentSource()};
    for (int Source = 0; Source < Sources; ++Source)
        Data.push_back(Selector.ColourOf(Source));
    for (int Source = 0; Source < Sources; ++Source)
        AppendText(Data, Selector.NameOf(Source) + '\0');
    SendSysex({}, SOURCE, Data);
}

void cUnitMIDIManager::ReportSource(const cSourceSelectorController &Selector)
{
    const UBYTE Source = Selector.CurrentSource();
    // The short form of the same command: one source, whose name needs no zero because the end of
    // the message closes it.
    std::vector<int> Data = {Selector.Zone(), Source, Selector.ColourOf(Source)};
    AppendText(Data, Selector.NameOf(Source));
    SendSysex({}, SOURCE, Data);
}

void cUnitMIDIManager::SendSysex(eStripKind Kind, UBYTE Command, const std::vector<int> &Data)
{
    std::vector<UBYTE> Message(std::begin(MAKER), std::end(MAKER));
    for (const UBYTE Byte : {VERSION[0], VERSION[1], UBYTE(Kind), Command})
        Message.push_back(Byte);
    // The unit keeps whatever colour it is sent.
    for (const int Byte : Data)
        Message.push_back(UBYTE(std::min<int>(Byte, MIDI_HIGHEST_DATA)));
    // Added after the loop, which would have cut it down to the highest data byte.
    Message.push_back(MIDI_END_OF_SYSEX);
    Send(Message);
}
