/*
 * Checks that an LED object hands each complete state message to its driver, even a repeated one,
 * but tells followers just about changes.
 */
#include "ControlsTest.h"

#include "zunet/controls/LEDObject.h"

using testing::ElementsAre;

namespace {

class cLamp : public cLEDBaseDriver {
public:
    cLamp() : cLEDBaseDriver("") { }

    void WriteLed(UBYTE State) override { mStates.push_back(State); }

    std::vector<int> mStates;
};

TEST_F(cControlsTest, AnLEDShowsEveryStateAndPassesOnTheNewOnes)
{
    cLamp Lamp;
    cLEDObject LED("Lamp", Lamp);
    Follow(LED, M_LED_STATE, true);
    Send(LED, M_LED_STATE, UBYTE(1));
    Send(LED, M_LED_STATE, UBYTE(1));
    ExpectErrorTrace("Message read outside its data");
    Send(LED, M_LED_STATE);
    EXPECT_THAT(Lamp.mStates, ElementsAre(1, 1));
    // The 0 comes from the sync when following starts; the second 1 is shown by the lamp but not
    // passed on.
    EXPECT_THAT(Heard(M_LED_STATE), ElementsAre(ElementsAre(0), ElementsAre(1)));
}

} // namespace
