/*
 * Keeps the event log in files: a main file that is appended to, and numbered older ones. mEvents
 * holds the events in memory and mWritten tells how many of them, from the front, are in the
 * files; Flush writes the rest in batches and rotates the files when the main one has grown too
 * large. At the start the newest files are read back as events of earlier runs. Copies go to the
 * export folder, and archives are made from those copies.
 */
#include "FileEventLogger.h"

#include "base/ArchiveManager.h"
#include "base/Trace.h"

#include <QDirIterator>
#include <QFileInfo>
#include <QTemporaryDir>
#include <QTextStream>

namespace {

// In bytes, checked after writing, so a file may exceed it by the last batch.
constexpr int MAX_FILE_SIZE = 25000;
constexpr int MAX_OLDER_FILES = 10;
/// Between two looks at the size of the file.
constexpr int EVENTS_AT_ONCE = 10;
constexpr int FLUSH_INTERVAL = 1000;

/// Those that are not hidden, by their paths from the folder.
QStringList FilesBelow(const QDir &Folder)
{
    QStringList Names;
    for (QDirIterator Files(Folder.absolutePath(), QDir::Files, QDirIterator::Subdirectories); Files.hasNext();)
        Names.append(Folder.relativeFilePath(Files.next()));
    return Names;
}

/// Each copy replaces a file of its name. Stops at the first that can't be made; returns why, in the words of
/// COPY_FAILURES, or nothing.
QString CopyFiles(const QDir &Source, const QStringList &Names, const QDir &Target)
{
    for (const QString &Name : Names) {
        QFile File(Source.absoluteFilePath(Name));
        const QString Copy = Target.absoluteFilePath(Name);
        const QString Folder = QFileInfo(Copy).path();
        if (!QDir().mkpath(Folder))
            return QString("%1 '%2'").arg(cFileEventLogger::COPY_FAILURES[0], Folder);
        // QFile::copy does not overwrite an existing file.
        QFile::remove(Copy);
        if (!File.copy(Copy))
            return QString("%1 '%2' to '%3' %4")
                .arg(cFileEventLogger::COPY_FAILURES[1], File.fileName(), Copy, File.errorString());
    }
    return {};
}

} // namespace

cFileEventLogger::cFileEventLogger(const QDir &LogDirectory, const QString &LogFileName, const QDir &ExportDirectory)
    : mLogDirectory(LogDirectory), mLogFileName(LogFileName), mMainLogPath(LogDirectory.filePath(LogFileName)),
      mExportDirectory(ExportDirectory)
{
}

cFileEventLogger::~cFileEventLogger()
{
    Flush();
}

void cFileEventLogger::InitOnThread()
{
    // The folder has to exist before ReadLogFiles creates the main file in it. The timer has to be
    // started on the thread of this object, so this can't be done in the constructor.
    mLogDirectory.mkpath(".");
    Rotate();
    ReadLogFiles();
    startTimer(FLUSH_INTERVAL);
}

void cFileEventLogger::PublicReleaseFiles()
{
    // Returns when the events are written and the file is left alone. Must be called from another
    // thread, or it would wait for itself.
    QMetaObject::invokeMethod(this, &cFileEventLogger::ReleaseFile, Qt::BlockingQueuedConnection);
}

void cFileEventLogger::ReleaseFile()
{
    // Before the flag is set, as Append refuses everything afterwards.
    Flush();
    mReleased = true;
}

void cFileEventLogger::InsertEventToList(const sTraceEvent &Event)
{
    // A full list loses its oldest event, so the index of the first unwritten one moves down by
    // one. If the oldest is not written yet, Flush gets a last chance to save it; should that
    // fail, mWritten stays at 0.
    if (mEvents.size() == MAX_EVENTS) {
        if (mWritten == 0)
            Flush();
        mWritten = std::max(mWritten - 1, 0);
    }
    cBaseEventLogger::InsertEventToList(Event);
}

void cFileEventLogger::Flush()
{
    // 23 waiting events go out as 10, 10 and 3. After a failure mWritten is unchanged, so the next
    // call starts again with the same batch.
    while (mWritten < mEvents.size()) {
        const int End = std::min(mWritten + EVENTS_AT_ONCE, mEvents.size());
        QByteArray Lines;
        QTextStream Stream(&Lines);
        Stream.setCodec("UTF-8");
        for (int i = mWritten; i < End; ++i)
            Stream << mEvents[i];
        Stream.flush();
        if (!Append(Lines))
            return;
        mWritten = End;
        // The main file has just been renamed; appending nothing creates a new, empty one.
        if (Rotate())
            Append({});
    }
}

/// All or nothing: half a line would spoil the next one, too.
bool cFileEventLogger::Append(const QByteArray &Lines)
{
    if (mReleased)
        return false;
    QFile File(mMainLogPath);
    // Taken before writing, to cut off a partial write below.
    const qint64 Size = File.size();
    // Unbuffered, so that the result of the write tells what reached the file; with a buffer a
    // full disk would show only later.
    const bool Opened = File.open(QIODevice::Append | QIODevice::Unbuffered);
    if (Opened && File.write(Lines) == Lines.size())
        return true;
    ReportTrouble(QString("Failed to open log file: %1\n%2").arg(File.errorString(), mMainLogPath));
    if (Opened)
        File.resize(Size);
    return false;
}

