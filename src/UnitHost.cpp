// A unit without a window, for clients to be tried against:
//
//     unit_host 64|32|16 [data folder]
//
// It says "ready" when clients can connect, and ends in order on SIGTERM.

#include "assembly/VelBox.h"

#include "EventLoggerController.h"
#include "EventLogServer.h"
#include "FileLocations.h"
#include "MessagingCore.h"
#include "objects/ActionTickDriver.h"
#include "objects/Syscall.h"
#include "objects/SyscallThread.h"
#include "transport/FindMe.h"
#include "transport/NetworkConnection.h"
#include "transport/ServerConnectionThread.h"
#include "UnixSignalManager.h"

#include <QCoreApplication>

#include <iostream>

static nZemUnitType::eZemUnitType UnitTypeOf(const QString &Channels)
{
    return Channels == "64"   ? nZemUnitType::ZEM_64_VARROW
           : Channels == "32" ? nZemUnitType::ZEM_32_TINDLE
           : Channels == "16" ? nZemUnitType::ZEM_16_MOBBET
                              : nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES;
}

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    const QStringList Arguments = QCoreApplication::arguments();
    const nZemUnitType::eZemUnitType UnitType = UnitTypeOf(Arguments.value(1));
    if (UnitType == nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES) {
        std::cerr << "Usage: unit_host 64|32|16 [data folder]\n";
        return 1;
    }
    if (Arguments.size() > 2)
        cFileLocations::SetRoot(Arguments[2]);
    cFileLocations::ConfigureForUnitType(UnitType);

    const cUnixSignalManager SignalManager;
    cUnixSignalManager::SetUpUnixHandler();
    const auto EventLogger = cEventLoggerController::InitEventLogger();

    cNetworkConnection *Network = InitialiseSyscall();
    Network->InitialiseLostComms();
    {
        cActionTickDriver TickDriver;
        cSyscallThread SyscallThread;
        SyscallThread.StartSyscall();
        SyscallSetStartTicks(true);
        TickDriver.StartTimer();

        std::unique_ptr<cEventLogServer> EventLogServer;
        std::unique_ptr<cVelBox> Unit;
        const std::string UnitName = "Zem-" + Arguments[1].toStdString();
        {
            const cPollLock Lock;
            EventLogServer = std::make_unique<cEventLogServer>("Event Log Server");
            Unit = std::make_unique<cVelBox>(UnitType);
            Unit->Initialise(UnitName);
        }
        auto Server = std::make_unique<cZuNetTCPServer>();
        const cFindMe FindMe("Varrow Find", QString::fromStdString(UnitName), "V1.30 - Rev. 75914", nullptr, true);

        std::cout << "ready" << std::endl;
        QCoreApplication::exec();

        Server.reset();
        const cPollLock Lock;
        Unit.reset();
        EventLogServer.reset();
    }
    Network->UninitialiseLostComms();
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
}
