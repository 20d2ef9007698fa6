// A slow way to a unit. Clients connect to 127.0.0.1, the unit listens at 127.0.0.2:
//
//     SlowLink MEGABITS_A_SECOND
//
// It says "ready" when clients can connect. Each direction has that rate, for the stream and the datagrams of all
// clients. Nobody holds datagrams back, so they go first, and the stream gets what they leave.

#include "zunet/transport/ConnectionBase.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <QUdpSocket>

#include <deque>
#include <iostream>

namespace {

// Since the addresses differ, this program and the unit can listen on the same port of one
// machine.
const QHostAddress TO_CLIENTS("127.0.0.1"), UNIT("127.0.0.2"), TO_UNIT("127.0.0.3");

/// What the network adds to each packet, in bytes.
constexpr int PACKET_OVERHEAD = 58;
constexpr std::size_t LARGEST_SEGMENT = 1448;
/// What the network keeps of datagrams before it drops them.
constexpr std::size_t MOST_DATAGRAMS = 32;

/// One direction.
class cWire {
public:
    explicit cWire(double BytesPerSecond) : mBytesPerSecond(BytesPerSecond)
    {
        mTimer.callOnTimeout([this] { Carry(); });
        mTimer.setTimerType(Qt::PreciseTimer);
        mTimer.start(1);
        mSinceLast.start();
    }

    // Cuts the bytes into packets, so that each pays its overhead and datagrams can go in between:
    // 3,000 bytes become 1,448, 1,448 and 104. They are copied, because the caller's buffer may be
    // gone when their turn comes. The stream has no limit here, as nothing of it may be lost.
    void Add(QTcpSocket &To, std::span<const UBYTE> Bytes)
    {
        while (!Bytes.empty()) {
            const auto Segment = Bytes.first(std::min(Bytes.size(), LARGEST_SEGMENT));
            Bytes = Bytes.subspan(Segment.size());
            mStream.push_back({QByteArray(reinterpret_cast<const char *>(Segment.data()), int(Segment.size())),
                               [&To](const QByteArray &Packet) {
                                   // The connection may have closed while the packet waited. The
                                   // socket itself still exists, as it belongs to an end that
                                   // lives as long as the server.
                                   if (To.isOpen())
                                       To.write(Packet);
                               }});
        }
    }
    void Add(QUdpSocket &From, const QHostAddress &To, quint16 Port, const QByteArray &Datagram)
    {
        // When the queue is full the new datagram is dropped, not the oldest.
        if (mDatagrams.size() < MOST_DATAGRAMS)
            mDatagrams.push_back(
                {Datagram, [&From, To, Port](const QByteArray &Packet) { From.writeDatagram(Packet, To, Port); }});
    }

private:
    struct sPacket {
        QByteArray mBytes;
        std::function<void(const QByteArray &)> mSend;
    };

    // Time earns bytes, and packets spend them. A packet goes as soon as the budget is above zero
    // and may overdraw it; the debt delays the next one. At 1,000,000 bytes a second, 1 ms earns
    // 1,000. A full segment costs 1,506 and leaves -506, and the next millisecond brings that to
    // 494, enough to send again.
    void Carry()
    {
        // The time that has really passed counts, not the number of ticks, so a late timer doesn't
        // lower the rate.
        mBudget += double(mSinceLast.nsecsElapsed()) / 1e9 * mBytesPerSecond;
        mSinceLast.start();
        while (mBudget > 0) {
            // Chosen anew for each packet, so a waiting datagram goes before the rest of the
            // stream.
            std::deque<sPacket> &Queue = mDatagrams.empty() ? mStream : mDatagrams;
            if (Queue.empty()) {
                // An idle wire saves nothing up. Otherwise a pause would be followed by a burst
                // above the rate.
                mBudget = 0;
                return;
            }
            const sPacket Packet = std::move(Queue.front());
            Queue.pop_front();
            mBudget -= Packet.mBytes.size() + PACKET_OVERHEAD;
            Packet.mSend(Packet.mBytes);
        }
    }

    const double mBytesPerSecond;
    double mBudget = 0;
    QElapsedTimer mSinceLast;
    QTimer mTimer;
    std::deque<sPacket> mStream, mDatagrams;
};

/// One end of a client's connection. The ends tell each other their ports for datagrams, and get this program's
/// instead.
class cEnd : public QObject, public cConnectionBase {
public:
    cEnd(QTcpSocket &Socket, const QHostAddress &Here, const QHostAddress &There, QObject *Parent)
        : QObject(Parent), cConnectionBase(0), mSocket(Socket), mThere(There)
    {
        Socket.setParent(this);
        // Keeps the system from holding small packets back, which would add a delay to that of the
        // wire.
        Socket.setSocketOption(QAbstractSocket::LowDelayOption, 1);
        // Without a port the system picks a free one, which UtilMessageReceived() of the other end
        // passes on.
        mDatagrams.bind(Here);
    }

