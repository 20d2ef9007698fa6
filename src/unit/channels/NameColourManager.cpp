/*
 * Keeps the names and colours of one kind of channel in stored memory, answers messages about them
 * and supplies them to scenes. Changes go through StoreName and StoreColour, which note them for
 * tracking but tell nobody; informing others is left to their callers. GetStatus, SetStatus and
 * UpdateCurrentStore share one record layout: the version, all names at fixed size, then one
 * colour byte for each channel.
 */
#include "NameColourManager.h"

#include "base/Trace.h"

#include <algorithm>
#include <cstring>

namespace {

// The first byte of every record. ReadStatus refuses any other value, so a change of layout needs
// a new number here.
constexpr UBYTE STATUS_VERSION = 1;

} // namespace

// Members are initialised in the order of their declaration, so the names are taken from the block
// before the colours. Changing that order would change the layout of the stored values.
cNameColourManager::cNameColourManager(const sNamesAndColours &Parameters, const std::string &Prefix,
                                       cNonVolatileStorageManager &Storage, fIsRecalled IsRecalled)
    : cUnitObject(Parameters.mObject.mName, Parameters.mObject.mParameters), mParameters(Parameters), mPrefix(Prefix),
      mIsRecalled(std::move(IsRecalled)), mNumberOfChannels(UBYTE(Parameters.mName.mCount)),
      mBlock(Storage, 0xC1D6, 0xD3C1), mNames(mBlock.Take<tName>(mNumberOfChannels)),
      mColours(mBlock.Take<UBYTE>(mNumberOfChannels)), mChannels(mNumberOfChannels)
{
    if (mBlock.HoldsValues())
        return;
    cNameColourManager::Reset();
    // Reset has marked the channels as changed. First defaults are not changes, so the marks are
    // cleared before the block is kept.
    mChannels.assign(mNumberOfChannels, {});
    mBlock.Keep();
}

cNameColourManager::~cNameColourManager()
{
    // Runs while the names and colours still exist, since members are destroyed only after this
    // body.
    Unregister();
}

void cNameColourManager::Reset()
{
    for (UBYTE Channel = 0; Channel < mNumberOfChannels; ++Channel) {
        StoreName(Channel, mPrefix + std::to_string(Channel + 1));
        StoreColour(Channel, mParameters.mColour[Channel].mDefault);
    }
}

std::string cNameColourManager::GetChannelName(UBYTE Channel) const
{
    // The length is bounded, so stored bytes without a closing zero cannot lead the read past the
    // field.
    return std::string(mNames[Channel], strnlen(mNames[Channel], NAME_LENGTH));
}

bool cNameColourManager::StoreName(UBYTE Channel, const std::string &Name)
{
    // NAME_LENGTH is one less than NAME_SIZE, which leaves room for the closing zero.
    const std::string Cut = CutText(Name, NAME_LENGTH);
    if (Cut == GetChannelName(Channel))
        return false;
    // Clears the whole field first, because GetStatus copies it raw: "Bass" written over "Vocal 1"
    // would otherwise leave "l 1" behind.
    std::memset(mNames[Channel], 0, NAME_SIZE);
    std::memcpy(mNames[Channel], Cut.data(), Cut.size());
    mChannels[Channel].mNameChanged = true;
    return true;
}

bool cNameColourManager::StoreColour(UBYTE Channel, UBYTE Colour)
{
    // Stores the colour and compares the old one in a single step. An equal colour leaves the
    // change mark alone and returns false, so SetChannelColour informs nobody.
    if (std::exchange(mColours[Channel], Colour) == Colour)
        return false;
    mChannels[Channel].mColourChanged = true;
    return true;
}

void cNameColourManager::SetChannelName(UBYTE Channel, const std::string &Name)
{
    if (StoreName(Channel, Name))
        InformName(Channel);
}

void cNameColourManager::SetChannelColour(UBYTE Channel, UBYTE Colour)
{
    if (StoreColour(Channel, Colour))
        InformColour(Channel);
}

void cNameColourManager::SetSceneUpdateFilter(UBYTE Channel, bool Updated)
{
    if (Channel < mNumberOfChannels)
        mChannels[Channel].mUpdated = Updated;
    else
        ERR_TRACE("Invalid Channel Number %d", Channel);
}

void cNameColourManager::ResetUpdateFilters()
{
    for (sChannel &Channel : mChannels)
        Channel.mUpdated = false;
}

void cNameColourManager::InformName(UBYTE Channel)
{
    InformEverybody(mParameters.mName[Channel].mId, mNames[Channel]);
}

void cNameColourManager::InformColour(UBYTE Channel)
{
    InformEverybody(mParameters.mColour[Channel].mId, mColours[Channel]);
}

