/*
 * Gives the settings of a unit other values, one by one, and compares the states that units tell.
 * Two lists of patterns name what is no setting and what follows from settings, the rules make a
 * new value from an old one, and ParametersInUse leaves out what the configuration has no use for.
 * ForEach joins these filters, and Change, Unchanged and Differences walk the parameters through
 * it. Change reads and edits through the witness; mismatches go to cComplaints, which groups them
 * by kind of object so that many like channels give one line.
 */
#include "EverySetting.h"

#include "base/FormatText.h"
#include "model/controllers/IPCtlrContinuousControllerSetting.h"
#include "model/controllers/SoftControlSetting.h"
#include "model/identity/EmailConnectionProfile.h"
#include "model/identity/UserProfile.h"
#include "model/mixer/AudioSource.h"
#include "model/protocol/AmbientCompensator.h"
#include "model/protocol/AutoMicMixer.h"
#include "model/protocol/ChromaticMeter.h"
#include "model/protocol/Compressor.h"
#include "model/protocol/Delay.h"
#include "model/protocol/DirectOutput.h"
#include "model/protocol/EchoCanceller.h"
#include "model/protocol/Expanders.h"
#include "model/protocol/FrontPanel.h"
#include "model/protocol/GraphicEQ.h"
#include "model/protocol/Insert.h"
#include "model/protocol/MIDI.h"
#include "model/protocol/MixMixer.h"
#include "model/protocol/Monitor.h"
#include "model/protocol/Names.h"
#include "model/protocol/OptionCards.h"
#include "model/protocol/PatchBay.h"
#include "model/protocol/Playback.h"
#include "model/protocol/PriorityDucker.h"
#include "model/protocol/Scenes.h"
#include "model/protocol/Schedule.h"
#include "model/protocol/SourceSelector.h"
#include "model/protocol/Users.h"
#include "model/protocol/WallControllers.h"
#include "zunet/objects/RegistryRouter.h"

using namespace nWallControllers;

