#include "ZuNetMessage.h"

#include "base/Trace.h"

#include <algorithm>
#include <cstring>
#include <limits>

cZuNetMessage::cZuNetMessage(UWORD Length)
{
    SetLength(Length);
}

cZuNetMessage::cZuNetMessage(const cZuNetMessage &Other)
{
    *this = Other;
}

cZuNetMessage &cZuNetMessage::operator=(const cZuNetMessage &Other)
{
    if (this == &Other)
        return *this;
    mConnectionId = Other.mConnectionId;
    mDestination = Other.mDestination;
    mSource = Other.mSource;
    mMethod = Other.mMethod;
    SetLength(Other.mLength);
    std::copy_n(Other.mData.get(), mLength, mData.get());
    return *this;
}

void cZuNetMessage::Grow(UWORD Capacity)
{
    mData.reset(new UBYTE[Capacity]);
    mCapacity = Capacity;
}

void cZuNetMessage::SetSize(std::size_t Size)
{
    const bool Fits = Size <= std::numeric_limits<UWORD>::max();
    if (!Fits)
        ERR_TRACE("Too much for a message: Size: %zu, Method: %d", Size, mMethod);
    SetLength(Fits ? UWORD(Size) : 0);
}

void cZuNetMessage::SetDataBufferString(const char *Text, int Offset)
{
    SetBytes(Text, std::strlen(Text) + 1, Offset);
}

void cZuNetMessage::SetDataBufferQString(const QString &Text, int Offset)
{
    const QByteArray Bytes = Text.toUtf8();
    SetBytes(Bytes.constData(), std::size_t(Bytes.size()) + 1, Offset);
}

const char *cZuNetMessage::GetDataBufferString(int Offset) const
{
    if (!Fits(Offset, 1, mLength) || !std::memchr(&mData[std::size_t(Offset)], 0, std::size_t(mLength - Offset))) {
        TraceOutside("read", Offset, 1);
        return "";
    }
    return reinterpret_cast<const char *>(&mData[std::size_t(Offset)]);
}

int cZuNetMessage::GetQStringLength(const QString &Text)
{
    return Text.toUtf8().size() + 1;
}

void cZuNetMessage::SetBytes(const char *Bytes, std::size_t Size, int Offset)
{
    if (Fits(Offset, Size, mCapacity))
        std::memcpy(&mData[std::size_t(Offset)], Bytes, Size);
    else
        TraceOutside("write", Offset, Size);
}

void cZuNetMessage::TraceOutside(const char *What, int Offset, std::size_t Size) const
{
    ERR_TRACE("Message %s outside its data: Offset: %d, Size: %zu, Length: %d, "
              "Capacity: %d, Method: %d",
              What, Offset, Size, mLength, mCapacity, mMethod);
}
