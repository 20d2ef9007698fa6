/*
 * Runs the mixer and its priority ducker against a recording DSP driver and checks both ends: the
 * gain words written to the matrix and the parameters told to a linked page. Tests set parameters
 * through messages, deliver them, and then read the words that came since the last look, because
 * reading empties the recorder. Scenes are made by asking the mixer for its state and sending the
 * reply back to it as a recall. The ducker is built before the mixer and learns of it afterwards,
 * so the two are started and stopped in a fixed order.
 */
#include "UnitTest.h"

#include "unit/dsp/CoeffLookup.h"
#include "unit/mixer/ExpanderReturnMixer.h"
#include "unit/mixer/Mixer.h"
#include "unit/mixer/MultiPriorityDucker.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

constexpr UWORD ZERO_DB = 0x8000;

// Gains count in 1/256 dB, so dB(-10) converts -2560 to the unsigned word that parameters carry.
UWORD dB(double Gain)
{
    return GainToUWORD(GAIN(Gain * 256));
}

constexpr UWORD InputGain(int Input)
{
    return UWORD(0x7000 + Input);
}
constexpr UWORD InputMute(int Input)
{
    return UWORD(0x7080 + Input);
}
constexpr UWORD InputTotal(int Input)
{
    return UWORD(0x70C0 + Input);
}
constexpr UWORD ZoneGain(int Zone)
{
    return UWORD(0x7100 + Zone);
}
constexpr UWORD ZoneFadeTime(int Zone)
{
    return UWORD(0x7180 + Zone);
}
constexpr UWORD ZoneTotal(int Zone)
{
    return UWORD(0x7200 + Zone);
}
constexpr UWORD GroupGain(int Group)
{
    return UWORD(0x7280 + Group);
}
constexpr UWORD GroupMute(int Group)
{
    return UWORD(0x72C0 + Group);
}
// Each input has a row of 32 groups: input 3 in group 1 is 0x72E0 + 96 + 1 = 0x7341.
constexpr UWORD InputInGroup(int Input, int Group)
{
    return UWORD(0x72E0 + 32 * Input + Group);
}
constexpr UWORD SendTotal(int Input, int Zone)
{
    return UWORD(0x6000 + 64 * Input + Zone);
}
// The parameters of a send lie in rows of 64 zones for each input, so the gain of input 2 to zone
// 5 is 0x2000 + 128 + 5 = 0x2085.
constexpr UWORD SendGain(int Input, int Zone)
{
    return UWORD(0x2000 + 64 * Input + Zone);
}
constexpr UWORD SendFadeTime(int Input, int Zone)
{
    return UWORD(0x3000 + 64 * Input + Zone);
}
constexpr UWORD SendOn(int Input, int Zone)
{
    return UWORD(0x5000 + 64 * Input + Zone);
}

class cMixerTest : public cUnitTest {
protected:
    cMixerTest()
    {
        mConfiguration.SetNumberOfZones(8);
        StartMixer();
    }
    ~cMixerTest() override { StopMixer(); }

    // The mixer takes the ducker in its constructor, and the ducker gets its mixers only through
    // SetMixers, hence this order. What start-up wrote to the DSP is thrown away, so a test sees
    // only the words it causes itself.
    void StartMixer()
    {
        mDucker = std::make_unique<cMultiPriorityDucker>(*mStorage, mConfiguration, mRecall);
        mMixer = std::make_unique<cMixer>(*mStorage, mFPGAMixer, mMixProc, mConfiguration, *mDucker, mRecall);
        mDucker->SetMixers({mMixer.get()});
        Deliver();
        mFDSPDriver.mCommands.clear();
    }

    // The mixer was built on the ducker and therefore goes first.
    void StopMixer()
    {
        mMixer.reset();
        mDucker.reset();
    }

    void Restart()
    {
        StopMixer();
        ReopenStorage();
        StartMixer();
    }

    template <class tValue>
    void Set(UWORD Parameter, tValue Value)
    {
        mPage.Send(*mMixer, Parameter, Value);
        Deliver();
    }

    void Watch(UWORD Parameter)
    {
        Link({.mSourceParam = Parameter, .mDestParam = Parameter, .mSourcePath = "Mixer", .mDestinationPath = "Page"});
    }

