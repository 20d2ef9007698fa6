#pragma once

#include "base/Fields.h"
#include "base/Types.h"

#include <memory>

#include <QString>

inline constexpr UWORD LOCAL_CONNECTION = 0;
inline constexpr UWORD INVALID_CONNECTION = 0xFFFF;
inline constexpr UWORD NUMBER_OF_CONNECTIONS = 20;

/// Handle 0 addresses the registry router of the addressed side.
inline constexpr UWORD ROUTER_HANDLE = 0;
inline constexpr UWORD INVALID_HANDLE = 0xFFFF;

/// Methods that every object or the router understands.
enum eCoreMethod : UWORD {
    M_INVALID_MESSAGE = 0,
    M_REG_TICK = 1,
    M_REPLY_OK = 2,
    M_REPLY_FAIL = 3,
    M_REG_FIND_OBJECT = 4,
    M_TEST_PRINT_REGISTRY = 5,
    M_OBJECT_ADD_TO_INFORM_LIST = 6,
    M_OBJECT_REMOVE_FROM_INFORM_LIST = 7,
    M_OBJECT_ADD_TO_DELETE_LIST = 8,
    M_OBJECT_DELETED = 9,
    M_ALL_SET_CURRENT_STORE = 10,
    M_ALL_GET_CURRENT_STORE = 11,
    M_ALL_COPY_DEFAULT_TO_CURRENT_STORE = 12,
    M_OBJECT_REMOVE_FROM_DELETE_LIST = 13,
    M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED = 14,
    M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE = 15,
    M_REG_TOCK = 16,
    M_TEST_PRINT_MESS_POOLS = 17,
    M_CURRENT_STORE_TRACKING_CHANGES = 18,
    M_ALL_RELATIVE_UPDATE_CURRENT_STORE = 19,
};

/// A class numbers its own methods from here.
inline constexpr UWORD NON_PARAMETER_BASE = 256;
/// Method PARAMETER_BASE + n carries the value of parameter n: sent to the
/// object it sets it, sent by it it reports it.
inline constexpr UWORD PARAMETER_BASE = 4096;
inline constexpr UWORD MAX_PARAMETERS = 61440;

/// What net objects say to each other, in one process and between two: where
/// to, where from, what, and up to 65535 bytes of data. Integers in the data
/// are big-endian at any offset.
class cZuNetMessage {
public:
    cZuNetMessage() = default;
    /// The bytes are not cleared.
    explicit cZuNetMessage(UWORD Length);
    cZuNetMessage(const cZuNetMessage &Other);
    cZuNetMessage &operator=(const cZuNetMessage &Other);

    /// Grows the buffer when needed, and then loses the old bytes: set the length
    /// before you write.
    UWORD SetLength(UWORD Length)
    {
        if (mCapacity < Length)
            Grow(Length);
        return mLength = Length;
    }

    /// The same for a size that was counted. More than a message can hold leaves a trace and an empty message.
    void SetSize(std::size_t Size);

    /// The setters trace and write nothing outside the buffer; the getters trace
    /// and give 0, or an empty text, for what does not lie wholly inside the
    /// length. Where 0 is a real value, test mLength first.
    void SetDataBufferUBYTE(UBYTE Value, int Offset) { Set<UBYTE>(Value, Offset); }
    void SetDataBufferSBYTE(SBYTE Value, int Offset) { Set<UBYTE>(UBYTE(Value), Offset); }
    void SetDataBufferUWORD(UWORD Value, int Offset) { Set<UWORD>(Value, Offset); }
    void SetDataBufferSWORD(SWORD Value, int Offset) { Set<UWORD>(UWORD(Value), Offset); }
    void SetDataBufferULONG(ULONG Value, int Offset) { Set<ULONG>(Value, Offset); }
    void SetDataBufferSLONG(SLONG Value, int Offset) { Set<ULONG>(ULONG(Value), Offset); }
    void SetDataBufferString(const char *Text, int Offset);
    void SetDataBufferQString(const QString &Text, int Offset);

