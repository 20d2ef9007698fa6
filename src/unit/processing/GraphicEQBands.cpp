/*
 * Designs the sections of a graphic equaliser from its faders. Each fader's gain gets a law that
 * fits the type, which says how its bell is shaped and how it is corrected. Since bells overlap,
 * three passes then take back part of what neighbouring bells add at each centre. Only after that
 * are the corrected gains made into bells and these into words for the DSP.
 */
#include "GraphicEQBands.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// A third of an octave apart, as 31.25 * 2^(1/3) = 39.37. The index is the number of the band.
constexpr double CENTRES[NUMBER_OF_GRAPHIC_EQ_BANDS] = {
    31.25,   39.37,  49.6,   62.5,   78.75,  99.2,   125.0,  157.49, 198.4,  250.0,  314.98, 396.85,  500.0,   629.963,
    793.702, 1000.0, 1260.0, 1587.0, 1999.0, 2519.0, 3174.0, 3999.0, 5038.0, 6347.0, 7997.0, 10080.0, 12699.0, 16000.0};

enum eBell { BELL_CONSTANT_Q, BELL_NON_CONSTANT_Q, BELL_HYBRID_BOOST };

/// How far a pass looks, and how much of the error that it finds it takes back.
struct sPass {
    int mDistance;
    float mWeight;
    // Odd in all laws, so that the power keeps the sign of the error.
    int mExponent;
};

/// For bands of one kind.
struct sLaw {
    eBell mBell;
    sPass mPasses[3];
};

constexpr sLaw CONSTANT_Q = {BELL_CONSTANT_Q, {{1, 0.00092f, 3}, {2, 0.00092f, 3}, {3, 0.00092f, 3}}};
constexpr sLaw NON_CONSTANT_Q = {BELL_NON_CONSTANT_Q, {{1, 0.05f, 1}, {2, 0.05f, 1}, {3, 0.08f, 1}}};
constexpr sLaw TIGHT_CONSTANT_Q = {BELL_CONSTANT_Q, {{1, 0.07f, 1}, {2, 0.2f, 1}, {3, 0.35f, 1}}};
constexpr sLaw HYBRID_BOOST = {BELL_HYBRID_BOOST, {{1, 0.11f, 1}, {2, 0.0007f, 3}, {3, 0.0007f, 3}}};

const sLaw &LawOf(UBYTE Type, float Gain)
{
    switch (Type) {
    case GEQ_NON_CONSTANT_Q:
        return NON_CONSTANT_Q;
    case GEQ_TIGHT_CONSTANT_Q:
        return TIGHT_CONSTANT_Q;
    case GEQ_HYBRID:
        // A hybrid cuts like constant Q and has a bell of its own for boosts. The choice rests on
        // the fader's gain and stays, whatever the correction does to that gain later.
        return Gain < 0 ? CONSTANT_Q : HYBRID_BOOST;
    default:
        return CONSTANT_Q;
    }
}

struct sBand {
    // In dB, unlike the faders.
    float mGain = 0;
    const sLaw *mLaw = &CONSTANT_Q;
};
using tBands = std::array<sBand, NUMBER_OF_GRAPHIC_EQ_BANDS>;

/// What a bell adds at the centre of the first, second and third band beside it, in steps of 1/8 dB of its gain.
class cNonConstantQErrors {
public:
    cNonConstantQErrors()
    {
        constexpr double POLYNOMIALS[3][6] = {{0.7751, 0.04032, -0.02241, 0.00184, -3.889e-5, -5.447e-7},
                                              {0.4642, 0.05109, -0.03701, 0.005445, -3.402e-4, 7.986e-6},
                                              {0.273, 0.02509, -0.02381, 0.003857, -2.596e-4, 6.478e-6}};
        for (int Distance = 0; Distance < 3; ++Distance) {
            for (int Step = 0; Step < STEPS; ++Step) {
                const double Gain = float(Step) / STEPS_PER_dB;
                double Sum = 0;
                // The powers begin at 1, so a gain of 0 adds nothing.
                for (int Power = 0; Power < 6; ++Power)
                    Sum += POLYNOMIALS[Distance][Power] * std::pow(Gain, Power + 1);
                mErrors[Distance][Step] = float(Sum);
            }
        }
    }

    float Get(int Distance, float Gain) const
    {
        // Takes the nearest step: 3.1 dB gives int(24.8 + 0.5) = 25, the entry for 3.125 dB. Gains
        // above 12 dB use the last entry. The gain must not be negative, and the distance is 1 to
        // 3.
        return mErrors[Distance - 1][std::min(int(Gain * STEPS_PER_dB + 0.5), STEPS - 1)];
    }

private:
    static constexpr int STEPS_PER_dB = 8;
    static constexpr int STEPS = 12 * STEPS_PER_dB + 1;

    float mErrors[3][STEPS];
};

float ErrorOf(const sBand &Band, int Distance)
{
    /// Factors of the gain, its square and its cube.
    static constexpr float CONSTANT_Q_ERRORS[][3] = {
        {0.177f, 0.0266f, 0}, {0.073f, 0, 0.001f}, {0.0255f, 0.0004f, 0.00053f}};
    static constexpr float HYBRID_ERRORS[][3] = {{0.597f, 0, -0.0007f}, {0.2599f, 0, -0.0003f}, {0.126f, 0, -0.00013f}};
    static const cNonConstantQErrors NON_CONSTANT_Q_ERRORS;

    // The factors and the table hold for magnitudes; the sign is put back at the end, so a cut
    // mirrors a boost. For constant Q, 6 dB adds 0.177 * 6 + 0.0266 * 36 = 2.02 dB at the next
    // centre.
    const float Gain = std::abs(Band.mGain);
    if (Band.mLaw->mBell == BELL_NON_CONSTANT_Q)
        return std::copysign(NON_CONSTANT_Q_ERRORS.Get(Distance, Gain), Band.mGain);
    const auto &Factors = (Band.mLaw->mBell == BELL_CONSTANT_Q ? CONSTANT_Q_ERRORS : HYBRID_ERRORS)[Distance - 1];
    return std::copysign(Factors[0] * Gain + Factors[1] * Gain * Gain + Factors[2] * Gain * Gain * Gain, Band.mGain);
}

