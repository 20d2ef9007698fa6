#pragma once

#include "Mixer.h"

/// A copy of an input's signal that can be patched to outputs. It has no intermediate: that of a stereo pair's right
/// half follows the left one's trim, which pages send to both.
namespace nDirectOutput {

inline constexpr sBlock OF_INPUT{"Direct Output, Input Channel ", 6, nullptr};

inline constexpr sGainParameter TRIM = Fader(0x1001);

// From nGlobalDirectOutputs.
inline constexpr sByteParameter SOURCE_POINT{0x1000};
inline constexpr sFlagParameter FOLLOW_FADER{0x1002};
inline constexpr sFlagParameter FOLLOW_MUTE{0x1003};
inline constexpr sFlagParameter FOLLOW_ALL{0x1004};

// From the mixer; the first two are methods without subscribers.
inline constexpr sGainParameter INPUT_FADER{256};
inline constexpr sFlagParameter INPUT_MUTE{257};
inline constexpr sGainParameter INPUT_TOTAL{0x1005};

} // namespace nDirectOutput

/// Where the direct outputs take an input's signal.
enum eInputChannelSourcePoint : UBYTE {
    SOURCE_POST_PREAMP = 0,
    SOURCE_POST_GATE = 2,
    SOURCE_POST_INSERT_A = 3,
    SOURCE_POST_PEQ = 4,
    SOURCE_POST_COMPRESSOR = 5,
    SOURCE_POST_INSERT_B = 6,
    SOURCE_POST_DELAY = 7,
};

/// What all direct outputs share.
namespace nGlobalDirectOutputs {

inline constexpr sObject OBJECT{"Global Direct Outputs", 4};

inline constexpr sByteParameter SOURCE_POINT{.mId = 0x1000, .mDefault = SOURCE_POST_PREAMP};
inline constexpr sFlagParameter FOLLOW_FADER{0x1001};
inline constexpr sFlagParameter FOLLOW_MUTE{0x1002};
/// Fader and mute of the input and of its control groups.
inline constexpr sFlagParameter FOLLOW_ALL{0x1003};

} // namespace nGlobalDirectOutputs
