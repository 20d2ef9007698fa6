/*
 * Represents the accepting side of connections: a server passes descriptors to the connection
 * table, and a controller runs one worker for each. The worker's stream exists from InitOnThread
 * on, its datagram path from the peer's first Hello.
 */
#pragma once

#include "ConnectionThread.h"

#include <QTcpServer>

/// Takes over a connection that another process has opened.
class cServerConnectionThreadWorker : public cConnectionThreadWorkerBase {
    Q_OBJECT

public:
    cServerConnectionThreadWorker(UWORD ConnectionId, qintptr SocketDescriptor);
    ~cServerConnectionThreadWorker() override;

    std::string GetHostDescription() const override { return GetHostName() + " - Server Side"; }
    bool HasCalled() const override { return true; }
    bool HasSaidHello() const override { return mHelloReceived; }

public slots:
    void InitOnThread() override;

private:
    void RemoteUDPPortReceived(UWORD Port);

    const int mSocketDescriptor;
    // Null until InitOnThread has run.
    cTCPConnection *mStream = nullptr;
    // Set by the first Hello and not cleared again; atomic, so that HasSaidHello can be asked from
    // other threads.
    std::atomic<bool> mHelloReceived = false;
};

class cServerConnectionThreadController : public cConnectionThreadControllerBase {
    Q_OBJECT

public:
    cServerConnectionThreadController(UWORD ConnectionId, qintptr SocketDescriptor);
};

/// Lets other processes connect to this one, for as long as it lives.
class cZuNetTCPServer : public QTcpServer {
    Q_OBJECT

public:
    explicit cZuNetTCPServer(const QHostAddress &Address = QHostAddress::AnyIPv4);

protected:
    void incomingConnection(qintptr SocketDescriptor) override;
};
