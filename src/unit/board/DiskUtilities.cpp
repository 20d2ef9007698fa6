#include "DiskUtilities.h"

#include "base/Trace.h"
#include "model/protocol/Playback.h"

#include <QDir>
#include <QFileInfo>
#include <QStorageInfo>

qint64 DetermineFreeDiskSpace(const QString &Path)
{
    return QStorageInfo(Path).bytesAvailable();
}

qint64 RoomForUpload(const QString &Path)
{
    return DetermineFreeDiskSpace(QFileInfo(Path).path()) - nPlayback::sDiskUsage::RESERVE * 1024;
}

void RecursivelyRemoveDirectory(const QString &Folder)
{
    const auto Entries = QDir(Folder).entryInfoList(
        QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot, QDir::DirsFirst);
    for (const QFileInfo &Entry : Entries) {
        const QString Path = Entry.absoluteFilePath();
        if (Entry.isDir() && !Entry.isSymLink())
            RecursivelyRemoveDirectory(Path);
        else if (!QFile::remove(Path))
            ERR_TRACE("Unable to remove file: %s", qPrintable(Path));
    }
    if (QDir(Folder).exists() && !QDir().rmpath(Folder))
        ERR_TRACE("Unable to remove directory: %s", qPrintable(Folder));
}
