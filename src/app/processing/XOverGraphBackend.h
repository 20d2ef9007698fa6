#pragma once

#include "Crossover.h"
#include "GraphScale.h"

#include <QVariant>

/// The response of each way of one zone's crossover, and the places of the points between them. A burst of changes is
/// drawn once.
class cXOverGraphBackend : public cQObjectCppOwned {
    Q_OBJECT
    /// Sizes that can't be drawn, as during layout, are ignored.
    Q_PROPERTY(double width MEMBER mWidth NOTIFY sizeChanged)
    Q_PROPERTY(double height MEMBER mHeight NOTIFY sizeChanged)
    Q_PROPERTY(QPainterPathWrapper *svgPathDataScaleMinor READ svgPathDataScaleMinor CONSTANT)
    Q_PROPERTY(QPainterPathWrapper *svgPathDataScaleMajor READ svgPathDataScaleMajor CONSTANT)
    /// Each with its `scaleText` and the `position` of its centre.
    Q_PROPERTY(QVariantList scaleTextList MEMBER mLabels NOTIFY scaleTextListChanged)
    /// A QPainterPathWrapper for each way.
    Q_PROPERTY(QList<QObject *> xoverLines READ xoverLines NOTIFY drawn)
    /// Where the handle of each point is: at its frequency, at -3 dB.
    Q_PROPERTY(QVariantList points MEMBER mPoints NOTIFY drawn)

public:
    /// CrossoverOf is asked only for zones that exist.
    cXOverGraphBackend(cPageContext &Context, std::function<cCrossover *(int Zone)> CrossoverOf);

    /// For a zone that does not exist nothing is drawn.
    Q_INVOKABLE void setZone(int Zone);
    Q_INVOKABLE static QColor lineColour(int Way);
    /// The code of the frequency at a pixel.
    Q_INVOKABLE int frequencyAt(double X) const { return mScale.FrequencyAt(qRound(X)); }
    /// Draws now.
    void UpdateVisuals();

    QPainterPathWrapper *svgPathDataScaleMinor() { return &mMinorLines; }
    QPainterPathWrapper *svgPathDataScaleMajor() { return &mMajorLines; }
    QList<QObject *> xoverLines();

signals:
    void sizeChanged();
    void scaleTextListChanged();
    void drawn();

private:
    void UpdateScale();
    QPainterPath CurveOf(int Way) const;

    cPageContext &mContext;
    const std::function<cCrossover *(int)> mCrossoverOf;
    cCrossover *mCrossover = nullptr;
    cGraphScale mScale{
        .mWidth = 750, .mHeight = 180, .mLowestGain = -40, .mHighestGain = 5, .mXMargin = 20, .mYMargin = 28};
    double mWidth = mScale.mWidth;
    double mHeight = mScale.mHeight;
    int mWays = 0;
    QPainterPathWrapper mMinorLines;
    QPainterPathWrapper mMajorLines;
    QVariantList mLabels;
    std::array<QPainterPathWrapper, nXOver::MOST_WAYS> mLines;
    QVariantList mPoints;
    cCoalescer mUpdates{0, [this] { UpdateVisuals(); }};
};
