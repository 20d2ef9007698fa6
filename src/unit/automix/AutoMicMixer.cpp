/*
 * Turns messages, recalled scenes and changes of stereo pairing into changes of one settings
 * record, and tells the subscribers what came of them. mSettings refers to the record that
 * LoadSettings takes from storage, and mDriver reads the same one, so a setter changes it first
 * and calls the driver afterwards. EntrypointMessage picks the setter by method; the setter's
 * result says whether the message goes on to the others, while Inform and Refuse tell the value
 * that holds. Output gains go the other way: the hardware's tick raises a flag, and ActionTick
 * sends them.
 */
#include "AutoMicMixer.h"

#include "model/mixer/MixerConfiguration.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nAutoMicMixer;

namespace {

using tSettings = sCrossThreadMembers;

constexpr UWORD SENTINEL_BEGINNING = 0x3FD9;
constexpr UWORD SENTINEL_END = 0x2B0E;
/// Of units with 64 inputs; later records say how many they have.
constexpr UBYTE AMM_VERSION1 = 1;
constexpr UBYTE AMM_VERSION2 = 2;

/// A setting that is one value for all AMMs.
struct sPlainSetting {
    UWORD mId;
    eSettingForm mForm;
    // Points into the record, so Pack and SetPlainSetting reach the value without a case for each
    // setting.
    SLONG tSettings::*mValue;
};

constexpr sPlainSetting PLAIN_SETTINGS[] = {
    {GATING_MODE.mId, FORM_FLAG, &tSettings::mMode},
    {HIGH_PASS.mId, FORM_WORD, &tSettings::mHPFFreq},
    {LOW_PASS.mId, FORM_WORD, &tSettings::mLPFFreq},
    {GATE_DEPTH.mId, FORM_GAIN, &tSettings::mGateDepth},
    {HOLD_TIME.mId, FORM_WORD, &tSettings::mHoldTime},
    {ATTENUATION_PER_OPEN_MIC.mId, FORM_BYTE, &tSettings::mAttenPerOpenMic},
    {CHAIR_OVERRIDE.mId, FORM_GAIN, &tSettings::mChairOverrideGain},
    {CHAIR_THRESHOLD.mId, FORM_WORD, &tSettings::mChairThreshold},
    {FOLLOW_FADER.mId, FORM_FLAG, &tSettings::mFollowFaderMode},
    {LISTEN_SOURCE.mId, FORM_BYTE, &tSettings::mPAFLSource},
};

const sPlainSetting *PlainSettingOf(UWORD Method)
{
    const sPlainSetting *Found = std::ranges::find(PLAIN_SETTINGS, Method, &sPlainSetting::mId);
    return Found == std::end(PLAIN_SETTINGS) ? nullptr : Found;
}

} // namespace

// The members build on each other in their declared order: LoadSettings asks mConfiguration for
// the number of inputs, and mDriver already reads mSettings in its constructor. Another order in
// the class would break this.
cAutoMicMixer::cAutoMicMixer(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                             cFPGAInputProc &InputProc, cMeteringDriverBase &Metering, sUnitFollowers &Followers)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters, true), cUnitFollower(Followers), mConfiguration(Configuration),
      mSettings(LoadSettings(Storage)), mDriver(mSettings, InputProc, Metering.GetMeterData())
{
    SetRecallFlag(Followers.mRecall.mFilter.mOther[sOtherSceneSafeRecallFilter::eAutoMicMixing]);
    // Links a parameter of the mixer to one of this object, so that the mixer's mutes and totals
    // arrive in EntrypointMessage as MIXER_MUTE and FADER_GAIN.
    const auto Follow = [this](const auto &OfMixer, const auto &Own) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = OfMixer.mId,
                                              .mDestParam = Own.mId,
                                              .mSourcePath = nMixer::OBJECT.mName,
                                              .mDestinationPath = GetName(),
                                              .mSync = true});
    };
    for (int Input = 0; Input < mSettings.mNumberOfInputs; ++Input) {
        Follow(nMixer::INPUT_MUTE[Input], MIXER_MUTE[Input]);
        Follow(nMixer::INPUT_TOTAL[Input], FADER_GAIN[Input]);
    }
}

