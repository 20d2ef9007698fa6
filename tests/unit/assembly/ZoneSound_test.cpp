/*
 * The tests set up an audio unit through messages to its named objects and read back the gains
 * that result, in dB. Send and Reconfigure change its state, Tick lets its time pass, InputInto,
 * ZoneInto and OutputOf read gains, and Shown gives the value that a subscriber is told. Many
 * tests store a scene, move the same settings elsewhere, recall the scene and read at once or part
 * of the way through the fade. The steps within a test build on each other, because the unit keeps
 * its settings from one step to the next.
 */
#include "SoundTest.h"

#include "model/protocol/Scenes.h"
#include "model/scenes/UnitSceneSafesOrRecallFilter.h"

using testing::ElementsAre;

namespace {

class cZoneSendTest : public cSoundTest {
protected:
    // A send has a switch and a level, both numbered by 64 * Zone + Into. Zone 3 into mix 1 is
    // 193, so its switch is 0x50C1 and its level 0x20C1.
    void SendZone(int Zone, int Into, double dB)
    {
        Send("Mix Mixer", UWORD(0x5000 + 64 * Zone + Into), true);
        // Levels travel as 0x8000 for 0 dB with 256 steps to a dB, so -12 dB goes out as 0x7400.
        Send("Mix Mixer", UWORD(0x2000 + 64 * Zone + Into), Word(dB));
    }
};

TEST_F(cZoneSendTest, TheWaysOfACrossoverGetTheirZoneAndNothingElse)
{
    Reconfigure([](auto &Zones) {
        Zones.SetNumberOfZones(4);
        Zones.SetZonePairStereo(0, true);
        Zones.SetXOverWays(0, 2);
        Zones.SetXOverWays(3, 3);
    });
    // The ways follow the mixes of the zones themselves, in the order of the zones. With four
    // zones they begin at mix 4: two for zone 0, two for zone 1, which shares its pair's
    // crossover, and three for zone 3. Mixes 0 to 3 carry -1 because no zone feeds them.
    constexpr int ZONE_OF_MIX[] = {-1, -1, -1, -1, 0, 0, 1, 1, 3, 3, 3, -1, -1, -1, -1, -1};
    for (int Zone = 0; Zone < 16; ++Zone) {
        // All 256 combinations are read, so that a way that also gets a foreign zone is noticed as
        // well as one that gets none.
        for (int Mix = 0; Mix < 16; ++Mix)
            EXPECT_THAT(ZoneInto(Zone, Mix), Is(ZONE_OF_MIX[Mix] == Zone ? 0 : OFF)) << Zone << " into " << Mix;
    }
    EXPECT_THAT(OutputOf(10), Is(0));
    EXPECT_EQ(DSP(PROCESSOR_MIXER, BaseOfMix(4) + 64) & 0xF, 3u);
    EXPECT_THAT(Shown("Mix Mixer", 0x1004), ElementsAre(0x80, 0));

    // Two more zones push the ways up by two. Mix 4 now belongs to a zone of its own, so it must
    // lose the feed from zone 0, which turns up at mix 6, and its level must go back to off.
    Reconfigure([](auto &Zones) { Zones.SetNumberOfZones(6); });
    EXPECT_EQ(ZoneInto(0, 4), OFF);
    EXPECT_THAT(ZoneInto(0, 6), Is(0));
    EXPECT_THAT(Shown("Mix Mixer", 0x1004), ElementsAre(0, 0));
}

TEST_F(cZoneSendTest, APairSendsSideToSideOrLowerIntoOneMix)
{
    // The sends are made while the zones are still mono, so the test also shows that pairing keeps
    // the level of the left half.
    SendZone(0, 2, -3);
    SendZone(0, 4, -3);
    Reconfigure([](auto &Zones) {
        Zones.SetZonePairStereo(0, true);
        Zones.SetZonePairStereo(1, true);
    });
    // Into the pair of zones 2 and 3 each side keeps -3 dB and nothing crosses over. Into the mono
    // mix 4 both sides arrive 6 dB lower, at -9 dB, since they are summed there.
    EXPECT_THAT(
        (std::vector{ZoneInto(0, 2), ZoneInto(0, 3), ZoneInto(1, 2), ZoneInto(1, 3), ZoneInto(0, 4), ZoneInto(1, 4)}),
        ElementsAre(Is(-3), OFF, OFF, Is(-3), Is(-9), Is(-9)));

    // Gain and mute are set on zone 1, the right half, and read on zone 0 too: either half must
    // work for the whole pair. The gain here is in 1/256 dB without the offset that messages have.
    mUnit->GetAudioCore().GetMixMixer().SetSendGain(1, 3, -20 * 256);
    mUnit->GetAudioCore().GetMixMixer().SetSendMute(1, 4, true);
    EXPECT_THAT((std::vector{ZoneInto(0, 2), ZoneInto(1, 3), ZoneInto(0, 4)}), ElementsAre(Is(-20), Is(-20), OFF));
}

TEST_F(cZoneSendTest, TakesWhatFitsOfTheFirstVersionsRecord)
{
    // The old record is one byte of version and then 64 * 64 entries of six bytes, far more zones
    // and mixes than the 16 of this unit.
    std::vector<int> Record(1 + 64 * 64 * 6);
    Record[0] = 1;
    // The entry for zone 15 into mix 2 must be found by the old row length of 64. Its first two
    // bytes are a signed level in 1/256 dB: 0xF600 is -2560, which is -10 dB.
    std::ranges::copy(std::vector{0xF6, 0, 0, 0, 0, 1}, Record.begin() + 1 + (15 * 64 + 2) * 6);
    SendBytes("Mix Mixer", M_ALL_SET_CURRENT_STORE, Record);
    EXPECT_THAT(ZoneInto(15, 2), Is(-10));
}

TEST_F(cZoneSendTest, ACrossfadeTimeMakesARecallTakeThatLong)
{
    constexpr UWORD TICKS = 75; // 1.5 s
    // Three gains in a row are moved alike: the input's send, the zone's send and the zone's
    // fader. One expectation can then cover them all.
    const auto SetAll = [&](double dB) {
        Route(0, 1, dB);
        SendZone(0, 1, dB);
        Send("Mixer", 0x7101, Word(dB));
    };
    const auto All = [&] { return std::vector{InputInto(0, 1), ZoneInto(0, 1), OutputOf(1)}; };
    SetAll(0);
    // Every gain has a fade time of its own, so all three are set before the scene is stored.
    Send("Mixer", 0x3001, TICKS);
    Send("Mix Mixer", 0x3001, TICKS);
    Send("Mixer", 0x7181, TICKS);
    Send("Unit Scene Manager", 258, UWORD(0));
    SetAll(-30);

    Send("Unit Scene Manager", 0x1000, UWORD(0));
    // From -30 to 0 dB in 75 ticks makes 0.4 dB a tick. After 40 ticks 16 dB are done, which gives
    // -14 dB. After 72 ticks 1.2 dB are still to go, and four ticks later the fade has ended.
    Tick(40);
    EXPECT_THAT(All(), testing::Each(Is(-14)));
    Tick(32);
    EXPECT_THAT(All(), testing::Each(testing::Lt(-1)));
    Tick(4);
    EXPECT_THAT(All(), testing::Each(Is(0)));
}

TEST_F(cZoneSendTest, ACrossfadeBringsInNoOtherSourceAtTheOldLevel)
{
    Reconfigure([](auto &Zones) { Zones.SetInputPairStereo(2, true); });
    // The level is split evenly between crosspoint and fader, so that InputInto gives their sum
    // and both must behave for the sum to be right.
    const auto Set = [&](int Input, double dB) {
        Route(Input, 1, dB / 2);
        Send("Mixer", UWORD(0x7000 + Input), Word(dB / 2));
    };
    // Input 1 keeps its source, and so does the left half of the pair.
    const auto SetAll = [&](int Socket, double Loud, double Quiet) {
        // Three bytes for each input hold the type of its source first and the socket last. Input
        // 5 is the right half of the pair that begins at input 4, so the pair as a whole gets a
        // new source there.
        std::vector<int> Sources(16 * 3);
        for (const int Input : {1, 2, 5}) {
            Sources[std::size_t(3 * Input)] = int(eAudioSourceType::eLocalInput);
            Sources[std::size_t(3 * Input + 2)] = Socket;
        }
        SendBytes("Channel Mapper", 0x1000, Sources);
        for (const int Input : {0, 1, 4})
            Set(Input, Loud);
        Set(2, Quiet);
    };
    const auto Recall = [&] {
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        return std::vector{InputInto(0, 1), InputInto(1, 1), InputInto(2, 1), InputInto(4, 1)};
    };
    // 500 ticks are ten seconds, so a value that is read right after the recall still shows where
    // the fade begins.
    for (const int Input : {0, 1, 2, 4}) {
        Send("Mixer", UWORD(0x7040 + Input), UWORD(500));
        Send("Mixer", UWORD(0x3001 + 64 * Input), UWORD(500));
    }
    Send("Mixer", 0x7101, Word(0));
    SetAll(1, -30, 0);
    Send("Unit Scene Manager", 258, UWORD(0));

    SetAll(2, 0, -30);
    // Input 0 keeps its source and glides from its old 0 dB. Input 1 and the pair get another
    // source and must begin at the stored -30 dB, or the new source would burst in at the old
    // level; the pair reads 6 dB less in a mono zone. Input 2 may begin at its old -30 dB, as that
    // is the quieter end.
    EXPECT_THAT(Recall(), ElementsAre(Is(0), Is(-30), Is(-30), Is(-36)));
    // With the stored sources already in place nothing new comes in, so input 1 and the pair glide
    // from the old level as well.
    SetAll(1, 0, -30);
    EXPECT_THAT(Recall(), ElementsAre(Is(0), Is(0), Is(-30), Is(-6))) << "the sources are there already";
}

TEST_F(cZoneSendTest, ACrossfadeOpensAMutedRoomWithNothingAtTheOldLevel)
{
    constexpr UWORD ZONE_MUTE = 0x71C1, GROUP_MUTE = 0x72C0;
    const auto SetAll = [&](double dB) {
        Route(0, 1, dB);
        SendZone(3, 1, dB);
    };
    Send("Mixer", 0x3001, UWORD(500));
    Send("Mix Mixer", 0x3001 + 64 * 3, UWORD(500));
    Send("Mixer", 0x7101, Word(0));
    // This puts zone 1 into group 0, so that the group's mute closes the room just as the zone's
    // own does.
    Send("Mixer", 0x7AE0 + 32, true);
    SetAll(-30);
    Send("Unit Scene Manager", 258, UWORD(0));
    for (const UWORD Mute : {ZONE_MUTE, GROUP_MUTE}) {
        SetAll(0);
        Send("Mixer", Mute, true);
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        // The recall lifts the mute at once. The sources were not heard before it, so they start
        // at the stored -30 dB rather than glide down audibly from 0 dB.
        EXPECT_THAT((std::vector{OutputOf(1), InputInto(0, 1), ZoneInto(3, 1)}), ElementsAre(Is(0), Is(-30), Is(-30)));
    }
}

TEST_F(cZoneSendTest, ACrossfadeOpensARoomWithoutSourcesAtNoOldLevel)
{
    // This is the switch of input 0 into zone 1. It is stored on and turned off before each
    // recall, so the room is silent while its own fader stands at 0 dB.
    constexpr UWORD SEND_ON = 0x5001;
    Route(0, 1, 0);
    Send("Mixer", 0x7181, UWORD(500));
    Send("Mixer", 0x7101, Word(-30));
    Send("Unit Scene Manager", 258, UWORD(0));
    const auto OutputAfterRecall = [&] {
        Send("Mixer", 0x7101, Word(0));
        Send("Mixer", SEND_ON, false);
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        return OutputOf(1);
    };
    // With nothing playing, the fader takes its stored level at once instead of a ten second fade,
    // or the returning input would be loud at first.
    EXPECT_THAT(OutputAfterRecall(), Is(-30));
    Route(1, 3, 0);
    Send("Mixer", 0x7103, Word(0));
    // Zone 3 now sounds in zone 1 although its input is off, so a jump of the fader would be heard
    // and it has to glide from 0 dB.
    SendZone(3, 1, 0);
    EXPECT_THAT(OutputAfterRecall(), Is(0)) << "it plays another zone";
}

TEST_F(cZoneSendTest, ACrossfadeOpensAMutedRoomWithNoInputAtTheLevelThatOthersStillHear)
{
    constexpr UWORD LEVEL = 0x7000, FADE_TIME = 0x7040, MUTE_OF_ZONE_1 = 0x71C1, MUTE_OF_ZONE_2 = 0x71C2;
    Route(0, 1, 0);
    Route(0, 2, 0);
    Send("Mixer", 0x7101, Word(0));
    Send("Mixer", 0x7102, Word(0));
    Send("Mixer", FADE_TIME, UWORD(500));
    Send("Mixer", LEVEL, Word(-30));
    Send("Global Direct Outputs", 0x1001, true);
    Send("Unit Scene Manager", 258, UWORD(0));
    const auto AfterRecall = [&](bool IsOtherRoomMuted) {
        Send("Mixer", LEVEL, Word(0));
        Send("Mixer", MUTE_OF_ZONE_1, true);
        Send("Mixer", MUTE_OF_ZONE_2, IsOtherRoomMuted);
        Send("Unit Scene Manager", 0x1000, UWORD(0));
        return std::vector{InputInto(0, 1), InputInto(0, 2), GainAt(PROCESSOR_INPUT, 96)};
    };
    // The fader of the input serves several places but may not jump, because zone 2 and the direct
    // output still hear it. Only the way into the reopened zone 1 is held at -30 dB while the
    // others start their glide from 0 dB.
    EXPECT_THAT(AfterRecall(false), ElementsAre(Is(-30), Is(0), Is(0)));
    // With both rooms muted each of them opens at -30 dB, but the direct output still forbids the
    // fader itself to jump.
    EXPECT_THAT(AfterRecall(true), ElementsAre(Is(-30), Is(-30), Is(0))) << "it is heard at its direct output";
}

TEST_F(cZoneSendTest, ACrossfadeOpensAnInputAtNoLevelThatOthersStillHear)
{
    constexpr UWORD MUTE = 0x4001;
    const struct {
        const char *mWhat;
        UWORD mLevel, mFadeTime;
    } FADERS[] = {
        {"its own fader, in another room", 0x7000, 0x7040},
        {"its group's, from another input", 0x7280, 0x72A0},
        {"its zone's, from another input", 0x7101, 0x7181},
    };
    for (const auto &[Input, Zone] : {std::pair(0, 1), {0, 2}, {1, 1}}) {
        Route(Input, Zone, 0);
        Send("Mixer", UWORD(0x7100 + Zone), Word(0));
        // Inputs 0 and 1 join group 0, so that the group's fader moves both of them in the second
        // case.
        Send("Mixer", UWORD(0x72E0 + 32 * Input), true);
    }
    for (const auto &[What, Level, FadeTime] : FADERS) {
        Send("Mixer", FadeTime, UWORD(500));
        Send("Mixer", Level, Word(-30));
        Send("Unit Scene Manager", M_SCENE_STORE, UWORD(0));
        Send("Mixer", Level, Word(0));
        // Only the crosspoint of input 0 into zone 1 is muted. The recall opens it again, while
        // one of the other two routes still hears the fader that is on its way.
        Send("Mixer", MUTE, true);
        Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(0));
        // The reopened route must stay at -30 dB in total for the whole glide. With the zone's
        // fader still at 0 dB the crosspoint has to make up all 30 dB, and halfway, at -15 dB,
        // only 15. The lower of the other two routes is the one that the fader moves: 0 dB at
        // first, -15 dB after 250 of 500 ticks.
        for (const double Glided : {0, -15}) {
            EXPECT_NEAR(InputInto(0, 1) + OutputOf(1), -30, 0.3) << What;
            EXPECT_NEAR(std::min(InputInto(0, 2) + OutputOf(2), InputInto(1, 1) + OutputOf(1)), Glided, 0.3) << What;
            Tick(250);
        }
        // The next fader must begin from 0 dB and without a fade left over from this one.
        Send("Mixer", Level, Word(0));
        Send("Mixer", FadeTime, UWORD(0));
    }
}

