/*
 * Tests the settings that turn contacts, panel keys, level sensing and MIDI into actions on the
 * mixer, the presets and the audio player. Most tests write a setting to the GPIO manager, move
 * KEY by hand with Set() or Tap(), let time pass with Tick(), and then read the target parameter
 * and the LED. A few stop the unit first and put a recording object under the name of one of its
 * managers, so that the raw messages of a control can be compared. Settings outlive Stop() and
 * Start(), and several tests depend on that.
 */
#include "SurfacesTest.h"

#include "base/FormatText.h"
#include "model/protocol/Scenes.h"
#include "unit/scenes/SceneObjects.h"
#include "unit/surfaces/SoftControlManager.h"

#include <QNetworkDatagram>
#include <QUdpSocket>

#include <random>

using testing::ElementsAre;

namespace {

class SoftControls : public cSurfacesTest {
protected:
    static constexpr const char *GPIO = "GPIO Manager";
    // Two contacts have neighbouring parameters in each group: 4096 and 4097 are the keys, 4098
    // and 4099 their LEDs, and the settings follow in the same pairs.
    static constexpr sValue KEY{GPIO, 4096}, LED{GPIO, 4098};
    static constexpr sValue ON_PRESS{GPIO, 4100}, ON_RELEASE{GPIO, 4102}, ON_LED{GPIO, 4104};
    static constexpr const char *SENSING = "level Sensing Soft Switch Manager";

    static sValue InputMute(int Input) { return {"Mixer", UWORD(0x7080 + Input)}; }
    // Each input has a row of 64 zones, so SendMute(2, 3) is 0x4083.
    static sValue SendMute(int Input, int Zone) { return {"Mixer", UWORD(0x4000 + Input * 64 + Zone)}; }

    SoftControls() { Link({LED.mParameter, 0x1001, GPIO, "Client"}); }

    // Reads the latest colour sent over the link made in the constructor, so at least one must
    // have arrived. A test that restarts the unit has to make the link again before it calls this.
    int Colour() { return mClient.Received(0x1001).back().at(0); }

