/*
 * Runs the whole network side of this process against peers that are plain sockets in the test.
 * Frames from a peer pass through cNetworkConnection into the message queue, and Deliver() hands
 * them to the objects; what the objects send goes back the same way. Network events and delivery
 * are driven separately, so a test can let a peer leave while its messages are still queued. The
 * tests cover subscriptions, the datagram path, goodbyes, silent and deaf peers, the limit on
 * connections, calls to other units and malformed input. Connection ids start at 1, which the
 * expected signals rely on.
 */
#include "MessagingCoreTest.h"
#include "Peer.h"

#include "zunet/transport/LostComms.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/ServerConnectionThread.h"

#include <QNetworkDatagram>

#include <netinet/in.h>
#include <thread>
#include <unistd.h>

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr UWORD VALUE = PARAMETER_BASE;
const std::vector<UBYTE> BYE = {'B', 'Y', 'E'};
// The last two bytes are the port for datagrams, high byte first, here 9. What matters in most
// tests is only that a Hello was said.
const std::vector<UBYTE> HELLO = {1, 3, 0, 9};

/// Keeps one value and tells it to new subscribers.
class cFader : public cRecordingObject {
public:
    cFader() : cRecordingObject("Fader") { }

    void Change(UBYTE Value) { InformEverybody(VALUE, mValue = Value); }

    // The current value goes out under the method that the subscriber has asked for, not under
    // VALUE. So a new subscriber knows the state before the first change.
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD) override
    {
        SendValues(ConnectionId, Handle, DestinationMethod, mValue);
    }

    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override
    {
        // The override would otherwise replace the handling in cNetObject; it only adds a record
        // of id and reason.
        cNetObject::ConnectionTerminated(ConnectionId, LostComms);
        mTerminated.push_back({ConnectionId, LostComms});
    }

    UBYTE mValue = 7;
    std::vector<std::vector<int>> mTerminated;
};

/// This process takes connections; the peers are sockets of the test.
class cNetworkConnectionTest : public cMessagingCoreTest {
protected:
    cNetworkConnectionTest()
    {
        // mServer serves as context object, so Qt removes these slots when it is destroyed.
        // mNetwork is only a reference and doesn't end with the fixture.
        QObject::connect(&mNetwork, &cNetworkConnection::ConnectionDisconnected, &mServer,
                         [this](UWORD ConnectionId, const std::string &HostName) {
                             mSignals.push_back("disconnected " + std::to_string(ConnectionId) + " " + HostName);
                         });
        QObject::connect(&mNetwork, &cNetworkConnection::LostComms, &mServer,
                         [this](UWORD ConnectionId, const std::string &HostName) {
                             mSignals.push_back("lost " + std::to_string(ConnectionId) + " " + HostName);
                         });
    }

    /// Delivers messages while it waits.
    static bool DeliverUntil(const std::function<bool()> &Condition)
    {
        return WaitUntil([&] {
            Deliver();
            return Condition();
        });
    }

    /// A good message is answered: everything that the peer sent before has been dealt with, too.
    bool Answers(cPeer &Peer)
    {
        // Whatever the peer got earlier is dropped here, so a later look at mMessages shows only
        // what came since the last call.
        Peer.mMessages.clear();
        Peer.Find("Fader");
        return DeliverUntil([&] { return !Peer.mMessages.empty() && Peer.mMessages.back() == mFaderFound; });
    }

    void Subscribe(cPeer &Peer, bool Datagram = false)
    {
        // The peers that subscribe here have id 1. Updates reach them all the same, so the id
        // written in the request doesn't decide where they go.
        constexpr UWORD ANY_CONNECTION = 9;
        Peer.Send(mFader.GetHandle(), M_OBJECT_ADD_TO_INFORM_LIST, ANY_CONNECTION, cPeer::HANDLE, UWORD(VALUE + 1),
                  VALUE, Datagram, true);
    }

    /// The fader asks for the one of that unit.
    void LookUp(const std::string &Unit)
    {
        const std::string Path = Unit + "/Fader";
        cZuNetMessage Request;
        // The size is one more than the text, as the receiver needs the NUL as the end of the
        // name.
        Request.SetValues(std::span(Path.c_str(), Path.size() + 1));
        Request.mConnectionId = LOCAL_CONNECTION;
        Request.mDestination = ROUTER_HANDLE;
        // The router replies to the source, so success or failure shows up in the messages of
        // mFader.
        Request.mSource = mFader.GetHandle();
        Request.mMethod = M_REG_FIND_OBJECT;
        SyscallSendMessage(Request);
        Deliver();
    }

