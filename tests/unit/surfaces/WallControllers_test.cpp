/*
 * Plays a hand at wall panels with keys and a rotary, and checks what reaches the mixer, the
 * source selectors, the presets and the panel's screen. A test writes settings into the panel's
 * manager, changes a key, knob or layer parameter, and reads the result back from the object that
 * should have followed. Settings lie layer after layer, 19 key places or 12 rotary places to a
 * layer, so a parameter number is a base plus layer and place. Several results depend on elapsed
 * ticks, so the order of the calls is part of the scenario.
 */
#include "SurfacesTest.h"

#include "base/FormatText.h"
#include "unit/scenes/UnitSceneStorageManager.h"

using testing::ElementsAre;

namespace {

class WallControllers : public cSurfacesTest {
protected:
    static constexpr const char *REMO_6 = "Remo6 Manager 02", *HOLDER = "IP Controller Holder";
    static constexpr const char *SCREEN = "Remo6 - 2 LCD Screen Manager 01", *SCENES = "Unit Scene Manager";
    static constexpr sValue FIRST{REMO_6, 4531}, SECOND{REMO_6, 4537}, SHIFT{REMO_6, 4141};
    static constexpr sValue FIRST_VALUE{REMO_6, 4153}, SECOND_VALUE{REMO_6, 4159};

    // Builds the 12-byte setting of a rotary that works a level. A and B pick the channel:
    // function 6 with 2 and 3 leads to 0x2000 + 2 * 64 + 3 = 0x2083.
    static tBytes Rotary(UBYTE Function, UBYTE A, UBYTE B = 0)
    {
        return {1, Function, A, B, 0x45, 0, 0x8A, 0, 1, 0, 0, 1};
    }
    static tBytes Text(const std::string &Letters) { return {Letters.c_str(), Letters.c_str() + Letters.size() + 1}; }

    // Offset skips the bytes that some parameters carry before their text, and the terminator at
    // the end is dropped. The parameter must hold at least Offset + 1 bytes, or the iterators
    // cross.
    std::string Line(UWORD Parameter, int Offset = 0)
    {
        const auto Shown = Bytes({SCREEN, Parameter});
        return {Shown.begin() + Offset, Shown.end() - 1};
    }

