#pragma once

#include "PEQDriverInterface.h"

#include "app/hub/HubBackend.h"
#include "model/protocol/ParametricEQ.h"
#include "model/protocol/SideChain.h"

/// The filter of a side chain, for its graph and its editors. Band 0 is the high-pass, or the band-pass while that is
/// on; band 1 is the low-pass.
class cSideChainPEQDriverInterface : public cPEQDriverInterface {
    Q_OBJECT

    cParamHub &mHub;
    const nSideChain::sFilter mFilter;

    HUB_PARAMETER(mHub, hpfFreqDriver, mFilter.mHighPassFrequency)
    HUB_PARAMETER(mHub, lpfFreqDriver, mFilter.mLowPassFrequency)
    HUB_PARAMETER(mHub, bandPassFreqDriver, mFilter.mBandPassFrequency)
    HUB_PARAMETER(mHub, highPassBandTypeDriver, mFilter.mHighPassType)
    HUB_PARAMETER(mHub, lowPassBandTypeDriver, mFilter.mLowPassType)
    HUB_PARAMETER(mHub, bandPassEnableDriver, mFilter.mBandPass)
    HUB_PARAMETER(mHub, bypassDriver, mFilter.mBypass)

public:
    cSideChainPEQDriverInterface(cParamHub &Hub, const nSideChain::sFilter &Filter);

    UWORD GetFreq(uint Band) const override { return UWORD(Frequency(Band).networkValue()); }
    UWORD GetFreqMin(uint Band) const override { return UWORD(Frequency(Band).min()); }
    UWORD GetFreqMax(uint Band) const override { return UWORD(Frequency(Band).max()); }
    UBYTE GetType(uint Band) const override;
    bool IsFullyBypassed() const override { return bypassDriver->value(); }
    void SetBandFreq(uint Band, UWORD Code) override { Frequency(Band).setNetworkValue(Code); }
    /// The band-pass has no choice of types.
    void SetBandType(uint Band, UBYTE Type) override;

private:
    cParamHubCCDriver &Frequency(uint Band) const;
    cParamHubUBYTEDriver &TypeDriver(uint Band) const
    {
        return *(Band == 0 ? highPassBandTypeDriver : lowPassBandTypeDriver);
    }
};
