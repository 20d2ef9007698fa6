/*
 * Runs the whole program three times in one process and expects exit code 0 each time.
 */
#include "core/Program.h"
#include "core/RegisterMetaTypes.h"

#include "Peer.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QQuickWindow>
#include <QTimer>

#include <sanitizer/lsan_interface.h>

TEST(cProgramTest, StartsAndEndsAgainAndAgain)
{
    // Qt Quick keeps memory for good.
    const __lsan::ScopedDisabler NoLeaks;
    QQuickWindow::setSceneGraphBackend(QSGRendererInterface::Software);
    RegisterMetaTypes();
    const cPortsLock Ports;
    for (const int Milliseconds : {0, 50, 500}) {
        cProgram Program;
        // Even with 0 ms this fires only once the event loop runs, so the quit isn't lost before
        // Run().
        QTimer::singleShot(Milliseconds, qApp, &QApplication::quit);
        QElapsedTimer SinceStart;
        SinceStart.start();
        EXPECT_EQ(Program.Run(SinceStart), 0);
    }
}
