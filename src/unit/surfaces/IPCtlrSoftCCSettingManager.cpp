/*
 * Connects one continuous control of a wall controller to what it is set up to do, and draws the
 * result on the controller's screen. Create picks the class by the setting's function and by what
 * the mixer configuration has. A turn arrives in ContinuousControllerValueChanged; a level is sent
 * out at once over a link, while a source or scene is only pointed at until the shift ends without
 * a cancel. Changes from the mixer arrive in EntrypointMessage and move the control through its
 * owner. Two controls can share a screen, so mIsSecond and mShifted decide which of them draws.
 */
#include "IPCtlrSoftCCSettingManager.h"

#include "SourceList.h"
#include "ZerodBInput.h"

#include "base/FaderLookup.h"
#include "base/FormatText.h"
#include "model/controllers/MixTarget.h"
#include "model/protocol/Scenes.h"
#include "model/protocol/WallControllers.h"

using namespace nLCDScreen;
using enum eIPCtlrContinuousControllerFunction;

namespace {

using tSetting = cIPCtlrContinuousControllerSetting;

// cSourceList is set up with SOURCES, and no other parameter here uses the ids between that and
// SCENE. END must stay last, as END - VALUE is the number of parameters given to cNetObject.
enum eOwnParameter : UWORD { VALUE = PARAMETER_BASE, SOURCES, SCENE = 4138, NAME, COLOUR, METER, END };

constexpr UBYTE TOP_POSITION = nWallControllers::TOP_OF_TAPER;

// Empty for a function that is not a level, which sends Create on to the other classes.
std::optional<sMixTarget> TargetOf(const tSetting &Setting)
{
    constexpr std::pair<eIPCtlrContinuousControllerFunction, sMixTarget::eKind> LEVELS[] = {
        {eInputLevel, sMixTarget::INPUT},
        {eZoneLevel, sMixTarget::ZONE},
        {eGroupLevel, sMixTarget::GROUP},
        {eInputCrosspointLevel, sMixTarget::INPUT_CROSSPOINT},
        {eZoneCrosspointLevel, sMixTarget::ZONE_CROSSPOINT},
    };
    for (const auto &[Function, Kind] : LEVELS) {
        if (Function == Setting.mFunction)
            return sMixTarget{Kind, Setting.mChannelA, Setting.mChannelB};
    }
    return {};
}

/// How far up the screen a value is drawn.
UBYTE PositionOf(int Value, int Bottom, int Top)
{
    // Clamping first keeps the result within 0 to TOP_POSITION, so it fits the cast. In a range of
    // -100 to 0, a value of -50 gives half of TOP_POSITION. Bottom and Top must differ, or this
    // divides by zero.
    return UBYTE((std::clamp(Value, Bottom, Top) - Bottom) * TOP_POSITION / (Top - Bottom));
}

std::string TextOfGain(UWORD Word)
{
    // The word 0 stands for minus infinity. The text is as wide as the numbers below, five
    // characters.
    if (Word == 0)
        return "-Inf ";
    // A gain of 640 becomes 6400 / 256 = 25 tenths, shown as 2.5. One tenth either way is shown as
    // 0.0: a gain of 26 gives 1 and so 0.0, while 52 gives 2 and so 0.2.
    const int Tenths = UWORDToGain(Word) * 10 / 256;
    return FormatText("%5.1f", std::abs(Tenths) <= 1 ? 0.0 : Tenths / 10.0);
}

/// Rests at the bottom.
class cUnusedControl : public cIPCtlrSoftCCSettingManager {
public:
    cUnusedControl(const sControl &Control, const tSetting &Setting)
        : cIPCtlrSoftCCSettingManager(Control, Setting, false)
    {
        mOwner.SetContinuousControllerRange(mIndex, RangeOfSetting());
        QueueLink({cZerodBInput::NAME, cZerodBInput::ZERO}, Own(VALUE), {.mSync = true});
    }

    // Turning sends nothing; the position follows only what arrives at VALUE.
    void ContinuousControllerValueChanged(UWORD) override { }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (UWORD Value = 0; Message.mMethod != VALUE)
            cNetObject::EntrypointMessage(Message);
        else if (Message.GetValues(Value))
            mOwner.SetContinuousControllerValue(mIndex, Value);
    }

    void Show() override
    {
        // True for the first control at rest and for the second while shifted, so only the one in
        // charge of the line clears it.
        if (mShifted == mIsSecond)
            mScreen.SetText(MID_TEXT_2, "");
    }
};

