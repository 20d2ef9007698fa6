#pragma once

#include "app/context/PageContext.h"

/// Where a zone and the ways of its crossover come out. Output 0 is the whole zone, the ways follow.
class cZoneOutputs : public cQObjectCppOwned {
    Q_OBJECT

public:
    cZoneOutputs(cPageContext &Context, int Zone) : mContext(Context), mZone(Context.mChannels.mZones[Zone]) { }

    /// The lists have an entry for each output. An output has a polarity while it feeds exactly one socket.
    QStringList Names() const;
    QStringList Targets() const;
    QList<QObject *> PolarityDrivers() const;
    /// Of each output the first socket that is not there just now; empty when all are.
    QStringList Missing() const;
    /// The first target of each output that has one.
    QStringList TargetsInShort() const;

    /// The picker's grid type is the output.
    QObject *CreatePicker(int Output);
    Q_INVOKABLE void updateGridItem(QObject *Item, int Output);
    Q_INVOKABLE QString shouldConfirmGridItemsChanged(int Output, const QList<int> &Params, const QList<bool> &On);
    Q_INVOKABLE void gridItemsChanged(int Output, const QList<int> &Params, const QList<bool> &On);

private:
    sAudioSource Source(int Output) const;
    QStringList Labels(int Output) const;

    cPageContext &mContext;
    const cKnownChannel &mZone;
};
