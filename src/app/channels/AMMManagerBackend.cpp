#include "AMMManagerBackend.h"

#include "InputChannelBackend.h"

#include <bit>

using namespace nAutoMicMixer;

cAMMManagerBackend::cAMMManagerBackend(cPageContext &Context, QQmlObjectListModel<cInputChannelBackend> &Inputs)
    : mHub("SM AMM MANAGER BACKEND HUB", Context.Path(OBJECT.mName), OBJECT.mParameters), mContext(Context)
{
    for (int Input = 0; Input < Inputs.count(); ++Input)
        mInputs.emplace_back(mHub, *Inputs.itemAt(Input), Input);
    for (int AMM = 0; AMM < MOST_AMMS; ++AMM)
        mAMMs.emplace_back(*this, mHub, Context.mChannels.mInputs, AMM);
    // The same slots are other AMMs' when there are more of those, or fewer.
    connect(numberOfAMMsDriver, &cParamHubDriver::valueChanged, this, &cAMMManagerBackend::InputUpdateReceived);
    connect(mSlots, &cParamHubDriver::valueChanged, this, &cAMMManagerBackend::InputUpdateReceived);
    Context.mShown.ammManagerBackend = this;
}

cFilterPEQDriverInterface *cAMMManagerBackend::filterBackend()
{
    return mFilter ? &*mFilter : &mFilter.emplace(*hpfDriver(), *lpfDriver());
}

QList<QObject *> cAMMManagerBackend::ammList()
{
    QList<QObject *> AMMs;
    for (cAMMBackend &AMM : mAMMs)
        AMMs.append(&AMM);
    return AMMs;
}

QList<int> cAMMManagerBackend::possibleNumbers() const
{
    switch (mContext.mUnit.mType) {
    case nZemUnitType::ZEM_64_VARROW:
        return {1, 2, 4, 8};
    case nZemUnitType::ZEM_32_TINDLE:
        return {1, 2, 4};
    default:
        return {1};
    }
}

QObject *cAMMManagerBackend::inputBackend(int Input)
{
    return Input >= 0 && Input < int(mInputs.size()) ? &mInputs[std::size_t(Input)] : nullptr;
}

int cAMMManagerBackend::SlotsPerAMM() const
{
    const int Number = numberOfAMMsDriver->value();
    return Number <= MOST_AMMS && std::has_single_bit(unsigned(Number)) ? int(mInputs.size()) / Number : 0;
}

bool cAMMManagerBackend::changeToNumberOfAMMsIsDestructive(int Number) const
{
    for (int AMM = 0; AMM < MOST_AMMS; ++AMM) {
        const int Room = AMM < Number ? int(mInputs.size()) / Number : 0;
        if (mAMMs[std::size_t(AMM)].inputBackends().size() > Room)
            return true;
    }
    return false;
}

bool cAMMManagerBackend::CanJoin(int Input, int AMM) const
{
    const cKnownChannel &Channel = mContext.mChannels.mInputs[Input];
    return Channel.Exists() && !Channel.IsLeft() && !Channel.IsRight() &&
           (ammPresence(Input) == cAMMInputBackend::NO_AMM || ammPresence(Input) == AMM);
}

QList<int> cAMMManagerBackend::MembersWith(int AMM, const QList<int> &Inputs, const QList<bool> &Members) const
{
    QList<int> All;
    for (int Input = 0; Input < int(mInputs.size()); ++Input) {
        const int Change = Inputs.indexOf(Input);
        if (Change < 0 ? ammPresence(Input) == AMM : Members.value(Change) && CanJoin(Input, AMM))
            All.append(Input);
    }
    return All;
}

void cAMMManagerBackend::ChangeMembers(int AMM, const QList<int> &Inputs, const QList<bool> &Members)
{
    QList<int> Slots = mSlots->value();
    const int First = AMM * SlotsPerAMM();
    if (First + SlotsPerAMM() > Slots.size())
        return;
    const QList<int> All = MembersWith(AMM, Inputs, Members);
    for (int Slot = 0; Slot < SlotsPerAMM(); ++Slot)
        Slots[First + Slot] = All.value(Slot, EMPTY_SLOT);
    mSlots->setValue(Slots);
}

void cAMMManagerBackend::InputUpdateReceived()
{
    if (SlotsPerAMM() == 0)
        return;
    const QList<int> Slots = mSlots->value().mid(0, numberOfAMMsDriver->value() * SlotsPerAMM());
    QList<QObject *> Members[MOST_AMMS];
    for (int Input = 0; cAMMInputBackend & Backend : mInputs) {
        const int Slot = Slots.indexOf(Input++);
        Backend.SetPresence(Slot < 0 ? cAMMInputBackend::NO_AMM : Slot / SlotsPerAMM());
        if (Slot < 0)
            continue;
        Members[Backend.ammPresence()].append(&Backend);
        if (!mOutputGains) {
            mOutputGains = mHub.Driver(OUTPUT_GAINS);
            connect(mOutputGains, &cParamHubDriver::valueChanged, this, &cAMMManagerBackend::OutputGainsReceived);
        }
    }
    for (std::size_t AMM = 0; AMM < mAMMs.size(); ++AMM)
        mAMMs[AMM].SetInputBackends(Members[AMM]);
}

void cAMMManagerBackend::OutputGainsReceived()
{
    const QList<int> Gains = mOutputGains->value();
    for (int Input = 0; cAMMInputBackend & Backend : mInputs)
        Backend.SetOutputGain(Gains.value(Input++));
}
