#pragma once

#include "PairedDrivers.h"

#include "app/context/ChannelColours.h"
#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"
#include "app/processing/PEQBandDriverInterface.h"
#include "model/mixer/AudioSource.h"

/// One input of the connected unit, for its strip and its pages. The left input of a stereo pair speaks for both.
class cInputChannelBackend : public cQObjectCppOwned {
    Q_OBJECT

    cPageContext &mContext;
    const UWORD mInput;
    cParamHub mAttenuator;
    cParamHub mMicPre;

    HUB_DRIVER(mContext.mMixer, Gain, faderDriver, UWORD(0x7000 + mInput), 0x4400, 0x8A00, true)
    HUB_DRIVER(mContext.mMixer, Bool, muteSwitchDriver, UWORD(0x7080 + mInput))
    HUB_DRIVER(mContext.mMixer, CC, totalGainDriver, UWORD(0x70C0 + mInput), 0, 0xFFFF)
    HUB_DRIVER(mContext.mInputNames, String, nameDriver, UWORD(0x1000 + mInput))
    HUB_DRIVER(mContext.mInputNames, UBYTE, colourDriver, UWORD(0x1040 + mInput))
    HUB_PARAMETER(mContext.mMeters, meterPostDigitalAttenDriver, nMetering::INPUT_POST_TRIM[mInput])
    HUB_PARAMETER(mContext.mMeters, meterPostPEQDriver, nMetering::INPUT_POST_PEQ[mInput])
    HUB_PARAMETER(mContext.mMeters, meterPostFaderDriver, nMetering::INPUT_POST_FADER[mInput])
    HUB_DRIVER(mAttenuator, CC, trimDriver, 0x1000, 0x6800, 0x9800)
    HUB_DRIVER(mAttenuator, Bool, polarityDriver, 0x1001)

    Q_PROPERTY(int channelNumber READ channelNumber CONSTANT)
    Q_PROPERTY(bool isInputChannel READ Yes CONSTANT)
    Q_PROPERTY(bool isStereoLHS READ isStereoLHS NOTIFY stereoChanged)
    Q_PROPERTY(bool isStereoRHS READ isStereoRHS NOTIFY stereoChanged)
    /// The right half of the pair that this is the left one of; null otherwise.
    Q_PROPERTY(QObject *stereoRHSBackend READ stereoRHSBackend NOTIFY stereoChanged)
    Q_PROPERTY(QObject *meterDriver MEMBER meterPostFaderDriver CONSTANT)
    Q_PROPERTY(QObject *rhsMeterDriver READ rhsMeterDriver NOTIFY stereoChanged)
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY nameChanged)
    Q_PROPERTY(QString numberedName READ numberedName NOTIFY nameChanged)
    Q_PROPERTY(int colourIndex READ colourIndex WRITE setColourIndex NOTIFY colourChanged)
    Q_PROPERTY(QColor colour READ colour NOTIFY colourChanged)
    Q_PROPERTY(QString sourceString READ sourceString NOTIFY sourceStringChanged)
    /// Whether the source has a mic preamp; the next three are its controls.
    Q_PROPERTY(bool micPreActive READ micPreActive NOTIFY sourceStringChanged)
    Q_PROPERTY(cAdaptingCCDriver *micPreGainDriver READ micPreGainDriver CONSTANT)
    Q_PROPERTY(cAdaptingBoolDriver *micPrePadDriver READ micPrePadDriver CONSTANT)
    Q_PROPERTY(cAdaptingBoolDriver *micPre48VDriver READ micPre48VDriver CONSTANT)
    Q_PROPERTY(cPEQDriverInterface *bandDriverInterface READ bandDriverInterface CONSTANT)

public:
    cInputChannelBackend(cPageContext &Context, int Input);
    /// The other half of the pair, whether it is stereo now or not.
    void SetPartner(cInputChannelBackend &Partner) { mPartner = &Partner; }
    /// The unit has made its objects for the pair, or for the two inputs, anew.
    void StereoChanged();
    /// Another source feeds the input.
    void SourceChanged();

    int channelNumber() const { return mInput; }
    bool isStereoLHS() const;
    bool isStereoRHS() const;
    cInputChannelBackend *stereoRHSBackend() const { return isStereoLHS() ? mPartner : nullptr; }
    QObject *rhsMeterDriver() const { return isStereoLHS() ? mPartner->meterPostFaderDriver : nullptr; }

    QString name() const { return nameDriver->value(); }
    /// The unit keeps eight letters.
    void setName(const QString &Name) { nameDriver->setValue(Name.left(8)); }
    QString numberedName() const;
    int colourIndex() const { return colourDriver->value(); }
    void setColourIndex(int Index) { colourDriver->setValue(Index); }
    QColor colour() const { return ColourForIndex(colourIndex()); }

    QString sourceString() const;
    bool micPreActive() const;
    cAdaptingCCDriver *micPreGainDriver() { return &mGain; }
    cAdaptingBoolDriver *micPrePadDriver() { return &mPad; }
    cAdaptingBoolDriver *micPre48VDriver() { return &mPhantomPower; }
    cPEQBandDriverInterface *bandDriverInterface() { return &mParametricEQ; }

    /// A picker for what feeds the input.
    Q_INVOKABLE QObject *createSourceSelectGrid();
    Q_INVOKABLE void gridItemChosen(int GridType, int SourceType, int SourceNumber);

signals:
    void Linked();
    void stereoChanged();
    void nameChanged();
    void colourChanged();
    void sourceStringChanged();

private:
    bool Yes() const { return true; }
    sAudioSource Source() const;

    cInputChannelBackend *mPartner = nullptr;
    /// As last told by the unit.
    bool mRight = false;
    cPairedCCDriver mGain;
    cPairedBoolDriver mPad;
    cPairedBoolDriver mPhantomPower;
    cPEQBandDriverInterface mParametricEQ;
};
