#pragma once

#include "KeyedDynamics.h"

#include "model/protocol/Compressor.h"

/// The compressor of an input or a zone.
class cCompressorBackend : public cKeyedDynamics {
    Q_OBJECT
    HUB_PARAMETER(mHub, typeDriver, nCompressor::TYPE)
    HUB_PARAMETER(mHub, bypassDriver, nCompressor::ENABLE.Inverted())
    HUB_PARAMETER(mHub, softKneeDriver, nCompressor::SOFT_KNEE)
    HUB_PARAMETER(mHub, attackDriver, nCompressor::ATTACK)
    HUB_PARAMETER(mHub, releaseDriver, nCompressor::RELEASE)
    HUB_PARAMETER(mHub, ratioDriver, nCompressor::RATIO)
    HUB_PARAMETER(mHub, thresholdDriver, nCompressor::THRESHOLD)
    HUB_PARAMETER(mHub, gainDriver, nCompressor::MAKEUP_GAIN)
    Q_PROPERTY(QObject *meterSCDriver READ KeyMeter CONSTANT)
    Q_PROPERTY(QObject *meterGRDriver READ ReductionMeter CONSTANT)
    Q_PROPERTY(QObject *sideChainPEQBackend READ sideChainPEQBackend CONSTANT)

public:
    cCompressorBackend(cPageContext &Context, sPlace Place);

    cSideChainPEQDriverInterface *sideChainPEQBackend() { return &mFilter; }
    /// Chooses the ratio with which a rise of DeltaX at the input comes nearest to one of DeltaY at the output.
    Q_INVOKABLE void setRatio(float DeltaY, float DeltaX);
    /// 1 for an index that is not in the table.
    Q_INVOKABLE float actualRatio() const;

private:
    cSideChainPEQDriverInterface mFilter{mHub, nCompressor::FILTER};
};
