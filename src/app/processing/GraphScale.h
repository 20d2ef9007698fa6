#pragma once

#include "base/Types.h"

#include <QPainterPath>
#include <QVector>

/// Frequencies and gains as pixels of a graph. Frequencies go by their codes, which count octaves; gains are in dB and
/// grow upwards.
class cGraphScale {
public:
    int mWidth = 649;
    int mHeight = 325;
    int mLowestGain = -20;
    int mHighestGain = 20;
    /// Room for the labels of the frequencies below the graph, and for those of the gains on its left.
    double mXMargin = 0;
    double mYMargin = 0;

    double XOf(UWORD Frequency) const;
    double YOf(double Gain) const;
    /// Pixels beyond the graph are its edges.
    UWORD FrequencyAt(int X) const;
    double GainAt(int Y) const;

    struct sLabel {
        QString mText;
        QPointF mCentre;
    };
    struct sGrid {
        QPainterPath mMinor;
        QPainterPath mMajor;
        QVector<sLabel> mLabels;
    };
    sGrid BuildGrid() const;
};

/// Leaves out the points that lie on the way between their neighbours.
QVector<QPointF> SimplifyCurve(QVector<QPointF> Points);
QPainterPath LinePath(const QVector<QPointF> &Points);
/// The area between the curve and a horizontal line, which goes on up to Right.
QPainterPath AreaPath(const QVector<QPointF> &Points, double LineY, double Right);
