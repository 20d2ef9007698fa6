/*
 * Answers for a fixed table of values: PackValue puts the constant into mSendMessage, where
 * EntrypointMessage compares it with what came in and UpdateNewObject sends it.
 */
#include "ZerodBInput.h"

namespace {

constexpr struct {
    UWORD mValue;
    bool mIsByte = false;
} VALUES[] = {{0x9400}, {0, true}, {1, true}, {0x8000}, {0}};

} // namespace

cZerodBInput::cZerodBInput() : cNetObject(NAME, std::size(VALUES))
{
}

bool cZerodBInput::PackValue(UWORD Parameter)
{
    // A parameter below the base wraps to a large index and fails the same test.
    const UWORD Index = Parameter - PARAMETER_BASE;
    if (Index >= std::size(VALUES))
        return false;
    if (VALUES[Index].mIsByte)
        mSendMessage.SetValues(UBYTE(VALUES[Index].mValue));
    else
        mSendMessage.SetValues(VALUES[Index].mValue);
    return true;
}

void cZerodBInput::EntrypointMessage(cZuNetMessage &Message)
{
    // The same bytes get no answer. The length comes first, so that memcmp does not read past
    // short data.
    if (!PackValue(Message.mMethod))
        cNetObject::EntrypointMessage(Message);
    else if (Message.mLength < mSendMessage.mLength ||
             std::memcmp(Message.mData.get(), mSendMessage.mData.get(), mSendMessage.mLength) != 0)
        InformEverybodyOf(Message.mMethod);
}

void cZerodBInput::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (PackValue(SourceMethod))
        SendTo(ConnectionId, Handle, DestinationMethod);
}
