#pragma once

#include "core/SystemManager.h"

#include "EventLoggerController.h"
#include "EventLogServer.h"
#include "LiveMessagingCore.h"
#include "Peer.h"

#include "objects/PollLocked.h"
#include "transport/MultiUnitFinder.h"

#include <gmock/gmock.h>

/// The program without its window: what pages do, tests do with the system manager.
class cSystemManagerTest : public testing::Test {
protected:
    /// A silent unit is lost after three seconds.
    cSystemManagerTest();
    ~cSystemManagerTest() override;

    /// As if the program ended and started again.
    void Restart();
    /// The connection has come about or has failed.
    bool ConnectionEnds();
    bool Disconnects();
    /// The dialogs since the last call.
    std::vector<std::string> Dialogs() { return std::exchange(mDialogs, {}); }

    const std::unique_ptr<cEventLoggerController> mEventLogger = cEventLoggerController::InitEventLogger();
    cMultiUnitFinder mFinder;
    cLiveMessagingCore mMessagingCore;
    const cPollLocked<cEventLogServer> mEventLogServer{"Event Log Server"};
    cSystemManager mManager;

private:
    void RecordDialogs();

    std::vector<std::string> mDialogs;
};