namespace {

constexpr char AMM[] = "Automatic Mic Mixer";
constexpr char SELECTOR[] = "Source Select Controller";
// A pattern with two alternatives, so one entry in the list covers both objects.
constexpr char COIL_LINK[] = "Gable Net Object|Port B Plus Coil Option Card";
/// The one whose ambient noise compensator is switched on: its fader never rests.
constexpr int COMPENSATED_ZONE = 3;

/// What tells of hardware, hands and signals, or of nothing at all.
const tParameterList &NoSettings()
{
    // Patterns are matched against what KindOf makes of a name. There a number behind a space has
    // become 0, so \d fits any channel or port number, while the digit in "Remo6 Manager" stays
    // and can be told apart.
    static const tParameterList LIST = {
        "ZuNet System Builder|Date Time Manager|AEC Ganging|Zero dB Mic-Pre|MIDI Manager|Metering Sources",
        "Custom Controller|IP Controller Scene Header Getter|Update Uploader",
        // They only carry what is added to a preset by hand.
        "Custom IP Send|Embedded Scene Recall|Scene Custom MIDI",
        "PLL Locked|Unit PSU Status|Option Card Discovery|Port B Socket Type|Unit Coil Status|Front Panel RGB LED",
        "GP[IO] \\d|Unit Front Panel (LED|\\w+ Switch)",
        // What a surface makes of its settings.
        ".* (- Type =|Continuous Controller Manager|LCD Screen Manager)",
        {"Unit Front Panel$", nFrontPanel::SCREEN_KEY.mFirst.mId, 0x15},
        {"GPIO Manager", nGPIO::KEYS.mKeyStates, 4},
        {"level Sensing", nLevelSensing::KEYS.KeyStates()},
        {"Remo\\w+ Manager", NAME.mId, 4},
        {"RemoGPIO Manager", REMO_GPIO.mKeys.mKeyStates, 16},
        {"Remo6 Manager", REMO_6.mKeys.mKeyStates, REMO_6.mKeys.mSettings[0] - REMO_6.mKeys.mKeyStates},
        {"Remo8 Manager", REMO_8.mKeys.mKeyStates, REMO_8.mKeys.mSettings[0] - REMO_8.mKeys.mKeyStates},
        {"Remo1 Manager", REMO_1.mShifts.mFirst.mId, 8},
        {"Remo\\d Manager", nSoftControls::LAYER},
        {"IP Controller Holder", REMO_6.mStatuses.mFirst.mId, INHIBIT.mId + 1 - REMO_6.mStatuses.mFirst.mId},
        {COIL_LINK, nCoilLink::LOCAL_STATUS.mId, 1 + nCoilLink::SLOTS},
        {"Port B MADI", PARAMETER_BASE, nMADI::RX_MODE.mId - PARAMETER_BASE},
        {"Port B Dante", nDante::VERSION},
        // The security of MIDI is the one that the unit is started with.
        "Box Identification",
        {"Monitor Manager", nMonitor::SOURCE},
        {"Playback Manager", nPlayback::TRACK_LIST},
        {"Playback Manager", nPlayback::SLOT_STATE.mId, 3},
        {"Unit Scene Manager", P_SCENE_RECALL},
        {"Unit Scene Manager", P_SCENE_CURRENT, P_SCENE_TRACK_EMBEDDED_RECALLS - P_SCENE_CURRENT},
        {SELECTOR, nSourceSelector::PRESENT_LEVEL},
        {"Ambient Noise", nAmbientCompensator::PRESENT_GAIN.mId, 4},
        {"Multi Priority Ducker", nPriorityDucker::REDUCTION},
        {AMM, nAutoMicMixer::OUTPUT_GAINS},
        {AMM, nAutoMicMixer::RELAYED},
        {"(Mix )?Delay, ", nDelay::MUTE_WHILE_CHANGING},
        {"GEQ.*Intermediate", nGraphicEQ::SECTION.mId, 2},
    };
    return LIST;
}

/// What follows from settings: it is compared, but not edited.
const tParameterList &Derived()
{
    // Differences visits these, while Change and Unchanged pass over them.
    static const tParameterList LIST = {
        "Mixer Configuration",
        {"Mixer$", nMixer::SEND_TOTAL},
        {"Mixer$", nMixer::INPUT_FADER},
        {"Mixer$", nMixer::INPUT_TOTAL},
        {"Mixer$", nMixer::ZONE_TOTAL},
        {"Mixer$", nMixer::ZONE_POLARITY},
        {"Mix Mixer", nMixMixer::EFFECTIVE_GAIN},
        {AMM, nAutoMicMixer::MUTED},
        {"Direct Output", nDirectOutput::SOURCE_POINT},
        {"Direct Output", nDirectOutput::FOLLOW_FADER.mId, 3},
        // Intermediates change these without a word to other subscribers.
        "SCF Gate, Input Channel \\d+$",
        {"Compressor( Input Channel|, Zone) \\d+$", nCompressor::FILTER.mFirst, nSideChain::NUMBER_OF_PARAMETERS},
        {SELECTOR, nSourceSelector::NUMBER_OF_SOURCES},
        {"Insert", nInsert::ASSIGNED},
        {"Compressor(,| Input)", nCompressor::MAKEUP_RANGE},
        {"Compressor(,| Input)", nCompressor::FIRST_OF_EMULATIONS, 23},
        {".*Parametric EQ.*Intermediate", nParametricEQ::FREQUENCY_RANGE.mFirst.mId, 2 * nParametricEQ::BANDS},
    };
    return LIST;
}

/// A setting that is to change.
struct sOld {
    // The raw bytes as the object told them; a word has its high byte first.
    std::string mData;
    /// Counted from the first parameter of its rule.
    int mIndex;
    /// Differs from setting to setting, so that none can stand in for another, and goes up by one with each round.
    unsigned mSalt;
    // Counts from 1: with 0 the step in OtherNumber would be 0 and a word would keep its value.
    int mRound;
};

std::string DataOf(const cZuNetMessage &Message)
{
    return {reinterpret_cast<const char *>(Message.mData.get()), Message.mLength};
}

std::string DataOf(const auto &...Values)
{
    // Packs the values as a message carries them, so the result can be compared with told data
    // byte for byte.
    cZuNetMessage Message;
    Message.SetValues(Values...);
    return DataOf(std::as_const(Message));
}

/// A flag flips, a choice becomes its neighbour, a word moves towards the middle. Empty for what is longer.
std::string OtherNumber(const sOld &Old)
{
    // Flipping the lowest bit pairs up the choices: 0 with 1, 6 with 7. A second round therefore
    // brings back the value from before the first.
    if (Old.mData.size() == 1)
        return DataOf(UBYTE(Old.mData[0] ^ 1));
    if (Old.mData.size() != 2)
        return {};
    const int Word = UBYTE(Old.mData[0]) << 8 | UBYTE(Old.mData[1]);
    // For round 2 and salt 130 the step is 2 * (64 + 10) = 148. Then 0 becomes 0x7094, 0x7000
    // becomes 0x7094 too, and 0x9000 becomes 0x8F6C. Words from 1 to 255 just go down by one,
    // which keeps a small count or choice from leaving its range upwards.
    const int Step = Old.mRound * (64 + int(Old.mSalt % 60));
    return DataOf(UWORD(Word == 0        ? 0x7000 + Step
                        : Word < 256     ? Word - 1
                        : Word <= 0x8000 ? Word + Step
                                         : Word - Step));
}

template <class tNumber, int LOWEST, int HIGHEST, int STEP = 1>
std::string Between(const sOld &Old)
{
    // Both ends can come up. FADE_TIME has 9 values: salt 130 gives 1 + 130 % 9 = 5. With a step
    // of 50, the range from 5000 to 7500 has 51 values, and salt 130 gives 5000 + 50 * 28 = 6400.
    // The result may equal the old value; Change then tries the next salt.
    return DataOf(tNumber(LOWEST + STEP * int(Old.mSalt % ((HIGHEST - LOWEST) / STEP + 1))));
}

std::string Text(const sOld &Old)
{
    // Nine bytes with the closing zero: salt 42 gives T0000042. The modulo keeps the number at
    // seven digits.
    return FormatText("T%07u", Old.mSalt % 10000000) + '\0';
}

std::string Bytes(const sOld &Old, const std::function<int(unsigned)> &Byte)
{
    // The result is as long as the old data, and Byte is asked for each position from 0.
    std::string Data;
    for (unsigned i = 0; i < Old.mData.size(); ++i)
        Data += char(Byte(i));
    return Data;
}

std::string SoftControl(const sOld &Old, cSoftControlSetting::eSoftControlFunction Function)
{
    using enum cSoftControlSetting::eSoftControlFunction;
    // From 0 to 15. It varies the data of those functions that take a channel, so that two
    // controls with the same function can still be told apart. The IP message goes to this
    // computer itself, so a control that is worked sends nothing to the network.
    const auto Channel = UBYTE(Old.mSalt % 16);
    cSoftControlSetting Setting;
    Setting.mFunction = Function;
    if (Function == eSceneRecall)
        Setting.mSceneRecall = {UWORD(Old.mSalt % NUMBER_OF_SCENES)};
    else if (Function == ePaging)
        Setting.mPaging = {Channel, {true, false, true}};
    else if (Function == eCustomMIDIString)
        Setting.mMIDIString = {3, {0x90, Channel, 0x7F}};
    else if (Function == eCustomIPMessage)
        Setting.mCustomIPMessage = {sCustomIPMessage::eUDP, "127.0.0.1", 9, 1, {Channel}};
    else if (Function == eInputCrosspointLevelUp)
        Setting.mLevel = {Channel, 2, {0x6000, 0x8000, true}};
    else if (Function == eLevelSensing)
        Setting.mLevelSensing = {1, Channel, GainOf(-6), GainOf(-12), UWORD(Old.mRound)};
    else if (Function == eStaticLED)
        Setting.mStaticLED = {UBYTE(Old.mSalt % 8)};
    else
        Setting.mMute = {Channel, 0, sMuteData::eToggle, true};
    // Only the part that belongs to the function has been filled by now. Of the functions used
    // here, eInputMute and eGroupMute have no branch of their own and take the mute data at the
    // end of the chain.
    cZuNetMessage Message;
    Setting.SetLengthAndPackMessage(Message);
    return DataOf(std::as_const(Message));
}

/// Only some controls do: each that goes costs the mixer a search through all its parameters.
bool WorksTheMixer(const sOld &Old)
{
    // Salts whose remainder is 0, 1 or 2, about one in eleven.
    return Old.mSalt % 32 < 3;
}

std::string Key(const sOld &Old)
{
    using enum cSoftControlSetting::eSoftControlFunction;
    constexpr std::array OF_MIXER = {eInputMute, ePaging, eInputCrosspointLevelUp};
    constexpr std::array OTHERS = {eSceneRecall, eCustomMIDIString, eCustomIPMessage};
    // Both arrays are indexed with the size of OTHERS, so they must stay equally long. Salt 130
    // works the mixer, as 130 % 32 is 2, and picks ePaging, as 130 % 3 is 1.
    return SoftControl(Old, (WorksTheMixer(Old) ? OF_MIXER : OTHERS)[Old.mSalt % OTHERS.size()]);
}

std::string LED(const sOld &Old)
{
    using enum cSoftControlSetting::eSoftControlFunction;
    // Salt 34 gives a group mute, 35 a scene recall and 36 a static LED.
    return SoftControl(Old, WorksTheMixer(Old) ? eGroupMute : Old.mSalt % 2 ? eSceneRecall : eStaticLED);
}

std::string Rotary(const sOld &Old)
{
    // A rotary of the mixer gets one of the functions 1 to 7: salt 130 gives 1 + 130 % 7 = 5.
    const auto Function = WorksTheMixer(Old) ? eIPCtlrContinuousControllerFunction(1 + Old.mSalt % 7)
                                             : eIPCtlrContinuousControllerFunction::eSceneSelect;
    return DataOf(
        cIPCtlrContinuousControllerSetting{Function, 2, 3, 100, UWORD(40000 + Old.mSalt % 100), true, 2, true, true});
}

std::string Patch(const sOld &Old)
{
    std::string Table;
    // Neighbouring points get neighbouring inputs, wrapping at 128: salt 130 begins with inputs 2,
    // 3 and 4. It stops once the table is as long as the old one, so the number of points needn't
    // be known here.
    for (unsigned Point = 0; Table.size() < Old.mData.size(); ++Point)
        Table += DataOf(sAudioSource{eAudioSourceType::eIOPortInput, UWORD((Old.mSalt + Point) % 128)});
    return Table;
}

std::string Sources(const sOld &Old)
{
    nSourceSelector::sSource List[nSourceSelector::MOST_SOURCES];
    // Four different sources with numbers from 2 to 13; the other places of the list stay as they
    // are by default. Salt 130 gives 12, 13, 2 and 3.
    for (unsigned i = 0; i < 4; ++i)
        List[i] = {1, nSourceSelector::INPUT_SOURCE, UWORD(2 + (Old.mSalt + i) % 12)};
    return DataOf(List);
}

std::string Event(const sOld &Old)
{
    // Used for two fields of the event, and kept below 60 for both.
    const auto Number = UBYTE(Old.mSalt % 60);
    return DataOf(
        cScheduledEvent{true, true, cScheduledEvent::eAudioPlayback, Number, 1, {true, false, true}, 3, Number, 7});
}

std::string User(const sOld &Old)
{
    cZuNetMessage Message;
    // The first profile keeps its name and is the one that gets the flag, so there is still an
    // administrator to log in as after the change. Its other fields change like those of the rest.
    // c_str() drops the closing zero that Text adds.
    const QString Name = Old.mIndex == 0 ? "Admin" : Text(Old).c_str();
    cUserProfile::PackZuNetMessage({Name, Text(Old).c_str(), Old.mSalt, {Old.mIndex == 0}, true}, Message);
    return DataOf(std::as_const(Message));
}

/// Without a password: backups hold none.
std::string Email(const sOld &Old)
{
    // The salt goes into server, login, sender and recipient, so a mix-up between two profiles
    // shows. The host names end in .invalid, which is reserved and never resolves, so no mail can
    // go out.
    const std::string Number = std::to_string(Old.mSalt);
    sEmailSettings Settings{.mProfile = {},
                            .mTrigger = UBYTE(Old.mRound),
                            .mRecipient = {"to" + Number + "@hotel.invalid", "Night porter"}};
    cEmailConnectionProfile &Profile = Settings.mProfile;
    Profile.mServer = Number + ".hotel.invalid";
    Profile.mPort = UWORD(Old.mSalt);
    Profile.mConnectionType = cEmailConnectionProfile::eStartTLS;
    Profile.mAuthenticationType = cEmailConnectionProfile::eAuthLogin;
    Profile.mLogin = "login" + Number;
    Profile.mSender = {"from" + Number + "@hotel.invalid", "Rack"};
    return DataOf(Settings);
}

/// How a setting gets another value. The first that fits counts.
struct sRule {
    sParameters mOf;
    // A plain function pointer, so the lambdas in Rules can't capture anything. An empty result
    // means that there is no other value, and Change leaves the setting alone.
    std::string (*mOther)(const sOld &);
    /// The parameter that takes it, if that is another one.
    std::optional<UWORD> mThrough = {};
};

const std::vector<sRule> &Rules()
{
    constexpr auto FADE_TIME = Between<UWORD, 1, 9>;
    // Built once, at the first call. Order matters, as the first fitting rule wins: a special rule
    // must stand before a general one that covers the same parameter. The one for the LED settings
    // of level sensing, for instance, stands before those of the surfaces, which would give them
    // other functions.
    static const std::vector<sRule> RULES = [&] {
        std::vector<sRule> Rules = {
            {{"Mixer$", nMixer::SENDS.mFadeTime}, FADE_TIME},
            {{"Mixer$", nMixer::INPUT_FADE_TIME}, FADE_TIME},
            {{"Mixer$", nMixer::ZONE_FADE_TIME}, FADE_TIME},
            {{"Mixer$", nMixer::GROUP_FADE_TIME}, FADE_TIME},
            {{"Mixer$", nMixer::SEND_GROUPS},
             [](const sOld &Old) { return Bytes(Old, [&](unsigned Group) { return Group == Old.mSalt % 32; }); }},
            {{"Mix Mixer", nMixMixer::SENDS.mFadeTime}, FADE_TIME},
            {{"Expander Return Mixer", nExpanderReturnMixer::SENDS.mFadeTime}, FADE_TIME},
            {{"(Input|Zone) Channel Name", nNames::OF_INPUTS.mName}, Text},
            {{"Group Channel Name", nNames::OF_GROUPS.mName}, Text},
            {"Channel Mapper", Patch},
            {{"SC Select|.* side chain"},
             [](const sOld &Old) { return DataOf(UBYTE(Old.mData[0]), UBYTE((Old.mData[1] + 2) % 6)); }},
            {{"Multi Priority Ducker", nPriorityDucker::PRIORITY_INPUT}, Between<UBYTE, 2, 13>},
            {{SELECTOR, nSourceSelector::SOURCES}, Sources},
            {{SELECTOR, nSourceSelector::NAME}, Text},
            {{SELECTOR, nSourceSelector::ON_FADE_TIME.mId, 2}, FADE_TIME},
            {{"Ambient Noise", nAmbientCompensator::RATE}, Between<UWORD, 0x8000 + 5000, 0x8000 + 7500, 50>},
            {{"Ambient Noise", nAmbientCompensator::POINT_TYPE}, Between<UBYTE, 1, 2>},
            {{"Ambient Noise", nAmbientCompensator::POINT_INDEX}, Between<UBYTE, 2, 13>},
            {{AMM, nAutoMicMixer::CHAIR_THRESHOLD}, Between<UWORD, 0x8010, 0x80A0, 16>},
            {{"Global Direct Outputs", nGlobalDirectOutputs::SOURCE_POINT}, Between<UBYTE, 2, 7>},
            {{"SCF Gate", nSideChain::GATE_FILTER.mHighPassType.mId, 2},
             Between<UBYTE, nPEQ::PEQ_LOW_CONTOUR, nPEQ::PEQ_HIGH_CONTOUR>},
            {{"Compressor(,| Input)", nCompressor::FILTER.mHighPassType.mId, 2},
             Between<UBYTE, nPEQ::PEQ_LOW_CONTOUR, nPEQ::PEQ_HIGH_CONTOUR>},
            {{"Remo\\d Manager", BRIGHTNESS}, [](const sOld &) { return DataOf(true); }, BRIGHTNESS_KEY.mId},
            {{AMM, nAutoMicMixer::NUMBER_OF_AMMS}, [](const sOld &Old) { return DataOf(UBYTE(16 >> Old.mRound)); }},
            {{AMM, nAutoMicMixer::SLOTS},
             [](const sOld &Old) {
                 // The first round swaps neighbours, so slots 0, 1, 2, 3 become 1, 0, 3, 2; a
                 // later one empties them.
                 return Bytes(Old,
                              [&](unsigned Slot) { return Old.mRound == 1 ? Slot ^ 1 : nAutoMicMixer::EMPTY_SLOT; });
             }},
            {{AMM, nAutoMicMixer::LISTEN_SOURCE}, Between<UBYTE, 3, 4>},
            {{"Chromatic Meter", nChromaticMeter::COLOUR},
             [](const sOld &Old) { return Bytes(Old, [&](unsigned i) { return Old.mSalt + i; }); }},
            {{"Scheduled Events", nSchedule::EVENT}, Event},
            {"User Profile Manager", User},
            {"Email Notification Manager", Email},
            // An empty one: nothing but stored memory brings the settings back.
            {{"Unit Scene Manager", P_SCENE_POWER_UP}, Between<UWORD, 400, 499>},
            {{"IP Controller Holder", PARAMETER_BASE, REMO_6.mStatuses.mFirst.mId - PARAMETER_BASE}, Text},
            {{"Remo6 Manager", REMO_6.mContinuousSettings}, Rotary},
            {{"Remo8 Manager", REMO_8.mContinuousSettings}, Rotary},
            {{"Remo1 Manager", REMO_1.mContinuousSettings}, Rotary},
            {{"level Sensing", nLevelSensing::KEYS.mSettings[sSoftControlPlace::LED], nLevelSensing::KEYS.mKeys},
             [](const sOld &Old) { return SoftControl(Old, cSoftControlSetting::eLevelSensing); }},
        };
        // Surfaces with keys, which share the rules for keys and LEDs.
        const std::pair<const char *, sSoftControlParameters> SURFACES[] = {
            {"Remo6 Manager", REMO_6.mKeys},          {"Remo8 Manager", REMO_8.mKeys},
            {"RemoGPIO Manager", REMO_GPIO.mKeys},    {"GPIO Manager", nGPIO::KEYS},
            {"Unit Front Panel$", nFrontPanel::KEYS}, {"level Sensing", nLevelSensing::KEYS},
            {"MIDI Soft", nMIDISoftControls::KEYS}};
        for (const auto &[Name, Keys] : SURFACES) {
            for (const auto Role : sSoftControlPlace::ROLES) {
                // Not each surface has each role. The settings of a role lie in one row, layer
                // after layer: 6 keys in 2 layers would take 12 parameters from the first one on.
                if (Keys.Has(Role))
                    Rules.push_back({{Name, Keys.mSettings[Role], Keys.mKeys * Keys.mLayers},
                                     Role == sSoftControlPlace::LED ? LED : Key});
            }
        }
        // Must stay last and fit everything: Change uses the rule it finds without asking whether
        // there is one.
        Rules.push_back({"", OtherNumber});
        return Rules;
    }();
    return RULES;
}

std::string KindOf(const std::string &Object)
{
    // A number that follows a space becomes a single 0: "Zone 3" and "Zone 12" both give "Zone 0".
    // The first digit adds the 0, and the digits behind it are dropped because the text then ends
    // in " 0". A digit within a word, as in "Remo6", stays.
    std::string Kind;
    for (const char Letter : Object) {
        if (!std::isdigit(Letter) || !(Kind.ends_with(' ') || Kind.ends_with(" 0")))
            Kind += Letter;
        else if (Kind.ends_with(' '))
            Kind += '0';
    }
    return Kind;
}

/// Names are matched once for each object, not for each of its thousands of parameters.
class cOfObject {
public:
    cOfObject(const tParameterList &List, const std::string &Object)
    {
        // The entries that fit are kept as pointers, so the list must outlive this object.
        const std::string Kind = KindOf(Object);
        for (const sParameters &Parameters : List) {
            if (Parameters.IsOf(Kind))
                mList.push_back(&Parameters);
        }
    }

