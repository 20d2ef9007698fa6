#pragma once

#include "ConnectionThread.h"

#include <QTcpSocket>

#include <optional>

/// Opens a connection to a unit, by its name or its dotted address.
class cClientConnectionThreadWorker : public cConnectionThreadWorkerBase {
    Q_OBJECT

public:
    static constexpr int NO_ATTEMPT_ERROR = -2;

    cClientConnectionThreadWorker(UWORD ConnectionId, const std::string &HostName);
    ~cClientConnectionThreadWorker() override;

    // Any thread.
    bool IsSocketConnected() const { return mSocketConnected; }
    int GetSocketErrorValue() const { return mSocketErrorValue; }
    bool DidHostNameResolve() const { return mHostNameResolved; }

    /// Null when the name is neither a dotted address nor that of a unit or controller that announces itself. A
    /// connection does not know which is meant: it takes what this process usually connects to, or else the other.
    static QHostAddress ResolveHostName(const std::string &HostName, std::optional<bool> IsController = {});

public slots:
    void InitOnThread() override;

signals:
    /// Once, after four seconds at the latest.
    void AttemptEnded();

private:
    void TCPSocketConnected();
    void TraceFailure(const char *Reason);
    void AttemptHasFailed(int Error);

    /// Only for the attempt.
    QTcpSocket *mSocket = nullptr;
    std::atomic<bool> mSocketConnected = false;
    std::atomic<int> mSocketErrorValue = NO_ATTEMPT_ERROR;
    std::atomic<bool> mHostNameResolved = false;
};

class cClientConnectionThreadController : public cConnectionThreadControllerBase {
    Q_OBJECT

public:
    cClientConnectionThreadController(UWORD ConnectionId, const std::string &HostName);

    cClientConnectionThreadWorker &Client() { return *mClient; }

private:
    cClientConnectionThreadWorker *const mClient;
};