    /// The message by which a scene gives the mixer its present state back.
    cZuNetMessage Store()
    {
        // The reply has to be the last message that the page gets. It is then readdressed to the
        // mixer as a local recall that respects what is safe; a test may change mMethod to force
        // the whole state.
        mPage.Send(*mMixer, M_ALL_GET_CURRENT_STORE);
        Deliver();
        cZuNetMessage Scene = mPage.mMessages.back();
        Scene.mConnectionId = LOCAL_CONNECTION;
        Scene.mDestination = mMixer->GetHandle();
        Scene.mMethod = M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED;
        return Scene;
    }

    /// The gains that the matrix got since the last call, as (input, zone, word).
    std::vector<std::tuple<int, int, ULONG>> MatrixWords()
    {
        std::vector<std::tuple<int, int, ULONG>> Words;
        for (const sDSPCommand &Command : std::exchange(mFDSPDriver.mCommands, {})) {
            if (Command.mProcessor == PROCESSOR_MIXER)
                Words.emplace_back(int(Command.mAddress % 256), int(Command.mAddress / 256), Command.mWords[0]);
        }
        return Words;
    }

    cMixerConfiguration mConfiguration{16, 16};
    cFPGAMixer mFPGAMixer{mFDSPDriver, 16, 16};
    cFPGAMixProc mMixProc{mFDSPDriver};
    cRecordingObject mPage{"Page", 0x9000};
    sRecall mRecall{.mGlides = true};
    std::unique_ptr<cMultiPriorityDucker> mDucker;
    std::unique_ptr<cMixer> mMixer;
};

TEST_F(cMixerTest, AnInputsTotalIsItsGainAndThatOfItsGroups)
{
    Watch(InputTotal(3));
    Set(InputGain(3), dB(-10));
    Set(GroupGain(0), dB(3));
    Set(GroupGain(1), dB(-5));
    Set(InputInGroup(3, 0), true);
    Set(InputInGroup(3, 1), true);
    Set(InputGain(3), dB(-10));
    Set(GroupMute(1), true);
    Set(GroupMute(1), false);
    Set(InputMute(3), true);
    const auto Word = [](double Gain) { return ElementsAre(dB(Gain) >> 8, dB(Gain) & 0xFF); };
    // Gains add up in dB: -10, then -7 with the +3 of group 0, then -12 with the -5 of group 1.
    // Group gains set before the input joins, and the repeated -10, are not told. A mute tells 0,
    // and lifting it brings -12 back.
    EXPECT_THAT(mPage.Received(InputTotal(3)),
                ElementsAre(Word(-10), Word(-7), Word(-12), ElementsAre(0, 0), Word(-12), ElementsAre(0, 0)));
}

TEST_F(cMixerTest, ASendReachesTheMatrixWhenItIsOnAndNothingIsMuted)
{
    // The lowest four bits of the coefficient are cleared to match the word that the matrix is
    // given.
    const ULONG Unity = COEFF_LOOKUP.GetCoeffS4d27(0) >> 4 << 4;
    Set(InputGain(2), ZERO_DB);
    Set(SendGain(2, 5), ZERO_DB);
    EXPECT_THAT(MatrixWords(), IsEmpty());
    Set(SendOn(2, 5), true);
    EXPECT_THAT(MatrixWords(), ElementsAre(std::tuple(2, 5, Unity)));
    Set(SendOn(2, 5), true);
    EXPECT_THAT(MatrixWords(), IsEmpty()) << "the same value again";
    Set(InputMute(2), true);
    EXPECT_THAT(MatrixWords(), ElementsAre(std::tuple(2, 5, 0u)));
    // The configuration has 8 zones, so mix 9 takes its settings but nothing is written for it.
    Set(SendOn(2, 9), true);
    Set(SendGain(2, 9), ZERO_DB);
    EXPECT_THAT(MatrixWords(), IsEmpty()) << "a mix behind the zones";
}

