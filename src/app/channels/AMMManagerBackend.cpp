/*
 * Keeps track of which input is in which AMM. The unit holds this as a row of slots, divided
 * evenly among the AMMs, with an input's number or EMPTY_SLOT in each. Slots from the unit and
 * local edits both end up in mSlots, and InputUpdateReceived then derives each input's presence
 * and each AMM's list from it. It also runs when the number of AMMs changes, because the same slot
 * may then belong to another AMM.
 */
#include "AMMManagerBackend.h"

#include "InputChannelBackend.h"

#include <bit>

using namespace nAutoMicMixer;

namespace {

/// Each input that is in the same AMM as Before gets into that of the Other.
void TakeOverMembers(int SlotsPerAMM, cZuNetMessage &Slots, const cZuNetMessage &Before, const cZuNetMessage &Other)
{
    // Without a known division the slots cannot be read, and dividing by 0 must not happen. Slots
    // then stays as it came.
    if (SlotsPerAMM == 0 || Before.mLength != Slots.mLength || Other.mLength != Slots.mLength)
        return;
    // The place within an AMM has no meaning here, only the AMM: with 8 slots each, slot 19
    // belongs to AMM 2.
    const auto AMMOf = [SlotsPerAMM](const cZuNetMessage &Slots, int Input) {
        const std::span All(Slots.mData.get(), Slots.mLength);
        const auto Slot = std::ranges::find(All, Input);
        return Slot == All.end() ? cAMMInputBackend::NO_AMM : int(Slot - All.begin()) / SlotsPerAMM;
    };
    std::vector<UBYTE> Merged(Slots.mLength, EMPTY_SLOT);
    for (int Input = 0; Input < int(Merged.size()); ++Input) {
        // An input that Slots has moved since Before keeps its new AMM; one left alone follows
        // Other. If input 3 went from AMM 0 to 1 in Slots, it stays in 1 whatever Other says.
        int AMM = AMMOf(Slots, Input);
        if (AMM == AMMOf(Before, Input))
            AMM = AMMOf(Other, Input);
        if (AMM == cAMMInputBackend::NO_AMM)
            continue;
        const auto First = Merged.begin() + AMM * SlotsPerAMM;
        const auto Free = std::find(First, First + SlotsPerAMM, EMPTY_SLOT);
        // Inputs are placed in rising order. One that finds its AMM full is left out and is in no
        // AMM afterwards.
        if (Free != First + SlotsPerAMM)
            *Free = UBYTE(Input);
    }
    std::ranges::copy(Merged, Slots.mData.get());
}

} // namespace

cAMMManagerBackend::cAMMManagerBackend(cPageContext &Context, QQmlObjectListModel<cInputChannelBackend> &Inputs)
    : mHub("SM AMM MANAGER BACKEND HUB", Context.Path(OBJECT.mName), OBJECT.mParameters), mContext(Context),
      mMirror("SM AMM MEMBERS", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    // Both lists are filled before the record is followed, since its handlers reach into them. The
    // elements are handed out by address, and a deque does not move them while it grows at its
    // end.
    for (int Input = 0; Input < Inputs.count(); ++Input)
        mInputs.emplace_back(mHub, *Inputs.itemAt(Input), Input);
    for (int AMM = 0; AMM < MOST_AMMS; ++AMM)
        mAMMs.emplace_back(*this, mHub, Context.mChannels.mInputs, AMM);
    // Another number of AMMs divides the slots otherwise.
    connect(numberOfAMMsDriver, &cParamHubDriver::valueChanged, this, &cAMMManagerBackend::InputUpdateReceived);
    mMirror.FollowRecord(
        SLOTS,
        [this](cZuNetMessage &Slots, const cZuNetMessage &Before, const cZuNetMessage &Other) {
            TakeOverMembers(mShareOfSlots, Slots, Before, Other);
        },
        [this](const cZuNetMessage &Slots) {
            // Copies no more slots than there are inputs, so a longer record does not widen
            // mSlots.
            mSlots.assign(Slots.mData.get(), Slots.mData.get() + std::min(std::size_t(Slots.mLength), mInputs.size()));
            InputUpdateReceived();
        });
    Context.mShown.ammManagerBackend = this;
}

