/*
 * Computes biquad coefficients from gain, frequency and Q. Most designs describe an analogue
 * filter as two polynomials in s, scaled so that the wanted frequency is at s = j, and SecondOrder
 * or FirstOrder turns them into a digital section. The band pass, the notch and the allpasses
 * write their digital coefficients directly. The methods keep no state, and feedback coefficients
 * leave here negated, as sBiquad expects them.
 */
#include "BiquadFunctions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

using std::numbers::pi;

/// a s^2 + b s + c, with s = j at the section's frequency.
struct sPolynomial {
    double mSquare;
    double mLinear;
    double mConstant;
};

/// Half the angle that the frequency advances in one sample.
double HalfAngle(double Frequency)
{
    // Half the sample rate gives pi / 2, where the tangent has no bound; 24000 Hz gives pi / 4,
    // with a tangent of 1.
    return pi * Frequency / cBiquadFunctions::SAMPLE_RATE;
}

double LinearGain(double Gain)
{
    return std::pow(10.0, Gain / 20);
}

/// Takes an analogue filter to the digital domain: the bilinear transform, warped so that the frequency stays in place.
sBiquad SecondOrder(const sPolynomial &Numerator, const sPolynomial &Denominator, double Frequency)
{
    // Stands for s = K (1 - z) / (1 + z), with z as the delay of one sample. At 0 Hz K would be
    // infinite, so the frequency must be above 0.
    const double K = 1 / std::tan(HalfAngle(Frequency));
    const auto [N2, N1, N0] = sPolynomial{Numerator.mSquare * K * K, Numerator.mLinear * K, Numerator.mConstant};
    const auto [D2, D1, D0] = sPolynomial{Denominator.mSquare * K * K, Denominator.mLinear * K, Denominator.mConstant};
    const double D = D2 + D1 + D0;
    // Division by D makes the coefficient of y itself 1. The signs of the last two are turned for
    // the negated feedback.
    return {(N2 + N1 + N0) / D, 2 * (N0 - N2) / D, (N2 - N1 + N0) / D, 2 * (D2 - D0) / D, -(D2 - D1 + D0) / D};
}

/// The same for one without squares.
sBiquad FirstOrder(const sPolynomial &Numerator, const sPolynomial &Denominator, double Frequency)
{
    const double K = 1 / std::tan(HalfAngle(Frequency));
    const double N1 = Numerator.mLinear * K;
    const double D1 = Denominator.mLinear * K;
    const double D = D1 + Denominator.mConstant;
    return {(N1 + Numerator.mConstant) / D, (Numerator.mConstant - N1) / D, 0, (D1 - Denominator.mConstant) / D, 0};
}

/// The bandwidth of a Q as the warped frequency axis needs it.
double Bandwidth(double Q, double Frequency)
{
    // Close to 1 / Q at low frequencies and larger higher up: at 24000 Hz it is 1.27 / Q.
    return std::tan(HalfAngle(Frequency)) / (Q * HalfAngle(Frequency));
}

} // namespace

sBiquad cBiquadFunctions::Bell(double Gain, double Frequency, double Q)
{
    constexpr double WIDTH_SCALE = 0.3023944391;

    const double A = LinearGain(Gain);
    // At s = j the squares and constants cancel, which leaves A as the gain. With A = 2 the linear
    // terms are 4/3 and 2/3 of the bandwidth, with A = 1/2 they change places, and so the cut
    // mirrors the boost.
    const double Width = 2 * Bandwidth(WIDTH_SCALE * Q, Frequency) / (A + 1);
    return SecondOrder({1, A * Width, 1}, {1, Width, 1}, Frequency);
}

sBiquad cBiquadFunctions::ConstantQBell(double Gain, double Frequency, double Q)
{
    const double A = LinearGain(Gain);
    const double Width = Bandwidth(Q, Frequency);
    // A boost widens the numerator and a cut the denominator, so the quotient at s = j is A in
    // both cases.
    return SecondOrder({1, Width * std::max(A, 1.0), 1}, {1, Width / std::min(A, 1.0), 1}, Frequency);
}

sBiquad cBiquadFunctions::LFShelf(double Gain, double Frequency)
{
    const double A = LinearGain(Gain);
    // At 0 Hz only the constants count and give A, far above the corner only the linear terms,
    // which give 1. The corner moves with A so that a cut is the inverse of the same boost.
    const double Corner = 2 * pi / (A + 1);
    return FirstOrder({0, 1, A * Corner}, {0, 1, Corner}, Frequency);
}

