#include "core/Program.h"
#include "core/RegisterMetaTypes.h"

#include "Peer.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QQmlContext>
#include <QQuickWindow>
#include <QTimer>

TEST(cProgramTest, EndsAtAnyMomentAndLeavesNothingBehind)
{
    QQuickWindow::setSceneGraphBackend(QSGRendererInterface::Software);
    RegisterMetaTypes();
    const cPortsLock Ports;
    for (int Milliseconds = 0; Milliseconds <= 300; Milliseconds += 30) {
        cProgram Program;
        QTimer::singleShot(0, qApp, [] {
            const QVariant SystemManager =
                qmlContext(QGuiApplication::allWindows().first())->contextProperty("systemManager");
            EXPECT_TRUE(QMetaObject::invokeMethod(SystemManager.value<QObject *>(), "runOfflineMobbet"));
        });
        QTimer::singleShot(Milliseconds, qApp, &QApplication::quit);
        QElapsedTimer SinceStart;
        SinceStart.start();
        EXPECT_EQ(Program.Run(SinceStart), 0);
    }
}
