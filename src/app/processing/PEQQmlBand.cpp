/*
 * Turns a band's settings into a response in dB for each pixel of a graph, and into the line and
 * area that show it. New settings, dragging and pinching only mark the band outdated; Update()
 * then takes coefficients from the virtual Filter(), evaluates them at each angular frequency and
 * rebuilds both paths. Scale and frequencies belong to the graph, so nothing is computed before
 * SetGraph() has supplied them. Gain and quality factor are held in steps of 1/256.
 */
#include "PEQQmlBand.h"

#include "base/Convert.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

using namespace nPEQ;
using std::numbers::pi;

namespace {

constexpr UWORD LOWEST_QUALITY_FACTOR = 128;
constexpr UWORD HIGHEST_QUALITY_FACTOR = 1536;
constexpr double MILLIMETRES_FOR_ALL_QUALITY_FACTORS = 50;

constexpr double CONTOUR_GAIN = -9;
constexpr double NOTCH_GAIN = -40;
constexpr double BAND_PASS_Q = 2.9;
/// What lets nothing through.
constexpr double SILENCE = -80;

double LinearGain(double Gain)
{
    return std::pow(10.0, Gain / 20);
}

/// By the notch's width: the Q is Frequency / first * second, and less below the first.
double NotchQ(int Width, double Frequency)
{
    constexpr double FREQUENCIES[] = {10, 40, 80, 100};
    constexpr double QS[] = {100, 80, 70, 65};

    const int Step = std::min(Width, 3);
    const double Q = Frequency / FREQUENCIES[Step] * QS[Step];
    // At 5 Hz and width 0 the proportional Q is 50, and 1/2.5 of the gap to 100 lifts it to 70. At
    // 10 Hz both branches give 100, so the curve has no jump.
    return Frequency < FREQUENCIES[Step] ? Q + (QS[Step] - Q) / 2.5 : Q;
}

} // namespace

void cPEQQmlBandBase2::SetOutdated()
{
    // Outdated() goes out once; further changes stay silent until Update() has cleared the flag.
    if (!std::exchange(mOutdated, true))
        emit Outdated();
}

void cPEQQmlBandBase2::SetSettings(const sSettings &Settings)
{
    if (Settings == mSettings)
        return;
    // Has to be compared before mSettings is overwritten.
    const bool BypassChanged = Settings.mBypassed != mSettings.mBypassed;
    mSettings = Settings;
    SetOutdated();
    if (BypassChanged)
        emit bypassedChanged();
}

void cPEQQmlBandBase2::SetFrequencyRange(UWORD Lowest, UWORD Highest)
{
    if (Lowest == mLowestFrequency && Highest == mHighestFrequency)
        return;
    mLowestFrequency = Lowest;
    mHighestFrequency = Highest;
    emit rangeChanged();
}

// Only the pointers are kept, and both must be given together, since Update() tests the scale
// alone. The number matters too: its parity selects the Q of a cut.
void cPEQQmlBandBase2::SetGraph(int Number, const cGraphScale *Scale, const std::vector<double> *AngularFrequencies)
{
    mNumber = Number;
    mScale = Scale;
    mAngularFrequencies = AngularFrequencies;
    SetOutdated();
}

double cPEQQmlBandBase2::frequencyRangeMin() const
{
    return UWORDToFreq(mLowestFrequency);
}

double cPEQQmlBandBase2::frequencyRangeMax() const
{
    return UWORDToFreq(mHighestFrequency);
}

// Each end is written by itself, so the range can be reversed for a while; setDragPos() ignores
// the hand until it is in order again.
void cPEQQmlBandBase2::setFrequencyRangeMin(double Frequency)
{
    SetFrequencyRange(FreqToUWORD(Frequency), mHighestFrequency);
}

void cPEQQmlBandBase2::setFrequencyRangeMax(double Frequency)
{
    SetFrequencyRange(mLowestFrequency, FreqToUWORD(Frequency));
}

