/*
 * Runs a wall controller with screens: its rotaries or faders, layers, brightness and the widgets
 * that label its keys. Messages are tried as a setting, then as a movement of a control, and what
 * remains goes to the base, which also runs the connection. Each control has a function object
 * made from its setting in the current layer, and these are made anew when the layer, the setting
 * or the mixer configuration changes. Level, auto-dim and settings live in the slot's storage
 * block, the rest in this object.
 */
#include "IPCtlrManager.h"

#include "model/controllers/MixTarget.h"
#include "model/scenes/EnginebaySceneHeaderGetter.h"

using namespace nLCDScreen;
using namespace nWallControllers;

namespace {

constexpr UBYTE STATUS_VERSION = 2;
constexpr UBYTE VERSION_WITHOUT_AUTO_DIM = 1;

// Levels run from 0 to 9 and are sent times 128: level 1 as 128, level 9 as 1152. The dimmed value
// of 50 lies below level 1.
constexpr UWORD BRIGHTEST_LEVEL = 9;
constexpr UWORD BRIGHTNESS_PER_LEVEL = 128;
constexpr UWORD DIMMED_BRIGHTNESS = 50;
constexpr int TICKS_UNTIL_DIMMING = 500;

constexpr std::size_t LETTERS_OF_SCENE = 10;

// The controller's objects.
constexpr sBlock MULTI_SWITCH{"IP Controller Multi CC Switch "};
constexpr sBlock LATCHING_CONTROL{"IP Controller Latching Switch Control "};
constexpr sBlock CONTINUOUS_CONTROLLER{"IP Controller Continuous Ctlr "};
constexpr UWORD ITS_RANGE = 0x1002;
constexpr sBlock LCD_SCREEN{"IP Controller LCD Screen "};

} // namespace

// The block is handed out piece by piece in the order in which the members are declared, so moving
// a member that takes from it moves its place in the storage.
cIPCtlrManager::cIPCtlrManager(const sSlot &Slot, const sUnit &Unit, const cEnginebaySceneHeaderGetter &SceneHeaders)
    : cIPCtlrManagerBase(Slot, Unit, {0x362D, 0x732B},
                         {.mParameters = {}, .mLabel = {}, .mLEDReplaced = [this](int LED) { SetupScreen(LED); }}),
      mConfiguration(Unit.mConfiguration), mSceneHeaders(SceneHeaders), mBrightnessLevel(*mBlock.Take<UWORD>()),
      mAutoDim(*mBlock.Take<bool>()), mSettings(mBlock.Take<tSetting>(Layers() * Controls())), mControls(Controls())
{
    using enum sIPControllersSceneSafeRecallFilter::eEntry;
    // Indexed by the slot's type, it gives the first recall flag of that model; the slot's index
    // is added to it.
    constexpr int FIRST_OF_MODEL[] = {eRemo6, eRemo8, eRemo1};
    static_assert(std::size(FIRST_OF_MODEL) == std::size(MODELS) - 1, "all but the GPIO box");
    SetRecallFlag(Unit.mFollowers.mRecall.mFilter.mIPControllers[FIRST_OF_MODEL[Slot.mType] + SlotIndex()]);
    const std::span Settings(mSettings, Layers() * Controls());
    for (tSetting &Setting : Settings)
        MendFlags(Setting.mMinusInfinityAtMinimum, Setting.mAudioTaper, Setting.mShowValuesOnDisplay);
    // The screens are there before Start, because an LED that is replaced gets drawn on one of
    // them.
    for (int Screen = 0; Screen < Screens(); ++Screen)
        mScreens.emplace_back(Model().ScreenName(SlotIndex(), Screen));
    Start([&] {
        mBrightnessLevel = BRIGHTEST_LEVEL;
        std::ranges::fill(Settings, tSetting());
    });
    // Brings a stored level back into 0 to 9, the range that the brightness key steps through.
    mBrightnessLevel = std::min(mBrightnessLevel, BRIGHTEST_LEVEL);
    // Comes last, since the functions are made from the settings that Start may have filled in.
    CreateControls();
}

