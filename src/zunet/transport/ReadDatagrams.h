#pragma once

#include <QNetworkDatagram>
#include <QUdpSocket>

/// Hands on what waits, a few at a time: the event loop comes back for the rest. A loop in the network brings datagrams
/// faster than anybody reads them, and nothing else would have its turn.
template <class tTake>
void ReadDatagrams(QUdpSocket &Socket, const tTake &Take)
{
    constexpr int DATAGRAMS_AT_ONCE = 16;
    for (int i = 0; i < DATAGRAMS_AT_ONCE && Socket.hasPendingDatagrams(); ++i)
        Take(Socket.receiveDatagram());
}
