/*
 * Times how long a caller is held up by reporting an event while the log accepts bytes slowly,
 * against posting a message to the router. The log is a named pipe that a detached thread empties
 * bit by bit. Both measurements make 2000 calls and give the mean for one. After the clock has
 * stopped, each waits until its backlog is worked off, so that no round starts with the load of
 * the one before.
 */
#include "Report.h"

#include "model/events/EventLoggerController.h"
#include "model/events/FileEventLogger.h"
#include "zunet/MessagingCore.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/objects/SyscallThread.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <thread>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    InitialiseSyscall();
    cSyscallThread SyscallThread;
    SyscallThread.StartSyscall();

    // The log is a pipe that gives way slowly. Qt complains each time that it can't seek there.
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &Text) {
        if (!Text.startsWith("QFile::at"))
            fprintf(stderr, "%s\n", qPrintable(Text));
    });
    const QTemporaryDir Folder;
    const QByteArray Log = QFile::encodeName(Folder.filePath("Log"));
    // The pipe has to exist before the logger is given its name, or an ordinary file could take
    // its place.
    mkfifo(Log, 0600);
    // Opened for reading and writing, the pipe does not block here until a writer comes, and
    // read() does not report an end when the logger closes its side.
    std::thread([Pipe = open(Log, O_RDWR)] {
        char Bytes[4096];
        // At most 4096 bytes per millisecond, so about 4 MB a second.
        while (read(Pipe, Bytes, sizeof Bytes) > 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }).detach();
    auto *Logger = new cFileEventLogger(Folder.path(), "Log", Folder.path());
    const cEventLoggerController Controller(Logger);

    constexpr int COUNT = 2000;
    const std::string Text(100, 'x');
    cZuNetMessage Message(2);
    Message.mConnectionId = LOCAL_CONNECTION;
    const sMeasured Report = {"report an event while its disk is slow", [&] {
                                  const tTime Time = TimeOf([&] {
                                      for (int i = 0; i < COUNT; ++i)
                                          Logger->EventLoggerReportEvent(Text.c_str());
                                  });
                                  // Returns when the logger's thread has reached this empty call,
                                  // behind the events posted to it earlier. The logger must live
                                  // in another thread, or this would deadlock.
                                  QMetaObject::invokeMethod(
                                      Logger, [] {}, Qt::BlockingQueuedConnection);
                                  return Time / COUNT;
                              }};
    const sMeasured Post = {"post a message to the router", [&] {
                                const tTime Time = TimeOf([&] {
                                    for (int i = 0; i < COUNT; ++i)
                                        SyscallSendMessage(Message);
                                });
                                while (SyscallGetNumberOfMessagesInBuffer() > 0)
                                    std::this_thread::yield();
                                return Time / COUNT;
                            }};
    Compare(Report, Post, 5);
}
