/*
 * Checks how a continuous controller keeps its value within a range and tells its followers about
 * values, touches, ranges and movements. The fader is a driver with plain members: tests either
 * change these and tick, so that the net object finds the difference, or send a message and look
 * at what the driver was given. What followers hear is compared byte by byte, high byte first. The
 * last test uses another driver, in which one rotary moves whichever of two controls is selected.
 */
#include "ControlsTest.h"

#include "zunet/controls/ContinuousControllerWithDelta.h"
#include "zunet/controls/MultiContinuousControllerDriverBase.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class cFader : public cContinuousControllerWithDeltaDriver {
public:
    cFader() : cContinuousControllerWithDeltaDriver("Fader", {0, 1000, false}) { }

    cContinuousControllerWithDelta &Controller() { return *AudioObject<cContinuousControllerWithDelta>(); }

    bool ReadControllerTouched() override { return mTouched; }
    UWORD ReadControllerValue() override { return mValue; }
    void WriteControllerValue(UWORD Value) override { mValue = Value; }
    // Reading takes the movement away, so that one turn is not reported again at the next tick.
    SWORD ReadControllerDelta() override { return std::exchange(mDelta, SWORD(0)); }
    void WriteControllerDelta(SWORD Delta) override { mValue = UWORD(mValue + Delta); }

    UWORD mValue = 300;
    bool mTouched = false;
    SWORD mDelta = 0;
};

class cContinuousControllerTest : public cControlsTest {
protected:
    cFader mFader;
    // Refers to the object inside mFader, which must therefore be declared first.
    cNetObject &mController = mFader.Controller();
};

TEST(ControllerRange, ValuesAndPositions)
{
    constexpr sControllerRange LEVEL = {100, 1100, true};
    constexpr sControllerRange PLAIN = {100, 1100, false};
    constexpr sControllerRange EMPTY = {100, 50, false};
    // In a level type range the lower end is sent as 0, meaning off, and 0 is read back as the
    // lower end. Other values stay as they are, such as 101.
    EXPECT_EQ(LEVEL.EncodeLevelTypeValue(100), 0);
    EXPECT_EQ(LEVEL.EncodeLevelTypeValue(101), 101);
    EXPECT_EQ(LEVEL.DecodeLevelTypeValue(0), 100);
    // (600 - 100) / (1100 - 100) = 0.5. A value below the range gives 0.0, and so does a range
    // whose upper end lies below its lower one.
    EXPECT_EQ(LEVEL.GetFloatForUWORD(600), 0.5F);
    EXPECT_EQ(LEVEL.GetFloatForUWORD(0), 0.0F);
    EXPECT_EQ(EMPTY.GetFloatForUWORD(60), 0.0F);

    struct sCase {
        sControllerRange mRange;
        float mPosition;
        int mValue;
    };
    // Position 0.5 gives 100 + 0.5 * 1000 = 600. Positions beyond the ends are clamped, and NaN
    // counts as the lower end. That end comes out as 0 for the level type and as 100 for the plain
    // one; the upside-down range gives its lower bound for 0.7.
    for (const sCase &Case : {sCase{LEVEL, 0.5F, 600},
                              {LEVEL, 0.0F, 0},
                              {LEVEL, 1.5F, 1100},
                              {PLAIN, 0.0F, 100},
                              {PLAIN, -1.0F, 100},
                              {PLAIN, std::nanf(""), 100},
                              {EMPTY, 0.7F, 100}})
        EXPECT_EQ(Case.mRange.GetUWORDForFloat(Case.mPosition), Case.mValue) << Case.mPosition;
}