    /// As the metering repeater would tell it to the first level-sensing control.
    void Measure(int dB, int Times = 1)
    {
        while (Times-- > 0)
            Send("Level Sensing Mgr Soft LED 01 - Type = 08", 4097, GainOf(dB));
    }
};

TEST_F(SoftControls, EveryFunctionWorksItsTargetAndShowsOnItsLED)
{
    // Marks the level functions, which are not tried on an LED. Such a case starts its target at
    // 0x8000, where one tap moves it by 0x100, and expects the LED to be dark.
    constexpr int NO_LED = -1;
    // In a mute setting the third byte chooses toggle (0), mute (1) or open (2), and the last byte
    // turns the LED round. {1, 1, 2, 3, 0, 1} opens input 3 and shows colour 2 because it is open,
    // while {2, 1, 1, 2, 0, 1} mutes and stays dark. The second case starts from the mute that the
    // first one leaves behind.
    const struct {
        tBytes mSetting;
        sValue mTarget;
        int mAfterPress;
        int mColour = NO_LED;
    } Cases[] = {
        {{1, 1, 0, 3, 0, 0}, {"Mixer", 0x7083}, 1, 1},
        {{1, 1, 2, 3, 0, 1}, {"Mixer", 0x7083}, 0, 2},
        {{2, 1, 1, 2, 0, 0}, {"Mixer", 0x71C2}, 1, 1},
        {{2, 1, 1, 2, 0, 1}, {"Mixer", 0x71C2}, 1, 0},
        {{7, 1, 0, 31, 0, 0}, {"Mixer", 0x72DF}, 1, 1},
        {{9, 1, 1, 2, 3, 0}, {"Mixer", 0x4083}, 1, 1},
        {{10, 1, 1, 1, 2, 0}, {"Mix Mixer", 0x4042}, 1, 1},
        {Level(11, 4), {"Mixer", 0x7004}, 0x8100},
        {Level(12, 4), {"Mixer", 0x7004}, 0x7F00},
        {Level(13, 1), {"Mixer", 0x7101}, 0x8100},
        {Level(14, 1), {"Mixer", 0x7101}, 0x7F00},
        {Level(15, 5), {"Mixer", 0x7285}, 0x8100},
        {Level(16, 5), {"Mixer", 0x7285}, 0x7F00},
        {Level(17, 1, 2), {"Mixer", 0x2042}, 0x8100},
        {Level(18, 1, 2), {"Mixer", 0x2042}, 0x7F00},
        {Level(19, 1, 2), {"Mix Mixer", 0x2042}, 0x8100},
        {Level(20, 1, 2), {"Mix Mixer", 0x2042}, 0x7F00},
        {Level(24, 4), {"Mixer", 0x7004}, 0x8000},
        {Paging(2, {1, 3}), {"Mixer", 0x4083}, 0, 2},
        {{3, 1, 0, 12}, {"Unit Scene Manager", 0x1005}, 12, 2},
        {{22, 1, 6}, KEY, 0, 6},
        {{5, 1, 1}, {GPIO, 4101}, 0, 0},
    };
    for (const auto &Case : Cases) {
        SCOPED_TRACE(testing::PrintToString(Case.mSetting));
        if (Case.mColour == NO_LED)
            Set(Case.mTarget, {0x80, 0});
        Set(ON_PRESS, Case.mSetting);
        Set(ON_LED, Case.mColour == NO_LED ? tBytes{0} : Case.mSetting);
        // The preset must exist before its key is tapped, as an empty one would not be recalled.
        if (Case.mSetting[0] == 3)
            Send("Unit Scene Manager", M_SCENE_STORE, UWORD(12));
        Tap(KEY);
        // A recall needs some ticks until its result can be read; the other functions are done by
        // then as well.
        Tick(5);
        EXPECT_EQ(Number(Case.mTarget), Case.mAfterPress);
        EXPECT_EQ(Colour(), std::max(Case.mColour, 0));
        EXPECT_EQ(Number(LED), Case.mColour > 0);
    }
}

TEST_F(SoftControls, AContactMutesItsInputAndLightsItsOutputAlsoAfterARestart)
{
    Set(ON_PRESS, {1, 1, 0, 1, 0, 0});
    Set(ON_LED, {1, 1, 0, 1, 0, 0});
    // The settings are in place before the unit stops, so the switch and the LED tested below are
    // the ones the unit makes from its storage at the start.
    Stop();
    Start(nZemUnitType::ZEM_32_TINDLE);
    mBoard->mInputs[0] = true;
    Tick(3);
    EXPECT_EQ(Number(InputMute(1)), 1);
    EXPECT_TRUE(mBoard->mOutputs[10]);
    Set(InputMute(1), {0});
    EXPECT_FALSE(mBoard->mOutputs[10]);
    Tap(KEY);
    // The contact has muted the input and somebody has opened it since. A switch that remembered
    // its own last state would now open it once more and leave 0.
    EXPECT_EQ(Number(InputMute(1)), 1) << "it toggles from the mixer's value";
}

TEST_F(SoftControls, TheOutputOfAPresetGoesOffWhenItsRecallIsUndone)
{
    constexpr const char *SCENES = "Unit Scene Manager";
    Set(ON_LED, {3, 1, 0, 12});
    Send(SCENES, M_SCENE_STORE, UWORD(12));
    Tick(5);
    Set({SCENES, 4096}, {0, 12});
    Tick(5);
    EXPECT_TRUE(mBoard->mOutputs[10]);
    Send(SCENES, M_SCENE_UNDO_RECALL);
    Tick(5);
    EXPECT_FALSE(mBoard->mOutputs[10]);
}

TEST_F(SoftControls, TheOutputOfAPresetFollowsRecallsFromOtherUnits)
{
    constexpr const char *SCENES = "Unit Scene Manager";
    Set(ON_LED, {3, 1, 0, 12});
    for (const int Scene : {11, 12})
        Send(SCENES, M_SCENE_STORE, UWORD(Scene));
    // Preset 12 comes first, so the output has to go on and then off again when 11 follows.
    for (const int Scene : {12, 11}) {
        Send(SCENES, P_SCENE_EMBEDDED_RECALL, UWORD(Scene));
        Tick(5);
        EXPECT_EQ(mBoard->mOutputs[10], Scene == 12);
    }
}

TEST_F(SoftControls, OfTwoSettingsInARowOnlyTheSecondWorks)
{
    cZuNetMessage Message;
    Message.mConnectionId = LOCAL_CONNECTION;
    Message.mDestination = mClient.Find(GPIO);
    Message.mMethod = ON_PRESS.mParameter;
    // Both messages are queued before either is delivered, so the second setting arrives while the
    // first is still being dealt with. If the first switch survived, the tap would mute input 3 as
    // well.
    for (UBYTE Input : {3, 4}) {
        const UBYTE Setting[] = {1, 1, 0, Input, 0, 0};
        Message.SetValues(Setting);
        SyscallSendMessage(Message);
    }
    Deliver();
    Tap(KEY);
    EXPECT_EQ(Number(InputMute(3)), 0);
    EXPECT_EQ(Number(InputMute(4)), 1);
}

TEST_F(SoftControls, AReleaseSettingActsOnTheRelease)
{
    Set(ON_RELEASE, {1, 1, 0, 1, 0, 0});
    Set(KEY, {1});
    EXPECT_EQ(Number(InputMute(1)), 0);
    Set(KEY, {0});
    EXPECT_EQ(Number(InputMute(1)), 1);
}

TEST_F(SoftControls, WhatTheUnitLacksGetsNoSwitch)
{
    cMixerConfiguration Pairs = Configuration();
    // Pair 2 joins inputs 4 and 5. The second input of a pair has no switch of its own, so the one
    // for input 5 disappears when the configuration changes.
    Pairs.SetInputPairStereo(2, true);
    Set(ON_PRESS, {1, 1, 0, 5, 0, 0});
    Configure(Pairs);
    EXPECT_EQ(mClient.Find("GPIO Mgr Soft Switch Press 01 - Type = 01"), INVALID_HANDLE);
    for (const tBytes &Setting :
         {Level(15, 40), Level(13, 60), Level(17, 0, 60), Paging(32, {0}), tBytes{3, 1, 1, 0xF5},
          tBytes{29, 1, 0, 0x44, 0, 0x8A, 0, 1}, tBytes{30, 1, 0, 0, 0, 5}}) {
        Set(ON_PRESS, Setting);
        EXPECT_EQ(mClient.Find(FormatText("GPIO Mgr Soft Switch Press 01 - Type = %02d", Setting[0])), INVALID_HANDLE);
    }
    ExpectErrorTrace("Invalid Soft Control Function = 8");
    Set(ON_PRESS, {8, 1, 1, 0, 0, 0, 0, 0, 0, 0});
    ExpectErrorTrace("Invalid Soft LED Function = 11");
    // Lights the LED first, so that the dark result shows the refused level function has replaced
    // the earlier setting.
    Set(ON_LED, {22, 1, 3});
    Set(ON_LED, Level(11, 0));
    EXPECT_EQ(Colour(), 0);
}

TEST_F(SoftControls, APagingKeyThatOpensNothingStaysDark)
{
    // Inputs 1 and 2, and zones 1 and 2, become pairs.
    cMixerConfiguration Pairs = Configuration();
    Pairs.SetInputPairStereo(0, true);
    Pairs.SetZonePairStereo(0, true);
    Configure(Pairs);
    const struct {
        // Counted from 0, inputs 0 and 1 and zones 0 and 1 are the pairs. Input 1 and zone 1 are
        // second halves and open nothing by themselves. Adding zone 2 to zone 1, or zone 0 to zone
        // 1, gives the key something to open, and the LED lights.
        tBytes mSetting;
        int mColour;
    } CASES[] = {{Paging(1, {2}), 0}, {Paging(2, {1}), 0}, {Paging(2, {1, 2}), 2}, {Paging(0, {0, 1}), 2}};
    for (const auto &[Setting, Expected] : CASES) {
        SCOPED_TRACE(testing::PrintToString(Setting));
        Set(ON_PRESS, Setting);
        Set(ON_LED, Setting);
        Set(KEY, {1});
        EXPECT_EQ(Colour(), Expected);
        Set(KEY, {0});
    }
}

TEST_F(SoftControls, ALevelRampsWhileItsKeyIsHeldAndStaysInItsRange)
{
    const sValue Fader = {"Mixer", 0x7000};
    Set(Fader, {0, 0});
    Set(ON_PRESS, Level(11, 0));
    Set(KEY, {1});
    // From 0 the first step goes straight to 0x4400, and ten more ticks add 760. The ten ticks
    // after the release must add nothing.
    EXPECT_EQ(Number(Fader), 0x4400);
    Tick(10);
    Set(KEY, {0});
    Tick(10);
    EXPECT_EQ(Number(Fader), 0x4400 + 760);
    Set(Fader, {0x89, 0x80});
    Tap(KEY);
    // A full step from 0x8980 would reach 0x8A80, so the range cuts it off at 0x8A00.
    EXPECT_EQ(Number(Fader), 0x8A00);

    Set(Fader, {0x44, 0x80});
    // This range begins at 0x4400, so a step down from 0x4480 stops there rather than at 0x4380.
    // With the setting that follows it, a step below 0x4400 goes directly to 0.
    Set(ON_PRESS, {12, 1, 0, 0, 0x44, 0, 0x8A, 0, 0});
    Tap(KEY);
    EXPECT_EQ(Number(Fader), 0x4400);
    Set(ON_PRESS, Level(12, 0));
    Tap(KEY);
    EXPECT_EQ(Number(Fader), 0);
}

TEST_F(SoftControls, AHeldKeyGoesOnWhileOtherChannelsArePaired)
{
    const sValue Fader = {"Mixer", 0x7000};
    Set(Fader, {0x80, 0});
    Set(ON_PRESS, Level(12, 0));
    Set(KEY, {1});
    cMixerConfiguration Pairs = Configuration();
    // Joins inputs 4 and 5, while the held key works on input 0. The level is read after the
    // change, so the comparison proves that the ramp goes on and not just that it once ran.
    Pairs.SetInputPairStereo(2, true);
    Configure(Pairs);
    const int Level = Number(Fader);
    Tick(5);
    EXPECT_LT(Number(Fader), Level);
}

TEST_F(SoftControls, AKeyDoesNotWaitForARecallThatFadesToTheSameLevel)
{
    const sValue Fader = {"Mixer", 0x7000}, InForce = {"Mixer", 0x1000};
    Set(ON_PRESS, Level(12, 0));
    Set({"Mixer", 0x7040}, {1, 0});
    // An input that nobody hears does not fade down.
    Set({"Mixer", 0x5000}, {1});
    Set({"Mixer", 0x2000}, {0x80, 0});
    Set({"Mixer", 0x7100}, {0x80, 0});
    Set(Fader, {0, 0});
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    Set(Fader, {0x80, 0});
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    Tick(20);
    // The recall is still fading here: its target is 0, but the level in force is above 0x7000.
    // The key also asks for 0, and that must end the fade at once although the target does not
    // change.
    EXPECT_GT(Number(InForce), 0x7000);
    Tap(KEY);
    EXPECT_EQ(Number(InForce), 0);
}

TEST_F(SoftControls, PagingLatchesOnATapAndFollowsAHeldKey)
{
    Set(ON_LED, Paging(2, {1, 3}));
    Set(ON_PRESS, Paging(2, {1, 3}));
    Set(KEY, {1});
    // 15 ticks still count as a tap, which leaves the announcement on after the release; 16 ticks
    // count as holding, which ends it with the release.
    Tick(15);
    Set(KEY, {0});
    Set(SendMute(2, 1), {1});
    // A mute that is set during the announcement does not close the microphone.
    EXPECT_EQ(Number(SendMute(2, 1)), 0);
    EXPECT_EQ(Colour(), 2);
    Tap(KEY);
    EXPECT_EQ(Number(SendMute(2, 3)), 1);
    Set(KEY, {1});
    Tick(16);
    EXPECT_EQ(Number(SendMute(2, 3)), 0);
    Set(KEY, {0});
    EXPECT_EQ(Number(SendMute(2, 3)), 1);
    EXPECT_EQ(Colour(), 0);

    Set(KEY, {1});
    Set(ON_PRESS, Paging(2, {0}));
    EXPECT_EQ(Number(SendMute(2, 3)), 1) << "a switch that is replaced closes the microphone";
    // The key was never released, so this second press goes to the new switch, which has seen none
    // yet.
    Set(KEY, {1});
    EXPECT_EQ(Colour(), 2) << "the LED follows the new switch";

    Set({"MIDI Soft Control Manager", 4096}, Paging(5, {1}));
    Set(SendMute(5, 1), {1});
    Set({"MIDI Manager", 4096}, {0xF0, 0, 0x7F, 0x3C, 0x50, 0x12, 1, 0, 0, 7, 0, 0xF7});
    Tick(2);
    // The message brings no release that could end the announcement, so one message leaves it on,
    // just as a tap does.
    EXPECT_EQ(Number(SendMute(5, 1)), 0) << "MIDI can only tap";
}

TEST_F(SoftControls, WhatAPresetHasOpenStaysOpenWhenItTakesTheAnnouncementsKeyAway)
{
    // The preset is stored with zone 0 open and before the key has its setting. Recalling it
    // therefore removes the switch in the middle of its announcement, and the muting that comes
    // with that must not override the open zone of the preset.
    Set(SendMute(2, 0), {0});
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(4));
    Tick(5);
    Set(SendMute(2, 0), {1});
    Set(ON_PRESS, Paging(2, {0, 1}));
    Set(SendMute(2, 1), {1});
    Tap(KEY);
    EXPECT_EQ(Number(SendMute(2, 0)), 0);
    Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(4));
    Tick(5);
    EXPECT_EQ(Number(SendMute(2, 0)), 0);
    Tap(KEY);
    EXPECT_EQ(Number(SendMute(2, 0)), 0) << "the key has no function now";
}

