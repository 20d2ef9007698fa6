/*
 * Drives two mono side-chain filters through one intermediate object and judges them by the
 * coefficient sections that reach the recorded DSP driver. An edit goes from the page to the
 * intermediate, on to the left and right drivers and out as commands, which the tests decode into
 * a gain at a chosen frequency. Written() empties the record, so its result depends on the calls
 * before it, and some tests call it just to drop the writes of their setup.
 */
#include "FilterResponse.h"

#include "unit/processing/SideChainPEQNetObject.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// 1000 Hz as a 16-bit parameter. It travels high byte first as 143 and 99, since 143 * 256 + 99 =
// 36707.
constexpr UWORD HZ_1000 = 36707;

constexpr UWORD BYPASS = 0x1000;
constexpr UWORD BAND_PASS = 0x1001;
constexpr UWORD BAND_PASS_FREQUENCY = 0x1002;
constexpr UWORD SETTINGS = 0x1003;
constexpr UWORD HIGH_PASS_FREQUENCY = 0x1008;
constexpr UWORD HIGH_PASS_TYPE = 0x100C;

/// The filters of a stereo pair under one intermediate.
class cSideChainPEQTest : public cUnitTest {
protected:
    cSideChainPEQTest()
    {
        // Whatever the drivers write on construction is delivered and dropped here, so that a test
        // sees just its own writes.
        Deliver();
        mFDSPDriver.mCommands.clear();
    }
    ~cSideChainPEQTest() override { cPollLock Lock; }

    // The types of the values set the length of the message, hence UBYTE(0) and not a plain 0 in
    // the calls.
    template <class... tValues>
    void Edit(UWORD Method, const tValues &...Values)
    {
        mPage.Send(mIntermediate, Method, Values...);
        Deliver();
    }

    /// The sections written since the last call: address, and gain at a frequency.
    std::vector<std::pair<ULONG, double>> Written(double Frequency)
    {
        std::vector<std::pair<ULONG, double>> Sections;
        // One entry per command in the order of writing, so ElementsAre also catches a section
        // written twice or out of turn.
        for (const sDSPCommand &Command : mFDSPDriver.mCommands)
            Sections.emplace_back(Command.mAddress, Decibels(Response(SectionOf(Command), Frequency)));
        mFDSPDriver.mCommands.clear();
        return Sections;
    }

    static auto Section(ULONG Address, double Gain) { return testing::Pair(Address, testing::DoubleNear(Gain, 0.1)); }

    cFPGAAudioProc mProcessor{mFDSPDriver, PROCESSOR_INPUT};
    cRecordingObject mPage{"Page", 32};
    cSideChainPEQDriver mLeft{"Left", *mStorage, mProcessor, 4};
    cSideChainPEQDriver mRight{"Right", *mStorage, mProcessor, 132};
    cSideChainPEQIntermediate mIntermediate{"Intermediate", "Left", "Right"};
};

TEST_F(cSideChainPEQTest, AnEditReachesBothChannels)
{
    Edit(BYPASS, UBYTE(0));
    Written(0);
    Edit(HIGH_PASS_FREQUENCY, HZ_1000);
    EXPECT_THAT(Written(1000), ElementsAre(Section(4, -3.01), Section(132, -3.01)));
    Edit(HIGH_PASS_FREQUENCY, HZ_1000);
    EXPECT_THAT(Written(1000), IsEmpty()) << "the same value again";
}

/// The band-pass begins at 12 kHz, so that it does not jump to its frequency.
TEST_F(cSideChainPEQTest, ABandPassGoesToItsFrequencyInTwoSteps)
{
    Edit(BAND_PASS_FREQUENCY, HZ_1000);
    EXPECT_THAT(Written(1000), IsEmpty()) << "only kept while the band-pass is off";
    Edit(BAND_PASS, UBYTE(1));
    Written(0);
    Edit(BYPASS, UBYTE(0));
    EXPECT_THAT(Written(12000), ElementsAre(Section(4, 0), Section(9, 0), Section(132, 0), Section(137, 0)));
    // The second step comes on the third tick and not before. It rewrites both sections of a
    // channel, which lie 5 addresses apart.
    Tick(2);
    EXPECT_THAT(Written(1000), IsEmpty());
    Tick();
    EXPECT_THAT(Written(1000), ElementsAre(Section(4, 0), Section(9, 0), Section(132, 0), Section(137, 0)));
}

TEST_F(cSideChainPEQTest, PagesSeeWhatASceneBrings)
{
    for (const UWORD Method : {BYPASS, BAND_PASS, HIGH_PASS_FREQUENCY})
        Link({.mSourceParam = Method, .mDestParam = Method, .mSourcePath = "Intermediate", .mDestinationPath = "Page"});
    sSideChainSettings Settings;
    Settings.mBands[0][BAND_FREQUENCY] = HZ_1000;
    // Just the left driver gets the settings, yet a page linked to the intermediate hears what
    // changed.
    mPage.Send(mLeft.Object(), M_ALL_SET_CURRENT_STORE, UBYTE(1), Settings);
    Deliver();
    EXPECT_THAT(mPage.Received(BYPASS), ElementsAre(ElementsAre(0)));
    EXPECT_THAT(mPage.Received(BAND_PASS), IsEmpty()) << "it has not changed";
    EXPECT_THAT(mPage.Received(HIGH_PASS_FREQUENCY), ElementsAre(ElementsAre(HZ_1000 / 256, HZ_1000 % 256)));
}

TEST_F(cSideChainPEQTest, RefusesWhatItDoesNotUnderstand)
{
    ExpectErrorTrace("Unknown filter type: 5");
    Edit(BYPASS, UBYTE(0));
    Written(0);
    Edit(HIGH_PASS_TYPE, UBYTE(5));
    // An unknown type silences the section in both channels instead of leaving the old filter at
    // work.
    EXPECT_THAT(Written(1000), ElementsAre(Section(4, -200), Section(132, -200)));

    ExpectErrorTrace("Message too short");
    mPage.Send(mLeft.Object(), SETTINGS, UBYTE(1));
    Deliver();
    EXPECT_THAT(Written(1000), IsEmpty());
}

TEST_F(cSideChainPEQTest, AnExplicitQCountsUntilTheBandGetsAWidth)
{
    constexpr UWORD GAIN_OF_FIRST = 0x1006, WIDTH_OF_FIRST = 0x100A;
    const auto Words = [this] { return mLeft.Object().Filter().GetSettings().mBands[0].mWords; };
    const auto Bell = [](double Q) { return CoefficientWords(cBiquadFunctions::Bell(6, UWORDToFreq(HZ_1000), Q)); };
    Edit(BYPASS, UBYTE(0));
    Written(0);
    mLeft.Object().Filter().SetBandDataWithQ(0, {{0, HZ_1000, 0, nPEQ::PEQ_BELL}, {}}, 20);
    EXPECT_THAT(Written(0), IsEmpty());
    // 0x8600 lies 1536 above 0x8000, which at 256 steps to a decibel makes the 6 dB of Bell().
    Edit(GAIN_OF_FIRST, UWORD(0x8600));
    EXPECT_EQ(Words(), Bell(20));
    Edit(WIDTH_OF_FIRST, UWORD(512));
    EXPECT_EQ(Words(), Bell(1.073));
}

} // namespace
