#pragma once

#include "Convert.h"
#include "Trace.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <span>
#include <string>
#include <type_traits>
#include <utility>

/// Byte forms of records. A record lists its fields once:
///
///     static void Fields(auto &Record, auto &Fields)
///     {
///         Fields.Text(Record.mName, 20);
///         Fields.Field(Record.mTrack, Record.mIsLocked);
///         Fields.template FieldAs<UBYTE>(Record.mPlayMode);
///     }
///
/// and ReadFields, WriteFields and FieldsSize read, write and measure it.
/// Integers are big-endian, a bool is one byte, an array is its elements, a
/// record in a record its fields. A record with several byte forms takes the
/// form as a third argument of Fields, and they as their last one.

/// The longest beginning of a UTF-8 text that has at most that many bytes and
/// ends with a whole character.
inline std::string CutText(const std::string &Text, std::size_t MostBytes)
{
    if (Text.size() <= MostBytes)
        return Text;
    std::size_t Size = MostBytes;
    while (Size > 0 && (UBYTE(Text[Size]) & 0xC0) == 0x80)
        --Size;
    return Text.substr(0, Size);
}

/// Takes fields out of bytes that may end too early: it never reads beyond
/// them, and Complete() tells whether all fields were there. A field that is
/// not there whole keeps its value.
class cFieldReader {
public:
    cFieldReader(const void *Data, std::size_t Length, std::size_t Offset = 0)
        : mData(static_cast<const UBYTE *>(Data)), mLength(Length), mOffset(Offset), mComplete(Offset <= Length)
    {
    }

    bool Complete() const { return mComplete; }
    std::size_t Offset() const { return mOffset; }
    std::size_t BytesLeft() const { return mComplete ? mLength - mOffset : 0; }

    /// For a field whose value makes the rest unreadable.
    void Refuse() { mComplete = false; }

    /// A byte that must have that value. Another one is traced, with a %d for it in the text, and ends the record.
    void Version(UBYTE Expected, const char *MismatchText)
    {
        UBYTE Version = Expected;
        Field(Version);
        if (Version == Expected)
            return;
        ERR_TRACE(MismatchText, Version);
        Refuse();
    }

    template <class tValue>
    void Field(tValue &Value)
    {
        if constexpr (requires { tValue::Fields(Value, *this); })
            tValue::Fields(Value, *this);
        else
            FieldAs<tValue>(Value);
    }

    template <class... tValues>
    requires(sizeof...(tValues) > 1) void Field(tValues &...Values) { (Field(Values), ...); }

    template <class tValue, std::size_t tCount>
    void Field(tValue (&Values)[tCount])
    {
        Field(std::span<tValue>(Values));
    }

    template <class tValue>
    void Field(std::span<tValue> Values)
    {
        for (tValue &Value : Values)
            Field(Value);
    }

    /// A value that travels as tWire.
    template <class tWire, class tValue>
    void FieldAs(tValue &Value)
    {
        static_assert(std::is_integral_v<tWire>);
        const UBYTE *Bytes = Take(sizeof(tWire));
        if (!Bytes)
            return;
        if constexpr (std::is_same_v<tWire, bool>) {
            // One trace for each record: damaged data must not flood the event log.
            Value = mBadBool ? *Bytes != 0 : UBYTEToBool(*Bytes);
            mBadBool |= *Bytes > 1;
        } else {
            std::make_unsigned_t<tWire> Word = 0;
            for (std::size_t i = 0; i < sizeof(tWire); ++i)
                Word = static_cast<decltype(Word)>((std::uint64_t(Word) << 8) | Bytes[i]);
            Value = static_cast<tValue>(static_cast<tWire>(Word));
        }
    }

    /// A field of fixed size; the text ends at the first NUL or with the field.
    void Text(std::string &Text, std::size_t Size)
    {
        if (const UBYTE *Bytes = Take(Size))
            Text.assign(reinterpret_cast<const char *>(Bytes), strnlen(reinterpret_cast<const char *>(Bytes), Size));
    }

    /// A field of the array's size; the text ends at the latest with a NUL in its last byte.
    template <std::size_t tSize>
    void Text(char (&Text)[tSize])
    {
        Bytes(Text, tSize);
        Text[tSize - 1] = 0;
    }

    /// A text and its NUL; of a longer one the first MostBytes are kept.
    void TerminatedText(std::string &Text, std::size_t MostBytes)
    {
        const void *End = BytesLeft() ? std::memchr(mData + mOffset, 0, BytesLeft()) : nullptr;
        if (!End) {
            mComplete = false;
            return;
        }
        const std::size_t Size = std::size_t(static_cast<const UBYTE *>(End) - (mData + mOffset));
        Text = CutText(std::string(reinterpret_cast<const char *>(mData + mOffset), Size), MostBytes);
        mOffset += Size + 1;
    }

    /// A number and that many bytes; of more than fit the first are kept.
    template <class tCount, class tByte, std::size_t tSize>
    void CountedBytes(tCount &Count, tByte (&Target)[tSize])
    {
        Field(Count);
        Count = std::min(Count, tCount(tSize));
        Bytes(Target, Count);
    }

