/*
 * Checks when a switch object tells its followers about a value: on a change found by a tick, on a
 * sync request and on a message that sets it. The key stands in for the driver, holding the value
 * that the object reads and writes and recording the deltas.
 */
#include "ControlsTest.h"

#include "zunet/controls/SwitchObject.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class cKey : public cSwitchBaseDriver {
public:
    UBYTE ReadSwitch() override { return mValue; }
    void WriteSwitch(UBYTE Value) override { mValue = Value; }
    void WriteSwitchDelta(SWORD Delta) override { mDeltas.push_back(Delta); }

    UBYTE mValue = 1;
    std::vector<int> mDeltas;
};

class cSwitchObjectTest : public cControlsTest {
protected:
    cKey mKey;
    cSwitchObject mSwitch{"Key", mKey, true};
};

TEST_F(cSwitchObjectTest, ReportsWhatChangesAfterTheFirstTick)
{
    Follow(mSwitch, M_SWITCH_VALUE);
    // The first tick takes the present 1 as the starting point, so nothing counts as a change yet.
    Tick();
    EXPECT_THAT(Heard(M_SWITCH_VALUE), IsEmpty());
    mKey.mValue = 0;
    Tick(2);
    EXPECT_THAT(Heard(M_SWITCH_VALUE), ElementsAre(ElementsAre(0)));
}

TEST_F(cSwitchObjectTest, ANewFollowerGetsThePresentValueAlsoBeforeTheFirstTick)
{
    Follow(mSwitch, M_SWITCH_VALUE, true);
    EXPECT_THAT(Heard(M_SWITCH_VALUE), ElementsAre(ElementsAre(1)));
}

TEST_F(cSwitchObjectTest, AMessageSetsItAndIsPassedOnOnce)
{
    Follow(mSwitch, M_SWITCH_VALUE);
    Follow(mSwitch, M_SWITCH_DELTA);
    Tick();
    Send(mSwitch, M_SWITCH_VALUE, UBYTE(5));
    // The driver now reads 5, and this tick must not take that for a new change and report it a
    // second time.
    Tick();
    EXPECT_EQ(mKey.mValue, 5);
    EXPECT_THAT(Heard(M_SWITCH_VALUE), ElementsAre(ElementsAre(5)));

    Send(mSwitch, M_SWITCH_DELTA, SWORD(-2));
    EXPECT_THAT(mKey.mDeltas, ElementsAre(-2));
    EXPECT_THAT(Heard(M_SWITCH_DELTA), IsEmpty());

    ExpectErrorTrace("Message read outside its data");
    Send(mSwitch, M_SWITCH_VALUE);
    // One byte where a delta needs two.
    Send(mSwitch, M_SWITCH_DELTA, UBYTE(1));
    EXPECT_EQ(mKey.mValue, 5);
    EXPECT_THAT(mKey.mDeltas, ElementsAre(-2));
    EXPECT_THAT(mListener.mMessages, IsEmpty());
}

} // namespace
