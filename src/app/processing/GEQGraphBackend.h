#pragma once

#include "GEQDriver.h"

#include "ui/items/PainterPathWrapper.h"

#include <QPointer>

#include <complex>

/// The response of a graphic equaliser, from +24 dB at the top to -30 dB. It designs nothing: it adds up what the
/// unit's own sections do. A burst of changes is drawn once, and only the bands that have changed are computed.
class cGEQGraphBackend : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject *driver READ driver WRITE setDriver NOTIFY driverChanged)
    Q_PROPERTY(double width MEMBER mWidth NOTIFY scaleChanged)
    Q_PROPERTY(double height MEMBER mHeight NOTIFY scaleChanged)
    /// At the edges, in Hz.
    Q_PROPERTY(double graphMinFreq MEMBER mLowestFrequency NOTIFY scaleChanged)
    Q_PROPERTY(double graphMaxFreq MEMBER mHighestFrequency NOTIFY scaleChanged)
    Q_PROPERTY(QPainterPathWrapper *path READ path CONSTANT)
    /// Between the curve and 0 dB.
    Q_PROPERTY(QPainterPathWrapper *areaPath READ areaPath CONSTANT)
    Q_PROPERTY(QList<qreal> bandFrequencies READ bandFrequencies CONSTANT)
    Q_PROPERTY(QStringList bandLabels READ bandLabels CONSTANT)
    Q_PROPERTY(bool bypassed READ bypassed NOTIFY bypassedChanged)

public:
    explicit cGEQGraphBackend(QObject *Parent = nullptr);

    QObject *driver() const { return mDriver; }
    void setDriver(QObject *Driver);
    QPainterPathWrapper *path() { return &mPath; }
    QPainterPathWrapper *areaPath() { return &mArea; }
    static QList<qreal> bandFrequencies();
    static QStringList bandLabels();
    bool bypassed() const { return mDriver && mDriver->IsBypassed(); }

    Q_INVOKABLE double getGraphPosFromGain(double Gain) const;
    Q_INVOKABLE double getGraphPosFromFreq(double Frequency) const;
    /// Draws now. Without a driver, or in a size that can't be drawn, the last path stays.
    void UpdateGraph();

signals:
    void driverChanged();
    void scaleChanged();
    void bypassedChanged();

private:
    struct sBand {
        sGEQBandCoefficients mSection;
        /// In dB, for each column.
        std::vector<double> mResponse;
    };

    void Compute(sBand &Band) const;

    double mWidth = 0;
    double mHeight = 0;
    double mLowestFrequency = 30;
    double mHighestFrequency = 22500;
    QPointer<cGEQDriver> mDriver;
    /// For each column, the delay of one sample at its frequency. Empty after a change of the scale.
    std::vector<std::complex<double>> mDelays;
    std::array<sBand, nGraphicEQ::BANDS> mBands;
    QPainterPathWrapper mPath;
    QPainterPathWrapper mArea;
    cCoalescer mUpdates{0, [this] { UpdateGraph(); }};
};
