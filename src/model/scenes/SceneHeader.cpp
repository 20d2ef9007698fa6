/*
 * Turns a scene's name, comment and flags into messages and scene files, and back. Each direction
 * goes through cSceneHeader::Fields, whose form argument decides which flags are carried. In a
 * file, a version byte stands before the fields and a sentinel behind them.
 */
#include "SceneHeader.h"

#include "base/Trace.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QIODevice>

namespace {

constexpr UBYTE VERSION = 2;
constexpr char SENTINEL = ';';

} // namespace

void cSceneHeader::CreateZuNetMessage(cZuNetMessage &Message) const
{
    PackRecord(Message, *this);
}

bool cSceneHeader::UnpackZuNetMessage(const cZuNetMessage &Message)
{
    return UnpackRecord(Message, *this);
}

bool cSceneHeader::UnpackZuNetMessageLimited(const cZuNetMessage &Message)
{
    cSceneHeader Header;
    // Of the flags that the limited form leaves out, this one alone starts as true. The local copy
    // keeps a short message from changing this header.
    Header.mAreAllFiltersSet = false;
    if (!ReadFields(Header, Message.mData.get(), Message.mLength, 0, eLimitedMessage))
        return false;
    *this = Header;
    return true;
}

bool operator<<(QIODevice &Device, const cSceneHeader &Header)
{
    const auto Excess = [](const std::string &Text, std::size_t MaxLength) {
        return Text.size() > MaxLength ? int(Text.size() - MaxLength) : 0;
    };
    const int TooLong =
        Excess(Header.mName, cSceneHeader::MAX_NAME_LENGTH) + Excess(Header.mComment, cSceneHeader::MAX_COMMENT_LENGTH);
    if (TooLong > 0)
        ERR_TRACE("Unexpected SceneHeader Data length: %d", TooLong);

    // The two extra bytes are version and sentinel. Filling all with the sentinel leaves it in the
    // last byte, which the fields, starting at 1, don't reach.
    QByteArray Bytes(int(FieldsSize(Header, cSceneHeader::eFile)) + 2, SENTINEL);
    Bytes[0] = char(VERSION);
    WriteFields(Header, Bytes.data(), std::size_t(Bytes.size()), 1, cSceneHeader::eFile);
    return Device.write(Bytes) == Bytes.size();
}

bool operator>>(QIODevice &Device, cSceneHeader &Header)
{
    // Stays 0 when the device gives nothing, which the version check refuses.
    char Version = 0;
    Device.getChar(&Version);
    if (Version != 1 && Version != VERSION) {
        ERR_TRACE("Invalid Scene Header Version: %d", UBYTE(Version));
        return false;
    }
    const cSceneHeader::eForm Form = Version == VERSION ? cSceneHeader::eFile : cSceneHeader::eFileVersion1;
    // Version 1 has four of the seven flags; the other three keep what Header held.
    const int Size = int(FieldsSize(Header, Form)) + 1;
    const QByteArray Bytes = Device.read(Size);
    if (Bytes.size() < Size) {
        ERR_TRACE("Unexpected SceneHeader Data length");
        return false;
    }
    ReadFields(Header, Bytes.data(), std::size_t(Size), 0, Form);
    if (Bytes.back() != SENTINEL)
        ERR_TRACE("Unexpected SceneHeader Data sentinel: %d", UBYTE(Bytes.back()));
    return true;
}
