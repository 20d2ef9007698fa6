#pragma once

#include "base/Types.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

class QIODevice;
class cZuNetMessage;

/// The state of one object in a scene. It points into the scene's data.
struct sSceneObject {
    std::string_view mName;
    std::span<const UBYTE> mStatus;
    /// Where its record begins, and where the next one does.
    ULONG mOffset;
    ULONG mEnd;
};

/// The body of a scene: a record for each object, one behind the other. A record is the number of bytes that follow in
/// it (a big-endian word), the object's name with its NUL, and its status.
class cSceneData {
public:
    static constexpr ULONG MAX_LENGTH = 400000;

    /// All memory is taken at once: changes never move the data.
    cSceneData() { mBytes.reserve(MAX_LENGTH); }
    cSceneData(const cSceneData &Other) : cSceneData() { mBytes = Other.mBytes; }
    cSceneData &operator=(const cSceneData &Other) = default;
    void Reset() { mBytes.clear(); }

    ULONG GetLength() const { return ULONG(mBytes.size()); }
    /// For data that comes in pieces. Above MAX_LENGTH: an error trace, false, and no data.
    bool SetLength(ULONG Length);

    /// Makes the next piece of the data the message's data. The position counts what has gone; start with 0.
    void CreateZuNetMessage(cZuNetMessage &Message, ULONG &Position) const;
    /// Takes the next piece. What would go beyond the length is ignored.
    void UnpackZuNetMessage(const cZuNetMessage &Message, ULONG &Position);

    /// The object whose record begins there; none at the end, or, with an error trace, when the record is damaged.
    ///
    ///     for (auto Object = Data.GetObject(0); Object; Object = Data.GetObject(Object->mEnd))
    std::optional<sSceneObject> GetObject(ULONG Offset) const;
    /// The offset of the object's first record, or where the records end.
    bool FindObjectInScene(std::string_view Name, ULONG &Offset) const;

    /// Whether all of it can be read: a damaged record hides what lies behind it.
    bool IsWhole() const;

    /// Adds a record behind the others; PutObject replaces the object's first one, if there is one. False, with nothing
    /// changed, when there is no room.
    bool AddObject(std::string_view Name, std::span<const UBYTE> Status);
    bool PutObject(std::string_view Name, std::span<const UBYTE> Status);
    /// Removes the records that Unwanted picks, and whatever lies behind a damaged one. False when it picked none.
    bool RemoveObjects(const std::function<bool(const sSceneObject &)> &Unwanted);

    /// The records. Whoever changes them keeps to MAX_LENGTH.
    std::vector<UBYTE> mBytes;

private:
    bool ReplaceRecord(ULONG Offset, ULONG End, std::string_view Name, std::span<const UBYTE> Status);
};

/// The form in scene files. Both trace what goes wrong and return false then. Data that can't be read are empty; those
/// of another version stay as they were.
bool operator<<(QIODevice &Device, const cSceneData &Data);
bool operator>>(QIODevice &Device, cSceneData &Data);
