/*
 * Checks the graphic equaliser at two levels. The first test designs the sections straight from
 * fader positions and adds up their responses. The others run two channels on a mix processor,
 * each with a parametric equaliser at the same base address, and look at the written commands.
 * Fader moves wait for the next tick, whereas changes of type, bypass or settings are written once
 * their message is delivered, so the tests drain the earlier writes before they count or compare.
 */
#include "FilterResponse.h"

#include "unit/dsp/FPGAMixProc.h"
#include "unit/processing/GraphicEQ.h"

#include <map>

namespace {

// The sections run in series, so their gains multiply and their decibels add.
double ResponseOf(const tGraphicEQSections &Sections, double Frequency)
{
    double Sum = 0;
    for (const sBiquadWords &Section : Sections)
        Sum += Decibels(Response(Section, Frequency));
    return Sum;
}

tGraphicEQFaders Faders(double Gain)
{
    tGraphicEQFaders Faders;
    Faders.fill(GainToUWORD(GAIN(Gain * 256)));
    return Faders;
}

TEST(GraphicEQBands, GoWhereTheFadersAre)
{
    const tGraphicEQSections Flat = DesignGraphicEQ(Faders(0), GEQ_CONSTANT_Q);
    // Flat here does not mean 1, 0, 0, 0, 0. Without the low four bits, b1 and b2 are exactly the
    // negated a1 and a2, so the zeros cancel the poles.
    EXPECT_EQ(Flat[0], (sBiquadWords{0x10000008, 0xE001F4E7, 0x0FFE0F8C, 0x1FFE0B29, 0xF001F084}));

    // How far off the response may be in the middle of equal faders: tight bells stay closest to them.
    constexpr struct {
        UBYTE mType;
        // Tolerances in dB at 1000 Hz, first with band 15 alone off zero, then with equal faders
        // everywhere, where neighbouring bells add up.
        double mOneFader;
        double mAllFaders;
    } TYPES[] = {{GEQ_CONSTANT_Q, 0.3, 7},
                 {GEQ_NON_CONSTANT_Q, 1, 10.5},
                 {GEQ_TIGHT_CONSTANT_Q, 1.6, 0.8},
                 {GEQ_HYBRID, 1.2, 9.5}};
    for (const auto &[Type, OneFader, AllFaders] : TYPES) {
        for (const double Gain : {-12.0, -6.0, 6.0, 12.0}) {
            tGraphicEQFaders One = Faders(0);
            One[15] = Faders(Gain)[0];
            EXPECT_NEAR(ResponseOf(DesignGraphicEQ(One, Type), 1000), Gain, OneFader) << int(Type);
            EXPECT_NEAR(ResponseOf(DesignGraphicEQ(One, Type), 100), 0, 0.6) << int(Type);
            EXPECT_NEAR(ResponseOf(DesignGraphicEQ(Faders(Gain), Type), 1000), Gain, AllFaders) << int(Type);
        }
        // Whatever a fader sends, no band oscillates: a section that can't be built is flat.
        for (const UWORD Fader : {UWORD(0), UWORD(1), UWORD(0xFFFF)}) {
            tGraphicEQFaders Extreme;
            Extreme.fill(Fader);
            for (const sBiquadWords &Section : DesignGraphicEQ(Extreme, Type))
                EXPECT_LT(std::abs(SLONG(Section.mA2)), SLONG(cFPGAAudioProc::UNITY) + 9);
        }
    }
}

class cGraphicEQTest : public cUnitTest {
protected:
    void Send(cNetObject &Object, UWORD Method, auto Value)
    {
        mPage.Send(Object, Method, Value);
        Deliver();
    }

