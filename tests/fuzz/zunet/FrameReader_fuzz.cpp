// Whatever bytes come, in pieces of whatever size, the reader finds the same frames.

#include "zunet/transport/ConnectionBase.h"

#include <QtGlobal>

#include <algorithm>
#include <cstdlib>

namespace {

// Puts frames and util payloads into one list, so that a difference in their order shows too.
class cReader : public cConnectionBase {
public:
    cReader() : cConnectionBase(1) { }

    /// All frames.
    std::vector<UBYTE> mRead;

protected:
    void ObjectFramesReceived(std::span<const UBYTE> Frames) override
    {
        mRead.insert(mRead.end(), Frames.begin(), Frames.end());
    }
    void UtilMessageReceived(std::span<const UBYTE> Payload) override
    {
        // Marks the start of a payload, so that even an empty one leaves a trace.
        mRead.push_back(0);
        mRead.insert(mRead.end(), Payload.begin(), Payload.end());
    }
};

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size)
{
    qInstallMessageHandler([](QtMsgType, const QMessageLogContext &, const QString &) {});
    if (Size == 0)
        return 0;
    // The first byte gives pieces of 1 to 256 bytes and remains part of the data. The sum is wider
    // than a byte, so 0xFF gives 256 and not 0, with which the loop would never end.
    const std::size_t PieceSize = *Data + 1u;
    cReader Whole, InPieces;
    Whole.MessageReceived({Data, Size});
    for (std::size_t Start = 0; Start < Size; Start += PieceSize)
        InPieces.MessageReceived({Data + Start, std::min(PieceSize, Size - Start)});
    if (Whole.mRead != InPieces.mRead || Whole.GetBytesDiscarded() != InPieces.GetBytesDiscarded())
        abort();
    return 0;
}
