/*
 * Sends short messages over real sockets on this machine and checks what arrives, when a sender
 * counts as finished and what a scene stores. cListener plays a device that answers, cSilentHost
 * one that never does, and Message builds the "on" they are sent. Send type 0 goes out by TCP, 1
 * by UDP. The senders share state that StopAll ends, so the fixture calls it after each test.
 */
#include "UnitTest.h"

#include "model/controllers/SoftControlSetting.h"
#include "unit/services/CustomIPSend.h"
#include "unit/services/IPMessageSender.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QUdpSocket>

#include <poll.h>
#include <sys/socket.h>

#include <filesystem>
#include <thread>

using testing::ElementsAre;
using testing::SizeIs;

namespace {

constexpr int TIME_LIMIT = 120000;

/// Listens for one TCP message.
class cListener {
public:
    // Without a port given, the system picks a free one, so callers must ask Port() for it.
    cListener() { mServer.listen(QHostAddress::LocalHost); }

    UWORD Port() const { return mServer.serverPort(); }
    std::unique_ptr<QTcpSocket> Accept()
    {
        mServer.waitForNewConnection(TIME_LIMIT);
        return std::unique_ptr<QTcpSocket>(mServer.nextPendingConnection());
    }
    /// What comes until the sender closes.
    QByteArray Receive()
    {
        const std::unique_ptr<QTcpSocket> Socket = Accept();
        if (!Socket)
            return "nobody connected";
        // The empty body is enough: each wait lets the socket buffer what has come, and readAll
        // then takes it in one piece. With a sender that never closes, the time limit ends the
        // loop.
        while (Socket->state() == QTcpSocket::ConnectedState && Socket->waitForReadyRead(TIME_LIMIT)) {
        }
        return Socket->readAll();
    }
    bool HasCaller() { return mServer.waitForNewConnection(0); }

private:
    QTcpServer mServer;
};

/// Never answers who calls: its queue is full. That takes no network beyond this machine.
class cSilentHost {
public:
    // The second listen on the same socket shrinks its queue to the minimum, and as nothing is
    // accepted, the four callers fill it. Only the first is waited for: the kernel completes its
    // handshake without an accept, while later ones may hang.
    cSilentHost()
    {
        mServer.listen(QHostAddress::LocalHost);
        ::listen(int(mServer.socketDescriptor()), 0);
        mServer.pauseAccepting();
        for (QTcpSocket &Caller : mCallers)
            Caller.connectToHost(QHostAddress::LocalHost, Port());
        mCallers[0].waitForConnected(TIME_LIMIT);
    }

    UWORD Port() const { return mServer.serverPort(); }

private:
    QTcpServer mServer;
    QTcpSocket mCallers[4];
};

sCustomIPMessageForPresets Message(UBYTE SendType, UWORD Port, const std::string &Address = "127.0.0.1")
{
    sCustomIPMessageForPresets Message;
    Message.mSendType = SendType;
    Message.mAddress = Address;
    Message.mPort = Port;
    Message.mLength = 2;
    Message.mPayload[0] = 'o';
    Message.mPayload[1] = 'n';
    return Message;
}

class cCustomIPTest : public cMessagingCoreTest {
protected:
    ~cCustomIPTest() override { cIPMessageSender::StopAll(); }

    cRecordingObject mClient{"Client"};
    // Optional so that a test can replace it, for example by an offline one.
    std::optional<cCustomIPSend> mCustomIPSend{std::in_place};
};

TEST_F(cCustomIPTest, SendsBothWaysAndAfterItsDeletion)
{
    cListener Listener;
    // The temporary sender is gone at the end of this statement, yet its message must still
    // arrive.
    cIPMessageSender(Message(0, Listener.Port()));
    EXPECT_EQ(Listener.Receive(), "on");

    QUdpSocket Socket;
    ASSERT_TRUE(Socket.bind(QHostAddress(QHostAddress::LocalHost)));
    cIPMessageSender(Message(1, Socket.localPort()));
    ASSERT_TRUE(Socket.waitForReadyRead(TIME_LIMIT));
    QByteArray Datagram(10, 0);
    EXPECT_EQ(Socket.readDatagram(Datagram.data(), Datagram.size()), 2);
    EXPECT_TRUE(Datagram.startsWith("on"));
}

TEST_F(cCustomIPTest, ADeviceThatGreetsIsNotReset)
{
    cListener Listener;
    const cIPMessageSender Sender(Message(0, Listener.Port()));
    const std::unique_ptr<QTcpSocket> Device = Listener.Accept();
    ASSERT_TRUE(Device);
    const int Socket = int(Device->socketDescriptor());
    // POLLRDHUP reports that the other side has finished writing. Only from then on would a fully
    // closed socket answer data with a reset.
    pollfd Closed = {Socket, POLLRDHUP, 0};
    ASSERT_EQ(::poll(&Closed, 1, TIME_LIMIT), 1);
    // A reset is an answer to the first greeting, and seen by the second.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(::send(Socket, "hello", 5, MSG_NOSIGNAL), 5);
    EXPECT_TRUE(Sender.GetFinished()) << "free for the next press, although the device stays connected";
}

TEST_F(cCustomIPTest, StopsWhatStillWaits)
{
    const cSilentHost Silent;
    const cIPMessageSender Sender(Message(0, Silent.Port()));
    cIPMessageSender::StopAll();
    // There is no waiting here: the sender must be finished by the time StopAll returns.
    EXPECT_TRUE(Sender.GetFinished());

    ExpectErrorTrace("Invalid IP address - somewhere");
    const cIPMessageSender Lost(Message(0, 9, "somewhere"));
    ExpectErrorTrace("Unknown send type = 2");
    const cIPMessageSender Strange(Message(2, 9));
    // Rejected messages must end as finished too, or this loop is never left.
    while (!Lost.GetFinished() || !Strange.GetFinished())
        std::this_thread::yield();
}

int Threads()
{
    // Linux keeps one entry per thread in this folder.
    return int(std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}));
}

