#pragma once

#include "model/expansion/ExpanderTypes.h"

#include <array>

/// One slot of a link: what is published of it, and what only the unit needs.
struct sDiscoveredCoilDevice : sCoilDeviceStatus {
    /// A device has answered; it is present once it has confirmed its slot.
    bool IsOccupied() const { return mSlotTag != nCoilLink::NO_SLOT; }
    const sSoundbayProduct &Product() const { return ProductOf(mProductType); }
    bool IsDrift() const { return Product().mFamily == sSoundbayProduct::DRIFT; }

    const sSoundbayDevice *mModel = nullptr;
    /// It must be published again.
    bool mHasChanged = false;
    /// Rounds of discovery since it was last heard.
    int mSilentRounds = 0;
    bool mNeedsUpdate = false;
    /// Of a hub: which of its ports have link.
    bool mHubPortLinks[nCoilLink::PORTS] = {};
    /// Drift devices number their cards together.
    UBYTE mFirstDriftCard = 0;
};

using tCoilSlots = std::array<sDiscoveredCoilDevice, nCoilLink::SLOTS>;
