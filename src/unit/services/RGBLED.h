#pragma once

#include "zunet/objects/NetObject.h"

#include <array>

class cRGBLEDDriver;

/// "Front Panel RGB LED": a parameter for each colour, and one for all three.
class cRGBLEDNetObject : public cNetObject {
public:
    explicit cRGBLEDNetObject(cRGBLEDDriver &Driver);
    ~cRGBLEDNetObject() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    cRGBLEDDriver &mDriver;
    /// Red, green, blue.
    std::array<UBYTE, 3> mColours{};
};

/// The LED on the unit's front; a desktop has none. Owns "Front Panel RGB LED".
class cRGBLEDDriver {
public:
    virtual ~cRGBLEDDriver() = default;
    virtual void SetRGBLED(UBYTE /*Red*/, UBYTE /*Green*/, UBYTE /*Blue*/) { }

private:
    cRGBLEDNetObject mNetObject{*this};
};
