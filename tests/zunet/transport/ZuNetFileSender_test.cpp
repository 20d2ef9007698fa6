/*
 * Runs a file sender against two kinds of partner: the real file receiver, to compare whole files,
 * and a recording object that answers only when told to, to inspect single packets and their
 * timing. The sender queues paths, sends one packet of at most 40000 bytes and waits for a reply
 * before the next. Signals are counted in the fixture, and ticks or deliveries drive the
 * messaging. Failures must be reported once, with a reason, and leave the sender unusable.
 */
#include "FullDisk.h"
#include "MessagingCoreTest.h"

#include "zunet/transport/ZuNetFileReceiver.h"
#include "zunet/transport/ZuNetFileSender.h"

#include <QTemporaryDir>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr UWORD METHOD = cZuNetFileReceiver::M_FILE_PACKET;
constexpr UWORD HEADER_METHOD = PARAMETER_BASE + 1;

class cZuNetFileSenderTest : public cMessagingCoreTest {
protected:
    // The i / 256 term keeps the pattern from repeating every 256 bytes: byte 1 is 7, while byte
    // 257 is 1800 modulo 256, which is 8. Misplaced blocks therefore show up in a comparison.
    QString File(const QString &Name, int Size) const
    {
        QByteArray Bytes(Size, 0);
        for (int i = 0; i < Size; ++i)
            Bytes[i] = char(i * 7 + i / 256);
        QFile File(mSource.filePath(Name));
        File.open(QIODevice::WriteOnly);
        File.write(Bytes);
        return File.fileName();
    }
    static QByteArray Content(const QString &Path)
    {
        QFile File(Path);
        return File.open(QIODevice::ReadOnly) ? File.readAll() : QByteArray("-");
    }
    /// Connects the signals. Their receivers ask for the state, as pages do.
    void Watch(cZuNetFileSender &Sender)
    {
        const auto Count = [&Sender](int &Counter) {
            return [&Sender, &Counter] {
                Sender.filesRemaining();
                Sender.fileProgress();
                Sender.uploadingFiles();
                ++Counter;
            };
        };
        QObject::connect(&Sender, &cZuNetFileSender::filesRemainingChanged, Count(mRemainingChanged));
        QObject::connect(&Sender, &cZuNetFileSender::fileProgressChanged, Count(mProgressChanged));
        QObject::connect(&Sender, &cZuNetFileSender::Finished, Count(mFinished));
        QObject::connect(&Sender, &cZuNetFileSender::errorEncountered, Count(mErrors));
    }

    const QTemporaryDir mSource;
    const QTemporaryDir mTarget;
    int mRemainingChanged = 0;
    int mProgressChanged = 0;
    int mFinished = 0;
    int mErrors = 0;
};

TEST_F(cZuNetFileSenderTest, FilesArriveAsTheyAre)
{
    cZuNetFileReceiver Receiver("Receiver", mTarget.path());
    cZuNetFileSender Sender("Sender", "Receiver", METHOD);
    Watch(Sender);
    // The sizes lie around the packet limit: 39986 bytes and a header of 14 fill one packet of
    // 40000, and one byte more needs a second packet. The empty file still takes a packet for its
    // header.
    QStringList Paths;
    // Their headers take 14 bytes each.
    for (const int Size : {0, 1, 39986, 39987, 100000})
        Paths += File(QString("%1.wav").arg(Paths.size()), Size);
    Paths += File(QString::fromUtf8("Gr\u00fc\u00dfe.wav"), 5);
    // The second call comes while the first files are under way and must append to the queue.
    // Finished is then counted per file, not per call.
    Sender.SendFiles(Paths.mid(0, 2));
    Sender.SendFiles(Paths.mid(2));
    EXPECT_EQ(Sender.filesRemaining(), 6);
    EXPECT_TRUE(Sender.uploadingFiles());
    Tick();
    EXPECT_FALSE(Sender.uploadingFiles());
    EXPECT_EQ(mFinished, 6);
    EXPECT_EQ(mErrors, 0);
    for (const QString &Path : Paths)
        EXPECT_EQ(Content(mTarget.filePath(QFileInfo(Path).fileName())), Content(Path)) << Path.toStdString();
}

