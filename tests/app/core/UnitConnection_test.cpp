/*
 * Takes cSystemManager through connecting to and leaving three kinds of offline unit, twice over,
 * to show that nothing of one connection remains in the next. Both steps are waited for before the
 * state is checked. Dialog messages are collected through a signal and cleared after each unit.
 */
#include "core/SystemManager.h"

#include "EventLoggerController.h"
#include "EventLogServer.h"
#include "LiveMessagingCore.h"
#include "Peer.h"

#include "objects/PollLocked.h"
#include "transport/MultiUnitFinder.h"

#include <gmock/gmock.h>

using namespace nZemUnitType;
using testing::ElementsAre;

namespace {

/// The program without its window.
class cUnitConnectionTest : public testing::Test {
protected:
    cUnitConnectionTest()
    {
        QObject::connect(&mManager, &cSystemManager::showMainDialogSignal,
                         [this](const QString &Message) { mDialogs.push_back(Message); });
        mCore.Start();
    }

    // Waits until the manager is neither connecting nor busy, which doesn't say that it is
    // connected; the caller checks that.
    bool Ends()
    {
        return WaitUntil([this] { return !mManager.connectingToUnit() && !mManager.isBusy(); });
    }

    // The order of the members counts: mManager is built from mFinder and the network of mCore,
    // and the ports are locked first and released last.
    const cPortsLock mPorts;
    const std::unique_ptr<cEventLoggerController> mEventLogger = cEventLoggerController::InitEventLogger();
    cLiveMessagingCore mCore;
    const cPollLocked<cEventLogServer> mEventLogServer{"Event Log Server"};
    cMultiUnitFinder mFinder;
    cSystemManager mManager{mFinder, mCore.GetNetwork()};
    std::vector<QString> mDialogs;
};

TEST_F(cUnitConnectionTest, RunsEachTypeOfUnitOfflineAgainAndAgain)
{
    struct sOfflineUnit {
        void (cSystemManager::*mRun)();
        QString mName;
        eZemUnitType mType;
    };
    const sOfflineUnit UNITS[] = {{&cSystemManager::runOfflineVarrow, "Offline Zem-64", ZEM_64_VARROW},
                                  {&cSystemManager::runOfflineTindle, "Offline Zem-32", ZEM_32_TINDLE},
                                  {&cSystemManager::runOfflineMobbet, "Offline Zem-16", ZEM_16_MOBBET}};
    for (int Round = 0; Round < 2; ++Round) {
        for (const sOfflineUnit &Unit : UNITS) {
            (mManager.*Unit.mRun)();
            EXPECT_TRUE(Ends());
            EXPECT_TRUE(mManager.isRunningOffline());
            EXPECT_EQ(mManager.connectedUnitName(), Unit.mName);
            EXPECT_EQ(mManager.connectedUnitType(), Unit.mType);
            EXPECT_NE(mManager.clockSourceSelectorDriver(), nullptr);

            mManager.disconnectFromUnit();
            // Leaving takes effect later than the call, so the name, driver and dialog are checked
            // only after this.
            EXPECT_TRUE(WaitUntil([this] { return !mManager.connectedToUnit(); }));
            EXPECT_EQ(mManager.clockSourceSelectorDriver(), nullptr);
            EXPECT_EQ(mManager.connectedUnitName(), "");
            EXPECT_THAT(mDialogs, ElementsAre("Disconnected from " + Unit.mName));
            mDialogs.clear();
        }
    }
    // Offline units aren't remembered as units to connect to again.
    EXPECT_TRUE(mManager.lastConnectedUnits().isEmpty());
}

} // namespace
