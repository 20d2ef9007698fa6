#pragma once

#include "Object.h"

/// Which card is in the I/O port; only told.
namespace nOptionCard {

inline constexpr sObject OBJECT{"Option Card Discovery", 1};

inline constexpr sByteParameter ID{0x1000};

} // namespace nOptionCard

/// Which controls an input has.
enum eInputSocketType : UBYTE { SOCKET_PLAIN, SOCKET_DIGITAL, SOCKET_PREAMP, SOCKET_DELUXE_PREAMP };

/// What the inputs of the I/O port are.
namespace nSocketTypes {

inline constexpr sObject OBJECT{"Port B Socket Type", 128};

/// An eInputSocketType.
inline constexpr sIndexed<sByteParameter> TYPE{{0x1000}, 128};

} // namespace nSocketTypes

namespace nWaves {

inline constexpr sObject OBJECT{"Port B Waves3", 1};

/// The card's network is joined with the unit's.
inline constexpr sFlagParameter BRIDGING{0x1000};

} // namespace nWaves

namespace nDante {

inline constexpr sObject OBJECT{"Port B Dante", 386};
inline constexpr int PREAMPS = 128;

/// Only told.
inline constexpr sTextParameter VERSION{0x1000, 128};
inline constexpr sIndexed<sGainParameter> GAIN{{.mId = 0x1001, .mDefault = 5}, PREAMPS};
inline constexpr sIndexed<sFlagParameter> PAD{{0x1081}, PREAMPS};
inline constexpr sIndexed<sFlagParameter> PHANTOM_POWER{{0x1101}, PREAMPS};
inline constexpr sFlagParameter BRIDGING{0x1181};

} // namespace nDante

namespace nMADI {

inline constexpr sObject OBJECT{"Port B MADI Mk2", 36};
inline constexpr int LINKS = 2;

// What each link receives; only told.
inline constexpr sIndexed<sByteParameter> CHANNEL_COUNT{{0x1000}, LINKS};
inline constexpr sIndexed<sFlagParameter> HAS_SIGNAL{{0x1002}, LINKS};
inline constexpr sIndexed<sFlagParameter> HAS_CLOCK{{0x1004}, LINKS};
inline constexpr sIndexed<sFlagParameter> STREAM_LOCK{{0x1006}, LINKS};
inline constexpr sIndexed<sFlagParameter> STREAM_OK{{0x1008}, LINKS};
inline constexpr sIndexed<sFlagParameter> SYMBOL_ERROR{{0x100A}, LINKS};
inline constexpr sIndexed<sFlagParameter> PARITY_ERROR{{0x100C}, LINKS};
inline constexpr sIndexed<sFlagParameter> PARITY_INVERTED{{0x100E}, LINKS};
inline constexpr sIndexed<sFlagParameter> PARITY_STUCK_HIGH{{0x1010}, LINKS};
inline constexpr sIndexed<sFlagParameter> PARITY_STUCK_LOW{{0x1012}, LINKS};
inline constexpr sIndexed<sFlagParameter> VALID_INVERTED{{0x1014}, LINKS};
inline constexpr sIndexed<sFlagParameter> ACTIVE_INVERTED{{0x1016}, LINKS};

enum eMADIRxMode : UBYTE { RX_48K, RX_96K_HIGH_SPEED, RX_96K_SMUX };
enum eSyncSource : UBYTE { SYNC_LINK_1, SYNC_LINK_2, SYNC_WORD_CLOCK };

/// Other values are refused: the sender is told what holds.
inline constexpr sByteParameter RX_MODE{0x1018};
inline constexpr sByteParameter SYNC_SOURCE{0x1019};
inline constexpr sFlagParameter WORD_CLOCK_OUT{0x101A, true};
inline constexpr sFlagParameter REDUNDANT{0x101B};
inline constexpr sIndexed<sFlagParameter> IGNORE_SYMBOL_ERRORS{{0x101C}, LINKS};
inline constexpr sIndexed<sFlagParameter> IGNORE_PARITY{{0x101E}, LINKS};
inline constexpr sIndexed<sFlagParameter> IGNORE_VALID{{0x1020}, LINKS};
inline constexpr sIndexed<sFlagParameter> IGNORE_ACTIVE{{0x1022}, LINKS};

} // namespace nMADI
