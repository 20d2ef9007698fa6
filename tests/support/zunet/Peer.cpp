/*
 * Gives tests a raw connection to the server and keeps them from colliding on its fixed port.
 * cPortsLock has to exist before anything listens or connects. cPeer packs messages into frames
 * and unpacks what comes back, which needs a running event loop, such as the one in WaitUntil.
 */
#include "Peer.h"

#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QTimer>

#include <gtest/gtest.h>

#include <fcntl.h>
#include <net/if.h>
#include <sched.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <unistd.h>

bool WaitUntil(const std::function<bool()> &Condition)
{
    QTimer Look;
    // The timer wakes the loop each millisecond; without it WaitForMoreEvents could block for good
    // when the condition changes without an event.
    Look.start(1);
    for (const QDeadlineTimer Deadline(120000); !Deadline.hasExpired();) {
        if (Condition())
            return true;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    return false;
}

namespace {

bool MoveToOwnNetwork()
{
    // Shared memory, too: offline units find each other by it.
    if (unshare(CLONE_NEWNET | CLONE_NEWIPC) != 0)
        return false;
    // A new network namespace starts with its loopback interface down, so nothing could connect
    // before this.
    ifreq Loopback = {};
    Loopback.ifr_name[0] = 'l';
    Loopback.ifr_name[1] = 'o';
    Loopback.ifr_flags = IFF_UP;
    const int Socket = socket(AF_INET, SOCK_DGRAM, 0);
    const bool Up = ioctl(Socket, SIOCSIFFLAGS, &Loopback) == 0;
    close(Socket);
    return Up;
}

} // namespace

cPortsLock::cPortsLock()
{
    // Tried once per process; later locks reuse the result. The new namespace holds for the
    // calling thread and those it starts afterwards, so the first lock belongs before other
    // threads.
    static const bool HasOwnNetwork = MoveToOwnNetwork();
    if (HasOwnNetwork)
        return;
    // As isolated.sh does.
    mFile = open("/tmp", O_RDONLY | O_CLOEXEC);
    // Blocks until the holder closes its descriptor. O_CLOEXEC keeps child processes from
    // inheriting the lock and holding it longer.
    flock(mFile, LOCK_EX);
}

cPortsLock::~cPortsLock()
{
    if (mFile >= 0)
        close(mFile);
}

cPeer::cPeer(QTcpSocket *Accepted) : cConnectionBase(INVALID_CONNECTION), mSocket(Accepted ? Accepted : new QTcpSocket)
{
    QObject::connect(mSocket.get(), &QTcpSocket::readyRead, mSocket.get(), [this] {
        const QByteArray Bytes = mSocket->readAll();
        MessageReceived({reinterpret_cast<const UBYTE *>(Bytes.constData()), std::size_t(Bytes.size())});
    });
    if (!Accepted) {
        mSocket->connectToHost(QHostAddress(QHostAddress::LocalHost), cNetworkConnection::TCP_PORT);
        EXPECT_TRUE(mSocket->waitForConnected());
    }
}

void cPeer::SendUtil(const std::vector<UBYTE> &Payload)
{
    cFrameBuffer Frame;
    PackageMessage(Payload, Frame);
    SendBytes(Frame.Bytes());
}

void cPeer::SendBytes(std::span<const UBYTE> Bytes)
{
    mSocket->write(reinterpret_cast<const char *>(Bytes.data()), qint64(Bytes.size()));
}

void cPeer::SendFrame(const cZuNetMessage &Message)
{
    cFrameBuffer Frame;
    PackageMessage(Message, Frame);
    SendBytes(Frame.Bytes());
}

void cPeer::Find(const std::string &Name)
{
    cZuNetMessage Message(UWORD(Name.size() + 1));
    Message.SetDataBufferString(Name.c_str(), 0);
    Message.mDestination = ROUTER_HANDLE;
    Message.mSource = mSender;
    Message.mMethod = M_REG_FIND_OBJECT;
    SendFrame(Message);
}

void cPeer::ObjectFramesReceived(std::span<const UBYTE> Frames)
{
    for (cZuNetMessage Message; UnpackMessage(Frames, Message);) {
        // The method comes first, then the data: a message with the bytes 0 and 5 becomes {method,
        // 0, 5}.
        mMessages.push_back({Message.mMethod});
        mMessages.back().insert(mMessages.back().end(), Message.mData.get(), Message.mData.get() + Message.mLength);
    }
}

void cPeer::UtilMessageReceived(std::span<const UBYTE> Payload)
{
    mPayloads.emplace_back(Payload.begin(), Payload.end());
}
