/*
 * Packs the same message many times into one stream and times how fast a connection takes it apart
 * again, against copying each frame into a new buffer. No socket is involved: the stream is handed
 * to the reader in large pieces, as if they had been read from one.
 */
#include "Report.h"

#include "zunet/transport/ConnectionBase.h"

#include <cstring>

namespace {

constexpr std::size_t MESSAGES = 50000;
constexpr std::size_t READ_SIZE = 0x10000;

class cReader : public cConnectionBase {
public:
    cReader() : cConnectionBase(1) { }

protected:
    void ObjectFramesReceived(std::span<const UBYTE> Frames) override
    {
        while (UnpackMessage(Frames, mMessage))
            Keep(mMessage);
    }
    void UtilMessageReceived(std::span<const UBYTE>) override { }

private:
    cZuNetMessage mMessage;
};

} // namespace

int main()
{
    const cZuNetMessage Message(200);
    cFrameBuffer Frames;
    for (std::size_t i = 0; i < MESSAGES; ++i)
        cConnectionBase::PackageMessage(Message, Frames);
    const std::span<const UBYTE> Stream = Frames.Bytes();
    // The frames hold the same message and are equally long, so the division leaves no remainder.
    const std::size_t FrameSize = Stream.size() / MESSAGES;

    const auto Read = [&] {
        cReader Reader;
        // A piece can end in the middle of a frame, so one reader has to take the whole stream in
        // order. The last piece may be shorter.
        for (std::size_t Start = 0; Start < Stream.size(); Start += READ_SIZE)
            Reader.MessageReceived(Stream.subspan(Start, std::min(READ_SIZE, Stream.size() - Start)));
    };
    const auto Copy = [&] {
        for (std::size_t Start = 0; Start < Stream.size(); Start += FrameSize) {
            const std::unique_ptr<UBYTE[]> Buffer(new UBYTE[FrameSize]);
            std::memcpy(Buffer.get(), &Stream[Start], FrameSize);
            Keep(*Buffer.get());
        }
    };
    Compare({"Frame reader, 200-byte message", [&] { return TimeOf(Read) / MESSAGES; }},
            {"memcpy into a new buffer", [&] { return TimeOf(Copy) / MESSAGES; }}, 4);
}
