#include "ClientConnectionThread.h"

#include "MultiUnitFinder.h"
#include "NetworkConnection.h"
#include "TestDottedIPAddress.h"

#include "base/Trace.h"

#include <QTimer>

#include <algorithm>
#include <fcntl.h>

namespace {

constexpr int TIME_LIMIT_MILLISECONDS = 4000;

} // namespace

cClientConnectionThreadWorker::cClientConnectionThreadWorker(UWORD ConnectionId, const std::string &HostName)
    : cConnectionThreadWorkerBase(ConnectionId, HostName)
{
}

cClientConnectionThreadWorker::~cClientConnectionThreadWorker()
{
    Disconnect();
    if (mSocketConnected)
        DIAGNOSTIC_TRACE("%s Disconnected (ZuNet)", GetHostDescription().c_str());
}

void cClientConnectionThreadWorker::InitOnThread()
{
    const QHostAddress Address = ResolveHostName(GetHostName());
    if (Address.isNull()) {
        emit AttemptEnded();
        return;
    }
    mHostNameResolved = true;
    mSocket = new QTcpSocket(this);
    connect(mSocket, &QTcpSocket::connected, this, &cClientConnectionThreadWorker::TCPSocketConnected);
    connect(mSocket, &QTcpSocket::errorOccurred, this, &cClientConnectionThreadWorker::AttemptHasFailed);
    QTimer::singleShot(TIME_LIMIT_MILLISECONDS, mSocket, [this] {
        if (!mSocketConnected)
            AttemptHasFailed(QAbstractSocket::SocketTimeoutError);
    });
    mSocket->connectToHost(Address, cNetworkConnection::TCP_PORT);
}

QHostAddress cClientConnectionThreadWorker::ResolveHostName(const std::string &HostName,
                                                            std::optional<bool> IsController)
{
    if (IsStringADottedIPAddress(HostName))
        return QHostAddress(QString::fromStdString(HostName));
    if (!gMultiUnitFinder)
        return {};
    QHostAddress Namesake;
    for (const sUnit &Unit : gMultiUnitFinder->GetFoundUnits()) {
        if (!Unit.HasName(HostName) || Unit.IsController() != IsController.value_or(Unit.IsController()))
            continue;
        if (Unit.IsController() == gMultiUnitFinder->mIsOfUnit)
            return Unit.mAddress;
        if (Namesake.isNull())
            Namesake = Unit.mAddress;
    }
    return Namesake;
}

void cClientConnectionThreadWorker::TCPSocketConnected()
{
    mSocketConnected = true;
    DIAGNOSTIC_TRACE("Connection made to %s (ZuNet)", GetHostDescription().c_str());
    SetRemoteAddress(mSocket->peerAddress());
    cTCPConnection &TCPConnection = StartTCP(fcntl(int(mSocket->socketDescriptor()), F_DUPFD_CLOEXEC, 0));
    mSocket->abort();
    connect(&TCPConnection, &cTCPConnection::TCPConnectionBroken, this, [this](const char *Reason) {
        mSocketError = QAbstractSocket::RemoteHostClosedError;
        TraceFailure(Reason);
    });
    cUDPConnection &UDPConnection = StartUDP(0);
    connect(&TCPConnection, &cTCPConnection::HelloAckReceived, &UDPConnection, [&UDPConnection](UWORD Port) {
        UDPConnection.SetRemotePortNumber(Port);
        // At once: a router that translates addresses gives this side another port when the peer has sent first.
        cFrameBuffer Frame;
        cConnectionBase::PackageMessage({&cNetworkConnection::KEEPALIVE, 1}, Frame);
        UDPConnection.SendFrame(Frame.Bytes());
    });
    TCPConnection.SendHello(UDPConnection.GetLocalPortNumber());
    emit AttemptEnded();
}

void cClientConnectionThreadWorker::AttemptHasFailed(int Error)
{
    TraceFailure(mSocket->errorString().toUtf8().constData());
    mSocketErrorValue = Error;
    mSocket->disconnect(this);
    mSocket->deleteLater();
    emit AttemptEnded();
}

void cClientConnectionThreadWorker::TraceFailure(const char *Reason)
{
    DIAGNOSTIC_TRACE("TCP Connection Failed: \"%s\" -- \"%s\"", Reason, GetHostName().c_str());
}

cClientConnectionThreadController::cClientConnectionThreadController(UWORD ConnectionId, const std::string &HostName)
    : cConnectionThreadControllerBase(new cClientConnectionThreadWorker(ConnectionId, HostName), QThread::LowPriority),
      mClient(static_cast<cClientConnectionThreadWorker *>(&Worker()))
{
}
