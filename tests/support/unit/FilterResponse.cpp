/*
 * Computes the complex gain of a biquad section at a given frequency from its coefficient words,
 * and converts gains to decibels.
 */
#include "FilterResponse.h"

#include <cmath>
#include <numbers>

namespace {

/// The low bits of a word are not the coefficient's.
double CoefficientOf(ULONG Word)
{
    return SLONG(Word & ~0xFu) / double(cFPGAAudioProc::UNITY);
}

} // namespace

std::complex<double> Response(const sBiquadWords &Section, double Frequency)
{
    const auto Delay = std::polar(1.0, -2 * std::numbers::pi * Frequency / cBiquadFunctions::SAMPLE_RATE);
    // Both polynomials are nested in the delay. Feedback is subtracted from 1, so A1 and A2 carry
    // the opposite sign to a denominator written with plus signs.
    return (CoefficientOf(Section.mB0) + (CoefficientOf(Section.mB1) + CoefficientOf(Section.mB2) * Delay) * Delay) /
           (1.0 - (CoefficientOf(Section.mA1) + CoefficientOf(Section.mA2) * Delay) * Delay);
}

double Decibels(std::complex<double> Response)
{
    // The floor keeps a zero response finite: 1e-10 gives -200 dB.
    return 20 * std::log10(std::max(std::abs(Response), 1e-10));
}

sBiquadWords SectionOf(const sDSPCommand &Command)
{
    EXPECT_EQ(Command.mWords.size(), 5u);
    EXPECT_EQ(Command.mWords.at(0) & 0xF, 1u) << "begins a section";
    return {Command.mWords.at(2), Command.mWords.at(1), Command.mWords.at(0), Command.mWords.at(4),
            Command.mWords.at(3)};
}
