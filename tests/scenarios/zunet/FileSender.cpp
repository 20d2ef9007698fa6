// Sends the files that it is given to the object "Receiver" of the process that takes connections on this machine.
// Ends with 0 when all have been received, else with 1.

#include "zunet/MessagingCore.h"
#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/SyscallThread.h"
#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/ZuNetFileSender.h"

#include <QCoreApplication>

int main(int argc, char *argv[])
{
    QCoreApplication Application(argc, argv);
    InitialiseSyscall();
    int Result = 0;
    {
        cSyscallThread SyscallThread;
        cActionTickDriver Ticks;
        cZuNetFileSender Sender("Sender", "127.0.0.1/Receiver", NON_PARAMETER_BASE);
        QObject::connect(&Sender, &cZuNetFileSender::Finished, &Application, [&] {
            if (!Sender.uploadingFiles())
                Application.quit();
        });
        QObject::connect(&Sender, &cZuNetFileSender::errorEncountered, &Application, [&] { Application.exit(1); });
        Sender.SendFiles(Application.arguments().mid(1));

        SyscallSetStartTicks(true);
        SyscallThread.StartSyscall();
        Ticks.StartTimer();
        Result = Application.exec();
        SyscallThread.QuitSyscallAndWait();
    }
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
    return Result;
}