TEST_F(cZoneSendTest, AStateThatIsSentAppliesWholeAlsoAfterARecallThatHasLeftItAlone)
{
    constexpr std::pair<const char *, UWORD> SETTINGS[] = {
        {"Mixer", 0x2003},
        {"Mix Mixer", 0x2003},
        {"Expander Return Mixer", 0x1803},
        {"Zone Channel Name Colour Manager", 0x1003},
        {"Multi Priority Ducker", 0x1003},
    };
    // The scene knows only two zones, while the settings below belong to zone 3, which exists only
    // after the change to four. Both this and the empty filter may limit the recall, but not a
    // state that is sent later.
    Reconfigure([](auto &Zones) { Zones.SetNumberOfZones(2); });
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(0));
    cUnitSceneSafesOrRecallFilter Nothing;
    std::ranges::fill(Nothing.Entries(), false);
    Send("Unit Scene Manager", M_SCENE_SET_RECALL_FILTERS, UWORD(0), Nothing);
    Reconfigure([](auto &Zones) { Zones.SetNumberOfZones(4); });
    for (const auto &[Object, Parameter] : SETTINGS) {
        Send(Object, Parameter, UWORD(0x4142));
        const auto State = Status(Object);
        // A second value makes the present state differ from the saved one, so that sending the
        // saved one back has something to change.
        Send(Object, Parameter, UWORD(0x4344));
        Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(0));
        // The recall must have left the second value alone, or the next check would prove nothing.
        EXPECT_NE(Status(Object), State) << Object;
        SendBytes(Object, M_ALL_SET_CURRENT_STORE, State);
        EXPECT_EQ(Status(Object), State) << Object;
    }
}