    /// For a unit that can't be reached.
    UWORD Seek(const std::string &Unit)
    {
        // A failure left from an earlier call would end the wait below at once.
        mFader.mMessages.clear();
        LookUp(Unit);
        EXPECT_TRUE(DeliverUntil([&] { return !mFader.Received(M_REPLY_FAIL).empty(); }));
        return NetworkFindConnection(Unit);
    }

    bool AllHaveGone()
    {
        // Waits without delivering, unlike DeliverUntil. Messages that are queued stay queued,
        // which some tests depend on.
        return WaitUntil([this] { return mNetwork.GetNumberOfConnections() == 0; });
    }

    // Being the first member, the lock is taken before the server opens its port and given back
    // after the server has gone.
    cPortsLock mPorts;
    cNetworkConnection &mNetwork = *cNetworkConnection::Instance();
    cZuNetTCPServer mServer;
    cFader mFader;
    // Uses mFader and so has to be declared after it. A peer keeps a message as its method
    // followed by the data bytes.
    const std::vector<int> mFaderFound = {M_REPLY_OK, 0, mFader.GetHandle()};
    std::vector<std::string> mSignals;
};

TEST_F(cNetworkConnectionTest, APeerSubscribesFollowsAndSaysGoodbye)
{
    ASSERT_TRUE(mServer.isListening());
    cPeer Peer;
    EXPECT_TRUE(Answers(Peer));
    Subscribe(Peer);
    EXPECT_TRUE(Answers(Peer));
    mFader.Change(8);
    EXPECT_TRUE(DeliverUntil([&] { return Peer.mMessages.size() == 4; }));
    // The subscription is answered with an entry for the delete list and the value 7, then comes
    // the answer to Find, and the change to 8 last.
    EXPECT_THAT(Peer.mMessages, ElementsAre(ElementsAre(M_OBJECT_ADD_TO_DELETE_LIST), ElementsAre(VALUE + 1, 7),
                                            mFaderFound, ElementsAre(VALUE + 1, 8)));

    Peer.SendUtil(BYE);
    EXPECT_TRUE(AllHaveGone());
    // A goodbye is answered with a goodbye before the connection closes, and the fader is told
    // that the comms were not lost.
    EXPECT_THAT(Peer.mPayloads, ElementsAre(ElementsAre('B', 'Y', 'E')));
    EXPECT_TRUE(WaitUntil([&] { return !Peer.IsConnected(); }));
    EXPECT_THAT(mFader.mTerminated, ElementsAre(ElementsAre(1, false)));
    EXPECT_EQ(mFader.GetNumberOfInformListItems(VALUE), 0);
    EXPECT_THAT(mSignals, ElementsAre("disconnected 1 127.0.0.1"));
}

TEST_F(cNetworkConnectionTest, TheDatagramPathOpensWithTheFirstGoodHello)
{
    QUdpSocket Datagrams;
    ASSERT_TRUE(Datagrams.bind(QHostAddress(QHostAddress::LocalHost)));
    const UWORD Port = Datagrams.localPort();
    cPeer Peer;
    // Of four tries, the first has a wrong second byte and the next is a byte short. The third is
    // good, and the fourth names another port after the path is open. A single reply is expected,
    // and the change must arrive at the port of the third.
    Peer.SendUtil({1, 2, UBYTE(Port >> 8), UBYTE(Port)});
    Peer.SendUtil({1, 3, UBYTE(Port >> 8)});
    Peer.SendUtil({1, 3, UBYTE(Port >> 8), UBYTE(Port)});
    Peer.SendUtil({1, 3, 0, 9});
    Subscribe(Peer, true);
    EXPECT_TRUE(Answers(Peer));
    // 51325 goes out as the bytes 200 and 125.
    constexpr int SERVER_PORT = 51324 + 1;
    EXPECT_THAT(Peer.mPayloads, ElementsAre(ElementsAre(2, 3, SERVER_PORT >> 8, SERVER_PORT & 0xFF)));

    mFader.Change(8);
    EXPECT_TRUE(WaitUntil([&] { return Datagrams.hasPendingDatagrams(); }));
    const QNetworkDatagram Change = Datagrams.receiveDatagram();
    EXPECT_EQ(Change.senderPort(), SERVER_PORT);
    // The peer takes datagrams only from the stream's address, so the port is in use at no other.
    EXPECT_TRUE(QUdpSocket().bind(QHostAddress("127.0.0.2"), SERVER_PORT));
    // From the end of the frame: method 0x1001, which is VALUE + 1, length 1, the value 8 and the
    // end byte.
    const QByteArray Tail = Change.data().right(6);
    EXPECT_EQ(Tail, QByteArray::fromHex("1001000108f7"));

    // Only the peer's own port may speak for it.
    cFrameBuffer Frame;
    cZuNetMessage Message;
    Message.mDestination = mFader.GetHandle();
    Message.mMethod = VALUE;
    QUdpSocket Stranger;
    // The stranger sends its 1 first. Once the 2 has arrived, a 1 that was let through would have
    // been there, too.
    for (QUdpSocket *Sender : {&Stranger, &Datagrams}) {
        Message.SetValues(UBYTE(Sender == &Stranger ? 1 : 2));
        Frame.Clear();
        cConnectionBase::PackageMessage(Message, Frame);
        Sender->writeDatagram(reinterpret_cast<const char *>(Frame.Bytes().data()), qint64(Frame.Bytes().size()),
                              QHostAddress(QHostAddress::LocalHost), SERVER_PORT);
    }
    EXPECT_TRUE(DeliverUntil([&] { return !mFader.Received(VALUE).empty(); }));
    EXPECT_THAT(mFader.Received(VALUE), ElementsAre(ElementsAre(2)));
}

