/*
 * Turns a time constant in seconds into a smoother's fixed-point coefficient; zero or negative
 * times give UNITY.
 */
#include "DynamicsTimes.h"

#include "unit/dsp/FPGAAudioProc.h"

#include <cmath>

ULONG SmoothingCoefficient(double TimeConstant)
{
    const double Coefficient = TimeConstant > 0 ? 1 - std::exp(-SAMPLE_INTERVAL / TimeConstant) : 1.0;
    return Coefficient >= 1.0 ? cFPGAAudioProc::UNITY : ULONG(Coefficient * cFPGAAudioProc::UNITY);
}
