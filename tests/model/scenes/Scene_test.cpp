/*
 * Writes out scenes byte by byte and checks that headers, recall filters and data keep their form
 * in messages and files. A scene file is a version, the header, the filters and the data, with end
 * marks that show whether reading stayed in step. The helpers turn messages and records into byte
 * arrays and back, so the tests can compare whole layouts or damage single places. Scene data is a
 * chain of records, each with a two-byte length, a name that ends with a zero, and the status.
 * Rescan derives flags of the header from the data and the filters.
 */
#include "ErrorTraces.h"

#include "model/mixer/MixerConfiguration.h"
#include "model/scenes/Scene.h"
#include "zunet/objects/ZuNetMessage.h"

#include <gtest/gtest.h>
#include <QBuffer>

namespace {

QByteArray Zeros(int Count)
{
    return QByteArray(Count, 0);
}

std::vector<UBYTE> BytesOf(const QByteArray &Bytes)
{
    return {Bytes.begin(), Bytes.end()};
}

cZuNetMessage MessageOf(const QByteArray &Bytes)
{
    cZuNetMessage Message(UWORD(Bytes.size()));
    std::copy(Bytes.begin(), Bytes.end(), Message.mData.get());
    return Message;
}

QByteArray DataOf(const cZuNetMessage &Message)
{
    // Passes the length along, because the data contains zeros that would end a plain string.
    return {reinterpret_cast<const char *>(Message.mData.get()), Message.mLength};
}

template <class tRecord>
QByteArray FileOf(const tRecord &Record)
{
    QBuffer Device;
    Device.open(QIODevice::WriteOnly);
    EXPECT_TRUE(Device << Record);
    return Device.data();
}

template <class tRecord>
bool Read(const QByteArray &Bytes, tRecord &Record)
{
    QBuffer Device;
    Device.setData(Bytes);
    Device.open(QIODevice::ReadOnly);
    return Device >> Record;
}

cSceneHeader Header(const char *Name, const char *Comment)
{
    cSceneHeader Header;
    Header.mName = Name;
    Header.mComment = Comment;
    return Header;
}

/// Name and comment of a header in a file: "Hall" and "Ball".
QByteArray Texts()
{
    // The fields are 20 and 300 bytes in a file, 320 together. In messages each is one byte
    // longer, which leaves room for a closing zero.
    return "Hall" + Zeros(16) + "Ball" + Zeros(296);
}

/// One record of an object "A" with the status 7, 8 and one of "Custom IP Send" without status.
const QByteArray BODY("\0\4A\0\7\x8\0\xF"
                      "Custom IP Send\0",
                      23);

TEST(SceneHeader, HasFixedFieldsInMessagesAndFiles)
{
    cSceneHeader Scene = Header("Hall", "Ball");
    Scene.mIsLocked = true;
    Scene.mHasTrackPlayback = true;
    // The order is locked, has data, any filters set, all filters set, embedded recall, track
    // playback and external control. The two filter flags are 1 by default.
    const QByteArray Flags("\1\0\1\1\0\1\0", 7);

    cZuNetMessage Message;
    Scene.CreateZuNetMessage(Message);
    EXPECT_EQ(DataOf(Message), "Hall" + Zeros(17) + "Ball" + Zeros(297) + Flags);
    EXPECT_EQ(FileOf(Scene), '\2' + Texts() + Flags + ';');

    cSceneHeader FromMessage;
    EXPECT_TRUE(FromMessage.UnpackZuNetMessage(Message));
    EXPECT_TRUE(FromMessage == Scene);
    cSceneHeader FromFile;
    EXPECT_TRUE(Read(FileOf(Scene), FromFile));
    EXPECT_TRUE(FromFile == Scene);
    EXPECT_EQ(FileOf(cSceneHeader()), '\2' + Zeros(320) + QByteArray("\0\0\1\1\0\0\0;", 8));
}

TEST(SceneHeader, CutsTextsBeforeTheLetterThatDoesNotFit)
{
    // 17 digits and one euro sign of 3 bytes fill the 20 bytes of the name exactly, so the second
    // sign is dropped. In the file there is then no zero between name and comment.
    const cSceneHeader Long = Header("12345678901234567\xE2\x82\xAC\xE2\x82\xAC", "");
    ExpectErrorTrace("Unexpected SceneHeader Data length: 3");
    const QByteArray File = FileOf(Long);
    EXPECT_EQ(File.size(), 329);
    EXPECT_EQ(File.mid(1, 21), "12345678901234567\xE2\x82\xAC" + Zeros(1));

    cZuNetMessage Message;
    // 19 digits leave one byte, but the last letter needs two. It is cut whole, and the field is
    // filled up with zeros.
    Header("1234567890123456789\xC3\xA9", "").CreateZuNetMessage(Message);
    EXPECT_EQ(DataOf(Message).left(21), "1234567890123456789" + Zeros(2));
}

TEST(SceneHeader, TakesOnlyTheFirstFlagsOfOtherUnits)
{
    const QByteArray Message = "Hall" + Zeros(17) + "Ball" + Zeros(297) + QByteArray("\1\1\0\1\1\1\1", 7);
    cSceneHeader Scene;
    EXPECT_TRUE(Scene.UnpackZuNetMessageLimited(MessageOf(Message)));
    cSceneHeader Expected = Header("Hall", "Ball");
    Expected.mIsLocked = true;
    // The bytes behind the third flag are 1 here but must have no effect: the recall, playback and
    // control flags stay false, and mAreAllFiltersSet ends up false as well.
    Expected.mHasData = true;
    Expected.mAreAnyFiltersSet = false;
    Expected.mAreAllFiltersSet = false;
    EXPECT_TRUE(Scene == Expected);

    EXPECT_FALSE(Scene.UnpackZuNetMessage(MessageOf(Message.left(328))));
    // Texts of 21 + 301 bytes and two flags make 324, one flag too few even for the limited form.
    // The comparison below shows that a refused message leaves the header as it was.
    EXPECT_FALSE(Scene.UnpackZuNetMessageLimited(MessageOf(Message.left(324))));
    EXPECT_TRUE(Scene == Expected);
}

TEST(SceneHeader, ReadsTheFirstVersionWithItsFourFlags)
{
    cSceneHeader Scene;
    // Set beforehand because the first version has no byte for it; reading must leave it alone.
    // mAreAllFiltersSet keeps its default in the same way, and the fourth flag is embedded recall
    // here.
    Scene.mHasTrackPlayback = true;
    EXPECT_TRUE(Read('\1' + Texts() + QByteArray("\1\1\0\1;", 5), Scene));
    cSceneHeader Expected = Header("Hall", "Ball");
    Expected.mIsLocked = true;
    Expected.mHasData = true;
    Expected.mAreAnyFiltersSet = false;
    Expected.mHasEmbeddedRecall = true;
    Expected.mHasTrackPlayback = true;
    EXPECT_TRUE(Scene == Expected);
}

TEST(SceneData, TravelsInPiecesOf35000Bytes)
{
    const struct {
        // Even empty data takes one message, with no bytes in it, while 70000 bytes take two and
        // no empty one behind them.
        ULONG mLength;
        std::vector<UWORD> mPieces;
    } CASES[] = {{0, {0}}, {1, {1}}, {70000, {35000, 35000}}, {70001, {35000, 35000, 1}}};
    for (const auto &[Length, Pieces] : CASES) {
        SCOPED_TRACE(Length);
        cSceneData Sent;
        // The pattern repeats after 256 bytes, and 35000 is no multiple of that, so a piece put in
        // the wrong place would be noticed.
        for (ULONG i = 0; i < Length; ++i)
            Sent.mBytes.push_back(UBYTE(i * 7));
        cSceneData Received;
        // The receiver must know the whole length before the first piece arrives.
        EXPECT_TRUE(Received.SetLength(Length));
        ULONG SentBytes = 0;
        ULONG ReceivedBytes = 0;
        for (const UWORD Piece : Pieces) {
            cZuNetMessage Message;
            // Advances SentBytes by the size of the piece, so the next call goes on from there.
            // UnpackZuNetMessage does the same with ReceivedBytes.
            Sent.CreateZuNetMessage(Message, SentBytes);
            EXPECT_EQ(Message.mLength, Piece);
            Received.UnpackZuNetMessage(Message, ReceivedBytes);
            EXPECT_EQ(ReceivedBytes, SentBytes);
        }
        EXPECT_EQ(SentBytes, Length);
        EXPECT_EQ(Received.mBytes, Sent.mBytes);

        // Once the data is complete, a further piece is ignored and neither the count nor the
        // bytes change.
        Received.UnpackZuNetMessage(MessageOf("More"), ReceivedBytes);
        EXPECT_EQ(ReceivedBytes, Length);
        EXPECT_EQ(Received.mBytes, Sent.mBytes);
    }
}

TEST(SceneData, FindsTheRecordsOfItsObjects)
{
    cSceneData Data;
    ULONG Offset = 5;
    EXPECT_FALSE(Data.FindObjectInScene("A", Offset));
    EXPECT_EQ(Offset, 0u);

    Data.mBytes = BytesOf(BODY);
    // The first record takes 2 + 4 = 6 bytes, so the second starts at 6. It has 2 + 15 bytes and
    // ends at 23.
    EXPECT_TRUE(Data.FindObjectInScene("Custom IP Send", Offset));
    EXPECT_EQ(Offset, 6u);
    // The beginning of a name is no match; the search runs to the end of the data and leaves the
    // offset there.
    EXPECT_FALSE(Data.FindObjectInScene("Custom", Offset));
    EXPECT_EQ(Offset, 23u);

    const auto Object = Data.GetObject(0);
    ASSERT_TRUE(Object);
    EXPECT_EQ(Object->mName, "A");
    EXPECT_EQ(std::vector<UBYTE>(Object->mStatus.begin(), Object->mStatus.end()), std::vector<UBYTE>({7, 8}));
    EXPECT_EQ(Object->mEnd, 6u);
}

TEST(SceneData, EndsAtTheFirstDamagedRecord)
{
    // The damage is put behind the 23 good bytes. The third record claims 5 bytes where 4 are
    // left, and its name is the one searched for, so it must be refused before names are compared.
    // In the fourth the zeros lie outside the 2 bytes that it claims. The last has a valid length
    // of 65 but a longer name than is allowed.
    const struct {
        const char *mCase;
        QByteArray mRecord;
    } CASES[] = {
        {"half a length", Zeros(1)},
        {"no content", Zeros(2)},
        {"a record that goes on behind the data", QByteArray("\0\5B\0\1\1", 6)},
        {"a name without an end", QByteArray("\0\2BB\0\0", 6)},
        {"a name of 64 letters", QByteArray("\0\x41", 2) + QByteArray(64, 'B') + Zeros(1)},
    };
    ExpectErrorTrace("Damaged record in scene data, Offset: 23");
    for (const auto &[Case, Record] : CASES) {
        SCOPED_TRACE(Case);
        cSceneData Data;
        Data.mBytes = BytesOf(BODY + Record);
        ULONG Offset = 0;
        EXPECT_FALSE(Data.FindObjectInScene("B", Offset));
        EXPECT_EQ(Offset, 23u);
    }
}

TEST(Scene, ItsHeaderTellsWhatItHolds)
{
    cMixerConfiguration Configuration(64, 64);
    cUnitScene Scene;
    Scene.mHeader.mIsLocked = true;
    // Returns whether the header has changed. Without data the defaults are already right, and the
    // lock, which says nothing about the content, is left alone.
    EXPECT_FALSE(Scene.Rescan(Configuration));

    Scene.mData.mBytes = BytesOf(BODY);
    // One filter switched off is enough to clear mAreAllFiltersSet, while mAreAnyFiltersSet stays
    // true.
    Scene.mRecallFilters.mInputs[3][sInputSceneSafeRecallFilter::eLevel] = false;
    cSceneHeader Expected;
    Expected.mIsLocked = true;
    Expected.mHasData = true;
    Expected.mAreAllFiltersSet = false;
    Expected.mHasExternalControl = true;
    EXPECT_TRUE(Scene.Rescan(Configuration));
    EXPECT_TRUE(Scene.mHeader == Expected);
    EXPECT_FALSE(Scene.Rescan(Configuration));

    // Lengths include the closing zero: 21 + 1 = 0x16 and 16 + 1 = 0x11. With the two length
    // fields that makes 43 bytes.
    const QByteArray Others("\0\x16"
                            "Embedded Scene Recall\0\0\x11"
                            "Playback Manager\0",
                            43);
    Scene.mData.mBytes = BytesOf(Others);
    Expected.mHasExternalControl = false;
    Expected.mHasEmbeddedRecall = true;
    Expected.mHasTrackPlayback = true;
    EXPECT_TRUE(Scene.Rescan(Configuration));
    EXPECT_TRUE(Scene.mHeader == Expected);
}

/// A scene file, written out: scene, header, filters, data.
const QByteArray HEADER_PART = "\1\2" + Texts() + QByteArray("\0\1\1\1\0\0\1;", 8);
// Version 3, then one byte for each filter, of which the last is off, and the end mark 0xBA.
const QByteArray FILTER_PART = '\3' + QByteArray(33138, 1) + QByteArray("\0\xBA", 2);
// Version 1, the length 0x17 = 23 in four bytes with the high byte first, the records, and the end
// mark 'I'.
const QByteArray DATA_PART = QByteArray("\1\0\0\0\x17", 5) + BODY + 'I';

cUnitScene SceneOfTheFile()
{
    cUnitScene Scene;
    Scene.mHeader = Header("Hall", "Ball");
    Scene.mHeader.mHasData = true;
    Scene.mHeader.mHasExternalControl = true;
    // The last filter in the file, so a field that is missing or out of order would move its 0.
    // The header still says that all filters are set, as writing and reading don't rescan.
    Scene.mRecallFilters.mExpanderControl[63] = false;
    Scene.mData.mBytes = BytesOf(BODY);
    return Scene;
}

TEST(Scene, IsAFileOfHeaderFiltersAndData)
{
    const QByteArray File = HEADER_PART + FILTER_PART + DATA_PART;
    EXPECT_EQ(FileOf(SceneOfTheFile()), File);

    cUnitScene Scene;
    EXPECT_TRUE(Read(File, Scene));
    EXPECT_EQ(FileOf(Scene), File);

    cUnitScene Empty;
    EXPECT_EQ(FileOf(Empty).right(6), QByteArray("\1\0\0\0\0I", 6));
}

TEST(Scene, HasNoDataWhenItsFileIsDamaged)
{
    // 0x00061A81 is 400001. The bytes and the end mark are all there, so the length alone is the
    // reason to refuse it.
    const QByteArray TooLong = QByteArray("\1\0\x6\x1A\x81", 5) + QByteArray(400001, 0) + 'I';
    // Ordered by how far reading gets. Where a file ends early, the next version reads as 0, which
    // explains the traces for the empty file and for the one without a data part.
    const struct {
        const char *mTrace;
        QByteArray mFile;
    } CASES[] = {
        {"Invalid Scene Version: 2", "\2" + HEADER_PART.mid(1) + FILTER_PART + DATA_PART},
        {"Invalid Scene Version: 0", ""},
        {"Invalid Scene Header Version: 3", "\1\3" + HEADER_PART.mid(2) + FILTER_PART + DATA_PART},
        {"Unexpected SceneHeader Data length", HEADER_PART.left(300)},
        {"Unknown scene safes version: 9", HEADER_PART + '\x9' + FILTER_PART.mid(1) + DATA_PART},
        {"Truncated SceneSafesOrRecallFilter", HEADER_PART + FILTER_PART.left(100)},
        {"Invalid Scene Data Version: 0", HEADER_PART + FILTER_PART},
        {"Scene data too long: 400001", HEADER_PART + FILTER_PART + TooLong},
        {"Invalid Scene SentinelData: 74, Bytes: 23", HEADER_PART + FILTER_PART + DATA_PART.chopped(1) + 'J'},
    };
    for (const auto &[Trace, File] : CASES) {
        SCOPED_TRACE(Trace);
        // Starts with data in it, so the length of 0 below shows that a failed read clears it,
        // even if it fails at the first byte.
        cUnitScene Scene = SceneOfTheFile();
        ExpectErrorTrace(Trace);
        EXPECT_FALSE(Read(File, Scene));
        EXPECT_EQ(Scene.mData.GetLength(), 0u);
    }

    cUnitScene Scene = SceneOfTheFile();
    ExpectErrorTrace("Truncated Scene Required 23 Actual 10");
    ExpectErrorTrace("Invalid Scene SentinelData: 0, Bytes: 23");
    // The data part is cut after its 5 leading bytes and 10 of the 23 that follow. The end mark is
    // then missing too and reads as 0, hence two traces.
    EXPECT_FALSE(Read(HEADER_PART + FILTER_PART + DATA_PART.left(15), Scene));
    EXPECT_EQ(Scene.mData.GetLength(), 0u);
}

TEST(Scene, IsTakenWhenOnlyItsHeadersSentinelIsWrong)
{
    cUnitScene Scene;
    ExpectErrorTrace("Unexpected SceneHeader Data sentinel: 58");
    // A ':' (58) stands where the header should end with ';'. The fields have fixed sizes, so the
    // filters and data behind it are still found, and a trace is enough.
    EXPECT_TRUE(Read(HEADER_PART.chopped(1) + ':' + FILTER_PART + DATA_PART, Scene));
    EXPECT_EQ(Scene.mHeader.mName, "Hall");
    EXPECT_EQ(Scene.mData.mBytes, BytesOf(BODY));
}

} // namespace