cFilterPEQDriverInterface *cAMMManagerBackend::filterBackend()
{
    // Made at the first request, because building it calls for both filter drivers, which are
    // linked on demand. Later calls return the same object.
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
    // Only powers of two up to MOST_AMMS count. With 64 inputs, 4 AMMs get 16 slots each; 0 or 3
    // gives 0, and 0 never reaches the division.
    return Number <= MOST_AMMS && std::has_single_bit(unsigned(Number)) ? int(mInputs.size()) / Number : 0;
}

bool cAMMManagerBackend::changeToNumberOfAMMsIsDestructive(int Number) const
{
    for (int AMM = 0; AMM < MOST_AMMS; ++AMM) {
        // AMMs beyond the new number have no room at all. Going from 4 to 8 with 64 inputs leaves
        // room for 8, so an AMM with 9 members makes the change destructive.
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
        // An input that is not listed stays as it is. With members 1 and 4, a change of 4 to false
        // and 7 to true gives 1 and 7, if 7 can join.
        if (Change < 0 ? ammPresence(Input) == AMM : Members.value(Change) && CanJoin(Input, AMM))
            All.append(Input);
    }
    return All;
}

bool cAMMManagerBackend::ChangeMembers(int AMM, const QList<int> &Inputs, const QList<bool> &Members)
{
    const int First = AMM * SlotsPerAMM();
    // With 64 slots and 2 AMMs, AMM 2 would begin at 64, past the end. Empty mSlots are refused
    // likewise once the number of AMMs is known.
    if (First + SlotsPerAMM() > int(mSlots.size()))
        return false;
    const std::vector<UBYTE> Before = mSlots;
    const QList<int> All = MembersWith(AMM, Inputs, Members);
    // Members move up to the front and the rest is emptied. Members beyond the last slot would be
    // dropped, which is why the picker validates first.
    for (int Slot = 0; Slot < SlotsPerAMM(); ++Slot)
        mSlots[std::size_t(First + Slot)] = UBYTE(All.value(Slot, EMPTY_SLOT));
    // The mirror gets the slots before and after the edit, hence the copy above. The pages are
    // updated at once by the next call.
    mMirror.EditRecord<std::span<const UBYTE>>(SLOTS, Before, mSlots);
    InputUpdateReceived();
    return true;
}

void cAMMManagerBackend::InputUpdateReceived()
{
    // Set even when it is 0, so that merging stops as well. The presences then keep their last
    // state.
    mShareOfSlots = SlotsPerAMM();
    if (SlotsPerAMM() == 0)
        return;
    QList<QObject *> Members[MOST_AMMS];
    for (int Input = 0; cAMMInputBackend & Backend : mInputs) {
        const auto Slot = std::ranges::find(mSlots, Input++);
        const bool IsMember = Slot != mSlots.end();
        Backend.SetPresence(IsMember ? int(Slot - mSlots.begin()) / SlotsPerAMM() : cAMMInputBackend::NO_AMM);
        if (!IsMember)
            continue;
        Members[Backend.ammPresence()].append(&Backend);
        // Fetched and connected once, when the first member turns up.
        if (!mOutputGains) {
            mOutputGains = mHub.Driver(OUTPUT_GAINS);
            connect(mOutputGains, &cParamHubDriver::valueChanged, this, &cAMMManagerBackend::OutputGainsReceived);
        }
    }
    // Runs over all AMMs, so one that lost its last member gets an empty list.
    for (std::size_t AMM = 0; AMM < mAMMs.size(); ++AMM)
        mAMMs[AMM].SetInputBackends(Members[AMM]);
}

void cAMMManagerBackend::OutputGainsReceived()
{
    const QList<int> Gains = mOutputGains->value();
    // An input beyond the end of the list gets a gain of 0.
    for (int Input = 0; cAMMInputBackend & Backend : mInputs)
        Backend.SetOutputGain(Gains.value(Input++));
}
