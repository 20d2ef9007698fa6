/*
 * Accepts MIDI controllers on a thread of its own and hands each to a connection object in one of
 * a fixed number of slots. A plain client gets its slot at once; a TLS client first waits as a
 * child of the server until its first decrypted bytes pass as a login. When the slots are full,
 * either a connection that counts as surplus gives way or the newcomer is turned away. A slot
 * empties once its connection has ended and its bytes have been read, or when its place is given
 * to another.
 */
#include "TCPMidiServer.h"

#include "SocketMIDISendReceiver.h"

#include "base/FileLocations.h"
#include "base/Trace.h"
#include "model/protocol/MIDI.h"
#include "unit/services/UserProfileManager.h"
#include "zunet/transport/FairShare.h"

#include <QFile>
#include <QSslKey>
#include <QSslSocket>
#include <QTimer>

using namespace std::chrono_literals;

namespace {

/// Both times run from the moment when a client is accepted.
constexpr auto TIME_FOR_HANDSHAKE = 30s;
constexpr auto TIME_FOR_LOGIN = 90s;
/// Clients that have not logged in; one more pushes out the oldest.
constexpr int MOST_WAITING = 64;

// Losing its parent takes the socket out of findChildren at once, so it no longer counts as
// waiting. The flush gives a last answer such as NoSpace a chance before abort discards what is
// unsent, and deletion waits for the event loop because SSLHandShake calls this from the socket's
// own signal.
void Drop(QTcpSocket *Socket)
{
    Socket->setParent(nullptr);
    Socket->flush();
    Socket->abort();
    Socket->deleteLater();
}

} // namespace

cTCPMidiServer::cTCPMidiServer(bool TLS, const cUserProfileManager &Users, const QHostAddress &Address) : mUsers(Users)
{
    if (TLS && !QSslSocket::supportsSsl())
        DIAGNOSTIC_TRACE("MIDI Port set to use TLS security but library support not included");
    if (TLS && !SetupSSLConfiguration()) {
        mRefusal = QString("MIDI has no TLS: it needs an RSA key in %1 and a certificate in %2")
                       .arg(cFileLocations::TLSKeyFilePath(), cFileLocations::TLSCertificateFilePath());
        return;
    }
    const UWORD Port = TLS ? nMIDI::TLS_PORT : nMIDI::PLAIN_PORT;
    if (!listen(Address, Port))
        mRefusal = QString("MIDI cannot listen on TCP %1: %2").arg(Port).arg(errorString());
    else if (TLS)
        DIAGNOSTIC_TRACE("MIDI Listening via TLS on TCP %d", Port);
    else
        DIAGNOSTIC_TRACE("MIDI Listening on TCP %d", Port);
}

cTCPMidiServer::~cTCPMidiServer()
{
    for (QSslSocket *Waiting : findChildren<QSslSocket *>())
        Waiting->disconnect(this);
}

bool cTCPMidiServer::SetupSSLConfiguration()
{
    QFile Key(cFileLocations::TLSKeyFilePath());
    QFile Certificate(cFileLocations::TLSCertificateFilePath());
    if (!Key.open(QFile::ReadOnly))
        NOTIF_TRACE("Failed to Open TLS Key File");
    if (!Certificate.open(QFile::ReadOnly))
        NOTIF_TRACE("Failed to Open TLS Cert File");
    if (!Key.isOpen() || !Certificate.isOpen())
        return false;

    mTLS.emplace();
    mTLS->setPeerVerifyMode(QSslSocket::VerifyNone);
    mTLS->setPrivateKey(QSslKey(&Key, QSsl::Rsa));
    mTLS->setLocalCertificate(QSslCertificate(&Certificate));
    return !mTLS->privateKey().isNull() && !mTLS->localCertificate().isNull();
}

void cTCPMidiServer::incomingConnection(qintptr Descriptor)
{
    if (mTLS) {
        BeginTLS(Descriptor);
        return;
    }
    auto *const Socket = new QTcpSocket(this);
    if (!Socket->setSocketDescriptor(Descriptor)) {
        ERR_TRACE("Failed set socket descriptor");
        Drop(Socket);
    } else if (!Serve(Socket)) {
        NOTIF_TRACE("No available TCP-MIDI connections");
        Drop(Socket);
    }
}