TEST_F(SoftControls, AnnouncementsOfOneMicrophoneOverlapAndEndEachByItself)
{
    constexpr UBYTE ZONES = 4;
    // A model of one contact, kept beside the real one and compared with it after each step. Both
    // contacts page zone 1, so that one may end while the other still needs the zone open.
    struct sContact {
        sValue mKey, mLED;
        std::vector<int> mZones;
        bool mIsDown = false, mIsTap = false, mPages = false;
    } Contacts[] = {{KEY, LED, {0, 1}}, {{GPIO, 4097}, {GPIO, 4099}, {1, 2}}};
    Set(ON_PRESS, Paging(2, {0, 1}));
    Set(ON_LED, Paging(2, {0, 1}));
    Set({GPIO, 4101}, Paging(2, {1, 2}));
    Set({GPIO, 4105}, Paging(2, {1, 2}));

    // What the last hand, recall or end of an announcement has said.
    std::array<bool, ZONES> Muted = {};
    // Stored with all four zones open and both contacts set up, so a recall clears the whole Muted
    // array but leaves the keys with their functions.
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(4));
    Tick(5);
    // A zone counts as muted from the start of an announcement, hidden until the last one on it is
    // over. The end mutes it again, whatever a hand or a recall has said in between.
    const auto SetPaging = [&](sContact &Contact, bool On) {
        Contact.mPages = On;
        for (int Zone : Contact.mZones)
            Muted[Zone] = true;
    };
    // Each press turns the announcement on or off. A release matters only if it is on and the key
    // was held: after press, 16 ticks and release it is off, while press and release without a
    // wait leave it on.
    const auto PressOrRelease = [&](sContact &Contact) {
        Contact.mIsDown = !Contact.mIsDown;
        Set(Contact.mKey, {Contact.mIsDown});
        if (Contact.mIsDown)
            Contact.mIsTap = true;
        if (Contact.mIsDown || (Contact.mPages && !Contact.mIsTap))
            SetPaging(Contact, !Contact.mPages);
    };
    const auto IsPaged = [&](int Zone) {
        return std::ranges::any_of(Contacts, [&](const sContact &Contact) {
            return Contact.mPages && std::ranges::count(Contact.mZones, Zone);
        });
    };
    // The fixed seed gives the same steps in each run, so a step number in a failure can be found
    // again.
    std::mt19937 Random(1);
    for (int Step = 0; Step < 120; ++Step) {
        const UBYTE Zone = Random() % ZONES;
        // Half of the draws move a key, a quarter wait long enough to turn a tap into a hold, and
        // the rest are split between a hand and a recall.
        switch (Random() % 8) {
        case 0:
            Muted[Zone] = !Muted[Zone];
            Set(SendMute(2, Zone), {Muted[Zone]});
            break;
        case 1:
            Muted = {};
            Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(4));
            Tick(5);
            break;
        case 2:
        case 3:
            Tick(16);
            for (sContact &Contact : Contacts)
                Contact.mIsTap = false;
            break;
        default:
            PressOrRelease(Contacts[Random() % 2]);
        }
        // A zone reads as muted only if the model says so and no announcement covers it. ASSERT
        // stops at the first difference, since later steps build on this state.
        for (int i = 0; i < ZONES; ++i)
            ASSERT_EQ(Number(SendMute(2, i)), Muted[i] && !IsPaged(i)) << "zone " << i << " after step " << Step;
        for (const sContact &Contact : Contacts)
            ASSERT_EQ(Number(Contact.mLED), Contact.mPages) << "after step " << Step;
    }
}