TEST_F(cNetworkConnectionTest, AGoodbyeLosesNothingThatWasSentBefore)
{
    cPeer Peer;
    EXPECT_TRUE(Answers(Peer));
    cZuNetMessage Message(40000);
    Message.mConnectionId = 1;
    Message.mMethod = VALUE;
    // 200 messages of 40000 bytes are 8 million, far more than goes out at once, so the goodbye
    // has to wait behind a long queue.
    for (int i = 0; i < 200; ++i)
        SyscallSendMessage(Message);
    // The peer doesn't stop speaking either.
    for (int i = 0; i < 200; ++i)
        Peer.SendBytes(std::vector<UBYTE>(40000));
    mNetwork.DisconnectFromHost("127.0.0.1");
    Message.mMethod = VALUE + 1;
    // Messages sent after the goodbye was asked for go on until the peer has it. They have a
    // method of their own and don't count among the 200.
    EXPECT_TRUE(WaitUntil([&] {
        SyscallSendMessage(Message);
        return !Peer.mPayloads.empty();
    }));
    EXPECT_GE(std::count_if(Peer.mMessages.begin(), Peer.mMessages.end(),
                            [](const auto &Received) { return Received.front() == VALUE; }),
              200);
    // The connection stays until the peer has answered the goodbye.
    Peer.SendUtil(BYE);
    EXPECT_TRUE(AllHaveGone());
    EXPECT_THAT(mSignals, ElementsAre("disconnected 1 127.0.0.1"));
}

TEST_F(cNetworkConnectionTest, WhoHasCalledStaysWhenItsHostIsLeft)
{
    cPeer Peer;
    EXPECT_TRUE(Answers(Peer));
    // In contrast to DisconnectFromHost, this leaves alone a connection that the other side has
    // opened.
    NetworkLeaveHost("127.0.0.1");
    EXPECT_TRUE(Answers(Peer));
    EXPECT_THAT(mSignals, IsEmpty());
}

TEST_F(cNetworkConnectionTest, AFloodArrivesWholeAndInOrder)
{
    // Must stay below 65535: the loops count with a UWORD up to and including LAST, and at the
    // largest value they would wrap to 0 and never end.
    constexpr UWORD LAST = 60000;
    cPeer Peer;
    // Each message has 22 bytes of data and 12 of frame, so about 2 million bytes are on their way
    // in 60001 frames.
    for (UWORD i = 0; i <= LAST; ++i)
        Peer.Send(mFader.GetHandle(), VALUE, i, ULONG(0), ULONG(0), ULONG(0), ULONG(0), ULONG(0));
    EXPECT_TRUE(Answers(Peer));
    // Has to be an ASSERT, since the loop below reads that many elements.
    ASSERT_EQ(mFader.mMessages.size(), LAST + 1u);
    for (UWORD i = 0; i <= LAST; ++i)
        ASSERT_EQ(mFader.mMessages[i].GetDataBufferUWORD(0), i);
}

TEST_F(cNetworkConnectionTest, APeerThatDoesNotReadIsCutOff)
{
    ExpectErrorTrace("Connection 1 is cut: the peer does not read");
    QTcpSocket Deaf;
    // Qt stops reading from the system once its own buffer is full. One byte is enough for that,
    // and then the system's buffers fill up as well.
    Deaf.setReadBufferSize(1);
    Deaf.connectToHost(QHostAddress(QHostAddress::LocalHost), cNetworkConnection::TCP_PORT);
    // The messages below go to connection 1, which has to exist before they are sent.
    EXPECT_TRUE(WaitUntil([&] { return !mNetwork.GetRemoteAddressFromHostName("127.0.0.1").isNull(); }));
    cZuNetMessage Message(60000);
    Message.mConnectionId = 1;
    // More than two full queues, one of which may just be on its way, and the system's buffers hold together.
    for (int i = 0; i < 1500; ++i)
        SyscallSendMessage(Message);
    EXPECT_TRUE(AllHaveGone());
}