bool cFileEventLogger::Rotate()
{
    if (QFileInfo(mMainLogPath).size() <= MAX_FILE_SIZE) {
        // The main file is at its normal size, so the next trouble is worth a report again.
        mTroubleReported = false;
        return false;
    }
    const auto Name = [this](int Age) { return Age ? mMainLogPath + "." + QString::number(Age) : mMainLogPath; };
    // Looks for the first free number, or stops at the last, whose file is deleted. With the main
    // file, ".1" and ".2" present, Age becomes 3; then ".2" moves to ".3", ".1" to ".2" and the
    // main file to ".1". The highest goes first because QFile::rename does not overwrite.
    int Age = 1;
    while (Age < MAX_OLDER_FILES && QFile::exists(Name(Age)))
        ++Age;
    QFile::remove(Name(Age));
    for (; Age > 0; --Age) {
        if (!QFile::rename(Name(Age - 1), Name(Age)))
            ReportTrouble("Failed to move file while rotating event logs");
    }
    return true;
}

void cFileEventLogger::ReportTrouble(const QString &Text)
{
    // Only the first trouble is traced until Rotate resets the flag. Otherwise each failed flush
    // would add a further report.
    if (!std::exchange(mTroubleReported, true))
        ERR_TRACE("%s", qPrintable(Text));
}

QStringList cFileEventLogger::ListLogFiles() const
{
    // Reversed order puts the main file last and ".1" right before it when both exist, so older
    // events are read before newer ones.
    return mLogDirectory.entryList({mLogFileName + "*"}, QDir::Files, QDir::Name | QDir::Reversed);
}

void cFileEventLogger::ReadLogFiles()
{
    mEvents.clear();
    const QStringList Names = ListLogFiles();
    for (const QString &Name : Names.mid(std::max(Names.size() - 2, 0))) {
        QFile File(mLogDirectory.filePath(Name));
        if (!File.open(QIODevice::ReadOnly)) {
            ERR_TRACE("Could not open file %s", qPrintable(File.fileName()));
            continue;
        }
        QTextStream Stream(&File);
        Stream.setCodec("UTF-8");
        while (!Stream.atEnd()) {
            sTraceEvent Event;
            Stream >> Event;
            // The base class is called directly: the override could flush, and would write events
            // that have just been read from the files.
            cBaseEventLogger::InsertEventToList(Event);
        }
    }
    mWritten = mEvents.size();
    mNextSequenceNumber = std::min(mNextSequenceNumber, mWritten);
    // Three events that were read get -3, -2 and -1. The negative numbers are how a client
    // recognises earlier runs.
    for (int i = 0; i < mWritten; ++i)
        mEvents[i].mSequenceNumber = i - mWritten;
    Append({});
}

void cFileEventLogger::PermanentlyRemoveAllLogsSlot()
{
    for (const QString &Name : ListLogFiles())
        QFile::remove(mLogDirectory.filePath(Name));
    CleanUpDumpFiles();
    mErrorLogged = false;
    emit EventLogsCleared();
    // With the files gone this empties the list in memory, unwritten events included, and creates
    // a new main file.
    ReadLogFiles();
}

void cFileEventLogger::CleanUpDumpFiles()
{
    const QStringList Names = mLogDirectory.entryList({"*.dmp"}, QDir::Files);
    for (const QString &Name : Names)
        QFile::remove(mLogDirectory.filePath(Name));
    if (!Names.isEmpty())
        DIAGNOSTIC_TRACE("Removed %d dump files from %s", Names.size(), qPrintable(mLogDirectory.path()));
}

void cFileEventLogger::CopyEventLogsSlot()
{
    // The newest events may still be in memory only and would be missing from the copies.
    Flush();
    const QString Error = CopyFiles(mLogDirectory, FilesBelow(mLogDirectory), mExportDirectory);
    if (Error.isEmpty()) {
        emit EventLogsCopied();
        return;
    }
    // Whoever waits for the copies hears first why there are none.
    ERR_TRACE("%s", qPrintable(Error));
    RunLater([this] { emit EventLogsCopied(); });
}

void cFileEventLogger::ArchiveEventLogsSlot(const QString &ArchivePath)
{
    // An older file must not pass for the new archive.
    QFile::remove(ArchivePath);
    // The folder is in the user's home: whatever else lies there is neither given away nor deleted.
    QStringList Copies;
    for (const QString &Name : FilesBelow(mLogDirectory)) {
        if (mExportDirectory.exists(Name))
            Copies.append(Name);
    }
    const QTemporaryDir Work;
    // Bears the name of the export folder inside the temporary one, which is deleted with its
    // content when Work goes out of scope.
    const QDir Folder(Work.filePath(mExportDirectory.dirName()));
    const QString Error = Work.isValid() ? CopyFiles(mExportDirectory, Copies, Folder) : Work.errorString();
    if (Error.isEmpty())
        cArchiveManager::ArchiveDirectory(Folder.path(), ArchivePath, cArchiveManager::eGzip);
    else
        ERR_TRACE("%s", qPrintable(Error));
    if (!std::ranges::all_of(Copies, [this](auto &Name) { return QFile::remove(mExportDirectory.filePath(Name)); }))
        ERR_TRACE("Failed to remove export directory");
    // Removes the folder only if it is empty, so other files in it keep it in place.
    QDir().rmdir(mExportDirectory.absolutePath());
    // The file itself is the proof of success, whichever step may have failed before.
    emit EventLogsArchived(QFile::exists(ArchivePath));
}
