/*
 * Packs a rotary's setting into messages and reads it back, both through the one field list in
 * Fields.
 */
#include "IPCtlrContinuousControllerSetting.h"

#include "zunet/objects/ZuNetMessage.h"

void cIPCtlrContinuousControllerSetting::SetLengthAndPackMessage(cZuNetMessage &Message) const
{
    PackRecord(Message, *this);
}

void cIPCtlrContinuousControllerSetting::PackMessage(cZuNetMessage &Message, int &Offset) const
{
    Offset = int(WriteFields(*this, Message.mData.get(), Message.mLength, std::size_t(Offset)));
}

bool cIPCtlrContinuousControllerSetting::FromMessage(const cZuNetMessage &Message, int &Offset)
{
    if (!UnpackRecord(Message, *this, Offset))
        return false;
    // Eight single bytes and two words make the 12, so a new field has to change GetSizeofData
    // too.
    Offset += GetSizeofData();
    return true;
}