void cNameColourManager::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Named = mParameters.mName.IndexOf(Message.mMethod);
    const auto Coloured = mParameters.mColour.IndexOf(Message.mMethod);
    if (Message.mMethod == M_CURRENT_STORE_TRACKING_CHANGES) {
        // Switching tracking on or off clears all marks, so changes count from this message on. A
        // message without data switches it off.
        mTracking = Message.mLength > 0 && Message.GetDataBufferUBYTE(0) != 0;
        for (sChannel &Channel : mChannels)
            Channel.mNameChanged = Channel.mColourChanged = false;
    } else if (Message.mMethod == M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE) {
        UpdateCurrentStore(Message);
    } else if (!Named && !Coloured) {
        cUnitObject::EntrypointMessage(Message);
    } else if (Message.mLength < 1) {
        TraceShortMessage(Message);
    } else {
        // The text need not end in a zero: strnlen stops at the length of the message.
        if (Named)
            StoreName(UBYTE(*Named),
                      std::string(reinterpret_cast<const char *>(Message.mData.get()),
                                  strnlen(reinterpret_cast<const char *>(Message.mData.get()), Message.mLength)));
        else
            StoreColour(UBYTE(*Coloured), Message.GetDataBufferUBYTE(0));
        // Passes the message on even if the value was already stored, whereas SetChannelName and
        // SetChannelColour inform only on a change.
        InformOtherObjects(Message);
        // Whoever sent more than fits shows what has become of it.
        if (Named && Message.mLength > NAME_SIZE)
            InformName(UBYTE(*Named));
    }
}

void cNameColourManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Named = mParameters.mName.IndexOf(SourceMethod);
    const auto Coloured = mParameters.mColour.IndexOf(SourceMethod);
    if (!Named && !Coloured)
        ERR_TRACE("Method undefined at this level");
    else if (Named)
        SendValues(ConnectionId, Handle, DestinationMethod, mNames[*Named]);
    else
        SendValues(ConnectionId, Handle, DestinationMethod, mColours[*Coloured]);
}

void cNameColourManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    Status.Bytes(mNames, sizeof(tName) * mNumberOfChannels);
    Status.Bytes(mColours, mNumberOfChannels);
}

// Reads into vectors and leaves the stored values alone, so a record that is refused has changed
// nothing. The contents count only when this returns true.
bool cNameColourManager::ReadStatus(const cZuNetMessage &Status, std::vector<std::string> &Names,
                                    std::vector<UBYTE> &Colours) const
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0;
    Reader.Field(Version);
    Names.resize(mNumberOfChannels);
    Colours.resize(mNumberOfChannels);
    for (std::string &Name : Names)
        Reader.Text(Name, NAME_SIZE);
    Reader.Bytes(Colours.data(), Colours.size());
    // Checked before completeness, so a record of another version is reported as that and not as
    // too short.
    if (Version != STATUS_VERSION) {
        ERR_TRACE("Bad version number in NameColourManager message, Version = %d", Version);
        return false;
    }
    if (!Reader.Complete())
        TraceShortMessage(Status);
    return Reader.Complete();
}

void cNameColourManager::SetStatus(const cZuNetMessage &Status, bool)
{
    std::vector<std::string> Names;
    std::vector<UBYTE> Colours;
    if (!ReadStatus(Status, Names, Colours))
        return;
    // The flag that tells a recall from other uses is ignored: mIsRecalled decides for each
    // channel either way. A value that differs from the stored one is also marked as changed, as
    // with any other setting.
    for (UBYTE Channel = 0; Channel < mNumberOfChannels; ++Channel) {
        if (!mIsRecalled(Channel))
            continue;
        SetChannelName(Channel, Names[Channel]);
        SetChannelColour(Channel, Colours[Channel]);
    }
}

/// Answers with the given record, but with the present value of whatever has changed since tracking began.
void cNameColourManager::UpdateCurrentStore(const cZuNetMessage &Message)
{
    const bool Changed = std::any_of(mChannels.begin(), mChannels.end(), [](const sChannel &Channel) {
        return Channel.mNameChanged || Channel.mColourChanged;
    });
    std::vector<std::string> Names;
    std::vector<UBYTE> Colours;
    // While tracking with no changes the record is not even read, and the sender gets a plain
    // reply instead of a new record. Without tracking, a readable record is answered even if no
    // channel is selected.
    if ((mTracking && !Changed) || !ReadStatus(Message, Names, Colours)) {
        Reply(Message, false);
        return;
    }
    for (UBYTE Channel = 0; Channel < mNumberOfChannels; ++Channel) {
        // With tracking, name and colour are judged apart: a channel that was only renamed gets
        // its new name but keeps the colour of the record. Without it, mUpdated replaces both.
        if (mTracking ? mChannels[Channel].mNameChanged : mChannels[Channel].mUpdated)
            Names[Channel] = GetChannelName(Channel);
        if (mTracking ? mChannels[Channel].mColourChanged : mChannels[Channel].mUpdated)
            Colours[Channel] = mColours[Channel];
    }
    // One byte for the version, then NAME_SIZE bytes of name and one of colour for each channel.
    // The length must be set before the writer is made, which takes it as its limit.
    mSendMessage.SetLength(UWORD(1 + (NAME_SIZE + 1) * mNumberOfChannels));
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    Writer.Field(STATUS_VERSION);
    for (const std::string &Name : Names)
        Writer.Text(CutText(Name, NAME_LENGTH), NAME_SIZE);
    Writer.Bytes(Colours.data(), Colours.size());
    SendTo(Message.mConnectionId, Message.mSource, M_REPLY_OK);
}