/// A fader or crosspoint of the mixer.
class cLevelControl : public cIPCtlrSoftCCSettingManager {
public:
    cLevelControl(const sControl &Control, const tSetting &Setting, const sMixTarget &Target)
        : cIPCtlrSoftCCSettingManager(Control, Setting, Setting.mShowValuesOnDisplay)
    {
        // With an audio taper the control counts positions, which mLaw turns into gains. Without
        // one its values are the gain words themselves.
        mOwner.SetContinuousControllerRange(mIndex, Setting.mAudioTaper ? sLevelRange{0, TOP_POSITION, false}
                                                                        : RangeOfSetting());
        QueueLink({Target.Object(), Target.Level().mId}, Own(VALUE), {.mSync = true, .mBothWays = true});
        if (!mIsSecond)
            LinkScreen(Target);
    }

    void ContinuousControllerValueChanged(UWORD Value) override
    {
        // The limit comes before the cast, since a Value of 256 would otherwise wrap round to 0.
        const UWORD Gain = mSetting.mAudioTaper ? mLaw.GetValue(UBYTE(std::min<UWORD>(Value, TOP_POSITION))) : Value;
        InformEverybody(VALUE, Gain);
        DrawFader(Gain);
        if (!mSetting.mShowValuesOnDisplay)
            return;
        mScreen.SetText(MID_TEXT_2, TextOfGain(Gain));
        // Each turn starts the time again, so the value stays in place of the name until the
        // control has been left alone.
        mTicksOfValue = TICKS_OF_VALUE;
    }

    void ActionTick() override
    {
        // The count also runs out while shifted, but then the screen is left as it is.
        if (mTicksOfValue > 0 && --mTicksOfValue == 0 && !mShifted)
            mOwner.ShowControls(mIndex);
    }

    void Show() override
    {
        if (mIsSecond)
            return;
        mScreen.SetText(MID_TEXT_2, mName);
        mScreen.Set(CHANNEL_COLOUR, mColour);
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        switch (Message.mMethod) {
        case VALUE:
            if (UWORD Gain = 0; Message.GetValues(Gain)) {
                DrawFader(Gain);
                // The reverse of the lookup in ContinuousControllerValueChanged: with a taper the
                // owner expects a position, not a gain.
                mOwner.SetContinuousControllerValue(mIndex, mSetting.mAudioTaper ? mLaw.GetIndex(Gain) : Gain);
            }
            break;
        case NAME:
            // Kept even while shifted, so that the next Show has the latest name.
            mName = Message.GetDataBufferString(0);
            if (!mShifted)
                mOwner.ShowControls(mIndex);
            break;
        case COLOUR:
            if (Message.GetValues(mColour) && !mShifted)
                mOwner.ShowControls(mIndex);
            break;
        case METER:
            // -80 dB and below is drawn at the bottom, 0 dB and above at the top, and -40 dB half
            // way.
            if (GAIN Level = 0; Message.GetValues(Level))
                mScreen.Set(EAST_METER, PositionOf(Level, GainOf(-80), 0));
            break;
        default:
            cNetObject::EntrypointMessage(Message);
        }
    }

private:
    // At the rate by which 500 ticks make ten seconds, this is one and a half.
    static constexpr int TICKS_OF_VALUE = 75;

    void LinkScreen(const sMixTarget &Target)
    {
        const bool HasMeter = Target.mKind == sMixTarget::INPUT || Target.mKind == sMixTarget::ZONE;
        mScreen.Set(EAST_WIDGET_TYPE, HasMeter ? LCD_EAST_FADER_AND_METER : LCD_EAST_FADER);
        // A crosspoint has two channels; its screen takes name and colour from mChannelA.
        const int Channel = Target.mChannelA;
        const sNamesAndColours &Names = Target.Channels().front().Names();
        QueueLink({Names.mObject.mName, Names.mName[Channel].mId}, Own(NAME), {.mSync = true});
        QueueLink({Names.mObject.mName, Names.mColour[Channel].mId}, Own(COLOUR), {.mSync = true});
        if (!HasMeter)
            return;
        const auto &Meters = Target.mKind == sMixTarget::INPUT ? nMetering::INPUT_POST_TRIM : nMetering::MIX_POST_FADER;
        QueueLink({nMetering::OBJECT.mName, Meters[Channel].mId}, Own(METER));
    }

    void DrawFader(UWORD Gain)
    {
        // Minus infinity is the word 0, the lowest there is, so it is clamped to the bottom.
        if (!mIsSecond)
            mScreen.Set(EAST_FADER, PositionOf(Gain, GainWordOf(-59), GainWordOf(10)));
    }

    const cFaderLookup mLaw{TOP_POSITION};
    std::string mName;
    UBYTE mColour = LED_OFF;
    int mTicksOfValue = 0;
};

