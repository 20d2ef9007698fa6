/*
 * Receives files from a FileSender child process and checks the outcome of a full transfer, of a
 * killed sender and of a connection closed at this end. The server and the receiver live in this
 * process, so packets are handled only while a test delivers messages. The tests therefore wait
 * through DeliverUntil, and the receiver's counters tell them how far a transfer has come.
 */
#include "MessagingCoreTest.h"
#include "Peer.h"

#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/ServerConnectionThread.h"
#include "zunet/transport/ZuNetFileReceiver.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>

namespace {

class cCountingReceiver : public cZuNetFileReceiver {
public:
    explicit cCountingReceiver(const QString &Folder) : cZuNetFileReceiver("Receiver", Folder) { }
    // Unregisters while the counters and the override below still exist, before the base class is
    // destroyed.
    ~cCountingReceiver() override { Unregister(); }

    // Indexed by the kind of packet; eFileFailed has to stay the highest kind.
    int mPackets[eFileFailed + 1] = {};

protected:
    void PacketReceived(eFilePacket Packet) override { ++mPackets[Packet]; }
};

/// This process takes files; the other one sends them.
class cFileTransferScenario : public cMessagingCoreTest {
protected:
    ~cFileTransferScenario() override
    {
        mSender.kill();
        mSender.waitForFinished();
    }

    // Writes whole blocks, each beginning with its own offset, until Size is reached. A large file
    // can thus end up longer than asked: 20000000 takes 200 blocks of 100003 bytes, 20000600 in
    // all. A size of 10 gives one block of exactly 10.
    QString File(const QString &Name, int Size) const
    {
        QFile File(mSource.filePath(Name));
        File.open(QIODevice::WriteOnly);
        // No two packets are alike.
        for (QByteArray Bytes(qMin(Size, 100003), 'x'); File.size() < Size; File.write(Bytes))
            Bytes.replace(0, 8, QByteArray::number(File.size()).rightJustified(8));
        return File.fileName();
    }
    void Send(const QStringList &Files)
    {
        mSender.setProcessChannelMode(QProcess::ForwardedChannels);
        mSender.start(QCoreApplication::applicationDirPath() + "/FileSender", Files);
    }
    static bool DeliverUntil(const std::function<bool()> &Condition)
    {
        return WaitUntil([&] {
            Deliver();
            return Condition();
        });
    }
    // Delivery has to go on while waiting, as the sender ends by itself only after its files are
    // through or an error has come.
    bool SenderEnds()
    {
        return DeliverUntil([this] { return mSender.state() == QProcess::NotRunning; });
    }

    const QTemporaryDir mSource;
    // Declared before mReceiver, which is given its path.
    const QTemporaryDir mTarget;
    const cZuNetTCPServer mServer;
    cCountingReceiver mReceiver{mTarget.path()};
    QProcess mSender;
};

TEST_F(cFileTransferScenario, LargeFilesArriveAsTheyAre)
{
    const QStringList Files = {File("large.wav", 20000000), File("small.wav", 10)};
    Send(Files);
    ASSERT_TRUE(SenderEnds());
    EXPECT_EQ(mSender.exitCode(), 0);
    for (const QString &Path : Files) {
        QFile Sent(Path);
        QFile Received(mTarget.filePath(QFileInfo(Path).fileName()));
        ASSERT_TRUE(Sent.open(QIODevice::ReadOnly) && Received.open(QIODevice::ReadOnly));
        // Compared outside EXPECT_EQ, which would print both files in full on a mismatch.
        EXPECT_TRUE(Sent.readAll() == Received.readAll()) << Path.toStdString();
    }
}

TEST_F(cFileTransferScenario, NothingStaysOfAKilledSendersFile)
{
    Send({File("large.wav", 20000000)});
    // Three packets taken mean that the transfer is under way, with most of the file still to
    // come.
    ASSERT_TRUE(DeliverUntil([this] { return mReceiver.mPackets[ePacketTaken] >= 3; }));
    mSender.kill();
    EXPECT_TRUE(DeliverUntil([this] { return mReceiver.mPackets[eFileFailed] == 1; }));
    EXPECT_TRUE(QDir(mTarget.path()).isEmpty());
}

TEST_F(cFileTransferScenario, TheSenderNoticesTheEndOfTheConnection)
{
    Send({File("large.wav", 20000000)});
    ASSERT_TRUE(DeliverUntil([this] { return mReceiver.mPackets[ePacketTaken] >= 3; }));
    // The sender's is the first connection, hence id 1.
    cNetworkConnection::Instance()->DisconnectConnectionID(1);
    ASSERT_TRUE(SenderEnds());
    // The sender exits with 1 from its errorEncountered handler, so it has noticed the loss and
    // not just stopped.
    EXPECT_EQ(mSender.exitCode(), 1);
    EXPECT_TRUE(QDir(mTarget.path()).isEmpty());
}

} // namespace
