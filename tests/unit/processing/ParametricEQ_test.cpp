/*
 * Drives parametric equalisers through their intermediate, as a page would, and checks the
 * response of the written sections and the messages that come back. Send posts and delivers an
 * edit, Listen links the page to chosen parameters, and GainAt rebuilds the response from the
 * commands recorded since they were last cleared. An intermediate has to receive the stored
 * settings before it accepts edits, so the tests deliver messages once after building it. Further
 * tests use four bands, an equaliser that is switched off, and the ways of a crossover.
 */
#include "FilterResponse.h"

#include "unit/processing/ParametricEqIntermediate.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

using namespace nPEQ;

namespace {

constexpr UWORD HZ_1000 = 36707;
// Address of the first word. Eight bands of five words fill 24 to 63, and the right channel of a
// pair begins 128 higher.
constexpr UWORD BASE = 24;

/// The parameters of an intermediate with eight bands.
constexpr UWORD BYPASS = 0x1003;
// Parameters are grouped by kind, with one number per band, so the start of a group depends on the
// number of bands: frequencies begin at 0x1006 + 8 = 0x100E here, but at 0x100A with four bands.
constexpr UWORD Gain(int Band)
{
    return UWORD(0x1006 + Band);
}
constexpr UWORD Frequency(int Band)
{
    return UWORD(0x100E + Band);
}
constexpr UWORD Type(int Band)
{
    return UWORD(0x101E + Band);
}
constexpr UWORD FrequencyRange(int Band)
{
    return UWORD(0x102E + Band);
}
constexpr UWORD WidthRange(int Band)
{
    return UWORD(0x1036 + Band);
}

class cParametricEQTest : public cUnitTest {
protected:
    ~cParametricEQTest() override { cPollLock Lock; }

    /// A page that hears of the parameters of the intermediate.
    void Listen(const std::vector<UWORD> &Methods)
    {
        for (const UWORD Method : Methods)
            Link({.mSourceParam = Method,
                  .mDestParam = Method,
                  .mSourcePath = "Intermediate",
                  .mDestinationPath = "Page"});
        // Drops whatever came before, so that the tests count what follows from their own edits.
        mPage.mMessages.clear();
    }

    template <class... tValues>
    void Send(const cNetObject &Object, UWORD Method, const tValues &...Values)
    {
        mPage.Send(Object, Method, Values...);
        Deliver();
    }

    /// What the whole equaliser at the base does to a frequency, by what was last written.
    double GainAt(double Frequency, UWORD Base = BASE) const
    {
        std::map<ULONG, sBiquadWords> Sections;
        // The commands are read but not removed, and a later one for the same address replaces the
        // earlier. A section not written since the last clearing counts as flat, so clear the list
        // only where that does no harm.
        for (const sDSPCommand &Command : mFDSPDriver.mCommands) {
            if (Command.mAddress >= Base && Command.mAddress < ULONG(Base + 40))
                Sections[Command.mAddress] = SectionOf(Command);
        }
        std::complex<double> Total = 1;
        for (const auto &[Address, Section] : Sections)
            Total *= Response(Section, Frequency);
        return Decibels(Total);
    }

    cFPGAAudioProc mProcessor{mFDSPDriver, PROCESSOR_INPUT};
    cRecordingObject mPage{"Page", 64};
};

/// Two equalisers of a stereo pair under one intermediate.
class cParametricEQPairTest : public cParametricEQTest {
protected:
    // The members exist by now, so this brings the stored settings to the intermediate; without
    // them it would ignore the edits of the tests.
    cParametricEQPairTest() { Deliver(); }

