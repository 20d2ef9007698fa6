#pragma once

#include "app/context/PageContext.h"
#include "ui/drivers/AdaptingDrivers.h"

class cPairedChannel;

/// The level of an input's direct output. The unit keeps one for each half of a pair: the left one's control sets both.
class cDirectOutLevel : public cAdaptingCCDriver {
public:
    cDirectOutLevel(cPageContext &Context, sPlace Place, cPairedChannel &Input);

    int networkValue() const override { return mTrim.networkValue(); }
    void setNetworkValue(int Value) override;

private:
    cPairedChannel &mInput;
    cParamHub mHub;
    cParamHubCCDriver &mTrim;
};
