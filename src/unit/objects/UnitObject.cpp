/*
 * Handles the methods that set, fetch or reset a unit object's whole state, and leaves the others
 * to cNetObject.
 */
#include "UnitObject.h"

#include "Trace.h"

void cUnitObject::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case M_ALL_SET_CURRENT_STORE:
        SetStatus(Message, false);
        break;
    case M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED:
        if (!mRecallSafe)
            SetStatus(Message, true);
        break;
    case M_ALL_GET_CURRENT_STORE: {
        // A writer without a buffer only measures. The message gets its length from this first
        // pass, so both passes must write the same fields.
        cFieldWriter Counter;
        GetStatus(Counter);
        mSendMessage.SetLength(UWORD(Counter.Offset()));
        cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
        GetStatus(Writer);
        SendTo(Message.mConnectionId, Message.mSource, M_REPLY_OK);
        break;
    }
    case M_ALL_COPY_DEFAULT_TO_CURRENT_STORE:
        LoadDefaultsAndInform();
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cUnitObject::LoadDefaultsAndInform()
{
    ERR_TRACE("Object %s has no defaults to load", GetName());
}

void cUnitObject::TraceShortMessage(const cZuNetMessage &Message) const
{
    ERR_TRACE("Message too short: %s, Method: 0x%X, Length: %d", GetName(), Message.mMethod, Message.mLength);
}
