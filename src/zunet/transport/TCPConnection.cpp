#include "TCPConnection.h"

#include "base/Trace.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/socket.h>

namespace {

constexpr UBYTE BYE[] = {'B', 'Y', 'E'};
constexpr UBYTE HELLO = 1;
constexpr UBYTE HELLO_ACK = 2;
constexpr UBYTE PROTOCOL_VERSION = 3;
/// Whoever does not read so much costs us no more memory.
constexpr std::size_t MOST_WAITING = 0x1000000;
constexpr int GOODBYE_MILLISECONDS = 30000;
/// A peer that has got everything and says nothing doesn't hold up the end of the program for long.
constexpr int ANSWER_MILLISECONDS = 3000;
/// What the network has lost is sent again at least so often. Otherwise the pauses double: half a minute after a break,
/// a forgotten edit would undo newer ones and open a microphone.
constexpr int MOST_MILLISECONDS_TO_RETRY = 3000;
/// TCP_RTO_MAX_MS, which systems before Linux 6.15 don't have. There the user is only told.
constexpr int MOST_TO_RETRY_OPTION = 44;
/// So many take some six seconds.
constexpr int ATTEMPTS_OF_A_STALLED_STREAM = 5;
/// A firewall that starts again forgets the stream, while datagrams still pass: the window would show the values of
/// that time, and lose the next edit. The keepalives on the stream find that out.
constexpr int MOST_MILLISECONDS_UNCONFIRMED = 60000;

bool IsPassingError(int Error)
{
    return Error == EAGAIN || Error == EINTR;
}

} // namespace

cTCPConnection::cTCPConnection(int Descriptor, UWORD ConnectionId, cConnectionEntrance &Entrance)
    : cConnectionBaseQt(Descriptor, ConnectionId, Entrance)
{
    setsockopt(mDescriptor, IPPROTO_TCP, MOST_TO_RETRY_OPTION, &MOST_MILLISECONDS_TO_RETRY,
               sizeof MOST_MILLISECONDS_TO_RETRY);
    setsockopt(mDescriptor, IPPROTO_TCP, TCP_USER_TIMEOUT, &MOST_MILLISECONDS_UNCONFIRMED,
               sizeof MOST_MILLISECONDS_UNCONFIRMED);
    mRoomToSend.setEnabled(false);
    connect(&mRoomToSend, &QSocketNotifier::activated, this, &cTCPConnection::Transmit);
    connect(this, &cTCPConnection::Send, this, &cTCPConnection::Transmit, Qt::QueuedConnection);
}

void cTCPConnection::Receive()
{
    const ssize_t Size = recv(mDescriptor, mReceived.data(), mReceived.size(), MSG_DONTWAIT);
    if (Size > 0) {
        MessageReceived({mReceived.data(), std::size_t(Size)});
        mEntrance.LetIn();
    } else if (Size == 0 || !IsPassingError(errno)) {
        mReading.setEnabled(false);
        emit TCPConnectionBroken(Size == 0 ? "The remote host closed the connection" : strerror(errno));
        emit TCPConnectionDisconnected();
    }
}

void cTCPConnection::SendFrames(std::span<const UBYTE> Frames, bool MoreFollow)
{
    if (!mDisconnecting)
        Add(Frames, MoreFollow);
}

bool cTCPConnection::IsCongested()
{
    std::lock_guard Lock(mQueueMutex);
    return mQueue.Bytes().size() >= MOST_WAITING / 16;
}

bool cTCPConnection::IsStalled() const
{
    tcp_info Info = {};
    socklen_t Size = sizeof Info;
    return getsockopt(mDescriptor, IPPROTO_TCP, TCP_INFO, &Info, &Size) == 0 &&
           Info.tcpi_retransmits >= ATTEMPTS_OF_A_STALLED_STREAM;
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
    cFrameBuffer Frame;
    PackageMessage(Payload, Frame);
    Add(Frame.Bytes(), false);
}