// Called when the controller has given its last answer. The base links keys and LEDs first, then
// come the objects that are found on controllers with screens.
void cIPCtlrManager::CreateAssignments()
{
    cIPCtlrManagerBase::CreateAssignments();
    const sWallControllerManager &Of = Model();
    // Both ways, because the manager can also end a shift: CancelChoice sends false to the
    // controller.
    for (int Screen = 0; Screen < Of.mShifts.mCount; ++Screen)
        Link(Own(Of.mShifts[Screen].mId), OnController(MULTI_SWITCH.Name(Screen)), {.mSync = true, .mBothWays = true});
    for (int Screen = 0; Screen < Of.mLatches.mCount; ++Screen)
        Link(Own(Of.mLatches[Screen].mId), OnController(LATCHING_CONTROL.Name(Screen)), {.mSync = true});
    for (int Control = 0; Control < Controls(); ++Control) {
        const std::string Object = CONTINUOUS_CONTROLLER.Name(Control);
        // The range is queued before the value that belongs to it.
        Link(Own(Of.mRanges[Control].mId), OnController(Object, ITS_RANGE), {.mSync = true});
        Link(Own(Of.mValues[Control].mId), OnController(Object), {.mSync = true, .mBothWays = true});
    }
    for (int Screen = 0; Screen < Screens(); ++Screen) {
        // One link for each parameter of the screen, from PARAMETER_BASE up to but not including
        // END_OF_PARAMETERS.
        for (UWORD Parameter = PARAMETER_BASE; Parameter < END_OF_PARAMETERS; ++Parameter)
            Link({mScreens[Screen].GetName(), Parameter}, OnController(LCD_SCREEN.Name(Screen), Parameter),
                 {.mSync = IsSynced(Parameter)});
    }
    Link(Own(BRIGHTNESS.mId), OnController("IP Controller Brightness Object"), {.mSync = true});
    if (mSlot.mType != MANAGER_REMO_1)
        Link(OnController("IP Controller Brightness Switch"), Own(BRIGHTNESS_KEY.mId));
}

// A handled control and a message for a key state, press or release, restart the wait for dimming.
// Edited settings don't, apart from auto-dim itself. LED states are shown on the screen and still
// go on to the base.
void cIPCtlrManager::EntrypointMessage(cZuNetMessage &Message)
{
    if (HandleSetting(Message))
        return;
    if (HandleControl(Message)) {
        mIdleTicks = 0;
        return;
    }
    UBYTE Colour = LED_OFF;
    if (Model().mKeys.KeyStates().IndexOf(Message.mMethod))
        mIdleTicks = 0;
    else if (const auto LED = Model().mKeys.LEDStates().IndexOf(Message.mMethod);
             LED && SideOf(*LED) && Message.GetValues(Colour))
        mScreens[*LED % Screens()].SetWidgetState(*SideOf(*LED), Colour != LED_OFF);
    cIPCtlrManagerBase::EntrypointMessage(Message);
}

/// False for what is not the layer, auto-dim or the setting of a control.
bool cIPCtlrManager::HandleSetting(const cZuNetMessage &Message)
{
    if (Message.mMethod == nSoftControls::LAYER.mId) {
        // An unreadable message or a layer that the bank refuses counts as handled, but changes
        // nothing and is not passed on to others.
        if (UBYTE Layer = 0; !Message.GetValues(Layer) || !mBank.SetLayer(Layer))
            return true;
        CreateControls();
    } else if (Message.mMethod == AUTO_DIM.mId) {
        bool AutoDim = false;
        if (!Message.GetValues(AutoDim))
            return true;
        SetAutoDim(AutoDim);
    } else if (const auto Cell = Model().mContinuousSettings.CellOf(Message.mMethod)) {
        tSetting Setting;
        if (!Message.GetValues(Setting))
            return true;
        // The result doesn't matter here: others hear of the setting even if it is the one that
        // the control has.
        NewContinuousControllerSetting(Cell->mRow, Cell->mColumn, Setting);
    } else {
        return false;
    }
    // Reached after a setting has been taken over, so that other followers learn of it, too.
    InformOtherObjects(Message);
    return true;
}

/// False for what is not a hand on a rotary, a fader or the brightness key.
bool cIPCtlrManager::HandleControl(const cZuNetMessage &Message)
{
    bool IsDown = false;
    if (Message.mMethod == BRIGHTNESS_KEY.mId) {
        // Presses step the level, and after 9 comes 0: (9 + 1) % 10. A release is handled without
        // effect, which still restarts the wait for dimming.
        if (Message.GetValues(IsDown) && IsDown) {
            mBrightnessLevel = (mBrightnessLevel + 1) % (BRIGHTEST_LEVEL + 1);
            ShowBrightness(Brightness());
        }
    } else if (const auto Screen = Model().mShifts.IndexOf(Message.mMethod)) {
        if (Message.GetValues(IsDown)) {
            // Remembered, so that the shift can be ended if this connection is lost before the
            // release arrives.
            mScreens[*Screen].mShiftedOver = Message.mConnectionId;
            Shift(*Screen, IsDown, false);
            InformOtherObjects(Message);
        }
    } else if (const auto Index = Model().mValues.IndexOf(Message.mMethod)) {
        sControl &Control = mControls[*Index];
        if (!Message.GetValues(Control.mValue))
            return true;
        // Others get the raw value before the function runs. What the function sets in reply is
        // sent after it and so is the last word.
        InformOtherObjects(Message);
        if (Control.mFunction)
            Control.mFunction->ContinuousControllerValueChanged(Control.mValue);
    } else {
        return false;
    }
    return true;
}