TEST_F(SoftControls, NoMicrophoneOutlastsItsAnnouncement)
{
    const auto PairUp = [&](bool Stereo) {
        cMixerConfiguration Pairs = Configuration();
        // Pair 1 is inputs 2 and 3, and zone pair 0 is zones 0 and 1, which makes the four send
        // mutes that Muted() adds up.
        Pairs.SetInputPairStereo(1, Stereo);
        Pairs.SetZonePairStereo(0, Stereo);
        Configure(Pairs);
    };
    const auto Restart = [&] {
        Stop();
        Start(nZemUnitType::ZEM_32_TINDLE);
    };
    // The cases run one after another on the same unit. Each begins with all four sends muted and
    // a tap that opens them, and has to end with all four muted. The one that splits the pairs
    // comes last because it does not join them again.
    const std::pair<const char *, std::function<void()>> Cases[] = {
        {"the unit ends", Restart},
        {"the unit ends after somebody has tried to mute it",
         [&] {
             Set(SendMute(2, 0), {1});
             Restart();
         }},
        {"a preset that is stored meanwhile is recalled later",
         [&] {
             Send("Unit Scene Manager", M_SCENE_STORE, UWORD(4));
             Tick(5);
             Tap(KEY);
             // Opened by hand, so that the recall has something to close: the preset was stored
             // while the announcement held the microphone open, yet it must bring back the mute.
             Set(SendMute(2, 0), {0});
             Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(4));
             Tick(5);
         }},
        {"a recall that came meanwhile is undone later",
         [&] {
             Send("Unit Scene Manager", M_SCENE_STORE, UWORD(5));
             Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(5));
             Tick(5);
             EXPECT_EQ(Number(SendMute(2, 0)), 0) << "it goes on";
             Tap(KEY);
             // The state before the recall had the announcement running. Undoing the recall after
             // its end must not open the microphone again.
             Send("Unit Scene Manager", M_SCENE_UNDO_RECALL);
             Tick(5);
         }},
        {"its pairs end meanwhile",
         [&] {
             PairUp(false);
             EXPECT_EQ(Number(SendMute(2, 0)), 0) << "it goes on";
             EXPECT_EQ(Colour(), 2);
             Tap(KEY);
         }},
    };
    const auto Muted = [&] {
        return Number(SendMute(2, 0)) + Number(SendMute(2, 1)) + Number(SendMute(3, 0)) + Number(SendMute(3, 1));
    };
    Set(ON_LED, Paging(2, {0}));
    Set(ON_PRESS, Paging(2, {0}));
    PairUp(true);
    for (const auto &[Name, Happen] : Cases) {
        Tap(KEY);
        EXPECT_EQ(Muted(), 0) << Name;
        Happen();
        EXPECT_EQ(Muted(), 4) << Name;
    }
    // An opening by hand with no announcement running is a real setting, so the restart must not
    // mute it.
    Set(SendMute(2, 0), {0});
    Restart();
    EXPECT_EQ(Number(SendMute(2, 0)), 0) << "what a hand opens afterwards stays open";
}

