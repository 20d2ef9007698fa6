#include "ZuNetMessagePool.h"

#include "base/Trace.h"

#include <algorithm>

cStaticZuNetMessPool::cStaticZuNetMessPool(UWORD MessageSize, ULONG Initial, ULONG Max, ULONG GrowthIncrement)
    : mMessageSize(MessageSize), mMax(Max), mGrowthIncrement(GrowthIncrement)
{
    if (Max != 0 && Max != Initial) {
        if (GrowthIncrement == 0)
            ERR_TRACE("No GrowthIncrement set, but Initial != Max, so growth expected!");
        else if ((Max - Initial) % GrowthIncrement != 0)
            ERR_TRACE("GrowthIncrement set, but not a modulo of the Max! %lu",
                      static_cast<unsigned long>((Max - Initial) % GrowthIncrement));
    }
    CreateNewMessages(Initial);
}

void cStaticZuNetMessPool::CreateNewMessages(ULONG Count)
{
    mCreated += Count;
    mFree.reserve(mCreated);
    for (ULONG i = 0; i < Count; ++i)
        mFree.push_back(std::make_unique<cZuNetMessage>(mMessageSize));
}

std::unique_ptr<cZuNetMessage> cStaticZuNetMessPool::GetZuNetMessage()
{
    if (mFree.empty()) {
        const ULONG Growth = mMax == 0 ? mGrowthIncrement : std::min(mGrowthIncrement, mMax - std::min(mMax, mCreated));
        if (Growth == 0) {
            ERR_TRACE("Mess Pools Full");
            return nullptr;
        }
        CreateNewMessages(Growth);
    }
    std::unique_ptr<cZuNetMessage> Message = std::move(mFree.back());
    mFree.pop_back();
    return Message;
}

void cStaticZuNetMessPool::ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message)
{
    mFree.push_back(std::move(Message));
}

cDynamicZuNetMessPool::cDynamicZuNetMessPool(ULONG ByteCap) : mByteCap(ByteCap)
{
}

std::unique_ptr<cZuNetMessage> cDynamicZuNetMessPool::GetZuNetMessage(UWORD Length)
{
    if (mByteCap != 0 && mBytesHandedOut >= mByteCap) {
        ERR_TRACE("Heap Memory Cap Reached");
        return nullptr;
    }
    mBytesHandedOut += Length;
    return std::make_unique<cZuNetMessage>(Length);
}

void cDynamicZuNetMessPool::ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message)
{
    mBytesHandedOut -= Message->mLength;
}

cZuNetMessagePool::cZuNetMessagePool(ULONG MaxSmallMessages)
    : mSmall(SMALL_MESSAGE_SIZE, NEW_SMALL_MESSAGES, MaxSmallMessages, NEW_SMALL_MESSAGES), mLarge(0)
{
}

std::unique_ptr<cZuNetMessage> cZuNetMessagePool::GetZuNetMessage(UWORD Length)
{
    return Length > SMALL_MESSAGE_SIZE ? mLarge.GetZuNetMessage(Length) : mSmall.GetZuNetMessage();
}

void cZuNetMessagePool::ReturnZuNetMessage(std::unique_ptr<cZuNetMessage> Message)
{
    if (Message->mLength > SMALL_MESSAGE_SIZE)
        mLarge.ReturnZuNetMessage(std::move(Message));
    else
        mSmall.ReturnZuNetMessage(std::move(Message));
}
