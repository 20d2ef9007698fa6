/*
 * Patches, pairs and separates input channels of an offline unit through their backends. Input
 * finds a backend by its index, counted from 0, and the same objects serve before, during and
 * after the pairing, so the test can look at both halves at any time. Changes that travel through
 * the unit are awaited, the others are checked at once.
 */
#include "SystemManagerTest.h"

#include "app/channels/InputChannelBackend.h"

namespace {

class cInputChannelsTest : cPortsLock, public cSystemManagerTest {
protected:
    cInputChannelBackend &Input(int Index)
    {
        return *qobject_cast<cInputChannelBackend *>(mManager.inputChannelBackend(Index));
    }
};

TEST_F(cInputChannelsTest, ShowAndChangeTheUnitsInputs)
{
    mManager.runOfflineMobbet();
    ASSERT_TRUE(ConnectionEnds());
    EXPECT_EQ(mManager.inputChannelBackendsNoRHS().size(), 16);
    cInputChannelBackend &Third = Input(2);
    EXPECT_TRUE(WaitUntil([&] { return Third.name() == "Input 3"; }));
    EXPECT_EQ(Third.numberedName(), "3: Input 3");
    // The name is cut to 8 characters.
    Third.setName("Lead vocals");
    EXPECT_EQ(Third.name(), "Lead voc");
    Third.setName("Input 3");

    // The picker patches a preamp, whose controls appear.
    const std::unique_ptr<QObject> Picker(Third.createSourceSelectGrid());
    EXPECT_EQ(Picker->property("title"), "Select Source for Input 3");
    Third.gridItemChosen(0, 1, 0);
    EXPECT_EQ(Third.sourceString(), "Unassigned");
    EXPECT_FALSE(Third.micPreActive());
    Third.gridItemChosen(0, 0, 4);
    EXPECT_EQ(Third.sourceString(), "Local Input 5");
    EXPECT_TRUE(Third.micPreActive());
    // Third now has a preamp and its neighbour has none, which the pair below has to report.
    Third.gridItemChosen(0, 0, 6);

    // A pair is its left input; what both have for themselves is set for both.
    mManager.setInputsStereoConfig({false, true});
    ASSERT_TRUE(WaitUntil([&] { return Third.isStereoLHS(); }));
    EXPECT_EQ(mManager.inputChannelBackendsNoRHS().size(), 15);
    EXPECT_EQ(Input(3).numberedName(), "3/4: Input 3");
    EXPECT_EQ(Third.sourceString(), "Local Input 7, Unassigned");
    EXPECT_EQ(Third.differingPreamp(), "No preamp on the right");
    // One choice serves both halves: the right one gets the input after the chosen one, here 6.
    Third.gridItemChosen(0, 0, 4);
    EXPECT_EQ(Third.sourceString(), "Local Input 5/6");
    EXPECT_TRUE(WaitUntil([&] { return Third.differingPreamp().isEmpty(); }));
    EXPECT_EQ(Input(3).sourceString(), "Local Input 6");
    Third.micPreGainDriver()->setNetworkValue(0x9000);
    EXPECT_EQ(Input(3).micPreGainDriver()->networkValue(), 0x9000);

    // While they are a pair the left fader stands for both, and the right one is not brought up to
    // date. It shows 0x7777 once the pair has been separated.
    Third.faderDriver->setValueUWORD(0x7777);
    EXPECT_TRUE(WaitUntil([&] { return Third.totalGainDriver->valueUWORD() == 0x7777; })) << "the unit has it";
    EXPECT_NE(Input(3).faderDriver->valueUWORD(), 0x7777);
    mManager.setInputsStereoConfig({});
    ASSERT_TRUE(WaitUntil([&] { return !Third.isStereoLHS(); }));
    EXPECT_TRUE(WaitUntil([&] { return Input(3).faderDriver->valueUWORD() == 0x7777; })) << "so does the other half";
    Input(3).bandDriverInterface()->SetBandGain(0, 256);

    // A right half whose preamp is the only one of its pair.
    Third.gridItemChosen(0, 1, 0);
    mManager.setInputsStereoConfig({false, true});
    ASSERT_TRUE(WaitUntil([&] { return Third.isStereoLHS(); }));
    EXPECT_EQ(Third.sourceString(), "Unassigned, Local Input 6");
    EXPECT_EQ(Third.differingPreamp(), "No preamp on the left");
    EXPECT_TRUE(Disconnects());
}

} // namespace
