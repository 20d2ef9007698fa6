/*
 * Takes in connections that other processes open and runs each on a worker thread. The server
 * hands the accepted descriptor to the connection table; the worker wraps it in a stream and waits
 * for the peer's Hello, then opens the datagram path and answers with its own port.
 */
#include "ServerConnectionThread.h"

#include "NetworkConnection.h"

#include "base/Trace.h"

namespace {

/// The accepting side's datagram port is this and the connection's id.
constexpr UWORD FIRST_UDP_PORT = 51324;

} // namespace

cServerConnectionThreadWorker::cServerConnectionThreadWorker(UWORD ConnectionId, qintptr SocketDescriptor)
    : cConnectionThreadWorkerBase(ConnectionId, "ServerSide"), mSocketDescriptor(int(SocketDescriptor))
{
    // Read from the socket already here, because InitOnThread takes the host name from this
    // address.
    SetRemoteAddress(PeerAddress(mSocketDescriptor));
}

cServerConnectionThreadWorker::~cServerConnectionThreadWorker()
{
    Disconnect();
    DIAGNOSTIC_TRACE("%s Disconnected (ZuNet)", GetHostDescription().c_str());
}

void cServerConnectionThreadWorker::InitOnThread()
{
    mStream = &StartTCP(mSocketDescriptor);
    SetHostName(GetRemoteAddress().toString().toStdString());
    DIAGNOSTIC_TRACE("Connection made from %s (ZuNet)", GetHostDescription().c_str());
    connect(mStream, &cTCPConnection::HelloReceived, this, &cServerConnectionThreadWorker::RemoteUDPPortReceived);
}

void cServerConnectionThreadWorker::RemoteUDPPortReceived(UWORD Port)
{
    // Only the first Hello counts: a repeated one would start a second datagram connection.
    if (mHelloReceived.exchange(true))
        return;
    // Connection 1 asks for port 51325, connection 20 for 51344. When that port is taken the
    // socket gets any free one, so the answer carries the port really bound, not this sum.
    cUDPConnection &UDPConnection = StartUDP(UWORD(FIRST_UDP_PORT + GetConnectionID()));
    UDPConnection.SetRemotePortNumber(Port);
    mStream->SendHelloAck(UDPConnection.GetLocalPortNumber());
}

cServerConnectionThreadController::cServerConnectionThreadController(UWORD ConnectionId, qintptr SocketDescriptor)
    : cConnectionThreadControllerBase(new cServerConnectionThreadWorker(ConnectionId, SocketDescriptor),
                                      QThread::NormalPriority)
{
}

cZuNetTCPServer::cZuNetTCPServer(const QHostAddress &Address)
{
    listen(Address, cNetworkConnection::TCP_PORT);
}

void cZuNetTCPServer::incomingConnection(qintptr SocketDescriptor)
{
    if (cNetworkConnection *Network = cNetworkConnection::Instance())
        Network->IncomingRemoteConnection(SocketDescriptor);
}
