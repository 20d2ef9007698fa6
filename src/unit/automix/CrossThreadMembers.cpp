#include "CrossThreadMembers.h"

#include <bit>

using namespace nAutoMicMixer;

sCrossThreadMembers::sCrossThreadMembers(UBYTE NumberOfInputs) : mNumberOfInputs(NumberOfInputs)
{
    std::ranges::fill(mAMMChannel, EMPTY_SLOT);
    std::ranges::fill(mSoloChannel, NO_SOLO);
    std::ranges::fill(mBestMicOn, BEST_MIC[0].mDefault);
}

bool sCrossThreadMembers::Validate()
{
    if (!IsNumberOfAMMs(mNumberOfAMMs) || mNumberOfAMMs > mNumberOfInputs)
        return false;
    for (int Slot = 0; Slot < mNumberOfInputs; ++Slot) {
        const int Input = mAMMChannel[Slot];
        if (Input != EMPTY_SLOT && (Input >= mNumberOfInputs || SlotOf(Input) != Slot))
            return false;
    }
    if (std::ranges::any_of(mSoloChannel, [this](int Solo) { return Solo < NO_SOLO || Solo >= mNumberOfInputs; }))
        return false;

    for (int Input = 0; Input < mNumberOfInputs; ++Input) {
        mInputActive[Input] = mInputActive[Input] && SlotOf(Input);
        mChairChannel[Input] = mChairChannel[Input] && mInputActive[Input];
    }
    for (int AMM = 0; AMM < MOST_AMMS; ++AMM) {
        SWORD &Solo = mSoloChannel[AMM];
        if (Solo != NO_SOLO && (!mInputActive[Solo] || AMMOf(Solo) != AMM))
            Solo = NO_SOLO;
    }
    SetChairThreshold(UWORD(mChairThreshold));
    return true;
}

sCrossThreadMembers sCrossThreadMembers::On(const sCrossThreadMembers &Others) const
{
    sCrossThreadMembers There = *this;
    There.mNumberOfInputs = Others.mNumberOfInputs;
    for (int Input = mNumberOfInputs; Input < There.mNumberOfInputs; ++Input) {
        There.mInputActive[Input] = Others.mInputActive[Input];
        There.mChairChannel[Input] = Others.mChairChannel[Input];
        There.mPriorityLevel[Input] = Others.mPriorityLevel[Input];
    }
    if (There.mNumberOfInputs < mNumberOfInputs) {
        unsigned InUse = 1;
        for (int Input = 0; Input < There.mNumberOfInputs; ++Input)
            InUse = std::max(InUse, unsigned(AMMOf(Input).value_or(0) + 1));
        There.mNumberOfAMMs = UBYTE(std::bit_ceil(InUse));
    }
    std::ranges::fill(There.mAMMChannel, EMPTY_SLOT);
    for (int AMM = 0; AMM < There.mNumberOfAMMs; ++AMM) {
        UWORD *Slot = There.mAMMChannel + AMM * There.ChannelsPerAMM();
        const UWORD *const End = Slot + There.ChannelsPerAMM();
        for (const UBYTE Input : InputsOf(AMM)) {
            if (Input < There.mNumberOfInputs && Slot != End)
                *Slot++ = Input;
        }
        for (const UBYTE Input : AMM < Others.mNumberOfAMMs ? Others.InputsOf(AMM) : tInputs()) {
            if (Input >= mNumberOfInputs && Slot != End)
                *Slot++ = Input;
        }
    }
    std::ranges::replace_if(
        There.mSoloChannel, [&](int Solo) { return Solo >= There.mNumberOfInputs; }, NO_SOLO);
    There.Validate();
    return There;
}

void sCrossThreadMembers::SetChairThreshold(UWORD Code)
{
    mChairThreshold =
        ChairThresholdCode(ChairSensitivity(std::clamp(Code, CHAIR_THRESHOLD.mMin, CHAIR_THRESHOLD.mMax)));
}

std::optional<int> sCrossThreadMembers::SlotOf(int Input) const
{
    const int Slot = int(std::find(mAMMChannel, mAMMChannel + mNumberOfInputs, Input) - mAMMChannel);
    return Slot < mNumberOfInputs ? std::optional(Slot) : std::nullopt;
}

std::optional<int> sCrossThreadMembers::AMMOf(int Input) const
{
    const std::optional<int> Slot = SlotOf(Input);
    return Slot ? std::optional(*Slot / ChannelsPerAMM()) : std::nullopt;
}

sCrossThreadMembers::tInputs sCrossThreadMembers::InputsOf(int AMM) const
{
    tInputs Inputs;
    for (const UWORD Input : std::span(mAMMChannel + AMM * ChannelsPerAMM(), std::size_t(ChannelsPerAMM()))) {
        if (Input != EMPTY_SLOT)
            Inputs.append(UBYTE(Input));
    }
    return Inputs;
}

bool sCrossThreadMembers::IsSolo(int Input) const
{
    return std::ranges::count(mSoloChannel, Input) > 0;
}

bool sCrossThreadMembers::IsControlled(int Input) const
{
    return mInputActive[Input] && !mBypass[*AMMOf(Input)];
}