/// Chooses from a list while the rotary is shifted, and gives up when that is left alone for ten seconds.
class cChoosingControl : public cIPCtlrSoftCCSettingManager {
public:
    void ActionTick() override
    {
        // The derived classes set the count back to zero at every turn and change of shift. A new
        // one must do the same, or its choices are cancelled too early.
        if (mShifted && ++mIdleTicks >= TICKS_OF_CHOICE)
            mOwner.CancelChoice(mIndex);
    }

protected:
    cChoosingControl(const sControl &Control, const tSetting &Setting)
        : cIPCtlrSoftCCSettingManager(Control, Setting, true)
    {
    }

    /// All of the screen but the line of what is chosen.
    void DrawNeighbours(const char *Title, const std::string &Previous, const std::string &Next)
    {
        mScreen.SetWidget(NORTH_WIDGET, {.mText = mShifted ? Title : ""});
        mScreen.SetText(MID_TEXT_1, mShifted ? Previous : "");
        mScreen.SetWidget(SOUTH_WIDGET, {.mText = mShifted ? Next : "", .mAlignment = TEXT_HALIGN_LEFT});
        // Comes after the blanking above, which would otherwise wipe what the owner draws.
        if (!mShifted)
            mOwner.ShowWidgets(mIndex);
    }

    int mIdleTicks = 0;

private:
    static constexpr int TICKS_OF_CHOICE = 500;
};

/// The source of a zone.
class cSourceControl : public cChoosingControl {
public:
    cSourceControl(const sControl &Control, const tSetting &Setting) : cChoosingControl(Control, Setting)
    {
        // Holds until the list reports a count above zero.
        mOwner.SetContinuousControllerRange(mIndex, RangeOfSetting());
        mSources.Link(Setting.mSourceZone);
    }

    void ContinuousControllerValueChanged(UWORD Value) override
    {
        mIdleTicks = 0;
        // Each source covers STEP values in a row: with a STEP of 4, values 8 to 11 all point to
        // source 2.
        Point(Value / STEP);
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        const auto Change = mSources.HandleMessage(Message);
        switch (Change) {
        case cSourceList::eNotMine:
            return cNetObject::EntrypointMessage(Message);
        case cSourceList::eCurrentSource:
            ReturnToCurrentSource();
            break;
        case cSourceList::eCount:
            // The list has changed under the user, so a choice in progress is given up.
            if (mShifted)
                mOwner.CancelChoice(mIndex);
            // Three sources with a STEP of 4 give the range 0 to 11. For an empty list the top
            // would be -1, which wraps to the highest word, so the old range is kept.
            if (mSources.Count() > 0)
                mOwner.SetContinuousControllerRange(mIndex, {0, UWORD(mSources.Count() * STEP - 1), false});
            [[fallthrough]];
        default:
            Point(mPending);
        }
        // Point leaves the middle line alone when there is no source to show at rest, so the old
        // name and colour are cleared here.
        if (Change != cSourceList::eList && IsAtRestWithoutSource())
            LeaveScreen();
    }

    void Show() override { Point(mPending); }

private:
    static constexpr int STEP = nWallControllers::STEP_OF_SOURCES;

    bool IsAtRestWithoutSource() const { return !mShifted && !mSources.Has(mPending); }

    /// Leaves it to the other control, if there is one.
    void LeaveScreen()
    {
        mScreen.SetText(MID_TEXT_2, "");
        mScreen.Set(CHANNEL_COLOUR, LED_OFF);
        mOwner.ShowControls(mIndex);
    }

    void ShiftChanged(bool Cancelled) override
    {
        mIdleTicks = 0;
        if (Cancelled)
            return ReturnToCurrentSource();
        // The end of the shift makes the choice, its start only begins at the current source.
        // Select must come before Point, which overwrites mPending.
        if (!mShifted)
            mSources.Select(mPending);
        Point(mSources.Current());
    }

    void ReturnToCurrentSource()
    {
        // Without a source there is no position to go to, and the control stays where it is.
        // Otherwise it goes to the first value of the source's band: source 3 with a STEP of 4
        // gives 12.
        if (mSources.Current() != nSourceSelector::NO_SOURCE)
            mOwner.SetContinuousControllerValue(mIndex, UWORD(mSources.Current() * STEP));
        Point(mSources.Current());
    }

    void Point(int Source)
    {
        mPending = Source;
        const auto NameOf = [this](int Of) { return mSources.Name(Of).toStdString(); };
        DrawNeighbours("Source Sel", NameOf(Source - 1), NameOf(Source + 1));
        // At rest without a source, the middle line and the colour may be in use by the other
        // control.
        if (IsAtRestWithoutSource())
            return;
        mScreen.SetText(MID_TEXT_2, NameOf(Source));
        mScreen.Set(CHANNEL_COLOUR, mSources.Colour(Source));
    }