// Answers a newcomer with the present state, so each method that changes a value has to store it
// as well as send it.
void cIPCtlrManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Answer = [&](const auto &...Values) { SendValues(ConnectionId, Handle, DestinationMethod, Values...); };
    if (SourceMethod == BRIGHTNESS.mId) {
        // The answer is the full brightness even while the others are dimmed. With the count back
        // at 0, the next tick of auto-dim ends dimming for the others as well.
        Answer(Brightness(), Brightness(), Brightness());
        mIdleTicks = 0;
    } else if (SourceMethod == nSoftControls::LAYER.mId) {
        Answer(UBYTE(mBank.GetLayer()));
    } else if (SourceMethod == AUTO_DIM.mId) {
        Answer(mAutoDim);
    } else if (const auto Cell = Model().mContinuousSettings.CellOf(SourceMethod)) {
        Answer(SettingAt(Cell->mRow, Cell->mColumn));
    } else if (const auto OfValue = Model().mValues.IndexOf(SourceMethod)) {
        Answer(mControls[*OfValue].mValue);
    } else if (const auto OfRange = Model().mRanges.IndexOf(SourceMethod)) {
        Answer(mControls[*OfRange].mRange);
    } else if (const auto OfShift = Model().mShifts.IndexOf(SourceMethod)) {
        Answer(mScreens[*OfShift].mShifted);
    } else if (const auto OfLatch = Model().mLatches.IndexOf(SourceMethod)) {
        Answer(Latches(*OfLatch));
    } else {
        cIPCtlrManagerBase::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}

void cIPCtlrManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cIPCtlrManagerBase::ConnectionTerminated(ConnectionId, LostComms);
    // A rotary that is held down will never be released.
    for (int Screen = 0; Screen < Screens(); ++Screen) {
        // A shift that came over another connection stays as it is.
        if (mScreens[Screen].mShifted && mScreens[Screen].mShiftedOver == ConnectionId)
            CancelChoice(Screen);
    }
}

// The functions were made from the configuration, so they are made anew from the changed one.
void cIPCtlrManager::NewMixerConfiguration(const cMixerConfigurationBase &Configuration)
{
    cIPCtlrManagerBase::NewMixerConfiguration(Configuration);
    CreateControls();
}

/// False when it is the setting that the control has.
bool cIPCtlrManager::NewContinuousControllerSetting(int Layer, int Control, const tSetting &Setting)
{
    if (std::exchange(SettingAt(Layer, Control), Setting) == Setting)
        return false;
    // A setting of another layer is just stored; its function is made when that layer is chosen.
    if (Layer == mBank.GetLayer())
        CreateControlsOf(Control % Screens());
    return true;
}

void cIPCtlrManager::CreateControls()
{
    for (int Screen = 0; Screen < Screens(); ++Screen)
        CreateControlsOf(Screen);
}

/// Both together: the screen keeps nothing of a setting that has gone.
void cIPCtlrManager::CreateControlsOf(int Screen)
{
    // Done while the old functions still exist, so that they hear that the choice was cancelled.
    if (mScreens[Screen].mShifted)
        CancelChoice(Screen);
    // The controls of a screen are Screens() apart: with 6 screens and 12 controls, screen 2 has
    // controls 2 and 8.
    for (int Index = Screen; Index < Controls(); Index += Screens()) {
        const std::string Name = Model().Label(SlotIndex()) + sBlock{" Continuous Controller Manager "}.Name(Index);
        // Destroys the old function before the new one is made, as both go by the same name. Value
        // and range fall back to their defaults.
        mControls[Index] = {};
        mControls[Index].mFunction =
            cIPCtlrSoftCCSettingManager::Create({Name, *this, Index, mScreens[Screen], Index >= Screens()},
                                                SettingAt(mBank.GetLayer(), Index), mConfiguration);
    }
    // Whether the switch latches depends on the setting that was just replaced or on the new
    // layer, so it is told again.
    if (Screen < Model().mLatches.mCount)
        InformEverybody(Model().mLatches[Screen].mId, Latches(Screen));
}