// From dB to steps of 1/256: -15 becomes -3840.
void cPEQQmlBandBase2::setGainRangeMin(double Gain)
{
    mLowestGain = GAIN(Gain * 256);
    emit rangeChanged();
}

void cPEQQmlBandBase2::setGainRangeMax(double Gain)
{
    mHighestGain = GAIN(Gain * 256);
    emit rangeChanged();
}

// A band without gain has its handle on the 0 dB line. The change is announced by Update(), not by
// the setters.
QPointF cPEQQmlBandBase2::graphDragPoint() const
{
    if (!mScale)
        return {};
    return {std::round(mScale->XOf(mSettings.mFrequency)), mScale->YOf(HasGain() ? mSettings.mGain / 256.0 : 0)};
}

void cPEQQmlBandBase2::setDragPos(int X, int Y)
{
    // std::clamp needs its limits in order.
    if (!mScale || mLowestFrequency > mHighestFrequency)
        return;
    // What the hand leaves on its pixel keeps its exact value.
    const QPoint Place(int(graphDragPoint().x()), int(graphDragPoint().y()));
    if (X != Place.x())
        mSettings.mFrequency = std::clamp(mScale->FrequencyAt(X), mLowestFrequency, mHighestFrequency);
    SetOutdated();
    emit FreqChanged();
    if (HasGain() && mLowestGain <= mHighestGain) {
        if (Y != Place.y())
            mSettings.mGain = std::clamp(GAIN(mScale->GainAt(Y) * 256), mLowestGain, mHighestGain);
        emit GainChanged();
    }
}

// 10 mm take 10 / 50 * 1408 = 281.6 off the quality factor, so 1000 becomes 718. The clamping is
// done in double, before a negative result could reach the unsigned type.
void cPEQQmlBandBase2::setPinchDelta(double Millimetres)
{
    if (!HasQualityFactor())
        return;
    // The wider the fingers, the wider the band.
    const double Change =
        Millimetres / MILLIMETRES_FOR_ALL_QUALITY_FACTORS * (HIGHEST_QUALITY_FACTOR - LOWEST_QUALITY_FACTOR);
    mSettings.mQualityFactor =
        UWORD(std::clamp<double>(mSettings.mQualityFactor - Change, LOWEST_QUALITY_FACTOR, HIGHEST_QUALITY_FACTOR));
    SetOutdated();
    emit QualityFactorChanged();
}

bool cPEQQmlBandBase2::Update()
{
    // The scale is tested first, so a band without a graph stays outdated and is computed once it
    // has one.
    if (!mScale || !std::exchange(mOutdated, false))
        return false;
    const double Centre = 2 * pi * UWORDToFreq(mSettings.mFrequency);
    const sFilter F = Filter(Centre);
    // -1 matches no pixel.
    const int BottomPixel = F.mShowBottom ? int(std::round(mScale->XOf(mSettings.mFrequency))) : -1;

    mResponse.clear();
    QVector<QPointF> Points;
    Points.reserve(int(mAngularFrequencies->size()));
    for (const double W : *mAngularFrequencies) {
        const int Pixel = Points.size();
        // Near the centre the real parts almost cancel out. The large factor makes the imaginary
        // parts outweigh what is left, so the quotient comes close to mB1 / mA1, the depth of the
        // notch.
        const double ImaginaryW = Pixel == BottomPixel ? Centre * Centre : W;
        const std::complex Numerator(F.mB0 - F.mB2 * W * W, F.mB1 * ImaginaryW);
        const std::complex Denominator(F.mA0 - F.mA2 * W * W, F.mA1 * ImaginaryW);
        const double Magnitude = std::abs(Numerator / Denominator);
        // Sections in a row multiply, so their dB add up. The logarithm of zero would be minus
        // infinity, which could not be placed on the scale.
        mResponse.push_back(Magnitude == 0 ? SILENCE : F.mSections * 20 * std::log10(Magnitude));
        Points.append({double(Pixel), mScale->YOf(mResponse.back())});
    }
    Points = SimplifyCurve(Points);
    mLinePath.setPainterPath(LinePath(Points));
    mPath.setPainterPath(AreaPath(Points, mScale->YOf(0), mScale->mWidth + 1));
    emit graphDragPointChanged();
    return true;
}

