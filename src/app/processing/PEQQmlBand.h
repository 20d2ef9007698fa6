#pragma once

#include "GraphScale.h"

#include "model/protocol/ParametricEQ.h"
#include "ui/items/PainterPathWrapper.h"

#include <QColor>

#include <vector>

/// One band of a response graph: its curve, and the handle by which the user moves it.
class cPEQQmlBandBase2 : public QObject {
    Q_OBJECT
    Q_PROPERTY(QPointF graphDragPoint READ graphDragPoint NOTIFY graphDragPointChanged)
    Q_PROPERTY(bool bypassed READ IsBypassed NOTIFY bypassedChanged)
    /// How far the hand can move the band, in Hz and dB.
    Q_PROPERTY(double frequencyRangeMin READ frequencyRangeMin WRITE setFrequencyRangeMin NOTIFY rangeChanged)
    Q_PROPERTY(double frequencyRangeMax READ frequencyRangeMax WRITE setFrequencyRangeMax NOTIFY rangeChanged)
    Q_PROPERTY(double gainRangeMin READ gainRangeMin WRITE setGainRangeMin NOTIFY rangeChanged)
    Q_PROPERTY(double gainRangeMax READ gainRangeMax WRITE setGainRangeMax NOTIFY rangeChanged)
    /// Whether the band is part of the graph's sum.
    Q_PROPERTY(bool addToCombined MEMBER mAddToCombined)
    /// Pinching changes the selected band.
    Q_PROPERTY(bool bandSelected MEMBER mSelected NOTIFY bandSelectedChanged)
    Q_PROPERTY(QColor bandColour MEMBER mColour NOTIFY bandColourChanged)
    Q_PROPERTY(QPainterPathWrapper *path READ path CONSTANT)
    Q_PROPERTY(QPainterPathWrapper *linePath READ linePath CONSTANT)

public:
    explicit cPEQQmlBandBase2(QObject *Parent = nullptr) : QObject(Parent) { }

    /// The band's values as the unit has them.
    struct sSettings {
        UWORD mFrequency = nParametricEQ::LOWEST_FREQUENCY;
        UWORD mQualityFactor = 128;
        GAIN mGain = 0;
        UBYTE mType = nPEQ::PEQ_BELL;
        bool mBypassed = false;

        bool operator==(const sSettings &) const = default;
    };
    const sSettings &GetSettings() const { return mSettings; }
    void SetSettings(const sSettings &Settings);
    void SetFrequencyRange(UWORD Lowest, UWORD Highest);
    UWORD GetLowestFrequency() const { return mLowestFrequency; }
    UWORD GetHighestFrequency() const { return mHighestFrequency; }

    /// The band's place in the graph, the graph's scale and the angular frequency of each of its pixels; these live as
    /// long as the band is in it.
    void SetGraph(int Number, const cGraphScale *Scale, const std::vector<double> *AngularFrequencies);
    /// Computes the curve anew when anything has changed; false when nothing has.
    bool Update();
    /// In dB, for each pixel.
    const std::vector<double> &GetResponse() const { return mResponse; }
    bool IsInCombined() const { return mAddToCombined && !mSettings.mBypassed; }
    bool IsSelected() const { return mSelected; }

    QPointF graphDragPoint() const;
    bool IsBypassed() const { return mSettings.mBypassed; }
    double frequencyRangeMin() const;
    double frequencyRangeMax() const;
    double gainRangeMin() const { return mLowestGain / 256.0; }
    double gainRangeMax() const { return mHighestGain / 256.0; }
    void setFrequencyRangeMin(double Frequency);
    void setFrequencyRangeMax(double Frequency);
    void setGainRangeMin(double Gain);
    void setGainRangeMax(double Gain);
    QPainterPathWrapper *path() { return &mPath; }
    QPainterPathWrapper *linePath() { return &mLinePath; }

    /// The hand wants the handle at this pixel.
    Q_INVOKABLE void setDragPos(int X, int Y);
    /// Two fingers went apart by so many millimetres.
    Q_INVOKABLE void setPinchDelta(double Millimetres);

signals:
    /// The curve has to be computed anew.
    void Outdated();
    void graphDragPointChanged();
    void bypassedChanged();
    void rangeChanged();
    void bandSelectedChanged();
    void bandColourChanged();
    // What the hand has changed.
    void FreqChanged();
    void GainChanged();
    void QualityFactorChanged();

protected:
    /// (b2 s^2 + b1 s + b0) / (a2 s^2 + a1 s + a0)
    struct sFilter {
        double mB2, mB1, mB0;
        double mA2, mA1, mA0;
        /// How many of them follow one another.
        int mSections = 1;
        /// The bottom of a notch can lie between two pixels: its own one shows it all the same.
        bool mShowBottom = false;
    };
    virtual sFilter Filter(double AngularFrequency) const = 0;
    virtual bool HasGain() const { return false; }
    virtual bool HasQualityFactor() const { return false; }

    void SetOutdated();

    sSettings mSettings;
    int mNumber = 0;

private:
    const cGraphScale *mScale = nullptr;
    const std::vector<double> *mAngularFrequencies = nullptr;
    bool mOutdated = false;
    std::vector<double> mResponse;
    UWORD mLowestFrequency = nParametricEQ::LOWEST_FREQUENCY;
    UWORD mHighestFrequency = nParametricEQ::HIGHEST_FREQUENCY;
    GAIN mLowestGain = -15 * 256;
    GAIN mHighestGain = 15 * 256;
    bool mAddToCombined = true;
    bool mSelected = false;
    QColor mColour;
    QPainterPathWrapper mPath;
    QPainterPathWrapper mLinePath;
};

/// A band of any type.
class cPEQQmlBand2 : public cPEQQmlBandBase2 {
    Q_OBJECT
    Q_PROPERTY(int type READ type WRITE setType NOTIFY typeChanged)

public:
    using cPEQQmlBandBase2::cPEQQmlBandBase2;

    int type() const { return mSettings.mType; }
    void setType(int Type);

signals:
    void typeChanged();

protected:
    sFilter Filter(double AngularFrequency) const override;
    bool HasGain() const override { return mSettings.mType <= nPEQ::PEQ_HFSHELF; }
    bool HasQualityFactor() const override { return true; }
};

/// The band-pass of a side chain.
class cBandPassQmlBand : public cPEQQmlBandBase2 {
    Q_OBJECT

public:
    using cPEQQmlBandBase2::cPEQQmlBandBase2;

protected:
    sFilter Filter(double AngularFrequency) const override;
};
