/*
 * Runs the whole program several times within one process, and checks that the QML engine it
 * prepares can't fetch anything over the network.
 */
#include "Peer.h"

#include "app/program/Program.h"
#include "app/program/RegisterMetaTypes.h"

#include <gtest/gtest.h>
#include <QApplication>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QQmlContext>
#include <QQuickWindow>
#include <QTcpServer>
#include <QTimer>

#include <sanitizer/lsan_interface.h>

TEST(cProgramTest, StartsAndEndsAgainAndAgain)
{
#if __has_feature(address_sanitizer)
    // Qt Quick keeps memory for good.
    const __lsan::ScopedDisabler NoLeaks;
#endif
    // Qt Quick takes this choice only before it has drawn its first window.
    QQuickWindow::setSceneGraphBackend(QSGRendererInterface::Software);
    RegisterMetaTypes();
    const cPortsLock Ports;
    // A page that warns is broken, also while it goes.
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &Text) {
        EXPECT_FALSE(Text.contains("qrc:")) << Text.toStdString();
    });
    // The main window is closed at different times after the start, so that the end meets pages
    // that have hardly begun as well as some that have settled.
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
    // Gives Qt its own handler back, so that the messages of later tests are not judged here.
    qInstallMessageHandler(nullptr);
}

TEST(cProgramTest, ItsPagesFetchNothingFromTheNetwork)
{
    QTcpServer Server;
    ASSERT_TRUE(Server.listen(QHostAddress::LocalHost));
    const cPortsLock Ports;
    cProgram Program;
    QQmlEngine Engine;
    Program.PrepareEngine(Engine);
    const QUrl Address(QString("http://127.0.0.1:%1/picture.png").arg(Server.serverPort()));
    const std::unique_ptr<QNetworkReply> Reply(Engine.networkAccessManager()->get(QNetworkRequest(Address)));
    // Waits for either outcome: a reply that is finished, or a connection that shows that the
    // request did reach the server.
    EXPECT_TRUE(WaitUntil([&] { return Reply->isFinished() || Server.hasPendingConnections(); }));
    EXPECT_NE(Reply->error(), QNetworkReply::NoError);
    EXPECT_FALSE(Server.hasPendingConnections());
}