    // Sends what this end receives over the wire to the other one. Both ends must exist before
    // either is joined, as the ports of their datagram sockets are needed from the first message
    // on.
    void Join(cEnd &Other, cWire &Wire)
    {
        mOther = &Other;
        mWire = &Wire;
        connect(&mSocket, &QTcpSocket::readyRead, this, &cEnd::Read);
        connect(&mSocket, &QTcpSocket::disconnected, &Other.mSocket, &QTcpSocket::disconnectFromHost);
        connect(&mDatagrams, &QUdpSocket::readyRead, this, [this] {
            while (mDatagrams.hasPendingDatagrams()) {
                QByteArray Datagram(int(mDatagrams.pendingDatagramSize()), 0);
                mDatagrams.readDatagram(Datagram.data(), Datagram.size());
                // Leaves from the other end's socket, so the receiver sees it come from the port
                // that it was told.
                mWire->Add(mOther->mDatagrams, mOther->mThere, mOther->mPort, Datagram);
            }
        });
        // Bytes that came before the signal was connected, such as while main waited for the unit,
        // are not announced again.
        Read();
    }

private:
    void Read()
    {
        const QByteArray Bytes = mSocket.readAll();
        MessageReceived({reinterpret_cast<const UBYTE *>(Bytes.data()), std::size_t(Bytes.size())});
    }

    void ObjectFramesReceived(std::span<const UBYTE> Frames) override { mWire->Add(mOther->mSocket, Frames); }

    void UtilMessageReceived(std::span<const UBYTE> Payload) override
    {
        std::vector<UBYTE> Changed(Payload.begin(), Payload.end());
        if (Changed.size() == 4) {
            // The port is in the last two bytes, the high one first: 0xC3 and 0x50 are 50000. It
            // is kept as the place to send datagrams to, and the port of the other end's socket
            // takes its place. Payloads of other lengths go on unchanged.
            mPort = quint16(Changed[2] << 8 | Changed[3]);
            const quint16 Port = mOther->mDatagrams.localPort();
            Changed[2] = UBYTE(Port >> 8);
            Changed[3] = UBYTE(Port);
        }
        cFrameBuffer Frame;
        // Only the payload arrives here, so it needs a new frame before it can go into the stream.
        PackageMessage(Changed, Frame);
        mWire->Add(mOther->mSocket, Frame.Bytes());
    }

    QTcpSocket &mSocket;
    QUdpSocket mDatagrams;
    const QHostAddress mThere;
    quint16 mPort = 0;
    cEnd *mOther = nullptr;
    cWire *mWire = nullptr;
};

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication Application(argc, argv);
    // 8 megabits a second are 1,000,000 bytes a second.
    const double BytesPerSecond = QCoreApplication::arguments().value(1).toDouble() * 1e6 / 8;
    // One pair for all clients, who therefore share the rate. Declared before the server, so that
    // the wires outlive the ends that use them.
    cWire Up(BytesPerSecond), Down(BytesPerSecond);
    QTcpServer Server;
    QObject::connect(&Server, &QTcpServer::newConnection, [&] {
        QTcpSocket &Client = *Server.nextPendingConnection();
        auto *const ToUnit = new QTcpSocket;
        // The same address as that of the end's datagram socket, so to the unit the stream and the
        // datagrams come from one client.
        ToUnit->bind(TO_UNIT);
        ToUnit->connectToHost(UNIT, cNetworkConnection::TCP_PORT);
        if (!ToUnit->waitForConnected())
            qFatal("The unit can't be reached.");
        auto *const OfClient = new cEnd(Client, TO_CLIENTS, TO_CLIENTS, &Server);
        auto *const OfUnit = new cEnd(*ToUnit, TO_UNIT, UNIT, &Server);
        OfClient->Join(*OfUnit, Up);
        OfUnit->Join(*OfClient, Down);
    });
    if (!Server.listen(TO_CLIENTS, cNetworkConnection::TCP_PORT))
        qFatal("%s", qPrintable(Server.errorString()));
    std::cout << "ready" << std::endl;
    return QCoreApplication::exec();
}
