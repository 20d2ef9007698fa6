#pragma once

#include "SwitchBaseDriver.h"

enum eSwitchMethod : UWORD {
    M_SWITCH_VALUE = PARAMETER_BASE,
    /// Steps up or down, for the driver alone.
    M_SWITCH_DELTA,
};

/// The net object of a switch.
class cSwitchObject : public cNetObject {
public:
    cSwitchObject(const std::string &Name, cSwitchBaseDriver &Driver, bool Scan = true);
    ~cSwitchObject() override { Unregister(); }

    /// Reports nothing.
    void SetValue(UBYTE Value);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    cSwitchBaseDriver &mDriver;
    UBYTE mValue = 0;
    bool mFirstTick = true;
};
