/*
 * Holds the state of one pop-up for the grids derived from it: what the header stands for, and
 * three hubs that are pointed at its hardware. A pop-up is opened with preparePopup, read through
 * the properties and ended with popupClosed. All properties share one notification, so a single
 * signal refreshes the whole pop-up.
 */
#pragma once

#include "app/context/PageContext.h"
#include "ui/grids/MatrixGrid.h"

/// A matrix whose headers stand for sockets, with the pop-up that tells of one and has its controls. A control that the
/// socket does not have is null.
class cIOGridDetails : public cMatrixGrid {
    Q_OBJECT
    Q_PROPERTY(QString popupTitle READ popupTitle NOTIFY popupDetailsChanged)
    Q_PROPERTY(QString popupInfo READ popupInfo NOTIFY popupDetailsChanged)
    Q_PROPERTY(int popupChannel READ popupChannel NOTIFY popupDetailsChanged)
    Q_PROPERTY(QObject *popupMicPreGainDriver READ popupMicPreGainDriver NOTIFY popupDetailsChanged)
    Q_PROPERTY(QObject *popupMicPrePadDriver READ popupMicPrePadDriver NOTIFY popupDetailsChanged)
    Q_PROPERTY(QObject *popupMicPre48VDriver READ popupMicPre48VDriver NOTIFY popupDetailsChanged)
    Q_PROPERTY(QObject *popupSRCBypassDriver READ popupSRCBypassDriver NOTIFY popupDetailsChanged)
    Q_PROPERTY(QObject *popupOutputPolarityDriver READ popupOutputPolarityDriver NOTIFY popupDetailsChanged)
    Q_PROPERTY(QObject *popupOutputSampleRateDriver READ popupOutputSampleRateDriver NOTIFY popupDetailsChanged)
    Q_PROPERTY(bool popupOutputSRCSharedPair READ popupOutputSRCSharedPair NOTIFY popupDetailsChanged)
    Q_PROPERTY(bool popupOutputSRCSharedPort READ popupOutputSRCSharedPort NOTIFY popupDetailsChanged)

public:
    /// With what a header says of itself. False when it stands for no socket.
    Q_INVOKABLE bool preparePopup(int AudioSourceType, int AudioSourceChannel, int PatchType, int PatchChannel);
    Q_INVOKABLE void popupClosed();

    QString popupTitle() const;
    QString popupInfo() const;
    // Gives -1, from NO_POINT, when there is neither a source nor a point.
    int popupChannel() const { return IsSource() ? mSource.mSourceNumber : mPoint.mIndex; }
    cParamHubCCDriver *popupMicPreGainDriver();
    cParamHubBoolDriver *popupMicPrePadDriver();
    cParamHubBoolDriver *popupMicPre48VDriver();
    cParamHubBoolDriver *popupSRCBypassDriver();
    cParamHubBoolDriver *popupOutputPolarityDriver() const;
    cParamHubUBYTEDriver *popupOutputSampleRateDriver();
    // This and the next ask about mPoint even while a source is shown.
    bool popupOutputSRCSharedPair() const { return mStatus.OutputChannelSRCSharedPair(mPoint.mType, mPoint.mIndex); }
    bool popupOutputSRCSharedPort() const { return mStatus.OutputChannelSRCSharedPort(mPoint.mType, mPoint.mIndex); }

signals:
    void popupDetailsChanged();

protected:
    explicit cIOGridDetails(cPageContext &Context);

    // Held by reference, so the context has to outlive the grid.
    cPageContext &mContext;
    const cChannelStatusBackend &mStatus;

private:
    // IsPoint compares the type alone. The index of -1 only matters to those who use it unchecked,
    // such as popupChannel.
    static constexpr sPatchPoint NO_POINT{cChannelMapperBase::NUMBER_OF_PATCH_TYPES, -1};

    bool IsSource() const { return mSource.mSourceType != eAudioSourceType::eNoSource; }
    bool IsPoint() const { return mPoint.mType != NO_POINT.mType; }
    // Has to follow each change of mSource or mPoint, as the getters take it that the hubs match
    // them.
    void Retarget();

    sAudioSource mSource;
    sPatchPoint mPoint = NO_POINT;
    // Each hub serves one socket after another: its path is changed, and no new hub is made.
    cParamHub mMicPre;
    cParamHub mDigitalInput;
    cParamHub mDigitalOutput;
};
