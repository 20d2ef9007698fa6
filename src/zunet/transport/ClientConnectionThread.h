#pragma once

#include "ConnectionThread.h"

#include <QTcpSocket>

/// Opens a connection to a unit, by its name or its dotted address.
class cClientConnectionThreadWorker : public cConnectionThreadWorkerBase {
    Q_OBJECT

public:
    static constexpr int NO_ATTEMPT_ERROR = -2;

    cClientConnectionThreadWorker(UWORD ConnectionId, const std::string &HostName);
    ~cClientConnectionThreadWorker() override;

    /// Blocks until the attempt has succeeded, failed or been aborted.
    void WaitForSocketAttemptingConnection();
    bool IsSocketConnected() const { return mSocketConnected; }
    int GetSocketErrorValue() const { return mSocketErrorValue; }
    bool DidHostNameResolve() const { return mHostNameResolved; }

    /// Null when the name is neither a dotted address nor that of a unit that
    /// announces itself.
    static QHostAddress ResolveHostName(const std::string &HostName);

public slots:
    void InitOnThread() override;
    void AbortPendingConnectionAttempt();

private:
    void TCPSocketConnected();
    void TCPSocketError(QAbstractSocket::SocketError Error);
    void TraceFailure(const char *Reason);
    void AttemptHasFinished();

    /// Only for the attempt.
    QTcpSocket *mSocket = nullptr;
    std::atomic<bool> mSocketConnected = false;
    std::atomic<int> mSocketErrorValue = NO_ATTEMPT_ERROR;
    std::atomic<bool> mHostNameResolved = false;

    std::mutex mAttemptMutex;
    std::condition_variable mAttemptCondition;
    bool mFinishedAttemptingConnection = false;
};

class cClientConnectionThreadController : public cConnectionThreadControllerBase {
    Q_OBJECT

public:
    cClientConnectionThreadController(UWORD ConnectionId, const std::string &HostName);

    cClientConnectionThreadWorker &Client() { return *mClient; }
    /// Any thread; does nothing once the attempt has ended.
    void AbortPendingConnectionAttempt();

private:
    cClientConnectionThreadWorker *const mClient;
};
