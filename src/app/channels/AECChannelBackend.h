#pragma once

#include "InputChannelBackend.h"

#include "app/hub/OnDemand.h"
#include "model/protocol/EchoCanceller.h"

class cAECBackend;

/// One channel of the echo canceller: its settings, and the inputs at its two ends. Channels with the same far end are
/// a multi-mic group, whose root is the lowest of them.
class cAECChannelBackend : public cQObjectCppOwned {
    Q_OBJECT

    cPageContext &mContext;
    const int mNumber;
    mutable cParamHub mHub;

    HUB_PARAMETER(mHub, agcToggleDriver, nEchoCanceller::AGC_ON)
    HUB_PARAMETER(mHub, farEndTrimDriver, nEchoCanceller::FAR_END_TRIM)
    HUB_ON_DEMAND(mHub, adaptiveFilterToggleDriver, nEchoCanceller::ADAPTIVE_FILTER_ON)
    HUB_ON_DEMAND(mHub, adaptiveFilterLevelDriver, nEchoCanceller::ADAPTIVE_FILTER_LEVEL)
    HUB_ON_DEMAND(mHub, comfortNoiseLevelDriver, nEchoCanceller::COMFORT_NOISE_LEVEL)
    HUB_ON_DEMAND(mHub, gateToggleDriver, nEchoCanceller::GATE_ON)
    HUB_ON_DEMAND(mHub, nlpToggleDriver, nEchoCanceller::NLP_ON)
    HUB_ON_DEMAND(mHub, nlpLevelDriver, nEchoCanceller::NLP_LEVEL)
    HUB_ON_DEMAND(mHub, noiseReductionToggleDriver, nEchoCanceller::NOISE_REDUCTION_ON)
    HUB_ON_DEMAND(mHub, noiseReductionLevelDriver, nEchoCanceller::NOISE_REDUCTION_LEVEL)
    HUB_METER(mContext.mMeters, meterSendDriver, nMetering::ECHO_CANCELLER[nEchoCanceller::SendMeter(mNumber)])
    HUB_METER(mContext.mMeters, meterReturnDriver, nMetering::ECHO_CANCELLER[nEchoCanceller::ReturnMeter(mNumber)])

    Q_PROPERTY(int channelNumber READ channelNumber CONSTANT)
    Q_PROPERTY(QObject *nearEndInputChannel READ nearEndInputChannel NOTIFY nearEndInputChannelChanged)
    Q_PROPERTY(QObject *farEndInputChannel READ farEndInputChannel NOTIFY farEndInputChannelChanged)
    /// Null, false and empty outside a group.
    Q_PROPERTY(QObject *multiMicRoot READ multiMicRoot NOTIFY multiMicChanged)
    Q_PROPERTY(bool isMultiMic READ isMultiMic NOTIFY multiMicChanged)
    Q_PROPERTY(QList<int> multiMicAECs READ multiMicAECs NOTIFY multiMicChanged)
    /// A group's warning is with its root.
    Q_PROPERTY(bool hasWarning READ hasWarning NOTIFY hasWarningChanged)
    Q_PROPERTY(QString warning READ warning NOTIFY hasWarningChanged)

public:
    enum eGridType { NEAR_END, FAR_END, NEW_MEMBER };

    cAECChannelBackend(cPageContext &Context, cAECBackend &All, int Number);

    int channelNumber() const { return mNumber; }
    cInputChannelBackend *nearEndInputChannel() const { return mNearEnd; }
    cInputChannelBackend *farEndInputChannel() const { return mFarEnd; }
    bool IsUnassigned() const { return !mNearEnd && !mFarEnd; }
    cAECChannelBackend *multiMicRoot() const;
    bool isMultiMic() const { return Members().size() > 1; }
    QList<int> multiMicAECs() const { return isMultiMic() ? Members() : QList<int>(); }
    bool hasWarning() const { return !mWarning.isEmpty(); }
    QString warning() const { return mWarning; }

    Q_INVOKABLE QObject *createNearEndSelectGrid() { return CreateInputPicker(NEAR_END); }
    Q_INVOKABLE QObject *createFarEndSelectGrid() { return CreateInputPicker(FAR_END); }
    Q_INVOKABLE QObject *createAddMultiMicSelectGrid();
    Q_INVOKABLE QString shouldConfirmGridItemChosen(int GridType, int Chosen, int Current) const;
    Q_INVOKABLE bool gridItemChosen(int GridType, int Chosen, int Current);
    Q_INVOKABLE void unassignNearFar();
    Q_INVOKABLE void unassignAllMultiMic();
    /// After an edit of the far end's settings: all members keep them, so that no recall sets the group apart.
    Q_INVOKABLE void shareFarEndSettings();

    /// Takes over the ends that the patch bay has; emits nothing.
    void SetEnds(cInputChannelBackend *NearEnd, cInputChannelBackend *FarEnd);
    void CheckForWarnings();

signals:
    void nearEndInputChannelChanged();
    void farEndInputChannelChanged();
    void multiMicChanged();
    void hasWarningChanged();

private:
    /// The channels of its group, or itself alone.
    QList<int> Members() const;
    QObject *CreateInputPicker(eGridType End);
    void Assign(int GridType, int Chosen);
    void CopyFarEndSettingsTo(int Channel);

    cAECBackend &mAll;
    cInputChannelBackend *mNearEnd = nullptr;
    cInputChannelBackend *mFarEnd = nullptr;
    QMetaObject::Connection mGateWatch;
    QString mWarning;
};