TEST_F(SoftControls, APlaybackKeyStartsPausesAndResumesItsTrackAndStopsItWhenHeld)
{
    for (const char *Name : {"/00007 - Gong.wav", "/00008 - Bell.wav"})
        ASSERT_TRUE(QFile(cFileLocations::AudioFileDirectory() + Name).open(QIODevice::WriteOnly));
    Set(ON_PRESS, {6, 1, 0, 7, 0});
    Set(ON_LED, {6, 1, 0, 7, 0});
    Stop();
    Start(nZemUnitType::ZEM_32_TINDLE);
    Link({LED.mParameter, 0x1001, GPIO, "Client"});
    const auto Hold = [&](int Ticks) {
        Set(KEY, {1});
        Tick(Ticks);
        Set(KEY, {0});
        Tick(2);
        return std::pair(mPlayer->GetState(), Colour());
    };
    // The press that starts the track never stops it, even when held for 60 ticks. Once it plays,
    // a hold of 50 ticks still pauses and one of 51 stops.
    EXPECT_EQ(Hold(60), std::pair(cAudioPlayer::ePlaying, 4));
    EXPECT_EQ(Hold(50), std::pair(cAudioPlayer::ePaused, 7));
    EXPECT_EQ(Hold(2), std::pair(cAudioPlayer::ePlaying, 4));
    EXPECT_EQ(Hold(51), std::pair(cAudioPlayer::eIdle, 0));
    Hold(2);
    Set({"Playback Manager", 4102}, {0, 0, 8});
    Tick(5);
    EXPECT_EQ(Colour(), 0) << "another track has taken its place";
    Hold(2);
    // Pausing and resuming add no entry: the track is started once, again after the stop, and a
    // third time after the other track has taken the player.
    EXPECT_THAT(mPlayer->mPlayed,
                ElementsAre("00007 - Gong.wav", "00007 - Gong.wav", "00008 - Bell.wav", "00007 - Gong.wav"));
}