TEST_F(cZoneSendTest, APagingMicrophoneDucksAllThatItsZonePlaysByItsDepth)
{
    Route(0, 1, 0);
    Route(5, 1, 0);
    Route(0, 2, 0);
    SendZone(3, 1, 0);
    Send("Multi Priority Ducker", 0x1045, Word(15));
    // Input 5 is the paging microphone of zone 1, and the depth above is 15 dB. WaitForLinks comes
    // before the first level, so that the ducker is told of it.
    Send("Multi Priority Ducker", 0x10C1, UBYTE(5));
    WaitForLinks();
    const auto All = [&] { return std::vector{InputInto(0, 1), ZoneInto(3, 1), InputInto(5, 1), InputInto(0, 2)}; };

    SetLevel(INPUT_METERS, 5, -10);
    Tick(5);
    // The input and the zone that play in zone 1 both drop by 15 dB. The microphone itself and the
    // same input in zone 2 keep their level.
    EXPECT_THAT(All(), ElementsAre(Is(-15), Is(-15), Is(0), Is(0)));
    // A muted crosspoint means that the call is not for this room, so the ducking ends although
    // the microphone still has level. It takes longer to end than to begin, hence 120 ticks here
    // and 5 above.
    Send("Mixer", 0x4000 + 5 * 64 + 1, true);
    Tick(120);
    EXPECT_THAT(All(), ElementsAre(Is(0), Is(0), OFF, Is(0))) << "another zone is called";
    // With its switch off, the microphone is not part of this zone's programme at all, and it
    // ducks the zone even though the crosspoint is still muted.
    Send("Mixer", 0x5000 + 5 * 64 + 1, false);
    Tick(5);
    EXPECT_THAT(All(), ElementsAre(Is(-15), Is(-15), OFF, Is(0))) << "this zone never plays it";
    Send("Mixer", 0x5000 + 5 * 64 + 1, true);
    Send("Mixer", 0x4000 + 5 * 64 + 1, false);
    std::vector<int> Groups(32);
    Groups[7] = 1;
    // The list has one byte for each of 32 groups and puts this crosspoint into group 7. A mute
    // through the group must count just as its own mute did.
    SendBytes("Mixer", 0x82E0 + 5 * 64 + 1, Groups);
    Send("Mixer", 0x72C0 + 7, true);
    Tick(120);
    EXPECT_THAT(All(), ElementsAre(Is(0), Is(0), OFF, Is(0))) << "muted by its control group";
    Send("Mixer", 0x72C0 + 7, false);
    Tick(5);
    EXPECT_THAT(All(), ElementsAre(Is(-15), Is(-15), Is(0), Is(0)));
    SetLevel(INPUT_METERS, 5, OFF);
    Tick(120);
    EXPECT_THAT(All(), testing::Each(Is(0)));
}

