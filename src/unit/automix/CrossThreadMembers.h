#pragma once

#include "base/Fields.h"
#include "model/protocol/AutoMicMixer.h"

#include <QVarLengthArray>

/// The settings of the automatic mic mixers, as stored memory and scenes hold them. Messages change them and the
/// hardware's tick reads them, both under the poll lock.
///
/// An input sits in one slot at most. Only one in a slot is on, and only one that is on is a chair or its AMM's solo.
struct sCrossThreadMembers {
    static constexpr SWORD NO_SOLO = -1;
    using tInputs = QVarLengthArray<UBYTE, nMixer::MOST_INPUTS>;

    /// With the defaults.
    explicit sCrossThreadMembers(UBYTE NumberOfInputs);
    bool operator==(const sCrossThreadMembers &) const = default;

    static bool IsNumberOfAMMs(int Number) { return Number == 1 || Number == 2 || Number == 4 || Number == 8; }
    /// False when numbers point at what is not there. Otherwise flags that contradict the slots are cleared.
    bool Validate();
    /// Takes the code of the nearest sensitivity that there is, downwards.
    void SetChairThreshold(UWORD Code);

    /// The same on a unit with another number of inputs: each AMM takes its inputs along as far as there are any, and
    /// room for them. On a smaller unit, empty AMMs at the end leave their room to the others. Inputs that this one
    /// does not have stay as in Others, the settings of that unit.
    sCrossThreadMembers On(const sCrossThreadMembers &Others) const;

    int ChannelsPerAMM() const { return mNumberOfInputs / mNumberOfAMMs; }
    std::optional<int> SlotOf(int Input) const;
    std::optional<int> AMMOf(int Input) const;
    /// The inputs of that mixer, in the order of their slots.
    tInputs InputsOf(int AMM) const;
    bool IsSolo(int Input) const;
    /// The input is on, in an AMM that is not bypassed.
    bool IsControlled(int Input) const;

    /// The status record behind its version and the number of inputs.
    template <class tRecord>
    static void Fields(tRecord &Record, auto &Fields)
    {
        const auto Inputs = [&](auto &Values) { return std::span(Values, Record.mNumberOfInputs); };
        const auto AsWord = [&](auto &Value, auto ToWord, [[maybe_unused]] auto FromWord) {
            auto Word = UWORD(ToWord(Value));
            Fields.Field(Word);
            if constexpr (!std::is_const_v<tRecord>)
                Value = FromWord(Word);
        };
        const auto Gain = [&](auto &Value) { AsWord(Value, GainToUWORD, UWORDToGain); };

        Fields.Field(Inputs(Record.mInputActive));
        Fields.Field(Record.mSoloChannel, Record.mNumberOfAMMs);
        Fields.Field(Inputs(Record.mAMMChannel));
        Fields.template FieldAs<bool>(Record.mMode);
        Fields.template FieldAs<UWORD>(Record.mHPFFreq);
        Fields.template FieldAs<UWORD>(Record.mLPFFreq);
        Gain(Record.mGateDepth);
        AsWord(
            Record.mHoldTime, [](SLONG Ticks) { return Ticks * 2; }, [](UWORD Word) { return Word / 2; });
        Fields.template FieldAs<UBYTE>(Record.mAttenPerOpenMic);
        std::ranges::for_each(Inputs(Record.mPriorityLevel), Gain);
        Fields.Field(Inputs(Record.mChairChannel));
        Gain(Record.mChairOverrideGain);
        Fields.Field(Record.mBestMicOn);
        Fields.template FieldAs<UWORD>(Record.mChairThreshold);
        Fields.Field(Record.mBypass);
        Fields.template FieldAs<bool>(Record.mFollowFaderMode);
    }

    UBYTE mNumberOfInputs;
    UBYTE mNumberOfAMMs = nAutoMicMixer::NUMBER_OF_AMMS.mDefault;
    /// By slot: its input.
    UWORD mAMMChannel[nMixer::MOST_INPUTS];

    // By input.
    bool mInputActive[nMixer::MOST_INPUTS] = {};
    bool mChairChannel[nMixer::MOST_INPUTS] = {};
    GAIN mPriorityLevel[nMixer::MOST_INPUTS] = {};

    // By AMM.
    SWORD mSoloChannel[nAutoMicMixer::MOST_AMMS];
    bool mBestMicOn[nAutoMicMixer::MOST_AMMS];
    bool mBypass[nAutoMicMixer::MOST_AMMS] = {};

    SLONG mMode = nAutoMicMixer::GATING_MODE.mDefault;
    SLONG mFollowFaderMode = nAutoMicMixer::FOLLOW_FADER.mDefault;
    SLONG mHPFFreq = nAutoMicMixer::HIGH_PASS.mDefault;
    SLONG mLPFFreq = nAutoMicMixer::LOW_PASS.mDefault;
    SLONG mGateDepth = GainOf(nAutoMicMixer::GATE_DEPTH.mDefault);
    SLONG mHoldTime = nAutoMicMixer::HOLD_TIME.mDefault;
    SLONG mAttenPerOpenMic = nAutoMicMixer::ATTENUATION_PER_OPEN_MIC.mDefault;
    SLONG mChairOverrideGain = GainOf(nAutoMicMixer::CHAIR_OVERRIDE.mDefault);
    /// The threshold's code.
    SLONG mChairThreshold = nAutoMicMixer::CHAIR_THRESHOLD.mDefault;
    /// Scenes don't hold it.
    SLONG mPAFLSource = nAutoMicMixer::LISTEN_SOURCE.mDefault;
};
