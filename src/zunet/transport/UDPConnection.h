#pragma once

#include "ConnectionBaseQt.h"

#include <QHostAddress>
#include <QUdpSocket>

#include <atomic>

/// The datagram path of a connection: messages that may get lost, and the sign
/// that this side is alive. It is silent until the peer's port is known.
class cUDPConnection : public cConnectionBaseQt {
    Q_OBJECT

public:
    /// A local port of 0, or one that is taken, becomes any free port.
    cUDPConnection(UWORD ConnectionId, cConnectionEntrance &Entrance, const QHostAddress &RemoteAddress,
                   UWORD LocalPort);

    UWORD GetLocalPortNumber() const { return mSocket.localPort(); }
    /// From now on both sides watch each other. Only the first port counts.
    void SetRemotePortNumber(UWORD Port);

    /// Any thread.
    void SendMessage(const cZuNetMessage &Message);
    void SendMessage(const UBYTE *Payload, UWORD Length);

protected:
    void Transmit() override;
    void UtilMessageReceived(const UBYTE *Payload, UWORD Length) override;

private:
    void ReadPendingDatagrams();

    QUdpSocket mSocket;
    const QHostAddress mRemoteAddress;
    std::atomic<UWORD> mRemotePort = 0;
};
