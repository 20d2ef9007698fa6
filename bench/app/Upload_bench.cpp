/*
 * Times the upload of a 50 MB track to a unit on the same machine against the same bytes sent
 * through a plain TCP socket into a file. Each upload deletes its track again, so the next one
 * finds the unit empty. On the side it records the longest gap between two beats of a timer in the
 * main thread, and how far the first upload lifts the peak memory.
 */
#include "Report.h"
#include "Rig.h"

#include "app/services/AudioPlaybackBackend.h"

#include <QSaveFile>
#include <QTcpServer>
#include <QTcpSocket>

#include <sys/resource.h>

#include <thread>

namespace {

constexpr int MEGABYTE = 1 << 20;
constexpr int TRACK_MEGABYTES = 50;

/// Until the bytes are safe on the disk, as a track is.
tTime TimeThroughBareSocket(const QString &Source, const QString &Target)
{
    QTcpServer Server;
    Server.listen(QHostAddress::LocalHost);
    return TimeOf([&] {
        // The port is copied here, so the thread does not touch the server, which belongs to the
        // other one. The jthread joins when the timed function ends, so the sender's end is timed
        // too.
        const std::jthread Sender([&Source, Port = Server.serverPort()] {
            QFile File(Source);
            File.open(QIODevice::ReadOnly);
            QTcpSocket Socket;
            Socket.connectToHost(QHostAddress::LocalHost, Port);
            Socket.waitForConnected();
            // Pieces of 256 KiB, each sent before the next is read, so the file does not pile up
            // in the socket's buffer.
            while (!File.atEnd() && Socket.write(File.read(MEGABYTE / 4)) > 0) {
                while (Socket.bytesToWrite() > 0 && Socket.waitForBytesWritten()) {
                }
            }
        });
        Server.waitForNewConnection(-1);
        const std::unique_ptr<QTcpSocket> Socket(Server.nextPendingConnection());
        QSaveFile File(Target);
        File.open(QIODevice::WriteOnly);
        // Ends when the sender's socket closes, or when nothing comes for Qt's default of 30
        // seconds.
        while (Socket->waitForReadyRead())
            File.write(Socket->readAll());
        File.commit();
    });
}

long PeakKilobytes()
{
    // On Linux this is the highest resident size so far, in kilobytes. It does not fall when
    // memory is freed.
    rusage Usage{};
    getrusage(RUSAGE_SELF, &Usage);
    return Usage.ru_maxrss;
}

} // namespace

int main(int argc, char *argv[])
{
    cRig Rig(argc, argv);
    const QTemporaryDir &Folder = Rig.mFolder;

    QFile Track(Folder.filePath("Concert.wav"));
    Track.open(QIODevice::WriteOnly);
    // Written a megabyte at a time, so that making the track does not itself raise the peak.
    for (int i = 0; i < TRACK_MEGABYTES; ++i)
        Track.write(QByteArray(MEGABYTE, 'x'));
    Track.close();

    const cUnitProcess Unit("unit_host", {"16", Folder.filePath("Unit")});
    Connect(Rig.GetManager(), "127.0.0.1");
    auto &Playback = *static_cast<cAudioPlaybackBackend *>(Rig.GetManager().audioPlaybackBackend());

    // How long the window's thread is away at most.
    tTime LongestPause{};
    const auto Upload = [&] {
        QTimer Heartbeat;
        auto LastBeat = std::chrono::steady_clock::now();
        // If the thread is blocked for 40 ms, the next beat comes 40 ms after the last and that
        // gap is kept. The maximum runs over all rounds, and includes the deleting of the tracks.
        QObject::connect(&Heartbeat, &QTimer::timeout, [&] {
            const auto Now = std::chrono::steady_clock::now();
            LongestPause = std::max<tTime>(LongestPause, Now - std::exchange(LastBeat, Now));
        });
        Heartbeat.start(1);
        const tTime Time = TimeOf([&] {
            Playback.uploadFiles({QUrl::fromLocalFile(Track.fileName())});
            WaitUntil([&] { return !Playback.uploadingFiles(); });
        });
        Playback.deleteAllTracks();
        WaitUntil([&] { return Playback.kBytesUsed() == 0; });
        return Time;
    };
    const long Before = PeakKilobytes();
    // Run once before Compare(), because a later upload may fit under the peak already reached and
    // show no growth.
    Upload();
    const long Growth = PeakKilobytes() - Before;
    Compare(
        {"A track of 50 MB, up over loopback", Upload},
        {"a bare socket into a file", [&] { return TimeThroughBareSocket(Track.fileName(), Folder.filePath("Copy")); }},
        5);
    printf("    meanwhile the window paused %.1f ms at most, and memory grew by %ld kB\n", LongestPause.count() / 1e6,
           Growth);
}
