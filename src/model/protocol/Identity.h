#pragma once

#include "Object.h"

/// Tells what a unit is, and takes its name, its network settings and the security of MIDI over TCP.
namespace nIdentity {

inline constexpr sObject OBJECT{"Box Identification", 8};

inline constexpr sByteParameter TCP_MIDI_SECURITY{0x1002};
/// Only told: the security in force, whether credentials are in use, and whether others wait.
inline constexpr sListParameter<UBYTE> TLS_STATUS{0x1003, 3};
/// Only told, without data.
inline constexpr sRecordParameter TLS_UPLOAD_ACCEPTED{0x1004};
/// Only told: why.
inline constexpr sTextParameter TLS_UPLOAD_FAILED{0x1005};
inline constexpr sRecordParameter UPLOAD_TLS_CREDENTIALS{0x1006};
inline constexpr sRecordParameter CANCEL_TLS_UPLOAD{0x1007};

} // namespace nIdentity

/// What clients ask "Box Identification", the first object of a unit that they reach. Each answer is a M_REPLY_OK;
/// those that change something get none.
enum eIdentityMethod : UWORD {
    M_GET_BOX_TYPE = 0x100,
    M_GET_BOOT_STATUS,
    M_GET_VERSION_STRING,
    M_GET_UNIT_NAME,
    M_SET_UNIT_NAME,
    M_GET_NETWORK_SETTINGS,
    M_SET_NETWORK_SETTINGS,
    M_GET_LPC_VERSION,
    M_SYNC_FILE_SYSTEM,
    M_GET_DIP_SWITCH_SETTINGS,
    M_REBOOT,
    M_GET_EXPANSION_MODULE_TYPE,
    M_GET_IP_AND_MAC_ADDRESSES,
};

/// A unit with one of them has nothing but its identity.
enum eHardwareFailure : UBYTE {
    NO_HARDWARE_FAILURE = 0,
    FAILURE_LPC_CONNECTION = 1,
    FAILURE_MIX_FPGA = 2,
    FAILURE_TETHER_FPGA = 3,
    FAILURE_IO_PORT_FPGA = 4,
};

enum eExpansionModuleType : UBYTE {
    EXPANSION_MODULE_AEC = 1,
    EXPANSION_MODULE_TEST = 33,
    EXPANSION_MODULE_NONE = 63,
};
