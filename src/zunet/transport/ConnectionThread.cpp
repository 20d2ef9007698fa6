/*
 * Runs one connection on a thread of its own and lets other threads send through it. The worker
 * owns the stream, the datagram path and the entrance that both feed; the controller starts the
 * worker, passes on its signals and asks it to end. Each path has its own mutex, so a sender that
 * is held up in the stream does not hold up datagrams. StartTCP must come before StartUDP, which
 * needs the local address found there.
 */
#include "ConnectionThread.h"

#include <netinet/in.h>
#include <netinet/tcp.h>

namespace {

/// The address that getsockname or getpeername tells.
QHostAddress AddressFrom(decltype(getsockname) Ask, int Descriptor)
{
    // If the call fails, the zeroed storage names no address family and the result is a null
    // address.
    sockaddr_storage Address = {};
    socklen_t Size = sizeof Address;
    Ask(Descriptor, reinterpret_cast<sockaddr *>(&Address), &Size);
    return QHostAddress(reinterpret_cast<const sockaddr *>(&Address));
}

} // namespace

QHostAddress PeerAddress(int Descriptor)
{
    return AddressFrom(getpeername, Descriptor);
}

cConnectionThreadWorkerBase::cConnectionThreadWorkerBase(UWORD ConnectionId, const std::string &HostName)
    : mConnectionId(ConnectionId), mEntrance(std::make_shared<cConnectionEntrance>(ConnectionId)), mHostName(HostName)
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

void cConnectionThreadWorkerBase::SetRemoteAddress(const QHostAddress &Address)
{
    std::lock_guard Lock(mHostMutex);
    mRemoteAddress = Address;
}

void cConnectionThreadWorkerBase::SendNetworkMessages(std::span<const UBYTE> Frames, bool MoreFollow)
{
    // Held during the whole send, so that Disconnect cannot take the stream away in the middle of
    // it. Without a stream the frames are dropped silently.
    std::lock_guard Lock(mTCPMutex);
    if (mTCPConnection)
        mTCPConnection->SendFrames(Frames, MoreFollow);
}

bool cConnectionThreadWorkerBase::IsCongested()
{
    std::lock_guard Lock(mTCPMutex);
    return mTCPConnection && mTCPConnection->IsCongested();
}

bool cConnectionThreadWorkerBase::IsStalled()
{
    std::lock_guard Lock(mTCPMutex);
    return mTCPConnection && mTCPConnection->IsStalled();
}

void cConnectionThreadWorkerBase::SendNetworkDatagramMessage(std::span<const UBYTE> Frame)
{
    std::lock_guard Lock(mUDPMutex);
    if (mUDPConnection)
        mUDPConnection->SendFrame(Frame);
}

cTCPConnection &cConnectionThreadWorkerBase::StartTCP(int Descriptor)
{
    // Edits are short and must not wait for more.
    const int NoDelay = 1;
    setsockopt(Descriptor, IPPROTO_TCP, TCP_NODELAY, &NoDelay, sizeof NoDelay);
    mLocalAddress = AddressFrom(getsockname, Descriptor);
    auto TCPConnection = std::make_unique<cTCPConnection>(Descriptor, mConnectionId, *mEntrance);
    // Queued: the report may come from inside the stream's own work.
    connect(TCPConnection.get(), &cTCPConnection::TCPConnectionDisconnected, this,
            &cConnectionThreadWorkerBase::ReportDisconnected, Qt::QueuedConnection);
    // The stream is built before the lock is taken; senders wait only for the pointer to change.
    std::lock_guard Lock(mTCPMutex);
    mTCPConnection = std::move(TCPConnection);
    return *mTCPConnection;
}

cUDPConnection &cConnectionThreadWorkerBase::StartUDP(UWORD LocalPort)
{
    auto UDPConnection = std::make_unique<cUDPConnection>(mConnectionId, *mEntrance, GetRemoteAddress().toIPv4Address(),
                                                          mLocalAddress.toIPv4Address(), LocalPort);
    std::lock_guard Lock(mUDPMutex);
    mUDPConnection = std::move(UDPConnection);
    return *mUDPConnection;
}

void cConnectionThreadWorkerBase::ReportDisconnected()
{
    // Several causes may report the same end; the exchange lets only the first one through.
    if (!std::exchange(mDisconnectReported, true))
        emit ConnectionThreadDisconnected(mConnectionId);
}

/// The goodbye happens outside the locks: it may last, and senders must not
/// wait for it.
void cConnectionThreadWorkerBase::Disconnect()
{
    // Read without the lock, because no other thread changes the pointer. Senders can still reach
    // the stream during the goodbye.
    if (mTCPConnection)
        mTCPConnection->TCPDisconnect(mHasLostComms);
    // Declared ahead of the locks, these are destroyed after both have been released. From the
    // swap on, senders find null and do nothing, while the connections are taken down here.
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
    // Comes last: once the event loop has ended, the controller hears of it through
    // QThread::finished.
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
    // Queued, so that the goodbye runs on the connection's thread and the caller does not wait for
    // it.
    QMetaObject::invokeMethod(mWorker, &cConnectionThreadWorkerBase::EndConnection, Qt::QueuedConnection);
}