float ErrorAt(const tBands &Bands, int Band, int Distance)
{
    float Error = 0;
    // At the ends there are fewer neighbours: band 0 with a distance of 2 sees bands 1 and 2 only.
    for (int i = std::max(Band - Distance, 0); i <= std::min(Band + Distance, NUMBER_OF_GRAPHIC_EQ_BANDS - 1); ++i) {
        if (i != Band)
            Error += ErrorOf(Bands[std::size_t(i)], std::abs(i - Band));
    }
    return Error;
}

/// Up, down and up again: each pass builds on what it has already corrected.
void TakeErrorsBack(tBands &Bands)
{
    for (int Pass = 0; Pass < 3; ++Pass) {
        for (int i = 0; i < NUMBER_OF_GRAPHIC_EQ_BANDS; ++i) {
            const int Index = Pass == 1 ? NUMBER_OF_GRAPHIC_EQ_BANDS - 1 - i : i;
            sBand &Band = Bands[std::size_t(Index)];
            const auto &[Distance, Weight, Exponent] = Band.mLaw->mPasses[Pass];
            // Changed in place, so the following bands of the same pass already see this
            // correction. With constant Q an error of 2 dB takes back 2^3 * 0.00092 = 0.0074 dB,
            // with non-constant Q in the first pass 2 * 0.05 = 0.1 dB.
            Band.mGain -= float(std::pow(double(ErrorAt(Bands, Index, Distance)), Exponent) * Weight);
        }
    }
    // Gains have steps.
    for (sBand &Band : Bands)
        Band.mGain = std::trunc(Band.mGain * 256) / 256;
}

sBiquad DesignBell(double Centre, const sBand &Band)
{
    constexpr double BANDWIDTH = 4.318;
    constexpr double HYBRID_BANDWIDTH = 0.401520018;

    // Bells near half the sample rate need more width.
    const double Correction = Centre * 5.06e-6 - Centre * 2.79e-9 * Centre + 1;
    const double Omega = 2 * std::numbers::pi * Centre;
    // The constant of the bilinear transform, chosen so that the centre stays exactly where it is
    // in spite of the warping.
    const double K = Omega / std::tan(std::numbers::pi * Centre / cBiquadFunctions::SAMPLE_RATE);
    const double Gain = Band.mGain;
    const double A = std::pow(10.0, Gain / 20);

    // At 1000 Hz the correction is about 1.002 and hardly matters; at 16000 Hz it is about 0.367,
    // which makes the bell some 2.7 times as wide.
    double Width = Omega / Correction;
    // The gain at the centre is numerator by denominator. A boost with A = 2 has 2 and 1, a cut
    // with A = 0.5 has 1 and 2, so equal boosts and cuts cancel.
    double Numerator = std::max(A, 1.0);
    double Denominator = 1 / std::min(A, 1.0);
    switch (Band.mLaw->mBell) {
    case BELL_CONSTANT_Q:
        Width /= BANDWIDTH;
        break;
    case BELL_NON_CONSTANT_Q:
        // The bell gets narrower with its gain: the divisor is 1.1 at 0 dB and about 7.55 at 12
        // dB.
        Width /= 0.0448 * Gain * Gain + 1.1;
        break;
    case BELL_HYBRID_BOOST:
        Width /= BANDWIDTH * HYBRID_BANDWIDTH;
        // The quotient is still A, but both parts share it: A = 2 gives 4/3 and 2/3.
        Numerator = 2 * A / (A + 1);
        Denominator = 2 / (A + 1);
        break;
    }
    const double P = Numerator * Width * K;
    const double Q = Denominator * Width * K;
    const double N = 1 / (K * K + Q + Omega * Omega);
    const double B1 = 2 * (Omega * Omega - K * K) * N;
    // The last two, the feedback coefficients, have their signs reversed. At 0 dB P equals Q,
    // numerator and denominator agree, and the section is flat.
    return {(K * K + P + Omega * Omega) * N, B1, (K * K - P + Omega * Omega) * N, -B1,
            -(K * K - Q + Omega * Omega) * N};
}

} // namespace

tGraphicEQSections DesignGraphicEQ(const tGraphicEQFaders &Faders, UBYTE Type)
{
    // Only traced: LawOf treats an unknown type as constant Q, so there is always a result.
    if (Type > GEQ_HYBRID)
        ERR_TRACE("Unhandled GEQType(%d)", Type);
    tBands Bands;
    std::ranges::transform(Faders, Bands.begin(), [&](UWORD Fader) {
        // From steps of 1/256 dB to dB.
        const float Gain = float(UWORDToGain(Fader) / 256.0);
        return sBand{Gain, &LawOf(Type, Gain)};
    });
    TakeErrorsBack(Bands);

    tGraphicEQSections Sections;
    std::ranges::transform(CENTRES, Bands, Sections.begin(),
                           [](double Centre, const sBand &Band) { return CoefficientWords(DesignBell(Centre, Band)); });
    return Sections;
}