// Falls back to defaults for the present number of inputs when the block holds no values, has
// another number of inputs or fails Validate. The number is compared first, because Validate walks
// as many slots as the record claims to have.
sCrossThreadMembers &cAutoMicMixer::LoadSettings(cNonVolatileStorageManager &Storage) const
{
    cStoredBlock Block(Storage, SENTINEL_BEGINNING, SENTINEL_END);
    tSettings &Stored = *Block.Take<tSettings>();
    MendFlags(Stored.mInputActive, Stored.mChairChannel, Stored.mBestMicOn, Stored.mBypass);
    if (!Block.HoldsValues() || Stored.mNumberOfInputs != mConfiguration.GetNumberOfInputs() || !Validate(Stored)) {
        Stored = tSettings(mConfiguration.GetNumberOfInputs());
        Block.Keep();
    }
    return Stored;
}

bool cAutoMicMixer::Validate(sCrossThreadMembers &Settings) const
{
    for (UWORD &Input : std::span(Settings.mAMMChannel, Settings.mNumberOfInputs)) {
        // Empties the slot of an input in a stereo pair and resets its priority. With pair 2
        // stereo, the slot that holds input 5 becomes EMPTY_SLOT and mPriorityLevel[5] becomes 0.
        if (mConfiguration.IsInputPairStereo(Input / 2))
            Settings.mPriorityLevel[std::exchange(Input, EMPTY_SLOT)] = 0;
    }
    return Settings.Validate();
}

std::optional<int> cAutoMicMixer::InputOf(const auto &Parameters, UWORD Method) const
{
    const std::optional<int> Input = Parameters.IndexOf(Method);
    // An empty optional compares less than a number, so a method that does not match comes back as
    // none through the first branch.
    return Input < mSettings.mNumberOfInputs ? Input : std::nullopt;
}

// What is told.

bool cAutoMicMixer::Pack(UWORD Method)
{
    const auto Tell = [this](const auto &Value) {
        mSendMessage.SetValues(Value);
        return true;
    };
    if (const sPlainSetting *Plain = PlainSettingOf(Method)) {
        PackParameter(mSendMessage, Plain->mForm, mSettings.*Plain->mValue);
        return true;
    }
    if (Method == OUTPUT_GAINS.mId)
        return Tell(mDriver.GetOutputGains());
    if (Method == NUMBER_OF_AMMS.mId)
        return Tell(mSettings.mNumberOfAMMs);
    if (Method == SLOTS.mId) {
        // The record has the slots as words, the message has them as bytes.
        const std::vector<UBYTE> Slots(mSettings.mAMMChannel, mSettings.mAMMChannel + mSettings.mNumberOfInputs);
        return Tell(std::span(Slots));
    }
    if (const auto AMM = BEST_MIC.IndexOf(Method))
        return Tell(mSettings.mBestMicOn[*AMM]);
    if (const auto AMM = BYPASS.IndexOf(Method))
        return Tell(mSettings.mBypass[*AMM]);
    if (const auto Input = InputOf(INPUT_ON, Method))
        return Tell(mSettings.mInputActive[*Input]);
    if (const auto Input = InputOf(SOLO, Method))
        return Tell(mSettings.IsSolo(*Input));
    if (const auto Input = InputOf(CHAIR, Method))
        return Tell(mSettings.mChairChannel[*Input]);
    if (const auto Input = InputOf(PRIORITY, Method))
        return Tell(GainToUWORD(mSettings.mPriorityLevel[*Input]));
    if (const auto Input = InputOf(MUTED, Method))
        return Tell(mDriver.IsMuted(*Input));
    // No value is held for these, so a new subscriber gets a gain of 0; EntrypointMessage merely
    // passes such messages on.
    return InputOf(RELAYED, Method) && Tell(GainToUWORD(0));
}

// Pack must come first, as it fills the message that goes out.
void cAutoMicMixer::Inform(const auto &Parameter)
{
    Pack(Parameter.mId);
    InformEverybodyOf(Parameter.mId);
}

// The false result keeps Edit from passing the message on, so the other subscribers get the value
// that holds and not the refused one.
bool cAutoMicMixer::Refuse(const auto &Parameter)
{
    Inform(Parameter);
    return false;
}

void cAutoMicMixer::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (Pack(SourceMethod))
        SendTo(ConnectionId, Handle, DestinationMethod);
    else
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cAutoMicMixer::ActionTick()
{
    // Several hardware ticks between two calls end in one message. The flag is cleared before
    // sending, so a tick during Inform is told the next time.
    if (std::exchange(mOutputGainsReady, false))
        Inform(OUTPUT_GAINS);
}

