#pragma once

#include "ConnectionBaseQt.h"

#include <QTcpSocket>

#include <atomic>

/// The stream of a connection: messages in order, the exchange of datagram
/// ports (Hello and HelloAck), and the goodbye.
class cTCPConnection : public cConnectionBaseQt {
    Q_OBJECT

public:
    /// The socket is connected and outlives this.
    cTCPConnection(QTcpSocket &Socket, UWORD ConnectionId, cConnectionEntrance &Entrance);

    /// Any thread. After the goodbye messages are dropped.
    void SendMessage(const cZuNetMessage &Message);
    void SendHello(UWORD UDPPort);
    void SendHelloAck(UWORD UDPPort);

    /// Immediate closes the socket. Otherwise what is queued still goes out, then
    /// the goodbye; a peer that doesn't read is waited for up to 30 s.
    void TCPDisconnect(bool Immediate);

    /// The whole goodbye frame.
    static QByteArray GetByeMessage();

signals:
    void TCPConnectionDisconnected();
    void HelloReceived(ushort RemoteUDPPort);
    void HelloAckReceived(ushort RemoteUDPPort);

protected:
    void Transmit() override;
    void UtilMessageReceived(const UBYTE *Payload, UWORD Length) override;

private:
    void Receive();
    void SendPort(UBYTE Kind, UWORD UDPPort);
    void SayGoodbye();

    QTcpSocket &mSocket;
    std::atomic<bool> mDisconnecting = false;
    bool mByeReceived = false;
};
