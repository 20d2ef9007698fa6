#include "RGBLED.h"

#include "model/protocol/FrontPanel.h"

using namespace nRGBLED;

cRGBLEDNetObject::cRGBLEDNetObject(cRGBLEDDriver &Driver)
    : cNetObject(OBJECT.mName, OBJECT.mParameters), mDriver(Driver)
{
}

cRGBLEDNetObject::~cRGBLEDNetObject()
{
    Unregister();
}

void cRGBLEDNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    if (const auto Index = COLOUR.IndexOf(Message.mMethod)) {
        UWORD Colour = 0;
        if (!Message.GetValues(Colour))
            return;
        mColours[std::size_t(*Index)] = UBYTE(Colour);
    } else if (Message.mMethod == ALL_COLOURS.mId) {
        if (!Message.GetValues(mColours[0], mColours[1], mColours[2]))
            return;
    } else {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    mDriver.SetRGBLED(mColours[0], mColours[1], mColours[2]);
    InformOtherObjects(Message);
}

void cRGBLEDNetObject::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (const auto Index = COLOUR.IndexOf(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, UWORD(mColours[std::size_t(*Index)]));
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