// Scenes.

void cAutoMicMixer::GetStatus(cFieldWriter &Status) const
{
    // SetStatus reads in the same order, and needs the number of inputs before the record to know
    // how long that has to be.
    Status.Field(AMM_VERSION2, mSettings.mNumberOfInputs, mSettings);
}

// Works on a copy until the status has proved long enough and valid, so a bad one leaves the
// present settings alone. After that the values are told whether they have changed or not.
void cAutoMicMixer::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0;
    // Stays as it is for a record of version 1, which carries no number of inputs.
    UBYTE NumberOfInputs = nMixer::MOST_INPUTS;
    Reader.Field(Version);
    if (Version == AMM_VERSION2) {
        Reader.Field(NumberOfInputs);
    } else if (Version != AMM_VERSION1) {
        ERR_TRACE("AMM - Mismatch version numbers");
        return;
    }
    const bool IsOfAnotherModel = NumberOfInputs != mSettings.mNumberOfInputs;
    // A record with another number of inputs is read at its own size, and only later carried over
    // to this unit by On.
    tSettings Recalled = IsOfAnotherModel ? tSettings(std::min(NumberOfInputs, UBYTE(nMixer::MOST_INPUTS))) : mSettings;
    if (!Reader.Complete() || Reader.BytesLeft() < FieldsSize(Recalled))
        return TraceShortMessage(Status);
    Reader.Field(Recalled);
    if (!Validate(Recalled)) {
        ERR_TRACE("AMM - Invalid status");
        return;
    }
    // On a recall the other model's record is laid over the present settings, otherwise over
    // defaults.
    if (IsOfAnotherModel)
        Recalled = Recalled.On(Recall ? mSettings : tSettings(mSettings.mNumberOfInputs));
    // The listen source is not taken from a scene: the present one stays, and so the loop over the
    // plain settings leaves it out.
    Recalled.mPAFLSource = mSettings.mPAFLSource;
    // A preset that changes nothing here does not cut off whoever is speaking.
    if (std::exchange(mSettings, Recalled) != Recalled)
        mDriver.Restart();

    for (int Input = 0; Input < mSettings.mNumberOfInputs; ++Input) {
        Inform(INPUT_ON[Input]);
        Inform(SOLO[Input]);
        Inform(PRIORITY[Input]);
        Inform(CHAIR[Input]);
    }
    Inform(NUMBER_OF_AMMS);
    Inform(SLOTS);
    for (const sPlainSetting &Plain : PLAIN_SETTINGS) {
        if (Plain.mId != LISTEN_SOURCE.mId)
            Inform(Plain);
    }
    for (int AMM = 0; AMM < MOST_AMMS; ++AMM) {
        Inform(BEST_MIC[AMM]);
        Inform(BYPASS[AMM]);
    }
}

// Edits.

