/*
 * Presents one mixer to the pages and forwards changes of its membership to the manager. The
 * manager owns these objects and fills the list of inputs; the hub it passes in is shared by all
 * mixers.
 */
#pragma once

#include "AMMInputBackend.h"

// Declared only, because the manager's header includes this one.
class cAMMManagerBackend;
class cKnownChannels;

/// One automatic mic mixer: its switches, its inputs and the picker for them.
class cAMMBackend : public cQObjectCppOwned {
    Q_OBJECT

    cParamHub &mHub;
    // Counts from 0 and selects the entry in the parameter arrays; texts show it plus 1.
    const int mIndex;

    HUB_ON_DEMAND(mHub, bypassDriver, nAutoMicMixer::BYPASS[mIndex])
    HUB_ON_DEMAND(mHub, bestMicDriver, nAutoMicMixer::BEST_MIC[mIndex])
    /// cAMMInputBackends, in the order of the inputs.
    Q_PROPERTY(QList<QObject *> inputBackends READ inputBackends NOTIFY inputBackendsChanged)

public:
    cAMMBackend(cAMMManagerBackend &Manager, cParamHub &Hub, cKnownChannels &Inputs, int Index)
        : mHub(Hub), mIndex(Index), mManager(Manager), mInputs(Inputs)
    {
    }

    QList<QObject *> inputBackends() const { return mInputBackends; }
    void SetInputBackends(const QList<QObject *> &Backends);

    Q_INVOKABLE QObject *createAssignedInputsGridSelection();
    Q_INVOKABLE QString validateGridItemsChanged(int GridType, const QList<int> &Inputs,
                                                 const QList<bool> &Members) const;
    Q_INVOKABLE bool gridItemsChanged(int GridType, const QList<int> &Inputs, const QList<bool> &Members);

signals:
    void inputBackendsChanged();

private:
    cAMMManagerBackend &mManager;
    cKnownChannels &mInputs;
    // Points to objects in the manager's mInputs and does not own them.
    QList<QObject *> mInputBackends;
};