// Input pair 1 is inputs 2 and 3, and zone pair 2 is zones 4 and 5. The page addresses only the
// left members, and the mixer has to write the right ones too.
TEST_F(cMixerTest, StereoPairsFeedSideToSideAndTheLeftOneSpeaksForBoth)
{
    mConfiguration.SetInputPairStereo(1, true);
    mMixer->InputStereoChanged(1);
    mConfiguration.SetZonePairStereo(2, true);
    mMixer->ZoneStereoChanged(2);
    const ULONG Unity = COEFF_LOOKUP.GetCoeffS4d27(0) >> 4 << 4;
    const ULONG Half = COEFF_LOOKUP.GetCoeffS4d27(-6 * 256) >> 4 << 4;
    Set(InputGain(2), ZERO_DB);
    Set(SendOn(2, 4), true);
    Set(SendGain(2, 4), ZERO_DB);
    // Left goes to left and right to right, with no words for the crossed sends (2, 5) and (3, 4).
    EXPECT_THAT(MatrixWords(), UnorderedElementsAre(std::tuple(2, 4, Unity), std::tuple(3, 5, Unity)));
    Set(SendOn(2, 0), true);
    Set(SendGain(2, 0), ZERO_DB);
    // Zone 0 is mono, so both sides are summed into it, each 6 dB down.
    EXPECT_THAT(MatrixWords(), UnorderedElementsAre(std::tuple(2, 0, Half), std::tuple(3, 0, Half)));
    Set(InputGain(3), dB(-40));
    EXPECT_THAT(MatrixWords(), IsEmpty()) << "a message for the right member";
}

TEST_F(cMixerTest, ARecallFadesAndKeepsWhatIsSafe)
{
    Set(SendOn(1, 1), true);
    Set(InputGain(1), ZERO_DB);
    Set(SendFadeTime(1, 1), UWORD(50));
    Set(SendGain(1, 1), dB(-20));
    cZuNetMessage Scene = Store();
    Set(SendGain(1, 1), ZERO_DB);
    Set(InputGain(1), dB(-3));
    Watch(SendGain(1, 1));
    Watch(SendTotal(1, 1));

    // False takes the level of input 1 out of the recall, so it has to stay at the -3 dB set after
    // the scene was stored.
    mRecall.mFilter.mInputs[1][sInputSceneSafeRecallFilter::eLevel] = false;
    MatrixWords();
    SyscallSendMessage(Scene);
    Tick(80);
    const auto Steps = mPage.Received(SendTotal(1, 1));
    // The fade lasts 50 ticks, and 12 to 14 steps come to about one in four ticks; the 80 ticks
    // leave room for it to end.
    EXPECT_THAT(Steps.size(), testing::AllOf(testing::Ge(12u), testing::Le(14u)));
    EXPECT_THAT(Steps.back(), ElementsAre(dB(-20) >> 8, dB(-20) & 0xFF));
    EXPECT_THAT(mPage.Received(SendGain(1, 1)), ElementsAre(Steps.back())) << "where it fades to";
    // The matrix gets the sum of the faded send and the kept input, -20 - 3 = -23 dB.
    EXPECT_EQ(std::get<2>(MatrixWords().back()), COEFF_LOOKUP.GetCoeffS4d27(-23 * 256) >> 4 << 4)
        << "the safe input kept its -3 dB";

    // The first sending may still change something, such as the level that was safe. Only the
    // second one has to find everything in place.
    Scene.mMethod = M_ALL_SET_CURRENT_STORE;
    SyscallSendMessage(Scene);
    Deliver();
    MatrixWords();
    mPage.mMessages.clear();
    SyscallSendMessage(Scene);
    Deliver();
    EXPECT_THAT(MatrixWords(), IsEmpty()) << "the same state again";
    EXPECT_THAT(mPage.mMessages, IsEmpty());
}

