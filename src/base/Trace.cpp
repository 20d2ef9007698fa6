/*
 * Formats a message, cuts it, and sends it to standard output, the event log or both. WriteLine
 * puts out a line only when poll finds room; lines of errors and notifications go to
 * gTraceObserver instead while one is set. Report hands the text to the event logger, or to qDebug
 * while there is none. LetNoOutputWait prepares the outputs themselves.
 */
#include "Trace.h"

#include "EventLogger.h"
#include "Fields.h"
#include "FormatText.h"

#include <QDebug>

#include <fcntl.h>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <mutex>
#include <string>

namespace {

constexpr std::size_t MOST_BYTES = 511;

/// Between the look whether there is room and the line that takes it.
std::mutex TraceMutex;

std::string MakeLine(const char *Prefix, const std::string &Text, const char *File, int Line)
{
    return Prefix + Text + "\t(file:///" + File + ":" + std::to_string(Line) + ":)";
}

void WriteLine(std::string Line)
{
    Line += '\n';
    pollfd Output = {STDOUT_FILENO, POLLOUT, 0};
    std::lock_guard Lock(TraceMutex);
    // Zero means no room at this moment. An error of poll, -1, still goes on to the write.
    if (poll(&Output, 1, 0) == 0)
        return;
    [[maybe_unused]] const auto Written = write(STDOUT_FILENO, Line.data(), Line.size());
}

void WriteOrObserve(const std::string &Line)
{
    if (const auto Observer = gTraceObserver.load())
        Observer(Line.c_str());
    else
        WriteLine(Line);
}

void Report(void (cEventLogger::*ReportOperation)(const char *), const char *Text)
{
    if (cEventLogger *Logger = cEventLogger::Instance())
        (Logger->*ReportOperation)(Text);
    else
        qDebug("%s", Text);
}

} // namespace

void LetNoOutputWait()
{
    // With the signal ignored, writing to a pipe that has lost its reader fails with EPIPE instead
    // of ending the program.
    std::signal(SIGPIPE, SIG_IGN);
    for (const int Output : {STDOUT_FILENO, STDERR_FILENO}) {
        struct stat Status;
        // Regular files don't wait, and one opened anew would be written from its beginning, over
        // what is there.
        if (fstat(Output, &Status) != 0 || S_ISREG(Status.st_mode))
            continue;
        // Opened anew: other programs that have the same output may rely on its waiting.
        const std::string Path = "/dev/fd/" + std::to_string(Output);
        const int Own = open(Path.c_str(), O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
        if (Own < 0)
            continue;
        // The new opening takes the old number, so whatever writes to that number no longer waits.
        // The duplicate doesn't inherit O_CLOEXEC: child programs still get the output.
        dup2(Own, Output);
        close(Own);
    }
}

// A va_list can't be handed on without naming it, hence the three lines that each function repeats.
#define FORMAT_TRACE_TEXT(Text)                                                               \
    va_list Arguments;                                                                        \
    va_start(Arguments, Format);                                                              \
    const std::string Text = CutText(AsUTF8(FormatArguments(Format, Arguments)), MOST_BYTES); \
    va_end(Arguments)

void DebugTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    WriteLine(MakeLine("", Text, File, Line));
}

void DebugErrTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    // The log gets this line with its prefix and place, while notifications and history are logged
    // as bare text.
    const std::string Whole = MakeLine("ERROR: ", Text, File, Line);
    WriteOrObserve(Whole);
    Report(&cEventLogger::EventLoggerReportErrorEvent, Whole.c_str());
}

void DebugNotifTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    WriteOrObserve(MakeLine("Notification: ", Text, File, Line));
    Report(&cEventLogger::EventLoggerReportNotification, Text.c_str());
}

void DebugHistoryTrace(const char *File, int Line, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    WriteOrObserve(MakeLine("Notification: ", Text, File, Line));
    Report(&cEventLogger::EventLoggerReportHistory, Text.c_str());
}

void DebugDiagnosticTrace(const char *, int, const char *, const char *Format, ...)
{
    FORMAT_TRACE_TEXT(Text);
    Report(&cEventLogger::EventLoggerReportEvent, Text.c_str());
}
