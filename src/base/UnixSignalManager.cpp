/*
 * Carries a signal from its handler to the event loop through a socket pair: the handler writes
 * the signal's number, the notifier wakes HandleSigInt, and that quits the application.
 */
#include "UnixSignalManager.h"

#include "Trace.h"

#include <QCoreApplication>
#include <QSocketNotifier>

#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>

int cUnixSignalManager::SignalFileDescriptor[2] = {-1, -1};

cUnixSignalManager::cUnixSignalManager(QObject *Parent) : QObject(Parent)
{
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, SignalFileDescriptor) != 0) {
        ERR_TRACE("Couldn't create signal socketpair");
        return;
    }
    mNotifier = std::make_unique<QSocketNotifier>(SignalFileDescriptor[1], QSocketNotifier::Read);
    connect(mNotifier.get(), &QSocketNotifier::activated, this, &cUnixSignalManager::HandleSigInt);
}

cUnixSignalManager::~cUnixSignalManager()
{
    // The notifier goes first, while the descriptor that it watches is still open.
    mNotifier.reset();
    // Set to -1 before the close, so a late handler's write fails instead of reaching a reused
    // descriptor.
    for (int &Descriptor : SignalFileDescriptor)
        close(std::exchange(Descriptor, -1));
}

int cUnixSignalManager::SetUpUnixHandler()
{
    // Without SA_RESTART, a signal can make a blocking system call return early with EINTR.
    struct sigaction Action = {};
    Action.sa_handler = UnixSignalHandler;
    for (const int Signal : {SIGHUP, SIGINT, SIGQUIT, SIGTERM, SIGUSR1}) {
        if (sigaction(Signal, &Action, nullptr) != 0) {
            ERR_TRACE("Error setting up unix signal handler");
            return 1;
        }
    }
    return 0;
}

void cUnixSignalManager::UnixSignalHandler(int Signal)
{
    // Being caught is enough: by default SIGUSR1 would end the program.
    if (Signal == SIGUSR1)
        return;
    // The interrupted code may be about to look at its own error.
    const int Error = errno;
    [[maybe_unused]] const auto Written = write(SignalFileDescriptor[0], &Signal, sizeof Signal);
    errno = Error;
}

void cUnixSignalManager::HandleSigInt()
{
    int Signal;
    if (read(SignalFileDescriptor[1], &Signal, sizeof Signal) == sizeof Signal)
        QCoreApplication::quit();
}