TEST_F(cMixerTest, WhatIsSilentBeforeAndAfterARecallIsSilentInBetween)
{
    Set(SendOn(3, 0), true);
    Set(InputInGroup(3, 0), true);
    for (const UWORD Gain : {SendGain(3, 0), InputGain(3), ZoneGain(0)})
        Set(Gain, ZERO_DB);
    ULONG Matrix = 0, Output = 0;
    // Replays the recorded commands in order and tells whether the matrix word of input 3 to zone
    // 0 and the output word were both open after any of them. Matrix and Output live outside the
    // lambda, so a word that is not written again keeps its last value from one call to the next.
    const auto WasHeard = [&] {
        bool Heard = false;
        for (const sDSPCommand &Command : std::exchange(mFDSPDriver.mCommands, {})) {
            if (Command.mProcessor == PROCESSOR_MIXER && Command.mAddress == 3)
                Matrix = Command.mWords[0] & ~0xFu;
            else if (Command.mProcessor == PROCESSOR_MIX && Command.mAddress == 213)
                Output = Command.mWords[0] & ~0xFu;
            Heard |= Matrix != 0 && Output != 0;
        }
        return Heard;
    };
    // Shows that the detector does hear an open path, without which the silent results below would
    // prove nothing.
    EXPECT_TRUE(WasHeard());

    constexpr UWORD MUTES[] = {InputMute(3), GroupMute(0), 0x71C0, 0x4000 + 64 * 3};
    // Each pair of mutes is tried, equal ones included. The scene holds only After, and the mixer
    // then stands with only Before. A recall that opened Before ahead of closing After would let
    // the input through for a moment.
    for (const UWORD Before : MUTES) {
        for (const UWORD After : MUTES) {
            Set(After, true);
            const cZuNetMessage Scene = Store();
            Set(Before, true);
            // When both are the same mute it has to stay on, or the recall would start from an
            // open path.
            if (After != Before)
                Set(After, false);
            WasHeard();
            SyscallSendMessage(Scene);
            Deliver();
            EXPECT_FALSE(WasHeard()) << std::hex << Before << " to " << After;
            Set(After, false);
        }
    }
}

TEST_F(cMixerTest, WhatARecallOpensIsNeverLouderThanWhatItHolds)
{
    Set(SendOn(3, 0), true);
    Set(InputInGroup(3, 0), true);
    // Each row names a level, its fade time and a switch that can silence it. The last row uses
    // SendOn, which silences when it is false.
    const struct {
        UWORD mLevel, mFadeTime, mMute;
    } FADERS[] = {{InputGain(3), 0x7040 + 3, InputMute(3)},
                  {InputGain(3), 0x7040 + 3, GroupMute(0)},
                  {ZoneGain(0), ZoneFadeTime(0), 0x71C0},
                  {GroupGain(0), 0x72A0, GroupMute(0)},
                  {SendGain(3, 0), SendFadeTime(3, 0), 0x4000 + 64 * 3},
                  {SendGain(3, 0), SendFadeTime(3, 0), SendOn(3, 0)}};
    for (const auto &[Level, FadeTime, Mute] : FADERS) {
        for (const UWORD Gain : {SendGain(3, 0), InputGain(3), ZoneGain(0), GroupGain(0)})
            Set(Gain, ZERO_DB);
        Set(FadeTime, UWORD(500));
        Set(Level, dB(-30));
        const cZuNetMessage Background = Store();
        Set(Level, ZERO_DB);
        // True for the mutes and false for SendOn, so every row ends up silent.
        Set(Mute, Mute != SendOn(3, 0));
        SyscallSendMessage(Background);
        Deliver();
        // Every other level is at 0 dB, so the sum is the recalled level alone, -7680. A level
        // that faded while it was being opened would still be near 0 dB here, as its fade takes
        // 500 ticks.
        EXPECT_EQ(mMixer->MatrixGain(3, 0) + mMixer->TotalOf(eStripKind::eZone, 0), -30 * 256)
            << std::hex << Level << " muted by " << Mute;
        Set(FadeTime, UWORD(0));
    }
}

