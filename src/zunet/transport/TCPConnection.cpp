#include "TCPConnection.h"

#include "Trace.h"

#include <QDeadlineTimer>

#include <algorithm>
#include <string_view>

namespace {

constexpr std::string_view BYE = "BYE";
constexpr UBYTE HELLO = 1;
constexpr UBYTE HELLO_ACK = 2;
constexpr UBYTE PROTOCOL_VERSION = 3;
constexpr int GOODBYE_MILLISECONDS = 30000;
/// A dead peer doesn't hold up the end of the program for long.
constexpr int ANSWER_MILLISECONDS = 3000;

} // namespace

cTCPConnection::cTCPConnection(QTcpSocket &Socket, UWORD ConnectionId, cConnectionEntrance &Entrance)
    : cConnectionBaseQt(ConnectionId, Entrance), mSocket(Socket)
{
    connect(&mSocket, &QTcpSocket::readyRead, this, &cTCPConnection::Receive);
    connect(&mSocket, &QTcpSocket::disconnected, this, &cTCPConnection::TCPConnectionDisconnected);
}

void cTCPConnection::Receive()
{
    while (!mByeReceived) {
        const QByteArray Bytes = mSocket.read(0x10000);
        if (Bytes.isEmpty())
            return;
        MessageReceived(reinterpret_cast<const UBYTE *>(Bytes.constData()), std::size_t(Bytes.size()));
    }
}

void cTCPConnection::SendMessage(const cZuNetMessage &Message)
{
    if (!mDisconnecting)
        AddMessageToTransmitQueue(Message);
}

void cTCPConnection::SendHello(UWORD UDPPort)
{
    SendPort(HELLO, UDPPort);
}

void cTCPConnection::SendHelloAck(UWORD UDPPort)
{
    SendPort(HELLO_ACK, UDPPort);
}

void cTCPConnection::SendPort(UBYTE Kind, UWORD UDPPort)
{
    const UBYTE Payload[] = {Kind, PROTOCOL_VERSION, UBYTE(UDPPort >> 8), UBYTE(UDPPort)};
    AddMessageToTransmitQueue(Payload, sizeof Payload);
}

void cTCPConnection::Transmit()
{
    if (!mSocket.isOpen())
        return;
    const std::vector<UBYTE> Frames = TakeTransmitQueue();
    mSocket.write(reinterpret_cast<const char *>(Frames.data()), qint64(Frames.size()));
    mSocket.flush();
}

void cTCPConnection::UtilMessageReceived(const UBYTE *Payload, UWORD Length)
{
    if (std::equal(Payload, Payload + Length, BYE.begin(), BYE.end())) {
        mByeReceived = true;
        TCPDisconnect(false);
        return;
    }
    if (Length < 4 || (Payload[0] != HELLO && Payload[0] != HELLO_ACK))
        return;
    const UBYTE Version = Payload[1];
    const auto Port = ushort((Payload[2] << 8) | Payload[3]);
    if (Payload[0] == HELLO) {
        if (Version == PROTOCOL_VERSION)
            emit HelloReceived(Port);
        else
            DIAGNOSTIC_TRACE("Connection attmepted from unit using protocol version "
                             "%d, no UDP connection established",
                             Version);
    } else {
        if (Version == PROTOCOL_VERSION)
            emit HelloAckReceived(Port);
        else
            ERR_TRACE("CONNECTION HELLO received with version: %d should be %d", Version, PROTOCOL_VERSION);
    }
}

void cTCPConnection::TCPDisconnect(bool Immediate)
{
    if (mDisconnecting.exchange(true))
        return;
    if (Immediate)
        mSocket.abort();
    else if (mSocket.state() == QAbstractSocket::ConnectedState)
        SayGoodbye();
    emit TCPConnectionDisconnected();
}

void cTCPConnection::SayGoodbye()
{
    Transmit();
    mSocket.write(GetByeMessage());
    QDeadlineTimer Deadline(GOODBYE_MILLISECONDS);
    while (mSocket.bytesToWrite() > 0 && !Deadline.hasExpired() &&
           mSocket.waitForBytesWritten(int(Deadline.remainingTime()))) {
    }
    // A socket that closes with unread bytes in it throws away what the peer has not got yet. The peer's own goodbye
    // tells that it has got everything.
    Deadline.setRemainingTime(ANSWER_MILLISECONDS);
    while (!mByeReceived && !Deadline.hasExpired() && mSocket.waitForReadyRead(int(Deadline.remainingTime()))) {
    }
}

QByteArray cTCPConnection::GetByeMessage()
{
    std::vector<UBYTE> Frame;
    PackageMessage(reinterpret_cast<const UBYTE *>(BYE.data()), UWORD(BYE.size()), Frame);
    return QByteArray(reinterpret_cast<const char *>(Frame.data()), int(Frame.size()));
}