    bool Has(UWORD Id) const
    {
        return std::ranges::any_of(mList, [Id](const sParameters *Parameters) { return Parameters->Has(Id); });
    }
    // Asks for the last possible parameter alone. An entry for a part of an object must therefore
    // not reach that far, or it would count as the whole.
    bool HasAll() const { return Has(PARAMETER_BASE + MAX_PARAMETERS - 1); }

private:
    std::vector<const sParameters *> mList;
};

/// From 0.
int NumberBehind(std::string_view Prefix, const std::string &Object)
{
    // Names count from 1: "XOver 3 Intermediate" behind "XOver " gives 2. std::stoi stops at the
    // space behind the number, and throws if no number follows the prefix.
    return std::stoi(Object.substr(Prefix.size())) - 1;
}

const std::string &At(const std::vector<std::string> &Values, UWORD Id)
{
    // The first parameter is at index 0. An Id beyond the told values throws instead of reading
    // past the end.
    return Values.at(Id - PARAMETER_BASE);
}

} // namespace

bool sParameters::IsOf(const std::string &Kind) const
{
    // try_emplace tells whether the kind is new, so the regular expression runs once for each kind
    // and later questions are a lookup. That counts because Change, Unchanged and Differences ask
    // again for each object.
    const auto [Known, IsNew] = mKnownKinds.try_emplace(Kind);
    if (IsNew)
        Known->second = mNames.match(Kind.c_str()).hasMatch();
    return Known->second;
}

