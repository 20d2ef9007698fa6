#include "CustomIPSend.h"

#include "IPMessageSender.h"

#include "base/Trace.h"
#include "model/protocol/CustomIPSend.h"

cCustomIPSend::cCustomIPSend(bool IsInRack) : cUnitObject(nCustomIPSend::OBJECT.mName, 0), mIsInRack(IsInRack)
{
}

cCustomIPSend::~cCustomIPSend()
{
    Unregister();
}

void cCustomIPSend::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == nCustomIPSend::M_SET_MESSAGE)
        mMessage.FromMessage(Message, 0, sCustomIPMessageForPresets::VERSION);
    else
        cUnitObject::EntrypointMessage(Message);
}

void cCustomIPSend::GetStatus(cFieldWriter &Status) const
{
    Status.Field(sCustomIPMessageForPresets::VERSION);
    Status.Field(mMessage);
}

void cCustomIPSend::SetStatus(const cZuNetMessage &Status, bool)
{
    UBYTE Version = 0;
    sCustomIPMessageForPresets Message;
    if (!Status.GetValues(Version) || !Message.FromMessage(Status, sizeof Version, Version) || Message.mLength == 0)
        return;
    if (mIsInRack)
        cIPMessageSender Sender(Message);
    else
        NOTIF_TRACE("The preset's IP message to %s is not sent: this unit is offline", Message.mAddress.c_str());
}
