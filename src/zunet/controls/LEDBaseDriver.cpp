/*
 * Makes the cLEDObject through which messages reach an LED driver's WriteLed().
 */
#include "LEDBaseDriver.h"

#include "LEDObject.h"

cLEDBaseDriver::cLEDBaseDriver(const std::string &Name)
{
    CreateAudioObject<cLEDObject>(Name, *this);
}