sBiquad cBiquadFunctions::HFShelf(double Gain, double Frequency)
{
    constexpr double CORNER = 0.159;

    const double A = LinearGain(Gain);
    return FirstOrder({0, A / (A + 1), CORNER}, {0, 1 / (A + 1), CORNER}, Frequency);
}

sBiquad cBiquadFunctions::LFShelf2nd(double Gain, double Frequency, double Shape)
{
    // Half the gain, because A enters squared: 12 dB gives A = 2 and A * A = 4 at 0 Hz.
    const double A = LinearGain(Gain / 2);
    const double Corner = 2 * pi / (A + 1);
    return SecondOrder({Shape, 2 * A * Corner, A * A * Corner * Corner}, {Shape, 2 * Corner, Corner * Corner},
                       Frequency);
}

sBiquad cBiquadFunctions::HFShelf2nd(double Gain, double Frequency, double Shape)
{
    const double A = LinearGain(Gain / 2);
    const double Corner = 2 * pi / (A + 1);
    // The low shelf with squares and constants exchanged, which mirrors it about the frequency.
    return SecondOrder({A * A * Corner * Corner, 2 * A * Corner, Shape}, {Corner * Corner, 2 * Corner, Shape},
                       Frequency);
}

sBiquad cBiquadFunctions::HPF(double Q, double Frequency)
{
    // The gain at the frequency is Q itself, so 0.707 gives the usual -3 dB. Q must not be 0.
    return SecondOrder({1, 0, 0}, {1, 1 / Q, 1}, Frequency);
}

sBiquad cBiquadFunctions::LPF(double Q, double Frequency)
{
    return SecondOrder({0, 0, 1}, {1, 1 / Q, 1}, Frequency);
}

sBiquad cBiquadFunctions::HPRC(double Frequency)
{
    return FirstOrder({0, 1, 0}, {0, 1, 1}, Frequency);
}

sBiquad cBiquadFunctions::LPRC(double Frequency)
{
    return FirstOrder({0, 0, 1}, {0, 1, 1}, Frequency);
}

/// Both edges stay in place, not the centre.
sBiquad cBiquadFunctions::BandPass(double Q, double Frequency)
{
    // The edges lie Frequency / Q apart, with Frequency as their geometric mean: for 1000 Hz and a
    // Q of 2/3, Sum is 2.5 and the edges are 2000 and 500 Hz. The upper one must stay below half
    // the sample rate.
    const double Sum = std::sqrt(1 / (Q * Q) + 4);
    const double Upper = std::tan(HalfAngle(Frequency * (Sum + 1 / Q) / 2));
    const double Lower = std::tan(HalfAngle(Frequency * (Sum - 1 / Q) / 2));
    const double Width = Upper - Lower;
    const double Centre = Upper * Lower;
    const double D = 1 + Width + Centre;
    return {Width / D, 0, -Width / D, 2 * (1 - Centre) / D, -(1 - Width + Centre) / D};
}

sBiquad cBiquadFunctions::Notch(double Frequency, int Depth)
{
    constexpr double POLE_RADIUS[] = {0.999673, 0.998691, 0.997382, 0.996729};

    // A depth out of range takes the nearest entry. The zeros lie on the unit circle and the poles
    // at the same angle just inside it; the smaller their radius, the wider the notch.
    const double R = POLE_RADIUS[std::clamp(Depth, 0, 3)];
    const double C = std::cos(2 * HalfAngle(Frequency));
    return {1, -2 * C, 1, 2 * R * C, -R * R};
}

sBiquad cBiquadFunctions::AllpassBPF(double Q, double Frequency)
{
    const double Angle = HalfAngle(Frequency);
    const double Width = Angle * Angle / (Q * std::tan(Angle));
    const double M = (1 - Width) / (1 + Width);
    const double C = std::cos(2 * Angle);
    // The numerator is the denominator in reverse order, which keeps the level at 1 at every
    // frequency and turns only the phase.
    return {M, -(1 + M) * C, 1, (1 + M) * C, -M};
}

sBiquad cBiquadFunctions::AllpassLPF(double Frequency)
{
    const double T = std::tan(0.556 * 2 * HalfAngle(Frequency));
    const double M = (1 - T) / (1 + T);
    // Inverts the signal at 0 Hz and leaves it as it is at half the sample rate; AllpassHPF does
    // the opposite.
    return {M, -1, 0, M, 0};
}

sBiquad cBiquadFunctions::AllpassHPF(double Frequency)
{
    const double T = std::tan(0.477 * 2 * HalfAngle(Frequency));
    const double M = (T - 1) / (T + 1);
    return {M, 1, 0, -M, 0};
}