TEST_F(cCustomIPTest, AFloodForASilentHostStartsNoThreadsAndEnds)
{
    const cSilentHost Silent;
    cListener Listener;
    const int Before = Threads();
    std::vector<cIPMessageSender> Senders;
    for (int i = 0; i < 600; ++i)
        Senders.emplace_back(Message(0, Silent.Port()));
    EXPECT_LE(Threads(), Before + 1);
    // Fewer than 600 may wait: the newest is given up at once, while the oldest goes on waiting.
    EXPECT_TRUE(Senders.back().GetFinished()) << "given up";
    EXPECT_FALSE(Senders.front().GetFinished());

    cIPMessageSender::StopAll();
    EXPECT_TRUE(std::ranges::all_of(Senders, &cIPMessageSender::GetFinished));
    // StopAll ends what is waiting but does not bar later messages.
    cIPMessageSender(Message(0, Listener.Port()));
    EXPECT_EQ(Listener.Receive(), "on");
}

TEST_F(cCustomIPTest, AButtonsMessageIsOneForScenes)
{
    const sCustomIPMessage Button = {sCustomIPMessage::eUDP, "10.0.0.5", 99, 3, {1, 2, 3}};
    const sCustomIPMessageForPresets Message = Button;
    EXPECT_EQ(Message.mSendType, 1);
    EXPECT_EQ(Message.mAddress, "10.0.0.5");
    EXPECT_EQ(Message.mPort, 99);
    EXPECT_THAT(std::vector<int>(Message.mPayload, Message.mPayload + Message.mLength), ElementsAre(1, 2, 3));
}

TEST_F(cCustomIPTest, ScenesKeepAMessageAndARecallSendsIt)
{
    cListener Listener;
    sCustomIPMessageForPresets Long = Message(0, Listener.Port());
    Long.mLength = 1000;
    mClient.Send(*mCustomIPSend, 256, Long);
    mClient.Send(*mCustomIPSend, M_ALL_GET_CURRENT_STORE);
    Deliver();
    const auto Stored = mClient.Received(M_REPLY_OK);
    // 1 byte of version, 1 of send type, 16 of address, 2 of port, 2 of length and 1000 of payload
    // make 1022.
    ASSERT_THAT(Stored, ElementsAre(SizeIs(1022)));
    EXPECT_EQ(Stored[0][0], 2);
    EXPECT_FALSE(Listener.HasCaller()) << "setting it sends nothing";

    // An offline unit sends nothing: the next one is the first that comes.
    mCustomIPSend.emplace(false);
    mClient.Send(*mCustomIPSend, M_ALL_SET_CURRENT_STORE, UBYTE(2), Message(0, Listener.Port()));
    Deliver();
    mCustomIPSend.emplace();

    // A scene of an older version.
    const char Address[16] = "127.0.0.1";
    // Version 1 has a length of one byte, here 3, where version 2 has two. "off" also tells this
    // message from the earlier ones, which carry "on".
    mClient.Send(*mCustomIPSend, M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED, UBYTE(1), UBYTE(0), Address, Listener.Port(),
                 UBYTE(3), UBYTE('o'), UBYTE('f'), UBYTE('f'));
    Deliver();
    EXPECT_EQ(Listener.Receive(), "off");

    ExpectErrorTrace("Length 1200 greater max allowed string length");
    mClient.Send(*mCustomIPSend, M_ALL_SET_CURRENT_STORE, UBYTE(2), UBYTE(0), Address, Listener.Port(), UWORD(1200));
    ExpectErrorTrace("Invalid Version");
    mClient.Send(*mCustomIPSend, M_ALL_SET_CURRENT_STORE, UBYTE(3), Message(0, Listener.Port()));
    Deliver();
    cIPMessageSender::StopAll();
    EXPECT_FALSE(Listener.HasCaller());
}

} // namespace
