#pragma once

#include <atomic>

/// The one event log of the process, as every part of the program reports to
/// it. Any thread may report; no report waits or touches a file.
class cEventLogger {
public:
    virtual void EventLoggerReportEvent(const char *Text) = 0;
    virtual void EventLoggerReportNotification(const char *Text) = 0;
    virtual void EventLoggerReportErrorEvent(const char *Text) = 0;
    virtual void EventLoggerReportExplicitErrorEvent(const char *Text) = 0;
    virtual void EventLoggerReportHistory(const char *Text) = 0;
    virtual bool CheckIfErrorLogged() = 0;
    virtual void PermanentlyRemoveAllLogs() = 0;
    virtual void CopyEventLogs() = 0;
    virtual void ArchiveEventLogs(const char *ArchivePath) = 0;
    virtual ~cEventLogger() = default;

    /// Null, with a notice on Qt's debug output, while there is no event logger.
    static cEventLogger *Instance();

    /// Null before the logger is deleted, so that late traces reach nobody.
    static void SetInstance(cEventLogger *Logger);

private:
    static std::atomic<cEventLogger *> mInstance;
};
