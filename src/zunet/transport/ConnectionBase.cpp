#include "ConnectionBase.h"

#include "Trace.h"

#include <algorithm>

namespace {

constexpr UBYTE OBJECT_START = 0xF0;
constexpr UBYTE OBJECT_END = 0xF7;
constexpr UBYTE UTIL_START = 0xE0;
constexpr UBYTE UTIL_END = 0xE7;

/// Everything before the data, the start byte included.
constexpr std::size_t OBJECT_HEADER_SIZE = 11;
constexpr std::size_t UTIL_HEADER_SIZE = 3;

UWORD WordAt(const UBYTE *Data)
{
    return UWORD((Data[0] << 8) | Data[1]);
}

UBYTE *Grow(std::vector<UBYTE> &Bytes, std::size_t Size)
{
    const std::size_t Start = Bytes.size();
    Bytes.resize(Start + Size);
    return Bytes.data() + Start;
}

} // namespace

void cConnectionBase::PackageMessage(const cZuNetMessage &Message, std::vector<UBYTE> &Frames)
{
    const std::size_t Size = OBJECT_HEADER_SIZE + Message.mLength + 1;
    cFieldWriter Writer(Grow(Frames, Size), Size);
    Writer.Field(OBJECT_START);
    Writer.Field(Message.mConnectionId);
    Writer.Field(Message.mDestination);
    Writer.Field(Message.mSource);
    Writer.Field(Message.mMethod);
    Writer.Field(Message.mLength);
    Writer.Bytes(Message.mData.get(), Message.mLength);
    Writer.Field(OBJECT_END);
}

void cConnectionBase::PackageMessage(const UBYTE *Payload, UWORD Length, std::vector<UBYTE> &Frames)
{
    const std::size_t Size = UTIL_HEADER_SIZE + Length + 1;
    cFieldWriter Writer(Grow(Frames, Size), Size);
    Writer.Field(UTIL_START);
    Writer.Field(Length);
    Writer.Bytes(Payload, Length);
    Writer.Field(UTIL_END);
}

std::size_t cConnectionBase::FrameSize(const UBYTE *Data, std::size_t Count)
{
    const std::size_t HeaderSize = Count && Data[0] == OBJECT_START ? OBJECT_HEADER_SIZE : UTIL_HEADER_SIZE;
    return Count < HeaderSize ? 0 : HeaderSize + WordAt(Data + HeaderSize - 2) + 1;
}

void cConnectionBase::MessageReceived(const UBYTE *Data, std::size_t Count)
{
    const UBYTE *const End = Data + Count;
    while (Data != End) {
        if (!mPartialFrame.empty()) {
            // One byte at a time until the size is known, then all that is missing.
            const std::size_t Size = FrameSize(mPartialFrame.data(), mPartialFrame.size());
            const std::size_t Missing = Size ? Size - mPartialFrame.size() : 1;
            const std::size_t Taken = std::min(Missing, std::size_t(End - Data));
            mPartialFrame.insert(mPartialFrame.end(), Data, Data + Taken);
            Data += Taken;
            if (Size && Taken == Missing) {
                Data -= Size - TakeFrame(mPartialFrame.data(), Size);
                mPartialFrame.clear();
            }
            continue;
        }
        const UBYTE *Start =
            std::find_if(Data, End, [](UBYTE Byte) { return Byte == OBJECT_START || Byte == UTIL_START; });
        mBytesDiscarded += ULONG(Start - Data);
        Data = Start;
        const std::size_t Size = FrameSize(Data, std::size_t(End - Data));
        if (Size && Size <= std::size_t(End - Data)) {
            Data += TakeFrame(Data, Size);
        } else {
            mPartialFrame.assign(Data, End);
            return;
        }
    }
}

/// Returns the bytes that are done with: without its end byte a frame is
/// dropped, and that byte may begin the next.
std::size_t cConnectionBase::TakeFrame(const UBYTE *Frame, std::size_t Size)
{
    if (Frame[0] == OBJECT_START) {
        if (Frame[Size - 1] != OBJECT_END) {
            ERR_TRACE("ERROR - Invalid ZuNetMessage Data Packet! - No message "
                      "delimiter mConnectionId = %d",
                      mConnectionId);
            return Size - 1;
        }
        mReceivedMessage.mConnectionId = WordAt(Frame + 1);
        mReceivedMessage.mDestination = WordAt(Frame + 3);
        mReceivedMessage.mSource = WordAt(Frame + 5);
        mReceivedMessage.mMethod = WordAt(Frame + 7);
        const UWORD Length = mReceivedMessage.SetLength(WordAt(Frame + 9));
        std::copy_n(Frame + OBJECT_HEADER_SIZE, Length, mReceivedMessage.mData.get());
        ++mMessagesReceived;
        ZuNetMessageReceived(mReceivedMessage);
        return Size;
    }
    if (Frame[Size - 1] != UTIL_END) {
        ERR_TRACE("ERROR - Invalid Util Data Packet! - No message delimiter, "
                  "mConnectionId = %d",
                  mConnectionId);
        return Size - 1;
    }
    UtilMessageReceived(Frame + UTIL_HEADER_SIZE, UWORD(Size - UTIL_HEADER_SIZE - 1));
    return Size;
}
