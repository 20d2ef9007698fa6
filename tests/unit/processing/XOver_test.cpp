/*
 * Checks a crossover by the sound it would make: the edits go through one intermediate to an
 * equaliser per way, and the responses of the written sections are multiplied for a way and added
 * across ways. Build() has to come before Edit(), because it creates the intermediate that Edit()
 * addresses. The second fixture covers the levels of the ways, where a recording mixer shows which
 * outputs follow a parameter and how the outputs move when the mixer configuration changes.
 */
#include "FilterResponse.h"

#include "unit/processing/XOverIntermediate.h"
#include "unit/processing/XOverLevelControl.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

using namespace nPEQ;

namespace {

constexpr UWORD HZ_1000 = 36707;

// A crossover point has two slopes: 2 * point is the low-pass of the way below it, 2 * point + 1
// the high-pass of the way above. Six slopes fill 0x100B to 0x1010, so the three frequencies start
// at 0x1011 and the bypass follows at 0x1014.
constexpr UWORD Slope(int Number)
{
    return UWORD(0x100B + Number);
}
constexpr UWORD Frequency(int Point)
{
    return UWORD(0x1011 + Point);
}
constexpr UWORD BYPASS = 0x1014;

class cXOverTest : public cUnitTest {
protected:
    ~cXOverTest() override { cPollLock Lock; }

    // The ways of the second channel follow those of the first, BASE addresses apart: with two
    // ways in stereo, the left ones are 0 and 1 and the right ones 2 and 3. That number is what
    // ResponseOf() takes.
    void Build(UBYTE Ways, bool Stereo = false)
    {
        std::vector<std::string> Names[2];
        for (UBYTE Channel = 0; Channel < (Stereo ? 2 : 1); ++Channel) {
            for (UBYTE Way = 0; Way < Ways; ++Way) {
                Names[Channel].push_back("Way " + std::to_string(Channel * 10 + Way));
                mEqualisers.push_back(std::make_unique<cParametricEQDriver>(
                    Names[Channel].back(), *mStorage, mProcessor, UWORD(BASE * (Channel * Ways + Way)),
                    cParametricEQ::sKind{.mXOverWays = Ways, .mXOverWay = Way}));
            }
        }
        mIntermediate = std::make_unique<cXOverIntermediate>("Intermediate", Names[0], Names[1]);
        Deliver();
    }

    template <class... tValues>
    void Edit(UWORD Method, const tValues &...Values)
    {
        mPage.Send(*mIntermediate, Method, Values...);
        Deliver();
    }

    /// What a way lets through, by all that was written.
    std::complex<double> ResponseOf(int Way, double Frequency) const
    {
        // A later command for the same address replaces the earlier one, so the map ends up with
        // what the DSP holds now. A way without any writes counts as flat, 0 dB.
        std::map<ULONG, sBiquadWords> Sections;
        for (const sDSPCommand &Command : mFDSPDriver.mCommands) {
            if (Command.mAddress / BASE == ULONG(Way))
                Sections[Command.mAddress] = SectionOf(Command);
        }
        std::complex<double> Total = 1;
        for (const auto &[Address, Section] : Sections)
            Total *= Response(Section, Frequency);
        return Total;
    }

    static constexpr UWORD BASE = 256;

