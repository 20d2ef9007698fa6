/*
 * Keeps a scene as records back to back in one run of bytes: a UWORD length, a name with its NUL,
 * then the status. GetObject reads the record at an offset, and searching and removing walk on
 * from each record's mEnd. The message methods carry the same bytes in pieces, with a position
 * that the caller holds, so a receiver has to set the length before it unpacks. The stream
 * operators frame the bytes with a version, a length and a sentinel.
 */
#include "SceneData.h"

#include "objects/ZuNetMessage.h"
#include "Trace.h"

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
    // Clamping first keeps the unsigned subtraction from wrapping. Data of 50000 bytes leave as
    // 35000 and 15000, both within a UWORD; a further call makes an empty message.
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
    if (Offset >= GetLength())
        return std::nullopt;
    cFieldReader Reader(mBytes.data(), mBytes.size(), Offset);
    UWORD Length = 0;
    Reader.Field(Length);
    const UBYTE *Record = mBytes.data() + Reader.Offset();
    const void *NameEnd = nullptr;
    // The search covers at most 64 bytes, a name of 63 and its NUL, and stays within the record. A
    // length of 0 finds no NUL and so counts as damage.
    if (Reader.BytesLeft() >= Length)
        NameEnd = std::memchr(Record, 0, std::min(std::size_t(Length), MAX_OBJECT_NAME_LENGTH + 1));
    if (!NameEnd) {
        ERR_TRACE("Damaged record in scene data, Offset: %u, Length: %u", Offset, GetLength());
        return std::nullopt;
    }
    const auto NameLength = std::size_t(static_cast<const UBYTE *>(NameEnd) - Record);
    // With 5 characters and 4 status bytes Length is 10: a record at offset 100 has its status at
    // 108 and its end at 112.
    return sSceneObject{{reinterpret_cast<const char *>(Record), NameLength},
                        {Record + NameLength + 1, Length - NameLength - 1},
                        Offset,
                        Offset + 2 + Length};
}

// When the name is missing, Offset stays where the walk stopped: at the end of the data or at a
// damaged record.
bool cSceneData::FindObjectInScene(const std::string &Name, ULONG &Offset) const
{
    Offset = 0;
    for (auto Object = GetObject(0); Object; Object = GetObject(Offset)) {
        if (Object->mName == Name)
            return true;
        Offset = Object->mEnd;
    }
    return false;
}

bool cSceneData::AddObject(const std::string &Name, std::span<const UBYTE> Status)
{
    return ReplaceRecord(GetLength(), GetLength(), Name, Status);
}

bool cSceneData::PutObject(const std::string &Name, std::span<const UBYTE> Status)
{
    ULONG Offset = 0;
    const bool Found = FindObjectInScene(Name, Offset);
    // Without a match this replaces everything from where the walk stopped, so a damaged tail
    // gives way to the new record.
    return ReplaceRecord(Offset, Found ? GetObject(Offset)->mEnd : GetLength(), Name, Status);
}

bool cSceneData::ReplaceRecord(ULONG Offset, ULONG End, const std::string &Name, std::span<const UBYTE> Status)
{
    const std::size_t Length = Name.size() + 1 + Status.size();
    if (GetLength() - (End - Offset) + sizeof(UWORD) + Length >= MAX_LENGTH || Length > 0xFFFF)
        return false;
    // Built before the erase, because Status may point into mBytes.
    std::vector<UBYTE> Record(sizeof(UWORD) + Length);
    cFieldWriter Writer(Record.data(), Record.size());
    Writer.Field(UWORD(Length));
    Writer.Bytes(Name.c_str(), Name.size() + 1);
    Writer.Bytes(Status.data(), Status.size());
    mBytes.erase(mBytes.begin() + Offset, mBytes.begin() + End);
    mBytes.insert(mBytes.begin() + Offset, Record.begin(), Record.end());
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
        // Kept is at or before the record being read, so the walk ahead finds its bytes untouched.
        // Of records with 12, 20 and 8 bytes, the second unwanted, the third moves from 32 to 12
        // and 20 bytes stay.
        std::copy(mBytes.begin() + Object->mOffset, mBytes.begin() + Object->mEnd, mBytes.begin() + Kept);
        Kept += Object->mEnd - Object->mOffset;
    }
    // A damaged tail is cut off here too, without counting as removed.
    mBytes.resize(Kept);
    return Removed;
}

bool operator<<(QIODevice &Device, const cSceneData &Data)
{
    QByteArray Bytes(int(1 + sizeof(ULONG) + Data.GetLength() + 1), 0);
    cFieldWriter Writer(Bytes.data(), std::size_t(Bytes.size()));
    Writer.Field(VERSION);
    Writer.Field(Data.GetLength());
    Writer.Bytes(Data.mBytes.data(), Data.GetLength());
    Writer.Field(SENTINEL);
    return Device.write(Bytes) == Bytes.size();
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
    // A trace is enough here: at the end of the device the sentinel stays 0, and the check below
    // resets the scene.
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
