/*
 * Checks what single settings do to the sound: inserts, direct outputs, the stereo image, the
 * monitor and the signal generator, and how a few objects store and show their values. A test
 * sends messages by object name and parameter number, lets ticks pass where a change takes time,
 * and then compares gains read from the DSP words or the values that an object shows. The order of
 * messages and ticks is part of what is tested. Inputs, zones and pairs count from 0 in the code
 * but from 1 in object names, so pair 1 is inputs 2 and 3, named 03 and 04.
 */
#include "SoundTest.h"

#include <complex>

using testing::ElementsAre;

namespace {

class cInsertTest : public cSoundTest {
protected:
    static constexpr UWORD INSERT_A_RETURNS = 0x1001, ZONE_RETURNS = 0x1003;

    /// Local input 1 feeds these returns, nothing the others.
    void Patch(UWORD Table, std::initializer_list<std::size_t> Returns)
    {
        // Three bytes for a return, all 0 at first. The first is the kind of source, 0 for a local
        // input and 1 for none; the others stay 0, which means input 1.
        std::vector<int> Sources(16 * 3);
        for (std::size_t Return = 0; Return < 16; ++Return)
            Sources[3 * Return] = std::ranges::count(Returns, Return) ? 0 : 1;
        // The message covers the whole table, so a return that is not listed loses the source it
        // had.
        SendBytes("Channel Mapper", Table, Sources);
    }
    /// The gains of send, return and the way past both.
    std::vector<double> InsertAOf(int Input)
    {
        // An input has a block of 128 words: for input 2 these are the words 350, 278 and 279.
        return {GainAt(PROCESSOR_INPUT, 128 * Input + 94), GainAt(PROCESSOR_INPUT, 128 * Input + 22),
                GainAt(PROCESSOR_INPUT, 128 * Input + 23)};
    }
    double ReturnOfMix(int Mix) { return GainAt(PROCESSOR_MIX, BaseOfMix(Mix) + 1); }
};

TEST_F(cInsertTest, APairTakesItsReturnsWhileTheyArePatchedAndNotBypassed)
{
    const std::string Insert = "Insert 1, Input Channel 03 - Intermediate";
    // Pair 1 is inputs 2 and 3, which one Intermediate object controls together. That is why both
    // of their returns are patched.
    Reconfigure([](auto &Inputs) { Inputs.SetInputPairStereo(1, true); });
    Patch(INSERT_A_RETURNS, {2, 3});
    Send(Insert, 0x1002, UBYTE(2));
    // After three ticks the return and the way past it both still stand at -64 dB. The fourth
    // opens the one and closes the other.
    Tick(3);
    EXPECT_THAT(InsertAOf(2), ElementsAre(testing::_, Is(-64), Is(-64)));
    Tick();
    EXPECT_THAT(Shown(Insert, 0x1000), ElementsAre(1));
    for (const int Input : {2, 3})
        EXPECT_THAT(InsertAOf(Input), ElementsAre(Is(0.26), Is(-4.22), OFF));

    // The bypass closes the return and opens the way past it, while the send keeps its gain.
    Send(Insert, 0x1001, true);
    Tick(4);
    EXPECT_THAT(InsertAOf(3), ElementsAre(Is(0.26), OFF, Is(0)));
    // The bypass ends before the patch goes, so that in the end it is the missing source alone
    // that keeps the return closed.
    Send(Insert, 0x1001, false);
    Patch(INSERT_A_RETURNS, {});
    Tick(4);
    EXPECT_THAT(Shown(Insert, 0x1000), ElementsAre(0));
    EXPECT_THAT(InsertAOf(3), ElementsAre(Is(0.26), OFF, Is(0)));
}

TEST_F(cInsertTest, StaysAssignedOverARestartAndNewZonesButNotInACrossoverWay)
{
    Patch(INSERT_A_RETURNS, {2});
    Patch(ZONE_RETURNS, {1, 4});
    // The unit starts again without a new patch, so what is heard afterwards comes from its stored
    // settings.
    Stop();
    Start(nZemUnitType::ZEM_16_MOBBET);
    Tick(4);
    EXPECT_THAT(InsertAOf(2), ElementsAre(Is(12.04), Is(-12.04), OFF));
    EXPECT_THAT(ReturnOfMix(4), Is(-12.04));

    // Ways take the mixes right behind the zones. With zones 0 to 3, mix 4 turns from a zone into
    // the first way, so its return must close although its table entry had a source. Zone 1 keeps
    // its insert.
    Reconfigure([](auto &Zones) {
        Zones.SetNumberOfZones(4);
        Zones.SetXOverWays(0, 2);
    });
    Tick(4);
    EXPECT_THAT(Shown("Insert, Zone Channel 02 - Intermediate", 0x1000), ElementsAre(1));
    EXPECT_THAT(ReturnOfMix(1), Is(-12.04));
    EXPECT_EQ(ReturnOfMix(4), OFF);
}

TEST_F(cInsertTest, ReadsTheFirstVersionAndUpdatesScenesOnlyAfterAChange)
{
    const std::string Insert = "Insert, Zone 01";
    // Takes the method of the last message that the client got, which is the reply to this
    // request.
    const auto Update = [&] {
        Send(Insert, M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE);
        return mClient.mMessages.back().mMethod;
    };
    Send(Insert, M_CURRENT_STORE_TRACKING_CHANGES, true);
    // Nothing has changed since the tracking began, so there is nothing to update.
    EXPECT_EQ(Update(), M_REPLY_FAIL);
    // These bytes are of version 1. The store counts as a change, and the reply is in version 2:
    // its last value is 2 where the old data had 0.
    SendBytes(Insert, M_ALL_SET_CURRENT_STORE, {1, 1, 0});
    EXPECT_EQ(Update(), M_REPLY_OK);
    EXPECT_THAT(mClient.Received(M_REPLY_OK).back(), ElementsAre(2, 1, 2));
}

TEST_F(cSoundTest, APresetThatIsStoredRightBehindAMoveOfAGraphicEqualiserHoldsItsSound)
{
    const std::string Equaliser = nGraphicEQ::BLOCKS.mOfZone.Intermediate(1);
    const auto Move = [&](double dB) { Send(Equaliser, nGraphicEQ::FADER[9].mId, Word(dB)); };
    Tick();
    // A copy of all DSP words, so that any difference in sound counts and not just that of one
    // filter.
    const auto Flat = mDSPWords;
    // No tick comes between them.
    Move(12);
    // The store must take the fader's new value although no tick has passed since the move.
    Send("Unit Scene Manager", M_SCENE_STORE, UWORD(0));
    Tick();
    const auto Moved = mDSPWords;
    // Without this check the comparison after the recall would also hold if the move had done
    // nothing.
    EXPECT_NE(Moved, Flat);
    // Puts the fader back, so that the recall has something to change and its undo leads to the
    // flat sound.
    Move(0);
    Send("Unit Scene Manager", P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(mDSPWords, Moved);
    Send("Unit Scene Manager", M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mDSPWords, Flat);
}

TEST_F(cSoundTest, ADirectOutputFollowsWhatAllAreToldToFollow)
{
    // The mixer gets -10 dB for the input and -5 dB for its group. A trim of 3 dB thus gives 3 -
    // 10 = -7 with the fader alone, and 3 - 10 - 5 = -12 when all is followed. The mute counts
    // only in the rows that follow it.
    const struct {
        const char *mWhat;
        bool mFader, mMute, mAll, mMuted;
        double mTrim, mGain;
    } CASES[] = {
        {"nothing", false, false, false, true, 3, 3},
        {"a trim near 0 dB", false, false, false, false, 0.19, 0},
        {"the fader", true, false, false, true, 3, -7},
        {"the mute", false, true, false, true, 3, OFF},
        {"all: the group, too", false, false, true, false, 3, -12},
        {"all: the mute, too", false, false, true, true, 3, OFF},
    };
    // The right half of a pair follows the left one's fader.
    Reconfigure([](auto &Inputs) { Inputs.SetInputPairStereo(1, true); });
    // Level, group and mute go to input 2, the left half, but the gain is read at input 3.
    Send("Mixer", 0x7002, Word(-10));
    Send("Mixer", 0x7280, Word(-5));
    Send("Mixer", 0x72E0 + 2 * 32, true);
    for (const auto &Case : CASES) {
        Send("Global Direct Outputs", 0x1001, Case.mFader);
        Send("Global Direct Outputs", 0x1002, Case.mMute);
        Send("Global Direct Outputs", 0x1003, Case.mAll);
        Send("Mixer", 0x7082, Case.mMuted);
        Send("Direct Output, Input Channel 04", 0x1001, Word(Case.mTrim));
        EXPECT_THAT(GainAt(PROCESSOR_INPUT, 3 * 128 + 96), Is(Case.mGain)) << Case.mWhat;
    }
    Send("Global Direct Outputs", 0x1000, UBYTE(4));
    EXPECT_EQ(DSP(PROCESSOR_INPUT, 0x8000 + 28), 912u);
}

TEST_F(cSoundTest, TheStereoImageMixesThePairsTwoSources)
{
    // At mode 0 the factors fit the squares of cosine and sine of (100 - width) * 0.45 degrees:
    // width 50 gives 22.5 degrees, hence 0.854 and 0.146. Modes 2 and 3 turn the sign of one
    // source, 5 and 6 play one source on both sides. Mode 7 adds the right source on the left side
    // and subtracts it on the right, scaled by the width.
    const struct {
        UBYTE mMode;
        UWORD mWidth;
        /// Left from left, left from right, right from right, right from left.
        std::vector<double> mFactors;
    } CASES[] = {
        {0, 100, {1, 0, 1, 0}},
        {0, 0, {0.5, 0.5, 0.5, 0.5}},
        {0, 50, {0.854, 0.146, 0.854, 0.146}},
        {1, 100, {0, 1, 0, 1}},
        {2, 50, {-0.854, 0.146, 0.854, -0.146}},
        {3, 50, {0.146, -0.854, -0.146, 0.854}},
        {4, 100, {0.5, 0.5, 0.5, 0.5}},
        {5, 100, {1, 0, 0, 1}},
        {6, 100, {0, 1, 1, 0}},
        {7, 0, {1, 0, 0, 1}},
        {7, 89, {1, 0.398, -0.398, 1}},
    };
    const auto Factors = [&] {
        std::vector<double> Found;
        // Words 0 and 1 of the blocks of inputs 2 and 3: 2 * 128 = 256 and 3 * 128 = 384. The
        // factors are signed, with 0x10000000 for 1.
        for (const int Address : {256, 257, 384, 385})
            Found.push_back(SLONG(DSP(PROCESSOR_INPUT, Address)) / double(0x10000000));
        return Found;
    };
    const auto Are = [](const std::vector<double> &Wanted) {
        return testing::Pointwise(testing::DoubleNear(0.011), Wanted);
    };
    const std::string Image = "Stereo Image Input Channel 03 - Intermediate";
    Reconfigure([](auto &Inputs) { Inputs.SetInputPairStereo(1, true); });
    for (const auto &[Mode, Width, Wanted] : CASES) {
        Send(Image, 0x1002, Mode);
        Send(Image, 0x1001, Width);
        EXPECT_THAT(Factors(), Are(Wanted)) << int(Mode) << " at " << Width;
    }

    // In a pair the left half's own object sets the mode for both. The 6 sent to the right half
    // changes nothing, so both sides play the left source.
    Send("Stereo Image Input Channel 03", 0x1001, UBYTE(5));
    Send("Stereo Image Input Channel 04", 0x1001, UBYTE(6));
    EXPECT_THAT(Shown(Image, 0x1002), ElementsAre(5));
    EXPECT_THAT(Factors(), Are({1, 0, 0, 1}));

    // Once parted, each input plays just its own source again.
    Reconfigure([](auto &Inputs) { Inputs.SetInputPairStereo(1, false); });
    Send("Stereo Image Input Channel 03", 0x1001, UBYTE(1));
    EXPECT_THAT(Factors(), Are({1, 0, 1, 0}));
}

TEST_F(cSoundTest, TheMonitorIsSilentWhileItSwitchesAndEverybodySeesWhatItPlays)
{
    const std::string Monitor = "Monitor Manager";
    const auto Level = [&] { return GainAt(PROCESSOR_MONITOR, 12, 0x40000000); };
    // Reads two pairs of registers of a processor: 26 and 27, and the two that begin at
    // FirstPoint.
    const auto Listens = [&](eFPGAProcessors Processor, int FirstPoint) {
        return std::vector{DSP(Processor, 0x8000 + 26), DSP(Processor, 0x8000 + 27),
                           DSP(Processor, 0x8000 + FirstPoint), DSP(Processor, 0x8001 + FirstPoint)};
    };
    EXPECT_THAT(Shown(Monitor, 0x1000), ElementsAre(0));
    // Levels are words in steps of 1/256 dB with 0x8000 for 0 dB, so the -6 dB sent below show as
    // 0x7A00.
    EXPECT_THAT(Shown(Monitor, 0x1001), ElementsAre(0x80, 0));

    SendBytes(Monitor, 0x1000, {3, 0, 4, 5});
    Send(Monitor, 0x1001, Word(-6));
    // The new source is patched in silence: the level stays off for three ticks and returns with
    // the fourth.
    Tick(3);
    EXPECT_EQ(Level(), OFF);
    Tick();
    EXPECT_THAT(Level(), Is(-6));
    // The first two follow the chosen channels: 4 * 512 = 0x800 and 5 * 512 = 0xA00.
    EXPECT_THAT(Listens(PROCESSOR_INPUT, 24), ElementsAre(0x800, 0xA00, 352, 352));
    EXPECT_THAT(Shown(Monitor, 0x1000), ElementsAre(3, 0, 4, 5));
    EXPECT_THAT(Shown(Monitor, 0x1001), ElementsAre(0x7A, 0));
    // Choosing the same source again must not interrupt it, so the level is read without a tick.
    SendBytes(Monitor, 0x1000, {3, 0, 4, 5});
    EXPECT_THAT(Level(), Is(-6));

    SendBytes(Monitor, 0x1000, {14, 1, 9, 9});
    Tick(4);
    // 0x9E0 is 9 * 256 + 0xE0, a point within mix 9, asked for by the two 9s in the message.
    EXPECT_THAT(Listens(PROCESSOR_MIX, 22), ElementsAre(0x210, 0x210, 0x9E0, 0x9E0));
    EXPECT_EQ(mUnit->GetAudioCore().GetChannelMapper().GetMonitorSource(), cChannelMapper::SECOND_MIX_LISTENS);
    ExpectErrorTrace("Invalid Monitor Select Type");
    // Type 12 is refused with a trace, and the monitor goes on listening where it did.
    SendBytes(Monitor, 0x1000, {12, 1, 2, 2});
    Tick(4);
    EXPECT_THAT(Listens(PROCESSOR_MIX, 22), ElementsAre(0x210, 0x210, 0x9E0, 0x9E0));
    // This silence comes at once, without waiting for a tick.
    Send(Monitor, 0x1002, true);
    EXPECT_EQ(Level(), OFF);

    mUnit->GetAudioCore().GetMonitor().ClearAllMonitorSource();
    Tick(4);
    EXPECT_THAT(Shown(Monitor, 0x1000), ElementsAre(0));
    EXPECT_EQ(mUnit->GetAudioCore().GetChannelMapper().GetMonitorSource(), cChannelMapper::SILENCE);
}

TEST_F(cSoundTest, TheMonitorIsSilentWhenTheConnectionOfWhoListensIsLost)
{
    // Connection ids. The 3 and 4s in the message below are its source bytes and have nothing to
    // do with them.
    constexpr UWORD LISTENER = 3, OTHER = 4;
    cZuNetMessage Source;
    Source.SetValues(UBYTE(3), UBYTE(0), UBYTE(4), UBYTE(4));
    // The message is built by hand because the unit has to remember which connection chose the
    // source.
    Source.mConnectionId = LISTENER;
    Source.mDestination = mClient.Find("Monitor Manager");
    Source.mMethod = 0x1000;
    gRegistryRouter->Deliver(Source);
    // The end of a connection that chose nothing leaves the source alone.
    gRegistryRouter->ConnectionTerminated(OTHER, true);
    EXPECT_THAT(Shown("Monitor Manager", 0x1000), ElementsAre(3, 0, 4, 4));
    gRegistryRouter->ConnectionTerminated(LISTENER, true);
    EXPECT_THAT(Shown("Monitor Manager", 0x1000), ElementsAre(0));
    Tick(4);
    EXPECT_EQ(mUnit->GetAudioCore().GetChannelMapper().GetMonitorSource(), cChannelMapper::SILENCE);
}

class cSignalGeneratorTest : public cSoundTest {
protected:
    static constexpr char GENERATOR[] = "Signal Generator 04";
    static constexpr int BASE = 256 + 96 + 16;

    cSignalGeneratorTest() { WaitForSound(); }

    // Signed fixed point with 0x40000000 for 1. It reaches from -2 to just below 2, enough for the
    // 2 * cos of an oscillator.
    double Coefficient(int Offset) { return SLONG(DSP(PROCESSOR_MONITOR, BASE + Offset)) / double(0x40000000); }
    /// Of the sine and of the noise.
    std::vector<double> Gains()
    {
        return {GainAt(PROCESSOR_MONITOR, BASE + 2, 0x40000000), GainAt(PROCESSOR_MONITOR, BASE + 13, 0x40000000)};
    }
    /// Of the first noise filter.
    double ResponseAt(double Frequency)
    {
        // z stands for a delay of one sample at 96 kHz. The feedback coefficients are subtracted
        // in the denominator because they are stored with the sign with which they are added to
        // the output.
        const std::complex<double> z = std::polar(1.0, -2 * M_PI * Frequency / 96000);
        return 20 * std::log10(std::abs((Coefficient(5) + Coefficient(4) * z + Coefficient(3) * z * z) /
                                        (1.0 - Coefficient(7) * z - Coefficient(6) * z * z)));
    }
};

TEST_F(cSignalGeneratorTest, BeginsAsASineAndStaysQuietAtTheLowestLevels)
{
    // 0xE200 is the signed word for -30 dB: -30 * 256 = -7680.
    EXPECT_THAT(Status(GENERATOR), ElementsAre(1, 0, 0x7A, 0x11, 0xE2, 0, 0));
    EXPECT_THAT(Shown(GENERATOR, 0x1002), ElementsAre(0x80, 10));
    // The first coefficient is 2 * cos(w) and the second sin(w), with w = 2 * pi * 440 / 96000, so
    // the frequency comes back through acos.
    EXPECT_NEAR(std::acos(Coefficient(0) / 2) * 96000 / (2 * M_PI), 440, 0.5);
    EXPECT_NEAR(Coefficient(1), std::sin(2 * M_PI * 440 / 96000), 1e-4);
    EXPECT_THAT(Gains(), ElementsAre(Is(-30), OFF));
    Send(GENERATOR, 0x1002, Word(-100));
    EXPECT_THAT(Gains(), ElementsAre(OFF, OFF));
}

TEST_F(cSignalGeneratorTest, ChangesItsKindOfSignalInSilence)
{
    Send(GENERATOR, 0x1000, UBYTE(3));
    // The gain lies 30 dB below the level sent: 10 - 30 = -20.
    Send(GENERATOR, 0x1002, Word(10));
    // After nine ticks the filter is still empty, after eighteen it is set to the 440 Hz of the
    // sine, but only the nineteenth tick lets the noise be heard.
    Tick(9);
    EXPECT_EQ(Coefficient(5), 0);
    Tick(9);
    EXPECT_THAT(ResponseAt(440), Is(0));
    EXPECT_THAT(Gains(), ElementsAre(OFF, OFF));
    Tick();
    EXPECT_THAT(Gains(), ElementsAre(OFF, Is(-20)));

    Send(GENERATOR, 0x1001, UWORD(36707));
    // A band of a third of an octave: 1121 / 892 is about 1.26, with 1000 Hz as the geometric
    // middle.
    EXPECT_THAT((std::vector{ResponseAt(892), ResponseAt(1000), ResponseAt(1121)}), ElementsAre(Is(-3), Is(0), Is(-3)));
    Send(GENERATOR, 0x1001, UWORD(0xFFFF));
    EXPECT_THAT(ResponseAt(20000), Is(0));
    Send(GENERATOR, 0x1003, true);
    EXPECT_THAT(Gains(), ElementsAre(OFF, OFF));
}

TEST_F(cSoundTest, TheChromaticMeterColoursLevels)
{
    const std::string Meter = "Chromatic Meter";
    const auto ColourOf = [&](int Level) {
        Shown(Meter, 0x100F);
        Send(Meter, 256, SWORD(Level));
        return Shown(Meter, 0x100F);
    };
    // Levels count in 1/256 dB, so -768 is exactly -3 dB and already takes the next colour, while
    // one step above it is still red.
    EXPECT_THAT(ColourOf(-767), ElementsAre(0xFF, 0, 0));
    EXPECT_THAT(ColourOf(-768), ElementsAre(243, 97, 0));
    EXPECT_THAT(ColourOf(-7680), ElementsAre(0, 0x75, 0));
    EXPECT_THAT(ColourOf(-17920), ElementsAre(0, 0, 0));

    // Half way through the two steps of one colour.
    Send(Meter, 0x100D, UBYTE(1));
    EXPECT_THAT(ColourOf(-53 * 256), ElementsAre(0, 69, 45));
    Send(Meter, 0x100C, UBYTE(0));
    // -53 dB now lies above this threshold of -55 dB and shows the colour of 0x1007 unblended.
    Send(Meter, 0x1002, Word(-55));
    SendBytes(Meter, 0x1007, {1, 2, 3});
    EXPECT_THAT(ColourOf(-53 * 256), ElementsAre(1, 2, 3));

    // The whole status serves as a backup: the defaults wipe out the edited colour, and the same
    // 31 bytes bring it back.
    const auto Edited = Status(Meter);
    Send(Meter, M_ALL_COPY_DEFAULT_TO_CURRENT_STORE);
    EXPECT_THAT(Shown(Meter, 0x1007), ElementsAre(0, 0xD2, 0));
    SendBytes(Meter, M_ALL_SET_CURRENT_STORE, Edited);
    EXPECT_THAT(Shown(Meter, 0x1007), ElementsAre(1, 2, 3));
    EXPECT_EQ(Edited.size(), 31u);
}

TEST_F(cSoundTest, DelaySettingsIgnoreRecalls)
{
    // The conditional store leaves the defaults as they are. The same bytes in the plain store
    // below are taken.
    SendBytes("Delay Settings", M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, {1, 1, 2, 3, 0x80, 0});
    EXPECT_THAT(Status("Delay Settings"), ElementsAre(1, 0, 0, 0, 0x94, 0));
    SendBytes("Delay Settings", M_ALL_SET_CURRENT_STORE, {1, 1, 2, 3, 0x80, 0});
    EXPECT_THAT(Shown("Delay Settings", 0x1001), ElementsAre(2));
}

} // namespace
