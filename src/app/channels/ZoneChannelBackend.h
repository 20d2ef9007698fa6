#pragma once

#include "PairedChannel.h"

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

    /// The ways of its crossover: 0, 2, 3 or 4.
    Q_PROPERTY(int numberOfXOvers READ numberOfXOvers NOTIFY xOversChanged)

public:
    cZoneChannelBackend(cPageContext &Context, int Zone);

    int numberOfXOvers() const { return mChannel.Ways(); }
    /// Asks the unit for that many ways, in both zones of a pair.
    Q_INVOKABLE void setXOversConfig(int XOvers);

signals:
    void xOversChanged();
};
