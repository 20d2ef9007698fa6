/*
 * Declares the net object that keeps an LED's state between messages and writes it to the driver.
 */
#pragma once

#include "LEDBaseDriver.h"

enum eLEDMethod : UWORD {
    M_LED_STATE = PARAMETER_BASE,
};

/// The net object of an LED.
class cLEDObject : public cNetObject {
public:
    cLEDObject(const std::string &Name, cLEDBaseDriver &Driver) : cNetObject(Name, 1), mDriver(Driver) { }
    // Unregisters while this is still a whole cLEDObject, before its overrides are out of reach.
    ~cLEDObject() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    cLEDBaseDriver &mDriver;
    UBYTE mState = 0;
};