    void Bytes(void *Target, std::size_t Size)
    {
        if (const UBYTE *Bytes = Take(Size); Bytes && Size)
            std::memcpy(Target, Bytes, Size);
    }

    void Skip(std::size_t Size) { Take(Size); }

private:
    const UBYTE *Take(std::size_t Size)
    {
        if (!mComplete || mLength - mOffset < Size) {
            mComplete = false;
            return nullptr;
        }
        const UBYTE *Bytes = mData + mOffset;
        mOffset += Size;
        return Bytes;
    }

    const UBYTE *mData;
    std::size_t mLength;
    std::size_t mOffset;
    bool mComplete;
    bool mBadBool = false;
};

/// Puts fields into bytes. Without a target it only counts them; beyond the
/// capacity it writes nothing.
class cFieldWriter {
public:
    cFieldWriter() = default;
    cFieldWriter(void *Data, std::size_t Capacity, std::size_t Offset = 0)
        : mData(static_cast<UBYTE *>(Data)), mCapacity(Capacity), mOffset(Offset)
    {
    }

    std::size_t Offset() const { return mOffset; }

    void Version(UBYTE Version, const char *) { Field(Version); }

    template <class tValue>
    void Field(const tValue &Value)
    {
        if constexpr (requires { tValue::Fields(Value, *this); })
            tValue::Fields(Value, *this);
        else
            FieldAs<tValue>(Value);
    }

    template <class... tValues>
    requires(sizeof...(tValues) > 1) void Field(const tValues &...Values) { (Field(Values), ...); }

    template <class tValue, std::size_t tCount>
    void Field(const tValue (&Values)[tCount])
    {
        Field(std::span<const tValue>(Values));
    }

    template <class tValue>
    void Field(std::span<tValue> Values)
    {
        for (const tValue &Value : Values)
            Field(Value);
    }

    template <class tWire, class tValue>
    void FieldAs(const tValue &Value)
    {
        static_assert(std::is_integral_v<tWire>);
        const auto Word = static_cast<std::uint64_t>(static_cast<tWire>(Value));
        if (UBYTE *Target = Take(sizeof(tWire))) {
            for (std::size_t i = 0; i < sizeof(tWire); ++i)
                Target[i] = UBYTE(Word >> (8 * (sizeof(tWire) - 1 - i)));
        }
    }

    /// A longer text is cut to the field, a shorter one is padded with zeros.
    void Text(const std::string &Text, std::size_t Size)
    {
        if (UBYTE *Target = Take(Size); Target && Size) {
            const std::string Cut = CutText(Text, Size);
            std::memset(Target, 0, Size);
            std::memcpy(Target, Cut.data(), Cut.size());
        }
    }

    template <std::size_t tSize>
    void Text(const char (&Text)[tSize])
    {
        this->Text(std::string(Text, strnlen(Text, tSize - 1)), tSize);
    }

    void TerminatedText(const std::string &Text, std::size_t MostBytes)
    {
        const std::string Cut = CutText(Text.substr(0, Text.find('\0')), MostBytes);
        Bytes(Cut.c_str(), Cut.size() + 1);
    }

    template <class tCount, class tByte, std::size_t tSize>
    void CountedBytes(const tCount &Count, const tByte (&Source)[tSize])
    {
        const tCount Fitting = std::min(Count, tCount(tSize));
        Field(Fitting);
        Bytes(Source, Fitting);
    }

    void Bytes(const void *Source, std::size_t Size)
    {
        if (UBYTE *Target = Take(Size); Target && Size)
            std::memcpy(Target, Source, Size);
    }

    /// Zeros: memory's old content never leaves the process.
    void Skip(std::size_t Size)
    {
        if (UBYTE *Target = Take(Size); Target && Size)
            std::memset(Target, 0, Size);
    }

private:
    UBYTE *Take(std::size_t Size)
    {
        const std::size_t Start = mOffset;
        mOffset += Size;
        return mData && mOffset <= mCapacity ? mData + Start : nullptr;
    }

    UBYTE *mData = nullptr;
    std::size_t mCapacity = 0;
    std::size_t mOffset = 0;
};

/// All or nothing: false leaves the record as it was.
template <class tRecord, class... tForm>
bool ReadFields(tRecord &Record, const void *Data, std::size_t Length, std::size_t Offset = 0, const tForm &...Form)
{
    tRecord Read = Record;
    cFieldReader Reader(Data, Length, Offset);
    tRecord::Fields(Read, Reader, Form...);
    if (!Reader.Complete())
        return false;
    Record = std::move(Read);
    return true;
}

/// The offset behind the record, whether it fitted or not.
template <class tRecord, class... tForm>
std::size_t WriteFields(const tRecord &Record, void *Data, std::size_t Capacity, std::size_t Offset = 0,
                        const tForm &...Form)
{
    cFieldWriter Writer(Data, Capacity, Offset);
    tRecord::Fields(Record, Writer, Form...);
    return Writer.Offset();
}

template <class tRecord, class... tForm>
std::size_t FieldsSize(const tRecord &Record, const tForm &...Form)
{
    return WriteFields(Record, nullptr, 0, 0, Form...);
}
