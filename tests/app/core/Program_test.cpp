#include "core/Program.h"
#include "core/RegisterMetaTypes.h"

#include "Peer.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QQuickWindow>
#include <QTimer>

TEST(cProgramTest, StartsAndEndsAgainAndAgain)
{
    QQuickWindow::setSceneGraphBackend(QSGRendererInterface::Software);
    RegisterMetaTypes();
    const cPortsLock Ports;
    for (int Run = 0; Run < 3; ++Run) {
        cProgram Program;
        QTimer::singleShot(0, qApp, &QApplication::quit);
        QElapsedTimer SinceStart;
        SinceStart.start();
        EXPECT_EQ(Program.Run(SinceStart), 0);
    }
}
