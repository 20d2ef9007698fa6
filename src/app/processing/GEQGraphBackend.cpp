/*
 * Draws the summed response of the equaliser's bands from the coefficients its driver holds.
 * Changes of the scale or of a section only schedule an update; UpdateGraph then refreshes what is
 * stale, adds the bands' dB values column by column and sets the curve and its area. An empty
 * mDelays marks a new scale, which makes every band's response stale.
 */
#include "GEQGraphBackend.h"

#include "GraphScale.h"

#include <numbers>

namespace {

constexpr double SAMPLE_RATE = 96000;
constexpr double HIGHEST_GAIN = 24;
constexpr double LOWEST_GAIN = -30;
/// What lets nothing through.
constexpr double SILENCE = -80;
constexpr double SMALLEST_SIZE = 2;

} // namespace

cGEQGraphBackend::cGEQGraphBackend(QObject *Parent) : QObject(Parent)
{
    connect(this, &cGEQGraphBackend::scaleChanged, this, [this] {
        mDelays.clear();
        mUpdates.Schedule();
    });
}

QList<qreal> cGEQGraphBackend::bandFrequencies()
{
    return {31.25,   39.37, 49.6, 62.5, 78.75, 99.2, 125,  157.49, 198.4, 250,  314.98, 396.85, 500,   629.963,
            793.702, 1000,  1260, 1587, 1999,  2519, 3174, 3999,   5038,  6347, 7997,   10080,  12699, 16000};
}

QStringList cGEQGraphBackend::bandLabels()
{
    return {"31",  "40", "50",   "63",  "80", "100", "125",  "160", "200", "250", "315", "400", "500",  "630",
            "800", "1k", "1k25", "1k6", "2k", "2k5", "3k15", "4k",  "5k",  "6k3", "8k",  "10k", "12k5", "16k"};
}

void cGEQGraphBackend::setDriver(QObject *Driver)
{
    if (Driver == mDriver)
        return;
    // Without this the former driver would go on scheduling updates. An object of another type
    // leaves mDriver null.
    if (mDriver)
        mDriver->disconnect(this);
    mDriver = qobject_cast<cGEQDriver *>(Driver);
    if (mDriver) {
        connect(mDriver, &cGEQDriver::BypassedChanged, this, &cGEQGraphBackend::bypassedChanged);
        connect(mDriver, &cGEQDriver::RedrawRequested, this, [this] { mUpdates.Schedule(); });
        mUpdates.Schedule();
    }
    emit driverChanged();
    emit bypassedChanged();
}

double cGEQGraphBackend::getGraphPosFromGain(double Gain) const
{
    return (HIGHEST_GAIN - Gain) * mHeight / (HIGHEST_GAIN - LOWEST_GAIN) + 0.5;
}

double cGEQGraphBackend::getGraphPosFromFreq(double Frequency) const
{
    // Logarithmic: from 30 to 22500 Hz, the middle of the width is the geometric mean, about 822
    // Hz.
    return mWidth * std::log(Frequency / mLowestFrequency) / std::log(mHighestFrequency / mLowestFrequency);
}

void cGEQGraphBackend::UpdateGraph()
{
    if (!mDriver || mWidth < SMALLEST_SIZE || mHeight < SMALLEST_SIZE)
        return;
    const bool IsNewScale = mDelays.empty();
    for (int Column = 0; IsNewScale && Column <= mWidth; ++Column) {
        const double Frequency = mLowestFrequency * std::pow(mHighestFrequency / mLowestFrequency, Column / mWidth);
        mDelays.push_back(std::polar(1.0, -2 * std::numbers::pi * Frequency / SAMPLE_RATE));
    }
    for (int Number = 0; Number < nGraphicEQ::BANDS; ++Number) {
        const sGEQBandCoefficients &Section = mDriver->GetBandData(Number);
        // The exchange has to come first: with IsNewScale in front, a new scale would skip it and
        // Compute would work on the old section. IsNewScale also fills the responses on the first
        // drawing, when a flat section equals the stored one.
        if (std::exchange(mBands[Number].mSection, Section) != Section || IsNewScale)
            Compute(mBands[Number]);
    }

    QVector<QPointF> Points;
    for (std::size_t Column = 0; Column < mDelays.size(); ++Column) {
        double Sum = 0;
        for (const sBand &Band : mBands)
            Sum += Band.mResponse[Column];
        Points.append({double(Column), getGraphPosFromGain(Sum)});
    }
    Points = SimplifyCurve(Points);
    mPath.setPainterPath(LinePath(Points));
    mArea.setPainterPath(AreaPath(Points, getGraphPosFromGain(0), mWidth));
}

void cGEQGraphBackend::Compute(sBand &Band) const
{
    const auto [A0, A1, A2, B1, B2] = Band.mSection;
    Band.mResponse.clear();
    for (const std::complex<double> Z : mDelays) {
        // std::norm is the squared magnitude, hence 10 and not 20 before the logarithm. Both sums
        // carry the same fixed-point factor, which cancels: a flat section has UNITY squared in
        // each and gives 0 dB. The feedback is subtracted because its sign is turned. A zero in
        // either sum would make the quotient or its logarithm useless, so SILENCE stands in.
        const double Forward = std::norm(double(A0) + (double(A1) + double(A2) * Z) * Z);
        const double Back = std::norm(double(sGEQBandCoefficients::UNITY) - (double(B1) + double(B2) * Z) * Z);
        Band.mResponse.push_back(Forward > 0 && Back > 0 ? 10 * std::log10(Forward / Back) : SILENCE);
    }
}
