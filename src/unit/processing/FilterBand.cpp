/*
 * Designs the biquad section of one filter band and turns it into fixed-point words for the DSP.
 * DesignBand() chooses the formula by the band's type and leaves the cuts to DesignCut();
 * CoefficientWords() converts the section, and WriteSection() stores the words. The rules passed
 * in decide which types are allowed and how a width is read.
 */
#include "FilterBand.h"

#include <algorithm>
#include <cmath>

using namespace nPEQ;

namespace {

/// The DSP ignores a word's low bits: half of what they count makes it round.
constexpr ULONG ROUNDING = 8;
constexpr ULONG COEFFICIENT_MASK = 0xFFFFFFF0;

ULONG CoefficientWord(double Coefficient)
{
    // Staying at a multiple of 16 leaves room for ROUNDING: 0x7FFFFFF0 + 8 still fits an SLONG. A
    // coefficient of 1.0 becomes 0x10000008. The cast goes through SLONG because converting a
    // negative double straight to unsigned is undefined.
    constexpr double LARGEST = 0x7FFFFFF0;
    return ULONG(SLONG(std::clamp(Coefficient * cFPGAAudioProc::UNITY, -LARGEST, LARGEST))) + ROUNDING;
}

double CoefficientOf(ULONG Word)
{
    return SLONG(Word & COEFFICIENT_MASK) / double(cFPGAAudioProc::UNITY);
}

bool IsStable(const sBiquadWords &Words)
{
    const double A1 = CoefficientOf(Words.mA1);
    const double A2 = CoefficientOf(Words.mA2);
    // This is the stability triangle for feedback terms that are added, hence 1 - A2. With A1 =
    // 1.9, A2 = -0.95 passes (1.9 < 1.95) and A2 = -0.85 fails (1.9 > 1.85).
    return std::abs(A2) < 1 && std::abs(A1) < 1 - A2;
}

constexpr double LOWEST_LOW_PASS = 40;
constexpr double FLAT_Q = 2.41;
constexpr double CONTOUR_GAIN = -9;
constexpr UWORD NARROWEST_BELL = 128;

/// The Q of a bell whose width is a step.
constexpr double Q_STEPS[] = {0.92,  0.991, 1.073, 1.169, 1.281, 1.415,  1.492, 1.578, 1.673,
                              1.781, 1.903, 2.041, 2.145, 2.388, 2.608,  2.872, 3.194, 3.596,
                              4.319, 4.801, 5.765, 7.209, 8.653, 11.096, 12.022};

sBiquad DesignCut(const sFilterRules &Rules, int Type, double Frequency, bool Odd)
{
    const bool LowPass = Type < PEQ_HPASS_BUTT_12;
    const sCut &Cut = CutOf(Type);
    // A cut marked mSingle needs one section only, so the odd band of a pair becomes flat.
    if (Odd && Cut.mSingle && Rules.mPaired)
        return FlatSection();
    if (Rules.mLowPassFloor && Type <= PEQ_LPASS_BUTT_24)
        Frequency = std::max(Frequency, LOWEST_LOW_PASS);
    const double Q = Odd ? Cut.mOddQ : Cut.mEvenQ;
    if (Q == 0)
        return LowPass ? cBiquadFunctions::LPRC(Frequency) : cBiquadFunctions::HPRC(Frequency);
    return LowPass ? cBiquadFunctions::LPF(Q, Frequency) : cBiquadFunctions::HPF(Q, Frequency);
}

} // namespace

sBiquadWords CoefficientWords(const sBiquad &Section)
{
    const auto &[B0, B1, B2, A1, A2] = Section;
    // One NaN or infinity spoils the sum, so a single test covers all five.
    if (std::isfinite(B0 + B1 + B2 + A1 + A2)) {
        const sBiquadWords Words = {CoefficientWord(B0), CoefficientWord(B1), CoefficientWord(B2), CoefficientWord(A1),
                                    CoefficientWord(A2)};
        if (IsStable(Words))
            return Words;
    }
    // B0 = 1 alone passes the signal unchanged and meets both tests, so this recursion ends after
    // one step.
    return CoefficientWords({.mB0 = 1});
}

void WriteSection(cFPGAAudioProc &Processor, UWORD Base, UBYTE Band, const sBiquadWords &Words)
{
    // The DSP's order differs from the struct's. Bands lie five words apart: band 3 starts at Base
    // + 15.
    const std::array<ULONG, 5> InOrder = {Words.mB2, Words.mB1, Words.mB0, Words.mA2, Words.mA1};
    Processor.WriteOneBiquad(UWORD(Base + Band * InOrder.size()), InOrder);
}

double DesignFrequency(UWORD Code)
{
    return UWORDToFreq(std::min(Code, nParametricEQ::HIGHEST_FREQUENCY));
}

sBiquad FlatSection(double Frequency)
{
    return cBiquadFunctions::Bell(0, Frequency, FLAT_Q);
}

std::optional<sBiquad> DesignBand(const sFilterRules &Rules, const sFilterBand &Band, bool Odd, bool Bypass,
                                  double ExplicitQ)
{
    const ULONG Type = ULONG(Band[BAND_TYPE]);
    // The range test comes first because too large a shift is undefined; a negative type turns
    // into a large ULONG and is refused as well.
    if (Type >= 32 || !(Rules.mTypes >> Type & 1))
        return std::nullopt;

    const bool Flat = Bypass || Band[BAND_BYPASS];
    const double Gain = Flat ? 0 : Band[BAND_GAIN] / 256.0;
    const double Frequency = DesignFrequency(UWORD(Band[BAND_FREQUENCY]));
    const UWORD Width = UWORD(Band[BAND_WIDTH]);
    // Without an explicit Q, a width of 1280 means Q_STEPS[5] = 1.415 with steps and 1280 / 256.0
    // = 5.0 without. Widths past the table use its last entry.
    const double Q = ExplicitQ > 0       ? ExplicitQ
                     : Rules.mWidthSteps ? Q_STEPS[std::min<std::size_t>(Width / 256, std::size(Q_STEPS) - 1)]
                                         : std::max(Width, NARROWEST_BELL) / 256.0;
    switch (Type) {
    case PEQ_BELL:
        return Band[BAND_Q_TYPE] ? cBiquadFunctions::ConstantQBell(Gain, Frequency, Q)
                                 : cBiquadFunctions::Bell(Gain, Frequency, Q);
    case PEQ_LFSHELF:
        return cBiquadFunctions::LFShelf(Gain, Frequency);
    case PEQ_HFSHELF:
        return cBiquadFunctions::HFShelf(Gain, Frequency);
    }
    // The types above are flat at a gain of 0, but the notch, the contours and the cuts ignore
    // Gain and must be replaced.
    if (Flat)
        return FlatSection(Frequency);
    switch (Type) {
    case PEQ_BELL_CONSTANT_Q:
        return cBiquadFunctions::ConstantQBell(Gain, Frequency, Q);
    case PEQ_NOTCH:
        return cBiquadFunctions::Notch(Frequency, Width / 256);
    case PEQ_LOW_CONTOUR:
        return cBiquadFunctions::LFShelf(CONTOUR_GAIN, Frequency);
    case PEQ_HIGH_CONTOUR:
        return cBiquadFunctions::HFShelf(CONTOUR_GAIN, Frequency);
    default:
        // Whatever is left counts as a cut, so mTypes must admit no other type that CutOf() does
        // not know.
        return DesignCut(Rules, int(Type), Frequency, Odd);
    }
}