TEST_F(SoftControls, APlaybackKeyWorksAllPlayersThatPlayItsTrack)
{
    constexpr UBYTE PLAYING = 0, PAUSED = 1, IDLE = 2;
    Stop();
    cRecordingObject Players("Playback Manager");
    cUnitSoftControlSetting Setting;
    Setting.mFunction = cSoftControlSetting::eAudioPlayback;
    Setting.mAudioPlayback = {7, 0};
    const cMixerConfiguration Configuration(16, 16);
    const auto Key = Setting.CreateSoftControl({"Key"}, {Configuration});
    const auto Light = Setting.CreateSoftLED({"Light", {"Client", 0x1000}}, {Configuration});
    WaitForLinks();
    // Plays the part of the playback manager and reports the state of one player to both the key
    // and the light. It returns the LED state after that report.
    const auto Tell = [&](UBYTE Slot, UBYTE State) {
        Players.Send(*Key, 0x1000, Slot, UWORD(7), UBYTE(0), State, 'a', '\0');
        Players.Send(*Light, 0x1001, Slot, UWORD(7), UBYTE(0), State, 'a', '\0');
        Deliver();
        return int(Light->GetLEDState());
    };
    // Empties the recording first, so what it returns are the orders of this press alone, each a
    // player and its new state.
    const auto Press = [&] {
        Players.mMessages.clear();
        Key->SwitchStateChanged(true);
        Key->SwitchStateChanged(false);
        Deliver();
        return Players.Received(0x1007);
    };
    Tell(0, PLAYING);
    Tell(1, PLAYING);
    EXPECT_THAT(Press(), ElementsAre(ElementsAre(0, PAUSED), ElementsAre(1, PAUSED)));
    EXPECT_EQ(Tell(0, IDLE), LED_BLUE) << "one is over, the other plays on";
    EXPECT_THAT(Press(), ElementsAre(ElementsAre(1, PAUSED)));
    EXPECT_THAT(Players.Received(0x1006), testing::IsEmpty());
    EXPECT_EQ(Tell(1, IDLE), LED_OFF);

    Tell(0, PLAYING);
    Tell(1, PLAYING);
    Players.mMessages.clear();
    // The repeated press must not send a second pair of pause orders.
    for (int Time = 0; Time < 2; ++Time)
        Key->SwitchStateChanged(true);
    for (int Tick = 0; Tick < 60; ++Tick)
        Key->ActionTick();
    // Only player 0 has confirmed the stop, so the next tick finds player 1 still reported as
    // playing and must not repeat the order for it.
    Tell(0, IDLE);
    Key->ActionTick();
    Deliver();
    EXPECT_THAT(Players.Received(0x1007),
                ElementsAre(ElementsAre(0, PAUSED), ElementsAre(1, PAUSED), ElementsAre(0, IDLE), ElementsAre(1, IDLE)))
        << "a player that answers later is not stopped twice";
}

