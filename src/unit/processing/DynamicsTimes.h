#pragma once

#include "base/Types.h"

/// Time words as the dynamics processors of the DSP want them.

/// One sample of the 96 kHz audio path.
inline constexpr double SAMPLE_INTERVAL = 1.0416666555101983e-05;

/// How far a one-pole smoother gets in one sample; 1.0, 0x10000000, for no time at all.
ULONG SmoothingCoefficient(double TimeConstant);
