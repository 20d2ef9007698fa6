/*
 * Drives the unit's front panel through messages and checks the pixels, levels and mutes that
 * follow. The fixture links the panel's two picture parameters to a recording object, and Screen()
 * paints the rectangles recorded there onto an image that lasts as long as the test. Tests store a
 * setting under OnPress(), tap Key() or the UP, DOWN and SELECT switches, then compare images or
 * read the mixer. Painting uses up the recorded messages, so raw parts have to be looked at before
 * the first Screen() call.
 */
#include "SurfacesTest.h"

#include "model/protocol/Identity.h"
#include "model/protocol/Scenes.h"
#include "unit/surfaces/FrontPanel.h"

#include <QImage>

using testing::ElementsAre;

namespace {

class FrontPanel : public cSurfacesTest {
protected:
    static constexpr const char *PANEL = "Unit Front Panel";
    static constexpr sValue UP{"Unit Front Panel Up Switch", 0x1000}, DOWN{"Unit Front Panel Down Switch", 0x1000},
        SELECT{"Unit Front Panel Select Switch", 0x1000};
    static constexpr sValue FADER{"Mixer", 0x7002};

    // Keys count from 0 here, while the names of the objects made for them count from 01. A key
    // has the same offset in both ranges: key 2 is switch 0x1005 with press setting 0x1017.
    static sValue Key(int Key) { return {PANEL, UWORD(0x1003 + Key)}; }
    static sValue OnPress(int Key) { return {PANEL, UWORD(0x1015 + Key)}; }

    FrontPanel()
    {
        Link({0x1013, 0x1013, PANEL, "Mirror"});
        Link({0x1014, 0x1014, PANEL, "Mirror", false, true});
        Set(FADER, {0x80, 0});
        Set({"Mixer", 0x7101}, {0x80, 0});
    }

    /// With all that the unit has sent so far.
    QImage Screen()
    {
        // Taking the messages out means that each part is painted once. Parts are painted in order
        // of arrival, and pixels that no part covers keep their earlier colour.
        for (const cZuNetMessage &Part : std::exchange(mMirror.mMessages, {})) {
            if (Part.mMethod < 0x1013)
                continue;
            const UBYTE *const Data = Part.mData.get();
            EXPECT_EQ(Part.mLength, 4 + 3 * Data[2] * Data[3]);
            // Left, top, width and height come first, then three bytes per pixel, running down a
            // column before moving right. At a height of 64, pixel 65 lands one column to the
            // right and one row below the corner.
            for (int i = 0; i < Data[2] * Data[3]; ++i)
                mScreen.setPixel(Data[0] + i / Data[3], Data[1] + i % Data[3],
                                 qRgb(Data[4 + 3 * i], Data[5 + 3 * i], Data[6 + 3 * i]));
        }
        return mScreen;
    }

    QColor At(int X, int Y) { return Screen().pixelColor(X, Y); }