TEST_F(cZuNetFileSenderTest, EachPacketWaitsForItsAnswer)
{
    cRecordingObject Receiver("Receiver");
    cZuNetFileSender Sender("Sender", LOCAL_CONNECTION, Receiver.GetHandle(), METHOD);
    Watch(Sender);
    // Sends the first packet of each file to one method and the remaining packets to the other, so
    // the test can tell them apart.
    Sender.SetDualFileTransferParameter(HEADER_METHOD, METHOD);
    Sender.SendFiles({File("a.wav", 100000)});
    Tick();
    Sender.SendFiles({File("b.wav", 0)});
    // No number of ticks may push out another packet as long as the first is unanswered.
    Tick(3);
    ASSERT_EQ(Receiver.mMessages.size(), 1U) << "the second file only queues";
    std::vector<int> Begin = Receiver.Received(HEADER_METHOD).at(0);
    EXPECT_EQ(Begin.size(), 40000U);
    Begin.resize(16);
    // Header length 14, 3 packets, then the size in four bytes, high byte first: 0x000186A0 is
    // 100000. The name and its closing zero follow, then the first two bytes of the file, 0 and 7.
    EXPECT_THAT(Begin, ElementsAre(0, 14, 0, 3, 0, 1, 0x86, 0xA0, 'a', '.', 'w', 'a', 'v', 0, 0, 7));

    const auto Answer = [&] {
        Receiver.Send(Sender, M_REPLY_OK);
        Deliver();
    };
    Answer();
    Answer();
    // Header and file make 100014 bytes, split into 40000, 40000 and 20014. Progress counts what
    // has been sent, so it reaches 1 while the last answer is still due.
    EXPECT_EQ(Receiver.Received(METHOD).at(0).size(), 40000U);
    EXPECT_EQ(Receiver.Received(METHOD).at(1).size(), 20014U);
    EXPECT_EQ(Sender.fileProgress(), 1.0F);
    EXPECT_EQ(mFinished, 0) << "not before the last packet is answered";
    Answer();
    EXPECT_EQ(mFinished, 1);
    // The answer that finishes the first file also starts the queued one, without a tick in
    // between. An empty file is a lone header with a packet count of 1.
    EXPECT_THAT(Receiver.Received(HEADER_METHOD).at(1),
                ElementsAre(0, 14, 0, 1, 0, 0, 0, 0, 'b', '.', 'w', 'a', 'v', 0));
}

TEST_F(cZuNetFileSenderTest, CancellingTellsTheReceiver)
{
    cRecordingObject Receiver("Receiver");
    cZuNetFileSender Sender("Sender", "Receiver", METHOD);
    Watch(Sender);
    Sender.SendFiles({File("a.wav", 100000), File("b.wav", 1)});
    Tick();
    Sender.CancelSend();
    EXPECT_FALSE(Sender.uploadingFiles());
    EXPECT_THAT(Sender.FilePathsRemaining(), IsEmpty());
    Deliver();
    // The first packet of "a.wav" and an empty one, which is the sign for cancelling. "b.wav" must
    // not appear, since cancelling drops the queue too.
    ASSERT_EQ(Receiver.Received(METHOD).size(), 2U);
    EXPECT_THAT(Receiver.Received(METHOD).at(1), IsEmpty());
    // A reply to the packet sent before the cancelling may still arrive and has to be ignored.
    Receiver.Send(Sender, M_REPLY_FAIL);
    Tick();
    EXPECT_EQ(mErrors, 0) << "a cancelled file is no error";
}