void cPEQQmlBand2::setType(int Type)
{
    sSettings Settings = mSettings;
    Settings.mType = UBYTE(Type);
    SetSettings(Settings);
    emit typeChanged();
}

cPEQQmlBandBase2::sFilter cPEQQmlBand2::Filter(double W0) const
{
    const int Type = mSettings.mType;
    const double Square = W0 * W0;
    if (IsCut(Type)) {
        // Relies on the order of the type constants: among the cuts, the low-passes come before
        // PEQ_HPASS_BUTT_12.
        const bool LowPass = Type < PEQ_HPASS_BUTT_12;
        const double CutQ = mNumber % 2 ? CutOf(Type).mOddQ : CutOf(Type).mEvenQ;
        // A Q of zero stands for a first-order section: W0 / (s + W0) as low-pass, s / (s + W0) as
        // high-pass.
        if (CutQ == 0)
            return {0, LowPass ? 0.0 : 1.0, LowPass ? W0 : 0, 0, 1, W0};
        return {LowPass ? 0.0 : 1.0, 0, LowPass ? Square : 0, 1, W0 / CutQ, Square};
    }
    const bool Contour = Type == PEQ_LOW_CONTOUR || Type == PEQ_HIGH_CONTOUR;
    double A = LinearGain(Contour ? CONTOUR_GAIN : mSettings.mGain / 256.0);
    double Q = std::clamp(mSettings.mQualityFactor, LOWEST_QUALITY_FACTOR, HIGHEST_QUALITY_FACTOR) / 256.0;

    switch (Type) {
    case PEQ_LFSHELF:
    case PEQ_LOW_CONTOUR: {
        const double Corner = 2 * pi * W0 / (A + 1);
        // The gain is A at zero frequency and approaches 1 far above the corner; the high shelf
        // below is its mirror image.
        return {0, 1, A * Corner, 0, 1, Corner};
    }
    case PEQ_HFSHELF:
    case PEQ_HIGH_CONTOUR: {
        const double Corner = 2 * pi / (A + 1);
        return {0, A * Corner, W0, 0, Corner, W0};
    }
    case PEQ_NOTCH:
        A = LinearGain(NOTCH_GAIN);
        // The whole part of the division picks the notch's width: 128 gives 0, 700 gives 2, and
        // NotchQ() treats everything above 3 as 3. The clamped Q from above is replaced.
        Q = NotchQ(mSettings.mQualityFactor / 256, W0 / (2 * pi));
        [[fallthrough]];
    case PEQ_BELL_CONSTANT_Q:
        // At the centre only the middle terms remain, and their quotient is A. A boost widens the
        // numerator and a cut the denominator, so +6 dB and -6 dB give mirrored curves.
        return {1, W0 / Q * std::max(A, 1.0), Square, 1, W0 / Q / std::min(A, 1.0), Square, 1, Type == PEQ_NOTCH};
    default: {
        // With A = 1 numerator and denominator are equal, and the curve is flat.
        const double Width = W0 * pi / Q * 2 / (A + 1);
        return {1, A * Width, Square, 1, Width, Square};
    }
    }
}

cPEQQmlBandBase2::sFilter cBandPassQmlBand::Filter(double W0) const
{
    const double Width = W0 / BAND_PASS_Q;
    // Each section passes its centre at 0 dB; where one loses 3 dB, the two lose 6.
    return {0, Width, 0, 1, Width, W0 * W0, 2};
}
