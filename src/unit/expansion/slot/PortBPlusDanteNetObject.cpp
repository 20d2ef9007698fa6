/*
 * Keeps the card's preamps in step with the objects linked to them. Edits arrive in
 * EntrypointMessage, change mPreamps and mark the channel in mEdits, from which TakeChangedPreamp
 * hands out one channel a tick. Reports arrive through Received and are adopted at once, or held
 * while an edit of that channel is pending or settling, so that an old report does not undo a new
 * setting. Both arrays have the channel as their index.
 */
#include "PortBPlusDanteNetObject.h"

#include "base/FormatText.h"
#include "model/protocol/MicPre.h"
#include "zunet/objects/SystemBuilder.h"

namespace {

enum eCommand : UBYTE { SET_MIC_PRE, MIC_PRE_STATE, CHANNEL_STATUS, VERSION };

constexpr int TICKS_TO_SETTLE = 25;

constexpr struct {
    sIndexed<sFlagParameter> mOwn;
    sFlagParameter mOfPreamp;
    UBYTE mBit;
} SWITCHES[] = {{nDante::PAD, nMicPre::PAD, 1}, {nDante::PHANTOM_POWER, nMicPre::PHANTOM_POWER, 2}};

} // namespace

cPortBPlusDanteNetObject::cPortBPlusDanteNetObject(cNonVolatileStorageManager &Storage, cEthernetSwitchSetup &Switch,
                                                   cPortBSocketType &SocketTypes, int Preamps)
    : cBridgingSwitch(nDante::OBJECT, Storage, Switch), mSocketTypes(SocketTypes)
{
    // Channels beyond the card's own preamps are numbered too, as TakeChangedPreamp settles all of
    // them by this number.
    for (int Channel = 0; Channel < nDante::PREAMPS; ++Channel)
        mPreamps[Channel].mChannel = UBYTE(Channel);
    for (int Channel = 0; Channel < Preamps; ++Channel) {
        // The preamp object speaks first: it has the stored settings.
        const auto Link = [&](UWORD OfPreamp, UWORD Own) {
            gSystemBuilder->AddLinkCommandToList({.mSourceParam = OfPreamp,
                                                  .mDestParam = Own,
                                                  .mSourcePath = nMicPre::OF_IO_PORT.Name(Channel),
                                                  .mDestinationPath = GetName(),
                                                  .mSync = true},
                                                 true);
        };
        Link(nMicPre::GAIN.mId, nDante::GAIN[Channel].mId);
        for (const auto &Row : SWITCHES)
            Link(Row.mOfPreamp.mId, Row.mOwn[Channel].mId);
    }
}

std::optional<cPortBPlusDanteNetObject::sPreamp> cPortBPlusDanteNetObject::TakeChangedPreamp()
{
    // Settling comes first, so a repeat that it asks for can go out in the same tick.
    for (const sPreamp &Preamp : mPreamps)
        Settle(Preamp.mChannel);
    const auto Edit = std::ranges::find(mEdits, true, &sEdit::mIsToSend);
    if (Edit == std::end(mEdits))
        return {};
    Edit->mIsToSend = false;
    Edit->mTicksToSettle = TICKS_TO_SETTLE;
    return mPreamps[Edit - mEdits];
}

void cPortBPlusDanteNetObject::Settle(UBYTE Channel)
{
    sEdit &Edit = mEdits[Channel];
    // Goes on only in the tick that brings the count to 0: set to 25, it gets past here at the
    // 25th call afterwards, once for each message sent.
    if (Edit.mIsToSend || Edit.mTicksToSettle == 0 || --Edit.mTicksToSettle > 0)
        return;
    const auto Report = std::exchange(Edit.mReport, {});
    if (!Report || *Report == mPreamps[Channel])
        return;
    // The first disagreement sends the unit's values again; a second one lets the card's report
    // win, so the two do not argue without end.
    if (Edit.mIsRepeated)
        Adopt(*Report);
    else
        Edit.mIsToSend = Edit.mIsRepeated = true;
}

void cPortBPlusDanteNetObject::Received(std::span<const UBYTE> Message)
{
    cFieldReader Reader(Message.data(), Message.size());
    UBYTE Command = 0;
    // The command is the second of four leading bytes; what follows them is the payload.
    Reader.Skip(1);
    Reader.Field(Command);
    Reader.Skip(2);
    switch (Command) {
    case SET_MIC_PRE:
        ERR_TRACE("Set Micpre Rx'd!");
        break;
    case MIC_PRE_STATE:
        MixPreRxed(Reader);
        break;
    case CHANNEL_STATUS:
        ChannelStatusRxed(Reader);
        break;
    case VERSION:
        VersionRecieved(Reader);
        break;
    default:
        ERR_TRACE("Unknown DanteSPIMessage.mCommand = %d", Command);
    }
}

