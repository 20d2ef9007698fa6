/*
 * Carries the messages of a connection from its own thread to the syscall thread. LetIn moves the
 * taken frames into mWaiting under mMutex, blocking while too much waits there, and asks for a
 * delivery. Deliver swaps mWaiting into mDelivery and unpacks from that without holding the mutex.
 * Close shuts the entrance and hands what is left to the router.
 */
#include "ConnectionEntrance.h"

#include "ConnectionBase.h"

#include "base/Trace.h"
#include "zunet/objects/ConnectionTable.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/objects/Syscall.h"

namespace {

/// So many bytes may wait, and a little more.
constexpr std::size_t ENOUGH_WAITING = 0x40000;
constexpr int MESSAGES_AT_ONCE = 100;

} // namespace

void cConnectionEntrance::LetIn()
{
    if (mTaken.IsEmpty())
        return;
    std::unique_lock Lock(mMutex);
    mRoom.wait(Lock, [this] { return mClosed || mWaiting.Bytes().size() < ENOUGH_WAITING; });
    // Only frames that enter an empty buffer need a request: Deliver goes on until it finds
    // mWaiting empty, or else asks again itself.
    const bool IsFirst = !mClosed && mWaiting.IsEmpty();
    if (IsFirst)
        std::swap(mWaiting, mTaken);
    else if (!mClosed)
        mWaiting.Append(mTaken.Bytes());
    Lock.unlock();
    mTaken.Clear();
    if (IsFirst)
        AskForDelivery();
}

void cConnectionEntrance::AskForDelivery()
{
    cZuNetMessage Request;
    Request.mConnectionId = MESSAGES_ARRIVED;
    Request.mSource = mConnectionId;
    gRegistryRouter->PostLocalMessage(Request);
}

void cConnectionEntrance::Deliver()
{
    cZuNetMessage Message;
    const auto MayGoOn = [this] { return !cPeerWaits::Is(mConnectionId) && !gRegistryRouter->IsPollLockWanted(); };
    for (int i = 0; i < MESSAGES_AT_ONCE && MayGoOn(); ++i) {
        if (!Next(Message))
            return;
        gRegistryRouter->Deliver(Message);
    }
    AskForDelivery();
}

void cConnectionEntrance::Close()
{
    {
        std::lock_guard Lock(mMutex);
        mClosed = true;
        // Wakes a LetIn that waits for room; it then drops its frames, so the loop below comes to
        // an end.
        mRoom.notify_one();
    }
    for (cZuNetMessage Message; Next(Message);)
        gRegistryRouter->PostLocalMessage(Message);
}

bool cConnectionEntrance::Next(cZuNetMessage &Message)
{
    constexpr UWORD SUBSCRIPTION_LENGTH = 8;

    for (;;) {
        while (!cConnectionBase::UnpackMessage(mUndelivered, Message)) {
            // mUndelivered points into mDelivery, so the buffer may change only when no message is
            // left to unpack from it.
            mDelivery.Clear();
            std::lock_guard Lock(mMutex);
            std::swap(mDelivery, mWaiting);
            mRoom.notify_one();
            if (mDelivery.IsEmpty())
                return false;
            mUndelivered = mDelivery.Bytes();
        }
        Message.mConnectionId = mConnectionId;
        if (Message.mMethod != M_OBJECT_ADD_TO_INFORM_LIST && Message.mMethod != M_OBJECT_REMOVE_FROM_INFORM_LIST)
            return true;
        if (Message.mLength >= SUBSCRIPTION_LENGTH) {
            // A peer can only subscribe itself.
            Message.SetDataBufferUWORD(mConnectionId, 0);
            return true;
        }
        ERR_TRACE("Short subscription dropped, Length: %d, mConnectionId = %d", Message.mLength, mConnectionId);
    }
}