TEST_F(cNetworkConnectionTest, TheTwentyFirstPeerIsRefused)
{
    std::vector<std::unique_ptr<cPeer>> Peers;
    for (int i = 0; i < NUMBER_OF_CONNECTIONS; ++i) {
        Peers.push_back(std::make_unique<cPeer>());
        // After a Hello a connection can't be given to a newcomer, so the next peer has to be
        // refused.
        Peers.back()->SendUtil(HELLO);
        EXPECT_TRUE(Answers(*Peers.back()));
    }
    ExpectErrorTrace("All availible connections are in use");
    cPeer Refused;
    EXPECT_TRUE(WaitUntil([&] { return !Refused.IsConnected(); }));

    // Ids count from 1, so the fifth peer had id 5. The next one gets that id, as it is the only
    // free one.
    Peers[4].reset();
    EXPECT_TRUE(WaitUntil([&] { return mNetwork.GetNumberOfConnections() == NUMBER_OF_CONNECTIONS - 1; }));
    cPeer Next;
    EXPECT_TRUE(Answers(Next));
    EXPECT_EQ(mNetwork.GetHostStringFromConnectionID(5), "127.0.0.1 - Server Side");
}

TEST_F(cNetworkConnectionTest, TheNextPeerUnderAnIdHearsNothingOfTheLast)
{
    // Nothing is delivered until the first peer has gone and the second has its id.
    auto First = std::make_unique<cPeer>();
    First->Find("Fader");
    Subscribe(*First);
    First->Send(mFader.GetHandle(), VALUE, UBYTE(9));
    First->Send(mFader.GetHandle(), M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE);
    First->SendUtil(BYE);
    // The goodbye proves that the peer had been connected. Waiting for zero connections alone
    // could succeed before it was even accepted.
    EXPECT_TRUE(WaitUntil([&] { return !First->mPayloads.empty(); }));
    EXPECT_TRUE(AllHaveGone());
    cPeer Second;
    Second.SendUtil({1, 3, 0, 9});
    // The answer to the Hello shows that the second peer is connected, so the old messages are
    // delivered while the id is in use again.
    EXPECT_TRUE(WaitUntil([&] { return !Second.mPayloads.empty(); }));

    ExpectErrorTrace("NYI - M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE");
    Deliver();
    mFader.Change(8);
    EXPECT_TRUE(Answers(Second));
    // Neither the answer to the first peer's Find nor the subscribed values may arrive here,
    // although all of them were for the same id.
    EXPECT_THAT(Second.mMessages, ElementsAre(mFaderFound));
    // The last edit has arrived all the same.
    EXPECT_THAT(mFader.Received(VALUE), ElementsAre(ElementsAre(9)));
}

TEST_F(cNetworkConnectionTest, EightBytesEndASubscription)
{
    cPeer Peer;
    Subscribe(Peer);
    EXPECT_TRUE(Answers(Peer));
    // Four UWORDs, without the two flags that Subscribe adds. The connection id differs from the
    // one in the subscription, and the entry is still found.
    Peer.Send(mFader.GetHandle(), M_OBJECT_REMOVE_FROM_INFORM_LIST, UWORD(0), cPeer::HANDLE, UWORD(VALUE + 1), VALUE);
    EXPECT_TRUE(Answers(Peer));
    EXPECT_EQ(mFader.GetNumberOfInformListItems(VALUE), 0);
}

TEST_F(cNetworkConnectionTest, APeerIsLostAfterThirtySilentSeconds)
{
    cPeer Peer;
    EXPECT_TRUE(Answers(Peer));
    cLostCommsReceiverWorker Watch;
    QObject::connect(&Watch, &cLostCommsReceiverWorker::UnitLowTTLWarning,
                     [this](UWORD, bool Low) { mSignals.push_back(Low ? "silent" : "back"); });
    // The worker's timer is replaced by direct calls, each of which stands for a second.
    const auto Age = [&](int Seconds) {
        for (int i = 0; i < Seconds; ++i)
            Watch.AgeTTL();
    };
    Watch.NewUDPConnectionSlot(1);
    Age(5);
    Watch.ReceivedMessageSlot(1);
    // The warning comes well before the end: 29 seconds after the last message the peer counts as
    // silent, but is still connected.
    Age(29);
    EXPECT_THAT(mSignals, ElementsAre("silent", "back", "silent"));
    EXPECT_THAT(mFader.mTerminated, IsEmpty());
    mSignals.clear();
    // The first of these calls is the thirtieth second and ends the connection. The others must
    // add no further signal.
    Age(40);
    EXPECT_THAT(mSignals, ElementsAre("disconnected 1 127.0.0.1", "lost 1 127.0.0.1"));
    EXPECT_THAT(mFader.mTerminated, ElementsAre(ElementsAre(1, true)));
    EXPECT_TRUE(WaitUntil([&] { return !Peer.IsConnected(); }));
    // A lost peer gets no goodbye; its stream is simply closed.
    EXPECT_THAT(Peer.mPayloads, IsEmpty());
}