// The tests drive the source selector of zone 1 and look at what reaches that zone. Sources are
// inputs, groups or presets, and Select and Current count their places in the list from 0.
class cSourceSelectorTest : public cSoundTest {
protected:
    static constexpr char SELECTOR[] = "Source Select Controller 02";
    enum eType { INPUT, GROUP, PRESET };
    struct sSource {
        eType mType;
        int mChannel;
    };

    cSourceSelectorTest()
    {
        // Six inputs start at level OFF in zone 1, so Heard lists just those that a test or the
        // selector has opened.
        for (int Input = 0; Input < 6; ++Input)
            Route(Input, 1, OFF);
    }

    /// As pages do it: the list, and at once all on levels.
    void SetSources(const std::vector<sSource> &Sources, double FirstLevel = 0)
    {
        std::vector<UBYTE> List;
        // An entry has four bytes: in use, type, and the channel with its high byte first. Channel
        // 0xFFFF stands for "Off", a source that plays nothing.
        for (const auto &[Type, Channel] : Sources)
            List.insert(List.end(), {1, UBYTE(Type), UBYTE(Channel >> 8), UBYTE(Channel)});
        // The list always goes out with room for 20 sources of four bytes, and the unused ones are
        // zero.
        List.resize(80);
        const cNetObject &Selector = mUnit->GetAudioCore().GetSourceSelector(1);
        mClient.Send(Selector, 0x1000, std::span(List));
        // All 20 on levels follow before Deliver, so the selector meets the new list while it
        // still has the old levels.
        for (UWORD Source = 0; Source < 20; ++Source)
            mClient.Send(Selector, UWORD(0x1001 + Source), Word(Source == 0 ? FirstLevel : 0));
        Deliver();
    }
    void Select(UBYTE Source) { Send(SELECTOR, 0x1040, Source); }
    int Current() { return Shown(SELECTOR, 0x1040).at(0); }

    std::vector<int> Heard()
    {
        std::vector<int> Inputs;
        for (int Input = 0; Input < 16; ++Input) {
            if (InputInto(Input, 1) != OFF)
                Inputs.push_back(Input);
        }
        return Inputs;
    }
};