TEST_F(cContinuousControllerTest, ReportsWhatDiffersBetweenTwoTicks)
{
    Follow(mController, M_CONTINUOUS_CONTROLLER_VALUE, true);
    // 300 is 1 * 256 + 44.
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_VALUE), ElementsAre(ElementsAre(1, 44)));
    Follow(mController, M_CONTINUOUS_CONTROLLER_TOUCHED);
    mFader.mValue = 256;
    mFader.mTouched = true;
    Tick(2);
    // Received leaves the messages in place, whereas Heard clears the whole listener and would
    // lose the touch checked next.
    EXPECT_THAT(mListener.Received(M_CONTINUOUS_CONTROLLER_VALUE), ElementsAre(ElementsAre(1, 0)));
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_TOUCHED), ElementsAre(ElementsAre(1)));
}

TEST_F(cContinuousControllerTest, PostedValuesStayWithinTheRange)
{
    Follow(mController, M_CONTINUOUS_CONTROLLER_VALUE);
    ExpectErrorTrace("PostCCValue provided out of range value. Min:0, Max:1000, Val:2000, \"Fader\"");
    mFader.PostContinuousControllerValue(2000);
    EXPECT_EQ(mFader.mValue, 300) << "it changes on the syscall thread";
    Tick(2);
    // The posted 2000 is clamped to the upper end and not dropped; 1000 is 0x03E8 in the message
    // below.
    EXPECT_EQ(mFader.mValue, 1000);
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_VALUE), ElementsAre(ElementsAre(3, 0xE8))) << "told once";

    ExpectErrorTrace("PostContinuousControllerRangeAndValue provided out of range values. Min:10, Max:20, Val:5");
    mFader.PostContinuousControllerRangeAndValue(10, 20, 5);
    Deliver();
    EXPECT_EQ(mFader.Range(), (sControllerRange{10, 20, false}));
    // The range is taken although the value 5 lies outside it, and the value is raised to the new
    // lower end.
    EXPECT_EQ(mFader.mValue, 10);
}

TEST_F(cContinuousControllerTest, ARangeMayBringAValue)
{
    Follow(mController, M_CONTINUOUS_CONTROLLER_RANGE, true);
    // Two bytes for the lower end, two for the upper end and one for the level type.
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_RANGE), ElementsAre(ElementsAre(0, 0, 3, 0xE8, 0)));
    Tick();
    constexpr UBYTE LEVEL_TYPE = 0xFF;
    // Without a fourth value the present one is fitted to the new range, so 300 becomes 200. The
    // next message brings 400 of its own.
    Send(mController, M_CONTINUOUS_CONTROLLER_RANGE, UWORD(0), UWORD(200), LEVEL_TYPE);
    EXPECT_EQ(mFader.Range(), (sControllerRange{0, 200, true}));
    EXPECT_EQ(mFader.mValue, 200);
    Send(mController, M_CONTINUOUS_CONTROLLER_RANGE, UWORD(0), UWORD(500), UBYTE(0), UWORD(400));
    EXPECT_EQ(mFader.mValue, 400);
    EXPECT_EQ(Heard(M_CONTINUOUS_CONTROLLER_RANGE).size(), 2U);

    ExpectErrorTrace("ControllerRangeUpper = 1, is lower than ControllerRangeLower = 2");
    // An upside-down range is refused as a whole: neither the bounds nor the level type of the
    // previous message change.
    Send(mController, M_CONTINUOUS_CONTROLLER_RANGE, UWORD(2), UWORD(1), LEVEL_TYPE);
    EXPECT_EQ(mFader.Range(), (sControllerRange{0, 500, false}));
}