    cRecordingObject mMirror{"Mirror"};
    QImage mScreen{160, 128, QImage::Format_RGB32};
};

TEST_F(FrontPanel, AWholeScreenComesInTwoHalves)
{
    for (const auto &[Method, Top] : {std::pair(0x1013, 0), std::pair(0x1014, 64)}) {
        const auto Parts = mMirror.Received(UWORD(Method));
        ASSERT_EQ(Parts.size(), 1u);
        // 160 x 64 pixels of 3 bytes are 30720 bytes, and the position and size add 4.
        EXPECT_EQ(Parts[0].size(), 30724u);
        EXPECT_THAT(std::vector(Parts[0].begin(), Parts[0].begin() + 4), ElementsAre(0, Top, 160, 64));
    }
    const QImage Name = Screen();
    Tap(DOWN);
    EXPECT_NE(Screen(), Name);
    Tap(UP);
    EXPECT_EQ(Screen(), Name);
}

TEST_F(FrontPanel, ANewNameShowsAtOnce)
{
    const QImage Before = Screen();
    Send("Box Identification", M_SET_UNIT_NAME, 'B', 'a', 'r', '\0');
    EXPECT_NE(Screen(), Before);
}

TEST_F(FrontPanel, ALevelKeyTakesTheScreenAndGivesItBack)
{
    const QImage Own = Screen();
    Set(OnPress(0), Level(24, 2));
    Tap(Key(0));
    EXPECT_EQ(At(0, 0), Qt::green) << "the input's colour";
    EXPECT_EQ(At(134, 33), Qt::white);
    // Row 31 is black at 0x8000 and white after one step up to 0x8100, so the end of the drawn
    // level lies between these two rows.
    EXPECT_EQ(At(134, 31), Qt::black);
    Tap(UP);
    EXPECT_EQ(Number(FADER), 0x8100);
    EXPECT_EQ(At(134, 31), Qt::white);
    Send("Unit Front Panel Soft Switch Press 01 - Type = 24", 0x1104, GainOf(-16));
    EXPECT_EQ(At(142, 47), Qt::green);
    EXPECT_EQ(At(142, 46), Qt::darkGreen);
    EXPECT_EQ(At(150, 99), Qt::black) << "a mono input has one meter";

    // Clearing the setting has to be the last ending: the tap that follows each ending reopens the
    // page for the next one, and a key without a setting could not do that.
    const std::function<void()> Endings[] = {[&] { Tap(Key(0)); }, [&] { Tap(SELECT); }, [&] { Set(OnPress(0), {0}); }};
    for (const auto &End : Endings) {
        EXPECT_NE(Screen(), Own);
        End();
        EXPECT_EQ(Screen(), Own);
        Tap(Key(0));
    }
}

TEST_F(FrontPanel, NoGainRunsAwayWhenTheScreenOrTheConnectionIsLost)
{
    Set(OnPress(0), Level(24, 2));
    Set(OnPress(1), Level(27, 1, 1));
    Tap(Key(0));
    // UP stays down while the second key takes the screen. The fader keeps the single step of the
    // press, 0x8000 to 0x8100, although ticks follow.
    Set(UP, {1});
    Tap(Key(1));
    Set(UP, {0});
    Tick(5);
    EXPECT_EQ(Number(FADER), 0x8100);

    Tap(Key(0));
    Set(OnPress(2), Paging(0, {1}));
    constexpr UWORD CONNECTION = 3;
    // Builds the presses by hand because they must carry a chosen connection, and sends no release
    // for them. UP would go on raising the fader, and keys 2 and 3 hold a microphone open each.
    const auto HoldOver = [&](UWORD Connection) {
        for (const sValue &Held : {UP, Key(2), Key(3)}) {
            cZuNetMessage Press;
            Press.SetValues(true);
            Press.mConnectionId = Connection;
            Press.mDestination = mClient.Find(Held.mObject);
            Press.mMethod = Held.mParameter;
            gRegistryRouter->Deliver(Press);
        }
        Deliver();
    };
    const auto Microphones = [&] { return std::pair(Number({"Mixer", 0x4001}), Number({"Mixer", 0x7085})); };
    // Push to talk.
    Set(OnPress(3), {1, 1, 2, 5, 0, 0});
    // This is the release setting of key 3. Its third byte 1 mutes input 5, where the 2 in the
    // press setting opens it.
    Set({PANEL, 0x1020}, {1, 1, 1, 5, 0, 0});
    HoldOver(CONNECTION);
    EXPECT_EQ(Microphones(), std::pair(0, 0));
    gRegistryRouter->ConnectionTerminated(CONNECTION, true);
    Tick(5);
    // The lost connection counts as a release: UP has made its one step from 0x8100, and both
    // microphones are muted again.
    EXPECT_EQ(Number(FADER), 0x8200);
    EXPECT_EQ(Microphones(), std::pair(1, 1));

    // Presses that were still waiting when their connection ended.
    HoldOver(INVALID_CONNECTION);
    Tick(5);
    EXPECT_EQ(Number(FADER), 0x8300);
    EXPECT_EQ(Microphones(), std::pair(1, 1));
}

TEST_F(FrontPanel, ItIsToldTheColourOfTheUnitsLight)
{
    Set({"Front Panel RGB LED", 0x1003}, {1, 2, 3});
    EXPECT_EQ(mUnit->GetFrontPanel()->GetRGBLED(), QColor(1, 2, 3));
}

TEST_F(FrontPanel, ASourceKeySetsTheLevelOfItsZoneAndChoosesItsSource)
{
    const char *const SELECTOR = "Source Select Controller 02";
    tBytes Sources = {1, 0, 0, 0, 1, 0, 0, 1, 1, 0, 0, 2};
    Sources.resize(80);
    Set({SELECTOR, 0x1000}, Sources);
    Set({SELECTOR, 0x102B}, {5});
    Set(OnPress(0), {29, 1, 1, 0x44, 0, 0x8A, 0, 1});
    Tap(Key(0));
    Tap(DOWN);
    Tap(SELECT);
    for (int i = 0; i < 4; ++i)
        Tap(DOWN);
    // Four steps down in a list of three stop at the last source instead of wrapping round. Moving
    // alone chooses nothing, so the selector still reads 0 until SELECT is tapped one place
    // higher.
    EXPECT_EQ(At(0, 0), Qt::magenta) << "the last source's colour";
    EXPECT_EQ(Number({SELECTOR, 0x1040}), 0);
    Tap(UP);
    Tap(SELECT);
    EXPECT_EQ(Number({SELECTOR, 0x1040}), 1);
    EXPECT_EQ(Number({"Mixer", 0x7101}), 0x7F00);
    EXPECT_EQ(At(0, 0), Qt::blue) << "the zone's colour";
}

TEST_F(FrontPanel, APresetKeyRecallsWithinItsRangeAndFollowsNames)
{
    const char *const SCENES = "Unit Scene Manager";
    // The last four bytes are the first and last preset of the range, 10 and 11. Only 11 is
    // stored, so the later step up lands on an empty one.
    Set(OnPress(0), {30, 1, 0, 10, 0, 11});
    Send(SCENES, M_SCENE_STORE, UWORD(11));
    Tap(Key(0));
    Tap(DOWN);
    Tap(DOWN);
    Tap(SELECT);
    Tick(5);
    EXPECT_EQ(Number({SCENES, 0x1005}), 11);
    const QImage Before = Screen();
    Set({SCENES, M_SCENE_SET_NAME}, {0, 11, 'G', 'a', 'l', 'a', 0});
    Tick(5);
    const QImage Gala = Screen();
    EXPECT_NE(Gala, Before);
    for (const sValue &Key : {SELECT, UP, SELECT})
        Tap(Key);
    Tick(5);
    EXPECT_EQ(Screen(), Gala) << "an empty preset is not recalled";
}

TEST_F(FrontPanel, AZem16HasFourKeys)
{
    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET, "Small");
    // The fifth key's setting is kept and can be read back, but no switch is made for it and it is
    // missing from the status.
    Set(OnPress(4), Level(24, 2));
    Set({PANEL, 0x1028}, {22, 1, 4});
    EXPECT_THAT(Status(PANEL), ElementsAre(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 22, 1, 4));
    EXPECT_EQ(Bytes(OnPress(4)).at(0), 24);
    EXPECT_EQ(mClient.Find("Unit Front Panel Soft Switch Press 05 - Type = 24"), INVALID_HANDLE);
    EXPECT_EQ(Number({"Unit Front Panel LED 04", 0x1000}), 4);
}

