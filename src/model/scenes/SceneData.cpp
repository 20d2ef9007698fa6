/*
 * Keeps the objects of a scene as packed records in one byte vector and walks them from each
 * record's end to the next. GetObject checks a record before handing it out, and searching,
 * testing and removing rely on it; adding and replacing both end in ReplaceRecord. The same bytes
 * travel in pieces through ZuNet messages, or to a file between a version with length and an end
 * mark. What GetObject returns points into the vector, so it is stale once the records are
 * changed.
 */
#include "SceneData.h"

#include "base/Trace.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QIODevice>

#include <algorithm>
#include <cstring>

namespace {

constexpr ULONG PIECE_LENGTH = 35000;
constexpr std::size_t MAX_OBJECT_NAME_LENGTH = 63;
constexpr char VERSION = 1;
constexpr char SENTINEL = 'I';

} // namespace

bool cSceneData::SetLength(ULONG Length)
{
    if (Length > MAX_LENGTH) {
        ERR_TRACE("Scene data too long: %u", Length);
        Reset();
        return false;
    }
    mBytes.resize(Length);
    return true;
}

void cSceneData::CreateZuNetMessage(cZuNetMessage &Message, ULONG &Position) const
{
    // Lengths are unsigned: a position beyond the end would make the subtraction below wrap. 80000
    // bytes go as 35000, 35000 and 10000, and any further call gives an empty message.
    Position = std::min(Position, GetLength());
    const ULONG Count = std::min(GetLength() - Position, PIECE_LENGTH);
    Message.SetLength(UWORD(Count));
    std::copy_n(mBytes.begin() + Position, Count, Message.mData.get());
    Position += Count;
}

void cSceneData::UnpackZuNetMessage(const cZuNetMessage &Message, ULONG &Position)
{
    Position = std::min(Position, GetLength());
    const ULONG Count = std::min(GetLength() - Position, ULONG(Message.mLength));
    std::copy_n(Message.mData.get(), Count, mBytes.begin() + Position);
    Position += Count;
}

std::optional<sSceneObject> cSceneData::GetObject(ULONG Offset) const
{
    // The regular end of a walk, hence no trace.
    if (Offset >= GetLength())
        return std::nullopt;
    cFieldReader Reader(mBytes.data(), mBytes.size(), Offset);
    UWORD Length = 0;
    Reader.Field(Length);
    const UBYTE *Record = mBytes.data() + Reader.Offset();
    const void *NameEnd = nullptr;
    // The record must fit into the bytes left before memchr may look through it. The NUL has to be
    // among the first 64 bytes, which allows names of up to 63.
    if (Reader.BytesLeft() >= Length)
        NameEnd = std::memchr(Record, 0, std::min(std::size_t(Length), MAX_OBJECT_NAME_LENGTH + 1));
    if (!NameEnd) {
        ERR_TRACE("Damaged record in scene data, Offset: %u, Length: %u", Offset, GetLength());
        return std::nullopt;
    }
    const auto NameLength = std::size_t(static_cast<const UBYTE *>(NameEnd) - Record);
    // A record at offset 10 with length 6 and the name "AB" has 3 bytes of status, and the next
    // record begins at 10 + 2 + 6 = 18.
    return sSceneObject{{reinterpret_cast<const char *>(Record), NameLength},
                        {Record + NameLength + 1, Length - NameLength - 1},
                        Offset,
                        Offset + 2 + Length};
}

bool cSceneData::FindObjectInScene(std::string_view Name, ULONG &Offset) const
{
    // When nothing matches, Offset is left at the end of the last readable record, where PutObject
    // then writes.
    Offset = 0;
    for (auto Object = GetObject(0); Object; Object = GetObject(Offset)) {
        if (Object->mName == Name)
            return true;
        Offset = Object->mEnd;
    }
    return false;
}

bool cSceneData::IsWhole() const
{
    ULONG End = 0;
    for (auto Object = GetObject(0); Object; Object = GetObject(End))
        End = Object->mEnd;
    // A walk that a damaged record stops ends short of the length. Empty data count as whole.
    return End == GetLength();
}