TEST_F(cNetworkConnectionTest, APeerThatIsHeardAndGetsNothingIsSilent)
{
    // The test makes the socket itself because it needs the descriptor for the option below.
    auto *Socket = new QTcpSocket;
    Socket->connectToHost(QHostAddress::LocalHost, cNetworkConnection::TCP_PORT);
    ASSERT_TRUE(WaitUntil([&] { return Socket->state() == QAbstractSocket::ConnectedState; }));
    cPeer Peer(Socket);
    Subscribe(Peer);
    EXPECT_TRUE(Answers(Peer));
    cLostCommsReceiverWorker Watch;
    QObject::connect(&Watch, &cLostCommsReceiverWorker::UnitLowTTLWarning,
                     [this](UWORD, bool Low) { mSignals.push_back(Low ? "silent" : "back"); });
    Watch.NewUDPConnectionSlot(1);
    // Also what nobody changes is found to get nothing, by the keepalive.
    cLostCommsSenderWorker Keepalives;
    Keepalives.NewUDPConnectionSlot(1);
    // In every round the peer is reported as heard, which alone would keep it from being silent.
    // So "silent" can only come from data that it does not acknowledge.
    const auto SecondsPassUntil = [&](const std::string &Signal) {
        return WaitUntil([&] {
            Keepalives.TimerFired();
            Watch.ReceivedMessageSlot(1);
            Watch.AgeTTL();
            return !mSignals.empty() && mSignals.back() == Signal;
        });
    };
    // The system drops packets with a lower TTL, and they have 64.
    const auto HearOnlyFrom = [&](int TTL) {
        return setsockopt(int(Socket->socketDescriptor()), IPPROTO_IP, IP_MINTTL, &TTL, sizeof TTL) == 0;
    };
    // The first round has a change of the fader on its way, the second nothing but keepalives. The
    // last signal is "back" when the second starts, so an old "silent" can't satisfy it.
    for (const bool IsChanged : {true, false}) {
        ASSERT_TRUE(HearOnlyFrom(255));
        if (IsChanged)
            mFader.Change(8);
        EXPECT_TRUE(SecondsPassUntil("silent"));
        // A minimum of 0 lets all packets through again, and the repeated ones get their
        // acknowledgement.
        EXPECT_TRUE(HearOnlyFrom(0));
        EXPECT_TRUE(SecondsPassUntil("back"));
    }
}

TEST_F(cNetworkConnectionTest, PeersThatNeverSayHelloMakeRoomAgain)
{
    mNetwork.InitialiseLostComms(5);
    const std::vector<cPeer> Silent(NUMBER_OF_CONNECTIONS);
    // Each peer leaves two signals, "disconnected" and "lost".
    EXPECT_TRUE(WaitUntil([&] { return mSignals.size() == 2 * Silent.size(); }));
    EXPECT_TRUE(AllHaveGone());
    mNetwork.UninitialiseLostComms();
    cPeer Peer;
    EXPECT_TRUE(Answers(Peer));
}

TEST_F(cNetworkConnectionTest, ANewcomerReplacesTheOldestPeerThatNeverSaidHello)
{
    std::vector<std::unique_ptr<cPeer>> Peers;
    for (int i = 0; i < NUMBER_OF_CONNECTIONS; ++i) {
        Peers.push_back(std::make_unique<cPeer>());
        // Only the first peer says Hello. It is the oldest of all, so it would be the first to go
        // if age alone decided.
        if (i == 0)
            Peers.back()->SendUtil(HELLO);
        EXPECT_TRUE(Answers(*Peers.back()));
    }
    // Silent ones that keep coming replace each other.
    for (int i = 0; i < 2 * NUMBER_OF_CONNECTIONS; ++i) {
        Peers.push_back(std::make_unique<cPeer>());
        EXPECT_TRUE(Answers(*Peers.back()));
    }
    cPeer Newcomer;
    Newcomer.SendUtil(HELLO);
    EXPECT_TRUE(Answers(Newcomer));
    EXPECT_TRUE(Answers(*Peers.front()));
    EXPECT_FALSE(Peers[1]->IsConnected());
}

