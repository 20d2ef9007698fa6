#pragma once

#include "base/ZemUnitType.h"
#include "unit/expansion/link/GableDriver.h"
#include "unit/expansion/slot/PortBPlusManager.h"
#include "unit/expansion/slot/PortBSocketType.h"
#include "unit/objects/UnitFollower.h"

/// The sockets that a unit can gain: expanders on its Tether port, which only the Zem-64 has, and whatever the card in
/// its I/O port brings.
class cExpansion : cUnitFollower {
public:
    cExpansion(nZemUnitType::eZemUnitType UnitType, const sUnitHardware &Hardware, cNonVolatileStorageManager &Storage,
               cChannelMapper &ChannelMapper, tList &Followers);
    virtual ~cExpansion() = default;

    cInputDriverBase &IOPort() { return mIOPort; }
    /// Null on a unit without that port.
    cInputDriverBase *Tether() { return mTether ? &*mTether : nullptr; }

    /// The hardware's tick.
    void TickEvent();

private:
    void SetRecallFilters(const cUnitSceneSafesOrRecallFilter &Filter) override;

    cPortBSocketType mSocketTypes;
    /// Its preamp objects are those of a Dante card, too.
    cExpanderPort mIOPort;
    cPortBPlusManager mSlot;
    std::optional<cGableDriver> mTether;
};
