#pragma once

#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"
#include "model/protocol/AmbientCompensator.h"

/// The ambient noise compensator of a zone. Unlike other blocks it stays while zones and pairs come and go.
class cAmbientCompensatorBackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, bypassDriver, nAmbientCompensator::ENABLE.Inverted())
    HUB_PARAMETER(mHub, samplingActiveDriver, nAmbientCompensator::SAMPLING)
    HUB_PARAMETER(mHub, ambientPointTypeDriver, nAmbientCompensator::POINT_TYPE)
    HUB_PARAMETER(mHub, ambientPointIndexDriver, nAmbientCompensator::POINT_INDEX)
    HUB_PARAMETER(mHub, ambientGainDriver, nAmbientCompensator::GAIN_DIFFERENTIAL)
    HUB_PARAMETER(mHub, gapThresholdDriver, nAmbientCompensator::GAP_THRESHOLD)
    HUB_PARAMETER(mHub, gapTimeDriver, nAmbientCompensator::GAP_TIME)
    HUB_PARAMETER(mHub, controlledElementMinDriver, nAmbientCompensator::MINIMUM_GAIN)
    HUB_PARAMETER(mHub, controlledElementMaxDriver, nAmbientCompensator::MAXIMUM_GAIN)
    HUB_PARAMETER(mHub, controlledElementRateDriver, nAmbientCompensator::RATE)

    /// Both meters are linked when they are first asked for.
    Q_PROPERTY(QObject *ambientMeterDriver READ ambientMeterDriver CONSTANT)
    Q_PROPERTY(QObject *gapMeterDriver READ gapMeterDriver CONSTANT)
    /// The name of the channel whose meter hears the room.
    Q_PROPERTY(QString pointChannelName READ pointChannelName NOTIFY pointChanged)

public:
    cAmbientCompensatorBackend(cPageContext &Context, sPlace Place);

    cParamHubMeterDriver *ambientMeterDriver() { return mHub.Driver(nAmbientCompensator::AMBIENT_METER); }
    cParamHubMeterDriver *gapMeterDriver() { return mHub.Driver(nAmbientCompensator::PROGRAMME_METER); }
    QString pointChannelName() const;

    /// The meters of an input and of a zone that can be chosen, and their types by row.
    Q_INVOKABLE static bool isInputPoint(int Type) { return Type <= eMeterInputPostDelay; }
    Q_INVOKABLE static QStringList inputPointModel()
    {
        return {tr("I/P Post Trim"), tr("I/P Post PEQ"), tr("I/P Post Delay")};
    }
    Q_INVOKABLE static QStringList zonePointModel()
    {
        return {tr("Zone Post PEQ"), tr("Zone Post Fader"), tr("Zone Post Limiter")};
    }
    Q_INVOKABLE static int inputPointModelToMeter(int Row);
    Q_INVOKABLE static int meterToInputPointModel(int Type);
    Q_INVOKABLE static int zonePointModelToMeter(int Row);
    Q_INVOKABLE static int meterToZonePointModel(int Type);

    Q_INVOKABLE QObject *createAmbientPointGridSelection();
    Q_INVOKABLE void gridItemChosen(int GridType, int IsZone, int Channel);

signals:
    void pointChanged();

private:
    bool HearsZone() const { return !isInputPoint(ambientPointTypeDriver->value()); }

    cPageContext &mContext;
};
