#include "SocketMIDISendReceiver.h"

#include "base/Trace.h"
#include "model/protocol/MIDI.h"
#include "unit/surfaces/QueueLink.h"

#include <QSslSocket>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace {

/// After that long the system asks a silent controller. Firewalls forget a connection on which nothing passes for an
/// hour, many sooner: what either side says next would be lost.
constexpr int SILENT_SECONDS = 60;
/// Small controllers never answer that, so the system is as patient as it can be: for two and a half hours.
constexpr int MOST_QUESTIONS = 127;

/// How browsers, scanners, and controllers that are set to TLS greet. The ciphers that they know are program changes.
bool IsTLSGreeting(const QByteArray &Bytes)
{
    // Old ones still greet as SSL 2 did: a length, the greeting's number, and the version.
    const QByteArray OldGreeting = Bytes.startsWith('\x80') ? Bytes.mid(2, 3) : QByteArray();
    return Bytes.startsWith("\x16\x03") || OldGreeting.startsWith("\x01\x03") ||
           OldGreeting == QByteArray("\x01\x00\x02", 3);
}

} // namespace

cSocketMIDISendReceiver::cSocketMIDISendReceiver(int Slot, QTcpSocket *Socket)
    : mSocket(Socket), mPeer(Socket->peerAddress()),
      mManager(nMIDI::OF_CONNECTION.Name(Slot), static_cast<cAbstractMIDISendReceiver *>(this),
               nMIDI::OF_CONNECTION.mParameters)
{
    DIAGNOSTIC_TRACE("Connection made from %s (Ext-Control)", qPrintable(mPeer.toString()));
    mSocket->setParent(this);
    mSocket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
    // A controller that loses its power says nothing, and would keep its place for good.
    mSocket->setSocketOption(QAbstractSocket::KeepAliveOption, 1);
    setsockopt(int(mSocket->socketDescriptor()), IPPROTO_TCP, TCP_KEEPIDLE, &SILENT_SECONDS, sizeof SILENT_SECONDS);
    setsockopt(int(mSocket->socketDescriptor()), IPPROTO_TCP, TCP_KEEPCNT, &MOST_QUESTIONS, sizeof MOST_QUESTIONS);
    mSocket->setReadBufferSize(MOST_RECEIVED);
    connect(mSocket, &QTcpSocket::readyRead, this, &cSocketMIDISendReceiver::TCPReadReady);
    connect(mSocket, &QTcpSocket::disconnected, this, &cSocketMIDISendReceiver::Disconnect);
    // A client may have left right behind its login.
    if (mSocket->state() != QAbstractSocket::ConnectedState)
        Disconnect();

    const cPollLock Lock;
    for (const UWORD Parameter : {nMIDI::BYTES.mId, nMIDI::OTHER_BYTES.mId})
        QueueLink({nMIDI::OBJECT.mName, Parameter}, {mManager->GetName(), Parameter}, {.mBothWays = true});
}

cSocketMIDISendReceiver::~cSocketMIDISendReceiver()
{
    mSocket->disconnect(this);
}

bool cSocketMIDISendReceiver::GetFinished()
{
    const std::lock_guard Lock(mMutex);
    return mDisconnected && mReceived.isEmpty();
}

std::size_t cSocketMIDISendReceiver::GetData(std::span<UBYTE> Buffer)
{
    int Count = 0;
    {
        const std::lock_guard Lock(mMutex);
        Count = std::min(mReceived.size(), int(Buffer.size()));
        std::copy_n(mReceived.constData(), Count, Buffer.begin());
        mReceived.remove(0, Count);
    }
    // There is room again.
    if (Count > 0)
        QMetaObject::invokeMethod(this, &cSocketMIDISendReceiver::TCPReadReady, Qt::QueuedConnection);
    return std::size_t(Count);
}

void cSocketMIDISendReceiver::SendData(tMIDIBytes Bytes)
{
    bool WasEmpty = false;
    {
        const std::lock_guard Lock(mMutex);
        WasEmpty = mToSend.isEmpty();
        mToSend.append(reinterpret_cast<const char *>(Bytes.data()), int(Bytes.size()));
    }
    if (WasEmpty)
        QMetaObject::invokeMethod(this, &cSocketMIDISendReceiver::TCPSendReady, Qt::QueuedConnection);
}

void cSocketMIDISendReceiver::TCPReadReady()
{
    std::unique_lock Lock(mMutex);
    const int Room = MOST_RECEIVED - mReceived.size();
    Lock.unlock();
    if (Room > 0 && mSocket->isReadable() && mSocket->bytesAvailable() > 0) {
        const QByteArray Bytes = mSocket->read(Room);
        if (!std::exchange(mHasBegun, true) && IsTLSGreeting(Bytes)) {
            DIAGNOSTIC_TRACE("%s speaks TLS on the port without (Ext-Control)", qPrintable(mPeer.toString()));
            mSocket->abort();
            return;
        }
        Lock.lock();
        mReceived += Bytes;
        Lock.unlock();
    }
    if (GetFinished())
        emit Drained();
}

void cSocketMIDISendReceiver::TCPSendReady()
{
    std::unique_lock Lock(mMutex);
    const QByteArray Bytes = std::exchange(mToSend, {});
    Lock.unlock();
    if (mDisconnected)
        return;
    const auto *const TLS = qobject_cast<QSslSocket *>(mSocket);
    const qint64 Unsent = Bytes.size() + mSocket->bytesToWrite() + (TLS ? TLS->encryptedBytesToWrite() : 0);
    if (Unsent > MOST_UNSENT || mSocket->write(Bytes) != Bytes.size()) {
        mSocket->abort();
        Disconnect();
    }
}

void cSocketMIDISendReceiver::Disconnect()
{
    if (std::exchange(mDisconnected, true))
        return;
    DIAGNOSTIC_TRACE("%s Disconnected (Ext-Control)", qPrintable(mPeer.toString()));
    TCPReadReady();
}