TEST_F(SoftControls, AnExternalControlSendsItsMIDIBytes)
{
    Stop();
    cRecordingObject MIDI("MIDI Manager");
    cUnitSoftControlSetting Setting;
    Setting.mFunction = cSoftControlSetting::eCustomMIDIString;
    Setting.mMIDIString = {50, {0x90, 1, 0x7F}};
    const auto Switch = Setting.CreateSoftControl({"Key"}, {cMixerConfiguration(16, 16)});
    Deliver();
    Switch->SwitchStateChanged(true);
    Switch->SwitchStateChanged(false);
    Deliver();
    std::vector<int> Expected = {0x90, 1, 0x7F};
    // The setting asks for 50 bytes but gives three, and the rest go out as zeros. A single
    // message is expected, so the release sends nothing.
    Expected.resize(50);
    EXPECT_THAT(MIDI.Received(0x1000), ElementsAre(Expected));
}

TEST_F(SoftControls, AnIPControlSendsItsBytes)
{
    QUdpSocket Host;
    // Without a port argument the system picks a free one, so the setting is completed at run
    // time.
    ASSERT_TRUE(Host.bind(QHostAddress(QHostAddress::LocalHost)));
    tBytes Setting = {23, 1, 1, '1', '2', '7', '.', '0', '.', '0', '.', '1'};
    // The address fills a field of 16 bytes, padded with zeros. After it come the port, high byte
    // first, the length 2 and the two bytes to send.
    Setting.resize(3 + 16);
    Setting.insert(Setting.end(), {UBYTE(Host.localPort() >> 8), UBYTE(Host.localPort()), 2, 'G', 'o'});
    Set(ON_PRESS, Setting);
    Tap(KEY);
    ASSERT_TRUE(Host.waitForReadyRead(120000));
    EXPECT_EQ(Host.receiveDatagram().data(), "Go");
    mUnit->DestroyEmailNotificationManagerThread();
}

TEST_F(SoftControls, LevelSensingSwitchesAtItsThresholdsAfterItsHoldTime)
{
    Set({SENSING, 4096}, {1, 1, 0, 6, 0, 0});
    Set({SENSING, 4106}, {1, 1, 0, 7, 0, 0});
    const auto Fired = [&] { return std::pair(Number(InputMute(6)), Number(InputMute(7))); };
    const auto ChangeZones = [&] {
        cMixerConfiguration Zones = Configuration();
        Zones.SetNumberOfZones(Zones.GetNumberOfZones() - 1);
        Configure(Zones);
    };
    Stop();
    Start(nZemUnitType::ZEM_32_TINDLE);
    ChangeZones();
    Measure(-19);
    EXPECT_EQ(Fired(), std::pair(0, 0));
    // -18 is the level that switches on, and -19 was not enough.
    Measure(-18, 2);
    EXPECT_EQ(Fired(), std::pair(1, 0));
    ChangeZones();
    // The switch toggles, so if the new configuration had made it forget that it was on, this loud
    // measurement would fire it again and open input 6.
    Measure(-10);
    Measure(-30, 60);
    // -30 itself does not count as quiet, but -31 does. From there 50 further measurements are
    // needed, and -20 does not interrupt them because it is below the level that switches on. The
    // 49 above fall one short.
    Measure(-31);
    Measure(-20, 49);
    EXPECT_EQ(Fired(), std::pair(1, 0));
    Measure(-20);
    EXPECT_EQ(Fired(), std::pair(1, 1));
}

TEST_F(SoftControls, AShortSoundLeavesNoMicrophoneOpen)
{
    // The last byte shortens the hold time to 5 measurements, so one quiet measurement and five
    // more end the sound.
    Set({SENSING, 4116}, {8, 1, 2, 0, 0xEE, 0, 0xE2, 0, 0, 5});
    Set({SENSING, 4096}, Paging(2, {1}));
    Set(SendMute(2, 1), {1});
    for (int Sound = 0; Sound < 2; ++Sound) {
        Measure(-10);
        EXPECT_EQ(Number(SendMute(2, 1)), 0);
        Measure(-60, 6);
        // The sound is much shorter than a held key. Were it treated as a tap, the announcement
        // would stay on and the zone open.
        EXPECT_EQ(Number(SendMute(2, 1)), 1);
    }
}

