#include "Peer.h"

#include "app/program/Program.h"
#include "app/program/RegisterMetaTypes.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QQmlContext>
#include <QQuickWindow>
#include <QTimer>

#include <sanitizer/lsan_interface.h>

TEST(cProgramTest, StartsAndEndsAgainAndAgain)
{
#if __has_feature(address_sanitizer)
    // Qt Quick keeps memory for good.
    const __lsan::ScopedDisabler NoLeaks;
#endif
    QQuickWindow::setSceneGraphBackend(QSGRendererInterface::Software);
    RegisterMetaTypes();
    const cPortsLock Ports;
    // A page that warns is broken, also while it goes.
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &Text) {
        EXPECT_FALSE(Text.contains("qrc:")) << Text.toStdString();
    });
    for (const int Milliseconds : {0, 50, 500}) {
        cProgram Program;
        QTimer::singleShot(Milliseconds, [] {
            QWindow *const Main = QGuiApplication::topLevelWindows().first();
            // An open help window does not keep the program running.
            qmlContext(Main)->contextProperty("systemManager").value<cSystemManager *>()->showHelp();
            Main->close();
        });
        QElapsedTimer SinceStart;
        SinceStart.start();
        EXPECT_EQ(Program.Run(SinceStart), 0);
    }
    qInstallMessageHandler(nullptr);
}
