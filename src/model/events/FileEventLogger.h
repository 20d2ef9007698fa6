#pragma once

#include "BaseEventLogger.h"

#include <QDir>

/// Keeps the events in text files: the present one and up to ten older ones with numbers behind its name, the highest
/// the oldest. The next start of the program finds the newest events there.
class cFileEventLogger : public cBaseEventLogger {
    Q_OBJECT

public:
    /// How the traces of logs that can't be copied begin.
    static constexpr const char *COPY_FAILURES[] = {"Failed to create directory", "Failed to copy file"};

    cFileEventLogger(const QDir &LogDirectory, const QString &LogFileName, const QDir &ExportDirectory);
    /// Writes what is not yet in the file.
    ~cFileEventLogger() override;

    void InitOnThread() override;

    /// From another thread: returns when all events so far are in the files. Later ones stay in memory.
    void PublicReleaseFiles();

protected:
    void timerEvent(QTimerEvent *) override { Flush(); }
    void InsertEventToList(const sTraceEvent &Event) override;
    void PermanentlyRemoveAllLogsSlot() override;
    void CopyEventLogsSlot() override;
    void ArchiveEventLogsSlot(const QString &ArchivePath) override;

private:
    void ReleaseFile();
    void Flush();
    bool Append(const QByteArray &Lines);
    /// True when the file was full and is now an older one.
    bool Rotate();
    /// Only the first of several failures in a row: each report is an event that has to be written, too.
    void ReportTrouble(const QString &Text);
    void ReadLogFiles();
    QStringList ListLogFiles() const;
    void CleanUpDumpFiles();

    const QDir mLogDirectory;
    const QString mLogFileName;
    const QString mMainLogPath;
    const QDir mExportDirectory;
    /// So many events at the front of the list are in the file.
    int mWritten = 0;
    bool mTroubleReported = false;
    bool mReleased = false;
};
