#pragma once

#include "PairedChannel.h"
#include "PriorityInputs.h"
#include "SourceSelectorBackend.h"
#include "ZoneOutputs.h"

#include "app/processing/AmbientCompensatorBackend.h"

#include "app/processing/Crossover.h"

/// One mix of the connected unit, for the strip and the pages of the zone that it is or may become.
class cZoneChannelBackend : public cPairedChannel {
    Q_OBJECT

    HUB_PARAMETER(mContext.mMixer, balanceDriver, nMixer::ZONE_BALANCE[mNumber])
    HUB_METER(mContext.mMeters, meterPostExtInDriver, nMetering::MIX_POST_EXTERNAL_INPUT[mNumber])
    HUB_METER(mContext.mMeters, meterPostMatrixDriver, nMetering::MIX_POST_MATRIX[mNumber])
    HUB_METER(mContext.mMeters, meterPostPEQDriver, nMetering::MIX_POST_PEQ[mNumber])
    HUB_METER(mContext.mMeters, meterPostGEQDriver, nMetering::MIX_POST_GEQ[mNumber])
    HUB_METER(mContext.mMeters, meterPostCompDriver, nMetering::MIX_POST_COMPRESSOR[mNumber])
    HUB_METER(mContext.mMeters, meterPostLimiterDriver, nMetering::MIX_POST_LIMITER[mNumber])

    CHANNEL_BLOCK(cGEQFormBackend, geqFormBackend)
    CHANNEL_BLOCK(cLimiterBackend, limiterBackend)
    CHANNEL_BLOCK(cCrossover, crossover)
    CROSSOVER_PROPERTIES(crossover())
    CHANNEL_BLOCK(cSourceSelectorBackend, sourceSelector)
    CHANNEL_BLOCK(cAmbientCompensatorBackend, ambientCompensatorBackend)

    /// Input backends, or null.
    Q_PROPERTY(QObject *priorityInput1 READ priorityInput1 NOTIFY priorityInputsChanged)
    Q_PROPERTY(QObject *priorityInput2 READ priorityInput2 NOTIFY priorityInputsChanged)
    Q_PROPERTY(QObject *priorityInput1MeterGRDriver READ priorityInput1MeterGRDriver CONSTANT)
    Q_PROPERTY(QObject *priorityInput2MeterGRDriver READ priorityInput2MeterGRDriver CONSTANT)
    /// Where it comes out, in short; a pair's left half tells of both.
    Q_PROPERTY(QStringList stripOutputs READ stripOutputs NOTIFY outputChangedSignal)

    /// The ways of its crossover: 0, 2, 3 or 4.
    Q_PROPERTY(int numberOfXOvers READ numberOfXOvers NOTIFY xOversChanged)

public:
    cZoneChannelBackend(cPageContext &Context, int Zone);

    int numberOfXOvers() const { return mChannel.Ways(); }
    /// Asks the unit for that many ways, in both zones of a pair.
    Q_INVOKABLE void setXOversConfig(int XOvers);

    QObject *priorityInput1() const { return mPriorityInputs.Input(0); }
    QObject *priorityInput2() const { return mPriorityInputs.Input(1); }
    cParamHubSWORDDriver *priorityInput1MeterGRDriver() const { return mPriorityInputs.Reduction(0); }
    cParamHubSWORDDriver *priorityInput2MeterGRDriver() const { return mPriorityInputs.Reduction(1); }
    Q_INVOKABLE QObject *createPriorityInputGridSelection(int Which) { return mPriorityInputs.CreatePicker(Which); }

    QStringList stripOutputs() const;
    Q_INVOKABLE QStringList zoneOutputs() const { return mOutputs.Names(); }
    Q_INVOKABLE QStringList zoneOutputTargets() const { return mOutputs.Targets(); }
    Q_INVOKABLE QStringList missingZoneOutputs() const { return mOutputs.Missing(); }
    Q_INVOKABLE QList<QObject *> zoneOutputPolarityDrivers() const { return mOutputs.PolarityDrivers(); }
    Q_INVOKABLE QObject *createZoneOutputRoutingGridSelection(int Output) { return mOutputs.CreatePicker(Output); }

signals:
    void xOversChanged();
    void xoverDetailsChanged();
    void priorityInputsChanged();
    /// An output of this zone, or of its right half, has changed.
    void outputChangedSignal();

private:
    cPriorityInputs mPriorityInputs{mContext, mNumber};
    cZoneOutputs mOutputs{mContext, mNumber};
};