bool cIPCtlrManager::Latches(int Screen) const
{
    // Looks at the screen's control in the second row: with 6 screens, screen 2 asks control 8.
    // The switch latches if that control has a function.
    return SettingAt(mBank.GetLayer(), Screens() + Screen).mFunction != eIPCtlrContinuousControllerFunction::eUnused;
}

void cIPCtlrManager::Shift(int Screen, bool Shifted, bool Cancelled)
{
    mScreens[Screen].mShifted = Shifted;
    for (int Index = Screen; Index < Controls(); Index += Screens()) {
        // The function can be null, when Create has found nothing to work with.
        if (const auto &Function = mControls[Index].mFunction)
            Function->RotarySwitchStateChanged(Shifted, Cancelled);
    }
}

// Takes the index of a control and redraws the functions that share its screen, in rising order.
void cIPCtlrManager::ShowControls(int Control)
{
    for (int Index = Control % Screens(); Index < Controls(); Index += Screens()) {
        if (const auto &Function = mControls[Index].mFunction)
            Function->Show();
    }
}

// Accepts a control or a screen, as the remainder is the same screen. The controller is told that
// the rotary is up, and the functions learn that this was no real release.
void cIPCtlrManager::CancelChoice(int Control)
{
    InformEverybody(Model().mShifts[Control % Screens()].mId, false);
    Shift(Control % Screens(), false, true);
}

// For values that come from the function. It is stored and sent but not handed back to the
// function, which would otherwise answer itself.
void cIPCtlrManager::SetContinuousControllerValue(int Control, UWORD Value)
{
    mControls[Control].mValue = Value;
    InformEverybody(Model().mValues[Control].mId, Value);
}

void cIPCtlrManager::SetContinuousControllerRange(int Control, const sLevelRange &Range)
{
    mControls[Control].mRange = Range;
    InformEverybody(Model().mRanges[Control].mId, Range);
}

std::string cIPCtlrManager::SceneName(int Scene) const
{
    // A scene without a header gives an empty name.
    const cSceneHeader *Header = mSceneHeaders.GetSceneHeader(UWORD(Scene));
    return Header ? Header->mName : "";
}

std::optional<eParameter> cIPCtlrManager::SideOf(int LED) const
{
    // LEDs beyond two rows, or beyond the keys of the model, have no widget. With 6 screens, 0 to
    // 5 are north, 6 to 11 south.
    if (LED >= std::min(2 * Screens(), Model().mKeys.mKeys))
        return {};
    return LED < Screens() ? NORTH_WIDGET : SOUTH_WIDGET;
}

// Draws the widget for an LED from its setting in the current layer. Functions that have no branch
// here leave the side empty, which also wipes what was there before.
void cIPCtlrManager::SetupScreen(int LED)
{
    const auto Side = SideOf(LED);
    if (!Side)
        return;
    const cSoftControlSetting &Setting = mBank.GetSetting({sSoftControlPlace::LED, LED, mBank.GetLayer()});
    const auto Button = [&](const std::string &Text, eLCDButtonImages Image) {
        return sWidget{.mType = LCD_BUTTON, .mText = Text, .mOnImage = Image, .mIsOn = mBank.GetLEDState(LED) != 0};
    };
    sWidget Widget;
    // Asks for the control itself and not just its setting: without a working control the side
    // stays empty.
    if (!mBank.GetLED(LED) || mBank.GetLED(LED)->IsUnused())
        Widget = {};
    else if (sMixFunction::Of(Setting.mFunction))
        Widget = Setting.mMute.mInvert ? Button("On", LCD_GREEN) : Button("Mute", LCD_RED);
    else if (Setting.mFunction == cSoftControlSetting::eSceneRecall)
        Widget = Button(CutText(SceneName(Setting.mSceneRecall.mScene), LETTERS_OF_SCENE), LCD_GREEN);
    else if (Setting.mFunction == cSoftControlSetting::ePaging)
        Widget = Button("Page", LCD_GREEN);
    mScreens[LED % Screens()].SetWidget(*Side, Widget);
}

// Restores both sides of the control's screen. SetupScreen does nothing for an LED that has no
// side.
void cIPCtlrManager::ShowWidgets(int Control)
{
    SetupScreen(Control % Screens());
    SetupScreen(Control % Screens() + Screens());
}

void cIPCtlrManager::NewSceneHeader(UWORD Scene)
{
    // Ends at the first LED without a side. Other layers need no care, since their names are
    // looked up when their LEDs are drawn.
    for (int LED = 0; SideOf(LED); ++LED) {
        const cSoftControlSetting &Setting = mBank.GetSetting({sSoftControlPlace::LED, LED, mBank.GetLayer()});
        if (Setting.mFunction == cSoftControlSetting::eSceneRecall && Setting.mSceneRecall.mScene == Scene)
            SetupScreen(LED);
    }
}