TEST_F(cSourceSelectorTest, CrosspointsTravelOverTheFadeTimes)
{
    SetSources({{INPUT, 0xFFFF}, {INPUT, 0}, {INPUT, 1}});
    Send(SELECTOR, 0x1003, Word(-12));
    Select(1);
    EXPECT_THAT(InputInto(0, 1), Is(0));
    // A fade begins where a hand has left the crosspoint.
    Send("Mixer", 0x2001, Word(-2));

    Send(SELECTOR, 0x103D, UWORD(24));
    Send(SELECTOR, 0x103E, UWORD(48));
    // A fade runs between the level and a bottom of -72 dB. Input 1 rises 60 dB in 24 ticks, so it
    // is at -42 dB after 12. Input 0 falls from -2 dB by 70 dB in 48 ticks, so it has lost 17.5 dB
    // by then and is at -19.5 dB.
    Select(2);
    Tick(12);
    EXPECT_THAT(InputInto(0, 1), Is(-19.5));
    EXPECT_THAT(InputInto(1, 1), Is(-42));
    Tick(12);
    EXPECT_THAT(InputInto(0, 1), Is(-37));
    EXPECT_THAT(InputInto(1, 1), Is(-12));
    Tick(28);
    EXPECT_THAT(Heard(), ElementsAre(1));
    EXPECT_THAT(Shown("Mixer", 0x2041), ElementsAre(0x74, 0));

    // Place 3 lies behind the end of the list and must change nothing.
    Select(3);
    EXPECT_EQ(Current(), 2);
    Select(0);
    Tick(52);
    EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(cSourceSelectorTest, ItsSubscribersHearOfTheLevelsThatItsSourcesHave)
{
    SetSources({{INPUT, 0}, {GROUP, 2}});
    Select(0);
    Tick();
    Shown(SELECTOR, 0x1042);
    Shown(SELECTOR, 0x1043);
    // Told gives what has arrived since the last call, sorted by place and not by time. It then
    // clears the messages, so each expectation sees only its own step.
    const auto Told = [this] {
        Tick();
        std::vector<std::vector<int>> Values;
        for (const UWORD Level : {0x1042, 0x1043}) {
            for (const std::vector<int> &Value : mOther.Received(mShown.at({SELECTOR, Level})))
                Values.push_back(Value);
        }
        mOther.mMessages.clear();
        return Values;
    };
    // This call drops the values that the steps above have caused.
    Told();
    Select(1);
    EXPECT_THAT(Told(), ElementsAre(ElementsAre(0, 0), ElementsAre(0x80, 0)));
    Send("Mixer", 0x7282, Word(-16));
    EXPECT_THAT(Told(), ElementsAre(ElementsAre(0x70, 0)));
    SetSources({{GROUP, 2}});
    // The group moves to place 0 and keeps its -16 dB, although the on level that follows the list
    // is 0 dB. Place 1 is empty now and its subscribers are told 0.
    EXPECT_THAT(Told(), ElementsAre(ElementsAre(0x70, 0), ElementsAre(0, 0)));
}

TEST_F(cSourceSelectorTest, TheSourceThatIsHeardStaysTheCurrentOneWhileTheListChanges)
{
    SetSources({{INPUT, 0}, {INPUT, 1}, {INPUT, 2}, {INPUT, 4}});
    Select(2);
    EXPECT_EQ(Current(), 2);
    // The current place follows the source: input 2 moves from place 2 to place 1 and goes on
    // playing without being selected again.
    SetSources({{INPUT, 0}, {INPUT, 2}, {INPUT, 1}, {INPUT, 4}});
    EXPECT_EQ(Current(), 1);
    EXPECT_THAT(Heard(), ElementsAre(2));

    // A fade goes on with its source.
    Send(SELECTOR, 0x103E, UWORD(20));
    Select(3);
    Tick(8);
    SetSources({{INPUT, 2}, {INPUT, 1}, {INPUT, 4}});
    Tick(20);
    EXPECT_EQ(Current(), 2);
    EXPECT_THAT(Heard(), ElementsAre(4));

    // Input 2 becomes the right half of a pair.
    SendBytes(SELECTOR, 0x1017, {'C', 'a', 'f', 0xC3, 0xA9, 0});
    Reconfigure([](auto &Inputs) { Inputs.SetInputPairStereo(0, true); });
    // The right half of a pair cannot be a source of its own, so input 1 leaves the list. Input 4
    // moves from place 2 to place 1, and two sources remain.
    EXPECT_EQ(Current(), 1);
    EXPECT_THAT(Shown(SELECTOR, 0x103F), ElementsAre(2));
    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    EXPECT_EQ(mUnit->GetAudioCore().GetSourceSelector(1).NameOf(1), "Café");
    EXPECT_EQ(Status(SELECTOR).size(), 486u);
    EXPECT_THAT(Heard(), ElementsAre(4));
}

TEST_F(cSourceSelectorTest, AnEditOfTheListLeavesTheLevelOfWhatPlays)
{
    Route(1, 1, -20);
    SetSources({{INPUT, 0}, {INPUT, 1}});
    // Nothing was selected, but input 1 already sounds in the zone, so the selector takes it as
    // the current source and leaves its -20 dB alone.
    EXPECT_EQ(Current(), 1);
    EXPECT_THAT(InputInto(1, 1), Is(-20));
    SetSources({{INPUT, 0}, {INPUT, 1}, {INPUT, 2}});
    EXPECT_THAT(InputInto(1, 1), Is(-20));
    // A new on level for the source that plays is an edit meant for it, so the crosspoint follows
    // at once.
    Send(SELECTOR, 0x1002, Word(-6));
    EXPECT_THAT(InputInto(1, 1), Is(-6));
    Route(1, 1, -20);
    // Input 1 moves to place 0. The on level of that place changes to -6 dB, but for input 1 it is
    // what it was, so the level set by hand stays.
    SetSources({{INPUT, 1}, {INPUT, 2}}, -6);
    EXPECT_THAT(InputInto(1, 1), Is(-20));
    // The empty list leaves -6 dB at place 0. The next list changes that to 0 dB, which must not
    // pass for an edit of input 1's level.
    SetSources({}, -6);
    SetSources({{INPUT, 1}});
    EXPECT_THAT(InputInto(1, 1), Is(-20)) << "its place had another on level before";
}

TEST_F(cSourceSelectorTest, TheSourceThatIsMarkedIsHeardInPlaceOfOneThatIsGone)
{
    SetSources({{INPUT, 0}, {INPUT, 1}, {INPUT, 2}});
    Select(1);
    // Input 1 has gone and input 5 has taken its place, so input 5 is opened instead.
    SetSources({{INPUT, 0}, {INPUT, 5}, {INPUT, 2}});
    EXPECT_EQ(Current(), 1);
    EXPECT_THAT(Heard(), ElementsAre(5));
    // Input 5 is gone and place 1 now holds input 2, which was listed before, so the choice falls
    // to place 0.
    SetSources({{INPUT, 0}, {INPUT, 2}});
    EXPECT_EQ(Current(), 0);
    EXPECT_THAT(Heard(), ElementsAre(0));

    // Also of one that a recall has brought.
    Send("Unit Scene Manager", 258, UWORD(7));
    Select(1);
    Send("Unit Scene Manager", 0x1000, UWORD(7));
    Tick();
    EXPECT_EQ(Current(), 0);
    SetSources({{INPUT, 2}, {INPUT, 3}});
    EXPECT_EQ(Current(), 0);
    EXPECT_THAT(Heard(), ElementsAre(2));

    // A room that a recall has closed stays closed without its "Off", too.
    SetSources({{INPUT, 0}, {INPUT, 2}, {INPUT, 0xFFFF}});
    Select(2);
    Send("Unit Scene Manager", 258, UWORD(7));
    Select(1);
    Send("Unit Scene Manager", 0x1000, UWORD(7));
    Tick();
    EXPECT_EQ(Current(), 2);
    // Without "Off" the marked place is gone, yet no input may open by itself: the silence was
    // chosen.
    SetSources({{INPUT, 0}, {INPUT, 2}});
    EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(cSourceSelectorTest, SelectsGroupsAndPresetsAndFollowsRecalls)
{
    Send("Mixer", 0x7101, Word(-7));
    // The scene is stored before the list is made, with the zone at -7 dB, so that it can be told
    // from the 0 dB set afterwards.
    Send("Unit Scene Manager", 258, UWORD(7));
    Send("Mixer", 0x7101, Word(0));
    SetSources({{INPUT, 0}, {GROUP, 2}, {PRESET, 7}});
    Select(0);
    EXPECT_THAT(Shown("Mixer", 0x7282), ElementsAre(0, 0));
    mUnit->GetAudioCore().GetSourceSelector(1).SetSourceAndInform(1);
    EXPECT_THAT(Shown("Mixer", 0x7282), ElementsAre(0x80, 0));
    EXPECT_THAT(Heard(), ElementsAre());

    Select(2);
    EXPECT_THAT(OutputOf(1), Is(-7));
    Select(0);
    // A recall from elsewhere marks the preset as the current source too, and it must not replace
    // the three sources with the older list that the scene holds.
    Send("Unit Scene Manager", 0x1000, UWORD(7));
    EXPECT_EQ(Current(), 2);
    EXPECT_THAT(Shown(SELECTOR, 0x103F), ElementsAre(3));
}

TEST_F(cSourceSelectorTest, AZoneThatIsGoneLeavesTheGroupsToTheOthers)
{
    SetSources({{GROUP, 2}, {GROUP, 3}});
    Select(0);
    Reconfigure([](cMixerConfiguration &Configuration) { Configuration.SetNumberOfZones(1); });
    // The panel of the room still hangs there.
    Select(1);
    // Group 3 was asked for after the zone had gone, so group 2 has to stay open at 0 dB.
    EXPECT_THAT(Shown("Mixer", 0x7282), ElementsAre(0x80, 0));
}

TEST_F(cSourceSelectorTest, APresetIsTheCurrentOneUntilItsZoneIsRecalledAnew)
{
    SetSources({{INPUT, 0}, {INPUT, 1}, {PRESET, 7}});
    Send("Unit Scene Manager", 258, UWORD(7));
    Select(1);
    Select(2);
    // Preset 7 was stored while input 0 played. The selector shows the preset as its choice, not
    // the input that it brings.
    EXPECT_THAT(Heard(), ElementsAre(0));
    EXPECT_EQ(Current(), 2);
    Send("Unit Scene Manager", M_SCENE_UNDO_RECALL);
    Tick();
    EXPECT_THAT(Heard(), ElementsAre(1));
    EXPECT_EQ(Current(), 1);

    cUnitSceneSafesOrRecallFilter OtherZones;
    OtherZones.SetZone(1, false);
    Send("Unit Scene Manager", 258, UWORD(8));
    Send("Unit Scene Manager", M_SCENE_SET_RECALL_FILTERS, UWORD(8), OtherZones);
    Select(2);
    Send("Unit Scene Manager", 0x1000, UWORD(8));
    Tick();
    // Scene 8 leaves zone 1 out, so the room still plays what preset 7 has brought and stays
    // marked with it.
    EXPECT_THAT(Heard(), ElementsAre(0));
    EXPECT_EQ(Current(), 2);

    // Its preset is the one before that of the other zones.
    Select(2);
    Select(1);
    Send("Unit Scene Manager", 0x1000, UWORD(8));
    // The undo takes back scene 8 only. Input 1 was chosen after preset 7, so the mark must not
    // return to the preset.
    Send("Unit Scene Manager", M_SCENE_UNDO_RECALL);
    Tick();
    EXPECT_THAT(Heard(), ElementsAre(1));
    EXPECT_EQ(Current(), 1);

    // Levels change just then, and the next tick comes before the selector hears of the recall.
    Select(2);
    Send("Unit Scene Manager", M_SCENE_SET_RECALL_FILTERS, UWORD(8), cUnitSceneSafesOrRecallFilter());
    Send("Mixer", 0x2000 + 64 * 9 + 1, Word(-3));
    cZuNetMessage Recall, NextTick;
    Recall.SetValues(UWORD(8));
    Recall.mDestination = mClient.Find("Unit Scene Manager");
    Recall.mMethod = 0x1000;
    NextTick.mDestination = ROUTER_HANDLE;
    NextTick.mMethod = M_REG_TICK;
    for (cZuNetMessage *Message : {&Recall, &NextTick}) {
        Message->mConnectionId = LOCAL_CONNECTION;
        // Both messages are queued without a delivery in between, so the tick is handled right
        // after the recall and before the selector is told of it. The changed level of input 9
        // must not make it settle on preset 7 in that gap.
        SyscallSendMessage(*Message);
    }
    Tick();
    EXPECT_EQ(Current(), 1);

    Select(2);
    // A change of the number of zones is no recall, so the mark stays on the preset.
    for (const int Zones : {5, 6}) {
        Reconfigure([&](auto &Configuration) { Configuration.SetNumberOfZones(Zones); });
        EXPECT_EQ(Current(), 2) << Zones;
    }

    Send("Unit Scene Manager", P_SCENE_POWER_UP, UWORD(8));
    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    // The entries date from before the restart, so they are dropped and Current subscribes afresh.
    mShown.clear();
    EXPECT_EQ(Current(), 1);
}

TEST_F(cSourceSelectorTest, AChoiceDoesNotWaitForARecallThatFadesToTheSameLevels)
{
    SetSources({{INPUT, 0xFFFF}, {INPUT, 0}, {GROUP, 2}});
    Send("Mixer", 0x7101, Word(0));
    Send("Mixer", 0x7AE0 + 32 + 2, true);
    Send("Mixer", 0x3001, UWORD(500));
    Send("Mixer", 0x72A2, UWORD(500));
    // The scene holds both the crosspoint of input 0 and group 2 at off, and both have ten seconds
    // to get there.
    Send("Unit Scene Manager", 258, UWORD(7));
    Send("Mixer", 0x2001, Word(0));
    Send("Mixer", 0x7282, Word(0));
    const auto Sounds = [&] { return std::vector{InputInto(0, 1), OutputOf(1)}; };

    Send("Unit Scene Manager", 0x1000, UWORD(7));
    Tick(100);
    // After 100 of 500 ticks a fade of 72 dB has lost about 14 dB, so both are still well audible.
    EXPECT_THAT(Sounds(), testing::Each(testing::Gt(-20)));
    // The recall is heading for the same levels that "Off" asks for. The selector must still act,
    // or the room would go on sounding for eight more seconds.
    Select(0);
    EXPECT_THAT(Sounds(), testing::Each(OFF));
}

TEST_F(cSourceSelectorTest, AfterAResetNoOldSourceIsDriven)
{
    SetSources({{INPUT, 0}, {INPUT, 1}});
    Select(1);
    Send(SELECTOR, M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
    EXPECT_THAT(Shown(SELECTOR, 0x103F), ElementsAre(0));
    SetSources({{INPUT, 3}});
    // After the reset the selector no longer knows input 1 as its source, so it opens input 3 and
    // leaves input 1 as it is.
    EXPECT_THAT(Heard(), ElementsAre(1, 3));
}

// The tests let the compensator of zone 3 follow the noise at input 6. In gaps of the programme
// the zone's gain moves towards the noise level plus 28 dB, within -40 and 5 dB by default; while
// the programme plays, the gain is held.
class cAmbientCompensatorTest : public cSoundTest {
protected:
    static constexpr char COMPENSATOR[] = "Ambient Noise Compensator 04";
    static constexpr int ZONE = 3, MICROPHONE = 6;

    void SwitchOn()
    {
        Send(COMPENSATOR, 0x1001, UBYTE(MICROPHONE));
        Send(COMPENSATOR, 0x1008, true);
        WaitForLinks();
    }
    double GainAfterNoiseOf(double dB)
    {
        SetLevel(INPUT_METERS, MICROPHONE, dB);
        // Six seconds are enough for the whole way between the limits, 45 dB at 10 dB a second.
        Tick(300);
        return OutputOf(ZONE);
    }
    void SetFader(double dB) { Send("Mixer", UWORD(0x7100 + ZONE), Word(dB)); }
    static auto IsAbout(double dB) { return testing::DoubleNear(dB, 0.4); }
};

TEST_F(cAmbientCompensatorTest, FollowsTheNoiseWithinItsLimitsInGapsOfTheProgramme)
{
    SwitchOn();
    EXPECT_THAT(GainAfterNoiseOf(-28), IsAbout(0));
    // -10 dB of noise would ask for 18 dB and is held at the upper limit of 5. -80 dB would ask
    // for -52 and is held at -40.
    EXPECT_THAT(GainAfterNoiseOf(-10), Is(5));
    EXPECT_THAT(GainAfterNoiseOf(-80), Is(-40));
    EXPECT_THAT(Shown(COMPENSATOR, 0x100C), ElementsAre(1));

    // This lies just above the programme threshold of -68 dB, so it counts as programme and the
    // gain stays, although the noise asks for 0 dB.
    SetLevel(ZONE_METERS, ZONE, -66.5);
    Tick(3);
    EXPECT_THAT(GainAfterNoiseOf(-28), Is(-40));
    EXPECT_THAT(Shown(COMPENSATOR, 0x100C), ElementsAre(0));

    // The meter falls at once to the threshold, the gap time passes, and then the gain rises by 10 dB a second.
    SetLevel(ZONE_METERS, ZONE, OFF);
    Tick(12);
    EXPECT_THAT(OutputOf(ZONE), Is(-40));
    // The gain moves by 51/256 dB a tick, so 51 ticks bring a little over 10 dB, which the
    // tolerance of IsAbout allows for.
    Tick(51);
    EXPECT_THAT(OutputOf(ZONE), IsAbout(-30));

    // This is the upper limit. Unlike the noise, a new limit takes effect at once.
    Send(COMPENSATOR, 0x1006, Word(-35));
    EXPECT_THAT(OutputOf(ZONE), Is(-35));
}

TEST_F(cAmbientCompensatorTest, GoesOnAtItsRateFromWhereAHandHasPutTheFader)
{
    SwitchOn();
    EXPECT_THAT(GainAfterNoiseOf(-28), IsAbout(0));
    SetFader(-20);
    SetLevel(INPUT_METERS, MICROPHONE, -26);
    Tick(51);
    EXPECT_THAT(OutputOf(ZONE), IsAbout(-10));

    // Even a step of 1/256 dB arrives. Other pages are told the rate that it goes by.
    Shown(COMPENSATOR, 0x1007);
    Send(COMPENSATOR, 0x1007, Word(0.2));
    // The rate is kept as whole steps of 1/256 dB for each tick. 0.2 dB a second is 51 such steps,
    // shared by 50 ticks, so one a tick remains and 50 is told. 256 ticks therefore make exactly 1
    // dB.
    EXPECT_THAT(Shown(COMPENSATOR, 0x1007), ElementsAre(0x80, 50));
    SetFader(-20);
    Tick(256);
    EXPECT_THAT(OutputOf(ZONE), Is(-19));

    SetLevel(ZONE_METERS, ZONE, 0);
    Tick(3);
    SetFader(-30);
    EXPECT_THAT(GainAfterNoiseOf(-40), Is(-30)) << "programme holds what a hand has set";
}

TEST_F(cAmbientCompensatorTest, ARecallBringsTheLevelOfAZoneThatWasNotCompensated)
{
    const auto Recall = [this](int Ticks) {
        Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
        Tick(Ticks);
        return OutputOf(ZONE);
    };
    SwitchOn();
    SetLevel(INPUT_METERS, MICROPHONE, -10);
    SetLevel(ZONE_METERS, ZONE, 0);
    Tick(3);
    Send("Mixer", 0x7183, UWORD(100));
    SetFader(-10);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));

    SetFader(-25);
    Shown("Mixer", 0x7103);
    mOther.mMessages.clear();
    // The compensator is on both now and in the scene, so the stored -10 dB is out of date and is
    // not brought back.
    EXPECT_THAT(Recall(110), Is(-25));
    EXPECT_THAT(mOther.Received(mShown.at({"Mixer", 0x7103})), testing::IsEmpty()) << "not even for a moment";

    Send(COMPENSATOR, 0x1008, false);
    SetFader(OFF);
    EXPECT_THAT(Recall(110), Is(-10));

    // In a gap it goes on from the gain that the fade has reached.
    Send(COMPENSATOR, 0x1008, false);
    SetFader(-40);
    SetLevel(ZONE_METERS, ZONE, OFF);
    Tick(100);
    // The fade makes 0.3 dB a tick, so 25 ticks from -40 dB reach at most -32.5. A compensator
    // that began from the stored -10 dB would be far above that.
    EXPECT_THAT(Recall(25), testing::Lt(-30));
}

TEST_F(cAmbientCompensatorTest, NoRecallTakesBackACompensatedLevel)
{
    const auto Recall = [this](UWORD Scene) {
        Send(nScenes::OBJECT.mName, P_SCENE_RECALL, Scene);
        Tick(5);
        return OutputOf(ZONE);
    };
    // The scene is stored whole, and then one object is taken out of it by name. The request is
    // the number of the scene in two bytes, then the name and a closing zero.
    const auto StoreWithout = [this](UWORD Scene, const std::string &Object) {
        Send(nScenes::OBJECT.mName, M_SCENE_STORE, Scene);
        Tick(5);
        std::vector<int> Request = {0, Scene};
        Request.insert(Request.end(), Object.begin(), Object.end());
        Request.push_back(0);
        SendBytes(nScenes::OBJECT.mName, M_SCENE_REMOVE_OBJECTS, Request);
    };
    SwitchOn();
    SetLevel(ZONE_METERS, ZONE, 0);
    Tick(3);
    SetFader(-10);
    StoreWithout(0, "Mixer");
    StoreWithout(1, COMPENSATOR);

    SetFader(-25);
    EXPECT_THAT(Recall(0), Is(-25));
    EXPECT_THAT(Recall(1), Is(-25)) << "a preset that knows no compensator";
    SetFader(-5);
    Send(nScenes::OBJECT.mName, M_SCENE_UNDO_RECALL);
    EXPECT_THAT(OutputOf(ZONE), Is(-5)) << "the room may have emptied since";

    cUnitSceneSafesOrRecallFilter WithoutCompensator;
    // The scene has the fader at -5 dB and the compensator, but its filter leaves the compensator
    // out. That alone must not hand the fader back to the recall.
    WithoutCompensator.mANC[ZONE] = false;
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(2));
    Tick(5);
    Send(nScenes::OBJECT.mName, M_SCENE_SET_RECALL_FILTERS, UWORD(2), WithoutCompensator);
    SetFader(-30);
    EXPECT_THAT(Recall(2), Is(-30)) << "a recall that leaves the compensator alone";
}