    UBYTE GetDataBufferUBYTE(int Offset) const { return Get<UBYTE>(Offset); }
    SBYTE GetDataBufferSBYTE(int Offset) const { return SBYTE(Get<UBYTE>(Offset)); }
    UWORD GetDataBufferUWORD(int Offset) const { return Get<UWORD>(Offset); }
    SWORD GetDataBufferSWORD(int Offset) const { return SWORD(Get<UWORD>(Offset)); }
    ULONG GetDataBufferULONG(int Offset) const { return Get<ULONG>(Offset); }
    SLONG GetDataBufferSLONG(int Offset) const { return SLONG(Get<ULONG>(Offset)); }
    /// Points into the message.
    const char *GetDataBufferString(int Offset) const;

    /// Makes the values the message's data, one behind the other, each in the
    /// size of its type.
    template <class... tValues>
    void SetValues(const tValues &...Values)
    {
        cFieldWriter Counter;
        (Counter.Field(Values), ...);
        SetSize(Counter.Offset());
        cFieldWriter Writer(mData.get(), mLength);
        (Writer.Field(Values), ...);
    }

    /// Takes the values out again. A message that is too short for them leaves a trace and the values as they were.
    template <class... tValues>
    bool GetValues(tValues &...Values) const
    {
        cFieldWriter Counter;
        (Counter.Field(Values), ...);
        if (Counter.Offset() > mLength) {
            TraceOutside("read", 0, Counter.Offset());
            return false;
        }
        cFieldReader Reader(mData.get(), mLength);
        (Reader.Field(Values), ...);
        return true;
    }

    /// The bytes that SetDataBufferQString writes.
    static int GetQStringLength(const QString &Text);

    UWORD mLength = 0;
    UWORD mCapacity = 0;
    std::unique_ptr<UBYTE[]> mData;

    /// The slot of the connection that the message travels on; a receiver sees
    /// the id under which it can answer.
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mDestination = INVALID_HANDLE;
    UWORD mSource = 0;
    UWORD mMethod = M_INVALID_MESSAGE;

private:
    static bool Fits(int Offset, std::size_t Size, std::size_t Limit)
    {
        return Offset >= 0 && std::size_t(Offset) + Size <= Limit;
    }

    template <class tWord>
    tWord Get(int Offset) const
    {
        if (!Fits(Offset, sizeof(tWord), mLength)) {
            TraceOutside("read", Offset, sizeof(tWord));
            return 0;
        }
        tWord Value = 0;
        for (std::size_t i = 0; i < sizeof(tWord); ++i)
            Value = tWord((ULONG(Value) << 8) | mData[std::size_t(Offset) + i]);
        return Value;
    }

    template <class tWord>
    void Set(tWord Value, int Offset)
    {
        if (!Fits(Offset, sizeof(tWord), mCapacity)) {
            TraceOutside("write", Offset, sizeof(tWord));
            return;
        }
        for (std::size_t i = 0; i < sizeof(tWord); ++i)
            mData[std::size_t(Offset) + i] = UBYTE(Value >> (8 * (sizeof(tWord) - 1 - i)));
    }

    void Grow(UWORD Capacity);
    void SetBytes(const char *Bytes, std::size_t Size, int Offset);
    void TraceOutside(const char *What, int Offset, std::size_t Size) const;
};

/// Gives the message the record as its data.
template <class tRecord>
void PackRecord(cZuNetMessage &Message, const tRecord &Record)
{
    Message.SetSize(FieldsSize(Record));
    WriteFields(Record, Message.mData.get(), Message.mLength);
}

/// False, with the record as it was, when the message does not hold all of it.
template <class tRecord>
bool UnpackRecord(const cZuNetMessage &Message, tRecord &Record, int Offset = 0)
{
    return ReadFields(Record, Message.mData.get(), Message.mLength, std::size_t(Offset));
}