TEST_F(cNetworkConnectionTest, AnAddressThatHasAllConnectionsLeavesHalfToOthers)
{
    const auto Connect = [](const char *Address) {
        auto Socket = std::make_unique<QTcpSocket>();
        // Binding to another loopback address makes the peer appear as another host.
        Socket->bind(QHostAddress(Address));
        Socket->connectToHost(QHostAddress(QHostAddress::LocalHost), cNetworkConnection::TCP_PORT);
        EXPECT_TRUE(Socket->waitForConnected());
        return std::make_unique<cPeer>(Socket.release());
    };
    const auto ExpectRefusal = [&](const char *Address) {
        const auto Refused = Connect(Address);
        // The system accepts the stream before the server has a say, so a refusal shows as a
        // connection that is closed again.
        EXPECT_TRUE(WaitUntil([&] { return !Refused->IsConnected(); })) << Address;
    };
    std::vector<std::unique_ptr<cPeer>> Greedy, Others;
    for (int i = 0; i < NUMBER_OF_CONNECTIONS; ++i) {
        Greedy.push_back(Connect("127.0.0.1"));
        Greedy.back()->SendUtil(HELLO);
        EXPECT_TRUE(Answers(*Greedy.back()));
    }
    ExpectErrorTrace("All availible connections are in use");
    for (int i = 0; i < NUMBER_OF_CONNECTIONS / 2; ++i) {
        // From here on each newcomer takes the place of a connection of the first address, though
        // all of those have said Hello, because that address has more than half.
        Others.push_back(Connect("127.0.0.2"));
        EXPECT_TRUE(Answers(*Others.back()));
        // It does not take the place of one that is still to say Hello.
        if (i == 0)
            ExpectRefusal("127.0.0.1");
        Others.back()->SendUtil(HELLO);
        EXPECT_TRUE(Answers(*Others.back()));
    }
    // Now two addresses have half each. Neither has more than its share, so a third gets nothing.
    ExpectRefusal("127.0.0.3");
    // The later half of the greedy address's connections was given up, and the earlier ones were
    // kept.
    for (int i = 0; i < NUMBER_OF_CONNECTIONS; ++i)
        EXPECT_EQ(Greedy[std::size_t(i)]->IsConnected(), i < NUMBER_OF_CONNECTIONS / 2) << i;
}

TEST_F(cNetworkConnectionTest, AUnitIsReachedByItsNameInAPath)
{
    // The unit below listens on the same port, so the fixture's own server has to free it.
    mServer.close();
    QTcpServer Unit;
    ASSERT_TRUE(Unit.listen(QHostAddress::LocalHost, cNetworkConnection::TCP_PORT));
    cMultiUnitFinder Finder;
    // The network code reaches the finder through this global pointer. It is set back at the end
    // because Finder lives only as long as the test.
    gMultiUnitFinder = &Finder;
    Finder.UnitSeen({QHostAddress(QHostAddress::LocalHost), "Café", "Varrow Find", {}});

    // The path has the name in Latin-1 while the finder was given UTF-8 text; both must mean the
    // same unit.
    const std::string Name = "Caf\xE9";
    EXPECT_EQ(Seek("Bar"), INVALID_CONNECTION);
    EXPECT_TRUE(AllHaveGone());
    // Two lookups before the stream is open must share one connection, and both requests must wait
    // for it and then go out.
    LookUp(Name);
    LookUp(Name);
    EXPECT_TRUE(WaitUntil([&] { return Unit.hasPendingConnections(); }));
    cPeer Peer(Unit.nextPendingConnection());
    EXPECT_TRUE(WaitUntil([&] { return !Peer.mPayloads.empty(); }));
    EXPECT_THAT(Peer.mPayloads, ElementsAre(ElementsAre(1, 3, testing::_, testing::_)));
    // The unit takes datagrams only from the stream's address, so the port is in use at no other.
    const std::vector<int> Hello = Peer.mPayloads.front();
    EXPECT_TRUE(QUdpSocket().bind(QHostAddress("127.0.0.2"), quint16(Hello[2] << 8 | Hello[3])));
    // The first datagram opens the way through a router that translates addresses, before the unit sends one.
    QUdpSocket Datagrams;
    ASSERT_TRUE(Datagrams.bind(QHostAddress(QHostAddress::LocalHost)));
    // The unit's reply to the Hello names the port to which this process then sends its first
    // datagram.
    Peer.SendUtil({2, 3, UBYTE(Datagrams.localPort() >> 8), UBYTE(Datagrams.localPort())});
    EXPECT_TRUE(WaitUntil([&] { return Datagrams.hasPendingDatagrams(); }));
    EXPECT_TRUE(DeliverUntil([&] { return Peer.mMessages.size() == 2; }));
    // The unit's name has been taken off the path, so the other side looks for a plain "Fader".
    EXPECT_THAT(Peer.mMessages, testing::Each(ElementsAre(M_REG_FIND_OBJECT, 'F', 'a', 'd', 'e', 'r', 0)));
    EXPECT_EQ(NetworkFindConnection(Name), 1);

    mNetwork.DisconnectFromHost(Name);
    EXPECT_TRUE(WaitUntil([&] { return Peer.mPayloads.size() == 2; }));
    Peer.SendUtil(BYE);
    EXPECT_TRUE(AllHaveGone());
    EXPECT_THAT(mSignals, ElementsAre("disconnected 1 " + Name));
    Unit.close();
    // The finder still knows the name, but nobody listens there any more, so the lookup has to
    // fail instead of waiting.
    EXPECT_EQ(Seek(Name), INVALID_CONNECTION);
    gMultiUnitFinder = nullptr;
}

