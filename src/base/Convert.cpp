/*
 * Converts between 16-bit words and gains, frequencies and times, and between bytes and booleans,
 * and puts the calling thread to sleep. Frequencies and times run on logarithmic scales.
 */
#include "Convert.h"

#include "Trace.h"

#include <chrono>
#include <cmath>
#include <thread>

namespace {

using namespace nWordScale;

/// Cut towards zero; the low 16 bits. What has no such value gives 0.
UWORD Truncate(double Value)
{
    constexpr double TOO_LARGE = 2147483648.0;
    // Casting a double beyond the range of SLONG would be undefined; NaN fails the comparison as
    // well. 70000.9 becomes 70000 and then 4464.
    return std::abs(Value) < TOO_LARGE ? UWORD(SLONG(Value)) : 0;
}

} // namespace

bool UBYTEToBool(UBYTE Value)
{
    if (Value > 1)
        ERR_TRACE("Bad conversion to boolean for UBYTE with value 0x%X", Value);
    return Value != 0;
}

UBYTE BoolToUBYTE(bool Value)
{
    return Value ? 1 : 0;
}

GAIN UWORDToGain(UWORD Word)
{
    // Flipping the top bit puts gain 0 at 0x8000; word 0 is kept for off.
    return Word == 0 ? GAIN_OFF : GAIN(Word ^ 0x8000);
}

UWORD GainToUWORD(GAIN Gain)
{
    return Gain == GAIN_OFF ? 0 : UWORD(UWORD(Gain) ^ 0x8000);
}

double UWORDToFreq(UWORD Word)
{
    return LOWEST_FREQUENCY * std::exp2(Word / CODES_PER_OCTAVE);
}

UWORD FreqToUWORD(double Frequency)
{
    // Frequency 0 gives minus infinity, which Truncate turns into 0.
    return Truncate(CODES_PER_OCTAVE * std::log10(Frequency * 0.25) / LOG10_OF_2);
}

double UWORDToTime(UWORD Word)
{
    return Word == 0 ? 0.0 : std::pow(10.0, (Word - 1) * DECADES_PER_TIME_STEP) * SHORTEST_TIME;
}

UWORD TimeToUWORD(double Time)
{
    // The + 1 leaves word 0 to time 0: SHORTEST_TIME gives log10(1) + 1 = 1.
    return Time == 0.0 ? 0 : Truncate(std::log10(Time / SHORTEST_TIME) / DECADES_PER_TIME_STEP + 1);
}

void Wait(int Milliseconds)
{
    std::this_thread::sleep_for(std::chrono::milliseconds(Milliseconds));
}

void Wait_u(int Microseconds)
{
    std::this_thread::sleep_for(std::chrono::microseconds(Microseconds));
}
