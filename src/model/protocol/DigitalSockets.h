#pragma once

#include "Object.h"

/// The sample rate converters of digital sockets, on the tether link or behind the I/O port. One object serves two
/// channels: its number is half of theirs.
namespace nDigitalInput {

inline constexpr sBlock OF_TETHER{"Unit Tether Digital Input, Number ", 1};
inline constexpr sBlock OF_IO_PORT{"Port B Digital Input, Number ", 1};

inline constexpr sFlagParameter SRC_BYPASS{0x1000};

} // namespace nDigitalInput

namespace nDigitalOutput {

inline constexpr sBlock OF_TETHER{"Unit Tether Digital Output, Number ", 1};
inline constexpr sBlock OF_IO_PORT{"Port B Digital Output, Number ", 1};

/// 0 to 3: 44.1, 48, 88.2 and 96 kHz.
inline constexpr sByteParameter SAMPLE_RATE{0x1000, 3};

} // namespace nDigitalOutput
