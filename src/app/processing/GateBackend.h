/*
 * Binds an input's gate parameters to drivers and adds the equaliser in its side chain. The base
 * class receives the gate's block, key source and two meters, while the filter has a block hub of
 * its own, apart from mHub. The unit stores an enable, so bypassDriver takes it inverted.
 */
#pragma once

#include "KeyedDynamics.h"

#include "model/protocol/Gate.h"

/// The gate, or ducker, of an input.
class cGateBackend : public cKeyedDynamics {
    Q_OBJECT
    HUB_PARAMETER(mHub, typeDriver, nGate::TYPE)
    HUB_PARAMETER(mHub, bypassDriver, nGate::ENABLE.Inverted())
    HUB_PARAMETER(mHub, attackDriver, nGate::ATTACK)
    HUB_PARAMETER(mHub, releaseDriver, nGate::RELEASE)
    HUB_PARAMETER(mHub, holdDriver, nGate::HOLD)
    HUB_PARAMETER(mHub, thresholdDriver, nGate::THRESHOLD)
    HUB_PARAMETER(mHub, depthDriver, nGate::DEPTH)
    Q_PROPERTY(QObject *meterGateSCDriver READ KeyMeter CONSTANT)
    Q_PROPERTY(QObject *meterGateGRDriver READ ReductionMeter CONSTANT)
    Q_PROPERTY(QObject *sideChainPEQBackend READ sideChainPEQBackend CONSTANT)

public:
    cGateBackend(cPageContext &Context, sPlace Place)
        : cKeyedDynamics(Context, Place,
                         {tr("Gate"), nGate::OF_INPUT, nSideChain::SOURCE_OF_GATE, nMetering::INPUT_GATE_SIDE_CHAIN,
                          nMetering::INPUT_GATE_REDUCTION})
    {
    }

    cSideChainPEQDriverInterface *sideChainPEQBackend() { return &mFilter; }

private:
    // Must stay declared before mFilter, which is constructed with it; members are made in the
    // order of their declaration and destroyed in reverse.
    cBlockHub mFilterHub{mContext, nSideChain::FILTER_OF_GATE, mPlace};
    cSideChainPEQDriverInterface mFilter{mFilterHub, nSideChain::GATE_FILTER};
};