    // Stores the present state as the scene before naming it, so whatever the scene should contain
    // has to be set before this call.
    void NameScene(UWORD Scene, const std::string &Name)
    {
        Send(SCENES, 258, Scene);
        WaitForLinks();
        Send(SCENES, 268, Scene, std::span(Name.c_str(), Name.size() + 1));
    }
};

TEST_F(WallControllers, ARotaryWorksEveryKindOfLevelAndNothingThatTheUnitLacks)
{
    const struct {
        tBytes mSetting;
        sValue mLevel;
        int mEastWidget;
    } CASES[] = {
        {Rotary(1, 3), {"Mixer", 0x7003}, 3},
        {Rotary(2, 2), {"Mixer", 0x7102}, 3},
        {Rotary(5, 31), {"Mixer", 0x729F}, 2},
        {Rotary(6, 2, 3), {"Mixer", 0x2083}, 2},
        {Rotary(7, 1, 2), {"Mix Mixer", 0x2042}, 2},
        {Rotary(5, 32), {}, 0},
        {Rotary(1, 32), {}, 0},
    };
    for (const auto &Case : CASES) {
        Set(FIRST, Case.mSetting);
        EXPECT_EQ(Number({SCREEN, 4102}), Case.mEastWidget);
        if (!Case.mLevel.mObject)
            continue;
        // 0x7A80 is 1408 below 0x8000, which at 256 steps to the decibel makes -5.5.
        Set(FIRST_VALUE, {0x7A, 0x80});
        EXPECT_EQ(Number(Case.mLevel), 0x7A80);
        EXPECT_EQ(Line(4101), " -5.5");
        Set(Case.mLevel, {0x8A, 0});
        EXPECT_EQ(Number(FIRST_VALUE), 0x8A00);
        EXPECT_EQ(Number({SCREEN, 4103}), 255);
    }
    EXPECT_EQ(Number(CASES[0].mLevel), 0x8A00) << "an earlier setting still works";
}

// Layer 5 is the last, at 4531 + 5 * 12, and has channel 3 on the same knob. The request for layer
// 6 is ignored, so the turn still reaches 0x7103.
TEST_F(WallControllers, AValueGivesWayToTheNameAndALayerBringsItsOwnChannel)
{
    Set({"Zone Channel Name Colour Manager", 0x1002}, Text("Bar"));
    Set(FIRST, Rotary(2, 2));
    Set({REMO_6, 4531 + 5 * 12}, Rotary(2, 3));
    Set(FIRST_VALUE, {0, 0});
    EXPECT_EQ(Line(4101), "-Inf ");
    Tick(75);
    EXPECT_EQ(Line(4101), "Bar");
    Set({REMO_6, 4101}, {5});
    Set({REMO_6, 4101}, {6});
    Set(FIRST_VALUE, {0x70, 0});
    EXPECT_EQ(Number({"Mixer", 0x7102}), 0);
    EXPECT_EQ(Number({"Mixer", 0x7103}), 0x7000);
}

// Changing the layer under a held key has to do what letting go would have done, or the channel
// would stay open. Functions for a press start at 4189, those for a release 6 * 19 later at 4303.
// A 2 in the third byte opens the channel and a 1 mutes it.
TEST_F(WallControllers, AKeyThatIsHeldWhileTheLayerChangesLeavesNothingOpen)
{
    constexpr sValue KEY = {REMO_6, 4103}, LAYER = {REMO_6, 4101};
    const struct {
        UBYTE mFunction;
        sValue mMute;
    } ROWS[] = {{7, {"Mixer", 0x72C3}}, {2, {"Mixer", 0x71C3}}, {1, {"Mixer", 0x7083}}};
    for (const auto &[Function, MUTE] : ROWS) {
        SCOPED_TRACE(int(Function));
        Set({REMO_6, 4189}, {Function, 1, 2, 3, 0, 0});
        Set({REMO_6, 4303}, {Function, 1, 1, 3, 0, 0});
        Set(KEY, {1});
        EXPECT_EQ(Number(MUTE), 0);
        Set(LAYER, {1});
        EXPECT_EQ(Number(MUTE), 1);
        // Opens the channel from elsewhere, so that a release still carried out later would show
        // as a 1.
        Set(MUTE, {0});
        Set(LAYER, {0});
        Set(KEY, {0});
        EXPECT_EQ(Number(MUTE), 0) << "the key had ended";
    }
    Set(KEY, {1});
    Set({REMO_6, 4303}, {0});
    EXPECT_EQ(Number({"Mixer", 0x7083}), 1) << "a microphone whose key gets another function";
}

// A tap latches the announcement, while a press held for 16 ticks lasts until the key is let go.
// Layers 0 and 1 both have the paging key, so moving between them keeps it open; layer 2 has none
// and ends it.
TEST_F(WallControllers, AnAnnouncementGoesOnInALayerThatHasItsKey)
{
    constexpr sValue PAGE = {REMO_6, 4103}, LED = {REMO_6, 4122}, LAYER = {REMO_6, 4101},
                     MICROPHONE = {"Mixer", 0x4083};
    for (const UWORD Layer : {0, 1}) {
        Set({REMO_6, UWORD(4189 + 19 * Layer)}, Paging(2, {3}));
        Set({REMO_6, UWORD(4417 + 19 * Layer)}, Paging(2, {3}));
    }
    Tap(PAGE);
    Set(LAYER, {1});
    EXPECT_EQ(Number(MICROPHONE), 0);
    EXPECT_EQ(Number(LED), 2);
    Tap(PAGE);
    EXPECT_EQ(Number(MICROPHONE), 1);
    Set(PAGE, {1});
    Tick(16);
    Set(LAYER, {0});
    EXPECT_EQ(Number(MICROPHONE), 0) << "somebody holds the key";
    Set(PAGE, {0});
    EXPECT_EQ(Number(MICROPHONE), 1);
    Tap(PAGE);
    Set(LAYER, {2});
    EXPECT_EQ(Number(MICROPHONE), 1) << "no key of this layer ends it";

    constexpr sValue OPENED_BY_RELEASE = {"Mixer", 0x7085};
    Set(LAYER, {0});
    // Here the release function is the one that opens, for channel 5. Leaving the layer must not
    // carry it out while the finger is still down.
    Set({REMO_6, 4303}, {1, 1, 2, 5, 0, 0});
    Set(OPENED_BY_RELEASE, {1});
    Set(PAGE, {1});
    Set(LAYER, {2});
    EXPECT_EQ(Number(OPENED_BY_RELEASE), 1) << "nobody has let go of the key";
}

// A recall that leaves the current layer without a working control goes back to layer 0. One key
// or one rotary is enough to stay in layer 2, and the first round ends in the empty state so that
// the second tests the rotary alone.
TEST_F(WallControllers, ARecallThatEmptiesTheLayerLeadsBackToTheFirst)
{
    constexpr sValue LAYER = {REMO_6, 4101}, KEY_OF_THIRD = {REMO_6, 4189 + 2 * 19 + 7};
    constexpr sValue ROTARY_OF_THIRD = {REMO_6, 4531 + 2 * 12};
    const auto Empty = Status(REMO_6);
    const std::pair<sValue, tBytes> FUNCTIONS[] = {{KEY_OF_THIRD, {3, 1, 0, 7}}, {ROTARY_OF_THIRD, Rotary(2, 2)}};
    for (const auto &[Place, Function] : FUNCTIONS) {
        Set(Place, Function);
        const auto Stored = Status(REMO_6);
        Set(LAYER, {2});
        Set({REMO_6, 14}, {Stored.begin(), Stored.end()});
        EXPECT_EQ(Number(LAYER), 2);
        Set({REMO_6, 14}, {Empty.begin(), Empty.end()});
        EXPECT_EQ(Number(LAYER), 0) << "all its controls were dead";
    }
}

// The shifted knob has 256 steps to a source, so four sources give a range up to 4 * 256 - 1 =
// 1023, sent as 3, 255. A value of 700 falls to source 2, and releasing the shift applies it.
TEST_F(WallControllers, ASourceIsChosenWhileTheRotaryIsShiftedOrNotAtAll)
{
    constexpr const char *SELECTOR = "Source Select Controller 02";
    tBytes Sources = {1, 0, 0, 0, 1, 0, 0, 1, 1, 0, 0, 2, 1, 0, 0, 3};
    Sources.resize(80);
    Set({SELECTOR, 0x1000}, Sources);
    for (int Source = 0; Source < 4; ++Source) {
        tBytes Name = Text(FormatText("Tuner %d", Source));
        Name.resize(17);
        Set({SELECTOR, UWORD(0x1015 + Source)}, Name);
    }
    Set(SECOND, {1, 3, 0, 0, 0, 0, 255, 255, 0, 1, 0, 0});
    EXPECT_THAT(Bytes({REMO_6, 4183}), ElementsAre(0, 0, 3, 255, 0));
    EXPECT_EQ(Number({REMO_6, 4147}), 1);

    Set(SHIFT, {1});
    Send(REMO_6, SECOND_VALUE.mParameter, UWORD(700));
    EXPECT_EQ(Line(4098, 1) + Line(4100) + Line(4101) + Line(4105, 2), "Source SelTuner 1Tuner 2Tuner 3");
    Set(SHIFT, {0});
    EXPECT_EQ(Number({SELECTOR, 0x1040}), 2);

    Set(SHIFT, {1});
    Set(SECOND_VALUE, {0, 0});
    // No release comes, so the shift lapses by itself. The pending choice is dropped and the knob
    // returns to the source in force, 2 * 256 = 512.
    Tick(500);
    EXPECT_EQ(Number(SHIFT), 0);
    EXPECT_EQ(Number(SECOND_VALUE), 512);
    EXPECT_EQ(Number({SELECTOR, 0x1040}), 2);
    EXPECT_EQ(Line(4098, 1) + Line(4100) + Line(4101), "Tuner 2");

    // Somebody pulls its fader down in the matrix.
    Set({"Mixer", 0x2081}, {0, 0});
    // 0x2081 is 0x2000 + 2 * 64 + 1, source 2 into zone 1. Without that level the name is blanked,
    // but the knob keeps its place.
    Tick(2);
    EXPECT_EQ(Line(4101), "");
    EXPECT_EQ(Number(SECOND_VALUE), 512);
}

// Knob and selector belong to the same zone, index 2. At rest the source name wins over the zone
// name, so Bar appears once the source list is empty.
TEST_F(WallControllers, AScreenAtRestShowsTheSourceOfItsZoneAlsoAfterATurnAndARename)
{
    tBytes Sources = {1, 0, 0, 0};
    Sources.resize(80);
    Set({"Source Select Controller 03", 0x1000}, Sources);
    Set(FIRST, Rotary(2, 2));
    Set(SECOND, {1, 3, 0, 0, 0, 0, 255, 255, 0, 2, 0, 0});
    WaitForLinks();
    EXPECT_EQ(Line(4101), "Source0");
    Set(FIRST_VALUE, {0, 0});
    EXPECT_EQ(Line(4101), "-Inf ");
    Tick(75);
    EXPECT_EQ(Line(4101), "Source0");
    Set({"Zone Channel Name Colour Manager", 0x1002}, Text("Bar"));
    EXPECT_EQ(Line(4101), "Source0");

    Set({"Source Select Controller 03", 0x1000}, tBytes(80));
    EXPECT_EQ(Line(4101), "Bar") << "no sources are left";
}

// A cut connection sends no release, so the router's notice has to end the shift. The press is
// delivered by hand to give it a connection id, and the end of another connection must leave it
// alone.
TEST_F(WallControllers, ARotaryThatIsHeldWhenItsCableIsCutIsNotHeldForEver)
{
    constexpr UWORD CONNECTION = 3, OTHER = 4;
    cZuNetMessage Press;
    Press.SetValues(true);
    Press.mConnectionId = CONNECTION;
    Press.mDestination = mClient.Find(SHIFT.mObject);
    Press.mMethod = SHIFT.mParameter;
    gRegistryRouter->Deliver(Press);
    gRegistryRouter->ConnectionTerminated(OTHER, true);
    EXPECT_EQ(Number(SHIFT), 1);
    gRegistryRouter->ConnectionTerminated(CONNECTION, true);
    EXPECT_EQ(Number(SHIFT), 0);
}

// Pair 1 is zones 2 and 3, so selector 04, at zone index 3, becomes the right half. After that the
// turn to source 0 leaves the selector at 1.
TEST_F(WallControllers, ARotaryChoosesNoSourceForTheRightHalfOfAPair)
{
    constexpr const char *SELECTOR = "Source Select Controller 04";
    const auto Choose = [&](UBYTE Source) {
        Set(SHIFT, {1});
        Set(SECOND_VALUE, {Source, 0});
        Set(SHIFT, {0});
        return Number({SELECTOR, 0x1040});
    };
    tBytes Sources = {1, 0, 0, 0, 1, 0, 0, 1};
    Sources.resize(80);
    Set({SELECTOR, 0x1000}, Sources);
    Set(SECOND, {1, 3, 0, 0, 0, 0, 255, 255, 0, 3, 0, 0});
    EXPECT_EQ(Choose(1), 1);
    EXPECT_EQ(Line(4101), "Source1");
    cMixerConfiguration Pairs = Configuration();
    Pairs.SetZonePairStereo(1, true);
    Configure(Pairs);
    EXPECT_EQ(Line(4101), "");
    EXPECT_EQ(Choose(0), 1);
}

// Six levels give two messages: the three equal ones count once, and 0xB0 and 0xA0 add a single 0
// between them.
TEST_F(WallControllers, AMeterMovesOnlyWhenItsPositionChanges)
{
    Set(FIRST, Rotary(1, 3));
    WaitForLinks();
    Link({4104, 0x1002, SCREEN, "Client"});
    for (const UBYTE Level : {0xD8, 0xD8, 0xD8, 0xB0, 0xA0, 0xA0})
        Set({"Remo6 - 2 Continuous Controller Manager 01", 4141}, {Level, 0});
    EXPECT_THAT(mClient.Received(0x1002), ElementsAre(ElementsAre(127), ElementsAre(0)));
}

// Names are cut to the room they have, ten letters on the button and eleven in the list.
TEST_F(WallControllers, PresetsAreChosenAndShownByName)
{
    Set({REMO_6, 4417}, {3, 1, 0, 2});
    Set(SECOND, {1, 4, 0, 0, 0, 100, 0, 200, 0, 0, 0, 0});
    NameScene(1, "Lunch");
    NameScene(2, "Evening concert");
    EXPECT_EQ(Line(4098, 4), "Evening co");
    Set(SHIFT, {1});
    EXPECT_EQ(Line(4098, 1) + Line(4100) + Line(4101) + Line(4105, 2), "Preset SelLunchEvening con");
    Send(REMO_6, SECOND_VALUE.mParameter, UWORD(200));
    EXPECT_EQ(Line(4100) + Line(4105, 2), "Lunch");
    Set(SHIFT, {0});
    WaitForLinks();
    EXPECT_EQ(Number({SCENES, 0x1000}), 2);
    EXPECT_EQ(Bytes({SCREEN, 4098}).at(3), 1) << "the button of the preset is lit";
}

// Full brightness, 128, lasts through 500 ticks without a hand, and the next tick dims it to 50.
TEST_F(WallControllers, BrightnessGoesRoundAndIsDimmedUntilAHandComes)
{
    Link({4100, 0x1001, REMO_6, "Client"});
    const auto Shown = [&] { return mClient.Received(0x1001).back().at(1); };
    Tap({REMO_6, 4099});
    EXPECT_EQ(Shown(), 0);
    Tap({REMO_6, 4099});
    Set({REMO_6, 4102}, {1});
    Tick(500);
    EXPECT_EQ(Shown(), 128);
    Tick();
    EXPECT_EQ(Shown(), 50);
    Tap({REMO_6, 4103});
    Tick();
    EXPECT_EQ(Shown(), 128);
}

// Uses the last places of the tables: 4602 is 4531 + 5 * 12 + 11, and 4302 is 4189 + 5 * 19 + 18.
TEST_F(WallControllers, SettingsComeBackWithAPresetAndAfterARestartButNotFromADamagedRecord)
{
    const sValue OfLastLayer = {REMO_6, 4602};
    Set(OfLastLayer, Rotary(2, 2));
    Set({REMO_6, 4302}, {3, 1, 0, 7});
    Set({HOLDER, 4191}, Text("Sixteen letters!"));
    const auto Stored = Status(REMO_6), Targets = Status(HOLDER);
    // One leading byte and 104 names of 17 bytes, sixteen letters and a terminator, make 1769.
    ASSERT_EQ(Targets.size(), 1769u);
    EXPECT_EQ(Targets[1 + 63 * 17], 'S');
    NameScene(0, "Day");
    Set(OfLastLayer, Rotary(1, 1));
    Set({REMO_6, 4102}, {1});

    ExpectErrorTrace("Damaged soft control setting");
    // One byte short, the record is refused and the function 1 set just before stays.
    Set({REMO_6, 10}, {Stored.begin(), Stored.end() - 1});
    EXPECT_EQ(Bytes(OfLastLayer).at(1), 1);

    Send(SCENES, 0x1000, UWORD(0));
    WaitForLinks();
    EXPECT_EQ(Status(REMO_6), Stored);
    Stop();
    Start(nZemUnitType::ZEM_32_TINDLE);
    EXPECT_EQ(Status(REMO_6), Stored);
    EXPECT_EQ(Status(HOLDER), Targets);

    tBytes AllNamed(1769, 'x');
    AllNamed[0] = 1;
    Set({HOLDER, 10}, AllNamed);
    EXPECT_EQ(Bytes({HOLDER, 4096 + 7}).size(), 17u);
    EXPECT_EQ(Bytes({HOLDER, 4096 + 8}).size(), 1u) << "a Zem-32 has eight of them";
}

// Nine managers with 276 settings of 72 bytes are sent 178848 bytes, more than one scene may hold.
TEST_F(WallControllers, APresetThatTheyMakeTooLargeIsNotStored)
{
    Stop();
    Start(nZemUnitType::ZEM_64_VARROW);
    tBytes Message = {23, 1, 0};
    Message.resize(3 + 16 + 2);
    Message.resize(Message.size() + 1 + 50, 50);
    for (int Slot = 1; Slot <= 9; ++Slot) {
        for (UWORD Setting = 4173; Setting < 4449; ++Setting)
            Send(FormatText("Remo8 Manager %02d", Slot), Setting, std::span(Message));
    }
    ExpectErrorTrace("Scene exceeds maximum size");
    mClient.mMessages.clear();
    Send(SCENES, 258, UWORD(3));
    WaitForLinks();
    EXPECT_EQ(mClient.Received(M_REPLY_FAIL).size(), 1u);
    EXPECT_FALSE(cUnitSceneStorageManager::HasScene(3)) << "a part of it would have taken the place of an older one";
}

// The client hears once, and what it hears is 0x9400, although the last write was 0x8000.
TEST_F(WallControllers, ThePreampThatIsNoneCorrectsWhoeverSetsIt)
{
    Link({4096, 0x1001, "Zero dB Mic-Pre", "Client"});
    Set({"Zero dB Mic-Pre", 4096}, {0x94, 0});
    Set({"Zero dB Mic-Pre", 4096}, {0x80, 0});
    EXPECT_THAT(mClient.Received(0x1001), ElementsAre(ElementsAre(0x94, 0)));
}

} // namespace
