// A unit that unpacks firmware: UpdatableUnit 64|16 FOLDER. It says "ready" when clients can connect. It installs
// nothing. A file that outgrows the limit of its process freezes it.

#include "../../support/unit/UnpackingRunner.h"

#include "base/FileLocations.h"
#include "model/events/EventLoggerController.h"
#include "unit/assembly/VelBox.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QGuiApplication>

#include <csignal>

int main(int argc, char *argv[])
{
    QGuiApplication Application(argc, argv);
    std::signal(SIGXFSZ, [](int) { std::raise(SIGSTOP); });
    const auto Type = atoi(argv[1]) == 64 ? nZemUnitType::ZEM_64_VARROW : nZemUnitType::ZEM_16_MOBBET;
    cFileLocations::SetRoot(argv[2]);
    cFileLocations::ConfigureForUnitType(Type);
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    cLiveMessagingCore MessagingCore;
    cPollLocked<cVelBox> Unit(Type, sUnitHardware{.mCommandRunner = std::make_shared<cUnpackingRunner>()});
    {
        const cPollLock Lock;
        Unit->Initialise("Hall");
    }
    MessagingCore.Start();
    const cZuNetTCPServer Server;
    puts("ready");
    fflush(stdout);
    return QCoreApplication::exec();
}