bool cSceneData::AddObject(std::string_view Name, std::span<const UBYTE> Status)
{
    return ReplaceRecord(GetLength(), GetLength(), Name, Status);
}

bool cSceneData::PutObject(std::string_view Name, std::span<const UBYTE> Status)
{
    ULONG Offset = 0;
    const bool Found = FindObjectInScene(Name, Offset);
    // For a new object the range runs to the end of the data, so unreadable bytes behind the last
    // good record are replaced along with it.
    return ReplaceRecord(Offset, Found ? GetObject(Offset)->mEnd : GetLength(), Name, Status);
}

bool cSceneData::ReplaceRecord(ULONG Offset, ULONG End, std::string_view Name, std::span<const UBYTE> Status)
{
    const std::size_t Length = Name.size() + 1 + Status.size();
    // Checked before anything changes. In 100 bytes, replacing a record of 20 by one with Length
    // 30 gives 100 - 20 + 2 + 30 = 112. A result of exactly MAX_LENGTH is refused too, and Length
    // has to fit its word.
    if (GetLength() - (End - Offset) + sizeof(UWORD) + Length >= MAX_LENGTH || Length > 0xFFFF)
        return false;
    mBytes.erase(mBytes.begin() + Offset, mBytes.begin() + End);
    mBytes.insert(mBytes.begin() + Offset, sizeof(UWORD) + Length, 0);
    cFieldWriter Writer(mBytes.data(), mBytes.size(), Offset);
    Writer.Field(UWORD(Length));
    Writer.Bytes(Name.data(), Name.size());
    // The inserted bytes are zero, so the one skipped is the NUL behind the name.
    Writer.Skip(1);
    Writer.Bytes(Status.data(), Status.size());
    return true;
}

bool cSceneData::RemoveObjects(const std::function<bool(const sSceneObject &)> &Unwanted)
{
    bool Removed = false;
    ULONG Kept = 0;
    for (auto Object = GetObject(0); Object; Object = GetObject(Object->mEnd)) {
        if (Unwanted(*Object)) {
            Removed = true;
            continue;
        }
        // Kept records close up towards the front. Writing never goes past the current record's
        // end, so the next one is still intact when it is read. With records at 0, 10 and 30 and
        // the end at 45, dropping the second moves the third to 10 and leaves 25 bytes.
        std::copy(mBytes.begin() + Object->mOffset, mBytes.begin() + Object->mEnd, mBytes.begin() + Kept);
        Kept += Object->mEnd - Object->mOffset;
    }
    mBytes.resize(Kept);
    return Removed;
}

bool operator<<(QIODevice &Device, const cSceneData &Data)
{
    char Begin[1 + sizeof(ULONG)];
    cFieldWriter Writer(Begin, sizeof Begin);
    Writer.Field(VERSION, Data.GetLength());
    return Device.write(Begin, sizeof Begin) == sizeof Begin &&
           Device.write(reinterpret_cast<const char *>(Data.mBytes.data()), Data.GetLength()) == Data.GetLength() &&
           Device.putChar(SENTINEL);
}

bool operator>>(QIODevice &Device, cSceneData &Data)
{
    char Version = 0;
    Device.getChar(&Version);
    if (Version != VERSION) {
        ERR_TRACE("Invalid Scene Data Version: %d", UBYTE(Version));
        return false;
    }
    const QByteArray LengthBytes = Device.read(sizeof(ULONG));
    ULONG Length = 0;
    cFieldReader(LengthBytes.data(), std::size_t(LengthBytes.size())).Field(Length);
    if (!Data.SetLength(Length))
        return false;
    const qint64 Read = Device.read(reinterpret_cast<char *>(Data.mBytes.data()), Length);
    // Only a trace: in a truncated file no end mark follows, so the check below fails and clears
    // the data.
    if (Read < Length)
        ERR_TRACE("Truncated Scene Required %d Actual %d", int(Length), int(Read));
    char Sentinel = 0;
    Device.getChar(&Sentinel);
    if (Sentinel != SENTINEL) {
        ERR_TRACE("Invalid Scene SentinelData: %d, Bytes: %d", UBYTE(Sentinel), int(Length));
        Data.Reset();
        return false;
    }
    return true;
}
