// A Zem-64 through which sound goes once it has read a line. It says "ready" when clients can connect.

#include "base/FileLocations.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "unit/assembly/VelBox.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QCoreApplication>
#include <QSocketNotifier>
#include <QTemporaryDir>
#include <QTimer>

#include <cmath>
#include <iostream>
#include <unistd.h>

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    const QTemporaryDir Folder;
    // The files go to a folder that is deleted at the end, so each start finds a new unit. This
    // has to come before anything that looks for its files.
    cFileLocations::SetRoot(Folder.path());
    cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_64_VARROW);
    const auto EventLogger = cEventLoggerController::InitEventLogger();
    cLiveMessagingCore MessagingCore;
    const cPollLocked<cEventLogServer> EventLogServer("Event Log Server");
    cPollLocked<cVelBox> Unit(nZemUnitType::ZEM_64_VARROW);
    {
        // The lock ends with this block, before the messaging core starts.
        const cPollLock Lock;
        Unit->Initialise("Hall");
    }
    MessagingCore.Start();
    const cZuNetTCPServer Server(QHostAddress(qEnvironmentVariable("ZEM_ADDRESS", "0.0.0.0")));

    QTimer Sound;
    QObject::connect(&Sound, &QTimer::timeout, [&, Time = 0.0]() mutable {
        // The timer fires every 20 ms, so Time runs in seconds and each word swings about 1.4
        // times a second.
        Time += 0.02;
        const cPollLock Lock;
        auto &Words = Unit->GetAudioCore().GetMeteringDriver().GetMeterData();
        // The sine term lies between 0.1 and 0.9 and its cube between 0.001 and 0.729, which gives
        // values from about 2,097 to 1,528,823. Neighbouring words are one radian apart, so they
        // don't move in step.
        for (std::size_t Word = 0; Word < Words.size(); ++Word)
            Words[Word] = ULONG(0x1FFFFF * std::pow(0.5 + 0.4 * std::sin(9 * Time + double(Word)), 3));
    });
    const QSocketNotifier Notifier(STDIN_FILENO, QSocketNotifier::Read);
    QObject::connect(&Notifier, &QSocketNotifier::activated, [&] {
        // What the line says doesn't matter. At the end of the input the unit quits, so it doesn't
        // outlive a parent that closes the pipe.
        if (std::string Line; std::getline(std::cin, Line))
            Sound.start(20);
        else
            QCoreApplication::quit();
    });

    // std::endl flushes. Without that the word would stay in the buffer of the pipe and the parent
    // would go on waiting.
    std::cout << "ready" << std::endl;
    return QCoreApplication::exec();
}
