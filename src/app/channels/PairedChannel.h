#pragma once

#include "InsertPoint.h"
#include "MixRouting.h"
#include "StripBackend.h"

#include "app/processing/CompressorBackend.h"
#include "app/processing/DelayBackend.h"
#include "app/processing/PEQBandDriverInterface.h"

/// One row in the table of a channel: a block's backend as a property, for QML and for C++. It is made with the
/// context, the channel's place and what else the row names.
///
///     CHANNEL_BLOCK(cGateBackend, gateBackend)
#define CHANNEL_BLOCK(Class, Name, ...)          \
    Q_PROPERTY(QObject *Name READ Name CONSTANT) \
public:                                          \
    Class *Name()                                \
    {                                            \
        return &m##Name;                         \
    }                                            \
                                                 \
private:                                         \
    Class m##Name{mContext, mPlace, __VA_ARGS__};

/// What inputs and zones have alike: a level in the mixer, control groups, the other half of their pair, and the blocks
/// that both have. The left channel of a stereo pair speaks for both.
class cPairedChannel : public cStripBackend {
    Q_OBJECT

protected:
    struct sParameters {
        sIndexed<sGainParameter> mLevel;
        sIndexed<sFlagParameter> mMute;
        sIndexed<sGainParameter> mTotal;
        sGrid<sFlagParameter> mInGroup;
        nMetering::tMeters mPostFader;
    };

    const sPlace mPlace;

private:
    const sParameters mParameters;

    HUB_PARAMETER(mContext.mMixer, faderDriver, mParameters.mLevel[mNumber])
    HUB_PARAMETER(mContext.mMixer, muteSwitchDriver, mParameters.mMute[mNumber])
    HUB_PARAMETER(mContext.mMixer, totalGainDriver, mParameters.mTotal[mNumber])
    HUB_METER(mContext.mMeters, meterPostFaderDriver, mParameters.mPostFader[mNumber])

    CHANNEL_BLOCK(cPEQBandDriverInterface, bandDriverInterface)
    CHANNEL_BLOCK(cCompressorBackend, compressorBackend)
    CHANNEL_BLOCK(cDelayBackend, delayBackend)
    CHANNEL_INSERT(A)

    Q_PROPERTY(QObject *delayBypassDriver READ delayBypassDriver CONSTANT)
    Q_PROPERTY(QObject *delayValueDriver READ delayValueDriver CONSTANT)
    Q_PROPERTY(QObject *meterDriver READ meterPostFaderDriver CONSTANT)
    /// These two are null unless this is the left half of a pair.
    Q_PROPERTY(QObject *stereoRHSBackend READ stereoRHSBackend NOTIFY isStereoLHSChanged)
    Q_PROPERTY(QObject *rhsMeterDriver READ rhsMeterDriver NOTIFY isStereoLHSChanged)
    Q_PROPERTY(QString groupGainSummary READ groupGainSummary NOTIFY groupGainSummaryChanged)
    /// The cCrosspoints that are assigned: of an input those into its zones, of a zone all that are mixed into it.
    Q_PROPERTY(QList<QObject *> activeCrosspoints READ activeCrosspoints NOTIFY activeCrosspointsChanged)
    /// The channel's controls show what the unit holds.
    Q_PROPERTY(bool channelConnectionCompleted READ channelConnectionCompleted NOTIFY channelConnectionCompletedChanged)

public:
    /// For an even channel: the odd one behind it, whether they are a pair now or not.
    void SetPartner(cPairedChannel &Partner) { mPartner = &Partner; }
    cPairedChannel *stereoRHSBackend() const { return isStereoLHS() ? mPartner : nullptr; }
    QObject *rhsMeterDriver() const { return isStereoLHS() ? mPartner->meterPostFaderDriver() : nullptr; }
    cParamHubBoolDriver *delayBypassDriver() { return delayBackend()->bypassDriver; }
    cParamHubCCDriver *delayValueDriver() { return delayBackend()->valueDriver; }

    QString groupGainSummary() const;
    /// The group's level, mute or name has.
    void GroupChanged(int Group);

    QList<QObject *> activeCrosspoints() const { return mRouting.Active(); }
    Q_INVOKABLE QObject *createMixRoutingGridSelection() { return mRouting.CreatePicker(); }
    cMixRouting mRouting{mContext, mPlace};

    /// Insert 0 is A, 1 an input's B.
    Q_INVOKABLE QObject *createInsertSendGridSelection(int Index) { return Insert(Index).CreateSendPicker(); }
    Q_INVOKABLE QObject *createInsertReturnGridSelection(int Index) { return Insert(Index).CreateReturnPicker(); }
    Q_INVOKABLE void unassignInsert(int Index) { Insert(Index).Unassign(); }

    bool channelConnectionCompleted() const { return mChannel.IsCompleted(); }
    /// The channel's blocks link now, if they are still waiting for their turn.
    Q_INVOKABLE void becameVisible(bool /*ShowBusy*/) { mChannel.MakeLinks(mContext.mUnit); }

signals:
    void groupGainSummaryChanged();
    void activeCrosspointsChanged();
    /// A send or a return, of this channel or of its right half.
    void insertsChanged();
    void channelConnectionCompletedChanged();

protected:
    cPairedChannel(cPageContext &Context, sPlace Place, const sParameters &Parameters);

    virtual cInsertPoint &Insert(int /*Index*/) { return *insertA(); }

private:
    cParamHubBoolDriver *Membership(int Group) const
    {
        return mContext.mMixer.Driver(mParameters.mInGroup[mNumber][Group]);
    }
    void FetchLevels();

    cPairedChannel *mPartner = nullptr;
};
