#include "ConnectionEntrance.h"

#include "objects/RegistryRouter.h"
#include "objects/Syscall.h"

#include "Trace.h"

void cConnectionEntrance::Post(cZuNetMessage &Message)
{
    constexpr UWORD SUBSCRIPTION_LENGTH = 8;

    Message.mConnectionId = mConnectionId;
    if (Message.mMethod == M_OBJECT_ADD_TO_INFORM_LIST || Message.mMethod == M_OBJECT_REMOVE_FROM_INFORM_LIST) {
        if (Message.mLength < SUBSCRIPTION_LENGTH) {
            ERR_TRACE("Short subscription dropped, Length: %d, mConnectionId = %d", Message.mLength, mConnectionId);
            return;
        }
        // A peer can only subscribe itself.
        Message.SetDataBufferUWORD(mConnectionId, 0);
    }
    std::lock_guard Lock(mMutex);
    if (!mClosed)
        gRegistryRouter->PostLocalMessage(Message);
}

void cConnectionEntrance::Close()
{
    std::lock_guard Lock(mMutex);
    mClosed = true;
}
