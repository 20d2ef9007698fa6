/*
 * Feeds blocks of measured levels to a metering repeater and checks what its displays receive.
 * SendBlock plays the metering unit, cMeterDisplay links to one meter and collects its levels and
 * peaks, and the mixer object supplies gains and status commands. In between, the repeater spreads
 * the words of a block over its meters, applies attack, decay and peak hold, and derives the
 * post-fader levels, the highest level and the analyser. Levels are signed words, while gains and
 * ballistics are sent as words offset by 0x8000.
 */
#include "MessagingCoreTest.h"

#include "model/mixer/MeteringRepeaterBase.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The channel meters come in runs of 64, one place per channel, so INPUT_POST_PEQ is 4104 + 64 =
// 4168 and the second channel of a run is its first number plus 1.
enum : UWORD {
    INPUT_POST_TRIM = 4104,
    INPUT_POST_PEQ = 4168,
    INPUT_POST_FADER = 4680,
    ANALYSER = 5580,
    LOUDEST_BAND = 5581,
    SILENCE = 5584,
    ZERO = 5585,
    HIGHEST = 5586,
    ATTACK = 5587,
    DECAY = 5588,
    PEAK_HOLD = 5589,
    PEAK_RESET = 5590,
    INPUT_GAIN = 5591
};

using tValues = std::vector<SWORD>;

/// Keeps the levels of its one link.
class cMeterDisplay : public cRecordingObject {
public:
    // The name contains the method and the kind of link because the link finds its destination by
    // name; two displays of one meter, one synced and one plain, must not share it.
    explicit cMeterDisplay(UWORD Method, bool Sync = false)
        : cRecordingObject((Sync ? "Synced " : "Display ") + std::to_string(Method), 1), mMethod(Method)
    {
        // Whatever meter is picked, its updates arrive under PARAMETER_BASE, so Take can look for
        // that one method.
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Method,
                                              .mDestParam = PARAMETER_BASE,
                                              .mSourcePath = "Repeater",
                                              .mDestinationPath = GetName(),
                                              .mSync = Sync});
    }

    /// Level and peak of each update since the last call.
    std::vector<tValues> Take()
    {
        std::vector<tValues> Updates;
        for (const cZuNetMessage &Message : mMessages) {
            // The offsets are in bytes: the level is in bytes 0 and 1, the peak in 2 and 3.
            // Messages of other methods are skipped, but the clearing below discards them too.
            if (Message.mMethod == PARAMETER_BASE)
                Updates.push_back({Message.GetDataBufferSWORD(0), Message.GetDataBufferSWORD(2)});
        }
        mMessages.clear();
        return Updates;
    }

    const UWORD mMethod;
};

class cMeteringRepeaterTest : public cMessagingCoreTest {
protected:
    /// A block of the unit: silence but for some words, by place.
    void SendBlock(UWORD Method, std::size_t Words, const std::vector<std::pair<int, SWORD>> &Levels = {})
    {
        // Words that are not named stay at GAIN_OFF, so a meter that reacts must have got its
        // level from a named place.
        tValues Block(Words, GAIN_OFF);
        for (const auto &[Place, Level] : Levels)
            Block[std::size_t(Place)] = Level;
        mSources.Send(mRepeater, Method, std::span<const SWORD>(Block));
        // Delivers at once, so callers can look at their displays straight after this. Settings
        // sent before the block are still queued ahead of it and apply to it.
        Deliver();
    }

    cRecordingObject mMixer{"Mixer", 24770};
    cRecordingObject mSources{"Metering Sources"};
    // With two inputs and two mixes, a channel takes 10 / 2 = 5 words of INPUT_BLOCK_1, 8 / 2 = 4
    // of INPUT_BLOCK_2 and 20 / 2 = 10 of MIX_BLOCK.
    cMeteringRepeaterBase mRepeater{"Repeater", "", 2, 2};
};

constexpr UWORD INPUT_BLOCK_1 = 4096;
constexpr UWORD INPUT_BLOCK_2 = 4097;
constexpr UWORD MIX_BLOCK = 4098;
constexpr UWORD MONITOR_BLOCK = 4102;
constexpr UWORD ECHO_CANCELLER_BLOCK = 4103;

