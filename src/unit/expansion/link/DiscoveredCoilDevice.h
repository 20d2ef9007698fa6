#pragma once

#include "model/expansion/ExpanderTypes.h"

#include <array>

/// What a device without a slot says of itself when it is asked.
struct sDiscoveryReply {
    UBYTE mAddress[6];
    UBYTE mDeviceId;
    /// Of a Coil device two digits.
    UBYTE mMajor;
    UBYTE mMinor;
    UBYTE mPort;
    UBYTE mCards[nCoilLink::CARDS];

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mAddress, Record.mDeviceId, Record.mMajor, Record.mMinor, Record.mPort, Record.mCards);
    }

    sSoundbayProduct::eFamily Family() const { return mMajor < '0' ? sSoundbayProduct::DRIFT : sSoundbayProduct::COIL; }
    bool HasOldFirmware() const { return UBYTE((mMajor - '0') * 10 + mMinor - '0') < 20; }

    std::uint64_t MACAddress() const
    {
        std::uint64_t Address = 0;
        for (std::size_t Byte = 0; Byte < std::size(mAddress); ++Byte)
            Address |= std::uint64_t(mAddress[Byte]) << 8 * Byte;
        return Address;
    }
    bool IsAddressSet() const
    {
        constexpr ULONG SERIAL_NUMBER = 0xFFFFFF;
        return (MACAddress() & SERIAL_NUMBER) != 0 && (MACAddress() & SERIAL_NUMBER) != SERIAL_NUMBER;
    }
};

/// One slot of a link: what is published of it, and what only the unit needs.
struct sDiscoveredCoilDevice : sCoilDeviceStatus {
    /// A device has answered; it is present once it has confirmed its slot.
    bool IsOccupied() const { return mSlotTag != nCoilLink::NO_SLOT; }
    const sSoundbayProduct &Product() const { return ProductOf(mProductType); }
    /// The device's sockets are the link's, and are to hold the link's settings.
    bool IsInUse() const { return mPresent && !mNeedsUpdate && Product().HasLocalIO(); }
    bool IsDrift() const { return Product().mFamily == sSoundbayProduct::DRIFT; }

    const sSoundbayDevice *mModel = nullptr;
    /// The slot must be published again.
    bool mHasChanged = false;
    /// Rounds of discovery since it was last heard.
    int mSilentRounds = 0;
    /// A question was answered twice: this round, and for how many rounds in a row.
    bool mHasRival = false;
    int mRoundsWithRival = 0;
    bool mNeedsUpdate = false;
    /// Of a hub: which of its ports have link.
    bool mHubPortLinks[nCoilLink::PORTS] = {};
    /// Drift devices number their cards together.
    UBYTE mFirstDriftCard = 0;
};

using tCoilSlots = std::array<sDiscoveredCoilDevice, nCoilLink::SLOTS>;