    cFPGAMixProc mProcessor{mFDSPDriver};
    // Starts switched off, as its words begin at the same address 43 as the bands of the graphic
    // equaliser. It is declared first because the graphic equaliser takes a reference to it.
    cParametricEQDriver mParametricEQ{"GEQ-PEQ", *mStorage, mProcessor, 43, {.mEnabled = false}};
    cGraphicEQDriver mLeft{"Left", *mStorage, mProcessor, {43, 183, 184}, mParametricEQ.Object()};
    cParametricEQDriver mRightParametricEQ{"Right GEQ-PEQ", *mStorage, mProcessor, 299, {.mEnabled = false}};
    cGraphicEQDriver mRight{"Right", *mStorage, mProcessor, {299, 439, 440}, mRightParametricEQ.Object()};
    cRecordingObject mPage{"Page"};
};

TEST_F(cGraphicEQTest, AFaderMovesBothOfAStereoPairWithinATick)
{
    cGraphicEqIntermediate Intermediate("Intermediate", "Left", "Right");
    Deliver();
    mFDSPDriver.TakeWords();

    Send(Intermediate, 0x1021 + 15, GainToUWORD(6 * 256));
    // A second move before the tick: the band must end at 12 dB, with no trace of the 6 dB.
    Send(Intermediate, 0x1021 + 15, GainToUWORD(12 * 256));
    EXPECT_TRUE(mFDSPDriver.mCommands.empty());
    Tick();
    const auto Commands = std::exchange(mFDSPDriver.mCommands, {});
    // The right channel has the same layout 256 words higher, so the address alone tells the
    // channels apart.
    const auto IsLeft = [](const sDSPCommand &Command) { return Command.mAddress < 256; };
    EXPECT_EQ(std::ranges::count_if(Commands, IsLeft), std::ssize(Commands) / 2);
    const auto Band = std::ranges::find(Commands, ULONG(43 + 5 * 15), &sDSPCommand::mAddress);
    ASSERT_NE(Band, Commands.end());
    EXPECT_NEAR(Decibels(Response(SectionOf(*Band), 1000)), 12, 0.3);

    Tick();
    EXPECT_TRUE(mFDSPDriver.mCommands.empty());
}

TEST_F(cGraphicEQTest, TheParametricEqualiserTakesItsPlace)
{
    constexpr ULONG FIRST_BAND = 43, DRY = 183, WET = 184;
    // Empties the driver on each call and keeps the last word written to an address.
    const auto Words = [&] {
        std::map<ULONG, ULONG> Words;
        for (const auto &[Address, Word] : mFDSPDriver.TakeWords())
            Words[Address] = Word;
        return Words;
    };
    cGraphicEQUnit &Left = mLeft.Object();
    Send(Left, 0x1000, UBYTE(1));
    Words();

    Send(Left, 0x1002, UBYTE(GEQ_PARAMETRIC));
    auto Written = Words();
    // The graphic equaliser was bypassed just before, yet the wet path opens: its bypass does not
    // hold back the parametric one.
    EXPECT_EQ(Written[DRY], 0u);
    EXPECT_EQ(Written[WET], cFPGAAudioProc::UNITY);
    // Within a section of five words, b1 is at offset 1 and b0 at offset 2. For band 20 that is 43
    // + 100 + 2 = 145, and UNITY there with 0 at 144 is a flat section.
    EXPECT_EQ(Written[FIRST_BAND + 5 * 20 + 2], cFPGAAudioProc::UNITY) << "the other bands are flat";
    EXPECT_EQ(Written[FIRST_BAND + 5 * 20 + 1], 0u);

    // While the parametric equaliser is in place, a fader must not touch the words, even after a
    // tick.
    Send(Left, 0x1020, GainToUWORD(6 * 256));
    Tick();
    EXPECT_TRUE(Words().empty());

    // Back again, not bypassed any more: the bands return, and nothing is heard for ten ticks.
    sGraphicEQSettings Settings;
    mPage.Send(Left, 0x1001, Settings);
    Deliver();
    Written = Words();
    EXPECT_EQ(Written[FIRST_BAND + 5 * 20 + 1], Settings.mSections[20].mB1 & ~0xFu);
    EXPECT_EQ(Written[WET], 0u);
    Tick(9);
    EXPECT_FALSE(Words().contains(WET));
    Tick();
    EXPECT_EQ(Words()[WET], cFPGAAudioProc::UNITY);
}

TEST_F(cGraphicEQTest, ATemporaryBypassEndsByItselfOrWhenItIsTold)
{
    // Matches if the word was written to address 184, the wet gain of the left channel, among
    // other writes.
    const auto Wet = [](ULONG Word) { return testing::Contains(testing::Pair(184u, Word)); };
    cGraphicEQUnit &Left = mLeft.Object();
    Tick();
    mFDSPDriver.TakeWords();
    Left.SetTempBypass(true);
    EXPECT_THAT(mFDSPDriver.TakeWords(), Wet(0));
    Tick(10);
    EXPECT_THAT(mFDSPDriver.TakeWords(), Wet(cFPGAAudioProc::UNITY));
    Left.SetTempBypass(true);
    Left.SetTempBypass(false);
    EXPECT_THAT(mFDSPDriver.TakeWords(), Wet(cFPGAAudioProc::UNITY));

    // With the lasting bypass on, the wet path is closed already, so a temporary one has nothing
    // to write.
    Send(Left, 0x1000, UBYTE(1));
    mFDSPDriver.TakeWords();
    Left.SetTempBypass(true);
    EXPECT_TRUE(mFDSPDriver.mCommands.empty());
}

TEST_F(cGraphicEQTest, TheIntermediateAnswersInItsOwnNameAfterItHasTakenStoredSettings)
{
    Send(mLeft.Object(), 0x1000, UBYTE(1));
    const cGraphicEqIntermediate Intermediate("Intermediate", "Left", "");
    Link({.mSourceParam = 0x1000,
          .mDestParam = 0x1000,
          .mSourcePath = "Intermediate",
          .mDestinationPath = "Page",
          .mSync = true});
    // Taking the last message of an empty list is undefined, so the test has to stop here if none
    // came.
    ASSERT_FALSE(mPage.mMessages.empty());
    EXPECT_EQ(mPage.mMessages.back().mSource, Intermediate.GetHandle());
}

} // namespace
