#include "ZuNetMessagePool.h"

#include "Trace.h"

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

cZuNetMessage *cStaticZuNetMessPool::GetZuNetMessage()
{
    if (mFree.empty()) {
        const ULONG Growth = mMax == 0 ? mGrowthIncrement : std::min(mGrowthIncrement, mMax - std::min(mMax, mCreated));
        if (Growth == 0) {
            ERR_TRACE("Mess Pools Full");
            return nullptr;
        }
        CreateNewMessages(Growth);
    }
    cZuNetMessage *Message = mFree.back().release();
    mFree.pop_back();
    return Message;
}

void cStaticZuNetMessPool::ReturnZuNetMessage(cZuNetMessage *Message)
{
    mFree.emplace_back(Message);
}

cDynamicZuNetMessPool::cDynamicZuNetMessPool(ULONG ByteCap) : mByteCap(ByteCap)
{
}

cZuNetMessage *cDynamicZuNetMessPool::GetZuNetMessage(UWORD Length)
{
    if (mByteCap != 0 && mBytesHandedOut >= mByteCap) {
        ERR_TRACE("Heap Memory Cap Reached");
        return nullptr;
    }
    mBytesHandedOut += Length;
    return new cZuNetMessage(Length);
}

void cDynamicZuNetMessPool::ReturnZuNetMessage(cZuNetMessage *Message)
{
    mBytesHandedOut -= Message->mLength;
    delete Message;
}

cZuNetMessage *cZuNetMessagePool::GetZuNetMessage(UWORD Length)
{
    return Length > SMALL_MESSAGE_SIZE ? mLarge.GetZuNetMessage(Length) : mSmall.GetZuNetMessage();
}

void cZuNetMessagePool::ReturnZuNetMessage(cZuNetMessage *Message)
{
    if (Message->mLength > SMALL_MESSAGE_SIZE)
        mLarge.ReturnZuNetMessage(Message);
    else
        mSmall.ReturnZuNetMessage(Message);
}
