#pragma once

#include "SystemManager.h"

#include "base/UnixSignalManager.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/protocol/EventLog.h"
#include "ui/images/DrawingUtility.h"
#include "ui/images/SwitchImageFactory.h"
#include "ui/theme/ThemeColours.h"
#include "ui/theme/UISettings.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/MultiUnitFinder.h"

#include <QElapsedTimer>
#include <QQmlApplicationEngine>

/// What drawing code and pages reach through globals.
class cLook {
public:
    cLook();
    ~cLook();

private:
    cBasicSwitchImageFactory mSwitchImages;
    cUISettings mUISettings;
    cDrawingUtility mDrawingUtility;
    cThemeColours mThemeColours;
};

/// The running program.
///
/// The members are the order of its start; it ends in reverse.
class cProgram {
public:
    cProgram();

    /// Shows the root page and returns when the program has been asked to end; -1 at once when there is no such page.
    int Run(const QElapsedTimer &SinceStart);

    /// What pages need to find the program behind them.
    void PrepareEngine(QQmlEngine &Engine);

private:
    const cLook mLook;
    const std::unique_ptr<cEventLoggerController> mEventLogger = cEventLoggerController::InitEventLogger();
    const cUnixSignalManager mSignalManager;
    const cApplicationUnitFinder mUnitFinder;
    cLiveMessagingCore mMessagingCore;
    const cPollLocked<cEventLogServer> mEventLogServer{nEventLog::OBJECT.mName};
    cSystemManager mSystemManager{mUnitFinder, mMessagingCore.GetNetwork()};
    QQmlApplicationEngine mEngine;
};
