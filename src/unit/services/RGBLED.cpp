#include "RGBLED.h"

namespace {

constexpr UWORD FIRST_COLOUR = PARAMETER_BASE;
constexpr UWORD ALL_COLOURS = PARAMETER_BASE + 3;
constexpr UWORD NUMBER_OF_PARAMETERS = 4;

bool IsOneColour(UWORD Method)
{
    return Method >= FIRST_COLOUR && Method < ALL_COLOURS;
}

} // namespace

cRGBLEDNetObject::cRGBLEDNetObject(cRGBLEDDriver &Driver)
    : cNetObject("Front Panel RGB LED", NUMBER_OF_PARAMETERS), mDriver(Driver)
{
}

cRGBLEDNetObject::~cRGBLEDNetObject()
{
    Unregister();
}

void cRGBLEDNetObject::EntrypointMessage(cZuNetMessage &Message)
{
    if (IsOneColour(Message.mMethod)) {
        UWORD Colour = 0;
        if (!Message.GetValues(Colour))
            return;
        mColours[std::size_t(Message.mMethod - FIRST_COLOUR)] = UBYTE(Colour);
    } else if (Message.mMethod == ALL_COLOURS) {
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
    if (IsOneColour(SourceMethod))
        SendValues(ConnectionId, Handle, DestinationMethod, UWORD(mColours[std::size_t(SourceMethod - FIRST_COLOUR)]));
    else
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}
