/*
 * Plays a hardware controller on the loopback network, with sockets and a timer in the test's
 * event loop. It announces itself by datagram and either listens for the unit or calls it,
 * depending on its manner. Each cConnection unpacks frames and hands them to Take, which answers
 * look-ups, notes subscriptions, passes identity requests to Identify and stores other data as
 * shown. Names, handles and positions belong to the controller and outlive a connection; followers
 * and silence belong to the connection.
 */
#include "ScriptedController.h"

#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/NetworkConnection.h"

#include <gtest/gtest.h>

namespace {

const std::string FAMILY = "IP Controller ";

enum eGreeting : UBYTE { HELLO = 1, HELLO_ACK };

/// By unit type.
constexpr const char *FIND_NAMES[] = {"",
                                      "Remo 6 Find",
                                      "Remo 8 Find",
                                      "Remo 6 Find",
                                      "Remo 8 Find",
                                      "Remo 1 Find",
                                      "Remo 1 Find",
                                      "Pinbox-8 Find",
                                      "Pinbox-8 Find"};

} // namespace

class cScriptedController::cConnection : public cConnectionBase {
public:
    cConnection(cScriptedController &Controller, QTcpSocket *Socket)
        : cConnectionBase(INVALID_CONNECTION), mSocket(Socket), mController(Controller)
    {
        // The socket is also the context object, so the handler ends with it and can't run on a
        // destroyed connection.
        QObject::connect(Socket, &QTcpSocket::readyRead, Socket, [this] {
            const QByteArray Bytes = mSocket->readAll();
            MessageReceived({reinterpret_cast<const UBYTE *>(Bytes.constData()), std::size_t(Bytes.size())});
        });
    }

    template <class... tValues>
    void Send(UWORD Source, UWORD Destination, UWORD Method, const tValues &...Values)
    {
        cZuNetMessage Message;
        Message.SetValues(Values...);
        Message.mSource = Source;
        Message.mDestination = Destination;
        Message.mMethod = Method;
        cFrameBuffer Frame;
        PackageMessage(Message, Frame);
        Write(Frame);
    }

    /// Tells the unit its port for datagrams.
    void Greet(UBYTE Kind)
    {
        // The high byte goes first: port 50000 is sent as 195 and 80, and UtilMessageReceived
        // joins such a pair again as 195 * 256 + 80.
        const quint16 Port = mController.mAnnouncer.localPort();
        const UBYTE Greeting[] = {Kind, 3, UBYTE(Port >> 8), UBYTE(Port)};
        cFrameBuffer Frame;
        PackageMessage(Greeting, Frame);
        Write(Frame);
    }

    void KeepAlive()
    {
        cFrameBuffer Frame;
        PackageMessage({&cNetworkConnection::KEEPALIVE, 1}, Frame);
        // The unit's port is 0 until its greeting has arrived, so no sign of life goes out before
        // that.
        if (mPortOfUnit != 0 && !mIsSilent)
            mController.mAnnouncer.writeDatagram(reinterpret_cast<const char *>(Frame.Bytes().data()),
                                                 qint64(Frame.Bytes().size()), mSocket->peerAddress(), mPortOfUnit);
    }

    const std::unique_ptr<QTcpSocket> mSocket;
    /// By object: handle and method of who follows it.
    std::multimap<UWORD, std::pair<UWORD, UWORD>> mFollowers;
    // Once set, nothing is sent any more, but the socket stays open and messages that arrive are
    // still taken in.
    bool mIsSilent = false;

private:
    void Write(const cFrameBuffer &Frame)
    {
        if (!mIsSilent && mSocket->state() == QAbstractSocket::ConnectedState)
            mSocket->write(reinterpret_cast<const char *>(Frame.Bytes().data()), qint64(Frame.Bytes().size()));
    }

    void ObjectFramesReceived(std::span<const UBYTE> Frames) override
    {
        for (cZuNetMessage Message; UnpackMessage(Frames, Message);)
            mController.Take(*this, Message);
    }

    void UtilMessageReceived(std::span<const UBYTE> Payload) override
    {
        // A silent connection ignores the goodbye too, and leaves the closing to the unit.
        if (std::ranges::equal(Payload, std::string_view("BYE")) && !mIsSilent)
            return mSocket->disconnectFromHost();
        if (Payload.size() < 4 || (Payload[0] != HELLO && Payload[0] != HELLO_ACK))
            return;
        mPortOfUnit = quint16(Payload[2] << 8 | Payload[3]);
        // Only a HELLO is answered. Answering the acknowledgement as well would keep both sides
        // greeting each other forever.
        if (Payload[0] == HELLO)
            Greet(HELLO_ACK);
    }

