#pragma once

#include "Object.h"

/// What an expander is. A unit may send others; they are kept as they come.
enum eSoundbayProductType : UBYTE {
    STRAND_ALPHA,
    STRAND_BETA,
    STRAND_GAMMA,
    STRAND_HUB,
    ROOK_ALPHA,
    ROOK_BETA,
    BASTION_ALPHA,
    GABLE_ALPHA,
    STRAND_DELTA,
    GABLE_DUAL_MASTER,
    STRAND_DUAL_MASTER,
    DRIFT_DUAL_MASTER,
    NO_PRODUCT,
};

/// The link to expanders: on the unit's own Tether port, or behind a Tether card in the I/O port.
namespace nCoilLink {

inline constexpr sObject OF_UNIT{"Gable Net Object", 31};
inline constexpr sObject OF_IO_PORT{"Port B Plus Coil Option Card", 31};
/// The unit's own list of the devices on its Tether port.
inline constexpr sObject STATUS_MANAGER{"Unit Coil Status Manager", 10};

/// Four pairs of a device and the one behind it, then two hubs.
inline constexpr int SLOTS = 10;
inline constexpr UBYTE PRIMARY_HUB = 8;
inline constexpr UBYTE SECONDARY_HUB = 9;
inline constexpr UBYTE NO_SLOT = 0xFF;
/// The ports of a link or a hub, and the cards of a device.
inline constexpr int PORTS = 4;
inline constexpr int CARDS = 4;
/// Inputs, and as many outputs.
inline constexpr int SOCKETS = 128;

inline constexpr sIndexed<sFlagParameter> STEREO_LINK{{0x1000}, 20};
/// Five flags; the first says that the link is up. Only told.
inline constexpr sRecordParameter LOCAL_STATUS{0x1014};
/// An sCoilDeviceStatus for each slot. Only told.
inline constexpr sIndexed<sRecordParameter> DEVICE_STATUS{{0x1015}, SLOTS};

enum eUpdateState : UBYTE { UPDATE_NONE, UPDATE_WANTED, UPDATE_RUNS, UPDATE_COMPLETE, UPDATE_FAILED };

} // namespace nCoilLink

/// One slot of a link. An empty one keeps what its last device was.
struct sCoilDeviceStatus {
    UBYTE mSlot = 0;
    std::uint64_t mMACAddress = 0;
    bool mPresent = false;
    UBYTE mBoardId = 0xFF;
    UBYTE mDeviceId = 0;
    /// The port of the unit or of the hub through which it is reached.
    UBYTE mPort = 0;
    /// The slot's number from the device's discovery until it goes.
    UBYTE mSlotTag = nCoilLink::NO_SLOT;
    nCoilLink::eUpdateState mUpdateState = nCoilLink::UPDATE_NONE;
    bool mLocked = false;
    bool mPSU1Good = false;
    bool mPSU2Good = false;
    bool mLinks[nCoilLink::PORTS] = {};
    UBYTE mIOCards[nCoilLink::CARDS] = {};
    /// The device passes the link on to another one, instead of using its second port for redundancy.
    bool mThruMode = false;
    bool mMonaActive = false;
    UBYTE mFirstInputPort = 0;
    UBYTE mFirstOutputPort = 0;
    eSoundbayProductType mProductType = NO_PRODUCT;

    bool operator==(const sCoilDeviceStatus &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mSlot, Record.mMACAddress, Record.mPresent, Record.mBoardId, Record.mDeviceId, Record.mPort,
                     Record.mSlotTag);
        Fields.template FieldAs<UBYTE>(Record.mUpdateState);
        Fields.Field(Record.mLocked, Record.mPSU1Good, Record.mPSU2Good, Record.mLinks, Record.mIOCards,
                     Record.mThruMode, Record.mMonaActive, Record.mFirstInputPort, Record.mFirstOutputPort);
        Fields.template FieldAs<UBYTE>(Record.mProductType);
    }
};