TEST_F(SoftControls, LevelSensingHearsTheUnitsMeters)
{
    // Belongs to the third level-sensing control: a loud input mutes input 6, and the return to
    // quiet opens it again.
    Set({SENSING, 4098}, {1, 1, 1, 6, 0, 0});
    Set({SENSING, 4108}, {1, 1, 2, 6, 0, 0});
    // A block of the inputs in which every meter is at its top.
    for (int i = 0; i < 5; ++i)
        Set({"Metering Repeater", 0x1000}, tBytes(2000));
    EXPECT_EQ(Number(InputMute(6)), 1);
    // No more blocks arrive, and the control must release its switch all the same.
    Tick(100);
    EXPECT_EQ(Number(InputMute(6)), 0);
}

TEST_F(SoftControls, ALayerChangeDropsTheReleaseOfItsKey)
{
    // One key with two layers, which the base class lacks a parameter for here: 4101 holds the
    // layer and is handled in both overrides, with the rest passed on. The settings of the layers
    // lie side by side, so 4102 and 4103 are the press settings of layers 0 and 1.
    struct sWall : cSoftControlManager {
        explicit sWall(const sUnit &Unit)
            : cSoftControlManager({"Wall", 20}, Unit, {1, 2},
                                  {.mParameters = {1, 2, 4096, 4097, {4102, 4104, 4106}}, .mLabel = "Wall"})
        {
            // Called here rather than in the base constructor, where virtual calls would not yet
            // reach the overrides below.
            Start();
        }
        void EntrypointMessage(cZuNetMessage &Message) override
        {
            if (Message.mMethod != 4101)
                return cSoftControlManager::EntrypointMessage(Message);
            mBank.SetLayer(Message.GetDataBufferUBYTE(0));
            InformOtherObjects(Message);
        }
        void UpdateNewObject(UWORD Connection, UWORD Handle, UWORD Method, UWORD Parameter) override
        {
            if (Parameter != 4101)
                return cSoftControlManager::UpdateNewObject(Connection, Handle, Method, Parameter);
            SendValues(Connection, Handle, Method, UBYTE(mBank.GetLayer()));
        }
    };
    cNonVolatileStorageManager Storage(mFolder.filePath("Wall"), 4096, false, true);
    const cMixerConfiguration Mixer = Configuration();
    sUnitFollowers Followers;
    // Declared last, so it is destroyed before the storage, the configuration and the followers it
    // was given.
    const sWall Wall({Storage, Mixer, Followers});
    Set({"Wall", 4102}, {5, 1, 1});
    Set({"Wall", 4105}, {1, 1, 0, 3, 0, 0});
    Set({"Wall", 4107}, {5, 1, 1});
    // The press belongs to layer 0 and switches to layer 1. Its release now falls into layer 1,
    // which has a release setting that mutes input 3, and must not trigger it. The second tap
    // begins and ends in layer 1, so its release counts.
    Tap({"Wall", 4096});
    EXPECT_EQ(Number({"Wall", 4097}), 7);
    EXPECT_EQ(Number(InputMute(3)), 0);
    Tap({"Wall", 4096});
    EXPECT_EQ(Number(InputMute(3)), 1);
}

TEST_F(SoftControls, ScenesHoldSettingsButLeaveSafeOnesAlone)
{
    Set(ON_RELEASE, {3, 1, 0, 7});
    Set(ON_LED, {22, 1, 1});
    // The status begins with 1, then holds the press and release setting of one contact after the
    // other, then the LEDs. An empty setting takes a single 0.
    EXPECT_THAT(Status(GPIO), ElementsAre(1, 0, 3, 1, 0, 7, 0, 0, 22, 1, 1, 0));
    const tBytes Empty = {1, 0, 0, 0, 0, 0, 0};
    sRecall Recall;
    Recall.mFilter.mOther[6] = false;
    mUnit->SetRecall(Recall);
    Set({GPIO, 14}, Empty);
    // With the filter entry off, the release setting outlives the recall while the LED is emptied.
    // Once the filter is reset, a restore clears both.
    EXPECT_THAT(Status(GPIO), ElementsAre(1, 0, 3, 1, 0, 7, 0, 0, 0, 0));
    mUnit->SetRecall({});
    Set({GPIO, 10}, Empty);
    EXPECT_THAT(Bytes(ON_RELEASE), ElementsAre(0));
}

TEST_F(SoftControls, ADamagedSettingChangesNothing)
{
    ExpectErrorTrace("Version number mismatch, Version  = 2");
    ExpectErrorTrace("Unknown soft control number");
    ExpectErrorTrace("Damaged soft control setting");
    for (const tBytes &Damaged :
         {tBytes{2, 22, 1, 1, 0, 0, 0, 0, 0}, {1, 22, 1, 1, 77, 0, 0, 0, 0}, {1, 22, 1, 1, 0, 0, 0, 0, 3, 1, 0}})
        Set({GPIO, 10}, Damaged);
    Set(ON_PRESS, {77});
    Set(ON_PRESS, {1, 1, 0});
    EXPECT_THAT(Status(GPIO), ElementsAre(1, 0, 0, 0, 0, 0, 0));
}

} // namespace
