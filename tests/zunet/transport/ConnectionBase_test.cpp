/*
 * Feeds byte streams to the frame reader of cConnectionBase and compares what comes out. cReader
 * turns each message or payload into a line of text, so one list shows content and order of both
 * kinds. Each stream is read byte by byte and then cut in two at every position, since TCP keeps
 * no frame borders and a frame may arrive in pieces. The last test packs frames of the greatest
 * length and reads them back.
 */
#include "ErrorTraces.h"

#include "zunet/transport/ConnectionBase.h"

#include <gmock/gmock.h>

namespace {

using tBytes = std::vector<UBYTE>;

constexpr const char *NO_MESSAGE_END = "Invalid ZuNetMessage Data Packet! - No message delimiter mConnectionId = 3";
constexpr const char *NO_UTIL_END = "Invalid Util Data Packet! - No message delimiter, mConnectionId = 3";

/// Keeps what it reads: messages as a line of text, payloads as bytes.
class cReader : public cConnectionBase {
public:
    // The id 3 appears in the two traces above.
    cReader() : cConnectionBase(3) { }

    std::vector<std::string> mRead;

protected:
    void ObjectFramesReceived(std::span<const UBYTE> Frames) override
    {
        // One call may bring several frames. UnpackMessage moves Frames on past the message it has
        // read and gives false when none is left, which ends the loop.
        for (cZuNetMessage Message; UnpackMessage(Frames, Message);) {
            std::string Line = "message";
            for (const int Word : {Message.mConnectionId, Message.mDestination, Message.mSource, Message.mMethod})
                Line += " " + std::to_string(Word);
            Add(Line, {Message.mData.get(), Message.mLength});
        }
    }