/// Its queue holds one connection, which it has; the next attempt gets no answer.
class cBusyUnit {
public:
    cBusyUnit()
    {
        const int Yes = 1;
        // Allows the bind while closed connections of earlier tests still occupy the port in the
        // system.
        setsockopt(mSocket, SOL_SOCKET, SO_REUSEADDR, &Yes, sizeof Yes);
        sockaddr_in Address = {};
        // The address stays zero, which means all of this machine's, so every 127.x.x.x used below
        // ends up here.
        Address.sin_family = AF_INET;
        Address.sin_port = htons(cNetworkConnection::TCP_PORT);
        EXPECT_EQ(bind(mSocket, reinterpret_cast<const sockaddr *>(&Address), sizeof Address), 0);
        EXPECT_EQ(listen(mSocket, 0), 0);
        // Comes after listen, as the peer connects at once. It is never accepted and therefore
        // keeps the queue full.
        mFirst.emplace();
    }
    ~cBusyUnit() { close(mSocket); }

private:
    const int mSocket = socket(AF_INET, SOCK_STREAM, 0);
    std::optional<cPeer> mFirst;
};

TEST_F(cNetworkConnectionTest, AnAttemptMakesRoomForANewcomer)
{
    class cServer : public QTcpServer {
        void incomingConnection(qintptr Socket) override
        {
            // Passes the raw socket on to the network code, as a server on the usual port would.
            // That port is taken by Busy, so this one listens on a free port.
            cNetworkConnection::Instance()->IncomingRemoteConnection(Socket);
        }
    };

    mServer.close();
    const cBusyUnit Busy;
    // Each lookup opens a connection to another address, and none gets an answer, so all places
    // are held by mere attempts.
    for (int i = 0; i < NUMBER_OF_CONNECTIONS; ++i)
        LookUp("127.0.1." + std::to_string(i));
    Deliver();
    EXPECT_EQ(mNetwork.GetNumberOfConnections(), NUMBER_OF_CONNECTIONS);
    cServer Server;
    ASSERT_TRUE(Server.listen(QHostAddress::LocalHost));
    QTcpSocket Newcomer;
    Newcomer.connectToHost(Server.serverAddress(), Server.serverPort());
    EXPECT_TRUE(WaitUntil([&] { return !mNetwork.GetRemoteAddressFromHostName("127.0.0.1").isNull(); }));
    Deliver();
    // Exactly one attempt was given up for the newcomer, and whoever had asked for it is told of
    // the failure.
    EXPECT_THAT(mFader.Received(M_REPLY_FAIL), testing::SizeIs(1));
}

TEST_F(cNetworkConnectionTest, NobodyWaitsForAUnitThatDoesNotAnswer)
{
    mServer.close();
    const cBusyUnit Busy;
    LookUp("127.0.0.1");
    LookUp("127.0.0.2");
    // An ordinary local message sent after the lookups must arrive although both of them are still
    // pending.
    mFader.Send(mFader, VALUE, UBYTE(3));
    Deliver();
    EXPECT_EQ(mNetwork.GetNumberOfConnections(), 2);
    EXPECT_THAT(mFader.Received(VALUE), ElementsAre(ElementsAre(3)));
    EXPECT_THAT(mFader.Received(M_REPLY_FAIL), IsEmpty());
    mNetwork.StopOpening("127.0.0.1");
    Deliver();
    EXPECT_THAT(mFader.Received(M_REPLY_FAIL), testing::SizeIs(1));
    // Deleting the network ends the second attempt, whose failure must be reported, too. mNetwork
    // refers to the deleted object from here on, so nothing below may use it.
    cNetworkConnection::DeleteInstance();
    Deliver();
    EXPECT_THAT(mFader.Received(M_REPLY_FAIL), testing::SizeIs(2));
}