    cScriptedController &mController;
    quint16 mPortOfUnit = 0;
};

cScriptedController::cScriptedController(const std::string &Name, UBYTE UnitType, const QString &Address,
                                         eManner Manner)
    : mName(Name), mUnitType(UnitType)
{
    // This shares the timer with the announcements, so a caller looks for a lost connection at
    // each tick, five times a second.
    if (Manner == eCalls)
        QObject::connect(&mTimer, &QTimer::timeout, [this] { Call(); });
    else
        EXPECT_TRUE(mServer.listen(QHostAddress(Address), cNetworkConnection::TCP_PORT));
    QObject::connect(&mServer, &QTcpServer::newConnection,
                     [this] { mConnections.emplace_back(*this, mServer.nextPendingConnection()); });
    EXPECT_TRUE(mAnnouncer.bind(QHostAddress(Address)));
    QObject::connect(&mTimer, &QTimer::timeout, [this] {
        Announce();
        for (cConnection &Connection : mConnections)
            Connection.KeepAlive();
    });
    mTimer.start(200);
    Announce();
}

// Defined here because cConnection is complete only in this file, and destroying the list of
// connections needs the whole class.
cScriptedController::~cScriptedController() = default;

void cScriptedController::Announce()
{
    // The sentinel and the three fields each end with a zero byte. The unit type indexes
    // FIND_NAMES and must be 8 at most; type 5, for example, announces "Remo 1 Find". A new name
    // or version shows from the next announcement on.
    QByteArray Announcement = cMultiUnitFinder::UNIT_FINDER_V2_DISCOVERY_SENTINEL + '\0';
    for (const std::string &Field : {std::string(FIND_NAMES[mUnitType]), mName, mVersion})
        Announcement += QByteArray::fromStdString(Field) + '\0';
    mAnnouncer.writeDatagram(Announcement, QHostAddress("127.255.255.255"), cMultiUnitFinder::ANNOUNCEMENT_PORT);
}

void cScriptedController::Call()
{
    // Closed connections are removed here and not in a handler of their own socket, which would be
    // destroyed while it is still emitting.
    mConnections.remove_if(
        [](const cConnection &Connection) { return Connection.mSocket->state() == QAbstractSocket::UnconnectedState; });
    // A connection that is still being set up counts too, so there is one attempt at a time.
    if (!mConnections.empty())
        return;
    cConnection &Connection = mConnections.emplace_back(*this, new QTcpSocket);
    QTcpSocket &Socket = *Connection.mSocket;
    // The reference stays valid because adding to or removing from the list doesn't move its other
    // elements.
    QObject::connect(&Socket, &QTcpSocket::connected, [&Connection] { Connection.Greet(HELLO); });
    // The call then comes from the controller's own address, the same one that its datagrams come
    // from.
    Socket.bind(mAnnouncer.localAddress());
    Socket.connectToHost(QHostAddress::LocalHost, cNetworkConnection::TCP_PORT);
}

UWORD cScriptedController::HandleOf(const std::string &Object)
{
    // An unknown name gets the next handle, so the first object mentioned has 1 and the second 2.
    // Move and IsFollowed come here as well and may number an object before the unit has asked for
    // it. Entries are not removed, which keeps handles valid across connections.
    if (std::ranges::find(mObjects, Object) == mObjects.end())
        mObjects.push_back(Object);
    return UWORD(std::ranges::find(mObjects, Object) - mObjects.begin() + 1);
}

void cScriptedController::Take(cConnection &Connection, const cZuNetMessage &Message)
{
    if (Message.mDestination == ROUTER_HANDLE) {
        // The prefix is cut off by length without being compared: "IP Controller Identity" becomes
        // "Identity". A name shorter than the prefix makes substr throw.
        const std::string Object = std::string(Message.GetDataBufferString(0)).substr(FAMILY.size());
        // Set before the answer, so the look-up of this very object already gets none.
        Connection.mIsSilent |= Object == mFallsSilentAt;
        if (mLacks.contains(Object))
            return Connection.Send(ROUTER_HANDLE, Message.mSource, M_REPLY_FAIL);
        return Connection.Send(ROUTER_HANDLE, Message.mSource, M_REPLY_OK, HandleOf(Object));
    }
    // Handles start at 1, the list at 0. A handle that was not given out makes at() throw.
    const std::string Object = mObjects.at(Message.mDestination - 1);
    if (Object == "Identity") {
        Identify(Connection, Message);
    } else if (Message.mMethod == M_OBJECT_ADD_TO_INFORM_LIST) {
        // Bytes 2 and 3 hold the follower's handle, bytes 4 and 5 the method it wants to be called
        // with; byte 9 asks for the present value at once.
        const UWORD Handle = Message.GetDataBufferUWORD(2), Method = Message.GetDataBufferUWORD(4);
        Connection.mFollowers.insert({Message.mDestination, {Handle, Method}});
        constexpr int SYNC = 9;
        // An object that has not been moved yet reports a single zero byte, and try_emplace leaves
        // an existing position as it is.
        if (Message.GetDataBufferUBYTE(SYNC) != 0)
            Connection.Send(Message.mDestination, Handle, Method,
                            std::span(mPositions.try_emplace(Object, 1).first->second));
    } else {
        // Replaces what was there, so the last data for an object and method counts.
        mShown[{Object, Message.mMethod}].assign(Message.mData.get(), Message.mData.get() + Message.mLength);
    }
}

