/*
 * Draws the response of each way of a zone's crossover, computed from the slopes and frequencies
 * of the points on either side of it. A new size rebuilds the grid at once, while curves and
 * handles wait for the coalescer, as they do after a new zone or changed details. UpdateVisuals()
 * then fills lines and points together and announces both with drawn().
 */
#include "XOverGraphBackend.h"

#include "base/Convert.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double SAMPLE_RATE = 96000;
constexpr double HANDLE_LEVEL = -3;
constexpr double SMALLEST_SIZE = 2;

/// Butterworth filters of an order, so many of them in a row.
struct sSlope {
    int mOrder;
    int mFilters;
};
/// "Butt 12", "Butt 18", "Butt 24", "L-R 12", "L-R 24", "1st Order"
constexpr sSlope SLOPES[] = {{2, 1}, {3, 1}, {4, 1}, {1, 2}, {2, 2}, {1, 1}};
constexpr int USUAL_SLOPE = 4;

/// A frequency as sampled filters meet it.
double Warped(UWORD Code)
{
    // The tangent stretches high frequencies: from 12 to 24 kHz it grows from 0.41 to 1, a ratio
    // of 2.4 instead of 2. It has no bound towards half the sample rate, so codes must stay below
    // that.
    return std::tan(std::numbers::pi * UWORDToFreq(Code) / SAMPLE_RATE);
}

/// In dB.
double Response(cCrossover &Crossover, int Point, cCrossover::eSide Side, UWORD Frequency)
{
    const int Slope = Crossover.Slope(Point, Side);
    // An unknown slope is drawn as "L-R 24".
    const auto [Order, Filters] = SLOPES[Slope >= 0 && Slope < std::ssize(SLOPES) ? Slope : USUAL_SLOPE];
    const double Ratio = Warped(Frequency) / Warped(UWORD(Crossover.Frequency(Point)->networkValue()));
    // At the point itself each filter gives -3 dB, so "L-R 24" with its two gives -6. At a ratio
    // of 2 its lower side is at -20 * log10(1 + 16), about -24.6 dB. The negative exponent mirrors
    // this for the higher side.
    return -10 * Filters * std::log10(1 + std::pow(Ratio, Side == cCrossover::eLower ? 2 * Order : -2 * Order));
}

} // namespace

cXOverGraphBackend::cXOverGraphBackend(cPageContext &Context, std::function<cCrossover *(int)> CrossoverOf)
    : mContext(Context), mCrossoverOf(std::move(CrossoverOf))
{
    connect(this, &cXOverGraphBackend::sizeChanged, this, &cXOverGraphBackend::UpdateScale);
    UpdateScale();
    Context.mShown.xoverGraphBackend = this;
}

void cXOverGraphBackend::setZone(int Zone)
{
    // Otherwise the former zone's crossover would go on causing redraws.
    if (mCrossover)
        mCrossover->disconnect(this);
    mCrossover = mContext.mChannels.mZones[Zone].Exists() ? mCrossoverOf(Zone) : nullptr;
    if (mCrossover)
        connect(mCrossover, &cCrossover::DetailsChanged, this, [this] { mUpdates.Schedule(); });
    // Also without a crossover, so that the former zone's curves disappear.
    mUpdates.Schedule();
}

QColor cXOverGraphBackend::lineColour(int Way)
{
    return Way == 0 ? Qt::white : Way == 1 ? Qt::yellow : Way == 2 ? Qt::cyan : Qt::red;
}

QList<QObject *> cXOverGraphBackend::xoverLines()
{
    QList<QObject *> Lines;
    for (int Way = 0; Way < mWays; ++Way) {
        // The lines are elements of a member array, which the QML engine must never delete.
        QQmlEngine::setObjectOwnership(&mLines[Way], QQmlEngine::CppOwnership);
        Lines.append(&mLines[Way]);
    }
    return Lines;
}

void cXOverGraphBackend::UpdateScale()
{
    // The last usable scale stays in force.
    if (mWidth < SMALLEST_SIZE || mHeight < SMALLEST_SIZE)
        return;
    mScale.mWidth = int(mWidth);
    mScale.mHeight = int(mHeight);
    const cGraphScale::sGrid Grid = mScale.BuildGrid();
    mMinorLines.setPainterPath(Grid.mMinor);
    mMajorLines.setPainterPath(Grid.mMajor);
    mLabels.clear();
    for (const cGraphScale::sLabel &Label : Grid.mLabels)
        mLabels.append(QVariantMap{{"scaleText", Label.mText}, {"position", Label.mCentre}});
    emit scaleTextListChanged();
    mUpdates.Schedule();
}

void cXOverGraphBackend::UpdateVisuals()
{
    // mLines has room for no more than MOST_WAYS.
    mWays = mCrossover ? std::min(mCrossover->Ways(), nXOver::MOST_WAYS) : 0;
    mPoints.clear();
    for (int Way = 0; Way < mWays; ++Way) {
        mLines[Way].setPainterPath(CurveOf(Way));
        // Point n lies between ways n and n + 1, so three ways have two handles.
        if (Way > 0) {
            const UWORD Frequency = UWORD(mCrossover->Frequency(Way - 1)->networkValue());
            mPoints.append(QPointF(mScale.XOf(Frequency), mScale.YOf(HANDLE_LEVEL)));
        }
    }
    emit drawn();
}

QPainterPath cXOverGraphBackend::CurveOf(int Way) const
{
    // What lies far below the graph need not be followed.
    const double Floor = 2 * mScale.mLowestGain;
    QVector<QPointF> Points;
    for (int X = 0; X <= mScale.mWidth; ++X) {
        const UWORD Frequency = mScale.FrequencyAt(X);
        // The middle one of three ways is limited by point 0 from below and by point 1 from above,
        // and the two losses in dB add up. The outer ways have one limit each, and a single way is
        // a flat line at 0 dB.
        const double Gain = (Way > 0 ? Response(*mCrossover, Way - 1, cCrossover::eHigher, Frequency) : 0) +
                            (Way + 1 < mWays ? Response(*mCrossover, Way, cCrossover::eLower, Frequency) : 0);
        Points.append({double(X), mScale.YOf(std::max(Floor, Gain))});
    }
    // Without graphics hardware a curve that is wholly clipped would be drawn all the same.
    if (std::ranges::all_of(Points, [this](QPointF Point) { return Point.y() > mScale.mHeight; }))
        return {};
    return LinePath(SimplifyCurve(Points));
}
