#pragma once

#include "base/Types.h"

#include <span>
#include <vector>

/// Frames, one behind the other. It keeps its memory, so that it costs nothing to fill it again.
class cFrameBuffer {
public:
    /// Room for that many more bytes, which the caller fills.
    UBYTE *Append(std::size_t Size)
    {
        if (mBytes.size() < mSize + Size)
            mBytes.resize(2 * (mSize + Size));
        mSize += Size;
        return mBytes.data() + mSize - Size;
    }
    void Append(std::span<const UBYTE> Frames) { std::copy(Frames.begin(), Frames.end(), Append(Frames.size())); }

    std::span<const UBYTE> Bytes() const { return {mBytes.data(), mSize}; }
    bool IsEmpty() const { return mSize == 0; }
    void Clear() { mSize = 0; }

private:
    std::vector<UBYTE> mBytes;
    std::size_t mSize = 0;
};
