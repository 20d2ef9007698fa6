#include "Report.h"

#include "app/program/SystemManager.h"
#include "base/FileLocations.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "unit/assembly/VelBox.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/MultiUnitFinder.h"

#include <QApplication>
#include <QProcess>
#include <QTemporaryDir>

namespace {

void WaitUntil(const std::function<bool()> &Condition)
{
    while (!Condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

/// How long it takes until the user can work with the unit.
tTime TimeToConnected(cSystemManager &Manager, const std::function<void()> &Connect)
{
    const tTime Time = TimeOf([&] {
        Connect();
        WaitUntil([&] { return Manager.connectedToUnit(); });
    });
    Manager.disconnectFromUnit();
    WaitUntil([&] { return !Manager.connectedToUnit(); });
    return Time;
}

tTime TimeOfUnitAlone()
{
    const cPollLock Lock;
    std::optional<cVelBox> Unit;
    const tTime Time = TimeOf([&] {
        Unit.emplace(nZemUnitType::ZEM_64_VARROW);
        Unit->Initialise("Hall");
    });
    gSystemBuilder->AbortAllLinksAndExitbusy();
    return Time;
}

} // namespace

int main(int argc, char *argv[])
{
    const QTemporaryDir Folder;
    cFileLocations::SetRoot(Folder.path());
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication Application(argc, argv);
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer("Event Log Server");
    const cMultiUnitFinder Finder;
    cSystemManager Manager(Finder, MessagingCore.GetNetwork());
    MessagingCore.Start();

    const sMeasured Offline = {"Run Offline to connected, Zem-64",
                               [&] { return TimeToConnected(Manager, [&] { Manager.runOfflineVarrow(); }); }};
    Compare(Offline, {"the unit alone", TimeOfUnitAlone}, 15);

    QProcess Unit;
    Unit.start(QCoreApplication::applicationDirPath() + "/unit_host", {"64", Folder.filePath("Unit")});
    WaitUntil([&] { return Unit.readAllStandardOutput().contains("ready"); });
    Compare({"Connect to connected, Zem-64 over loopback",
             [&] { return TimeToConnected(Manager, [&] { Manager.connectToUnit("127.0.0.1", "Admin", ""); }); }},
            Offline, 3);
    Unit.terminate();
    Unit.waitForFinished();
}
