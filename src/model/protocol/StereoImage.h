#pragma once

#include "Object.h"

/// How the two inputs of a stereo pair are combined. Only a pair has an intermediate, with parameters of its own.
namespace nStereoImage {

/// "L / R", "R / L", "L -Pol / R", "R -Pol / L", "Mono", "L / L", "R / R" and "M / S".
enum eStereoImageMode : UBYTE {
    LEFT_RIGHT,
    RIGHT_LEFT,
    LEFT_INVERTED_RIGHT,
    RIGHT_INVERTED_LEFT,
    MONO,
    LEFT_LEFT,
    RIGHT_RIGHT,
    MID_SIDE,
};

inline constexpr sBlock OF_INPUT{"Stereo Image Input Channel ", 7};

/// What pages edit, at the intermediate. The width is in per cent.
inline constexpr sWordParameter WIDTH{.mId = 0x1001, .mMax = 100, .mDefault = 100};
inline constexpr sByteParameter MODE{.mId = 0x1002, .mDefault = LEFT_RIGHT};

/// The same at the object of one input.
inline constexpr sWordParameter CHANNEL_WIDTH{.mId = 0x1000, .mMax = WIDTH.mMax, .mDefault = WIDTH.mDefault};
inline constexpr sByteParameter CHANNEL_MODE{.mId = 0x1001, .mDefault = MODE.mDefault};

/// Where the intermediate is linked with the left and the right input.
inline constexpr sIndexed<sWordParameter> WIDTH_OF_SIDE{{0x1003}, 2, 2};
inline constexpr sIndexed<sByteParameter> MODE_OF_SIDE{{0x1004}, 2, 2};

} // namespace nStereoImage
