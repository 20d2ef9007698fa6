/*
 * Fills a scene's network message either from a button's message, cut to the size of that
 * message's payload array, or from a serialised record of either version at an offset in a ZuNet
 * message.
 */
#include "CustomIPMessageForPresets.h"

#include "base/Trace.h"
#include "model/controllers/SoftControlSetting.h"
#include "zunet/objects/ZuNetMessage.h"

sCustomIPMessageForPresets::sCustomIPMessageForPresets(const sCustomIPMessage &Message)
    : mSendType(Message.mSendType), mAddress(Message.mAddress, strnlen(Message.mAddress, sizeof Message.mAddress)),
      mPort(Message.mPort), mLength(std::min<UWORD>(Message.mLength, sizeof Message.mPayload))
{
    std::copy_n(Message.mPayload, mLength, mPayload);
}

bool sCustomIPMessageForPresets::FromMessage(const cZuNetMessage &Message, int Offset, UBYTE Version)
{
    if (Version != 1 && Version != VERSION) {
        ERR_TRACE("Invalid Version");
        return false;
    }
    // Reading goes into a local record, so that a failed check leaves this one as it was.
    sCustomIPMessageForPresets Read;
    cFieldReader Reader(Message.mData.get(), Message.mLength, std::size_t(Offset));
    Fields(Read, Reader, Version);
    // Fields takes at most MAX_LENGTH payload bytes whatever the length says: with 1200 it takes
    // 1000, and the record is refused here.
    if (Read.mLength > (Version == VERSION ? MAX_LENGTH : sizeof sCustomIPMessage::mPayload)) {
        ERR_TRACE("Length %d greater max allowed string length", Read.mLength);
        return false;
    }
    if (!Reader.Complete()) {
        ERR_TRACE("Message too short: custom IP message, Length: %d", Message.mLength);
        return false;
    }
    *this = Read;
    return true;
}
