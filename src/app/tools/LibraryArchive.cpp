#include "LibraryArchive.h"

#include "LibraryEntry.h"

#include "base/ArchiveManager.h"
#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "model/scenes/LibraryFile.h"

#include <QTemporaryDir>

namespace {

const QString TOP_FOLDER = "Libraries/";

} // namespace

std::optional<QByteArray> nLibraryArchive::ReadFile(const QString &Path)
{
    QFile File(Path);
    if (!File.open(QIODevice::ReadOnly))
        return {};
    return File.read(std::min(File.size(), sLibraryFile::MOST_BYTES));
}

bool nLibraryArchive::WriteFile(const QString &Path, const QByteArray &Bytes)
{
    if (ReplaceFile(Path, Bytes))
        return true;
    ERR_TRACE("Could not write %s", qPrintable(Path));
    return false;
}

bool nLibraryArchive::Export(const QStringList &Files, const QString &Archive)
{
    const QTemporaryDir Work(QDir::temp().filePath("systemmanagerexportlib-XXXXXX"));
    QStringList Paths{Work.path()};
    QStringList Members{TOP_FOLDER};
    for (const QString &File : Files) {
        Paths += cFileLocations::UserLibraryPath() + File;
        Members += TOP_FOLDER + File;
    }
    // An archive in which a file is missing must not replace the old one.
    QFile Packed(Work.filePath("libsarchived.tar.gz"));
    return Work.isValid() && cArchiveManager::Archive(Paths, Members, Packed.fileName(), cArchiveManager::eGzip) &&
           Packed.open(QIODevice::ReadOnly) && WriteFile(Archive, Packed.readAll());
}

nLibraryArchive::sContent nLibraryArchive::Read(const QString &Archive)
{
    const QTemporaryDir Work(QDir::temp().filePath("systemmanagerimportlib-XXXXXX"));
    if (!Work.isValid()) {
        ERR_TRACE("Unable to create temporary path for library restore");
        return {.mError = "Unable to create temporary path"};
    }
    if (!cArchiveManager::Extract(Archive, Work.path()))
        return {.mError = QObject::tr("The file is damaged or is no library archive, or the disk is full.")};

    const QString Library = QDir(Work.path()).canonicalPath() + "/" + TOP_FOLDER;
    sContent Content;
    for (int Type = 0; nLibraryEntryType::IsType(Type); ++Type) {
        for (const QString &Name : cLibraryEntry::NamesIn(Library, Type)) {
            const QString Path = Library + cLibraryEntry::FileOf(Type, Name);
            const bool IsBehindALink = QFileInfo(Path).canonicalFilePath() != Path;
            sLibraryFile File;
            if (!IsBehindALink && File.Read(ReadFile(Path).value_or("")) == sLibraryFile::eRead)
                Content.mEntries[{Type, Name}] = File.Bytes();
            else
                ++Content.mUnusable;
        }
    }
    return Content;
}
