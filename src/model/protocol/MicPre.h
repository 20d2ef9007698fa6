#pragma once

#include "Object.h"

/// The preamp of an input socket: of the unit itself, of an expander on the tether link, or of the I/O port.
namespace nMicPre {

inline constexpr sBlock OF_UNIT{"Unit Analogue Input, Number ", 6};
inline constexpr sBlock OF_TETHER{"Unit Tether Analogue Input, Number ", 6};
inline constexpr sBlock OF_IO_PORT{"Port B Analogue Input, Number ", 6};

inline constexpr sGainParameter GAIN{.mId = 0x1001, .mMin = 5, .mMax = 60, .mDefault = 5};
inline constexpr sFlagParameter PHANTOM_POWER{0x1003};
inline constexpr sFlagParameter PAD{0x1004};

} // namespace nMicPre