bool cEverySetting::HasZone(int Zone) const
{
    // The right half of a stereo pair counts as no zone of its own, so its parameters are neither
    // edited nor compared.
    return Zone < mConfiguration.GetNumberOfZones() && !mConfiguration.IsZoneStereoRight(Zone);
}

bool cEverySetting::IsInUse(const std::string &Object) const
{
    // Split mono is its one setting.
    if (Object == nPlayback::OBJECT.mName)
        return mUnitType == nZemUnitType::ZEM_64_VARROW;
    // These objects are named by zone, and are in use if their zone is.
    for (const sBlock &OfZone : {nSourceSelector::OF_ZONE, nXOverLevels::OF_ZONE, nAmbientCompensator::OF_ZONE}) {
        if (Object.starts_with(OfZone.mPrefix))
            return HasZone(NumberBehind(OfZone.mPrefix, Object));
    }
    // How many slots a model of wall controller has depends on the type of the unit; objects for
    // slots beyond that are passed over.
    for (const sWallControllerManager &Model : MODELS) {
        if (Object.starts_with(Model.mOfSlot.mPrefix))
            return NumberBehind(Model.mOfSlot.mPrefix, Object) < Model.SlotsOf(mUnitType);
    }
    return Object.find("Unused Mix") == std::string::npos;
}