TEST_F(cZuNetFileSenderTest, EveryFailureIsReportedOnceAndEndsTheSender)
{
    struct sCase {
        const char *mName;
        // Null where the failure writes no error trace. The trace also labels the case if there is
        // one.
        const char *mTrace;
        QString mPath;
        const char *mReason;
        std::function<void(cZuNetFileSender &)> mFailure;
    };
    cZuNetFileReceiver Receiver("Receiver", mTarget.path());
    // Takes packets but answers none by itself, which leaves the sender waiting until the case's
    // own failure strikes.
    cRecordingObject Silent("Silent");
    const QString Good = File("a.wav", 50000);
    const QString Missing = mSource.filePath("missing");
    const QString TooLarge = mSource.filePath("large");
    {
        QFile Sparse(TooLarge);
        Sparse.open(QIODevice::WriteOnly);
        // This is 65535 * 40000, as much as the two-byte packet count can cover. The header's 14
        // bytes then need one packet too many. Resizing avoids writing any data.
        ASSERT_TRUE(Sparse.resize(2621400000));
    }
    const sCase CASES[] = {
        {"Receiver", "Could not open file", Missing, "It can't be read: No such file or directory.", {}},
        {"Receiver", "File too large to be sent", TooLarge, "It is too large to be sent.", {}},
        {"Nobody", nullptr, Good, "The unit can't be reached.", {}},
        {"Silent", nullptr, Good, "The unit has stopped answering.",
         [](auto &) { Tick(cZuNetFileTransfer::TIME_LIMIT); }},
        {"Silent", nullptr, Good, "The unit can't be reached.",
         [](auto &Sender) { Sender.ConnectionTerminated(LOCAL_CONNECTION, true); }},
        {"Silent", "File read failed while packing message", Good, "It could not be read to its end.",
         [&](auto &Sender) {
             // The first packet took 39986 of the 50000 bytes. Only 5014 are left instead of
             // 10014, so the second packet can't be filled. The file stays short afterwards, which
             // is why this case comes last.
             QFile::resize(Good, 45000);
             Silent.Send(Sender, M_REPLY_OK);
             Deliver();
             EXPECT_THAT(Silent.Received(METHOD).back(), IsEmpty()) << "the receiver is told";
         }},
    };
    for (const sCase &Case : CASES) {
        SCOPED_TRACE(Case.mTrace ? Case.mTrace : Case.mName);
        if (Case.mTrace)
            ExpectErrorTrace(Case.mTrace);
        // Only the errors are counted afresh; mFinished must stay 0 over all cases.
        mErrors = 0;
        cZuNetFileSender Sender("Sender", Case.mName, METHOD);
        Watch(Sender);
        Sender.SendFiles({Case.mPath});
        Tick();
        if (Case.mFailure)
            Case.mFailure(Sender);
        EXPECT_FALSE(Sender.uploadingFiles());
        // A sender that has failed takes no more files: a readable file brings neither a second
        // error nor a Finished, and the first reason stays.
        Sender.SendFiles({Good});
        Tick();
        EXPECT_EQ(mErrors, 1);
        EXPECT_EQ(mFinished, 0);
        EXPECT_EQ(Sender.ErrorText(), Case.mReason);
    }
}

TEST_F(cZuNetFileSenderTest, AFullDiskAtTheReceiverIsAnError)
{
    cZuNetFileReceiver Receiver("Receiver", mTarget.path());
    cZuNetFileSender Sender("Sender", "Receiver", METHOD);
    Watch(Sender);
    Sender.SendFiles({File("a.wav", 100000)});
    ExpectErrorTrace("Could not write file");
    ExpectErrorTrace("Failure during file transfer");
    {
        // The first packet brings 39986 bytes of the file and the second would make it 79986, so
        // the writing fails in the middle of the transfer. The object is gone again before the
        // checks.
        const cFullDisk Disk(50000);
        Tick();
    }
    EXPECT_EQ(mErrors, 1);
    EXPECT_EQ(mFinished, 0);
    // The receiver has to remove the part it had already stored.
    EXPECT_TRUE(QDir(mTarget.path()).isEmpty());
}

} // namespace
