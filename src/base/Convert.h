#pragma once

#include "Types.h"

/// The 16-bit words of messages and the values that they stand for.

/// Any byte but 0 is true; one that is neither 0 nor 1 leaves a trace.
bool UBYTEToBool(UBYTE Value);
UBYTE BoolToUBYTE(bool Value);

/// Gain words are excess-32768 with 0 for off; 0x8000 is 0 dB.
GAIN UWORDToGain(UWORD Word);
UWORD GainToUWORD(GAIN Gain);

namespace nWordScale {
inline constexpr double LOG10_OF_2 = 0.3010299956639812;
inline constexpr double CODES_PER_OCTAVE = 4608.0;
inline constexpr double LOWEST_FREQUENCY = 4.0;
inline constexpr double DECADES_PER_TIME_STEP = 0.0001678466796875;
inline constexpr double SHORTEST_TIME = 0.000001;
} // namespace nWordScale

/// Hertz; 4608 codes for each octave above 4 Hz.
double UWORDToFreq(UWORD Word);
UWORD FreqToUWORD(double Frequency);

/// Seconds; 0 is 0, 1 is a microsecond, 11/65536 of a decade for each step.
double UWORDToTime(UWORD Word);
UWORD TimeToUWORD(double Time);

/// Put the calling thread to sleep.
void Wait(int Milliseconds);
void Wait_u(int Microseconds);