std::function<bool(UWORD)> cEverySetting::ParametersInUse(const std::string &Object) const
{
    using fHas = std::function<bool(int)>;
    // Below(0) holds for no index, and Grid uses it to rule out a whole row.
    const auto Below = [](int Count) -> fHas { return [Count](int Index) { return Index < Count; }; };
    const int Inputs = mConfiguration.GetNumberOfInputs();
    const fHas Any = Below(MAX_PARAMETERS);
    const fHas Input = [=, this](int i) { return i < Inputs && !mConfiguration.IsInputStereoRight(i); };
    // Stricter than Input: if inputs 2 and 3 are a pair, i / 2 is 1 for both and neither counts,
    // while Input still takes the left one.
    const fHas MonoInput = [=, this](int i) { return i < Inputs && !mConfiguration.IsInputPairStereo(i / 2); };
    const fHas Zone = [this](int i) { return HasZone(i); };

    std::vector<bool> Unused;
    const auto Use = [&](UWORD Id, bool Used) {
        // The first use makes room for every Id, all taken as in use; later calls change nothing
        // in the size. If no branch below calls Use, the vector stays empty, which the returned
        // function reads as everything in use.
        Unused.resize(PARAMETER_BASE + MAX_PARAMETERS);
        Unused[Id] = !Used;
    };
    const auto Row = [&](const auto &Parameters, const fHas &Has) {
        for (int i = 0; i < Parameters.mCount; ++i)
            Use(Parameters[i].mId, Has(i));
    };
    const auto Grid = [&](const auto &Parameters, const fHas &HasRow, const fHas &HasColumn) {
        // Rows are mostly senders and columns zones. A row that isn't in use has all its columns
        // marked unused.
        for (int i = 0; i < Parameters.mRows; ++i)
            Row(Parameters[i], HasRow(i) ? HasColumn : Below(0));
    };
    const auto Sends = [&](const sSendParameters &Parameters, const fHas &HasSender) {
        Grid(Parameters.mLevel, HasSender, Zone);
        Grid(Parameters.mFadeTime, HasSender, Zone);
        Grid(Parameters.mMute, HasSender, Zone);
        Grid(Parameters.mOn, HasSender, Zone);
    };

    if (Object == nMixer::OBJECT.mName) {
        Sends(nMixer::SENDS, Input);
        Grid(nMixer::SEND_GROUPS, Input, Zone);
        Row(nMixer::INPUT_LEVEL, Input);
        Row(nMixer::INPUT_FADE_TIME, Input);
        Row(nMixer::INPUT_MUTE, Input);
        Grid(nMixer::INPUT_IN_GROUP, Input, Any);
        Row(nMixer::ZONE_LEVEL, Zone);
        // Must come after the row of zone levels, which would mark this one as used again.
        Use(nMixer::ZONE_LEVEL[COMPENSATED_ZONE].mId, false);
        Use(nMixer::ZONE_TOTAL[COMPENSATED_ZONE].mId, false);
        Row(nMixer::ZONE_FADE_TIME, Zone);
        Row(nMixer::ZONE_MUTE, Zone);
        Row(nMixer::ZONE_BALANCE, Zone);
        Row(nMixer::ZONE_POLARITY, Below(mConfiguration.GetMixNumberForXOver(mConfiguration.GetNumberOfZones(), 0)));
        Grid(nMixer::ZONE_IN_GROUP, Zone, Any);
    } else if (Object == nMixMixer::OBJECT.mName) {
        Sends(nMixMixer::SENDS, Zone);
    } else if (Object == nExpanderReturnMixer::OBJECT.mName) {
        Sends(nExpanderReturnMixer::SENDS, Below(nEchoCanceller::CHANNELS));
    } else if (Object == nPriorityDucker::OBJECT.mName) {
        for (const auto &OfInputs : {nPriorityDucker::THRESHOLD, nPriorityDucker::DEPTH, nPriorityDucker::RELEASE})
            Row(OfInputs, Input);
        Grid(nPriorityDucker::PRIORITY_INPUT, Any, Zone);
    } else if (Object == AMM) {
        for (const auto &OfInputs : {nAutoMicMixer::INPUT_ON, nAutoMicMixer::CHAIR, nAutoMicMixer::MUTED})
            Row(OfInputs, MonoInput);
        Row(nAutoMicMixer::PRIORITY, MonoInput);
        // One input of a mixer can be solo, and every round has at least four mixers.
        Row(nAutoMicMixer::SOLO, [&](int i) { return i == 2 && MonoInput(i); });
        // Four mixers are what 16 >> 2 leaves in the second round, so these are there in both.
        Row(nAutoMicMixer::BEST_MIC, Below(4));
        Row(nAutoMicMixer::BYPASS, Below(4));
    } else if (Object.starts_with("XOver ") && Object.ends_with("Intermediate")) {
        // A zone with 3 ways has 2 crossover points, hence 2 frequencies and 4 slopes; a zone with
        // one way has none.
        const int Points = mConfiguration.GetXOverWays(NumberBehind("XOver ", Object)) - 1;
        Row(nXOver::SLOPE, Below(2 * Points));
        Row(nXOver::FREQUENCY, Below(Points));
    } else if (Object.starts_with(nAmbientCompensator::OF_ZONE.mPrefix)) {
        // The compensator is switched on in one zone alone, the one whose level is left out of the
        // mixer above.
        Use(nAmbientCompensator::ENABLE.mId, Object == nAmbientCompensator::OF_ZONE.Name(COMPENSATED_ZONE));
    } else if (Object == HOLDER.mName) {
        for (const sWallControllerManager &Model : MODELS)
            Row(Model.mTargets, Below(Model.SlotsOf(mUnitType)));
    } else if (Object == nFrontPanel::OBJECT.mName) {
        // Each role of a key has its own row of parameters; keys that this type of unit lacks are
        // left out in all of them.
        for (const UWORD First : nFrontPanel::KEYS.mSettings)
            Row(sIndexed<sRecordParameter>{{First}, nFrontPanel::KEYS.mKeys},
                Below(nFrontPanel::NumberOfKeys(mUnitType)));
    }
    // The flags move into the function, so it may be kept after this call. It holds no reference
    // to the configuration and doesn't notice later changes of it.
    return [Unused = std::move(Unused)](UWORD Id) { return Unused.empty() || !Unused[Id]; };
}

