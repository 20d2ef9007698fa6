/*
 * Feeds hand-built packets to an upload receiver and compares its return values with the files
 * that are really on disk. A transfer begins with a header packet, which may already carry file
 * data, and goes on with body packets from the same connection and handle until the announced
 * number has arrived. The tests cover complete files, the choice of the stored name, malformed
 * headers, transfers that break off and packets from other senders. Nearly all of them end by
 * listing both folders, so a leftover partial file makes them fail.
 */
#include "ErrorTraces.h"
#include "FullDisk.h"

#include "zunet/transport/UploadReceiver.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

namespace {

// Connection and handle together identify the sender. Both packet builders use this pair by
// default, so a test changes one of them to play somebody else.
constexpr UWORD CONNECTION = 3;
constexpr UWORD HANDLE = 70;

/// A first packet, as sent.
cZuNetMessage Header(const std::string &Name, ULONG FileSize, const std::string &Bytes, UWORD Packets = 1,
                     int HeaderLengthError = 0)
{
    // Only serves to encode the three numbers into the first 8 bytes, which are then copied in
    // front of the name. The header length counts those 8 bytes, the name and its closing zero: 10
    // for the name "x". HeaderLengthError falsifies that number without changing the packet
    // itself.
    cZuNetMessage Message;
    Message.SetValues(UWORD(9 + int(Name.size()) + HeaderLengthError), Packets, FileSize);
    cZuNetMessage Whole(UWORD(9 + Name.size() + Bytes.size()));
    std::copy_n(Message.mData.get(), 8, Whole.mData.get());
    std::copy_n(Name.c_str(), Name.size() + 1, Whole.mData.get() + 8);
    std::copy_n(Bytes.data(), Bytes.size(), Whole.mData.get() + 9 + Name.size());
    Whole.mConnectionId = CONNECTION;
    Whole.mSource = HANDLE;
    return Whole;
}

cZuNetMessage Body(const std::string &Bytes, UWORD ConnectionId = CONNECTION, UWORD Handle = HANDLE)
{
    cZuNetMessage Message(UWORD(Bytes.size()));
    std::copy_n(Bytes.data(), Bytes.size(), Message.mData.get());
    Message.mConnectionId = ConnectionId;
    Message.mSource = Handle;
    return Message;
}

class cUploadReceiverTest : public testing::Test {
protected:
    // The folder is made in the constructor's body, so after mReceiver has been built with its
    // path.
    cUploadReceiverTest() { QDir(mParent.path()).mkdir("Folder"); }

    // Gives "-" for a file that can't be opened, which keeps a missing file apart from an empty
    // one.
    QString Content(const QString &Name) const
    {
        QFile File(mParent.filePath("Folder/" + Name));
        return File.open(QIODevice::ReadOnly) ? QString::fromUtf8(File.readAll()) : QString("-");
    }
    /// Of the folder and the one above it.
    QStringList Files() const
    {
        const auto Filter = QDir::Files | QDir::Hidden;
        return QDir(mParent.path()).entryList(Filter) + QDir(mParent.filePath("Folder")).entryList(Filter);
    }

