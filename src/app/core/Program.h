#pragma once

#include "EventLoggerController.h"
#include "EventLogServer.h"
#include "LiveMessagingCore.h"
#include "SystemManager.h"
#include "UnixSignalManager.h"

#include "images/DrawingUtility.h"
#include "images/SwitchImageFactory.h"
#include "objects/PollLocked.h"
#include "theme/ThemeColours.h"
#include "theme/UISettings.h"
#include "transport/MultiUnitFinder.h"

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

/// The units and controllers that announce themselves; the program never asks for them.
class cApplicationUnitFinder : public cMultiUnitFinder {
public:
    cApplicationUnitFinder();
    ~cApplicationUnitFinder() override;
};

/// The running program.
///
/// The members are the order of its start; it ends in reverse.
class cProgram {
public:
    cProgram();
    ~cProgram();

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
    const cPollLocked<cEventLogServer> mEventLogServer{"Event Log Server"};
    cSystemManager mSystemManager{mUnitFinder, mMessagingCore.GetNetwork()};
    QQmlApplicationEngine mEngine;
};