    cFPGAAudioProc mProcessor{mFDSPDriver, PROCESSOR_MIX};
    cRecordingObject mPage{"Page", 32};
    std::vector<std::unique_ptr<cParametricEQDriver>> mEqualisers;
    std::unique_ptr<cXOverIntermediate> mIntermediate;
};

TEST_F(cXOverTest, BothSidesOfAPointMoveTogetherAndAddUpToTheWholeSignal)
{
    Build(2, true);
    Edit(Frequency(0), HZ_1000);
    for (const int Left : {0, 2}) {
        // Both sides are at half amplitude here, 20 * log10(0.5) = -6.02 dB, and in phase, so they
        // add up to 1. The sum below is taken on complex values because the phase decides it.
        EXPECT_NEAR(Decibels(ResponseOf(Left, 1000)), -6.02, 0.1);
        EXPECT_NEAR(Decibels(ResponseOf(Left + 1, 1000)), -6.02, 0.1);
        for (const double Frequency : {100.0, 700.0, 1000.0, 1400.0, 10000.0})
            EXPECT_NEAR(Decibels(ResponseOf(Left, Frequency) + ResponseOf(Left + 1, Frequency)), 0, 0.1);
    }
}

TEST_F(cXOverTest, ASlopeChangesOneSideOnly)
{
    Build(3);
    // Slope 1 is the high-pass of the middle way at the first point. The untouched points lie at
    // 1000 and 8000 Hz, which is where the gains are read.
    Edit(Slope(1), UBYTE(PEQ_HPASS_BUTT_12));
    EXPECT_NEAR(Decibels(ResponseOf(0, 1000)), -6.02, 0.1);
    EXPECT_NEAR(Decibels(ResponseOf(1, 1000)), -3.01, 0.1);
    EXPECT_NEAR(Decibels(ResponseOf(1, 8000)), -6.02, 0.1);
}

TEST_F(cXOverTest, TheBypassLetsEveryWayPassEverything)
{
    Build(3);
    mFDSPDriver.mCommands.clear();
    Edit(BYPASS, UBYTE(1));
    // A 24 dB cut takes two sections. The outer ways have one cut and the middle way two, so 2 + 4
    // + 2 = 8. As the record was cleared, the flat responses below come from these writes alone.
    EXPECT_EQ(mFDSPDriver.mCommands.size(), 8u);
    for (const int Way : {0, 1, 2})
        EXPECT_NEAR(Decibels(ResponseOf(Way, 1000)), 0, 0.01);
    Edit(BYPASS, UBYTE(0));
    EXPECT_NEAR(Decibels(ResponseOf(1, 1000)), -6.02, 0.1);
}

TEST_F(cXOverTest, ItShowsWhatTheEqualisersHold)
{
    Build(2);
    Edit(Frequency(0), HZ_1000);
    Edit(Slope(0), UBYTE(PEQ_LPASS_BUTT_18));
    mIntermediate = std::make_unique<cXOverIntermediate>("New", std::vector<std::string>{"Way 0", "Way 1"});
    for (const UWORD Method : {Frequency(0), Slope(0), Slope(1)})
        Link({.mSourceParam = Method,
              .mDestParam = Method,
              .mSourcePath = "New",
              .mDestinationPath = "Page",
              .mSync = true});
    // The new intermediate was never edited, so these values can only come from the equalisers.
    // Without mSync a link would wait for the next change.
    EXPECT_THAT(mPage.Received(Frequency(0)), ElementsAre(ElementsAre(HZ_1000 / 256, HZ_1000 % 256)));
    EXPECT_THAT(mPage.Received(Slope(0)), ElementsAre(ElementsAre(PEQ_LPASS_BUTT_18)));
    EXPECT_THAT(mPage.Received(Slope(1)), ElementsAre(ElementsAre(PEQ_HPASS_LWR_24)));
}

TEST_F(cXOverTest, ASlopeThatIsNoCutIsSilentAndSaysSo)
{
    // One slope covers two bands, and each of them is refused with its own line.
    ExpectErrorTrace("Intermediate - Invalid filter type!! BandNumber = 6, SelectSwitch = 0");
    ExpectErrorTrace("Intermediate - Invalid filter type!! BandNumber = 7, SelectSwitch = 0");
    Build(2);
    Edit(Slope(0), UBYTE(PEQ_BELL));
    EXPECT_LT(Decibels(ResponseOf(0, 1000)), -100);
}

class cXOverLevelControlTest : public cUnitTest {
protected:
    /// The outputs that follow a parameter.
    std::vector<int> Followers(UWORD Parameter, UWORD Value)
    {
        // The record is cleared first, so the result holds just what this one value caused.
        mMixer.mMessages.clear();
        mPage.Send(*mLevels, Parameter, Value);
        Deliver();
        std::vector<int> Outputs;
        for (const cZuNetMessage &Message : mMixer.mMessages)
            Outputs.push_back(Message.mMethod);
        return Outputs;
    }

    cRecordingObject mPage{"Page"};
    cRecordingObject mMixer{"Mixer"};
    std::unique_ptr<cXOverLevelControl> mLevels;
};

TEST_F(cXOverLevelControlTest, TheOutputsOfItsWaysFollow)
{
    cMixerConfiguration Configuration(64, 64);
    Configuration.SetNumberOfZones(10);
    Configuration.SetXOverWays(2, 3);
    mLevels = std::make_unique<cXOverLevelControl>("Levels", UBYTE(2), Configuration, *mStorage);
    Deliver();
    // The ways of a crossed zone get a run of outputs behind the zones. With 10 zones the run
    // starts at output 10, and way 1 is output 11.
    EXPECT_THAT(Followers(0x1001, 0x7000), ElementsAre(0x7100 + 11));
    // A polarity is one byte. 0x0100 is sent high byte first, so that byte is 1.
    EXPECT_THAT(Followers(0x1005, 0x0100), ElementsAre(0x7140 + 11));
    EXPECT_THAT(Followers(0x1003, 0x7000), IsEmpty());

    Configuration.SetNumberOfZones(8);
    Configuration.SetZonePairStereo(1, true);
    mLevels->NewMixerConfiguration(Configuration);
    Deliver();
    // With 8 zones the first zone of the pair has outputs 8 to 10 and the second 11 to 13, so way
    // 1 is 9 and 12.
    EXPECT_THAT(Followers(0x1001, 0x6000), UnorderedElementsAre(0x7100 + 9, 0x7100 + 12));
}

TEST_F(cXOverLevelControlTest, TakesARecordWithoutPolarities)
{
    mLevels = std::make_unique<cXOverLevelControl>("Levels", UBYTE(0), cMixerConfiguration(64, 64), *mStorage);
    // This polarity is set so that the short record has something to reset: the reply shows 0
    // behind each level.
    mPage.Send(*mLevels, 0x1005, UBYTE(1));
    mPage.Send(*mLevels, M_ALL_SET_CURRENT_STORE, UBYTE(1), UWORD(0x7000), UWORD(0x7100), UWORD(0x7200), UWORD(0x7300));
    mPage.Send(*mLevels, M_ALL_GET_CURRENT_STORE);
    Deliver();
    EXPECT_THAT(mPage.Received(M_REPLY_OK),
                ElementsAre(ElementsAre(2, 0x70, 0, 0, 0x71, 0, 0, 0x72, 0, 0, 0x73, 0, 0)));
}

} // namespace
