#pragma once

#include "Object.h"

/// Sends a channel's signal out and takes it back. Where to and from is a matter of the patch bay.
namespace nInsert {

/// "Digital", "Analogue" and "-10 dBV".
enum eInsertLevelMode : UBYTE { DIGITAL, ANALOGUE, MINUS_10_DBV };

/// Insert A and insert B.
inline constexpr sBlock OF_INPUT[] = {{"Insert 1, Input Channel ", 3}, {"Insert 2, Input Channel ", 3}};
inline constexpr sBlock OF_ZONE{"Insert, Zone ", 3, "Insert, Zone Channel "};
/// Never assigned, and without an intermediate.
inline constexpr sBlock OF_WAY{"Insert, XOver Zone ", 3, nullptr};
inline constexpr sBlocks OF_MIXES{.mOfZone = OF_ZONE, .mOfWay = OF_WAY};

/// Only told: whether a source is patched to the return.
inline constexpr sFlagParameter ASSIGNED{0x1000};
inline constexpr sFlagParameter BYPASS{0x1001};
inline constexpr sByteParameter LEVEL_MODE{.mId = 0x1002, .mDefault = DIGITAL};

} // namespace nInsert
