#pragma once

#include "PEQDriverInterface.h"

#include "app/hub/HubBackend.h"

#include <array>

struct sConnectedUnit;
class cUnitCommands;

/// What the editors of one band bind to.
class cPEQBandDrivers : public cQObjectCppOwned {
    Q_OBJECT

    cParamHub &mHub;
    const uint mBand;

    /// The place of the band's type among those that are offered; -1 for another one.
    Q_PROPERTY(int peqTypeValue READ peqTypeValue WRITE setPEQTypeValue NOTIFY peqTypeValueChanged)
    HUB_DRIVER(mHub, UBYTE, bandTypeDriver, UWORD(0x101E + mBand))
    HUB_DRIVER(mHub, CC, frequencyDriver, UWORD(0x100E + mBand), 10699, 56622)
    HUB_DRIVER(mHub, CC, widthDriver, UWORD(0x1016 + mBand), 128, 1536)
    HUB_DRIVER(mHub, CC, gainDriver, UWORD(0x1006 + mBand), 0x7100, 0x8F00)
    HUB_DRIVER(mHub, Bool, bypassDriver, UWORD(0x1026 + mBand))

public:
    cPEQBandDrivers(cParamHub &Hub, uint Band);

    int peqTypeValue() const;
    void setPEQTypeValue(int Value);
    /// All but the bypass.
    void CopyFrom(const cPEQBandDrivers &Other);

signals:
    void peqTypeValueChanged();
    void Changed();
};

/// The parametric equaliser of an input, of a zone or of a crossover way, for its graph and its editors.
class cPEQBandDriverInterface : public cPEQDriverInterface {
    Q_OBJECT
    Q_PROPERTY(QList<QObject *> bands READ bands CONSTANT)

    cParamHub mHub;
    HUB_DRIVER(mHub, Bool, bypassDriver, 0x1003)

public:
    static constexpr uint NUMBER_OF_BANDS = 8;

    enum ePEQLocation {
        PEQ_LOCATION_INPUT,
        PEQ_LOCATION_ZONE,
        /// In the place of the graphic equaliser.
        PEQ_LOCATION_ZONE_SECOND
    };
    struct sPlace {
        ePEQLocation mLocation;
        int mChannel;
        /// Of the zone's crossover, with as many ways; none for the channel's own equaliser.
        int mXOverWay = -1;
        int mXOverWays = 0;
    };

    cPEQBandDriverInterface(const sConnectedUnit &Unit, cUnitCommands &Commands, const sPlace &Place);

    /// Links with the unit; before, the drivers just hold values.
    void CreateAssignments();
    void RemoveAssignments() { mHub.Retarget({}, true); }
    void CopyFrom(const cPEQBandDriverInterface &Other);
    /// The unit's equaliser goes back to its defaults.
    Q_INVOKABLE void reset();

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

signals:
    /// Its first value has come.
    void Linked();

private:
    const sConnectedUnit &mUnit;
    cUnitCommands &mCommands;
    const sPlace mPlace;
    std::array<std::unique_ptr<cPEQBandDrivers>, NUMBER_OF_BANDS> mBands;
};
