#pragma once

#include "AMMBackend.h"

#include "app/context/PageContext.h"
#include "app/processing/FilterPEQDriverInterface.h"
#include "ui/lists/QQmlObjectListModel.h"

/// The automatic mic mixers: what holds for all of them, and which input is in which. Only that is linked from the
/// start; the rest when it is shown.
class cAMMManagerBackend : public cQObjectCppOwned {
    Q_OBJECT

    mutable cParamHub mHub;

    HUB_PARAMETER(mHub, numberOfAMMsDriver, nAutoMicMixer::NUMBER_OF_AMMS)
    HUB_ON_DEMAND(mHub, modeDriver, nAutoMicMixer::GATING_MODE)
    HUB_ON_DEMAND(mHub, followFaderDriver, nAutoMicMixer::FOLLOW_FADER)
    HUB_ON_DEMAND(mHub, hpfDriver, nAutoMicMixer::HIGH_PASS)
    HUB_ON_DEMAND(mHub, lpfDriver, nAutoMicMixer::LOW_PASS)
    HUB_ON_DEMAND(mHub, holdTimeDriver, nAutoMicMixer::HOLD_TIME)
    HUB_ON_DEMAND(mHub, onAttenuationDriver, nAutoMicMixer::ATTENUATION_PER_OPEN_MIC)
    HUB_ON_DEMAND(mHub, offAttenuationDriver, nAutoMicMixer::GATE_DEPTH)
    HUB_ON_DEMAND(mHub, chairThresholdDriver, nAutoMicMixer::CHAIR_THRESHOLD)
    HUB_ON_DEMAND(mHub, chairOverrideDriver, nAutoMicMixer::CHAIR_OVERRIDE)
    Q_PROPERTY(QObject *filterBackend READ filterBackend CONSTANT)
    /// All AMMs that a unit can have, whether it has them now or not.
    Q_PROPERTY(QList<QObject *> ammList READ ammList CONSTANT)
    /// What this unit offers as the number of AMMs.
    Q_PROPERTY(QList<int> possibleNumbers READ possibleNumbers CONSTANT)

public:
    cAMMManagerBackend(cPageContext &Context, QQmlObjectListModel<cInputChannelBackend> &Inputs);

    cFilterPEQDriverInterface *filterBackend();
    QList<QObject *> ammList();
    QList<int> possibleNumbers() const;
    /// Null for an input that the unit does not have.
    Q_INVOKABLE QObject *inputBackend(int Input);
    /// Whether it takes inputs out of their AMMs.
    Q_INVOKABLE bool changeToNumberOfAMMsIsDestructive(int Number) const;

    int ammPresence(int Input) const { return mInputs[std::size_t(Input)].ammPresence(); }
    /// The input is mono, and in no other AMM.
    bool CanJoin(int Input, int AMM) const;
    /// 0 until the unit has told how many AMMs it has.
    int SlotsPerAMM() const;
    /// The AMM's inputs after those join that can, or leave.
    QList<int> MembersWith(int AMM, const QList<int> &Inputs, const QList<bool> &Members) const;
    /// False when there are fewer AMMs by now.
    bool ChangeMembers(int AMM, const QList<int> &Inputs, const QList<bool> &Members);

private:
    void InputUpdateReceived();
    void OutputGainsReceived();

    cPageContext &mContext;
    std::vector<UBYTE> mSlots;
    /// From the first input in an AMM on.
    cParamHubMultiValDriver *mOutputGains = nullptr;
    std::deque<cAMMInputBackend> mInputs;
    std::deque<cAMMBackend> mAMMs;
    std::optional<cFilterPEQDriverInterface> mFilter;
    /// SlotsPerAMM() for the syscall thread.
    std::atomic<int> mShareOfSlots = 0;
    cUnitMirror mMirror;
};
