// A unit without a window, for clients to be tried against:
//
//     unit_host 64|32|16 [data folder [tls]]
//
// It says "ready" when clients can connect, and ends in order on SIGTERM. With ZEM_ADDRESS set it takes clients only
// at that address of the computer. With "tls" it takes MIDI only over TLS, with key.pem and key.key from its folder of
// network settings; without, as it was last told to.

#include "base/FileLocations.h"
#include "base/FileLock.h"
#include "base/Trace.h"
#include "base/UnitTypeNames.h"
#include "base/UnixSignalManager.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/protocol/EventLog.h"
#include "unit/assembly/VelBox.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QGuiApplication>

#include <iostream>

using namespace nZemUnitType;

int main(int argc, char *argv[])
{
    LetNoOutputWait();
    // The front panel draws its display, which needs fonts but no screen.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication Application(argc, argv);
    const QStringList Arguments = QCoreApplication::arguments();
    const std::string Model = "Zem-" + Arguments.value(1).toStdString();
    const auto UnitType = eZemUnitType(std::ranges::find(UNIT_MODEL_NAMES, Model) - UNIT_MODEL_NAMES);
    if (UnitType == NUMBER_OF_ZEM_UNIT_TYPES) {
        std::cerr << "Usage: unit_host 64|32|16 [data folder [tls]]\n";
        return 1;
    }
    if (Arguments.size() > 2)
        cFileLocations::SetRoot(Arguments[2]);
    cFileLocations::ConfigureForUnitType(UnitType);
    const auto Files = cFileLock::Take(cFileLocations::UnitLockPath(UnitType));
    if (!Files) {
        std::cerr << "Another unit works with the files in " << qUtf8Printable(cFileLocations::DataDirectory())
                  << ". End it, also an offline one, or give this one a folder of its own.\n";
        return 1;
    }

    const cUnixSignalManager SignalManager;
    cUnixSignalManager::SetUpUnixHandler();
    const auto EventLogger = cEventLoggerController::InitEventLogger();

    const cApplicationUnitFinder UnitFinder(true);
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer(nEventLog::OBJECT.mName);
    const QHostAddress Address(qEnvironmentVariable("ZEM_ADDRESS", "0.0.0.0"));
    cPollLocked<cVelBox> Unit(UnitType, sUnitHardware{.mIsInRack = true});
    {
        const cPollLock Lock;
        Unit->Initialise({});
        std::optional<cVelIdentification::eTCPMIDISecurity> Security;
        if (Arguments.value(3) == "tls")
            Security = cVelIdentification::TCP_MIDI_TLS;
        if (const QString Refusal = Unit->StartTCPMIDIServer(Address, Security); !Refusal.isEmpty())
            ERR_TRACE("%s", qUtf8Printable(Refusal));
    }
    MessagingCore.Start();
    const cZuNetTCPServer Server(Address);
    if (!Server.isListening()) {
        std::cerr << "Nobody could reach this unit: " << qUtf8Printable(Server.errorString())
                  << ". End the other unit on this computer, also an offline one, and start again.\n";
        Unit->DestroyEmailNotificationManagerThread();
        return 1;
    }
    if (!qEnvironmentVariableIsSet("ZEM_NO_BROADCAST"))
        Unit->StartFindMe();

    std::cout << "ready" << std::endl;
    const int Status = QCoreApplication::exec();
    Unit->DestroyEmailNotificationManagerThread();
    return Status;
}
