#pragma once

#include "base/Types.h"

#include <QByteArray>

#include <vector>

/// One entry of a library: the stores of some unit objects, which only those understand.
struct sLibraryFile {
    static constexpr UBYTE LIBRARY_FILE_VERSION = 1;
    /// No file that is larger can be one.
    static constexpr qint64 MOST_BYTES = 3 + 0xFF * (3 + 0xFFFF);

    struct sObject {
        UBYTE mType = 0;
        /// Empty when the unit did not tell it.
        QByteArray mStatus = {};
    };
    enum eReading { eRead, eOtherVersion, eDamaged };

    /// What follows the last object does not count. Unless all is read, there are no objects.
    eReading Read(const QByteArray &Bytes);
    QByteArray Bytes() const;

    UBYTE mType = 0;
    std::vector<sObject> mObjects = {};
};