UWORD cIPCtlrManager::Brightness() const
{
    return mBrightnessLevel * BRIGHTNESS_PER_LEVEL;
}

// Sends without storing, so that dimming leaves the chosen level untouched.
void cIPCtlrManager::ShowBrightness(UWORD Brightness)
{
    InformEverybody(BRIGHTNESS.mId, Brightness, Brightness, Brightness);
}

void cIPCtlrManager::SetAutoDim(bool AutoDim)
{
    mAutoDim = AutoDim;
    mIdleTicks = 0;
    // If the screens are dimmed now, they light up at once, whichever way the switch went.
    if (std::exchange(mDimmed, false))
        ShowBrightness(Brightness());
}

// Counts up to 500 ticks without use and dims on the one after. The count stays there until a
// method sets it to 0, and the next tick then restores the brightness.
void cIPCtlrManager::ActionTick()
{
    cIPCtlrManagerBase::ActionTick();
    if (!mAutoDim)
        return;
    if (mIdleTicks < TICKS_UNTIL_DIMMING) {
        ++mIdleTicks;
        if (std::exchange(mDimmed, false))
            ShowBrightness(Brightness());
    } else if (!std::exchange(mDimmed, true) && mBrightnessLevel != 0) {
        ShowBrightness(DIMMED_BRIGHTNESS);
    }
}

// SetStatus reads in this same order: version, level, auto-dim, then for each layer its keys and
// its controls. A change here needs a new version there.
void cIPCtlrManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION, mBrightnessLevel, mAutoDim);
    for (int Layer = 0; Layer < Layers(); ++Layer) {
        mBank.WriteLayer(Status, Layer);
        Status.Field(std::span(&SettingAt(Layer, 0), Controls()));
    }
}

void cIPCtlrManager::SetStatus(const cZuNetMessage &Status, bool)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0;
    UWORD Level = 0;
    // Starts with the present value, which a status of version 1 leaves as it is.
    bool AutoDim = mAutoDim;
    Reader.Field(Version, Level);
    if (Version == STATUS_VERSION)
        Reader.Field(AutoDim);
    else if (Version != VERSION_WITHOUT_AUTO_DIM)
        return ERR_TRACE("Version number mismatch, Version  = %d", Version);

    // Everything is read into copies first. A damaged status is given up before anything has
    // changed.
    std::vector<cSoftControlBank::tSettings> OfKeys;
    std::vector<tSetting> OfControls(Layers() * Controls());
    for (int Layer = 0; Layer < Layers(); ++Layer) {
        OfKeys.push_back(mBank.ReadLayer(Reader));
        Reader.Field(std::span(&OfControls[Layer * Controls()], Controls()));
    }
    if (!Reader.Complete())
        return ERR_TRACE("Damaged soft control setting for \"%s\"", GetName());

    // Set before auto-dim, because SetAutoDim may show the brightness and should show the new one.
    mBrightnessLevel = std::min(Level, BRIGHTEST_LEVEL);
    if (AutoDim != mAutoDim) {
        SetAutoDim(AutoDim);
        InformEverybody(AUTO_DIM.mId, mAutoDim);
    }
    // Dimmed screens stay dimmed and get the new level when they are used again.
    if (!mDimmed)
        ShowBrightness(Brightness());
    for (int Layer = 0; Layer < Layers(); ++Layer) {
        mBank.ApplyLayer(Layer, OfKeys[Layer]);
        for (int Control = 0; Control < Controls(); ++Control) {
            // Settings that are the same are neither rebuilt nor sent.
            if (NewContinuousControllerSetting(Layer, Control, OfControls[Layer * Controls() + Control]))
                InformEverybody(Model().mContinuousSettings[Layer][Control].mId, SettingAt(Layer, Control));
        }
    }
    // No key leads out of an empty layer.
    const auto IsUnused = [](const tSetting &Setting) {
        return Setting.mFunction == eIPCtlrContinuousControllerFunction::eUnused;
    };
    // Sent as a message, so that it takes the way of an ordinary change of layer:
    // EntrypointMessage makes the controls anew and informs the others.
    if (mBank.GetLayer() != 0 && mBank.IsLayerEmpty() &&
        std::ranges::all_of(std::span(&SettingAt(mBank.GetLayer(), 0), Controls()), IsUnused))
        SendToMyself(nSoftControls::LAYER.mId, UBYTE(0));
}
