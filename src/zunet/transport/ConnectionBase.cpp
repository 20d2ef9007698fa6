#include "ConnectionBase.h"

#include "base/Trace.h"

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

/// The size of the frame that begins there; 0 while too little of it is there to tell.
std::size_t FrameSize(std::span<const UBYTE> Bytes)
{
    const std::size_t HeaderSize = !Bytes.empty() && Bytes[0] == OBJECT_START ? OBJECT_HEADER_SIZE : UTIL_HEADER_SIZE;
    return Bytes.size() < HeaderSize ? 0 : HeaderSize + WordAt(&Bytes[HeaderSize - 2]) + 1;
}

/// The size of all whole object frames that begin there, one behind the other.
std::size_t ObjectFramesSize(std::span<const UBYTE> Bytes, ULONG &Count)
{
    std::size_t Size = 0;
    while (Bytes.size() - Size >= OBJECT_HEADER_SIZE && Bytes[Size] == OBJECT_START) {
        const std::size_t End = Size + OBJECT_HEADER_SIZE + WordAt(&Bytes[Size + OBJECT_HEADER_SIZE - 2]);
        if (End >= Bytes.size() || Bytes[End] != OBJECT_END)
            break;
        Size = End + 1;
        ++Count;
    }
    return Size;
}

} // namespace

void cConnectionBase::PackageMessage(const cZuNetMessage &Message, cFrameBuffer &Frames)
{
    const std::size_t Size = OBJECT_HEADER_SIZE + Message.mLength + 1;
    cFieldWriter Writer(Frames.Append(Size), Size);
    Writer.Field(OBJECT_START);
    Writer.Field(Message.mConnectionId);
    Writer.Field(Message.mDestination);
    Writer.Field(Message.mSource);
    Writer.Field(Message.mMethod);
    Writer.Field(Message.mLength);
    Writer.Bytes(Message.mData.get(), Message.mLength);
    Writer.Field(OBJECT_END);
}

void cConnectionBase::PackageMessage(std::span<const UBYTE> Payload, cFrameBuffer &Frames)
{
    const std::size_t Size = UTIL_HEADER_SIZE + Payload.size() + 1;
    cFieldWriter Writer(Frames.Append(Size), Size);
    Writer.Field(UTIL_START);
    Writer.Field(UWORD(Payload.size()));
    Writer.Bytes(Payload.data(), Payload.size());
    Writer.Field(UTIL_END);
}

bool cConnectionBase::UnpackMessage(std::span<const UBYTE> &Frames, cZuNetMessage &Message)
{
    if (Frames.empty())
        return false;
    Message.mConnectionId = WordAt(&Frames[1]);
    Message.mDestination = WordAt(&Frames[3]);
    Message.mSource = WordAt(&Frames[5]);
    Message.mMethod = WordAt(&Frames[7]);
    const UWORD Length = Message.SetLength(WordAt(&Frames[9]));
    std::copy_n(&Frames[OBJECT_HEADER_SIZE], Length, Message.mData.get());
    Frames = Frames.subspan(OBJECT_HEADER_SIZE + Length + 1);
    return true;
}

void cConnectionBase::MessageReceived(std::span<const UBYTE> Bytes)
{
    while (!Bytes.empty()) {
        if (!mPartialFrame.empty()) {
            // One byte at a time until the size is known, then all that is missing.
            const std::size_t Size = FrameSize(mPartialFrame);
            const std::size_t Missing = Size ? Size - mPartialFrame.size() : 1;
            const std::size_t Taken = std::min(Missing, Bytes.size());
            mPartialFrame.insert(mPartialFrame.end(), Bytes.begin(), Bytes.begin() + std::ptrdiff_t(Taken));
            if (Size && Taken == Missing) {
                Bytes = Bytes.subspan(Taken - (Size - TakeFrame(mPartialFrame)));
                mPartialFrame.clear();
            } else {
                Bytes = Bytes.subspan(Taken);
            }
            continue;
        }
        if (const std::size_t Size = ObjectFramesSize(Bytes, mMessagesReceived)) {
            ObjectFramesReceived(Bytes.first(Size));
            Bytes = Bytes.subspan(Size);
            continue;
        }
        const auto Start =
            std::ranges::find_if(Bytes, [](UBYTE Byte) { return Byte == OBJECT_START || Byte == UTIL_START; });
        mBytesDiscarded += ULONG(Start - Bytes.begin());
        Bytes = Bytes.subspan(std::size_t(Start - Bytes.begin()));
        const std::size_t Size = FrameSize(Bytes);
        if (Size && Size <= Bytes.size()) {
            Bytes = Bytes.subspan(TakeFrame(Bytes.first(Size)));
        } else {
            mPartialFrame.assign(Bytes.begin(), Bytes.end());
            return;
        }
    }
}

/// Returns the bytes that are done with: without its end byte a frame is dropped, and that byte may begin the next.
std::size_t cConnectionBase::TakeFrame(std::span<const UBYTE> Frame)
{
    if (Frame.front() == OBJECT_START) {
        if (Frame.back() != OBJECT_END) {
            ERR_TRACE("ERROR - Invalid ZuNetMessage Data Packet! - No message delimiter mConnectionId = %d",
                      mConnectionId);
            return Frame.size() - 1;
        }
        ++mMessagesReceived;
        ObjectFramesReceived(Frame);
    } else {
        if (Frame.back() != UTIL_END) {
            ERR_TRACE("ERROR - Invalid Util Data Packet! - No message delimiter, mConnectionId = %d", mConnectionId);
            return Frame.size() - 1;
        }
        UtilMessageReceived(Frame.subspan(UTIL_HEADER_SIZE, Frame.size() - UTIL_HEADER_SIZE - 1));
    }
    return Frame.size();
}
