#include "NameColourManager.h"

#include "base/Trace.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr UBYTE STATUS_VERSION = 1;

} // namespace

cNameColourManager::cNameColourManager(const std::string &Name, UBYTE NumberOfChannels, UBYTE DefaultColour,
                                       const std::string &Prefix, cNonVolatileStorageManager &Storage)
    : cUnitObject(Name, UWORD(2 * NumberOfChannels)), mNumberOfChannels(NumberOfChannels),
      mBlock(Storage, 0xC1D6, 0xD3C1), mNames(mBlock.Take<tName>(NumberOfChannels)),
      mColours(mBlock.Take<UBYTE>(NumberOfChannels)), mChannels(NumberOfChannels)
{
    if (mBlock.HoldsValues())
        return;
    for (UBYTE Channel = 0; Channel < NumberOfChannels; ++Channel) {
        StoreName(Channel, Prefix + std::to_string(Channel + 1));
        StoreColour(Channel, DefaultColour);
    }
    mChannels.assign(NumberOfChannels, {});
    mBlock.Keep();
}

cNameColourManager::~cNameColourManager()
{
    Unregister();
}

std::string cNameColourManager::GetChannelName(UBYTE Channel) const
{
    return std::string(mNames[Channel], strnlen(mNames[Channel], NAME_LENGTH));
}

bool cNameColourManager::StoreName(UBYTE Channel, const std::string &Name)
{
    const std::string Cut = CutText(Name, NAME_LENGTH);
    if (Cut == GetChannelName(Channel))
        return false;
    std::memset(mNames[Channel], 0, NAME_SIZE);
    std::memcpy(mNames[Channel], Cut.data(), Cut.size());
    mChannels[Channel].mNameChanged = true;
    return true;
}

bool cNameColourManager::StoreColour(UBYTE Channel, UBYTE Colour)
{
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

void cNameColourManager::SetChannelRecallFilter(UBYTE Channel, bool Safe)
{
    if (Channel < mNumberOfChannels)
        mChannels[Channel].mSafe = Safe;
}

void cNameColourManager::InformName(UBYTE Channel)
{
    InformEverybody(UWORD(PARAMETER_BASE + Channel), mNames[Channel]);
}

void cNameColourManager::InformColour(UBYTE Channel)
{
    InformEverybody(UWORD(PARAMETER_BASE + mNumberOfChannels + Channel), mColours[Channel]);
}

void cNameColourManager::EntrypointMessage(cZuNetMessage &Message)
{
    const int Parameter = Message.mMethod - PARAMETER_BASE;
    if (Message.mMethod == M_CURRENT_STORE_TRACKING_CHANGES) {
        mTracking = Message.mLength > 0 && Message.GetDataBufferUBYTE(0) != 0;
        for (sChannel &Channel : mChannels)
            Channel.mNameChanged = Channel.mColourChanged = false;
    } else if (Message.mMethod == M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE) {
        UpdateCurrentStore(Message);
    } else if (Parameter < 0 || Parameter >= 2 * mNumberOfChannels) {
        cUnitObject::EntrypointMessage(Message);
    } else if (Message.mLength < 1) {
        TraceShortMessage(Message);
    } else {
        if (Parameter < mNumberOfChannels)
            StoreName(UBYTE(Parameter),
                      std::string(reinterpret_cast<const char *>(Message.mData.get()),
                                  strnlen(reinterpret_cast<const char *>(Message.mData.get()), Message.mLength)));
        else
            StoreColour(UBYTE(Parameter - mNumberOfChannels), Message.GetDataBufferUBYTE(0));
        InformOtherObjects(Message);
        // Whoever sent more than fits shows what has become of it.
        if (Parameter < mNumberOfChannels && Message.mLength > NAME_SIZE)
            InformName(UBYTE(Parameter));
    }
}

void cNameColourManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const int Parameter = SourceMethod - PARAMETER_BASE;
    if (Parameter < 0 || Parameter >= 2 * mNumberOfChannels)
        ERR_TRACE("Method undefined at this level");
    else if (Parameter < mNumberOfChannels)
        SendValues(ConnectionId, Handle, DestinationMethod, mNames[Parameter]);
    else
        SendValues(ConnectionId, Handle, DestinationMethod, mColours[Parameter - mNumberOfChannels]);
}

void cNameColourManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    Status.Bytes(mNames, sizeof(tName) * mNumberOfChannels);
    Status.Bytes(mColours, mNumberOfChannels);
}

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
    if (Version != STATUS_VERSION) {
        ERR_TRACE("Bad version number in NameColourManager message, Version = %d", Version);
        return false;
    }
    if (!Reader.Complete())
        TraceShortMessage(Status);
    return Reader.Complete();
}

void cNameColourManager::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    std::vector<std::string> Names;
    std::vector<UBYTE> Colours;
    if (!ReadStatus(Status, Names, Colours))
        return;
    for (UBYTE Channel = 0; Channel < mNumberOfChannels; ++Channel) {
        if (Recall && mChannels[Channel].mSafe)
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
    if ((mTracking && !Changed) || !ReadStatus(Message, Names, Colours)) {
        Reply(Message, false);
        return;
    }
    for (UBYTE Channel = 0; Channel < mNumberOfChannels; ++Channel) {
        if (mTracking && mChannels[Channel].mNameChanged)
            Names[Channel] = GetChannelName(Channel);
        if (mTracking && mChannels[Channel].mColourChanged)
            Colours[Channel] = mColours[Channel];
    }
    mSendMessage.SetLength(UWORD(1 + (NAME_SIZE + 1) * mNumberOfChannels));
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    Writer.Field(STATUS_VERSION);
    for (const std::string &Name : Names)
        Writer.Text(CutText(Name, NAME_LENGTH), NAME_SIZE);
    Writer.Bytes(Colours.data(), Colours.size());
    SendTo(Message.mConnectionId, Message.mSource, M_REPLY_OK);
}
