/*
 * Converts a library entry to and from bytes: type, version and object count in one byte each,
 * then for each object its type, a 16-bit length and the status.
 */
#include "LibraryFile.h"

#include "base/Fields.h"

#include <QDataStream>

sLibraryFile::eReading sLibraryFile::Read(const QByteArray &Bytes)
{
    mObjects.clear();
    cFieldReader Reader(Bytes.constData(), std::size_t(Bytes.size()));
    UBYTE Version = LIBRARY_FILE_VERSION;
    UBYTE Count = 0;
    Reader.Field(mType, Version, Count);
    if (Version != LIBRARY_FILE_VERSION)
        return eOtherVersion;

    // The objects are gathered apart from mObjects, which therefore stays empty when the bytes
    // turn out to be damaged.
    std::vector<sObject> Objects(Count);
    for (sObject &Object : Objects) {
        UWORD Length = 0;
        Reader.Field(Object.mType, Length);
        Object.mStatus.resize(Length);
        Reader.Bytes(Object.mStatus.data(), Length);
    }
    if (!Reader.Complete())
        return eDamaged;
    mObjects = std::move(Objects);
    return eRead;
}

QByteArray sLibraryFile::Bytes() const
{
    QByteArray Bytes;
    QDataStream Stream(&Bytes, QIODevice::WriteOnly);
    // QDataStream is big-endian by default: a status of 258 bytes gets the length bytes 1 and 2.
    Stream << quint8(mType) << quint8(LIBRARY_FILE_VERSION) << quint8(mObjects.size());
    for (const sObject &Object : mObjects) {
        Stream << quint8(Object.mType) << quint16(Object.mStatus.size());
        Stream.writeRawData(Object.mStatus.constData(), Object.mStatus.size());
    }
    return Bytes;
}
