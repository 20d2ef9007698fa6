#pragma once

#include "Object.h"

/// Turns a level into the colour of a light. Step 0 is the loudest; a level belongs to the first step whose threshold
/// it reaches.
namespace nChromaticMeter {

/// How a step's colour is dimmed: not at all, across the steps of that colour, or across the whole range.
enum eIntensityMode : UBYTE { FIXED, ACROSS_COLOUR, ACROSS_RANGE };

inline constexpr sObject OBJECT{"Chromatic Meter", 16};
inline constexpr int STEPS = 5;

inline constexpr sIndexed<sGainParameter> THRESHOLD{{.mId = 0x1000, .mMin = -68, .mMax = -3}, STEPS};
/// Red, green and blue.
inline constexpr sIndexed<sListParameter<UBYTE>> COLOUR{{0x1005, 3}, STEPS};
inline constexpr sIndexed<sByteParameter> INTENSITY_MODE{{.mId = 0x100A, .mDefault = ACROSS_RANGE}, STEPS};
/// Only told, and not to a new subscriber: the colour of each level that comes.
inline constexpr sListParameter<UBYTE> PRESENT_COLOUR{0x100F, 3};

/// A method without subscribers: a level in 1/256 dB, as meters tell it.
inline constexpr sSignedParameter LEVEL{256};

} // namespace nChromaticMeter
