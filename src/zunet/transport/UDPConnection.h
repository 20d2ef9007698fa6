#pragma once

#include "ConnectionBaseQt.h"

#include <atomic>

/// The datagram path of a connection: messages that may get lost, and the sign that this side is alive. It is silent
/// until the peer's port is known.
class cUDPConnection : public cConnectionBaseQt {
    Q_OBJECT

public:
    /// The addresses are IPv4; a local one of 0 is any. A local port of 0, or one that is taken, becomes any free port.
    cUDPConnection(UWORD ConnectionId, cConnectionEntrance &Entrance, quint32 RemoteAddress, quint32 LocalAddress,
                   UWORD LocalPort);

    UWORD GetLocalPortNumber() const;
    /// From now on both sides watch each other. Only the first port counts.
    void SetRemotePortNumber(UWORD Port);

    /// Any thread: one datagram with one frame.
    void SendFrame(std::span<const UBYTE> Frame);

protected:
    void Receive() override;
    void UtilMessageReceived(std::span<const UBYTE> Payload) override;

private:
    const quint32 mRemoteAddress;
    std::atomic<UWORD> mRemotePort = 0;
    /// A firewall refuses hundreds of datagrams a second: their error is traced once.
    std::atomic<int> mTracedError = 0;
};
