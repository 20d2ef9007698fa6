#pragma once

#include "OptionCardDiscoveryNetObject.h"
#include "OptionCardDriverBase.h"

class cCoilDeviceManager;
class cPortBSocketType;

/// The I/O port's slot. It is powered and its card set up once, at the start; a card that comes later is not noticed.
class cPortBPlusManager {
public:
    /// A Tether card would run the link.
    cPortBPlusManager(const sUnitHardware &Hardware, cNonVolatileStorageManager &Storage, cPortBSocketType &SocketTypes,
                      cCoilDeviceManager &Link);
    ~cPortBPlusManager();

    /// How many remote preamps its card controls.
    int NumberOfPreamps() const { return mPreamps; }
    void SetRecallFlag(const bool &IsRecalled);
    void TickEvent();

private:
    cHWGPIODriverBase &mGPIODriver;
    int mPreamps = 0;
    std::unique_ptr<cOptionCardDriverBase> mCard;
    std::optional<cOptionCardDiscoveryNetObject> mDiscovery;
};