void cAutoMicMixer::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Method = Message.mMethod;
    // Reads the message's value, and passes the message on when the setter says so.
    const auto Edit = [&](eSettingForm Form, auto Setter, auto... Arguments) {
        // Without a value from the message the setter does not run, and nothing is passed on.
        const std::optional<SLONG> Value = UnpackParameter(*this, Message, Form);
        const bool Taken = Value && (this->*Setter)(Arguments..., *Value);
        if (Taken)
            InformOtherObjects(Message);
        return Taken;
    };

    if (const auto Input = InputOf(FADER_GAIN, Method))
        Edit(FORM_GAIN, &cAutoMicMixer::SetFaderGain, *Input);
    else if (const auto Input = InputOf(MIXER_MUTE, Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetMixerMute, *Input);
    else if (const auto Input = InputOf(OTHER_MUTE, Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetOtherMute, *Input);
    else if (const auto Input = InputOf(INPUT_ON, Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetActive, *Input);
    else if (const auto Input = InputOf(SOLO, Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetSolo, *Input);
    else if (const auto Input = InputOf(CHAIR, Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetChair, *Input);
    else if (const auto Input = InputOf(PRIORITY, Method))
        Edit(FORM_GAIN, &cAutoMicMixer::SetPriorityLevel, *Input);
    else if (const auto AMM = BEST_MIC.IndexOf(Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetBestMic, *AMM);
    else if (const auto AMM = BYPASS.IndexOf(Method))
        Edit(FORM_FLAG, &cAutoMicMixer::SetBypass, *AMM);
    else if (const sPlainSetting *Plain = PlainSettingOf(Method))
        Edit(Plain->mForm, &cAutoMicMixer::SetPlainSetting, Method);
    else if (Method == NUMBER_OF_AMMS.mId) {
        // The new number goes out before the slots, because it decides which slots belong to which
        // AMM.
        if (Edit(FORM_BYTE, &cAutoMicMixer::SetNumberOfAMMs))
            Inform(SLOTS);
    } else if (Method == SLOTS.mId)
        SetSlots(Message);
    else if (InputOf(RELAYED, Method))
        InformOtherObjects(Message);
    else
        cUnitObject::EntrypointMessage(Message);
}

bool cAutoMicMixer::SetPlainSetting(UWORD Method, SLONG Value)
{
    constexpr SLONG LISTEN_SOURCES[] = {SOURCE_POST_PREAMP, SOURCE_POST_INSERT_A, SOURCE_POST_PEQ, SOURCE_POST_DELAY};

    // An unknown source is traced and dropped; the present one stays and nobody is told.
    if (Method == LISTEN_SOURCE.mId && std::ranges::count(LISTEN_SOURCES, Value) == 0) {
        ERR_TRACE("Unhandled PAFL Source Point %d", SBYTE(Value));
        return false;
    }
    // The threshold that is kept may differ from the one sent. When both mean the same sensitivity
    // the message can go on, otherwise everybody is told the kept one.
    if (Method == CHAIR_THRESHOLD.mId) {
        mSettings.SetChairThreshold(UWORD(Value));
        return ChairSensitivity(UWORD(Value)) == ChairSensitivity(UWORD(mSettings.mChairThreshold)) ||
               Refuse(CHAIR_THRESHOLD);
    }
    // A repeated value needs no work in the driver. It is still passed on, except for the listen
    // source.
    if (std::exchange(mSettings.*PlainSettingOf(Method)->mValue, Value) == Value)
        return Method != LISTEN_SOURCE.mId;
    if (Method == HIGH_PASS.mId || Method == LOW_PASS.mId)
        mDriver.WriteSideChainFilter();
    // The mode decides whether the faders count in the input gains, so these have to be written
    // again.
    if (Method == FOLLOW_FADER.mId)
        mDriver.WriteInputGains();
    return true;
}

// Levels within 0.2 dB of zero are kept as exactly 0: 0.1 dB becomes 0, while -0.3 dB stays.
bool cAutoMicMixer::SetPriorityLevel(int Input, SLONG Level)
{
    constexpr GAIN AS_GOOD_AS_NONE = GainOf(0.2);
    mSettings.mPriorityLevel[Input] = std::abs(Level) <= AS_GOOD_AS_NONE ? 0 : GAIN(Level);
    return true;
}

bool cAutoMicMixer::SetFaderGain(int Input, SLONG Gain)
{
    // True only when the driver held another gain, so repeats are not passed on.
    return mDriver.SetFaderGain(Input, GAIN(Gain));
}

// The message itself is never passed on. UpdateMute tells MUTED instead, which joins both mutes.
bool cAutoMicMixer::SetMixerMute(int Input, bool Mute)
{
    mMixerMute[Input] = Mute;
    UpdateMute(Input);
    return false;
}

bool cAutoMicMixer::SetOtherMute(int Input, bool Mute)
{
    mOtherMute[Input] = Mute;
    UpdateMute(Input);
    return false;
}

// An input is muted as long as either mute is on. With both on, releasing one changes nothing, so
// SetMute returns false and nobody is told.
void cAutoMicMixer::UpdateMute(int Input)
{
    if (mDriver.SetMute(Input, mMixerMute[Input] || mOtherMute[Input]))
        Inform(MUTED[Input]);
}

bool cAutoMicMixer::SetActive(int Input, bool On)
{
    // Switching on needs a slot, since without one the input belongs to no AMM. Switching off is
    // accepted in any case.
    if (On && !mSettings.SlotOf(Input))
        return Refuse(INPUT_ON[Input]);
    Switch(Input, On);
    return true;
}

bool cAutoMicMixer::SetSolo(int Input, bool Solo)
{
    if (Solo == mSettings.IsSolo(Input))
        return false;
    const std::optional<int> AMM = mSettings.AMMOf(Input);
    if (!AMM)
        ERR_TRACE("Invalid AMMNumber: %d", MOST_AMMS);
    // An input that is off can't change its solo. This also stops one without a slot before AMM is
    // used, as SetActive and Unassign leave such an input off.
    if (!mSettings.mInputActive[Input])
        return Refuse(SOLO[Input]);
    // An AMM has one solo at most. With input 3 soloed, a solo of input 5 overwrites it, and
    // everybody is told that 3 is no longer soloed.
    const int Before = std::exchange(mSettings.mSoloChannel[*AMM], Solo ? SWORD(Input) : tSettings::NO_SOLO);
    if (Solo && Before != tSettings::NO_SOLO)
        Inform(SOLO[Before]);
    return true;
}

bool cAutoMicMixer::SetChair(int Input, bool Chair)
{
    // Only making an input a chair needs it to be on; taking the chair away does not.
    if (Chair && !mSettings.mInputActive[Input])
        return Refuse(CHAIR[Input]);
    mSettings.mChairChannel[Input] = Chair;
    return true;
}

bool cAutoMicMixer::SetBestMic(int AMM, bool On)
{
    // For an AMM beyond the present number a change is refused, but a repeated value passes.
    if (On != mSettings.mBestMicOn[AMM] && AMM >= mSettings.mNumberOfAMMs)
        return Refuse(BEST_MIC[AMM]);
    mSettings.mBestMicOn[AMM] = On;
    return true;
}

bool cAutoMicMixer::SetBypass(int AMM, bool Bypass)
{
    if (Bypass == mSettings.mBypass[AMM])
        return false;
    if (AMM >= mSettings.mNumberOfAMMs)
        return Refuse(BYPASS[AMM]);
    mSettings.mBypass[AMM] = Bypass;
    // The driver reads mBypass in this call, so the setting has to be stored before.
    mDriver.BypassChanged(AMM);
    return true;
}

// Slots.

void cAutoMicMixer::Switch(int Input, bool On)
{
    // A real change, on or off, costs the input its chair and its solo. Call this while the input
    // still has its slot, as the solo is found through its AMM. INPUT_ON is left to the caller.
    if (std::exchange(mSettings.mInputActive[Input], On) == On)
        return;
    mDriver.InputSwitched(Input);
    if (std::exchange(mSettings.mChairChannel[Input], false))
        Inform(CHAIR[Input]);
    if (mSettings.IsSolo(Input)) {
        mSettings.mSoloChannel[*mSettings.AMMOf(Input)] = tSettings::NO_SOLO;
        Inform(SOLO[Input]);
    }
}

// Puts an input into a slot and switches it on. One that already has a slot, or belongs to a
// stereo pair, is skipped and the slot stays as it was.
void cAutoMicMixer::Assign(int Input, int Slot)
{
    if (Input == mSettings.mNumberOfInputs) {
        ERR_TRACE("Invalid Input or AMM - Input: %d AMM: %d", Input, Slot / mSettings.ChannelsPerAMM());
        return;
    }
    if (mSettings.SlotOf(Input) || mConfiguration.IsInputPairStereo(Input / 2))
        return;
    mSettings.mAMMChannel[Slot] = UWORD(Input);
    Switch(Input, true);
    Inform(INPUT_ON[Input]);
}

bool cAutoMicMixer::Unassign(int Input)
{
    // Free slots hold EMPTY_SLOT themselves, so looking up that value could find one of them.
    const std::optional<int> Slot = Input == EMPTY_SLOT ? std::nullopt : mSettings.SlotOf(Input);
    if (!Slot)
        return false;
    if (mSettings.mInputActive[Input]) {
        Switch(Input, false);
        Inform(INPUT_ON[Input]);
    }
    mSettings.mPriorityLevel[Input] = 0;
    Inform(PRIORITY[Input]);
    // Emptied last, because Switch needs the slot to find the solo.
    mSettings.mAMMChannel[*Slot] = EMPTY_SLOT;
    return true;
}

void cAutoMicMixer::SetSlots(const cZuNetMessage &Message)
{
    const int Slots = mSettings.mNumberOfInputs;
    if (Message.mLength < Slots)
        return TraceShortMessage(Message);
    const UBYTE *Wanted = Message.mData.get();

    // Who only gets another slot in its AMM keeps its settings. All others leave first: their slots may be wanted.
    tSettings Moved(mSettings.mNumberOfInputs);
    for (int Slot = 0; Slot < Slots; ++Slot) {
        const int Input = mSettings.mAMMChannel[Slot];
        // An input that can stay in its slot does; otherwise its first mention counts. With 8
        // slots per AMM, input 3 going from slot 1 to slot 6 stays in AMM 0. Going to slot 9 it
        // leaves, and is assigned anew below, switched on and with priority 0.
        const int Place = Wanted[Slot] == Input ? Slot : int(std::find(Wanted, Wanted + Slots, Input) - Wanted);
        if (Place < Slots && Place / mSettings.ChannelsPerAMM() == Slot / mSettings.ChannelsPerAMM())
            Moved.mAMMChannel[Place] = UWORD(Input);
        else
            Unassign(Input);
    }
    std::ranges::copy(Moved.mAMMChannel, mSettings.mAMMChannel);
    for (int Slot = 0; Slot < Slots; ++Slot) {
        // Assign skips inputs that have kept a slot above, and also the second mention of an
        // input.
        if (Wanted[Slot] <= Slots)
            Assign(Wanted[Slot], Slot);
        else if (Wanted[Slot] != EMPTY_SLOT)
            ERR_TRACE("Invalid input number: %d", Wanted[Slot]);
    }
    // A stereo input, a duplicate or an invalid number makes the result differ from the request.
    // Then everybody, the sender too, gets the slots as they are.
    if (std::equal(Wanted, Wanted + Slots, mSettings.mAMMChannel))
        InformOtherObjects(Message);
    else
        Inform(SLOTS);
}

/// Inputs keep their AMM and their position in it, as far as both are still there.
bool cAutoMicMixer::SetNumberOfAMMs(int Number)
{
    if (!tSettings::IsNumberOfAMMs(Number)) {
        ERR_TRACE("Invalid number of AMMs: %d", Number);
        return false;
    }
    const int Before = mSettings.mNumberOfAMMs;
    if (Number == Before)
        return false;

    tSettings Resized(mSettings.mNumberOfInputs);
    Resized.mNumberOfAMMs = UBYTE(Number);
    for (int Slot = 0; Slot < mSettings.mNumberOfInputs; ++Slot) {
        // Going from 32 to 16 channels per AMM, slot 35 is AMM 1, position 3, and becomes slot 19.
        // Slot 50 is position 18, which no longer exists, so its input is unassigned.
        const auto [AMM, Position] = std::div(Slot, mSettings.ChannelsPerAMM());
        if (AMM < Number && Position < Resized.ChannelsPerAMM())
            Resized.mAMMChannel[AMM * Resized.ChannelsPerAMM() + Position] = mSettings.mAMMChannel[Slot];
        else
            Unassign(mSettings.mAMMChannel[Slot]);
    }
    std::ranges::copy(Resized.mAMMChannel, mSettings.mAMMChannel);
    // Set only now, since the loop above and Unassign still count the slots by the old number.
    mSettings.mNumberOfAMMs = UBYTE(Number);

    // Covers the AMMs that come or go. From 2 to 4, AMMs 2 and 3 get best mic on and bypass off;
    // from 4 to 2 the same two get best mic off and bypass on.
    for (int AMM = std::min(Number, Before); AMM < std::max(Number, Before); ++AMM) {
        mSettings.mBypass[AMM] = AMM >= Number;
        mSettings.mBestMicOn[AMM] = AMM < Number;
        Inform(BYPASS[AMM]);
        Inform(BEST_MIC[AMM]);
    }
    return true;
}

// Inputs of a stereo pair leave their slots. A pair that becomes mono again does not get them
// back.
void cAutoMicMixer::InputStereoChanged(UBYTE Pair)
{
    if (!mConfiguration.IsInputPairStereo(Pair))
        return;
    // Both calls are made before the test, as joining them with || would leave the right input in
    // its slot whenever the left one was in. Pair 3 is inputs 6 and 7.
    const bool LeftWasIn = Unassign(2 * Pair);
    const bool RightWasIn = Unassign(2 * Pair + 1);
    if (LeftWasIn || RightWasIn)
        Inform(SLOTS);
}
