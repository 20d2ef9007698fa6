#include "Trace.h"

#include "EventLogger.h"
#include "Fields.h"
#include "FormatText.h"

#include <QDebug>

#include <atomic>
#include <cstdio>
#include <mutex>
#include <string>

namespace {

constexpr std::size_t MOST_BYTES = 511;

/// Keeps the lines of several threads whole.
std::recursive_mutex TraceMutex;

std::atomic<fErrorTraceObserver> ErrorTraceObserver = nullptr;

std::string MakeLine(const char *Prefix, const std::string &Text, const char *File, int Line)
{
    return Prefix + Text + "\t(file:///" + File + ":" + std::to_string(Line) + ":)";
}

void WriteLine(const std::string &Line)
{
    std::lock_guard Lock(TraceMutex);
    fwrite(Line.data(), 1, Line.size(), stdout);
    fputc('\n', stdout);
    fflush(stdout);
}

void Report(void (cEventLogger::*ReportOperation)(const char *), const char *Text)
{
    if (cEventLogger *Logger = cEventLogger::Instance())
        (Logger->*ReportOperation)(Text);
    else
        qDebug("%s", Text);
}

} // namespace

void SetErrorTraceObserver(fErrorTraceObserver Observer)
{
    ErrorTraceObserver = Observer;
}

// A va_list can't be handed on without naming it, hence the three lines that each function repeats.
#define FORMAT_TRACE_TEXT(Text)                                                       \
    va_list Arguments;                                                                \
    va_start(Arguments, Format);                                                      \
    const std::string Text = CutText(FormatArguments(Format, Arguments), MOST_BYTES); \
    va_end(Arguments)

void DebugTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    WriteLine(MakeLine("", Text, File, Line));
}

void DebugErrTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    if (fErrorTraceObserver Observer = ErrorTraceObserver)
        Observer(Text.c_str());
    const std::string Whole = MakeLine("ERROR: ", Text, File, Line);
    WriteLine(Whole);
    Report(&cEventLogger::EventLoggerReportErrorEvent, Whole.c_str());
}

void DebugNotifTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    WriteLine(MakeLine("Notification: ", Text, File, Line));
    Report(&cEventLogger::EventLoggerReportNotification, Text.c_str());
}

void DebugHistoryTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    WriteLine(MakeLine("Notification: ", Text, File, Line));
    Report(&cEventLogger::EventLoggerReportHistory, Text.c_str());
}

void DebugDiagnosticTrace(const char *, int, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    Report(&cEventLogger::EventLoggerReportEvent, Text.c_str());
}
