#pragma once

#include "SettingForm.h"

/// Something that several kinds of net objects contain, with parameters among theirs. It handles those parameters in
/// the object's name; within the part they are counted from its first.
class cObjectPart {
protected:
    cObjectPart(cNetObject &Object, UWORD FirstMethod) : mObject(Object), mFirstMethod(FirstMethod) { }
    ~cObjectPart() = default;

    UWORD ParameterOf(UWORD Method) const { return UWORD(Method - mFirstMethod); }

    /// Tells every subscriber of the parameter the data of mSendMessage.
    void InformEverybodyOf(UWORD Parameter)
    {
        mSendMessage.mConnectionId = INVALID_CONNECTION;
        InformOthersOf(Parameter);
    }
    /// The same but for whoever sent the message that is the cause.
    void InformOthersOf(UWORD Parameter, const cZuNetMessage &Cause)
    {
        mSendMessage.mConnectionId = Cause.mConnectionId;
        mSendMessage.mSource = Cause.mSource;
        InformOthersOf(Parameter);
    }
    void SendTo(UWORD ConnectionId, UWORD Handle, UWORD Method)
    {
        mSendMessage.mConnectionId = ConnectionId;
        mSendMessage.mDestination = Handle;
        mSendMessage.mSource = mObject.GetHandle();
        mSendMessage.mMethod = Method;
        SyscallSendMessage(mSendMessage);
    }

    cNetObject &mObject;
    const UWORD mFirstMethod;
    cZuNetMessage mSendMessage;

private:
    void InformOthersOf(UWORD Parameter)
    {
        mSendMessage.mMethod = UWORD(mFirstMethod + Parameter);
        mObject.InformOtherObjects(mSendMessage);
    }
};
