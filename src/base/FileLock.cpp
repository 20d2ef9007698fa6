/*
 * Takes an exclusive flock on a file without waiting and holds it through the open descriptor
 * until the object is destroyed.
 */
#include "FileLock.h"

#include <QDir>
#include <QFileInfo>

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

std::unique_ptr<cFileLock> cFileLock::Take(const QString &Path)
{
    QDir().mkpath(QFileInfo(Path).path());
    const QByteArray Name = QFile::encodeName(Path);
    int File = open(Name, O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    // Another user may have made the file.
    if (File < 0)
        File = open(Name, O_RDONLY | O_CLOEXEC);
    std::unique_ptr<cFileLock> Lock(new cFileLock(File));
    // Only EWOULDBLOCK means another holder; after any other failure, even to open the file, the
    // caller still gets an object.
    const bool IsTaken = File >= 0 && flock(File, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return IsTaken ? nullptr : std::move(Lock);
}

cFileLock::~cFileLock()
{
    if (mFile >= 0)
        close(mFile);
}