void cEverySetting::ForEach(const std::string &Object, const std::vector<std::string> &Values, bool DerivedToo,
                            const std::function<void(UWORD)> &Visit) const
{
    // Asked first, because it rules out whole objects before the flags of ParametersInUse are
    // worked out.
    const cOfObject NoSetting(NoSettings(), Object);
    if (NoSetting.HasAll() || !IsInUse(Object))
        return;
    const cOfObject IsDerived(Derived(), Object);
    const auto InUse = ParametersInUse(Object);
    for (UWORD Id = PARAMETER_BASE; Id < PARAMETER_BASE + Values.size(); ++Id) {
        // An empty value means that nothing is known of the parameter, so there is nothing to edit
        // or compare.
        if (!At(Values, Id).empty() && !NoSetting.Has(Id) && (DerivedToo || !IsDerived.Has(Id)) && InUse(Id))
            Visit(Id);
    }
}

void cEverySetting::Change(cWitness &Witness, int Round, const std::function<void()> &Meanwhile,
                           const std::function<void()> &Settle) const
{
    // A copy, because the edits change the witness's state while this loop walks through it.
    const tToldState Before = Witness.mState;
    // First those that change others: intermediates their blocks, selectors the mixer.
    for (const bool First : {true, false}) {
        for (const auto &[Object, Values] : Before) {
            if ((Object.ends_with("Intermediate") || Object.starts_with(SELECTOR)) == First)
                Change(Witness, Object, Values, Round, Meanwhile);
        }
        // Lets the consequences of the first pass arrive before the second, which then leaves
        // alone what they have already changed.
        Settle();
    }
}

