/*
 * Reads and writes single library files, packs them into an archive, and unpacks an archive into
 * memory. Writing goes to a replacement file, which takes the old one's place only after the whole
 * content is written. Read extracts into a temporary folder, keeps what parses as a library file
 * and counts the rest. Writing and unpacking report failure as a text for the user, which is empty
 * on success.
 */
#include "LibraryArchive.h"

#include "LibraryEntry.h"

#include "base/ArchiveManager.h"
#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "model/scenes/LibraryFile.h"

#include <QTemporaryDir>

namespace {

// Export stores files under this folder and Read looks for them there, so both need the same name.
// File names are appended directly, hence the slash.
const QString TOP_FOLDER = "Libraries/";

} // namespace

std::optional<QByteArray> nLibraryArchive::ReadFile(const QString &Path)
{
    QFile File(Path);
    if (!File.open(QIODevice::ReadOnly))
        return {};
    return File.read(std::min(File.size(), sLibraryFile::MOST_BYTES));
}

QString nLibraryArchive::WriteFile(const QString &Path, const QByteArray &Bytes)
{
    const QString Folder = QFileInfo(Path).path();
    cReplacementFile File(Path);
    QString Error;
    // A full disk has no room for the folder either.
    if (!QDir().mkpath(Folder))
        Error = WriteErrorText(Folder, qt_error_string(errno));
    else if (!(File.Create() && File.write(Bytes) == Bytes.size() && File.Replace()))
        Error = File.ErrorText();
    if (!Error.isEmpty())
        ERR_TRACE("Could not write %s", qPrintable(Path));
    return Error;
}

QString nLibraryArchive::Export(const QStringList &Files, const QString &Archive)
{
    const QTemporaryDir Top;
    // Paths and Members run in parallel: each path is stored under the member name at the same
    // index. The empty temporary folder is the source for the top folder's own entry.
    QStringList Paths{Top.path()};
    QStringList Members{TOP_FOLDER};
    for (const QString &File : Files) {
        Paths += cFileLocations::UserLibraryPath() + File;
        Members += TOP_FOLDER + File;
        // Another program on this computer may have deleted it.
        if (!ReadFile(Paths.last())) {
            ERR_TRACE("Could not read %s", qPrintable(Paths.last()));
            return QObject::tr("%1 can't be read.").arg(QDir::toNativeSeparators(Paths.last()));
        }
    }
    // An archive in which a file is missing must not replace the old one.
    cReplacementFile File(Archive);
    if (File.Create() && cArchiveManager::Archive(Paths, Members, File, cArchiveManager::eGzip) && File.Replace())
        return {};
    ERR_TRACE("Could not write %s: %s", qPrintable(Archive), qPrintable(File.errorString()));
    return File.ErrorText();
}

nLibraryArchive::sContent nLibraryArchive::Read(const QString &Archive)
{
    // Removed on return, so the result has to hold the files' bytes, not their paths.
    const QTemporaryDir Work(QDir::temp().filePath("systemmanagerimportlib-XXXXXX"));
    if (!Work.isValid()) {
        ERR_TRACE("Unable to create temporary path for library restore");
        return {.mError = QObject::tr("Unable to create temporary path")};
    }
    cArchiveManager::sExtraction Extraction;
    if (!cArchiveManager::Extract(Archive, Work.path(), &Extraction)) {
        // A failure to write the temporary files is not the archive's fault, so it is told apart
        // first.
        if (!Extraction.mDiskError.isEmpty())
            return {.mError = WriteErrorText(QDir::tempPath(), Extraction.mDiskError)};
        // No text here means that no read error was found, so the content gets the blame.
        const QString Error = ReadErrorText(Archive);
        return {.mError = Error.isEmpty() ? QObject::tr("The file is damaged or is no library archive.") : Error};
    }
    const QString Library = Work.filePath(TOP_FOLDER);
    sContent Content{.mUnusable = Extraction.mLeftOut};
    for (int Type = 0; nLibraryEntryType::IsType(Type); ++Type) {
        for (const QString &Name : cLibraryEntry::NamesIn(Library, Type)) {
            // An entry is filed under the type it was listed for; the type within the file need
            // only be a known one.
            sLibraryFile File;
            if (File.Read(ReadFile(Library + cLibraryEntry::FileOf(Type, Name)).value_or("")) == sLibraryFile::eRead &&
                nLibraryEntryType::IsType(File.mType))
                Content.mEntries[{Type, Name}] = File.Bytes();
            else
                ++Content.mUnusable;
        }
    }
    return Content;
}
