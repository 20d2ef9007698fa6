#pragma once

#include "OptionCardDriverBase.h"

class cCoilDeviceManager;

/// The Tether card: an expander link in the I/O port.
class cTetherOptionCardDriver : public cOptionCardDriverBase {
public:
    cTetherOptionCardDriver(const sUnitHardware &Hardware, cCoilDeviceManager &Link);

    bool SetupCard() override;
    void DoMoreSetup() override;
    void TickEvent() override;

private:
    cCoilDeviceManager &mLink;
};
