#pragma once

#include "PEQDriverInterface.h"
#include "PEQQmlBand.h"

#include <QPointer>
#include <QQmlListProperty>
#include <QTimer>

#include <cmath>

/// A text on the scale of a graph.
class cPEQScaleText : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QString scaleText MEMBER mText CONSTANT)
    /// Of its centre, in pixels.
    Q_PROPERTY(QPointF position MEMBER mPosition CONSTANT)

public:
    explicit cPEQScaleText(const cGraphScale::sLabel &Label) : mText(Label.mText), mPosition(Label.mCentre) { }

private:
    const QString mText;
    const QPointF mPosition;
};

/// The response graph of an equaliser or filter: its grid, a curve and a handle for each band, and their sum. It
/// computes what has changed, once in 20 ms at most, and nothing while nothing changes.
class cPEQQmlBackEnd2 : public QObject {
    Q_OBJECT
    Q_PROPERTY(cPEQDriverInterface *driver READ driver WRITE setDriver NOTIFY driverChanged)
    Q_PROPERTY(QQmlListProperty<cPEQQmlBandBase2> bandList READ bandList NOTIFY bandListChanged)
    Q_PROPERTY(QPainterPathWrapper *svgPathDataScaleMinor READ svgPathDataScaleMinor CONSTANT)
    Q_PROPERTY(QPainterPathWrapper *svgPathDataScaleMajor READ svgPathDataScaleMajor CONSTANT)
    Q_PROPERTY(QList<QObject *> scaleTextList READ scaleTextList NOTIFY scaleTextListChanged)
    Q_PROPERTY(QPainterPathWrapper *combinedPath READ combinedPath CONSTANT)
    Q_PROPERTY(QPainterPathWrapper *combinedPathLine READ combinedPathLine CONSTANT)
    Q_PROPERTY(double zeroYPos READ zeroYPos NOTIFY scaleTextListChanged)
    Q_PROPERTY(bool fullyBypassed READ fullyBypassed NOTIFY fullyBypassedChanged)
    // The scale. Sizes that can't be drawn, as during layout, are ignored.
    Q_PROPERTY(int gainRangeMin READ gainRangeMin WRITE setGainRangeMin NOTIFY scaleChanged)
    Q_PROPERTY(int gainRangeMax READ gainRangeMax WRITE setGainRangeMax NOTIFY scaleChanged)
    Q_PROPERTY(double xScaleMargin READ xScaleMargin WRITE setXScaleMargin NOTIFY scaleChanged)
    Q_PROPERTY(double yScaleMargin READ yScaleMargin WRITE setYScaleMargin NOTIFY scaleChanged)
    Q_PROPERTY(double width READ width WRITE setWidth NOTIFY scaleChanged)
    Q_PROPERTY(double height READ height WRITE setHeight NOTIFY scaleChanged)

public:
    explicit cPEQQmlBackEnd2(QObject *Parent = nullptr);
    ~cPEQQmlBackEnd2() override;

    cPEQDriverInterface *driver() const { return mDriver; }
    void setDriver(cPEQDriverInterface *Driver);
    QQmlListProperty<cPEQQmlBandBase2> bandList();
    void Append(cPEQQmlBandBase2 *Band);

    QPainterPathWrapper *svgPathDataScaleMinor() { return &mMinorLines; }
    QPainterPathWrapper *svgPathDataScaleMajor() { return &mMajorLines; }
    QList<QObject *> scaleTextList() const { return mLabels; }
    QPainterPathWrapper *combinedPath() { return &mCombinedPath; }
    QPainterPathWrapper *combinedPathLine() { return &mCombinedPathLine; }
    double zeroYPos() const { return std::floor(mScale.YOf(0)) + 0.5; }
    bool fullyBypassed() const { return mFullyBypassed; }

    int gainRangeMin() const { return mScale.mLowestGain; }
    int gainRangeMax() const { return mScale.mHighestGain; }
    double xScaleMargin() const { return mScale.mXMargin; }
    double yScaleMargin() const { return mScale.mYMargin; }
    double width() const { return mScale.mWidth; }
    double height() const { return mScale.mHeight; }
    void setGainRangeMin(int Gain) { ChangeScale(mScale.mLowestGain, Gain); }
    void setGainRangeMax(int Gain) { ChangeScale(mScale.mHighestGain, Gain); }
    void setXScaleMargin(double Margin) { ChangeScale(mScale.mXMargin, Margin); }
    void setYScaleMargin(double Margin) { ChangeScale(mScale.mYMargin, Margin); }
    void setWidth(double Width) { SetSize(mScale.mWidth, Width); }
    void setHeight(double Height) { SetSize(mScale.mHeight, Height); }

    /// Two fingers change the width of the selected band.
    Q_INVOKABLE void setPinchDelta(double Millimetres);
    /// Computes now what has changed.
    void Update();

public slots:
    /// Give the driver what the band of that index has. The hand's edits come this way by themselves.
    void BandFreqChanged(int Index);
    void BandGainChanged(int Index);
    void BandQualityFactorChanged(int Index);
    void BandFreqRangeChanged(int Index);
    void BandTypeChanged(int Index);

signals:
    void driverChanged();
    void bandListChanged();
    void scaleTextListChanged();
    void fullyBypassedChanged();
    void scaleChanged();

private:
    template <class tValue>
    void ChangeScale(tValue &Value, tValue NewValue)
    {
        if (std::exchange(Value, NewValue) != NewValue)
            ScaleChanged();
    }
    void SetSize(int &Size, double NewSize);
    void ScaleChanged();
    void Schedule();
    void TakeFromDriver(uint Band);
    /// Null without a driver, and with a trace for an index that the graph does not have.
    const cPEQQmlBandBase2 *BandForDriver(int Index) const;
    void SetFullyBypassed(bool Bypassed);
    void UpdateGrid();
    void UpdateCombined();

    cGraphScale mScale;
    /// The angular frequency at each pixel of the graph.
    std::vector<double> mAngularFrequencies;
    QPointer<cPEQDriverInterface> mDriver;
    /// The page's.
    QList<cPEQQmlBandBase2 *> mBands;
    bool mFullyBypassed = false;
    bool mScaleChanged = true;
    QTimer mTimer;

    QPainterPathWrapper mMinorLines;
    QPainterPathWrapper mMajorLines;
    QList<QObject *> mLabels;
    QPainterPathWrapper mCombinedPath;
    QPainterPathWrapper mCombinedPathLine;
};
