#pragma once

#include "ui/items/PainterPathWrapper.h"

#include <QQuickItem>

/// What a block makes of each level: the input goes to the right and the output upwards, both up to +20 dB. The curve
/// is drawn anew when the size or a setting has changed.
class cTransferCurve : public QQuickItem {
    Q_OBJECT
    /// In dB.
    Q_PROPERTY(double threshold MEMBER mThreshold NOTIFY settingsChanged)
    Q_PROPERTY(QPainterPathWrapper *yPixelCoords READ yPixelCoords CONSTANT)
    Q_PROPERTY(QPointF thresholdDragPoint READ thresholdDragPoint NOTIFY curveChanged)
    /// Of both axes, in dB.
    Q_PROPERTY(double lowest MEMBER mLowest CONSTANT)

public:
    QPainterPathWrapper *yPixelCoords() { return &mCurve; }
    virtual QPointF thresholdDragPoint() const = 0;

signals:
    void settingsChanged();
    void curveChanged();

protected:
    static constexpr double HIGHEST = 20;

    cTransferCurve(double Lowest, QQuickItem *Parent);

    QPointF PointOf(double Input, double Output) const;
    virtual void Draw() = 0;

    const double mLowest;
    double mThreshold = 0;
    QPainterPathWrapper mCurve;
};

class cLimiterQMLBackEnd : public cTransferCurve {
    Q_OBJECT

public:
    explicit cLimiterQMLBackEnd(QQuickItem *Parent = nullptr) : cTransferCurve(-22, Parent) { }

    QPointF thresholdDragPoint() const override { return PointOf(mThreshold, mThreshold); }

private:
    void Draw() override;
};

/// A compressor's curve, without its make-up gain and with it.
class cCompQmlBackEnd : public cTransferCurve {
    Q_OBJECT
    /// An index into nCompressor::RATIOS.
    Q_PROPERTY(int ratio MEMBER mRatio WRITE setRatio NOTIFY settingsChanged)
    Q_PROPERTY(bool softKnee MEMBER mSoftKnee NOTIFY settingsChanged)
    Q_PROPERTY(double makeUpGain MEMBER mMakeUpGain NOTIFY settingsChanged)
    /// Columns of the curve, 20 at least.
    Q_PROPERTY(int numberOfPoints MEMBER mNumberOfPoints WRITE setNumberOfPoints NOTIFY settingsChanged)
    /// How far down the make-up gain moves the curve, as a part of the height.
    Q_PROPERTY(double yPixelMakeupGain READ yPixelMakeupGain NOTIFY curveChanged)
    Q_PROPERTY(QPainterPathWrapper *madeUpCoords READ madeUpCoords CONSTANT)
    Q_PROPERTY(QPointF ratioDragPoint READ ratioDragPoint NOTIFY curveChanged)
    /// The curve bends, and has the threshold's handle, so many dB below the threshold.
    Q_PROPERTY(double kneeWidth READ kneeWidth NOTIFY curveChanged)
    /// How many dB of the input at the ratio's handle are compressed.
    Q_PROPERTY(double ratioLever READ ratioLever NOTIFY curveChanged)

public:
    explicit cCompQmlBackEnd(QQuickItem *Parent = nullptr) : cTransferCurve(-46, Parent) { }

    /// Refuses an index that is not in the table.
    void setRatio(int Ratio);
    void setNumberOfPoints(int Points);

    double yPixelMakeupGain() const { return -mMakeUpGain / (HIGHEST - mLowest); }
    QPainterPathWrapper *madeUpCoords() { return &mMadeUp; }
    QPointF thresholdDragPoint() const override;
    QPointF ratioDragPoint() const { return CurveAt(InputOfRatioHandle()); }
    double kneeWidth() const;
    double ratioLever() const { return Excess(InputOfRatioHandle()); }

private:
    double InputOfRatioHandle() const;
    double Excess(double Input) const;
    QPointF CurveAt(double Input) const;
    void Draw() override;

    static constexpr int FEWEST_POINTS = 20;

    int mNumberOfPoints = FEWEST_POINTS;
    int mRatio = 0;
    bool mSoftKnee = false;
    double mMakeUpGain = 0;
    QPainterPathWrapper mMadeUp;
};