void cTCPConnection::Add(std::span<const UBYTE> Frames, bool MoreFollow)
{
    std::unique_lock Lock(mQueueMutex);
    const auto Left = Frames.subspan(mThreadSends || MoreFollow ? 0 : Write(Frames));
    if (Left.empty() || !mPeerReads)
        return;
    mPeerReads = mQueue.Bytes().size() < MOST_WAITING;
    if (!mPeerReads) {
        Lock.unlock();
        ERR_TRACE("Connection %d is cut: the peer does not read", mConnectionId);
        shutdown(mDescriptor, SHUT_RDWR);
        return;
    }
    mQueue.Append(Left);
    const bool ThreadSleeps = !std::exchange(mThreadSends, true);
    Lock.unlock();
    if (ThreadSleeps)
        emit Send();
}

/// Returns the bytes that need no more care: what the network has taken, and everything once the connection is broken.
std::size_t cTCPConnection::Write(std::span<const UBYTE> Frames)
{
    const ssize_t Sent = ::send(mDescriptor, Frames.data(), Frames.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    if (Sent >= 0)
        return std::size_t(Sent);
    return IsPassingError(errno) ? 0 : Frames.size();
}

/// Sends what waits; false when the network doesn't take it all now.
bool cTCPConnection::Transmit()
{
    for (;;) {
        const auto Left = mSending.Bytes().subspan(mSent);
        const std::size_t Sent = Write(Left);
        mSent += Sent;
        mRoomToSend.setEnabled(Sent < Left.size());
        if (Sent < Left.size())
            return false;
        mSending.Clear();
        mSent = 0;
        std::lock_guard Lock(mQueueMutex);
        std::swap(mSending, mQueue);
        mThreadSends = !mSending.IsEmpty();
        if (!mThreadSends)
            return true;
    }
}

void cTCPConnection::UtilMessageReceived(std::span<const UBYTE> Payload)
{
    if (std::ranges::equal(Payload, BYE)) {
        mReading.setEnabled(false);
        mEntrance.LetIn();
        TCPDisconnect(false);
        return;
    }
    if (Payload.size() < 4 || (Payload[0] != HELLO && Payload[0] != HELLO_ACK))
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
    if (!Immediate)
        SayGoodbye();
    emit TCPConnectionDisconnected();
}

void cTCPConnection::SayGoodbye()
{
    cFrameBuffer Bye;
    PackageMessage(BYE, Bye);
    Add(Bye.Bytes(), true);
    const QDeadlineTimer Deadline(GOODBYE_MILLISECONDS);
    while (!Transmit() && !Deadline.hasExpired())
        WaitAndReceive(Deadline, true);
    // A socket that closes with unread bytes in it throws away what the peer has not got yet. The peer's own goodbye
    // tells that it has got everything.
    do {
        const QDeadlineTimer Answer(ANSWER_MILLISECONDS);
        while (mReading.isEnabled() && !Answer.hasExpired())
            WaitAndReceive(Answer, false);
    } while (mReading.isEnabled() && !IsDelivered() && !Deadline.hasExpired());
}

/// Whether the peer's computer has confirmed all bytes.
bool cTCPConnection::IsDelivered() const
{
    int Unconfirmed = 0;
    return ioctl(mDescriptor, TIOCOUTQ, &Unconfirmed) != 0 || Unconfirmed == 0;
}

void cTCPConnection::WaitAndReceive(const QDeadlineTimer &Deadline, bool ForRoomToSend)
{
    pollfd Socket = {mDescriptor, short((mReading.isEnabled() ? POLLIN : 0) | (ForRoomToSend ? POLLOUT : 0)), 0};
    poll(&Socket, 1, int(Deadline.remainingTime()));
    if (mReading.isEnabled())
        Receive();
}

QByteArray cTCPConnection::GetByeMessage()
{
    cFrameBuffer Frame;
    PackageMessage(BYE, Frame);
    return QByteArray(reinterpret_cast<const char *>(Frame.Bytes().data()), int(Frame.Bytes().size()));
}
