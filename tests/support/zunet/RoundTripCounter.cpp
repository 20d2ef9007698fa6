#include "RoundTripCounter.h"

#include "base/Trace.h"
#include "zunet/transport/NetworkConnection.h"

#include <QTcpSocket>
#include <QTimer>
#include <QUdpSocket>

namespace {

/// The unit sees its clients there: it takes their signs of life only from where they have connected.
constexpr char CLIENT_ADDRESS[] = "127.0.0.3";

/// No object has it.
constexpr UWORD PROBE_HANDLE = 0xFFF0;
/// A message may go through a side's queues, and through its window's thread, before it is answered.
constexpr int PROBES = 3;

/// One side of a connection, as the proxy sees it.
class cSide : public cConnectionBase {
public:
    explicit cSide(QTcpSocket &Socket) : cConnectionBase(0), mSocket(Socket)
    {
        Socket.setSocketOption(QAbstractSocket::LowDelayOption, 1);
    }

    bool IsHandling() const { return mProbesLeft > 0; }
    bool HasSent() const { return !mHeld.IsEmpty(); }

    void Read()
    {
        const QByteArray Bytes = mSocket.readAll();
        MessageReceived({reinterpret_cast<const UBYTE *>(Bytes.data()), std::size_t(Bytes.size())});
    }

    void PassTo(cSide &Other)
    {
        Other.Write(mHeld);
        mHeld.Clear();
        Other.mProbesLeft = PROBES;
        Other.Probe();
    }

    QTcpSocket &mSocket;
    bool mIsSwallowed = false;
    /// Where it takes datagrams, as it says in its greeting.
    UWORD mDatagramPort = 0;

private:
    void Write(const cFrameBuffer &Frames)
    {
        mSocket.write(reinterpret_cast<const char *>(Frames.Bytes().data()), qint64(Frames.Bytes().size()));
    }

    /// A router answers a look-up when the messages before it have been handled.
    void Probe()
    {
        cZuNetMessage LookUp;
        LookUp.SetValues("Nobody");
        LookUp.mDestination = ROUTER_HANDLE;
        LookUp.mSource = PROBE_HANDLE;
        LookUp.mMethod = M_REG_FIND_OBJECT;
        cFrameBuffer Frame;
        PackageMessage(LookUp, Frame);
        Write(Frame);
    }

    void ObjectFramesReceived(std::span<const UBYTE> Frames) override
    {
        for (cZuNetMessage Message; UnpackMessage(Frames, Message);) {
            if (Message.mDestination == PROBE_HANDLE) {
                if (--mProbesLeft > 0)
                    Probe();
            } else if (!mIsSwallowed) {
                PackageMessage(Message, mHeld);
            }
        }
    }

    void UtilMessageReceived(std::span<const UBYTE> Payload) override
    {
        PackageMessage(Payload, mHeld);
        // After its goodbye a side answers no probe.
        if (!Payload.empty() && Payload[0] == 'B')
            mProbesLeft = 0;
        else if (Payload.size() == 4)
            mDatagramPort = UWORD((Payload[2] << 8) | Payload[3]);
    }

    cFrameBuffer mHeld;
    int mProbesLeft = 0;
};

} // namespace

/// One client's way to the unit.
class cRoundTripCounter::cLine : public QObject {
public:
    cLine(cRoundTripCounter &Counter, QTcpSocket &Client) : QObject(&Counter), mCounter(Counter), mClient(Client)
    {
        Client.setParent(this);
        mToUnit.bind(QHostAddress(CLIENT_ADDRESS));
        mToUnit.connectToHost(UNIT_ADDRESS, cNetworkConnection::TCP_PORT);
        if (!mToUnit.waitForConnected())
            ERR_TRACE("The proxy does not reach the unit");
        mToUnit.setSocketOption(QAbstractSocket::LowDelayOption, 1);
        for (cSide *Side : {&mClient, &mUnit}) {
            connect(&Side->mSocket, &QTcpSocket::readyRead, this, [=, this] { Read(*Side); });
            connect(
                &Side->mSocket, &QTcpSocket::disconnected, this,
                [=, this] {
                    Side->PassTo(Other(*Side));
                    Other(*Side).mSocket.disconnectFromHost();
                },
                Qt::QueuedConnection);
        }
        connect(&mSecond, &QTimer::timeout, this, &cLine::ShowLife);
        mSecond.start(1000);
    }

private:
    /// The unit would end the connection after half a minute, which a busy computer needs for some tests.
    void ShowLife()
    {
        if (mClient.mDatagramPort == 0 || mUnit.mDatagramPort == 0)
            return;
        if (mLife.state() != QAbstractSocket::BoundState)
            mLife.bind(QHostAddress(CLIENT_ADDRESS), mClient.mDatagramPort);
        cFrameBuffer Frame;
        cConnectionBase::PackageMessage({&cNetworkConnection::KEEPALIVE, 1}, Frame);
        mLife.writeDatagram(reinterpret_cast<const char *>(Frame.Bytes().data()), qint64(Frame.Bytes().size()),
                            QHostAddress(UNIT_ADDRESS), mUnit.mDatagramPort);
    }

    cSide &Other(const cSide &Side) { return &Side == &mClient ? mUnit : mClient; }

    void Read(cSide &Side)
    {
        mClient.mIsSwallowed = mCounter.IsSwallowing();
        Side.Read();
        if (mClient.IsHandling() || mUnit.IsHandling())
            return;
        cSide &Sender = mTurn->HasSent() ? *mTurn : Other(*mTurn);
        if (!Sender.HasSent())
            return;
        if (&Sender == &mClient) {
            ++mCounter.mRoundTrips;
            if (mCounter.mRoundTripsLeft)
                --*mCounter.mRoundTripsLeft;
        }
        mTurn = &Other(Sender);
        Sender.PassTo(*mTurn);
    }

    cRoundTripCounter &mCounter;
    QTcpSocket mToUnit;
    cSide mClient;
    cSide mUnit{mToUnit};
    cSide *mTurn = &mClient;
    QUdpSocket mLife;
    QTimer mSecond;
};

cRoundTripCounter::cRoundTripCounter()
{
    if (!listen(QHostAddress(ADDRESS), cNetworkConnection::TCP_PORT))
        ERR_TRACE("The proxy cannot listen");
    connect(this, &QTcpServer::newConnection, [this] { new cLine(*this, *nextPendingConnection()); });
}
