#pragma once

#include "AECChannelBackend.h"
#include "Sends.h"

#include "ui/lists/GridSelection.h"

/// The echo canceller's channels, and how they are patched: a near end goes through insert A of its input, a far end
/// through insert B. The patch bay is the only truth; the channels' ends follow it once an operation is over.
class cAECBackend : public cQObjectCppOwned {
    Q_OBJECT
    /// Some channel has neither end.
    Q_PROPERTY(bool hasAvailableUnasssigned READ hasAvailableUnasssigned NOTIFY assignmentsChanged)

public:
    static constexpr int EVERY_AEC = -1;

    /// Pages see the backend only where the unit has an echo canceller.
    cAECBackend(cPageContext &Context, QQmlObjectListModel<cInputChannelBackend> &Inputs, const cSends &Returns);

    /// The next five return null where there is no such channel.
    cAECChannelBackend *Channel(int Number);
    cInputChannelBackend *Input(int Number) const { return mInputs.itemAt(Number); }
    Q_INVOKABLE QObject *aecChannelBackend(int Number) { return Channel(Number); }
    Q_INVOKABLE QObject *assignedAECChannelForInsertA(int Input);
    Q_INVOKABLE QObject *assignedAECChannelForInsertB(int Input);
    /// The first channel with neither end, or -1.
    int nextAvailableUnassigned() const;
    bool hasAvailableUnasssigned() const { return nextAvailableUnassigned() >= 0; }

    Q_INVOKABLE QObject *createAssignAECSelectGrid(int Input, bool NearEnd);
    Q_INVOKABLE QString shouldConfirmGridItemChosen(int GridType, int AEC, int Input);
    Q_INVOKABLE bool gridItemChosen(int GridType, int AEC, int Input);
    QObject *NewChannelPicker(sGridSelectionTabs Settings, int Param2,
                              const std::function<bool(const cAECChannelBackend &)> &IsSelectable) const;

    void assignInsertA(cInputChannelBackend &Input, int AEC);
    void assignInsertB(cInputChannelBackend &Input, int AEC);
    /// Takes the send off all sockets and off that AEC. While others keep it, the return comes from one of them.
    void unassignInsertB(cInputChannelBackend &Input, int AEC);

    /// Into the zones. They stay when a channel gets another near end.
    const cSends &mReturns;
    std::deque<cAECChannelBackend> mChannels;

signals:
    /// Some channel has other ends.
    void assignmentsChanged();

private:
    /// The input whose send of that kind is patched to the module's point.
    cInputChannelBackend *SenderTo(int Point, eAudioSourceType Kind) const;
    void VerifyAllInsertBReturns();
    void NotifyInsertChanged();

    cChannelMapperManager &mPatchBay;
    QQmlObjectListModel<cInputChannelBackend> &mInputs;
};
