#pragma once

#include "app/hub/HubBackend.h"
#include "app/hub/UnitMirror.h"
#include "model/protocol/Metering.h"
#include "model/protocol/Monitor.h"
#include "ui/items/MeterWatch.h"
#include "ui/lists/QQmlObjectListModel.h"

class cPageContext;

/// The level of one band of the analyser, of the louder side.
class cRTABand : public QObject {
    Q_OBJECT
    /// From the bottom, 0, to the top, 1.
    Q_PROPERTY(float value READ value NOTIFY valueChanged)
    Q_PROPERTY(int bottomOfMeter MEMBER mBottom NOTIFY bottomOfMeterChanged)
    Q_PROPERTY(int topOfMeter MEMBER mTop NOTIFY topOfMeterChanged)

public:
    explicit cRTABand(QObject *Parent = nullptr);

    float value() const;
    void NewMeterValueLog(GAIN Level);

signals:
    void valueChanged();
    void bottomOfMeterChanged();
    void topOfMeterChanged();

private:
    int mBottom = GainOf(nMetering::ANALYSER_LEFT[0].mBottom);
    int mTop = 0;
    int mLevel = mBottom;
};

/// Both sides of the analyser as one, and which of its bands is the loudest.
class cRTACombined : public cQObjectCppOwned, public cWatchedMeter {
    Q_OBJECT
    Q_PROPERTY(int integerValue MEMBER mLoudest NOTIFY integerValueChanged)

public:
    explicit cRTACombined(cPageContext &Context);

    QQmlObjectListModel<cRTABand> mBands{this};

signals:
    void integerValueChanged();

private:
    void WatchedChanged() override;
    void Show(std::span<const GAIN> Levels, int Loudest);

    cPageContext &mContext;
    int mLoudest = 0;
    std::optional<cUnitMirror> mMirror;
};

/// The third-octave analyser of the listen point, and the level of the listen bus. Meters are linked when they are
/// first asked for.
class cRTABackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, muteDriver, nMonitor::MUTE)
    HUB_PARAMETER(mHub, levelDriver, nMonitor::LEVEL)
    Q_PROPERTY(QList<QObject *> metersL READ metersL CONSTANT)
    Q_PROPERTY(QList<QObject *> metersR READ metersR CONSTANT)
    Q_PROPERTY(QStringList bandLabels READ bandLabels CONSTANT)
    Q_PROPERTY(QObject *rtaMetersCombined READ rtaMetersCombined CONSTANT)
    Q_PROPERTY(QObject *peakBandDriver READ peakBandDriver CONSTANT)

public:
    explicit cRTABackend(cPageContext &Context);

    QList<QObject *> metersL() const { return Meters(nMetering::ANALYSER_LEFT); }
    QList<QObject *> metersR() const { return Meters(nMetering::ANALYSER_RIGHT); }
    static QStringList bandLabels();
    QQmlObjectListModel<cRTABand> *rtaMetersCombined() { return &peakBandDriver()->mBands; }
    cRTACombined *peakBandDriver();

private:
    QList<QObject *> Meters(const nMetering::tMeters &Bands) const;

    cPageContext &mContext;
    std::optional<cRTACombined> mCombined;
};