TEST_F(cMeteringRepeaterTest, FollowsMixerAndMeteringSources)
{
    mRepeater.CreateAssignments("Metering Sources", false, false);
    Deliver();
    EXPECT_EQ(mMixer.GetNumberOfInformListItems(28864), 1);
    EXPECT_EQ(mMixer.GetNumberOfInformListItems(28865), 1);
    const auto Links = [this] {
        std::vector<int> Links;
        for (UWORD Method = 4096; Method < 4096 + 10; ++Method)
            Links.push_back(mSources.GetNumberOfInformListItems(Method));
        return Links;
    };
    // The links are to 4097, 4098, 4099, 4103 and 4104, each one higher than the number of a block
    // that the repeater takes below.
    EXPECT_THAT(Links(), ElementsAre(0, 1, 1, 1, 0, 0, 0, 1, 1, 0));
    // The same call with true removes the links again, so the counts go back to 0.
    mRepeater.CreateAssignments("Metering Sources", true, false);
    Deliver();
    EXPECT_THAT(Links(), ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
}

TEST_F(cMeteringRepeaterTest, WhoLinksWithSyncHearsTheNextReadingAndThenOnlyChanges)
{
    const auto Measure = [this](int Times, SWORD Level) {
        for (int i = 0; i < Times; ++i)
            SendBlock(INPUT_BLOCK_1, 10, {{0, Level}});
    };
    // Measured before anybody has linked, so the level is already steady at -25000 when the
    // displays arrive.
    Measure(3, -25000);
    cMeterDisplay Synced(INPUT_POST_TRIM, true), Plain(INPUT_POST_TRIM);
    Deliver();
    Measure(3, -25000);
    Measure(3, -20000);
    // Three equal readings give the synced display one update, even though the level was the same
    // before it linked. The plain one hears all six.
    EXPECT_THAT(Synced.Take(), ElementsAre(tValues{-25000, -25000}, tValues{-20000, -20000}));
    EXPECT_EQ(Plain.Take().size(), 6u);

    // The level falls by 100, less than the decay step of 384, so it arrives at once. The peak
    // stays at -20000 until the reset, after which the next reading sets it to -20100, and that
    // change alone is worth an update.
    Measure(3, -20100);
    mSources.Send(mRepeater, PEAK_RESET, UBYTE(0));
    Measure(3, -20100);
    EXPECT_THAT(Synced.Take(), ElementsAre(tValues{-20100, -20000}, tValues{-20100, -20100}));
}

TEST_F(cMeteringRepeaterTest, RisesFastFallsSlowlyAndHoldsPeaks)
{
    cMeterDisplay Display(INPUT_POST_PEQ + 1);
    Deliver();
    const auto Measure = [&](SWORD Level) {
        SendBlock(INPUT_BLOCK_1, 10, {{6, Level}});
        return Display.Take();
    };
    // The peak jumps to the reading at once while the level climbs by the attack step: GAIN_OFF is
    // -32767, and 10240 more is -22527. The fourth step would pass the reading and stops at 0.
    EXPECT_THAT(Measure(0), ElementsAre(ElementsAre(-22527, 0)));
    EXPECT_THAT(Measure(0), ElementsAre(ElementsAre(-12287, 0)));
    EXPECT_THAT(Measure(0), ElementsAre(ElementsAre(-2047, 0)));
    EXPECT_THAT(Measure(0), ElementsAre(ElementsAre(0, 0)));
    // The decay step is 384. The readings of 0 after the first one have not renewed the peak,
    // whose age counts from when it was first reached.
    EXPECT_THAT(Measure(GAIN_OFF), ElementsAre(ElementsAre(-384, 0)));
    // The peak came 4 measurements before the last one and goes after 25.
    for (int i = 5; i <= 24; ++i)
        EXPECT_THAT(Measure(-8000), ElementsAre(ElementsAre(std::max(-8000, -384 * (i - 3)), 0))) << i;
    // The level reached -8000 in the last round of the loop, where -384 * 21 = -8064 is limited to
    // the reading. Now the peak has expired too and starts again from the present level.
    EXPECT_THAT(Measure(-8000), ElementsAre(ElementsAre(-8000, -8000)));

    // 0xFFFF is a step of 32767 up and 0 a step of 32768 down, so the level follows a reading in
    // one measurement. A hold of 0 keeps the peak until it is reset, as the 30 rounds below show.
    mSources.Send(mRepeater, ATTACK, UWORD(0xFFFF));
    mSources.Send(mRepeater, DECAY, UWORD(0));
    mSources.Send(mRepeater, PEAK_HOLD, UWORD(0));
    EXPECT_THAT(Measure(100), ElementsAre(ElementsAre(100, 100)));
    for (int i = 0; i < 30; ++i)
        EXPECT_THAT(Measure(-9000), ElementsAre(ElementsAre(-9000, 100)));
    mSources.Send(mRepeater, PEAK_RESET);
    EXPECT_THAT(Measure(-9000), ElementsAre(ElementsAre(-9000, -9000)));

    // Steps away from the reading.
    mSources.Send(mRepeater, ATTACK, UWORD(0x7F00));
    mSources.Send(mRepeater, DECAY, UWORD(0x8100));
    for (const SWORD Reading : {GAIN_OFF, SWORD(0)})
        EXPECT_EQ(Measure(Reading).at(0).at(0), -9000);
}

TEST_F(cMeteringRepeaterTest, GivesEachWordOfABlockItsMeter)
{
    // The place of the second channel's word in its block.
    const struct {
        // The places lie in the second half of the channel blocks, so a mix-up of channel and word
        // order shows up. In MIX_BLOCK the runs skip one between words 16 and 17: 5129 is followed
        // by 5257 and not by 5193. The words of MONITOR_BLOCK map straight on, 5448 plus the
        // place.
        UWORD mBlock;
        std::size_t mWords;
        int mPlace;
        UWORD mMeter;
        bool mIsReduction;
    } CASES[] = {
        {INPUT_BLOCK_1, 10, 5, 4105, false},
        {INPUT_BLOCK_1, 10, 7, 4233, false},
        {INPUT_BLOCK_1, 10, 8, 4297, false},
        {INPUT_BLOCK_1, 10, 9, 4361, false},
        {INPUT_BLOCK_2, 8, 4, 4425, false},
        {INPUT_BLOCK_2, 8, 5, 4489, false},
        {INPUT_BLOCK_2, 8, 6, 4553, true},
        {INPUT_BLOCK_2, 8, 7, 4617, true},
        {MIX_BLOCK, 20, 10, 4745, false},
        {MIX_BLOCK, 20, 11, 4809, false},
        {MIX_BLOCK, 20, 12, 4873, false},
        {MIX_BLOCK, 20, 13, 4937, false},
        {MIX_BLOCK, 20, 14, 5001, false},
        {MIX_BLOCK, 20, 15, 5065, false},
        {MIX_BLOCK, 20, 16, 5129, false},
        {MIX_BLOCK, 20, 17, 5257, false},
        {MIX_BLOCK, 20, 18, 5321, true},
        {MIX_BLOCK, 20, 19, 5385, true},
        {MONITOR_BLOCK, 70, 0, 5448, false},
        {MONITOR_BLOCK, 70, 7, 5455, false},
        {MONITOR_BLOCK, 70, 38, 5486, false},
        {MONITOR_BLOCK, 70, 39, 5487, false},
        {ECHO_CANCELLER_BLOCK, 48, 47, 5702, false},
    };
    for (const auto &[Block, Words, Place, Meter, IsReduction] : CASES) {
        SCOPED_TRACE(Meter);
        cMeterDisplay Display(Meter);
        Deliver();
        // From silence at -32767 the reading is closer than one attack step, so the first block
        // already shows it in full.
        SendBlock(Block, Words, {{Place, -31000}});
        // Reductions arrive as three bytes without a peak, which Take could not read. 0x86E8 is
        // -31000 as a signed word.
        if (IsReduction)
            EXPECT_THAT(Display.Received(PARAMETER_BASE), ElementsAre(ElementsAre(0x86, 0xE8, 0)));
        else
            EXPECT_THAT(Display.Take(), ElementsAre(ElementsAre(-31000, -31000)));
        // Received leaves the messages in place, unlike Take, so they are cleared here before the
        // second check.
        Display.mMessages.clear();
        // One word short, the block is refused as a whole, even for meters whose words it
        // contains.
        SendBlock(Block, Words - 1);
        EXPECT_THAT(Display.Take(), IsEmpty());
    }
}

TEST_F(cMeteringRepeaterTest, DropsBlocksWhileTooManyMessagesWait)
{
    cMeterDisplay Display(INPUT_POST_TRIM);
    Deliver();
    mSources.Send(mRepeater, INPUT_BLOCK_1, std::span<const SWORD>(tValues(10)));
    // These queue up behind the block, so they are still waiting when the repeater gets to it.
    // They go to the mixer and do nothing there but fill the queue.
    for (int i = 0; i < 2001; ++i)
        mSources.Send(mMixer, NON_PARAMETER_BASE);
    Deliver();
    EXPECT_THAT(Display.Take(), IsEmpty());
    // The queue is empty again, and the repeater takes blocks as before without being told to.
    SendBlock(INPUT_BLOCK_1, 10);
    EXPECT_THAT(Display.Take(), testing::SizeIs(1));
}

TEST_F(cMeteringRepeaterTest, AddsTheFaderToTheLevelAheadOfIt)
{
    cMeterDisplay Display(INPUT_POST_FADER);
    mSources.Send(mRepeater, ATTACK, UWORD(0xFFFF));
    mSources.Send(mRepeater, DECAY, UWORD(0));
    // A hold of one measurement lets the peak follow the level, so both can be compared with the
    // same sum. A hold of 0 would keep the highest sum of the earlier cases.
    mSources.Send(mRepeater, PEAK_HOLD, UWORD(1));
    Deliver();
    // The gain is offset by 0x8000, so 0x8100 adds 256 and turns -1000 into -744. A sum of -24576
    // is still shown, but one less becomes GAIN_OFF. A silent level stays GAIN_OFF whatever the
    // gain adds.
    const struct {
        UWORD mGain;
        SWORD mLevel;
        SWORD mSum;
    } CASES[] = {{0, 0, GAIN_OFF},
                 {0x8000 - 24576, 0, -24576},
                 {0x8000 - 24576, -1, GAIN_OFF},
                 {0x8100, GAIN_OFF, GAIN_OFF},
                 {0x8100, -1000, -744}};
    for (const auto &[Gain, Level, Sum] : CASES) {
        mMixer.Send(mRepeater, INPUT_GAIN, Gain);
        // Word 4 is the last of the first channel's five and holds the level ahead of its fader.
        // The single update expected below shows that the new gain sends none by itself.
        SendBlock(INPUT_BLOCK_1, 10, {{4, Level}});
        EXPECT_THAT(Display.Take(), ElementsAre(ElementsAre(Sum, Sum)));
    }
}

TEST_F(cMeteringRepeaterTest, ShowsTheHighestLevelSinceTheLastBlockOfTheMixes)
{
    cMeterDisplay Highest(HIGHEST);
    cMeterDisplay Silence(SILENCE);
    cRecordingObject Zero("Zero");
    Link({.mSourceParam = ZERO, .mDestParam = PARAMETER_BASE, .mSourcePath = "Repeater", .mDestinationPath = "Zero"});
    mSources.Send(mRepeater, ATTACK, UWORD(0xFFFF));
    // The compressor's side chain of a mix and the meter behind an input's compressor don't count.
    SendBlock(INPUT_BLOCK_1, 10, {{0, -500}, {2, 900}});
    SendBlock(MIX_BLOCK, 20, {{6, -700}, {7, 900}});
    // One update for two blocks: the input block only contributes its -500, and the mix block
    // closes the round and sends the result.
    EXPECT_THAT(Highest.Take(), ElementsAre(ElementsAre(-500, -500)));
    SendBlock(MIX_BLOCK, 20);
    // Nothing but silence came since the last mix block, so the level decays from -500 by the
    // default 384 to -884. The earlier -500 remains as the peak.
    EXPECT_THAT(Highest.Take(), ElementsAre(ElementsAre(-884, -500)));
    // SILENCE and ZERO go out with the mix blocks too, twice here, so whatever is linked to them
    // keeps being updated.
    EXPECT_THAT(Silence.Take(), ElementsAre(ElementsAre(GAIN_OFF, GAIN_OFF), ElementsAre(GAIN_OFF, GAIN_OFF)));
    EXPECT_THAT(Zero.Received(PARAMETER_BASE), ElementsAre(ElementsAre(0), ElementsAre(0)));
}

TEST_F(cMeteringRepeaterTest, SumsTheAnalyserUp)
{
    cRecordingObject Page("Page");
    for (const UWORD Method : {ANALYSER, LOUDEST_BAND}) {
        Link({.mSourceParam = Method, .mDestParam = Method, .mSourcePath = "Repeater", .mDestinationPath = "Page"});
    }
    mSources.Send(mRepeater, ATTACK, UWORD(0xFFFF));
    // Band 3 on the right and band 9 on the left are the loudest.
    SendBlock(MONITOR_BLOCK, 70, {{8 + 9, -256}, {8 + 31 + 3, -256}, {8 + 3, -512}});
    std::vector<int> Expected;
    for (int Band = 0; Band < 31; ++Band) {
        const bool IsLoud = Band == 3 || Band == 9;
        // -256 is 0xFF00 and GAIN_OFF is 0x8001, high byte first. The byte behind the 31 words
        // names the loudest band; bands 3 and 9 are equal, and the lower one is named.
        Expected.insert(Expected.end(), {IsLoud ? 0xFF : 0x80, IsLoud ? 0 : 1});
    }
    Expected.push_back(3);
    EXPECT_THAT(Page.Received(ANALYSER), ElementsAre(Expected));
    EXPECT_THAT(Page.Received(LOUDEST_BAND), ElementsAre(ElementsAre(3)));
}

TEST_F(cMeteringRepeaterTest, KeepsItsBallisticsInAStatusRecord)
{
    cRecordingObject Page("Page");
    Link({.mSourceParam = DECAY,
          .mDestParam = DECAY,
          .mSourcePath = "Repeater",
          .mDestinationPath = "Page",
          .mSync = true});
    // A synced link gets the present value straight away: 0x7E80 is the default decay, 384 below
    // 0x8000.
    EXPECT_THAT(Page.Received(DECAY), ElementsAre(ElementsAre(0x7E, 0x80)));

    // The record is a version, attack, decay and peak hold. The one with version 2 is refused, so
    // the status read after it must equal the one before.
    mMixer.Send(mRepeater, M_ALL_SET_CURRENT_STORE, UBYTE(1), UWORD(0x9000), UWORD(0x7F00), UWORD(10));
    mMixer.Send(mRepeater, M_ALL_GET_CURRENT_STORE);
    mMixer.Send(mRepeater, M_ALL_SET_CURRENT_STORE, UBYTE(2), UWORD(0), UWORD(0), UWORD(0));
    mMixer.Send(mRepeater, M_ALL_GET_CURRENT_STORE);
    mMixer.Send(mRepeater, M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
    mMixer.Send(mRepeater, M_ALL_GET_CURRENT_STORE);
    ExpectErrorTrace("Surface Metering Repeater - Mismatch version numbers");
    Deliver();
    const std::vector<int> Status = {1, 0x90, 0, 0x7F, 0, 0, 10};
    // The third reply holds the defaults: 0xA800 is a rise of 10240, 0x7E80 a fall of 384, and the
    // hold is 25 measurements.
    EXPECT_THAT(mMixer.Received(M_REPLY_OK), ElementsAre(Status, Status, ElementsAre(1, 0xA8, 0, 0x7E, 0x80, 0, 25)));
    // Received still has the first value from the link. The refused record adds none, so two more
    // follow, one from the accepted record and one from the defaults.
    EXPECT_THAT(Page.Received(DECAY),
                ElementsAre(ElementsAre(0x7E, 0x80), ElementsAre(0x7F, 0), ElementsAre(0x7E, 0x80)));
}

TEST(MeteringParameter, IsTheMeterAtAPointThatUsersPick)
{
    // The channel is added to the first meter of the point's run, for example 4296 + 63 = 4359.
    // Points 0 and 20 lie just outside the known ones and give 0 with a trace.
    EXPECT_EQ(GetMeteringParameter(eMeterInputPostTrim, 0), 4104);
    EXPECT_EQ(GetMeteringParameter(eMeterInputPostPEQ, 1), 4169);
    EXPECT_EQ(GetMeteringParameter(eMeterInputPostDelay, 63), 4359);
    EXPECT_EQ(GetMeteringParameter(eMeterZonePostPEQ, 2), 4874);
    EXPECT_EQ(GetMeteringParameter(eMeterZonePostFader, 2), 5066);
    EXPECT_EQ(GetMeteringParameter(eMeterZonePostLimiter, 2), 5130);
    EXPECT_EQ(GetMeteringParameter(eMeterSignalGenerator, 7), 5455);
    ExpectErrorTrace("Unknown MeteringPoint = 0");
    ExpectErrorTrace("Unknown MeteringPoint = 20");
    EXPECT_EQ(GetMeteringParameter(eMeterType(0), 1), 0);
    EXPECT_EQ(GetMeteringParameter(eMeterType(20), 1), 0);
}

} // namespace