void cPortBPlusDanteNetObject::MixPreRxed(cFieldReader &Payload)
{
    sPreamp New = {};
    Payload.Field(New);
    // The channel comes from the card and serves as an index below, so one out of range is
    // dropped.
    if (!Payload.Complete() || New.mChannel >= nDante::PREAMPS)
        return;
    // Other bits would make a report differ from mPreamps and cause a needless repeat in Settle.
    New.mFlags &= SWITCHES[0].mBit | SWITCHES[1].mBit;
    if (sEdit &Edit = mEdits[New.mChannel]; Edit.mIsToSend || Edit.mTicksToSettle > 0)
        Edit.mReport = New;
    else
        Adopt(New);
}

void cPortBPlusDanteNetObject::Adopt(const sPreamp &New)
{
    // The new values are stored before anybody is informed, and only differences are told: flags
    // going from 1 to 3 inform of phantom power alone.
    const sPreamp Old = std::exchange(mPreamps[New.mChannel], New);
    if (New.mGain != Old.mGain)
        InformEverybody(nDante::GAIN[New.mChannel].mId, New.mGain);
    for (const auto &Row : SWITCHES) {
        if ((New.mFlags ^ Old.mFlags) & Row.mBit)
            InformEverybody(Row.mOwn[New.mChannel].mId, bool(New.mFlags & Row.mBit));
    }
}

void cPortBPlusDanteNetObject::ChannelStatusRxed(cFieldReader &Payload)
{
    UBYTE HasPreamp[nDante::PREAMPS / 8] = {};
    Payload.Field(HasPreamp);
    // The lowest bit of each byte belongs to its first channel: channel 10 would be bit 2 of byte
    // 1.
    for (int Channel = 0; Payload.Complete() && Channel < nDante::PREAMPS; ++Channel)
        mSocketTypes.SetInputSocketType(Channel,
                                        HasPreamp[Channel / 8] >> Channel % 8 & 1 ? SOCKET_PREAMP : SOCKET_PLAIN);
}

void cPortBPlusDanteNetObject::VersionRecieved(cFieldReader &Payload)
{
    UBYTE Major = 0, Minor = 0;
    Payload.Field(Major, Minor);
    if (!Payload.Complete())
        return;
    mVersion = FormatText("UF V%d.%d", Major, Minor);
    // InformEverybodyOf is given no value, so the text has to be in mSendMessage beforehand.
    PackVersion();
    InformEverybodyOf(nDante::VERSION.mId);
}

void cPortBPlusDanteNetObject::PackVersion()
{
    mSendMessage.SetSize(mVersion.size() + 1);
    mSendMessage.SetDataBufferString(mVersion.c_str(), 0);
}

void cPortBPlusDanteNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Changed = [&](int Channel) {
        // A fresh entry drops any report held for an older edit and allows one repeat again.
        mEdits[Channel] = {.mIsToSend = true};
        InformOtherObjects(Message);
    };
    if (const auto Channel = nDante::GAIN.IndexOf(Message.mMethod)) {
        // A message without a readable value changes nothing, and it is not passed on to the base
        // class either.
        if (Message.GetValues(mPreamps[*Channel].mGain))
            Changed(*Channel);
        return;
    }
    for (const auto &Row : SWITCHES) {
        const auto Channel = Row.mOwn.IndexOf(Message.mMethod);
        if (!Channel)
            continue;
        if (bool On = false; Message.GetValues(On)) {
            UBYTE &Flags = mPreamps[*Channel].mFlags;
            Flags = UBYTE(On ? Flags | Row.mBit : Flags & ~Row.mBit);
            Changed(*Channel);
        }
        return;
    }
    cBridgingSwitch::EntrypointMessage(Message);
}

void cPortBPlusDanteNetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                               UWORD SourceMethod)
{
    for (const auto &Row : SWITCHES) {
        if (const auto Channel = Row.mOwn.IndexOf(SourceMethod)) {
            SendValues(ConnectionId, Handle, DestinationMethod, bool(mPreamps[*Channel].mFlags & Row.mBit));
            return;
        }
    }
    if (const auto Channel = nDante::GAIN.IndexOf(SourceMethod)) {
        SendValues(ConnectionId, Handle, DestinationMethod, mPreamps[*Channel].mGain);
    } else if (SourceMethod == nDante::VERSION.mId) {
        PackVersion();
        SendTo(ConnectionId, Handle, DestinationMethod);
    } else {
        cBridgingSwitch::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}
