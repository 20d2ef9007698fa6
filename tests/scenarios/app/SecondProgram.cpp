// The application without its window, for a test that needs two. It connects to the unit on this machine, and prints a
// line with the names of the first mic mixer's inputs whenever they change. A line "3" pairs inputs 3 and 4.

#include "app/channels/AMMManagerBackend.h"
#include "app/program/SystemManager.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/MultiUnitFinder.h"

#include <QGuiApplication>
#include <QSocketNotifier>

#include <iostream>

namespace {

void PrintInputs(const cAMMBackend &Mixer)
{
    QStringList Names;
    for (const QObject *Input : Mixer.inputBackends())
        Names << Input->property("inputChannelBackend").value<QObject *>()->property("name").toString();
    std::cout << '[' << Names.join(", ").toStdString() << ']' << std::endl;
}

} // namespace

int main(int argc, char *argv[])
{
    QGuiApplication Application(argc, argv);
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    cMultiUnitFinder Finder;
    gMultiUnitFinder = &Finder;
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer("Event Log Server");
    cSystemManager Manager(Finder, MessagingCore.GetNetwork());
    MessagingCore.Start();

    Manager.connectToUnit("127.0.0.1", "Admin", "");
    while (Manager.connectingToUnit())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    if (!Manager.connectedToUnit())
        return 1;

    const auto *Mixer =
        qobject_cast<cAMMBackend *>(qobject_cast<cAMMManagerBackend *>(Manager.ammManagerBackend())->ammList().first());
    QObject::connect(Mixer, &cAMMBackend::inputBackendsChanged, [Mixer] { PrintInputs(*Mixer); });
    PrintInputs(*Mixer);

    QSocketNotifier Orders(0, QSocketNotifier::Read);
    QObject::connect(&Orders, &QSocketNotifier::activated, [&] {
        std::string Line;
        if (!std::getline(std::cin, Line))
            return QCoreApplication::quit();
        QVector<bool> Pairs(std::stoi(Line) / 2 + 1);
        Pairs.last() = true;
        Manager.setInputsStereoConfig(Pairs.toList());
    });
    return QCoreApplication::exec();
}
