/*
 * Feeds two scripted logs to the event log views and checks merging, clearing, export and the
 * limit on events. A log answers a view that registers with its prior events and then sends each
 * new one to everybody registered. The views find the program's log when they are made and the
 * unit's log through FollowUnit(); Deliver() moves the messages. Prior events therefore have to be
 * in place before a view connects.
 */
#include "MessagingCoreTest.h"
#include "TimeZone.h"

#include "app/services/EventLogViews.h"
#include "model/protocol/EventLog.h"

#include <QCoreApplication>
#include <QFile>
#include <QTemporaryDir>

using testing::ElementsAre;

namespace {

/// A log that says what the test wants.
class cLog : public cNetObject {
public:
    explicit cLog(const char *Name) : cNetObject(Name, END_OF_EVENT_LOG_PARAMETERS - PARAMETER_BASE) { }
    // Done here because the overrides below are out of reach once this destructor has ended and
    // the base class takes over.
    ~cLog() override { Unregister(); }

    // Numbers continue from mSequenceNumber. A test that fills mPrior sets it to the last number
    // used there, so that new events follow on.
    void Report(const std::string &Text, EventLogger::eEventLogLevel Level = EventLogger::eHistory, int Minute = 0)
    {
        const sTraceEvent Event = {At(Minute), Text, Level, -1, ++mSequenceNumber};
        mSendMessage.SetLength(Event.PackZuNetMessageLength());
        Event.PackZuNetMessage(mSendMessage, 0);
        InformEverybodyOf(M_EVENT_LOG_NEW_EVENT);
    }

    // Sends mPrior as one message: a flag, the count and then the events back to back. SetValues()
    // comes first to find out where the events begin; the header is written again once the message
    // has its full length. Other methods get no answer.
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD Method, UWORD) override
    {
        if (Method != M_EVENT_LOG_PRIOR_EVENTS)
            return;
        mSendMessage.SetValues(true, UWORD(mPrior.size()));
        UWORD Offset = mSendMessage.mLength;
        UWORD Length = Offset;
        for (const sTraceEvent &Event : mPrior)
            Length = UWORD(Length + Event.PackZuNetMessageLength());
        mSendMessage.SetLength(Length);
        mSendMessage.SetDataBufferUBYTE(1, 0);
        mSendMessage.SetDataBufferUWORD(UWORD(mPrior.size()), 1);
        // Each call returns the offset at which the next event starts.
        for (const sTraceEvent &Event : mPrior)
            Offset = Event.PackZuNetMessage(mSendMessage, Offset);
        SendTo(ConnectionId, Handle, Method);
    }

    // A marker becomes an ordinary event of this log, so it gets a number and is counted in the
    // export.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        if (Message.mMethod == M_EVENT_LOG_ADD_SUPPRESSION_MARKER)
            Report(EVENT_LOG_SUPPRESSION_MARKER, EventLogger::eEvent);
        else
            cNetObject::EntrypointMessage(Message);
    }

    static QDateTime At(int Minute) { return {{2026, 1, 1}, {20, Minute}}; }

    QList<sTraceEvent> mPrior;
    SLONG mSequenceNumber = 0;
};

class cEventLogViewsTest : public cMessagingCoreTest {
protected:
    // Not part of the constructor, so that a test can fill the logs first.
    void Start()
    {
        mViews.emplace();
        Deliver();
    }

    static std::vector<std::string> Texts(const cEventLogViews::tEvents &Events)
    {
        std::vector<std::string> Texts;
        for (const cEventLogItem *Event : Events.items())
            Texts.push_back(Event->GetText().toStdString());
        return Texts;
    }

    // Declared before mViews, so the views are destroyed while both logs still exist.
    cLog mProgram{"Event Log Server"};
    cLog mUnit{"Log of the unit"};
    std::optional<cEventLogViews> mViews;
};