    cSourceList mSources{*this, SOURCES};
    int mPending = 0;
};

/// A preset from a range.
class cSceneControl : public cChoosingControl {
public:
    cSceneControl(const sControl &Control, const tSetting &Setting) : cChoosingControl(Control, Setting)
    {
        mOwner.SetContinuousControllerRange(mIndex, RangeOfSetting());
        mOwner.SetContinuousControllerValue(mIndex, Setting.mRangeMinimum);
        // The choice made in ShiftChanged reaches the recall parameter over this link.
        QueueLink(Own(SCENE), {nScenes::OBJECT.mName, P_SCENE_RECALL});
    }

    void ContinuousControllerValueChanged(UWORD Value) override
    {
        mIdleTicks = 0;
        mScene = Value / STEP;
        Show();
    }

    void Show() override
    {
        // The ends of the range have no neighbour on one side, even if further scenes exist.
        DrawNeighbours("Preset Sel", mScene == mFirst ? "" : mOwner.SceneName(mScene - 1),
                       mScene == mLast ? "" : mOwner.SceneName(mScene + 1));
        if (mShifted)
            mScreen.SetText(MID_TEXT_2, mOwner.SceneName(mScene));
    }

private:
    static constexpr int STEP = nWallControllers::STEP_OF_SCENES;

    void ShiftChanged(bool Cancelled) override
    {
        mIdleTicks = 0;
        // Only a shift that ends without a cancel recalls, and only a scene that exists, as the
        // setting's range may reach further. A cancel leaves mScene as it is, so the next choice
        // starts there.
        if (!mShifted && !Cancelled && mScene < NUMBER_OF_SCENES)
            InformEverybody(SCENE, UWORD(mScene));
        Show();
    }

    // The setting's range is in control values, not scenes: with a STEP of 4, a range of 20 to 35
    // means scenes 5 to 8.
    const int mFirst = mSetting.mRangeMinimum / STEP;
    const int mLast = mSetting.mRangeMaximum / STEP;
    int mScene = mFirst;
};

} // namespace

std::unique_ptr<cIPCtlrSoftCCSettingManager>
cIPCtlrSoftCCSettingManager::Create(const sControl &Control, const tSetting &Setting,
                                    const cMixerConfigurationBase &Configuration)
{
    // A level whose target the configuration lacks matches none of the later cases either, and
    // ends as null.
    if (const auto Target = TargetOf(Setting); Target && Target->Exists(Configuration))
        return std::make_unique<cLevelControl>(Control, Setting, *Target);
    // Only the first control clears the screen; the second would wipe what the first shows.
    if (!Control.mIsSecond) {
        Control.mScreen.Set(CHANNEL_COLOUR, LED_OFF);
        Control.mScreen.Set(EAST_WIDGET_TYPE, LCD_EAST_NONE);
        Control.mScreen.SetText(MID_TEXT_2, "");
    }
    if (Setting.mFunction == eUnused)
        return std::make_unique<cUnusedControl>(Control, Setting);
    if (Setting.mFunction == eSceneSelect)
        return std::make_unique<cSceneControl>(Control, Setting);
    if (Setting.mFunction == eZoneControlSource &&
        sMixChannel{sMixChannel::ZONE, Setting.mSourceZone}.Exists(Configuration))
        return std::make_unique<cSourceControl>(Control, Setting);
    // The caller must be ready for null, which also stands for a source control whose zone does
    // not exist.
    return nullptr;
}

// Scan is true for the controls that count ticks: those that choose, and levels that show their
// values.
cIPCtlrSoftCCSettingManager::cIPCtlrSoftCCSettingManager(const sControl &Control, const tSetting &Setting, bool Scan)
    : cNetObject(Control.mName, Setting.mFunction == eUnused ? 0 : END - VALUE, Scan), mOwner(Control.mOwner),
      mIndex(Control.mIndex), mScreen(Control.mScreen), mIsSecond(Control.mIsSecond), mSetting(Setting)
{
}

void cIPCtlrSoftCCSettingManager::RotarySwitchStateChanged(bool Shifted, bool Cancelled)
{
    // mShifted is new before ShiftChanged runs, which reads it to tell start from end. A repeated
    // state is ignored, even with Cancelled set.
    if (std::exchange(mShifted, Shifted) != Shifted)
        ShiftChanged(Cancelled);
}

sLevelRange cIPCtlrSoftCCSettingManager::RangeOfSetting() const
{
    return {mSetting.mRangeMinimum, mSetting.mRangeMaximum, mSetting.mMinusInfinityAtMinimum};
}
