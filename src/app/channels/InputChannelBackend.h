#pragma once

#include "DirectOutLevel.h"
#include "PairedChannel.h"
#include "PairedDrivers.h"

#include "app/processing/GateBackend.h"
#include "model/mixer/AudioSource.h"
#include "model/protocol/Attenuator.h"
#include "model/protocol/DigitalSockets.h"
#include "model/protocol/PriorityDucker.h"
#include "model/protocol/StereoImage.h"

#include <QPointer>

/// One input of the connected unit, for its strip and its pages.
class cInputChannelBackend : public cPairedChannel {
    Q_OBJECT

    cParamHub mAttenuator;
    cParamHub mMicPre;
    cParamHub mConverter;

    HUB_PARAMETER(mAttenuator, trimDriver, nAttenuator::TRIM)
    HUB_PARAMETER(mAttenuator, polarityDriver, nAttenuator::POLARITY)
    HUB_PARAMETER(mContext.mPriorityDucker, priorityDepthDriver, nPriorityDucker::DEPTH[mNumber])
    HUB_PARAMETER(mContext.mPriorityDucker, priorityReleaseDriver, nPriorityDucker::RELEASE[mNumber])
    HUB_PARAMETER(mContext.mPriorityDucker, priorityThresholdDriver, nPriorityDucker::THRESHOLD[mNumber])
    HUB_METER(mContext.mMeters, meterPostDigitalAttenDriver, nMetering::INPUT_POST_TRIM[mNumber])
    HUB_METER(mContext.mMeters, meterPostPEQDriver, nMetering::INPUT_POST_PEQ[mNumber])
    HUB_METER(mContext.mMeters, meterPostCompDriver, nMetering::INPUT_POST_COMPRESSOR[mNumber])
    HUB_METER(mContext.mMeters, meterPostDelayDriver, nMetering::INPUT_POST_DELAY[mNumber])
    CHANNEL_INSERT(B)

    CHANNEL_BLOCK(cGateBackend, gateBackend)
    cBlockHub mStereoImage{mContext, nStereoImage::OF_INPUT, mPlace, cBlockHub::eOnlyInPairs};
    HUB_PARAMETER(mStereoImage, stereoImageModeDriver, nStereoImage::MODE)
    HUB_PARAMETER(mStereoImage, stereoImageWidthDriver, nStereoImage::WIDTH)
    CHANNEL_BLOCK(cDirectOutLevel, directOutLevelDriver, *this)

    Q_PROPERTY(QString sourceString READ sourceString NOTIFY sourceStringChanged)
    Q_PROPERTY(bool hasSource READ hasSource NOTIFY sourceStringChanged)
    /// The expander or card that has the source is there.
    Q_PROPERTY(bool isSourceConnected READ isSourceConnected NOTIFY sourceStringChanged)
    /// Whether the source is a digital input; the next is its converter's control.
    Q_PROPERTY(bool isAES READ isAES NOTIFY sourceStringChanged)
    Q_PROPERTY(cAdaptingBoolDriver *srcBypassDriver READ srcBypassDriver CONSTANT)
    /// Whether the source has a mic preamp; the next three are its controls.
    Q_PROPERTY(bool micPreActive READ micPreActive NOTIFY sourceStringChanged)
    Q_PROPERTY(cAdaptingCCDriver *micPreGainDriver READ micPreGainDriver CONSTANT)
    Q_PROPERTY(cAdaptingBoolDriver *micPrePadDriver READ micPrePadDriver CONSTANT)
    Q_PROPERTY(cAdaptingBoolDriver *micPre48VDriver READ micPre48VDriver CONSTANT)
    /// Where the preamps of a pair differ; empty when they agree.
    Q_PROPERTY(QString differingPreamp READ differingPreamp NOTIFY preampChanged)
    Q_PROPERTY(QObject *ammInputBackend READ ammInputBackend NOTIFY ammInputBackendChanged)
    /// The echo canceller's channel whose near end, and whose far end, the input is; else null.
    Q_PROPERTY(QObject *aecChannelInsertA READ aecChannelInsertA NOTIFY insertsChanged)
    Q_PROPERTY(QObject *aecChannelInsertB READ aecChannelInsertB NOTIFY insertsChanged)

public:
    cInputChannelBackend(cPageContext &Context, int Input);
    /// Another source feeds the input.
    void SourceChanged();

    QString sourceString() const;
    bool hasSource() const { return Source().mSourceType != eAudioSourceType::eNoSource; }
    bool isSourceConnected() const { return mContext.mChannelStatus.AudioSourcePresent(Source()); }
    bool isAES() const { return !mContext.mChannelStatus.ConverterOf(Source()).empty(); }
    cAdaptingBoolDriver *srcBypassDriver() { return &mSRCBypass; }
    bool micPreActive() const;
    cAdaptingCCDriver *micPreGainDriver() { return &mGain; }
    cAdaptingBoolDriver *micPrePadDriver() { return &mPad; }
    cAdaptingBoolDriver *micPre48VDriver() { return &mPhantomPower; }
    QString differingPreamp() const;

    QObject *ammInputBackend() const { return mAMMInput; }
    void SetAMMInput(QObject *Backend);
    QObject *aecChannelInsertA() const { return mAECOfInsertA; }
    QObject *aecChannelInsertB() const { return mAECOfInsertB; }
    void SetAECChannels(QObject *OfInsertA, QObject *OfInsertB);

    /// A picker for what feeds the input.
    Q_INVOKABLE QObject *createSourceSelectGrid();
    Q_INVOKABLE void updateGridItem(QObject *Item, int GridType);
    Q_INVOKABLE void gridItemChosen(int GridType, int SourceType, int SourceNumber);

signals:
    void sourceStringChanged();
    void preampChanged();
    void ammInputBackendChanged();

private:
    cInsertPoint &Insert(int Index) override { return Index == cInsertPoint::A ? *insertA() : *insertB(); }
    sAudioSource Source() const;
    /// Null unless this is the left half of a pair.
    cInputChannelBackend *Right() const { return static_cast<cInputChannelBackend *>(stereoRHSBackend()); }
    void PairChanged();
    /// Finds the driver of the right half for controls that set both.
    auto OfRight(cParamHub cInputChannelBackend::*Hub, const auto &Parameter) const
    {
        return [this, Hub, &Parameter] {
            cInputChannelBackend *const Right = this->Right();
            return Right ? (Right->*Hub).Driver(Parameter) : nullptr;
        };
    }

    QPointer<QObject> mAMMInput;
    QPointer<QObject> mAECOfInsertA;
    QPointer<QObject> mAECOfInsertB;
    cPairedBoolDriver mSRCBypass;
    cPairedCCDriver mGain;
    cPairedBoolDriver mPad;
    cPairedBoolDriver mPhantomPower;
};
