#include "UDPConnection.h"

#include "NetworkConnection.h"

#include "Trace.h"

#include <QNetworkDatagram>

namespace {

/// The same address may come as IPv4 or mapped into IPv6.
bool SameAddress(const QHostAddress &One, const QHostAddress &Other)
{
    return One.toIPv4Address() == Other.toIPv4Address();
}

} // namespace

cUDPConnection::cUDPConnection(UWORD ConnectionId, cConnectionEntrance &Entrance, const QHostAddress &RemoteAddress,
                               UWORD LocalPort)
    : cConnectionBaseQt(ConnectionId, Entrance), mRemoteAddress(RemoteAddress)
{
    if (!mSocket.bind(QHostAddress(QHostAddress::Any), LocalPort)) {
        DIAGNOSTIC_TRACE("UDP Bind on %d Failed. Trying to use ephemeral port", LocalPort);
        if (!mSocket.bind(QHostAddress(QHostAddress::Any), 0))
            ERR_TRACE("UDP Bind Failed.");
    }
    connect(&mSocket, &QUdpSocket::readyRead, this, &cUDPConnection::ReadPendingDatagrams);
}

void cUDPConnection::SetRemotePortNumber(UWORD Port)
{
    if (mRemotePort != 0)
        return;
    mRemotePort = Port;
    if (cNetworkConnection *Network = cNetworkConnection::Instance())
        Network->RegisterConnectionWithLostComms(mConnectionId);
}

void cUDPConnection::SendMessage(const cZuNetMessage &Message)
{
    if (mRemotePort != 0)
        AddMessageToTransmitQueue(Message);
}

void cUDPConnection::SendMessage(const UBYTE *Payload, UWORD Length)
{
    if (mRemotePort != 0)
        AddMessageToTransmitQueue(Payload, Length);
}

void cUDPConnection::ReadPendingDatagrams()
{
    while (mSocket.hasPendingDatagrams()) {
        const QNetworkDatagram Datagram = mSocket.receiveDatagram();
        if (mRemotePort == 0 || Datagram.senderPort() != mRemotePort ||
            !SameAddress(Datagram.senderAddress(), mRemoteAddress))
            continue;
        const QByteArray Bytes = Datagram.data();
        MessageReceived(reinterpret_cast<const UBYTE *>(Bytes.constData()), std::size_t(Bytes.size()));
    }
}

/// One datagram for each frame.
void cUDPConnection::Transmit()
{
    const std::vector<UBYTE> Frames = TakeTransmitQueue();
    for (std::size_t Start = 0; Start < Frames.size();) {
        const std::size_t Size = FrameSize(Frames.data() + Start, Frames.size() - Start);
        const qint64 Sent = mSocket.writeDatagram(reinterpret_cast<const char *>(Frames.data() + Start), qint64(Size),
                                                  mRemoteAddress, mRemotePort);
        const QAbstractSocket::SocketError Error = mSocket.error();
        if (Sent != qint64(Size) && Error != QAbstractSocket::NetworkError && Error != QAbstractSocket::TemporaryError)
            ERR_TRACE("Error writing datagram %ld %lu %d", long(Sent), static_cast<unsigned long>(Size), Error);
        Start += Size;
    }
}

void cUDPConnection::UtilMessageReceived(const UBYTE *Payload, UWORD Length)
{
    if (cNetworkConnection *Network = cNetworkConnection::Instance())
        Network->UtilityMessageReceived(Payload, Length, mConnectionId);
}
