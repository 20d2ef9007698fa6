#pragma once

#include "Peer.h"

#include "app/program/SystemManager.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/MultiUnitFinder.h"

#include <gmock/gmock.h>

/// The program without its window: what pages do, tests do with the system manager.
class cSystemManagerTest : public testing::Test {
protected:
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