TEST_F(cMixerTest, ARecallWithoutAFadeEndsTheFadeThatGoesToTheSameLevels)
{
    Set(SendOn(1, 1), true);
    Set(InputGain(1), ZERO_DB);
    const auto StoreWithFade = [&](UWORD Ticks) {
        Set(SendFadeTime(1, 1), Ticks);
        Set(ZoneFadeTime(1), Ticks);
        return Store();
    };
    // Both scenes are taken before the gains are raised, so they hold the same silent levels and
    // differ only in their fade times.
    const auto FadeOut = StoreWithFade(500);
    const auto Cut = StoreWithFade(0);
    Set(SendGain(1, 1), ZERO_DB);
    Set(ZoneGain(1), ZERO_DB);
    Watch(SendTotal(1, 1));
    Watch(ZoneTotal(1));

    const auto Number = [&](UWORD Total) {
        const auto Told = mPage.Received(Total).back();
        return Told[0] << 8 | Told[1];
    };
    const auto Totals = [&] { return std::tuple(Number(SendTotal(1, 1)), Number(ZoneTotal(1))); };
    SyscallSendMessage(FadeOut);
    Tick(100);
    const auto OnTheWay = Totals();
    EXPECT_GT(std::min(std::get<0>(OnTheWay), std::get<1>(OnTheWay)), dB(-20));
    SyscallSendMessage(FadeOut);
    // Together with the first 100 this makes 504 ticks, just past the 500 of the fade. Had the
    // second recall begun the fade anew, 96 ticks of it would be left.
    Tick(404);
    EXPECT_EQ(Totals(), std::tuple(0, 0)) << "asked for twice it takes no longer";

    Set(SendGain(1, 1), ZERO_DB);
    Set(ZoneGain(1), ZERO_DB);
    SyscallSendMessage(FadeOut);
    Tick(100);
    // The target is the one already being faded to, yet the zero fade time has to take effect. No
    // tick follows, so the totals must drop with the message itself.
    SyscallSendMessage(Cut);
    Deliver();
    EXPECT_EQ(Totals(), std::tuple(0, 0));
}

TEST_F(cMixerTest, SettingsSurviveARestart)
{
    Set(InputGain(1), ZERO_DB);
    Set(SendGain(1, 1), dB(-6));
    Set(SendOn(1, 1), true);
    Set(ZoneGain(1), dB(-1));
    StopMixer();
    ReopenStorage();
    mFDSPDriver.mCommands.clear();
    // Built by hand because StartMixer clears the recorder, and the words written during
    // construction are the ones under test.
    mDucker = std::make_unique<cMultiPriorityDucker>(*mStorage, mConfiguration, mRecall);
    mMixer = std::make_unique<cMixer>(*mStorage, mFPGAMixer, mMixProc, mConfiguration, *mDucker, mRecall);
    // Copied first, since MatrixWords empties the recorder.
    const auto Commands = mFDSPDriver.mCommands;
    EXPECT_THAT(MatrixWords(), ElementsAre(std::tuple(1, 1, COEFF_LOOKUP.GetCoeffS4d27(-6 * 256) >> 4 << 4)));
    EXPECT_THAT(Commands, testing::Contains(sDSPCommand{PROCESSOR_MIX,
                                                        cFPGAMixProc::GetAddress(1, MIX_DIRECT_OUT),
                                                        {COEFF_LOOKUP.GetCoeffS3d24(-256) & 0xFFFFFFF0}}));
}

TEST_F(cMixerTest, APriorityInputDucksWhatElseItsZonePlays)
{
    for (const int Input : {4, 7, 9}) {
        Set(InputGain(Input), ZERO_DB);
        Set(SendGain(Input, 0), ZERO_DB);
        Set(SendOn(Input, 0), true);
    }
    // Zone 0 gets input 4 as its first priority and input 7 as its second.
    mPage.Send(*mDucker, 0x10C0, UBYTE(4));
    mPage.Send(*mDucker, 0x1100, UBYTE(7));
    Deliver();
    MatrixWords();
    // Messages from NON_PARAMETER_BASE on carry the level of an input. With input 4 at full level
    // the others lose 20 dB, the second priority included, and input 4 itself gets no new word.
    mPage.Send(*mDucker, NON_PARAMETER_BASE + 4, SWORD(0));
    Deliver();
    const ULONG Ducked = COEFF_LOOKUP.GetCoeffS4d27(-20 * 256) >> 4 << 4;
    EXPECT_THAT(MatrixWords(), UnorderedElementsAre(std::tuple(7, 0, Ducked), std::tuple(9, 0, Ducked)));
    EXPECT_EQ(mDucker->GetDuckerDepth(4, 0), 0);
    EXPECT_EQ(mDucker->GetDuckerDepth(255, 0), -5120);
    // One quiet reading is not relied on to end the ducking; after 101 of them the depth has to be
    // back at 0.
    for (int Update = 0; Update < 101; ++Update)
        mPage.Send(*mDucker, NON_PARAMETER_BASE + 4, SWORD(-60 * 256));
    Deliver();
    EXPECT_EQ(mDucker->GetDuckerDepth(9, 0), 0);

    // Its page counts from the nominal level, 18 dB below full scale.
    mPage.Send(*mDucker, 0x1004, dB(12));
    // A threshold of 12 dB above nominal is 12 - 18 = -6 dB of full scale. At -7 nothing happens,
    // and at exactly -6 the ducking sets in.
    for (const auto &[Level, Depth] : {std::pair(-7, 0), std::pair(-6, -5120)}) {
        mPage.Send(*mDucker, NON_PARAMETER_BASE + 4, SWORD(Level * 256));
        Deliver();
        EXPECT_EQ(mDucker->GetDuckerDepth(9, 0), Depth) << Level;
    }
}

