#pragma once

#include "base/ZemUnitType.h"
#include "unit/expansion/link/GableDriver.h"
#include "unit/expansion/slot/PortBPlusManager.h"
#include "unit/expansion/slot/PortBSocketType.h"

/// The sockets that a unit can gain: expanders on its Tether port, which only the Zem-64 has, and whatever the card in
/// its I/O port brings.
class cExpansion {
public:
    cExpansion(nZemUnitType::eZemUnitType UnitType, const sUnitHardware &Hardware, cNonVolatileStorageManager &Storage,
               cChannelMapper &ChannelMapper, const sRecall &Recall);

    cInputDriverBase &IOPort() { return mIOPort; }
    /// Null on a unit without that port.
    cInputDriverBase *Tether() { return mTether ? &*mTether : nullptr; }

    /// The hardware's tick.
    void TickEvent();

private:
    cPortBSocketType mSocketTypes;
    /// Its preamp objects are those of a Dante card, too.
    cExpanderPort mIOPort;
    cPortBPlusManager mSlot;
    std::optional<cGableDriver> mTether;
};
