#include "ConnectionThread.h"

cConnectionThreadWorkerBase::cConnectionThreadWorkerBase(UWORD ConnectionId, const std::string &HostName)
    : mConnectionId(ConnectionId), mEntrance(ConnectionId), mHostName(HostName)
{
}

std::string cConnectionThreadWorkerBase::GetHostName() const
{
    std::lock_guard Lock(mHostMutex);
    return mHostName;
}

void cConnectionThreadWorkerBase::SetHostName(const std::string &HostName)
{
    std::lock_guard Lock(mHostMutex);
    mHostName = HostName;
}

QHostAddress cConnectionThreadWorkerBase::GetRemoteAddress() const
{
    std::lock_guard Lock(mHostMutex);
    return mRemoteAddress;
}

void cConnectionThreadWorkerBase::SendNetworkMessage(const cZuNetMessage &Message)
{
    std::lock_guard Lock(mTCPMutex);
    if (mTCPConnection)
        mTCPConnection->SendMessage(Message);
}

void cConnectionThreadWorkerBase::SendNetworkDatagramMessage(const cZuNetMessage &Message)
{
    std::lock_guard Lock(mUDPMutex);
    if (mUDPConnection)
        mUDPConnection->SendMessage(Message);
}

void cConnectionThreadWorkerBase::SendNetworkDatagramMessage(const UBYTE *Payload, UWORD Length)
{
    std::lock_guard Lock(mUDPMutex);
    if (mUDPConnection)
        mUDPConnection->SendMessage(Payload, Length);
}

cTCPConnection &cConnectionThreadWorkerBase::StartTCP(QTcpSocket &Socket)
{
    // Edits are short and must not wait for more.
    Socket.setSocketOption(QAbstractSocket::LowDelayOption, 1);
    {
        std::lock_guard Lock(mHostMutex);
        mRemoteAddress = Socket.peerAddress();
    }
    auto TCPConnection = std::make_unique<cTCPConnection>(Socket, mConnectionId, mEntrance);
    // Queued: the report may come from inside the stream's own work.
    connect(TCPConnection.get(), &cTCPConnection::TCPConnectionDisconnected, this,
            &cConnectionThreadWorkerBase::ReportDisconnected, Qt::QueuedConnection);
    std::lock_guard Lock(mTCPMutex);
    mTCPConnection = std::move(TCPConnection);
    return *mTCPConnection;
}

cUDPConnection &cConnectionThreadWorkerBase::StartUDP(UWORD LocalPort)
{
    auto UDPConnection = std::make_unique<cUDPConnection>(mConnectionId, mEntrance, GetRemoteAddress(), LocalPort);
    std::lock_guard Lock(mUDPMutex);
    mUDPConnection = std::move(UDPConnection);
    return *mUDPConnection;
}

void cConnectionThreadWorkerBase::ReportDisconnected()
{
    if (!std::exchange(mDisconnectReported, true))
        emit ConnectionThreadDisconnected(mConnectionId);
}

/// The goodbye happens outside the locks: it may last, and senders must not
/// wait for it.
void cConnectionThreadWorkerBase::Disconnect()
{
    if (mTCPConnection)
        mTCPConnection->TCPDisconnect(mHasLostComms);
    std::unique_ptr<cTCPConnection> TCPConnection;
    std::unique_ptr<cUDPConnection> UDPConnection;
    {
        std::lock_guard Lock(mTCPMutex);
        TCPConnection.swap(mTCPConnection);
    }
    std::lock_guard Lock(mUDPMutex);
    UDPConnection.swap(mUDPConnection);
}

void cConnectionThreadWorkerBase::EndConnection()
{
    Disconnect();
    thread()->quit();
}

cConnectionThreadControllerBase::cConnectionThreadControllerBase(cConnectionThreadWorkerBase *Worker,
                                                                 QThread::Priority Priority)
    : cThreadController(Priority), mWorker(Worker)
{
    connect(Worker, &cConnectionThreadWorkerBase::ConnectionThreadDisconnected, this,
            &cConnectionThreadControllerBase::ConnectionThreadDisconnected);
    connect(&mThread, &QThread::finished, this, &cConnectionThreadControllerBase::ConnectionThreadEnded);
}

void cConnectionThreadControllerBase::End()
{
    QMetaObject::invokeMethod(mWorker, &cConnectionThreadWorkerBase::EndConnection, Qt::QueuedConnection);
}