TEST_F(cMixerTest, ANewFirstPriorityInputIsNotDuckedByTheSecondOneThatSpeaks)
{
    for (const int Input : {4, 9}) {
        Set(InputGain(Input), ZERO_DB);
        Set(SendGain(Input, 0), ZERO_DB);
        Set(SendOn(Input, 0), true);
    }
    mPage.Send(*mDucker, 0x10C0, UBYTE(4));
    mPage.Send(*mDucker, 0x1100, UBYTE(7));
    mPage.Send(*mDucker, NON_PARAMETER_BASE + 7, SWORD(0));
    Deliver();
    MatrixWords();
    // Input 9 was ducked by input 7 until now. Its promotion has to free it and duck input 4 at
    // once, with no new level reading to set this off.
    mPage.Send(*mDucker, 0x10C0, UBYTE(9));
    Deliver();
    const auto Word = [](int dB) { return COEFF_LOOKUP.GetCoeffS4d27(GAIN(dB * 256)) >> 4 << 4; };
    EXPECT_THAT(MatrixWords(), UnorderedElementsAre(std::tuple(4, 0, Word(-20)), std::tuple(9, 0, Word(0))));
}

TEST_F(cMixerTest, TheLeftHalfOfAPairSpeaksForBothInTheDucker)
{
    // DEPTH is counted by the input that speaks, PRIORITY_INPUT by the zone that it ducks. Input
    // pair 2 is inputs 4 and 5, zone pair 0 is zones 0 and 1.
    constexpr UWORD DEPTH = 0x1040, PRIORITY_INPUT = 0x10C0;
    const auto Duck = [&](UBYTE Input) {
        mPage.Send(*mDucker, UWORD(NON_PARAMETER_BASE + Input), SWORD(0));
        Deliver();
    };
    const UWORD OfAnotherZone = PRIORITY_INPUT + 2;
    Link({.mSourceParam = OfAnotherZone,
          .mDestParam = OfAnotherZone,
          .mSourcePath = mDucker->GetName(),
          .mDestinationPath = "Page"});
    mPage.Send(*mDucker, DEPTH + 4, dB(30));
    mPage.Send(*mDucker, PRIORITY_INPUT, UBYTE(5));
    Deliver();
    mConfiguration.SetInputPairStereo(2, true);
    mDucker->InputStereoChanged(2);
    mConfiguration.SetZonePairStereo(0, true);
    mDucker->ZoneStereoChanged(0);

    // Both messages go to right halves and must have no effect: the depth stays at the 30 dB of
    // input 4, and zone 1 follows zone 0 instead of taking input 9.
    mPage.Send(*mDucker, DEPTH + 5, dB(10));
    mPage.Send(*mDucker, PRIORITY_INPUT + 1, UBYTE(9));
    Duck(4);
    EXPECT_EQ(mDucker->GetDuckerDepth(9, 1), -30 * 256);
    EXPECT_EQ(mDucker->GetDuckerDepth(4, 1), 0) << "the other half of the priority input";

    mPage.Send(*mDucker, OfAnotherZone, UBYTE(5));
    Deliver();
    EXPECT_THAT(mPage.Received(OfAnotherZone), ElementsAre(ElementsAre(4))) << "all hear whom the unit has named";

    mPage.Send(*mDucker, DEPTH + 4, dB(40));
    Deliver();
    // After the split zone 1 keeps the priority input it had as half of the pair, so input 4 still
    // ducks it, now by the new 40 dB.
    mConfiguration.SetZonePairStereo(0, false);
    mDucker->ZoneStereoChanged(0);
    Duck(4);
    EXPECT_EQ(mDucker->GetDuckerDepth(9, 1), -40 * 256);
}

} // namespace