TEST_F(FrontPanel, TheKeysOfAnotherModelKeepTheirPlaces)
{
    constexpr UWORD RESTORE = 10, RECALL = 14;
    const sValue LastOnPress = OnPress(7), FirstLED{PANEL, 0x1025};
    const tBytes OfZem16 = {1, 0, 0, 0, 0, 0, 0, 0, 0, 22, 1, 1, 22, 1, 2, 22, 1, 3, 22, 1, 4};
    Set(LastOnPress, Level(24, 2));
    const tBytes OfZem32 = [this] {
        const auto Bytes = Status(PANEL);
        return tBytes(Bytes.begin(), Bytes.end());
    }();
    // A recall changes just the keys that the data covers, so the eighth key keeps its setting; a
    // restore from the same data empties it.
    Set({PANEL, RECALL}, OfZem16);
    EXPECT_EQ(Number(FirstLED), 0x160101);
    EXPECT_EQ(Bytes(LastOnPress).at(0), 24);
    Set({PANEL, RESTORE}, OfZem16);
    EXPECT_THAT(Bytes(LastOnPress), ElementsAre(0));

    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET, "Small");
    Set({PANEL, RESTORE}, OfZem16);
    EXPECT_EQ(Number(FirstLED), 0x160101);
    // Data of eight keys fits four: the eighth key's setting is passed over, and the first LED is
    // cleared by its own empty entry, not by one of another key.
    Set({PANEL, RESTORE}, OfZem32);
    EXPECT_THAT(Status(PANEL), ElementsAre(1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
}

} // namespace
