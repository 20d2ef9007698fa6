/*
 * Checks how a meter turns the levels it receives into what its display shows, and what it passes
 * on to followers. The bar records each level and peak pair it is given, so a test sends levels
 * and compares the list. Ballistics limit how far the shown level moves per message, and peak hold
 * keeps the highest one for some messages.
 */
#include "ControlsTest.h"

#include "zunet/controls/MeterNet.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class cBar : public cMeterDisplayDriverBase {
public:
    cBar() : cMeterDisplayDriverBase("", {.mAttackStep = 256, .mDecayStep = -128}) { }

    void NewMeterValueLog(SWORD Level, SWORD Peak) override { mShown.emplace_back(Level, Peak); }
    void WriteMeterFlag(bool Flag) override { mFlag = Flag; }

    std::vector<std::pair<int, int>> mShown;
    bool mFlag = false;
};

class cMeterNetTest : public cControlsTest {
protected:
    void Level(SWORD Level, bool Snap = false) { Send(mMeter, M_METER_VALUE, Level, Snap); }

    cBar mBar;
    cMeterNet mMeter{"Meter", mBar};
};

struct sBallisticsCase {
    const char *mName;
    SWORD mAttackStep;
    SWORD mDecayStep;
    SWORD mFrom;
    SWORD mLevel;
    int mShown;
};

TEST_F(cMeterNetTest, TheDisplayMovesInSteps)
{
    // From -2560, a rise gives -2560 + 256 = -2304 and a fall -2560 - 128 = -2688, unless the
    // level is nearer than that. The steps 32767 and -32767 are not added but mean a jump: adding
    // would give 0 instead of 14, and -32753 instead of -32767.
    constexpr sBallisticsCase CASES[] = {
        {"rises by the attack step", 256, -128, -2560, -1280, -2304},
        {"falls by the decay step", 256, -128, -2560, -5120, -2688},
        {"rises no further than the level", 256, -128, -2560, -2500, -2500},
        {"falls no further than the level", 256, -128, -2560, -2600, -2600},
        {"jumps up", 32767, -128, -32767, 14, 14},
        {"jumps down", 256, -32767, 14, -32767, -32767},
        {"stays for a step of the wrong sign", -32767, -128, -32767, 0, -32767},
    };
    for (const sBallisticsCase &Case : CASES) {
        mBar.Ballistics() = {.mAttackStep = Case.mAttackStep, .mDecayStep = Case.mDecayStep};
        mBar.mShown.clear();
        // Snap puts the meter on the starting level without ballistics, whatever the case before
        // left behind.
        Level(Case.mFrom, true);
        Level(Case.mLevel);
        EXPECT_THAT(mBar.mShown, ElementsAre(Pair(Case.mFrom, Case.mFrom), Pair(Case.mShown, Case.mShown)))
            << Case.mName;
    }
}

TEST_F(cMeterNetTest, ThePeakStaysForItsTime)
{
    Send(mMeter, M_METER_PEAK_HOLD_TIME, UBYTE(3));
    Send(mMeter, M_METER_PEAK_HOLD_ENABLED, true);
    // With these two steps the levels are shown at once, up and down, so that the peak alone is
    // under test.
    Send(mMeter, M_METER_ATTACK_STEP, UWORD(0xFFFF));
    Send(mMeter, M_METER_DECAY_STEP, UWORD(0));
    for (const SWORD Step : {-500, -100, -900, -800, -700, -600})
        Level(Step);
    // The peak of -100 is held while -900 and -800 are shown. The third level after it, -700, ends
    // the hold and becomes the peak, and -600 is higher and replaces it at once.
    EXPECT_THAT(mBar.mShown, ElementsAre(Pair(-500, -500), Pair(-100, -100), Pair(-900, -100), Pair(-800, -100),
                                         Pair(-700, -700), Pair(-600, -600)));
}

TEST_F(cMeterNetTest, WhatIsSentIsPassedOnWhenItIsWhole)
{
    Follow(mMeter, M_METER_VALUE_NO_BALLISTICS);
    Follow(mMeter, M_METER_FLAG);
    Send(mMeter, M_METER_VALUE_NO_BALLISTICS, SWORD(-256), SWORD(-1));
    EXPECT_THAT(mBar.mShown, ElementsAre(Pair(-256, -1)));
    EXPECT_THAT(Heard(M_METER_VALUE_NO_BALLISTICS), ElementsAre(ElementsAre(0xFF, 0, 0xFF, 0xFF)));
    Send(mMeter, M_METER_FLAG, true);
    EXPECT_TRUE(mBar.mFlag);
    EXPECT_THAT(Heard(M_METER_FLAG), ElementsAre(ElementsAre(1)));

    ExpectErrorTrace("Message read outside its data");
    for (UWORD Method = M_METER_VALUE; Method <= M_METER_FLAG; ++Method)
        Send(mMeter, Method);
    // Three bytes instead of four: the level is whole but the peak is not, so neither is shown.
    Send(mMeter, M_METER_VALUE_NO_BALLISTICS, SWORD(-256), UBYTE(0));
    EXPECT_EQ(mBar.mShown.size(), 1U);
    EXPECT_THAT(mListener.mMessages, IsEmpty());
}

} // namespace
