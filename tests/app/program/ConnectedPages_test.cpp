/*
 * Takes the system manager twice through a whole connection: nothing known before it, the unit's
 * values during it, and nothing again afterwards. The second round shows that the first leaves no
 * state behind in the manager, while the unit keeps its zones.
 */
#include "SystemManagerTest.h"

namespace {

// The lock is the first base, so it is taken before the manager is set up and released after it is
// gone.
class cConnectedPagesTest : cPortsLock, public cSystemManagerTest { };

TEST_F(cConnectedPagesTest, FollowTheUnitUntilTheConnectionEnds)
{
    int NumbersOfZones = 0;
    QObject::connect(&mManager, &cSystemManager::numberOfZonesChanged, [&] { ++NumbersOfZones; });
    for (int Round = 0; Round < 2; ++Round) {
        EXPECT_EQ(mManager.numberOfZones(), 0);
        EXPECT_EQ(mManager.zonesStereoConfig(), QList<bool>());
        EXPECT_FALSE(mManager.psu1Good());
        EXPECT_EQ(mManager.createOutputPolaritySelection(), nullptr);

        mManager.runOfflineMobbet();
        ASSERT_TRUE(ConnectionEnds());
        // Nothing is still on its way.
        const int Zones = mManager.numberOfZones();
        // The unit starts with 16 zones. In the second round it still has the 10 that the first
        // one set.
        EXPECT_EQ(Zones, Round == 0 ? 16 : 10);
        EXPECT_EQ(mManager.inputsStereoConfig().size(), 8);
        EXPECT_TRUE(WaitUntil([this] { return mManager.psu1Good(); }));
        EXPECT_FALSE(mManager.psu2Good());

        NumbersOfZones = 0;
        mManager.setZonesConfig(10 + Round, {true}, {2});
        EXPECT_TRUE(mManager.isBusy());
        EXPECT_TRUE(WaitUntil([this] { return !mManager.isBusy(); }));
        EXPECT_EQ(NumbersOfZones, 1);
        EXPECT_EQ(mManager.numberOfZones(), 10 + Round);
        // 10 zones and two ways for each of the paired zones take 14 of 16 mixes, which leaves 2.
        // The 11 zones of the second round leave 1.
        EXPECT_EQ(mManager.numberOfSpareChannels(), 2 - Round);
        EXPECT_EQ(mManager.zonesXOverConfig().mid(0, 3), QList<int>({2, 2, 0}));
        EXPECT_TRUE(Disconnects());
    }
}

} // namespace