void cTCPMidiServer::BeginTLS(qintptr Descriptor)
{
    // Those that wait are the server's children, until a connection takes them over.
    if (const auto Waiting = findChildren<QSslSocket *>(); Waiting.size() >= MOST_WAITING)
        Drop(Waiting.first());
    auto *const Socket = new QSslSocket(this);
    if (!Socket->setSocketDescriptor(Descriptor)) {
        ERR_TRACE("Failed set socket descriptor");
        Drop(Socket);
        return;
    }
    QTimer::singleShot(TIME_FOR_HANDSHAKE, Socket, [Socket] {
        if (!Socket->isEncrypted())
            Socket->abort();
    });
    // Once Serve has passed the socket to a connection its parent has changed, and this timer
    // leaves it alone.
    QTimer::singleShot(TIME_FOR_LOGIN, Socket, [this, Socket] {
        if (Socket->parent() == this)
            Drop(Socket);
    });
    connect(Socket, &QSslSocket::disconnected, this, [Socket] { Socket->deleteLater(); });
    connect(Socket, &QSslSocket::readyRead, this, [this, Socket] { SSLHandShake(Socket); });
    Socket->setReadBufferSize(cSocketMIDISendReceiver::MOST_RECEIVED);
    Socket->setSslConfiguration(*mTLS);
    Socket->startServerEncryption();
}

void cTCPMidiServer::SSLHandShake(QSslSocket *Socket)
{
    // From here on the socket's signals are the connection's business: otherwise the disconnected
    // handler from BeginTLS would delete a socket that a connection owns.
    Socket->disconnect(this);
    if (!MayLogIn(Socket->readAll())) {
        Drop(Socket);
        return;
    }
    Socket->write("AuthOK");
    if (Serve(Socket))
        return;
    DIAGNOSTIC_TRACE("No space for new TCP/MIDI Connection");
    Socket->write("NoSpace");
    Drop(Socket);
}

/// A login is the number of a user, and his password up to a NUL or the end.
bool cTCPMidiServer::MayLogIn(const QByteArray &Login) const
{
    if (Login.size() < 2 || UBYTE(Login.front()) >= cUserProfileManager::NUMBER_OF_USERS) {
        DIAGNOSTIC_TRACE("TCP/MIDI Malformed Authentication Attempt");
        return false;
    }
    // Bytes 2, 'a', 'b' are user 2 with the password ab. Encrypting comes before the lock, which
    // is then held only for the lookup.
    const ULONG Password = cEncryption::EncryptPassword(QString::fromLatin1(Login.constData() + 1));
    const cPollLock Lock;
    const cUserProfile User = mUsers.GetUserProfile(Login.front());
    if (User.mActive && User.mPassword == Password)
        return true;
    DIAGNOSTIC_TRACE("TCP/MIDI Authentication Failed");
    return false;
}

void cTCPMidiServer::DeleteFinished()
{
    for (auto &Connection : mConnections) {
        if (Connection && Connection->GetFinished())
            Connection.reset();
    }
}

bool cTCPMidiServer::Serve(QTcpSocket *Socket)
{
    DeleteFinished();
    auto Slot = std::ranges::find_if(mConnections, std::logical_not());
    if (Slot == mConnections.end()) {
        QList<QHostAddress> Peers;
        // All slots are taken here, so a peer's index in the list is also that of its slot, and
        // the result can be used as one.
        for (const auto &Connection : mConnections)
            Peers.append(Connection->Peer());
        const int Surplus = FindSurplusPlace(Peers, Socket->peerAddress());
        if (Surplus < 0)
            return false;
        Slot = mConnections.begin() + Surplus;
        // Deleted first: the assignment would build the new connection while the old one still
        // bears the name made from the same slot.
        Slot->reset();
    }
    *Slot = std::make_unique<cSocketMIDISendReceiver>(int(Slot - mConnections.begin()), Socket);
    // Queued, because a connection emits Drained from within its own method, where DeleteFinished
    // would delete it in the middle of the call.
    connect(Slot->get(), &cSocketMIDISendReceiver::Drained, this, &cTCPMidiServer::DeleteFinished,
            Qt::QueuedConnection);
    return true;
}

cTCPMidiServerThread::cTCPMidiServerThread(bool TLS, const cUserProfileManager &Users, const QHostAddress &Address)
    : mTLS(TLS), mUsers(Users), mAddress(Address)
{
    start();
    mStarted.acquire();
}

cTCPMidiServerThread::~cTCPMidiServerThread()
{
    quit();
    wait();
}

void cTCPMidiServerThread::run()
{
    // Built here so that the server and its sockets belong to this thread. The refusal is written
    // before the semaphore is released, so whoever has constructed the thread object may read it
    // without a lock.
    cTCPMidiServer Server(mTLS, mUsers, mAddress);
    mRefusal = Server.GetRefusal();
    mStarted.release();
    exec();
}
