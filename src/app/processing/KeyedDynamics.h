#pragma once

#include "HistoryMeterDriver.h"
#include "SideChainPEQDriverInterface.h"

/// What gates and compressors have alike: a detector that listens to a channel of the user's choice, and the meters of
/// that key and of the gain reduction.
class cKeyedDynamics : public cBlockBackend {
    Q_OBJECT
    Q_PROPERTY(QString sideChainSourceString READ sideChainSourceString NOTIFY sideChainSourceStringChanged)

public:
    /// Empty, with an error trace, for a channel that the unit does not have.
    QString sideChainSourceString() const;
    Q_INVOKABLE QObject *createSideChainSelectGrid();
    Q_INVOKABLE void gridItemChosen(int GridType, int Channel, int Kind);

signals:
    void sideChainSourceStringChanged();

protected:
    struct sKind {
        QString mName;
        sBlock mBlock;
        sBlock mSource;
        nMetering::tMeters mKeyMeters;
        nMetering::tMeters mReductionMeters;
    };
    cKeyedDynamics(cPageContext &Context, sPlace Place, const sKind &Kind);

    cHistoryMeterDriver *KeyMeter() { return &mKeyMeter; }
    cHistoryMeterDriver *ReductionMeter() { return &mReductionMeter; }

private:
    bool IsKeyedFrom(int Kind, int Channel) const { return mSource->value() == QList{Kind, Channel}; }
    bool IsSelfKeyed() const { return IsKeyedFrom(mPlace.mKind, mPlace.mChannel); }

    const QString mName;
    cBlockHub mSourceHub;
    /// The kind of channel that the detector listens to, numbered as in sPlace, and the channel.
    cParamHubMultiValDriver *const mSource = mSourceHub.Driver(nSideChain::SOURCE);
    cHistoryMeterDriver mKeyMeter;
    cHistoryMeterDriver mReductionMeter;
};