    cParametricEQDriver mLeft{"Left", *mStorage, mProcessor, BASE};
    cParametricEQDriver mRight{"Right", *mStorage, mProcessor, BASE + 128};
    cParametricEqIntermediate mIntermediate{"Intermediate", "Left", "Right"};
};

TEST_F(cParametricEQPairTest, AnEditReachesBothChannels)
{
    Send(mIntermediate, Gain(3), UWORD(0x8600));
    // Leaves just the writes of the next edit to count, one section per channel. That section also
    // carries the gain set before, which is why 6 dB can still be measured.
    mFDSPDriver.mCommands.clear();
    Send(mIntermediate, Frequency(3), HZ_1000);
    EXPECT_THAT(mFDSPDriver.mCommands, SizeIs(2));
    EXPECT_NEAR(GainAt(1000), 6, 0.05);
    EXPECT_NEAR(GainAt(1000, BASE + 128), 6, 0.05);
    EXPECT_NEAR(GainAt(30), 0, 0.05);
}

TEST_F(cParametricEQPairTest, TheBypassMakesAllBandsFlatAndBringsThemBack)
{
    Send(mIntermediate, Frequency(3), HZ_1000);
    Send(mIntermediate, Gain(3), UWORD(0x8F00));
    EXPECT_NEAR(GainAt(1000), 15, 0.05);
    Send(mIntermediate, BYPASS, UBYTE(1));
    EXPECT_NEAR(GainAt(1000), 0, 0.05);
    EXPECT_NEAR(GainAt(1000, BASE + 128), 0, 0.05);
    Send(mIntermediate, BYPASS, UBYTE(0));
    EXPECT_NEAR(GainAt(1000), 15, 0.05);
}

TEST_F(cParametricEQPairTest, PagesSeeWhatASceneBrings)
{
    Send(mIntermediate, Gain(2), UWORD(0x8600));
    mPage.mMessages.clear();
    Send(mLeft.Object(), M_ALL_GET_CURRENT_STORE);
    // A copy, because Listen empties the list of messages. The answer to the request serves as the
    // recall message once its destination and method are changed.
    const cZuNetMessage Scene = mPage.mMessages.back();
    // Moves away from the scene, so that the recall has something to bring back.
    Send(mIntermediate, Gain(2), UWORD(0x8000));
    Send(mIntermediate, BYPASS, UBYTE(1));

    Listen({Gain(2), Frequency(7), BYPASS});
    mFDSPDriver.mCommands.clear();
    cZuNetMessage Recall = Scene;
    Recall.mDestination = mLeft.Object().GetHandle();
    Recall.mMethod = M_ALL_SET_CURRENT_STORE;
    SyscallSendMessage(Recall);
    Deliver();
    EXPECT_THAT(mPage.Received(Gain(2)), ElementsAre(ElementsAre(0x86, 0)));
    // This band was never edited: a recall reports such parameters too.
    EXPECT_THAT(mPage.Received(Frequency(7)), ElementsAre(ElementsAre(49643 / 256, 49643 % 256)));
    EXPECT_THAT(mPage.Received(BYPASS), ElementsAre(ElementsAre(0)));
    EXPECT_NEAR(GainAt(400), 6, 0.05);
}

TEST_F(cParametricEQPairTest, AGainIsLimitedAndPagesAreTold)
{
    Listen({Gain(3)});
    Send(mIntermediate, Gain(3), UWORD(0xA000));
    // 0xA000 would be +32 dB; the page is told 0x8F00, the limit of +15 dB.
    EXPECT_THAT(mPage.Received(Gain(3)), ElementsAre(ElementsAre(0x8F, 0)));
    EXPECT_NEAR(GainAt(800), 15, 0.05);
}

TEST_F(cParametricEQPairTest, TheWidthRangeFollowsTheType)
{
    Listen({WidthRange(0)});
    Send(mIntermediate, Type(0), UBYTE(PEQ_NOTCH));
    Send(mIntermediate, Type(0), UBYTE(PEQ_BELL));
    // Each range is the lowest value, the highest value and a final 0: 0 to 896 for the notch,
    // then 128 to 1536 for the bell.
    EXPECT_THAT(mPage.Received(WidthRange(0)), ElementsAre(ElementsAre(0, 0, 896 / 256, 896 % 256, 0),
                                                           ElementsAre(0, 128, 1536 / 256, 1536 % 256, 0)));
}

TEST_F(cParametricEQPairTest, ATypeThatNoEqualiserHasIsSilentAndSaysSo)
{
    ExpectErrorTrace("Unknown filter type!!");
    Send(mIntermediate, Type(0), UBYTE(PEQ_LOW_CONTOUR));
    // The bands run in series, so one silent section silences the whole equaliser.
    EXPECT_LT(GainAt(1000), -100);
}

TEST_F(cParametricEQPairTest, OnlyTheLimitsOfFourBandsCanBeLifted)
{
    ExpectErrorTrace("Setting Full Freq Range for < 4 band PEQ");
    Listen({FrequencyRange(0)});
    Send(mIntermediate, 0x1005, UBYTE(0));
    EXPECT_THAT(mPage.Received(FrequencyRange(0)), IsEmpty());
}

TEST_F(cParametricEQTest, EditsWaitUntilTheStoredSettingsAreKnown)
{
    // No object has this name, so the stored settings never arrive, and the edit is neither
    // carried out nor reported.
    cParametricEqIntermediate Intermediate("Intermediate", "Nobody", "");
    Listen({0x1000, Gain(0)});
    Send(Intermediate, Gain(0), UWORD(0x8600));
    EXPECT_THAT(mPage.mMessages, IsEmpty());
}

TEST_F(cParametricEQTest, FourBandsKeepToTheirRanges)
{
    constexpr UWORD FREQUENCY_OF_BAND_0 = 0x100A;
    constexpr UWORD RANGE_OF_BAND_0 = 0x101A;

    cParametricEQDriver Equaliser("Equaliser", *mStorage, mProcessor, BASE, {.mNumberOfBands = 4});
    cParametricEqIntermediate Intermediate("Intermediate", "Equaliser", "", {.mNumberOfBands = 4});
    Deliver();
    Send(Intermediate, FREQUENCY_OF_BAND_0, HZ_1000);
    Listen({FREQUENCY_OF_BAND_0, RANGE_OF_BAND_0});
    // Puts the limits back. The 1000 Hz set before now lies outside band 0, whose range is 10699
    // to 26007, about 20 to 200 Hz, so the frequency is pulled down to the upper end and the page
    // is told.
    Send(Intermediate, 0x1005, UBYTE(0));
    const auto Highest = ElementsAre(26007 / 256, 26007 % 256);
    EXPECT_THAT(mPage.Received(FREQUENCY_OF_BAND_0), ElementsAre(Highest));
    EXPECT_THAT(mPage.Received(RANGE_OF_BAND_0),
                ElementsAre(ElementsAre(10699 / 256, 10699 % 256, 26007 / 256, 26007 % 256, 0)));
}

TEST_F(cParametricEQTest, OneThatIsSwitchedOffWritesNothingUntilItIsOn)
{
    cParametricEQDriver Equaliser("Equaliser", *mStorage, mProcessor, BASE, {.mEnabled = false});
    cParametricEqIntermediate Intermediate("Intermediate", "Equaliser", "");
    Deliver();
    Send(Intermediate, Frequency(3), HZ_1000);
    Send(Intermediate, Gain(3), UWORD(0x8600));
    EXPECT_THAT(mFDSPDriver.mCommands, IsEmpty());
    // The edits were remembered while it was off; switching on writes the eight sections with them
    // in place.
    Equaliser.Object().SetEnabled(true);
    EXPECT_THAT(mFDSPDriver.mCommands, SizeIs(8));
    EXPECT_NEAR(GainAt(1000), 6, 0.05);
}

TEST_F(cParametricEQTest, ABandThatIsNotThereIsRefused)
{
    ExpectErrorTrace("Parametric EQ Band number out-of-range = 8");
    cParametricEQDriver Equaliser("Equaliser", *mStorage, mProcessor, BASE);
    mFDSPDriver.mCommands.clear();
    // Bands count from 0, so 8 is the first number past the end.
    Send(Equaliser.Object(), 0x1000, sNumberedBand{8, {}});
    EXPECT_THAT(mFDSPDriver.mCommands, IsEmpty());
}

TEST_F(cParametricEQTest, TheWaysOfACrossoverBeginWithItsCuts)
{
    struct sWay {
        UBYTE mWays;
        UBYTE mWay;
        // The lowest way has just a low-pass and the highest just a high-pass, so they have one
        // corner; a way in the middle has two.
        std::vector<double> mCorners;
        // A frequency the way lets through. Between two corners it is their geometric mean: 2828
        // Hz for 1000 and 8000 Hz.
        double mBetween;
    };
    for (const auto &[Ways, Way, Corners, Between] : std::vector<sWay>{{2, 0, {4000}, 100},
                                                                       {2, 1, {4000}, 40000},
                                                                       {3, 0, {1000}, 30},
                                                                       {3, 1, {1000, 8000}, 2828},
                                                                       {3, 2, {8000}, 40000},
                                                                       {4, 1, {1000, 4000}, 2000},
                                                                       {4, 3, {8000}, 40000}}) {
        SCOPED_TRACE("way " + std::to_string(Way) + " of " + std::to_string(Ways));
        // Keeps sections of the way before out of the response.
        mFDSPDriver.mCommands.clear();
        cParametricEQDriver Equaliser("Equaliser", *mStorage, mProcessor, BASE, {.mXOverWays = Ways, .mXOverWay = Way});
        for (const double Corner : Corners)
            EXPECT_NEAR(GainAt(Corner), -6, 0.6);
        // Two 24 dB Linkwitz-Riley cuts, each an octave away as at 2000 Hz between 1000 and 4000
        // Hz, would take about 2 * 0.53 dB, just within this limit.
        EXPECT_GT(GainAt(Between), -1.1);
    }
}

} // namespace