    void UtilMessageReceived(std::span<const UBYTE> Payload) override { Add("util", Payload); }

private:
    void Add(std::string Line, std::span<const UBYTE> Data)
    {
        Line += ":";
        for (const UBYTE Byte : Data)
            Line += " " + std::to_string(Byte);
        mRead.push_back(Line);
    }
};

tBytes operator+(tBytes One, const tBytes &Other)
{
    One.insert(One.end(), Other.begin(), Other.end());
    return One;
}

// After the start byte 0xF0 come connection 1, destination 2, source 3, method 0x1000 (4096) and
// length 2, each in two bytes. The data are the end byte of a message and the start byte of a
// payload, so a reader that looks for marks instead of counting would fail.
const tBytes FADER = {0xF0, 0, 1, 0, 2, 0, 3, 0x10, 0, 0, 2, 0xF7, 0xE0, 0xF7};
const std::string FADER_READ = "message 1 2 3 4096: 247 224";
// The shortest message: 11 bytes of header and the end byte. Its 256 and 4 show which byte of a
// pair is the high one.
const tBytes EMPTY_MESSAGE = {0xF0, 1, 0, 0, 0, 0, 0, 0, 4, 0, 0, 0xF7};
const std::string EMPTY_MESSAGE_READ = "message 256 0 0 4:";
// A payload has only its length between the start byte and the data, and its own pair of marks,
// 0xE0 and 0xE7.
const tBytes KEEPALIVE = {0xE0, 0, 1, 3, 0xE7};
const std::string KEEPALIVE_READ = "util: 3";

struct sStream {
    const char *mName;
    tBytes mBytes;
    std::vector<std::string> mRead;
    // Counts the bytes skipped between frames. A frame that is dropped for its missing end byte
    // does not count.
    ULONG mDiscarded = 0;
    const char *mTrace = nullptr;
};

class cFrameReaderTest : public testing::TestWithParam<sStream> { };

TEST_P(cFrameReaderTest, ReadsTheSameWhereverTheStreamIsCut)
{
    const auto &[Name, Bytes, Expected, Discarded, Trace] = GetParam();
    if (Trace)
        ExpectErrorTrace(Trace);
    cReader ByteByByte;
    for (const UBYTE &Byte : Bytes)
        ByteByByte.MessageReceived({&Byte, 1});
    EXPECT_EQ(ByteByByte.mRead, Expected);
    EXPECT_EQ(ByteByByte.GetBytesDiscarded(), Discarded);

    // Cuts at 0 and at the full size are included, so an empty span must do no harm, be it first
    // or last.
    for (std::size_t Cut = 0; Cut <= Bytes.size(); ++Cut) {
        cReader InTwo;
        InTwo.MessageReceived(std::span(Bytes).first(Cut));
        InTwo.MessageReceived(std::span(Bytes).subspan(Cut));
        EXPECT_EQ(InTwo.mRead, Expected) << "cut at " << Cut;
        EXPECT_EQ(InTwo.GetBytesDiscarded(), Discarded) << "cut at " << Cut;
    }
}

// The byte found in place of an end byte is looked at again as a possible start. In the too short
// length, 8 is taken as the data and 9 stands where the end should be, so 9 and 0xF7 are the 2
// discarded. In the last stream, the five bytes of the first keepalive are swallowed as data, and
// reading goes on with the 0xF0 of the fader.
INSTANTIATE_TEST_SUITE_P(
    , cFrameReaderTest,
    testing::Values(
        sStream{"FramesOfBothKinds",
                FADER + KEEPALIVE + EMPTY_MESSAGE + tBytes{0xE0, 0, 0, 0xE7},
                {FADER_READ, KEEPALIVE_READ, EMPTY_MESSAGE_READ, "util:"}},
        sStream{"GarbageBetweenFrames",
                tBytes{1, 2} + FADER + tBytes{0xF7, 0xE7, 9} + KEEPALIVE,
                {FADER_READ, KEEPALIVE_READ},
                5},
        sStream{"TheNextFrameInPlaceOfTheEndByte",
                tBytes(FADER.begin(), FADER.end() - 1) + KEEPALIVE + FADER,
                {KEEPALIVE_READ, FADER_READ},
                0,
                NO_MESSAGE_END},
        sStream{"AnythingElseInPlaceOfTheEndByte", tBytes{0xE0, 0, 1, 3, 7} + FADER, {FADER_READ}, 1, NO_UTIL_END},
        sStream{"ALengthThatIsTooShort",
                tBytes{0xF0, 0, 1, 0, 2, 0, 3, 0x10, 0, 0, 1, 8, 9, 0xF7} + KEEPALIVE,
                {KEEPALIVE_READ},
                2,
                NO_MESSAGE_END},
        sStream{"ALengthThatSwallowsTheNextFrame",
                tBytes{0xE0, 0, 5} + KEEPALIVE + FADER + KEEPALIVE,
                {FADER_READ, KEEPALIVE_READ},
                0,
                NO_UTIL_END}),
    [](const auto &Info) { return std::string(Info.param.mName); });

TEST(cConnectionBaseTest, FramesCarryUpTo65535Bytes)
{
    class cLongReader : public cConnectionBase {
    public:
        cLongReader() : cConnectionBase(1) { }
        cZuNetMessage mMessage;
        tBytes mPayload;

    protected:
        void ObjectFramesReceived(std::span<const UBYTE> Frames) override { UnpackMessage(Frames, mMessage); }
        void UtilMessageReceived(std::span<const UBYTE> Payload) override
        {
            mPayload.assign(Payload.begin(), Payload.end());
        }
    } Reader;

    tBytes Data(0xFFFF);
    // 251 does not divide 256, so a lost, doubled or swapped piece of 256 bytes would change the
    // pattern.
    for (std::size_t i = 0; i < Data.size(); ++i)
        Data[i] = UBYTE(i % 251);
    cZuNetMessage Message(0xFFFF);
    std::ranges::copy(Data, Message.mData.get());
    cFrameBuffer Frames;
    // Both calls append to the same buffer. The frames take 65547 and 65539 bytes, which makes 512
    // pieces of 256 and a last one of 14.
    cConnectionBase::PackageMessage(Message, Frames);
    cConnectionBase::PackageMessage(Data, Frames);
    for (std::span<const UBYTE> Left = Frames.Bytes(); !Left.empty();
         Left = Left.subspan(std::min<std::size_t>(256, Left.size())))
        Reader.MessageReceived(Left.first(std::min<std::size_t>(256, Left.size())));

    EXPECT_EQ(tBytes(Reader.mMessage.mData.get(), Reader.mMessage.mData.get() + Reader.mMessage.mLength), Data);
    EXPECT_EQ(Reader.mPayload, Data);
}

} // namespace
