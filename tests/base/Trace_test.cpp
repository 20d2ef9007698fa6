/*
 * Checks where each kind of trace goes: to standard output, to the event logger or, when there is
 * no logger, to Qt's debug output. The logger and the Qt message handler both append to Reports,
 * so one list shows what arrived and in which order. The fixture redirects the global handlers
 * around each case, and two further tests cover an output that nobody reads and a text that is too
 * long.
 */
#include "base/EventLogger.h"
#include "base/Trace.h"

#include <gmock/gmock.h>
#include <QLoggingCategory>

#include <unistd.h>

namespace {

/// Both what the event logger and what Qt's debug output got.
std::vector<std::string> Reports;

class cRecordingLogger : public cEventLogger {
public:
    // The logger is in force for exactly as long as this object lives, so a block around it is
    // enough to test with and without one.
    cRecordingLogger() { SetInstance(this); }
    ~cRecordingLogger() override { SetInstance(nullptr); }

    void EventLoggerReportEvent(const char *Text) override { Add("event", Text); }
    void EventLoggerReportNotification(const char *Text) override { Add("notification", Text); }
    void EventLoggerReportErrorEvent(const char *Text) override { Add("error", Text); }
    void EventLoggerReportExplicitErrorEvent(const char *Text) override { Add("explicit error", Text); }
    void EventLoggerReportHistory(const char *Text) override { Add("history", Text); }
    bool CheckIfErrorLogged() override { return false; }
    void PermanentlyRemoveAllLogs() override { }
    void CopyEventLogs() override { }
    void ArchiveEventLogs(const char *) override { }

private:
    static void Add(const char *Kind, const char *Text) { Reports.push_back(std::string(Kind) + ": " + Text); }
};

using fTrace = void (*)(const char *File, int Line, const char *Function, const char *Format, ...);

struct sTraceCase {
    const char *mName;
    fTrace mTrace;
    const char *mLine;
    /// With an event logger, and without.
    std::vector<std::string> mReports;
    std::vector<std::string> mDebugOutput;
};

class cTraceTest : public testing::TestWithParam<sTraceCase> {
protected:
    cTraceTest()
    {
        Reports.clear();
        // Empty rules let debug messages through; the destructor turns them off again. The handler
        // is a plain function pointer and can't capture anything, which is why Reports is global.
        QLoggingCategory::setFilterRules({});
        qInstallMessageHandler(
            [](QtMsgType, const QMessageLogContext &, const QString &Text) { Reports.push_back(Text.toStdString()); });
    }
    ~cTraceTest() override
    {
        qInstallMessageHandler(nullptr);
        QLoggingCategory::setFilterRules("*.debug=false");
        gTraceObserver = mObserver;
    }

    static std::string Trace()
    {
        testing::internal::CaptureStdout();
        GetParam().mTrace("src/Rack.cpp", 25, "Function", "Unit %d", 7);
        return testing::internal::GetCapturedStdout();
    }

    // Takes the observer out before the constructor's body runs, so it doesn't see the errors that
    // are traced here on purpose. The destructor puts it back.
    const decltype(gTraceObserver)::value_type mObserver = gTraceObserver.exchange(nullptr);
};

TEST_P(cTraceTest, GoesWhereItsKindBelongs)
{
    {
        const cRecordingLogger Logger;
        EXPECT_EQ(GetParam().mLine, Trace());
        EXPECT_EQ(GetParam().mReports, Reports);
        // Otherwise what the logger got would also count as debug output in the second half.
        Reports.clear();
    }
    EXPECT_EQ(GetParam().mLine, Trace());
    EXPECT_EQ(GetParam().mDebugOutput, Reports);
}

const std::string NO_LOGGER = "Event Logger has not been created yet!";
// Without a line break: standard output gets one, reports don't.
const std::string ERROR_LINE = "ERROR: Unit 7\t(file:///src/Rack.cpp:25:)";
constexpr const char *NOTIFICATION_LINE = "Notification: Unit 7\t(file:///src/Rack.cpp:25:)\n";

INSTANTIATE_TEST_SUITE_P(
    Trace, cTraceTest,
    testing::Values(
        sTraceCase{"Plain", DebugTrace, "Unit 7\t(file:///src/Rack.cpp:25:)\n", {}, {}},
        sTraceCase{"Error",
                   DebugErrTrace,
                   "ERROR: Unit 7\t(file:///src/Rack.cpp:25:)\n",
                   {"error: " + ERROR_LINE},
                   {NO_LOGGER, ERROR_LINE}},
        sTraceCase{"Notification", DebugNotifTrace, NOTIFICATION_LINE, {"notification: Unit 7"}, {NO_LOGGER, "Unit 7"}},
        sTraceCase{"History", DebugHistoryTrace, NOTIFICATION_LINE, {"history: Unit 7"}, {NO_LOGGER, "Unit 7"}},
        sTraceCase{"Diagnostic", DebugDiagnosticTrace, "", {"event: Unit 7"}, {NO_LOGGER, "Unit 7"}}),
    [](const auto &Case) { return Case.param.mName; });

TEST(Trace, NeverWaitsForSomebodyToRead)
{
    int Ends[2];
    ASSERT_EQ(pipe(Ends), 0);
    const int Before = dup(STDOUT_FILENO);
    dup2(Ends[1], STDOUT_FILENO);
    // 10000 lines are far more than a pipe holds. Its reading end stays open but unread, so a
    // write that waits would hang the test here; getting past the loop is the check.
    for (int Line = 0; Line < 10000; ++Line)
        TRACE("%d", Line);
    // Standard output must be back before the pipe is closed, or later output would be lost.
    dup2(Before, STDOUT_FILENO);
    for (const int Descriptor : {Before, Ends[0], Ends[1]})
        close(Descriptor);
}

TEST(Trace, ALongTextIsCut)
{
    testing::internal::CaptureStdout();
    TRACE("%s", std::string(600, 'x').c_str());
    const std::string Line = testing::internal::GetCapturedStdout();
    // Of 600 characters 511 remain, and the tab in front of the place in the source still follows
    // them.
    EXPECT_EQ(std::string(511, 'x') + "\t", Line.substr(0, 512));
}

} // namespace