struct sAttack {
    const char *mName;
    std::function<void(cPeer &Peer, UWORD Fader)> mAttack;
    // Empty for input that is dropped without a trace.
    std::vector<std::string> mTraces = {};
};

// The fixture comes from a plain test class, so the parameter has to be added by
// WithParamInterface.
class cHostilePeerTest : public cNetworkConnectionTest, public testing::WithParamInterface<sAttack> { };

TEST_P(cHostilePeerTest, GetsTheNextGoodMessageAnswered)
{
    for (const std::string &Trace : GetParam().mTraces)
        ExpectErrorTrace(Trace);
    cPeer Hostile;
    // The attack and the good message use the same connection, so it must neither be closed nor
    // get out of step with the frames.
    GetParam().mAttack(Hostile, mFader.GetHandle());
    EXPECT_TRUE(Answers(Hostile));
}

INSTANTIATE_TEST_SUITE_P(
    , cHostilePeerTest,
    testing::Values(
        sAttack{"Garbage", [](cPeer &Peer, UWORD) { Peer.SendBytes(std::vector<UBYTE>(100000, 0xF7)); }},
        sAttack{"AFrameWithoutItsEnd",
                [](cPeer &Peer, UWORD) {
                    // The length of 1 covers the F. The next byte to arrive is the start of the
                    // Find that follows, and it must not be lost with this frame.
                    Peer.SendBytes(std::vector<UBYTE>{0xF0, 0, 0, 0, 0, 0, 0, 0, 4, 0, 1, 'F'});
                },
                {"No message delimiter"}},
        sAttack{"AnUnknownPayload",
                [](cPeer &Peer, UWORD) {
                    // One byte too many, so it is not a goodbye and the connection stays.
                    Peer.SendUtil({'B', 'Y', 'E', '!'});
                }},
        sAttack{"AMessageForNobody",
                [](cPeer &Peer, UWORD) {
                    for (const int Handle : {59999, 60000, 60001, 0xFFFF})
                        Peer.Send(UWORD(Handle), VALUE, UBYTE(1));
                }},
        sAttack{"ANameWithoutItsEnd",
                [](cPeer &Peer, UWORD) { Peer.Send(ROUTER_HANDLE, M_REG_FIND_OBJECT, 'F'); },
                {"Message read outside its data"}},
        sAttack{"AnObjectOfAnotherUnit", [](cPeer &Peer, UWORD) { Peer.Find("127.0.0.1/Fader"); }},
        sAttack{"AnUnknownRequest", [](cPeer &Peer, UWORD) { Peer.Send(ROUTER_HANDLE, VALUE); }, {"unknown method"}},
        sAttack{"AnEmptySubscription",
                [](cPeer &Peer, UWORD Fader) { Peer.Send(Fader, M_OBJECT_ADD_TO_INFORM_LIST); },
                {"Short subscription"}},
        sAttack{"AShortSubscription",
                [](cPeer &Peer, UWORD Fader) {
                    // These eight bytes are the four UWORDs of a subscription without its two
                    // flags. They would do for ending one, but not for starting it.
                    Peer.Send(Fader, M_OBJECT_ADD_TO_INFORM_LIST, ULONG(0), ULONG(0x10001000));
                },
                {"Short subscription"}},
        sAttack{"ASubscriptionToNoParameter",
                [](cPeer &Peer, UWORD Fader) {
                    // All ones give 0xFFFF for both methods, and the second trace names the one at
                    // the source.
                    Peer.Send(Fader, M_OBJECT_ADD_TO_INFORM_LIST, ULONG(0), ULONG(0xFFFFFFFF), true, true);
                },
                {"Add Parameter out of range", "SourceMethod: 0xFFFF"}},
        sAttack{"AnUnsubscriptionFromNoParameter",
                [](cPeer &Peer, UWORD Fader) {
                    Peer.Send(Fader, M_OBJECT_REMOVE_FROM_INFORM_LIST, ULONG(0), ULONG(0), true, true);
                },
                {"Remove Parameter out of range", "Method: 0"}},
        sAttack{"EndsOfLinksThatNeverWere",
                [](cPeer &Peer, UWORD Fader) {
                    // This peer has set up no link, so there is nothing to remove. Both messages
                    // have to pass without effect or trace.
                    Peer.Send(Fader, M_OBJECT_REMOVE_FROM_DELETE_LIST);
                    Peer.Send(Fader, M_OBJECT_DELETED);
                }}),
    [](const auto &Info) { return std::string(Info.param.mName); });

} // namespace
