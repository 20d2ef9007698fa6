/*
 * Computes the transfer curves of a limiter and a compressor in dB and turns them into painter
 * paths in pixels. A change of size or of a setting runs Draw and then emits curveChanged, so the
 * paths are new before anybody reads the handles again. The compressor's curve and both its
 * handles go through CurveAt, which keeps the handles on the line.
 */
#include "DynamicsCurves.h"

#include "GraphScale.h"

#include "base/Trace.h"
#include "model/protocol/Compressor.h"

#include <cmath>
#include <numbers>

namespace {

/// The soft knee is a parabola over levels as the DSP has them: a sixteenth of their natural logarithm.
constexpr double KNEE_SQUARE = 0.5264911651611328;
constexpr double KNEE_LINEAR = 0.5788067579269409;
constexpr double KNEE_CONSTANT = 0.05261576175689697;
constexpr double dB_PER_DSP_LEVEL = 16 * 20 / std::numbers::ln10;

/// In pixels, from the right edge.
constexpr double RATIO_HANDLE_INSET = 13;

} // namespace

// Update must not run in this constructor: Draw is still pure virtual here.
cTransferCurve::cTransferCurve(double Lowest, QQuickItem *Parent) : QQuickItem(Parent), mLowest(Lowest)
{
    const auto Update = [this] {
        Draw();
        emit curveChanged();
    };
    connect(this, &QQuickItem::widthChanged, this, Update);
    connect(this, &QQuickItem::heightChanged, this, Update);
    connect(this, &cTransferCurve::settingsChanged, this, Update);
}

QPointF cTransferCurve::PointOf(double Input, double Output) const
{
    const double Range = HIGHEST - mLowest;
    return {width() * (Input - mLowest) / Range, height() * (HIGHEST - Output) / Range};
}

void cLimiterQMLBackEnd::Draw()
{
    mCurve.setPainterPath(LinePath({PointOf(mLowest, mLowest), thresholdDragPoint(), PointOf(HIGHEST, mThreshold)}));
}

void cCompQmlBackEnd::setRatio(int Ratio)
{
    if (Ratio < 0 || Ratio > nCompressor::RATIO.mMax)
        ERR_TRACE("setRatio out of bounds %d", Ratio);
    else if (std::exchange(mRatio, Ratio) != Ratio)
        emit settingsChanged();
}

void cCompQmlBackEnd::setNumberOfPoints(int Points)
{
    Points = std::max(Points, FEWEST_POINTS);
    if (std::exchange(mNumberOfPoints, Points) != Points)
        emit settingsChanged();
}

// The lower root of the parabola, where compression begins: about 0.1 DSP levels of 139 dB each,
// so 13.9 dB below the threshold.
double cCompQmlBackEnd::kneeWidth() const
{
    const double Root = std::sqrt(KNEE_LINEAR * KNEE_LINEAR - 4 * KNEE_SQUARE * KNEE_CONSTANT);
    return mSoftKnee ? (KNEE_LINEAR - Root) / (2 * KNEE_SQUARE) * dB_PER_DSP_LEVEL : 0;
}

double cCompQmlBackEnd::Excess(double Input) const
{
    const double Level = (Input - mThreshold) / dB_PER_DSP_LEVEL;
    const double Excess = mSoftKnee ? (KNEE_SQUARE * Level + KNEE_LINEAR) * Level + KNEE_CONSTANT : Level;
    return std::max(Excess, 0.0) * dB_PER_DSP_LEVEL;
}

// Only the excess is divided by the ratio. With 8 dB of excess and a ratio of 4, the output lies 6
// dB below the input.
QPointF cCompQmlBackEnd::CurveAt(double Input) const
{
    return PointOf(Input, Input + Excess(Input) * (1 / nCompressor::RATIOS[mRatio] - 1));
}

QPointF cCompQmlBackEnd::thresholdDragPoint() const
{
    return CurveAt(std::max(mThreshold - kneeWidth(), mLowest));
}

double cCompQmlBackEnd::InputOfRatioHandle() const
{
    // On a compressor 132 pixels wide, 13 pixels are 6.5 dB, so the handle sits at 13.5 dB; with a
    // threshold of 10 dB the halved distance wins and it sits at 15 dB. The lower bound on the
    // width avoids a division by zero.
    const double Inset = (HIGHEST - mLowest) * RATIO_HANDLE_INSET / std::max(width(), RATIO_HANDLE_INSET);
    // Below the threshold the handle would have no hold on the ratio.
    return HIGHEST - std::min(Inset, (HIGHEST - mThreshold) / 2);
}

void cCompQmlBackEnd::Draw()
{
    QVector<QPointF> Points;
    for (int Column = 0; Column <= mNumberOfPoints; ++Column)
        Points.append(CurveAt(mLowest + (HIGHEST - mLowest) * Column / mNumberOfPoints));
    const QPainterPath Curve = LinePath(SimplifyCurve(Points));
    mCurve.setPainterPath(Curve);
    mMadeUp.setPainterPath(Curve.translated(0, yPixelMakeupGain() * height()));
}
