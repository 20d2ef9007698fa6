/*
 * Carries a connection's datagrams over an IPv4 socket. It sends nothing, and drops what comes in,
 * until SetRemotePortNumber has noted the peer's port and registered the connection with the
 * keepalive watch. After that SendFrame writes one frame per datagram, while Receive takes a
 * batch, passes on what comes from the peer and calls the entrance once at its end.
 */
#include "UDPConnection.h"

#include "NetworkConnection.h"

#include "base/Trace.h"

#include <cerrno>
#include <fcntl.h>
#include <netinet/in.h>

namespace {

constexpr int DATAGRAMS_AT_ONCE = 16;

/// The network is down, or has no room at the moment.
bool IsPassingError(int Error)
{
    return Error == EAGAIN || Error == ENOBUFS || Error == ENETDOWN || Error == ENETUNREACH || Error == EHOSTUNREACH ||
           Error == ECONNREFUSED;
}

// Takes both values in host byte order: 0x7F000001 is 127.0.0.1.
sockaddr_in IPv4Address(quint32 Address, UWORD Port)
{
    sockaddr_in SocketAddress = {};
    SocketAddress.sin_family = AF_INET;
    SocketAddress.sin_addr.s_addr = htonl(Address);
    SocketAddress.sin_port = htons(Port);
    return SocketAddress;
}

} // namespace

cUDPConnection::cUDPConnection(UWORD ConnectionId, cConnectionEntrance &Entrance, quint32 RemoteAddress,
                               quint32 LocalAddress, UWORD LocalPort)
    : cConnectionBaseQt(socket(AF_INET, SOCK_DGRAM, 0), ConnectionId, Entrance), mRemoteAddress(RemoteAddress)
{
    // Programs that this process starts must not inherit the socket, or they would keep the port
    // occupied after it is closed here.
    fcntl(mDescriptor, F_SETFD, FD_CLOEXEC);
    const auto Bind = [&](UWORD Port) {
        const sockaddr_in Address = IPv4Address(LocalAddress, Port);
        return bind(mDescriptor, reinterpret_cast<const sockaddr *>(&Address), sizeof Address) == 0;
    };
    if (Bind(LocalPort))
        return;
    DIAGNOSTIC_TRACE("UDP Bind on %d Failed. Trying to use ephemeral port", LocalPort);
    if (!Bind(0))
        ERR_TRACE("UDP Bind Failed.");
}

UWORD cUDPConnection::GetLocalPortNumber() const
{
    // Asks the socket itself, since after a failed bind the port is not the one that was wanted.
    sockaddr_in Address = {};
    socklen_t Size = sizeof Address;
    getsockname(mDescriptor, reinterpret_cast<sockaddr *>(&Address), &Size);
    return ntohs(Address.sin_port);
}

void cUDPConnection::SetRemotePortNumber(UWORD Port)
{
    // Zero means that the port is not known yet. A later port changes nothing and doesn't register
    // the connection again.
    if (mRemotePort != 0)
        return;
    mRemotePort = Port;
    if (cNetworkConnection *Network = cNetworkConnection::Instance())
        Network->RegisterConnectionWithLostComms(mConnectionId);
}

void cUDPConnection::SendFrame(std::span<const UBYTE> Frame)
{
    if (mRemotePort == 0)
        return;
    const sockaddr_in Address = IPv4Address(mRemoteAddress, mRemotePort);
    const ssize_t Sent = sendto(mDescriptor, Frame.data(), Frame.size(), MSG_DONTWAIT,
                                reinterpret_cast<const sockaddr *>(&Address), sizeof Address);
    // Passing errors stay silent; another is traced when it differs from the last one traced.
    // EPERM a hundred times in a row gives one line, but EPERM, EMSGSIZE, EPERM gives three.
    if (Sent != ssize_t(Frame.size()) && !IsPassingError(errno) && mTracedError.exchange(errno) != errno)
        ERR_TRACE("Error writing datagram %ld %lu %d", long(Sent), static_cast<unsigned long>(Frame.size()), errno);
}

void cUDPConnection::Receive()
{
    // The meters of a tick come as several datagrams in a row: they wake the syscall thread once.
    for (int i = 0; i < DATAGRAMS_AT_ONCE; ++i) {
        sockaddr_in Sender = {};
        socklen_t SenderSize = sizeof Sender;
        const ssize_t Size = recvfrom(mDescriptor, mReceived.data(), mReceived.size(), MSG_DONTWAIT,
                                      reinterpret_cast<sockaddr *>(&Sender), &SenderSize);
        if (Size < 0)
            break;
        // The socket is not connected and so gets datagrams from anybody: address and port must
        // both be the peer's. Empty and foreign datagrams are skipped, but count towards the
        // sixteen.
        if (Size > 0 && mRemotePort != 0 && ntohs(Sender.sin_port) == mRemotePort &&
            ntohl(Sender.sin_addr.s_addr) == mRemoteAddress)
            MessageReceived({mReceived.data(), std::size_t(Size)});
    }
    mEntrance.LetIn();
}

void cUDPConnection::UtilMessageReceived(std::span<const UBYTE> Payload)
{
    if (cNetworkConnection *Network = cNetworkConnection::Instance())
        Network->UtilityMessageReceived(Payload, mConnectionId);
}
