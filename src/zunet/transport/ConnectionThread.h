#pragma once

#include "TCPConnection.h"
#include "UDPConnection.h"

#include "base/ThreadController.h"

#include <QAbstractSocket>
#include <QHostAddress>

#include <condition_variable>
#include <memory>

/// Who is at the other end of a connected socket.
QHostAddress PeerAddress(int Descriptor);

/// What runs on a connection's own thread: its socket, stream and datagram
/// path.
class cConnectionThreadWorkerBase : public cThreadWorker {
    Q_OBJECT

public:
    cConnectionThreadWorkerBase(UWORD ConnectionId, const std::string &HostName);

    // Any thread.
    UWORD GetConnectionID() const { return mConnectionId; }
    std::string GetHostName() const;
    virtual std::string GetHostDescription() const { return GetHostName(); }
    /// Whether the peer has opened the connection, and not this process.
    virtual bool HasCalled() const { return false; }
    /// Whether the peer has shown that it speaks the protocol; one that was called has.
    virtual bool HasSaidHello() const { return true; }
    QHostAddress GetRemoteAddress() const;
    bool WasSocketErrorReported() const { return mSocketError != NO_SOCKET_ERROR; }
    QAbstractSocket::SocketError GetSocketError() const { return QAbstractSocket::SocketError(int(mSocketError)); }
    /// Frames, one behind the other; whether more will follow soon.
    void SendNetworkMessages(std::span<const UBYTE> Frames, bool MoreFollow);
    bool IsCongested();
    bool IsStalled();
    /// One frame.
    void SendNetworkDatagramMessage(std::span<const UBYTE> Frame);

    /// The connection ends without a goodbye.
    void SetHasLostComms() { mHasLostComms = true; }
    /// May outlive the connection.
    std::shared_ptr<cConnectionEntrance> GetEntrance() const { return mEntrance; }

public slots:
    /// Says goodbye, which may last, and ends the thread.
    void EndConnection();

signals:
    /// Comes once in the life of a connection.
    void ConnectionThreadDisconnected(UWORD ConnectionID);

protected:
    static constexpr int NO_SOCKET_ERROR = -1;

    /// Starts the stream on a connected socket, which it takes over. The remote address is known by then.
    cTCPConnection &StartTCP(int Descriptor);
    /// The datagram path beside the stream, from the same address: the peer takes datagrams from no other. A cable that
    /// is plugged in beside Wi-Fi would give them its own.
    cUDPConnection &StartUDP(UWORD LocalPort);
    void SetHostName(const std::string &HostName);
    void SetRemoteAddress(const QHostAddress &Address);
    void ReportDisconnected();
    void Disconnect();

    std::atomic<int> mSocketError = NO_SOCKET_ERROR;

private:
    const UWORD mConnectionId;
    const std::shared_ptr<cConnectionEntrance> mEntrance;
    std::atomic<bool> mHasLostComms = false;
    bool mDisconnectReported = false;
    QHostAddress mLocalAddress;

    mutable std::mutex mHostMutex;
    std::string mHostName;
    QHostAddress mRemoteAddress;

    // Other threads send through these; only the connection's thread changes
    // them.
    std::mutex mTCPMutex;
    std::unique_ptr<cTCPConnection> mTCPConnection;
    std::mutex mUDPMutex;
    std::unique_ptr<cUDPConnection> mUDPConnection;
};

/// A connection as the connection table keeps it.
class cConnectionThreadControllerBase : public cThreadController {
    Q_OBJECT

public:
    /// The worker goes with the thread.
    cConnectionThreadControllerBase(cConnectionThreadWorkerBase *Worker, QThread::Priority Priority);

    void Start() { SetThreadWorkerAndStartThread(mWorker); }
    /// Asks the connection to say goodbye and end; ConnectionThreadEnded follows.
    void End();

    cConnectionThreadWorkerBase &Worker() { return *mWorker; }

signals:
    void ConnectionThreadDisconnected(UWORD ConnectionID);
    void ConnectionThreadEnded();

private:
    cConnectionThreadWorkerBase *const mWorker;
};