TEST_F(cEventLogViewsTest, MergeBothLogsInOrderOfTimeWithEarlierRunsFirst)
{
    // Number -1 marks an event of an earlier run. It comes first although 20:50 is later than all
    // the others. Of the two events at 20:01 the unit's comes first, and the line break in
    // "unit,\n0" is shown as a space.
    mProgram.mPrior = {{cLog::At(50), "program, yesterday", {}, -1, -1}, {cLog::At(1), "program, 1", {}, -1, 1}};
    mUnit.mPrior = {{cLog::At(0), "unit,\n0", {}, -1, 1}, {cLog::At(1), "unit, 1", EventLogger::eError, -1, 2}};
    mProgram.mSequenceNumber = 1;
    mUnit.mSequenceNumber = 2;
    Start();
    std::vector<std::pair<int, QString>> Errors;
    QObject::connect(&*mViews, &cEventLogViews::ErrorOccurred,
                     [&](int Row, const QString &Text) { Errors.emplace_back(Row, Text); });
    mViews->FollowUnit("Log of the unit");
    Deliver();
    mProgram.Report("program, 2", EventLogger::eExplicitError, 2);
    Deliver();

    EXPECT_THAT(Texts(mViews->GetCombinedEvents()),
                ElementsAre("program, yesterday", "unit, 0", "unit, 1", "program, 1", "program, 2"));
    const QString Prior = "Unit Errors occurred prior to connection, review Event Logs for more information";
    const QString Now = "Error occurred, review Event Logs for more information";
    // The rows are those of the combined list: "unit, 1" is in row 2 and "program, 2" in row 4. An
    // error that was already in the log when the view connected gets the other text.
    EXPECT_THAT(Errors, ElementsAre(std::pair(2, Prior), std::pair(4, Now)));
}

TEST_F(cEventLogViewsTest, ClearingHidesWhatTheLogsAndTheExportKeep)
{
    // Summer time takes the hour of these events from this computer.
    const cTimeZone Zone("WIN0SUM,J1/20,J300/2");
    Start();
    mViews->FollowUnit("Log of the unit");
    Deliver();
    mProgram.Report("before", EventLogger::eNotification, 1);
    mUnit.Report("unit, before", EventLogger::eHistory, 2);
    Deliver();
    // Hides by marker and deletes nothing. The export below therefore counts three program events
    // ("before", the marker, "after") and two of the unit ("unit, before", the marker).
    mViews->suppressOldEvents();
    Deliver();
    EXPECT_TRUE(mViews->GetCombinedEvents().isEmpty());
    mProgram.Report("after", EventLogger::eHistory, 3);
    Deliver();
    EXPECT_THAT(Texts(mViews->GetLocalEvents()), ElementsAre("after"));

    const QTemporaryDir Folder;
    // An empty string means success; otherwise the text tells what went wrong.
    ASSERT_EQ(mViews->writeEventLogs(Folder.filePath("Log.txt"), "'Hall' at 10.0.0.2"), "");
    QFile File(Folder.filePath("Log.txt"));
    ASSERT_TRUE(File.open(QFile::ReadOnly));
    const QByteArray Log = File.readAll();
    EXPECT_TRUE(Log.startsWith("System Manager Event Logs V1.30 - Rev. 75914\nConnected to unit 'Hall' at 10.0.0.2\n"
                               "Total System Manager Events: 3\nTotal Unit Events: 2\n\n"));
    EXPECT_TRUE(Log.contains("\n01/01/2026 20:01:00      (NOTIFICATION)      :before\n"));
    EXPECT_TRUE(Log.contains("\n01/01/2026 20:03:00        (HISTORY)         :: [MNGR] after\n"));

    ExpectErrorTrace("Could not open file");
    EXPECT_THAT(mViews->writeEventLogs(Folder.filePath("No such folder/Log.txt"), {}).toStdString(),
                testing::EndsWith("No such folder: No such file or directory."));
}

TEST_F(cEventLogViewsTest, KeepABoundedNumberOfEvents)
{
    Start();
    // Of 3001 events 2501 are kept, so the oldest 500, numbers 0 to 499, are gone and "event 500"
    // is the first.
    for (int i = 0; i < 3001; ++i)
        mProgram.Report("event " + std::to_string(i));
    Deliver();
    EXPECT_EQ(mViews->GetLocalEvents().count(), 2501);
    EXPECT_EQ(mViews->GetCombinedEvents().count(), 2501);
    EXPECT_EQ(Texts(mViews->GetLocalEvents()).front(), "event 500");
}

} // namespace