void cEverySetting::Change(cWitness &Witness, const std::string &Object, const std::vector<std::string> &Before,
                           int Round, const std::function<void()> &Meanwhile) const
{
    std::vector<const sRule *> OfObject;
    const std::string Kind = KindOf(Object);
    // Matching the names once here leaves only the Ids to be looked at for each parameter. The
    // order of the rules is kept.
    for (const sRule &Rule : Rules()) {
        if (Rule.mOf.IsOf(Kind))
            OfObject.push_back(&Rule);
    }

    // A reference, so it shows what the witness hears during the loop, whereas Before stays as it
    // was.
    const std::vector<std::string> &Present = Witness.mState.at(Object);
    // The name's checksum sets objects apart. Below, 13 for each Id sets neighbours apart: it
    // shares no factor with moduli such as 16, 60 or 128, so neighbours don't fall on the same
    // remainder.
    const unsigned Salt = qChecksum(Object.data(), uint(Object.size())) + unsigned(Round);
    bool IsFirst = true;
    ForEach(Object, Before, false, [&](UWORD Id) {
        // An earlier edit has changed this one already. Another edit is needless, and could even
        // bring the old value back.
        if (At(Present, Id) != At(Before, Id))
            return;
        const sRule &Rule = **std::ranges::find_if(OfObject, [Id](const sRule *Each) { return Each->mOf.Has(Id); });
        sOld Old = {At(Before, Id), Id - Rule.mOf.mFirst, Salt + 13u * Id, Round};
        // The new value happens to be the old one, so the next salt is tried: a fade time of 5
        // with salt 130 would stay 5, and with 131 it becomes 6.
        if (Rule.mOther(Old) == Old.mData)
            ++Old.mSalt;
        const std::string Other = Rule.mOther(Old);
        // Longer data without a rule of its own. The setting keeps its value, and Unchanged will
        // name it.
        if (Other.empty())
            return;
        // The edit may go to another parameter than the one that is to change, as with the
        // brightness of a Remo, which is set through its key.
        Witness.Edit(Object, Rule.mThrough.value_or(Id), Other);
        // Called once for each object with an edit, right after the first and before it is
        // delivered, so it meets the object in the middle of its changes.
        if (std::exchange(IsFirst, false))
            Meanwhile();
        // Delivers the edit before the next parameter is looked at, so that Present is up to date
        // for the check above.
        gRegistryRouter->SyscallPoll();
    });
}

