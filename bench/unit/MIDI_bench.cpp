/*
 * Measures how long a change that arrives over a TCP socket takes to reach the DSP, and how many
 * messages a second one client gets through. A driver that releases a semaphore with each command
 * stands in for the hardware, so the main thread can sleep until the unit has written something.
 * For the throughput, a question goes behind a long run of messages and its answer is taken as
 * their end.
 */
#include "Report.h"

#include "base/FileLocations.h"
#include "model/protocol/MIDI.h"
#include "unit/assembly/VelBox.h"
#include "zunet/LiveMessagingCore.h"
#include "zunet/objects/PollLocked.h"

#include <QCoreApplication>
#include <QHostAddress>
#include <QSemaphore>
#include <QTcpSocket>
#include <QTemporaryDir>

#include <thread>

using namespace std::chrono_literals;

namespace {

class cWatchedFDSPDriver : public cFDSPDriver {
public:
    void SetDSPCommand(eFPGAProcessors, ULONG, const ULONG *, UBYTE) override { mCommands.release(); }

    QSemaphore mCommands;
};

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    const QTemporaryDir Folder;
    cFileLocations::SetRoot(Folder.path());
    cLiveMessagingCore Core;
    const auto DSP = std::make_shared<cWatchedFDSPDriver>();
    cPollLocked<cVelBox> Unit(nZemUnitType::ZEM_64_VARROW, sUnitHardware{.mFDSPDriver = DSP});
    {
        const cPollLock Lock;
        Unit->Initialise("Hall");
        Unit->StartTCPMIDIServer(QHostAddress::LocalHost);
    }
    Core.Start();
    QTcpSocket Client;
    Client.connectToHost(QHostAddress::LocalHost, nMIDI::PLAIN_PORT);
    Client.waitForConnected();
    Client.setSocketOption(QAbstractSocket::LowDelayOption, 1);
    // The generators write their first words a while after the start.
    std::this_thread::sleep_for(2s);

    const auto TimeUntilDSP = [&](const QByteArray &Bytes) {
        // Drops the permits of earlier commands, so that the acquire below waits for one that
        // comes after the bytes are sent.
        DSP->mCommands.acquire(DSP->mCommands.available());
        return TimeOf([&] {
            Client.write(Bytes);
            // No event loop runs here, so the socket is flushed by hand; the call returns false
            // once nothing is left to write.
            while (Client.waitForBytesWritten()) {
            }
            DSP->mCommands.acquire();
        });
    };
    char Level = 1;
    // Level goes up to 100 and starts again (99 gives 100, 100 gives 1), so two messages in a row
    // differ.
    const auto ZoneLevel = [&] { return QByteArray::fromHex("B1 63 00 62 17 06") + char(Level = Level % 100 + 1); };
    // Right behind a tick, where it has longest to wait.
    const auto Latency = [&] {
        // This time is dropped: the call just lines up the next one with a command that was
        // written a moment ago.
        TimeUntilDSP(ZoneLevel());
        std::this_thread::sleep_for(1ms);
        return TimeUntilDSP(ZoneLevel());
    };
    Compare({"a level from the socket to the DSP, at worst", Latency}, {"a tick", [] { return tTime(20ms); }}, 1.1);

    constexpr int MESSAGES = 30000;
    const tTime Time = TimeOf([&] {
        const QByteArray Question = QByteArray::fromHex("F0 00 7F 3C 50 12 01 00 00 01 09 00 F7");
        Client.write(QByteArray::fromHex("90 00 7F").repeated(MESSAGES) + Question);
        Client.waitForReadyRead();
    });
    printf("%-50s %12.0f\n", "messages of three bytes a second from one client", MESSAGES / (Time / 1s));
    Unit->DestroyEmailNotificationManagerThread();
}
