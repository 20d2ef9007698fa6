#include "ReplaceFile.h"

#include "FileLocations.h"

#include <QDir>
#include <QRandomGenerator>

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace {

/// The suffix of files that are not yet whole. Nobody else's end like that.
constexpr char UNFINISHED[] = ".zem-unfinished";

/// What may wait for the disk, in bytes.
constexpr qint64 MOST_WAITING = 1 << 20;

/// Removes what a power cut or a crash has left unfinished. Who still writes a file holds its lock.
void RemoveAbandonedFiles(const QDir &Folder)
{
    for (const QString &Name : Folder.entryList({QString("*") + UNFINISHED}, QDir::Files | QDir::Hidden)) {
        QFile File(Folder.filePath(Name));
        if (File.open(QIODevice::ReadWrite) && flock(File.handle(), LOCK_EX | LOCK_NB) == 0)
            QFile::remove(File.fileName());
    }
}

/// Whether the old file may not be written. Its folder may allow to replace it all the same.
bool IsProtected(const QFileInfo &Old)
{
    return Old.exists() && !(Old.isFile() && Old.isWritable());
}

/// A disk that can't be asked is trusted.
bool IsOnDisk(int File)
{
    return fsync(File) == 0 || errno == EINVAL || errno == ENOTSUP;
}

} // namespace

bool cReplacementFile::Create()
{
    const QFileInfo Old(mPath);
    if (IsProtected(Old)) {
        setErrorString(qt_error_string(EACCES));
        return false;
    }
    const bool IsOwnFile = cFileLocations::IsOwnFile(mPath);
    // A link stays one.
    if (Old.exists())
        mPath = Old.canonicalFilePath();
    const QFileInfo New(mPath);
    if (mWaiting == eWaitForDisk)
        RemoveAbandonedFiles(New.dir());
    do {
        close();
        // The new name begins like the old one, and ends where a long one would leave no room for the suffix.
        constexpr int LENGTH_OF_BEGINNING = 40;
        setFileName(New.dir().filePath(New.fileName().left(LENGTH_OF_BEGINNING) + '.' +
                                       QString::number(QRandomGenerator::global()->generate(), 36) + UNFINISHED));
        if (!open(WriteOnly | NewOnly | Unbuffered)) {
            setFileName({});
            return false;
        }
        flock(handle(), LOCK_EX);
        // Before the file was locked, somebody may have taken it for an abandoned one.
    } while (!exists());
    // A disk that knows no permissions takes the file all the same.
    if (IsOwnFile || Old.exists())
        setPermissions(IsOwnFile ? ReadOwner | WriteOwner : Old.permissions());
    return true;
}

bool cReplacementFile::Replace()
{
    const bool Replaced = mWriteError.isEmpty() && (mWaiting == eDontWait || IsOnDisk(handle())) &&
                          std::rename(encodeName(fileName()), encodeName(mPath)) == 0;
    if (Replaced) {
        close();
        setFileName({});
        if (mWaiting == eWaitForDisk)
            FlushNames(QFileInfo(mPath).path());
    } else {
        const QString Error = mWriteError.isEmpty() ? qt_error_string(errno) : mWriteError;
        Drop();
        setErrorString(Error);
    }
    return Replaced;
}

QString cReplacementFile::ErrorText() const
{
    const QFileInfo File(mPath);
    return WriteErrorText(IsProtected(File) ? mPath : File.path(), errorString());
}

qint64 cReplacementFile::writeData(const char *Data, qint64 Size)
{
    bool Done = QFile::writeData(Data, Size) == Size;
    mWaitingBytes += Size;
    // A unit does nothing else while it waits: for all of a long file that would be many seconds.
    if (Done && mWaiting == eWaitForDisk && mWaitingBytes >= MOST_WAITING) {
        mWaitingBytes = 0;
        Done = IsOnDisk(handle());
    }
    if (!Done && mWriteError.isEmpty())
        mWriteError = qt_error_string(errno);
    if (!mWriteError.isEmpty())
        setErrorString(mWriteError);
    return Done ? Size : -1;
}

void cReplacementFile::Drop()
{
    if (!fileName().isEmpty())
        remove();
}

bool ReplaceFile(const QString &Path, const QByteArray &Content, cReplacementFile::eWaiting Waiting)
{
    return ReplaceFile(
        Path, [&](QIODevice &File) { return File.write(Content) == Content.size(); }, Waiting);
}

bool ReplaceFile(const QString &Path, const std::function<bool(QIODevice &)> &Write, cReplacementFile::eWaiting Waiting)
{
    QDir().mkpath(QFileInfo(Path).path());
    cReplacementFile File(Path, Waiting);
    return File.Create() && Write(File) && File.Replace();
}

void FlushNames(const QString &Folder)
{
    if (const int File = open(QFile::encodeName(Folder), O_RDONLY | O_DIRECTORY | O_CLOEXEC); File >= 0) {
        fsync(File);
        close(File);
    }
}

QString WriteErrorText(const QString &Place, const QString &Reason)
{
    return QObject::tr("Nothing more could be written to %1: %2.").arg(QDir::toNativeSeparators(Place), Reason);
}

QString CompleteFileName(const QString &File, const QString &Suffix)
{
    return Suffix.isEmpty() || File.endsWith('.' + Suffix) ? File : File + '.' + Suffix;
}

QString ReadErrorText(const QString &Path)
{
    char Piece[65536];
    QFile File(Path);
    if (File.open(QIODevice::ReadOnly | QIODevice::Unbuffered)) {
        while (File.read(Piece, sizeof Piece) > 0) {
        }
    }
    if (File.error() == QFile::NoError)
        return {};
    return QObject::tr("%1 can't be read: %2.").arg(QDir::toNativeSeparators(Path), File.errorString());
}
