/*
 * Presents two frequency drivers to a graph as band 0, the high-pass, and band 1, the low-pass.
 * Reads and writes pass straight through to the drivers as network codes, and nothing is stored
 * here. The drivers are held by reference and have to outlive this object.
 */
#pragma once

#include "PEQDriverInterface.h"

#include "app/hub/ParamHubDrivers.h"
#include "model/protocol/ParametricEQ.h"

/// A high-pass and a low-pass of which only the frequencies can be set, as bands 0 and 1 of a graph.
class cFilterPEQDriverInterface : public cPEQDriverInterface {
    Q_OBJECT

public:
    cFilterPEQDriverInterface(cParamHubCCDriver &HighPass, cParamHubCCDriver &LowPass)
        : mHighPass(HighPass), mLowPass(LowPass)
    {
        // Band is captured by value because the signal comes long after the loop has ended.
        // SetBandFreq emits nothing itself; BandChanged follows from the driver's valueChanged.
        for (const uint Band : {0, 1})
            connect(&Frequency(Band), &cParamHubDriver::valueChanged, this, [=, this] { emit BandChanged(Band); });
    }

    UWORD GetFreq(uint Band) const override { return UWORD(Frequency(Band).networkValue()); }
    UWORD GetFreqMin(uint Band) const override { return UWORD(Frequency(Band).min()); }
    UWORD GetFreqMax(uint Band) const override { return UWORD(Frequency(Band).max()); }
    UBYTE GetType(uint Band) const override { return Band == 0 ? nPEQ::PEQ_HPASS_BUTT_12 : nPEQ::PEQ_LPASS_BUTT_12; }
    void SetBandFreq(uint Band, UWORD Code) override { Frequency(Band).setNetworkValue(Code); }

private:
    cParamHubCCDriver &Frequency(uint Band) const { return Band == 0 ? mHighPass : mLowPass; }

    cParamHubCCDriver &mHighPass;
    cParamHubCCDriver &mLowPass;
};