void cScriptedController::Identify(cConnection &Connection, const cZuNetMessage &Request)
{
    const auto Answer = [&](const auto &...Values) {
        Connection.Send(Request.mDestination, Request.mSource, M_REPLY_OK, Values...);
    };
    const std::span Data(Request.mData.get(), Request.mLength);
    // Noted before the refusal, so refused requests are in the list as well, though they change
    // nothing.
    mRequests.push_back(Request.mMethod);
    if (mRefuses.contains(Request.mMethod))
        return Connection.Send(Request.mDestination, Request.mSource, M_REPLY_FAIL);
    switch (Request.mMethod) {
    case 0x1000:
        return Answer(mUnitType);
    case 0x1001:
        return Answer(std::span(mVersion.c_str(), mVersion.size() + 1));
    case 0x1002:
        mFirmwareHeader.assign(Data.begin(), Data.end());
        // A new header discards the blocks received so far, so the following ones build a fresh
        // image.
        mFirmware.clear();
        break;
    case 0x1003:
        mFirmware.append(reinterpret_cast<const char *>(Data.data()), int(Data.size()));
        // The new version holds from the first block on, without waiting for the rest.
        mVersion = mVersionOfFirmware;
        break;
    case 0x1004:
        return Answer(std::span(mName.c_str(), mName.size() + 1));
    case 0x1005:
        mName = Request.GetDataBufferString(0);
        break;
    case 0x1006:
        return Answer(std::span(mNetwork));
    case 0x1007:
        mNetwork.assign(Data.begin(), Data.end());
        break;
    }
    // Reached by the cases that store something and by unknown methods: they get an empty
    // confirmation.
    Answer();
}

void cScriptedController::Move(const std::string &Object, const std::vector<UBYTE> &Value)
{
    const UWORD Handle = HandleOf(Object);
    // Kept even without followers, so that one who subscribes later with a sync gets this value.
    mPositions[Object] = Value;
    for (cConnection &Connection : mConnections) {
        for (auto [Follower, End] = Connection.mFollowers.equal_range(Handle); Follower != End; ++Follower)
            Connection.Send(Handle, Follower->second.first, Follower->second.second, std::span(Value));
    }
}

std::string cScriptedController::ShownText(const std::string &Object, UWORD Parameter, std::size_t Offset)
{
    const tBytes Bytes = Shown(Object, Parameter);
    // Leaves out the last byte, the terminator: with offset 2, the bytes 0, 1, 'A', 'B', 0 give
    // "AB". Data no longer than the offset gives an empty text.
    return Bytes.size() > Offset ? std::string(Bytes.begin() + std::ptrdiff_t(Offset), Bytes.end() - 1) : "";
}

void cScriptedController::FallSilent()
{
    // Affects the connections of this moment; a later one starts out talking.
    for (cConnection &Connection : mConnections)
        Connection.mIsSilent = true;
}

void cScriptedController::DropConnections()
{
    // Destroys the sockets along with their followers. A controller that calls connects again at
    // the next tick, and the unit has to subscribe anew.
    mConnections.clear();
}

bool cScriptedController::IsFollowed(const std::string &Object)
{
    return std::ranges::any_of(mConnections, [Handle = HandleOf(Object)](const cConnection &Connection) {
        return !Connection.mIsSilent && Connection.mSocket->state() == QAbstractSocket::ConnectedState &&
               Connection.mFollowers.contains(Handle);
    });
}

int cScriptedController::Connections() const
{
    return int(std::ranges::count_if(mConnections, [](const cConnection &Connection) {
        // The state is checked because a listening controller keeps closed connections in its list
        // until DropConnections.
        return Connection.mSocket->state() == QAbstractSocket::ConnectedState;
    }));
}
