#pragma once

#include "BlockBackend.h"
#include "PEQDriverInterface.h"

#include "model/protocol/ParametricEQ.h"

#include <array>

/// What the editors of one band bind to.
class cPEQBandDrivers : public cQObjectCppOwned {
    Q_OBJECT

    cParamHub &mHub;
    const int mBand;

    /// The place of the band's type among those that are offered; -1 for another one.
    Q_PROPERTY(int peqTypeValue READ peqTypeValue WRITE setPEQTypeValue NOTIFY peqTypeValueChanged)
    HUB_PARAMETER(mHub, bandTypeDriver, nParametricEQ::BAND_TYPE[mBand])
    HUB_PARAMETER(mHub, frequencyDriver, nParametricEQ::BAND_FREQUENCY[mBand])
    HUB_PARAMETER(mHub, widthDriver, nParametricEQ::BAND_WIDTH[mBand])
    HUB_PARAMETER(mHub, gainDriver, nParametricEQ::BAND_GAIN[mBand])
    HUB_PARAMETER(mHub, bypassDriver, nParametricEQ::BAND_BYPASS[mBand])

public:
    cPEQBandDrivers(cParamHub &Hub, int Band);

    int peqTypeValue() const;
    void setPEQTypeValue(int Value);
    /// Copies all but the bypass.
    void CopyFrom(const cPEQBandDrivers &Other);

signals:
    void peqTypeValueChanged();
    void Changed();
};

/// The parametric equaliser of an input, of a zone or of a crossover way, for its graph and its editors.
class cPEQBandDriverInterface : public cPEQDriverInterface {
    Q_OBJECT
    Q_PROPERTY(QList<QObject *> bands READ bands CONSTANT)

    cBlockHub mHub;
    HUB_PARAMETER(mHub, bypassDriver, nParametricEQ::BYPASS)

public:
    /// With nParametricEQ::SECOND_BLOCKS it is the one in the place of the graphic equaliser.
    cPEQBandDriverInterface(cPageContext &Context, sPlace Place, const sBlocks &Blocks = nParametricEQ::BLOCKS);

    void CopyFrom(const cPEQBandDriverInterface &Other);
    /// The unit's equaliser goes back to its defaults.
    Q_INVOKABLE void reset() { mHub.Reset(); }

    QList<QObject *> bands() const;

    GAIN GetGain(uint Band) const override { return UWORDToGain(UWORD(mBands[Band]->gainDriver->networkValue())); }
    UWORD GetFreq(uint Band) const override { return UWORD(mBands[Band]->frequencyDriver->networkValue()); }
    UWORD GetQualityFactor(uint Band) const override { return UWORD(mBands[Band]->widthDriver->networkValue()); }
    UWORD GetFreqMin(uint Band) const override { return UWORD(mBands[Band]->frequencyDriver->min()); }
    UWORD GetFreqMax(uint Band) const override { return UWORD(mBands[Band]->frequencyDriver->max()); }
    UBYTE GetType(uint Band) const override { return UBYTE(mBands[Band]->bandTypeDriver->value()); }
    bool IsBypassed(uint Band) const override { return mBands[Band]->bypassDriver->value(); }
    bool IsFullyBypassed() const override { return bypassDriver->value(); }
    void SetBandGain(uint Band, GAIN Gain) override { mBands[Band]->gainDriver->setNetworkValue(GainToUWORD(Gain)); }
    void SetBandFreq(uint Band, UWORD Frequency) override { mBands[Band]->frequencyDriver->setNetworkValue(Frequency); }
    void SetBandQualityFactor(uint Band, UWORD QualityFactor) override
    {
        mBands[Band]->widthDriver->setNetworkValue(QualityFactor);
    }
    void SetBandType(uint Band, UBYTE Type) override { mBands[Band]->bandTypeDriver->setValue(Type); }
    void SetBandBypassed(uint Band, bool Bypassed) override { mBands[Band]->bypassDriver->setValue(Bypassed); }
    void SetFullyBypassed(bool Bypassed) override { bypassDriver->setValue(Bypassed); }

private:
    std::array<std::unique_ptr<cPEQBandDrivers>, nParametricEQ::BANDS> mBands;
};