std::string cEverySetting::Unchanged(const tToldState &Before, const tToldState &After) const
{
    cComplaints Complaints;
    for (const auto &[Name, NewValues] : After) {
        // A plain reference, since some compilers can't capture a structured binding in a lambda.
        const std::string &Object = Name;
        const std::vector<std::string> &Values = NewValues;
        bool HasSettings = false;
        ForEach(Object, Values, false, [&](UWORD Id) {
            HasSettings = true;
            // A setting whose object wasn't there before counts as unchanged too, as there is
            // nothing to show that it was edited.
            if (!Before.contains(Object) || At(Before.at(Object), Id) == At(Values, Id))
                Complaints.Add(Object, Id, "is still " + cComplaints::Hex(At(Values, Id)));
        });
        // An object that is in use but has no setting to visit must be named in one of the two
        // lists as a whole. So a new kind of object can't slip through untested.
        if (!HasSettings && IsInUse(Object) && !cOfObject(NoSettings(), Object).HasAll() &&
            !cOfObject(Derived(), Object).HasAll())
            Complaints.Add(Object, 0, "tells no setting: name it in EverySetting.cpp if it has none");
    }
    return Complaints.Text();
}

std::string cEverySetting::Differences(const tToldState &Expected, const tToldState &Found,
                                       const tParameterList &Exceptions, const tToldState &OfExceptions) const
{
    cComplaints Complaints;
    for (const auto &[Name, ExpectedValues] : Expected) {
        const std::string &Object = Name;
        const std::vector<std::string> &Values = ExpectedValues;
        // For these parameters the wanted value comes from OfExceptions, which must then hold the
        // object, or at() throws. Objects that are in Found alone aren't reported.
        const cOfObject Exception(Exceptions, Object);
        const auto Held = Found.find(Object);
        ForEach(Object, Values, true, [&](UWORD Id) {
            const std::string &Wanted = At(Exception.Has(Id) ? OfExceptions.at(Object) : Values, Id);
            // Added once for each parameter, but the complaint keeps the first text of a kind and
            // a set of Ids, so it shows up once, with Id 0 for the whole object.
            if (Held == Found.end())
                Complaints.Add(Object, 0, "is missing");
            else if (At(Held->second, Id) != Wanted)
                Complaints.Add(Object, Id,
                               "is " + cComplaints::Hex(At(Held->second, Id)) + ", not " + cComplaints::Hex(Wanted));
        });
    }
    return Complaints.Text();
}

void cComplaints::Add(const std::string &Object, UWORD Id, const std::string &What)
{
    sOfKind &Kind = mKinds[KindOf(Object)];
    // Only the first complaint of a kind keeps its text; later ones, from whichever object of that
    // kind, add just their Id.
    if (Kind.mIds.empty())
        Kind.mFirst = FormatText("\"%s\" %04X ", Object.c_str(), Id) + What;
    Kind.mIds.insert(Id);
}

std::string cComplaints::Text() const
{
    constexpr int MOST_RUNS = 12;

    std::string Text;
    for (const auto &[Name, Kind] : mKinds) {
        Text += Kind.mFirst + "; of its kind:";
        int Runs = 0;
        for (const UWORD Id : Kind.mIds) {
            // A run begins where the Id before is absent and ends where the next one is. Ids 4001,
            // 4002, 4003 and 4007 read " 4001-4003 4007": 4002 prints nothing, having neighbours
            // on both sides.
            const bool Begins = !Kind.mIds.contains(UWORD(Id - 1));
            // The thirteenth run is cut short to dots and the highest Id, which keeps the line
            // readable and still shows how far the complaints reach.
            if (Begins && ++Runs > MOST_RUNS) {
                Text += FormatText(" ... %04X", *Kind.mIds.rbegin());
                break;
            }
            if (Begins || !Kind.mIds.contains(UWORD(Id + 1)))
                Text += FormatText(Begins ? " %04X" : "-%04X", Id);
        }
        Text += '\n';
    }
    return Text;
}

std::string cComplaints::Hex(const std::string &Data)
{
    constexpr int MOST_BYTES = 32;

    // At most 64 digits. Long values that differ only behind the first 32 bytes look the same in a
    // complaint.
    return QByteArray::fromStdString(Data).left(MOST_BYTES).toHex().toStdString();
}
