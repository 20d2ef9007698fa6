#include "CustomIPSend.h"

#include "IPMessageSender.h"

#include "model/protocol/CustomIPSend.h"

cCustomIPSend::cCustomIPSend() : cUnitObject(nCustomIPSend::OBJECT.mName, 0)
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
    if (Status.GetValues(Version) && mMessage.FromMessage(Status, sizeof Version, Version) && mMessage.mLength > 0)
        cIPMessageSender Sender(mMessage);
}
