/*
 * Maps frequency codes and gains to pixels and back, builds the grid with its labels, and turns
 * the points of a curve into painter paths. mWidth and mHeight are divisors on the way back from
 * pixels, and the difference of the gain limits is one in YOf, so none of them may be 0.
 * SimplifyCurve thins out a curve before LinePath or AreaPath draws it.
 */
#include "GraphScale.h"

#include "base/Convert.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double LOWEST_FREQUENCY = 20;
constexpr double HIGHEST_FREQUENCY = 20000;
const UWORD LOWEST_CODE = FreqToUWORD(LOWEST_FREQUENCY);
const UWORD HIGHEST_CODE = FreqToUWORD(HIGHEST_FREQUENCY);

constexpr std::pair<double, const char *> FREQUENCY_LABELS[] = {
    {50, "50 Hz"}, {100, "100"}, {200, "200"}, {500, "500"}, {1000, "1k"}, {2000, "2k"}, {5000, "5k"}, {10000, "10k"}};
constexpr int GAIN_LINES[] = {20, 12, 6, 0, -6, -12, -20, -30};

/// In pixels.
constexpr double INVISIBLE_DISTANCE = 0.1;

void AddLine(QPainterPath &Path, double X1, double Y1, double X2, double Y2)
{
    Path.moveTo(X1, Y1);
    Path.lineTo(X2, Y2);
}

bool IsOnTheWay(const QPointF &From, const QPointF &Point, const QPointF &To)
{
    // Takes from Detour its share along Way, which leaves the distance square to it. From (0, 0)
    // to (2, 0), the point (1, 0.05) leaves (0, 0.05); its square 0.0025 is below 0.01, so the
    // point can go.
    const QPointF Way = To - From;
    const QPointF Detour = Point - From;
    const double Length = QPointF::dotProduct(Way, Way);
    // Ends that coincide give no direction, and the division below would be by zero.
    if (Length == 0)
        return true;
    const QPointF Distance = Detour - QPointF::dotProduct(Detour, Way) / Length * Way;
    return QPointF::dotProduct(Distance, Distance) < INVISIBLE_DISTANCE * INVISIBLE_DISTANCE;
}

} // namespace

double cGraphScale::XOf(UWORD Frequency) const
{
    return double(Frequency - LOWEST_CODE) * mWidth / (HIGHEST_CODE - LOWEST_CODE);
}

double cGraphScale::YOf(double Gain) const
{
    // With the default scale 0 dB lies at 20 * 325 / 40 + 0.5 = 163.
    return (mHighestGain - Gain) * mHeight / (mHighestGain - mLowestGain) + 0.5;
}

UWORD cGraphScale::FrequencyAt(int X) const
{
    // Multiplies before it divides: these are integers, and X / mWidth alone would be 0 for each X
    // short of the right edge.
    return UWORD(LOWEST_CODE + (HIGHEST_CODE - LOWEST_CODE) * std::clamp(X, 0, mWidth) / mWidth);
}

double cGraphScale::GainAt(int Y) const
{
    return mHighestGain - double(std::clamp(Y, 0, mHeight)) * (mHighestGain - mLowestGain) / mHeight;
}

cGraphScale::sGrid cGraphScale::BuildGrid() const
{
    sGrid Grid;
    const double Bottom = std::floor(mHeight - mXMargin);
    // Ten lines for each decade.
    for (double Decade = 10; Decade < HIGHEST_FREQUENCY; Decade *= 10) {
        for (int Step = 1; Step < 10; ++Step) {
            const double Frequency = Step * Decade;
            // Rounded down here and moved by 0.5 below, the line runs through the middle of a
            // column of pixels.
            const double X = std::floor(XOf(FreqToUWORD(Frequency)));
            if (Frequency >= LOWEST_FREQUENCY && Frequency < HIGHEST_FREQUENCY && X >= std::floor(mYMargin))
                AddLine(Step == 1 ? Grid.mMajor : Grid.mMinor, X + 0.5, 0, X + 0.5, Bottom);
        }
    }
    for (const auto &[Frequency, Text] : FREQUENCY_LABELS)
        Grid.mLabels.append({Text, {XOf(FreqToUWORD(Frequency)), mHeight - mXMargin / 2}});

    for (const int Gain : GAIN_LINES) {
        const double Y = YOf(Gain);
        // Lines on or beyond the edges are left out along with their labels. With the default
        // scale +20 lies at 0.5 and -30 at 406.75, so both go, while +12 at 65.5 stays.
        if (std::floor(Y) <= 0 || std::ceil(Y) >= mHeight - 1)
            continue;
        const double Line = std::floor(Y) + 0.5;
        AddLine(Gain == 0 ? Grid.mMajor : Grid.mMinor, 0, Line, mWidth, Line);
        Grid.mLabels.append({Gain == 0 ? "0 dB" : QString::asprintf("%+d", Gain), {mYMargin / 2, Y}});
    }
    return Grid;
}

QVector<QPointF> SimplifyCurve(QVector<QPointF> Points)
{
    // Every pass looks at each second point.
    for (int Size = 0; Size != Points.size() && Points.size() > 2;) {
        // A pass that removes nothing leaves the size as it was and ends the loop.
        Size = Points.size();
        QVector<QPointF> Kept;
        Kept.reserve(Size);
        int i = 0;
        // Only points with an odd index can go, so both neighbours of a dropped point stay in this
        // pass. Five points in a line become three, then two.
        for (; i < Size - 2; i += 2) {
            Kept.append(Points[i]);
            if (!IsOnTheWay(Points[i], Points[i + 1], Points[i + 2]))
                Kept.append(Points[i + 1]);
        }
        // The last one or two points have no pair of neighbours left to be tested against and
        // always stay.
        for (; i < Size; ++i)
            Kept.append(Points[i]);
        Points = Kept;
    }
    // Qt's software rasteriser drops a row of pixels from a long line that is level but for less.
    for (QPointF &Point : Points)
        Point.setY(std::round(Point.y() * 8) / 8);
    return Points;
}

QPainterPath LinePath(const QVector<QPointF> &Points)
{
    QPainterPath Path;
    if (!Points.isEmpty())
        Path.moveTo(Points.first());
    for (int i = 1; i < Points.size(); ++i)
        Path.lineTo(Points[i]);
    return Path;
}

QPainterPath AreaPath(const QVector<QPointF> &Points, double LineY, double Right)
{
    // Starts on the horizontal line at the left edge, so that closing the path runs back along
    // that line.
    QPainterPath Path(QPointF(0, LineY));
    for (const QPointF &Point : Points)
        Path.lineTo(Point);
    Path.lineTo(Right, LineY);
    Path.closeSubpath();
    return Path;
}