    // Must stay above mReceiver, whose initializer asks it for the path and which has to be
    // destroyed before the directory goes.
    const QTemporaryDir mParent;
    // The receiver's callback reads this anew at each call, so a test can change the free room in
    // the middle of a transfer.
    qint64 mRoom = 1000;
    cUploadReceiver mReceiver{mParent.filePath("Folder"), [this](const QString &) { return mRoom; }};
};

TEST_F(cUploadReceiverTest, AFileAppearsWhenItIsComplete)
{
    EXPECT_EQ(mReceiver.TakePacket(Header("x", 3, "old")), eFileReceived);
    // Announces 6 bytes in 3 packets under a name that already exists. The old content must stay
    // readable until the last packet has come.
    EXPECT_EQ(mReceiver.TakePacket(Header("x", 6, "ab", 3)), ePacketTaken);
    EXPECT_EQ(mReceiver.TakePacket(Body("cd")), ePacketTaken);
    EXPECT_FLOAT_EQ(mReceiver.Progress(), 2.0F / 3.0F);
    EXPECT_EQ(Content("x"), "old");
    // The third packet completes the count. Of its bytes just the 2 still missing from the
    // announced 6 are kept.
    EXPECT_EQ(mReceiver.TakePacket(Body("ef, and what was not announced")), eFileReceived);
    EXPECT_EQ(Content("x"), "abcdef");
    EXPECT_EQ(Files(), QStringList("x"));
}

TEST_F(cUploadReceiverTest, ANameThatIsTooLongLosesItsEndBeforeTheSuffix)
{
    // The limit is 255 bytes, prefix included. "TMP" with 251 letters and ".wav" would make 258,
    // so 3 letters go. With letters of two bytes, 123 of them give 3 + 246 + 5 = 254, and one more
    // would exceed the limit. The 63 emojis take 252 bytes and just fit with the prefix. A dot at
    // the very start of the sent name begins no suffix to be spared, so the last name is simply
    // cut at its end.
    const struct {
        std::string mSent;
        std::string mKept;
    } NAMES[] = {
        {std::string(251, 'a') + ".wav", "TMP" + std::string(248, 'a') + ".wav"},
        // Whole letters, of two bytes and of four.
        {QString(125, QChar(0x44F)).toStdString() + ".flac",
         "TMP" + QString(123, QChar(0x44F)).toStdString() + ".flac"},
        {QString("🎉").repeated(63).toStdString(), "TMP" + QString("🎉").repeated(63).toStdString()},
        {'.' + std::string(254, 'a'), "TMP." + std::string(251, 'a')},
    };
    for (const auto &[Sent, Kept] : NAMES) {
        EXPECT_EQ(mReceiver.TakePacket(Header(Sent, 1, "1"), "TMP"), eFileReceived) << Sent;
        EXPECT_EQ(Files(), QStringList(QString::fromStdString(Kept)));
        // Each round expects exactly one file in the listing, so the previous one has to go.
        QFile::remove(mReceiver.Path());
    }
}

TEST_F(cUploadReceiverTest, ThePeerChoosesANameAndNoFolder)
{
    // Everything up to the last slash or backslash is dropped, whatever the platform's own
    // separator is.
    for (const char *Name : {"x", "../x", "/etc/x", "a/b/x", "..\\x", "C:\\x"}) {
        EXPECT_EQ(mReceiver.TakePacket(Header(Name, 1, "1"), "TMP"), eFileReceived) << Name;
        EXPECT_EQ(Files(), QStringList("TMPx")) << Name;
        EXPECT_EQ(mReceiver.Path(), mParent.filePath("Folder/TMPx"));
        QFile::remove(mReceiver.Path());
    }
    ExpectErrorTrace("Bad file name");
    // After the folders are cut off, these leave nothing, "." or "..", none of which can name a
    // file.
    for (const char *Name : {"", ".", "..", "a/", "a/..", "..\\"})
        EXPECT_EQ(mReceiver.TakePacket(Header(Name, 1, "1")), eFileFailed) << Name;
    EXPECT_EQ(Files(), QStringList());
}

TEST_F(cUploadReceiverTest, RefusesWhatIsNoHeader)
{
    ExpectErrorTrace("Bad file header");
    // The first two bytes are the header length. 8 leaves no place for a name's closing zero, and
    // 9 has an "x" where the zero belongs. For the name "x" the true length is 10 in a packet of
    // 11 bytes: an error of 2 claims 12, and an error of -1 puts the closing zero just outside the
    // header.
    const std::pair<const char *, cZuNetMessage> Cases[] = {
        {"one byte", Body("x")},
        {"no name", Body(std::string("\0\x08\0\1\0\0\0\0", 8))},
        {"no end of the name", Body(std::string("\0\x09\0\1\0\0\0\0x", 9))},
        {"a header longer than the packet", Header("x", 1, "1", 1, 2)},
        {"the end of the name behind the header", Header("x", 1, "1", 1, -1)},
        {"no packets", Header("x", 1, "1", 0)},
    };
    for (const auto &[Name, Message] : Cases)
        EXPECT_EQ(mReceiver.TakePacket(Message), eFileFailed) << Name;
    EXPECT_EQ(Files(), QStringList());
}

TEST_F(cUploadReceiverTest, PacketsThatOutliveTheirConnectionBeginNothing)
{
    cZuNetMessage LateHeader = Header("late", 4, "ab", 2);
    LateHeader.mConnectionId = INVALID_CONNECTION;
    EXPECT_EQ(mReceiver.TakePacket(Body("ab", INVALID_CONNECTION)), ePacketRefused);
    EXPECT_EQ(mReceiver.TakePacket(LateHeader), ePacketRefused);

    EXPECT_EQ(mReceiver.TakePacket(Header("x", 4, "ab", 2)), ePacketTaken);
    // Even a packet declared to be a header is refused without a valid connection, and the refusal
    // must not disturb the running transfer, which the next packet completes.
    EXPECT_EQ(mReceiver.TakePacket(LateHeader, {}, true), ePacketRefused);
    EXPECT_EQ(mReceiver.TakePacket(Body("cd")), eFileReceived);
    EXPECT_EQ(Files(), QStringList("x"));
}

TEST_F(cUploadReceiverTest, NothingStaysOfAFileThatDoesNotEnd)
{
    // Every case starts with 1 of 21 bytes received and one packet outstanding, and must end the
    // transfer by itself.
    const std::pair<const char *, std::function<bool()>> Cases[] = {
        {"cancelled", [this] { return mReceiver.TakePacket(Body("")) == eFileFailed; }},
        {"too short",
         [this] {
             ExpectErrorTrace("Could not write file");
             return mReceiver.TakePacket(Body("b")) == eFileFailed;
         }},
        {"disk full",
         [this] {
             // These 20 bytes would complete the file exactly, so its length can't be the cause of
             // the failure.
             const cFullDisk Disk(10);
             return mReceiver.TakePacket(Body(std::string(20, 'b'))) == eFileFailed;
         }},
        {"others filled the disk",
         [this] {
             ExpectErrorTrace("No room for file");
             // One byte less than the 20 still to come. The room is therefore checked again during
             // the transfer, not just at its header.
             mRoom = 19;
             const bool HasFailed = mReceiver.TakePacket(Body("b")) == eFileFailed;
             mRoom = 1000;
             return HasFailed;
         }},
        {"connection ended", [this] { return mReceiver.ConnectionTerminated(CONNECTION); }},
        {"sender silent",
         [this] {
             // TIME_LIMIT - 1 ticks without a packet are tolerated; the next one gives up.
             for (int i = 1; i < cZuNetFileTransfer::TIME_LIMIT; ++i)
                 EXPECT_FALSE(mReceiver.ActionTick());
             return mReceiver.ActionTick();
         }},
    };
    for (const auto &[Name, End] : Cases) {
        EXPECT_EQ(mReceiver.TakePacket(Header("x", 21, "a", 2)), ePacketTaken) << Name;
        EXPECT_TRUE(End()) << Name;
        EXPECT_FALSE(mReceiver.IsReceiving()) << Name;
        EXPECT_EQ(Files(), QStringList()) << Name;
    }
}

TEST_F(cUploadReceiverTest, OneSenderAtATime)
{
    EXPECT_EQ(mReceiver.TakePacket(Header("first", 2, "a", 2)), ePacketTaken);
    EXPECT_EQ(mReceiver.TakePacket(Body("x", CONNECTION + 1)), ePacketRefused);
    // An empty packet cancels a transfer, but only when the handle matches as well as the
    // connection.
    EXPECT_EQ(mReceiver.TakePacket(Body("", CONNECTION, HANDLE + 1)), ePacketRefused) << "cancels nobody else's";
    EXPECT_FALSE(mReceiver.ConnectionTerminated(CONNECTION + 1));
    EXPECT_EQ(mReceiver.TakePacket(Body("b")), eFileReceived);
    EXPECT_EQ(Content("first"), "ab");

    mReceiver.TakePacket(Header("second", 2, "a", 2));
    // A header from another handle on the same connection replaces the unfinished transfer.
    // "second" must leave no file behind, as the last listing shows.
    cZuNetMessage Third = Header("third", 1, "c");
    Third.mSource = HANDLE + 1;
    EXPECT_EQ(mReceiver.TakePacket(Third), eFileReceived) << "the same peer starts again";
    mReceiver.TakePacket(Header("second", 2, "a", 2));
    // This comes from the same handle as the running transfer and would pass for its next body
    // packet. The last argument makes it a header.
    EXPECT_EQ(mReceiver.TakePacket(Header("fourth", 1, "d"), {}, true), eFileReceived) << "known to be a header";
    EXPECT_EQ(Files(), QStringList({"first", "fourth", "third"}));
}

} // namespace
