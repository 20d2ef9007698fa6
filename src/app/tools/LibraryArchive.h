#pragma once

#include <QStringList>

#include <map>
#include <optional>

/// The files of libraries, and the archives in which they travel. Files are named as within the folder of a library.
namespace nLibraryArchive {

/// At most as much as a library file can have; nothing when it can't be opened.
std::optional<QByteArray> ReadFile(const QString &Path);
/// Makes the folder too. When it fails, the old file stays as it was, and the user can read why.
QString WriteFile(const QString &Path, const QByteArray &Bytes);

/// Of the user's library. When it fails, the old archive stays as it was, and the user can read why.
QString Export(const QStringList &Files, const QString &Archive);

struct sContent {
    /// Why the archive can't be used at all.
    QString mError = {};
    /// The files, by type and name.
    std::map<std::pair<int, QString>, QByteArray> mEntries = {};
    /// How many were left out: links, and what could not be recalled.
    int mUnusable = 0;
};
sContent Read(const QString &Archive);

} // namespace nLibraryArchive