TEST_F(cAmbientCompensatorTest, NewLimitsEndNoFadeToALevelWithinThem)
{
    SetLevel(ZONE_METERS, ZONE, 0);
    SwitchOn();
    Send("Mixer", 0x7183, UWORD(100));
    SetFader(-10);
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    Tick(5);
    Send(COMPENSATOR, 0x1008, false);
    SetFader(OFF);
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    Tick(20);
    // The lower limit of -20 dB lies above the point that the fade has reached, but the fade ends
    // at -10 dB, within the limits. It therefore goes on instead of jumping up to the limit.
    Send(COMPENSATOR, 0x1005, Word(-20));
    EXPECT_THAT(OutputOf(ZONE), testing::Lt(-21));
    Tick(90);
    EXPECT_THAT(OutputOf(ZONE), Is(-10));
    // An upper limit of -12 dB does exclude the present -10 dB, so the gain is lowered at once.
    Send(COMPENSATOR, 0x1006, Word(-12));
    EXPECT_THAT(OutputOf(ZONE), Is(-12));
}

TEST_F(cAmbientCompensatorTest, RestsInTheRightHalfOfAPairAndEndsWithItsMeter)
{
    SwitchOn();
    // Zone 3 becomes the right half and follows the fader of zone 2, so its own compensator has no
    // say and the noise no longer moves the gain.
    Reconfigure([](auto &Zones) { Zones.SetZonePairStereo(1, true); });
    Send("Mixer", 0x7102, Word(-3));
    EXPECT_THAT(GainAfterNoiseOf(-10), Is(-3));
    Send(nScenes::OBJECT.mName, M_SCENE_STORE, UWORD(0));
    WaitForLinks();
    Reconfigure([](auto &Zones) { Zones.SetZonePairStereo(1, false); });
    EXPECT_THAT(GainAfterNoiseOf(-10), Is(-3)) << "the end of a pair changes no sound";
    Send(nScenes::OBJECT.mName, P_SCENE_RECALL, UWORD(0));
    WaitForLinks();
    EXPECT_THAT(GainAfterNoiseOf(-10), Is(-3)) << "nor does a preset of the pair";
    // Neither the end of the pair nor the recall has switched the compensator on again. That takes
    // a new command, after which the noise counts as before.
    SwitchOn();
    EXPECT_THAT(GainAfterNoiseOf(-10), Is(5));

    Send(COMPENSATOR, 0x1000, UBYTE(14));
    SetLevel(ZONE_METERS, MICROPHONE, -10);
    Reconfigure([](auto &Zones) { Zones.SetNumberOfZones(6); });
    EXPECT_THAT(Shown(COMPENSATOR, 0x1008), ElementsAre(0));
    SwitchOn();
    // -40 dB of noise gives -12 dB. The -10 dB set at the zone meter with the microphone's number
    // would have driven the gain to 5 dB, so the input's meter is the one followed.
    EXPECT_THAT(GainAfterNoiseOf(-40), IsAbout(-12));
}

TEST_F(cAmbientCompensatorTest, KeepsItsSettingsInAnotherScaleThanItTellsThem)
{
    EXPECT_THAT(Status(COMPENSATOR), ElementsAre(1, 1, 0, 0xE4, 0, 0xBC, 0, 0, 12, 0x58, 0, 0x85, 0, 0, 51, 0));
    Send(COMPENSATOR, 0x1004, UWORD(300));
    Send(COMPENSATOR, 0x1007, UWORD(0x80FF));
    // The thresholds are told with other offsets than they are kept with: the kept -28 is told as
    // 10 dB, the kept -68 as -50 dB.
    EXPECT_THAT(Shown(COMPENSATOR, 0x1002), ElementsAre(0x8A, 0));
    EXPECT_THAT(Shown(COMPENSATOR, 0x1003), ElementsAre(0x4E, 0));
    // The time is kept in one byte, so 300 is limited to 255.
    EXPECT_THAT(Shown(COMPENSATOR, 0x1004), ElementsAre(0, 255));
    // 255 steps a second shared by 50 ticks leave 5 a tick, and that is told as 250.
    EXPECT_THAT(Shown(COMPENSATOR, 0x1007), ElementsAre(0x80, 250));
}

} // namespace