TEST_F(cContinuousControllerTest, RefusesWhatIsShortOrReadOnly)
{
    ExpectErrorTrace("Message read outside its data");
    for (const UWORD Method : {M_CONTINUOUS_CONTROLLER_VALUE, M_CONTINUOUS_CONTROLLER_RANGE,
                               M_CONTINUOUS_CONTROLLER_FADER_NULL, M_CONTINUOUS_CONTROLLER_DELTA}) {
        Follow(mController, Method);
        Send(mController, Method);
    }
    // Both bounds are there but the level type is missing, so this is short as well.
    Send(mController, M_CONTINUOUS_CONTROLLER_RANGE, UWORD(0), UWORD(1));
    ExpectErrorTrace("M_CONTINUOUS_CONTROLLER_TOUCHED - is read only");
    Send(mController, M_CONTINUOUS_CONTROLLER_TOUCHED, true);
    EXPECT_EQ(mFader.Range(), (sControllerRange{0, 1000, false}));
    EXPECT_EQ(mFader.mValue, 300);
    EXPECT_FALSE(mFader.IsFaderNULL());
    EXPECT_THAT(mListener.Received(M_CONTINUOUS_CONTROLLER_RANGE), IsEmpty());
}

TEST_F(cContinuousControllerTest, MovementsGoBothWays)
{
    Follow(mController, M_CONTINUOUS_CONTROLLER_DELTA);
    Send(mController, M_CONTINUOUS_CONTROLLER_DELTA, SWORD(-1));
    EXPECT_EQ(mFader.mValue, 299);
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_DELTA), ElementsAre(ElementsAre(0xFF, 0xFF)));

    const auto Turn = [this](std::initializer_list<SWORD> Deltas) {
        for (const SWORD Delta : Deltas) {
            mFader.mDelta = Delta;
            Tick();
        }
    };
    // The tick with 0 is not reported, and -2 goes out as 0xFFFE.
    Turn({3, 0, -2});
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_DELTA), ElementsAre(ElementsAre(0, 3), ElementsAre(0xFF, 0xFE)));
    mFader.UseSlowDeltaGeneration();
    // Slow generation adds movements up: the 3 and 2 arrive as one 5, while the 5 of the last tick
    // is held back until the tick with 0 below.
    Turn({3, 2, 0, 0, 5});
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_DELTA), ElementsAre(ElementsAre(0, 5)));
    Turn({0});
    EXPECT_THAT(Heard(M_CONTINUOUS_CONTROLLER_DELTA), ElementsAre(ElementsAre(0, 5)));
}

TEST_F(cControlsTest, OneRotaryMovesTheSelectedControl)
{
    class cRotary : public cMultiContinuousControllerDriverBase {
    public:
        cRotary() : cMultiContinuousControllerDriverBase("Rotary", 2, "Hand") { }
        ~cRotary() override { Unregister(); }
        SBYTE ReadSelectedControllerDelta(UBYTE) override { return std::exchange(mSteps, SBYTE(0)); }
        SBYTE mSteps = 0;
    };
    cRotary Rotary;
    for (const UBYTE Index : {0, 1}) {
        Rotary.CreateControl(Index, "Control " + std::to_string(Index));
        Rotary.SetEnabled(Index, true);
    }
    Rotary.SetRange(1, 10, 100, true);

    struct sCase {
        const char *mName;
        UBYTE mSelected;
        SBYTE mSteps;
        int mFirst;
        int mSecond;
    };
    // The cases build on each other, so their order matters. Two large steps make 2 * 256 = 512,
    // and -128 steps stop at 0. The second control has the level type range from 10 to 100, so it
    // takes steps of 1 and reads 0 at its bottom. Index 2 lies beyond the two controls, so its
    // steps move nothing.
    for (const sCase &Case : {sCase{"the first one in large steps", 0, 2, 512, 0},
                              {"down to the end", 0, -128, 0, 0},
                              {"the second one in small steps", 1, 20, 0, 20},
                              {"to its bottom, which is off", 1, -50, 0, 0},
                              {"none", 2, 5, 0, 0}}) {
        Send(Rotary, PARAMETER_BASE, Case.mSelected);
        Rotary.mSteps = Case.mSteps;
        EXPECT_EQ(Rotary.ReadControllerValue(0), Case.mFirst) << Case.mName;
        EXPECT_EQ(Rotary.ReadControllerValue(1), Case.mSecond) << Case.mName;
    }
}

} // namespace
