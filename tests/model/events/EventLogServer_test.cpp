/*
 * Runs the event log server with a real file logger in a temporary folder and checks the messages
 * it exchanges with its clients. Requests go to the server, the logger does the work in its own
 * thread, and the answers come back as messages; Settle takes a test through this whole path. The
 * first fixture records raw messages to check their layout, and the second adds a real log client
 * to check its signals and the files it writes. Most tests depend on the order in which requests
 * are sent, delivered and settled.
 */
#include "FullDisk.h"
#include "MessagingCoreTest.h"

#include "base/ArchiveManager.h"
#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "model/events/EventLogClient.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLogServer.h"
#include "model/events/FileEventLogger.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <optional>
#include <random>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Spelled out as numbers, so a change to the protocol makes these tests fail. The gap at 0x1002 is
// the parameter of the historic events, whose subscribers are counted in CopiesAndRemovesTheLogs.
enum : UWORD {
    NEW_EVENT = 0x1000,
    PRIOR_EVENTS = 0x1001,
    LOGS_CLEARED = 0x1003,
    SEND_PRIOR_EVENTS = 0x1004,
    REMOVE_ALL_LOGS = 0x1005,
    COPY_LOGS = 0x1006,
    LOGS_COPIED = 0x1007,
    SEND_ARCHIVE = 0x1008,
    ARCHIVE_PART = 0x1009,
    ARCHIVE_FAILED = 0x100A,
    ADD_SUPPRESSION_MARKER = 0x100B
};

class EventLogServer : public cMessagingCoreTest {
protected:
    // Links the client to three kinds of message only. Prior events are left out, so those it
    // receives are answers to its own requests.
    EventLogServer()
    {
        cFileLocations::SetRoot(mFolder.path());
        // Made here and not with the other members, so that the root folder is set first. A test
        // can also take the server away.
        mServer.emplace("Event Log Server");
        for (const UWORD Method : {NEW_EVENT, LOGS_CLEARED, LOGS_COPIED})
            Link({.mSourceParam = Method,
                  .mDestParam = Method,
                  .mSourcePath = "Event Log Server",
                  .mDestinationPath = "Client"});
    }

    // The root is shared by the whole process, so later tests must not be left with a folder that
    // is about to be removed.
    ~EventLogServer() override { cFileLocations::SetRoot(QDir::homePath()); }

    /// Delivers what was sent, lets the logger do it, and delivers what comes of it.
    void Settle()
    {
        // Brings the requests to the server, which hands its work to the logger.
        Deliver();
        // This empty call waits its turn behind the work already queued in the logger's thread and
        // returns when that is done. It would block for ever if the logger lived in the calling
        // thread.
        QMetaObject::invokeMethod(
            cBaseEventLogger::BaseEventLoggerInstance(), [] {}, Qt::BlockingQueuedConnection);
        // Runs what the logger has posted back to this thread; the tick after it delivers the
        // messages that result.
        QCoreApplication::sendPostedEvents();
        Tick();
    }

    /// The texts of the events in the messages with this method, from that offset on.
    std::vector<std::string> Texts(UWORD Method, UWORD Offset) const
    {
        std::vector<std::string> Texts;
        for (const cZuNetMessage &Message : mClient.mMessages) {
            // Unpacking returns the offset behind the event, so one message can hold several.
            // Prior events start at offset 3, behind their header.
            for (UWORD Next = Offset; Message.mMethod == Method && Next < Message.mLength;) {
                sTraceEvent Event;
                Next = Event.UnpackZuNetMessage(Message, Next);
                Texts.push_back(Event.mText);
            }
        }
        return Texts;
    }

    /// Random bytes, which can't be packed: their archive has three parts.
    QByteArray WriteCopiedLog() const
    {
        // The generator has its default seed, so each run writes the same bytes. As they don't
        // shrink, the archive stays above the 79992 bytes of two parts.
        std::mt19937 Random;
        QByteArray Bytes(100000, 0);
        std::ranges::generate(Bytes, [&] { return char(Random()); });
        EXPECT_TRUE(ReplaceFile(mFolder.filePath("ExportedEventLogs/M"), Bytes));
        return Bytes;
    }

    // Gives a text for a file that can't be opened, so that it differs from an empty one.
    QByteArray Read(const QString &Name) const
    {
        QFile File(mFolder.filePath(Name));
        return File.open(QIODevice::ReadOnly) ? File.readAll() : "missing";
    }

    // The order of these members counts: the folder is made first and removed last, and the server
    // goes before the controller of its logger.
    const QTemporaryDir mFolder;
    cEventLoggerController mController{
        new cFileEventLogger(mFolder.filePath("Logs"), "M", mFolder.filePath("ExportedEventLogs"))};
    std::optional<cEventLogServer> mServer;
    cRecordingObject mClient{"Client"};
};

class EventLogClient : public EventLogServer {
protected:
    // Links the client to new events, copy controls and historic events, and settles so that each
    // test begins with these links in place.
    EventLogClient()
    {
        QObject::connect(&mLogClient, &cEventLogClient::EventLogsReceived,
                         [this](bool Success) { mEnds.push_back(Success); });
        mLogClient.LinkToServer("Event Log Server", true);
        mLogClient.LinkCopyControls("Event Log Server");
        mLogClient.LinkHistoric("Event Log Server");
        Settle();
    }

    /// Asks for the archive and delivers its parts; Ends lets the client write them.
    void Ask(const QString &Name)
    {
        // The second request comes before anything is delivered, so it must be refused because the
        // first is under way.
        EXPECT_TRUE(mLogClient.GetEventLogs(mFolder.filePath(Name)));
        EXPECT_FALSE(mLogClient.GetEventLogs(mFolder.filePath("Second"))) << "one at a time";
        // Settle runs posted events before its final tick, so the parts which that tick delivers
        // are not written until Ends is called.
        Settle();
    }

    /// How the downloads have ended since the last call.
    std::vector<bool> Ends()
    {
        QCoreApplication::sendPostedEvents();
        // Empties the list, so each check sees only the downloads that ended since the one before.
        return std::exchange(mEnds, {});
    }

    cEventLogClient mLogClient{"Log Client"};
    std::vector<bool> mEnds;
};

} // namespace

// A marker arrives like any other event, told apart by its text alone.
TEST_F(EventLogServer, TellsSubscribersWhatHappens)
{
    DIAGNOSTIC_TRACE("first");
    mClient.Send(*mServer, ADD_SUPPRESSION_MARKER);
    Settle();
    EXPECT_THAT(Texts(NEW_EVENT, 0), ElementsAre("first", "EVENT_LOG_SUPPRESSION_MARKER"));

    // The logs are copied before they are removed, so the copy must still be there afterwards.
    // Each answer comes once and without data.
    mClient.Send(*mServer, COPY_LOGS);
    mClient.Send(*mServer, REMOVE_ALL_LOGS);
    Settle();
    EXPECT_THAT(mClient.Received(LOGS_COPIED), ElementsAre(IsEmpty()));
    EXPECT_THAT(mClient.Received(LOGS_CLEARED), ElementsAre(IsEmpty()));
    EXPECT_TRUE(QFile::exists(mFolder.filePath("ExportedEventLogs/M")));
}

// The client makes no links of its own: LinkToClient must set them up in both directions, for
// events and for requests.
TEST_F(EventLogServer, LinksAClientThatDoesNotDoItItself)
{
    struct sClient : cNetObject {
        sClient() : cNetObject("Passive", 12) { }
        ~sClient() override { Unregister(); }
        void EntrypointMessage(cZuNetMessage &Message) override
        {
            // Methods below PARAMETER_BASE go to the base class, which needs them to make the
            // links; only the others are recorded.
            if (Message.mMethod < PARAMETER_BASE)
                cNetObject::EntrypointMessage(Message);
            else
                mHeard.push_back(Message.mMethod);
        }
        using cNetObject::InformEverybody;
        std::vector<UWORD> mHeard;
    } Client;
    mServer->LinkToClient("Passive");
    DIAGNOSTIC_TRACE("first");
    Settle();
    // These requests are addressed to nobody. They reach the server only if LinkToClient has
    // linked these parameters to it.
    for (const UWORD Request : {SEND_PRIOR_EVENTS, COPY_LOGS, REMOVE_ALL_LOGS})
        Client.InformEverybody(Request);
    Settle();
    EXPECT_THAT(Client.mHeard, ElementsAre(NEW_EVENT, PRIOR_EVENTS, LOGS_COPIED, LOGS_CLEARED));
}

TEST_F(EventLogServer, SendsPriorEventsToThoseWhoAsk)
{
    mClient.Send(*mServer, SEND_PRIOR_EVENTS);
    Settle();
    EXPECT_THAT(mClient.Received(PRIOR_EVENTS), IsEmpty()) << "nothing has happened";

    // A text of 511 characters makes an event of 535 bytes, so 74 of them and the header make a
    // message of 39593. A thousand events fill 13 messages with 962 and leave 38 for the last.
    const std::string Text(511, 'x');
    for (int i = 0; i < 1000; ++i)
        DIAGNOSTIC_TRACE("%s", Text.c_str());
    cRecordingObject Subscriber("Subscriber");
    // A link with mSync set brings the subscriber the events so far without a request of its own.
    Link({.mSourceParam = PRIOR_EVENTS,
          .mDestParam = PRIOR_EVENTS,
          .mSourcePath = "Event Log Server",
          .mDestinationPath = "Subscriber",
          .mSync = true});
    Settle();
    const auto Parts = Subscriber.Received(PRIOR_EVENTS);
    ASSERT_THAT(Parts, SizeIs(14));
    for (const auto &Part : Parts) {
        const bool IsLast = &Part == &Parts.back();
        const int Count = IsLast ? 38 : 74;
        EXPECT_THAT(Part, SizeIs(3 + Count * 535));
        // The header is a flag for the last part, a zero and the number of events.
        EXPECT_THAT(std::vector(Part.begin(), Part.begin() + 3), ElementsAre(IsLast, 0, Count));
    }
    EXPECT_THAT(mClient.Received(PRIOR_EVENTS), IsEmpty()) << "another one asked";

    // The second request doesn't wait for the first to be answered, yet both get a full set: 2 *
    // 14 messages with 2000 events.
    mClient.Send(*mServer, SEND_PRIOR_EVENTS);
    mClient.Send(*mServer, SEND_PRIOR_EVENTS);
    Settle();
    EXPECT_THAT(mClient.Received(PRIOR_EVENTS), SizeIs(28)) << "once for each request";
    EXPECT_EQ(Texts(PRIOR_EVENTS, 3), std::vector<std::string>(2000, Text));
}

TEST_F(EventLogServer, SendsAnArchiveOfTheCopiedLogs)
{
    const QByteArray Bytes = WriteCopiedLog();
    cRecordingObject Late("Late");
    // Both requests are sent before anything is delivered, so the second one finds the first under
    // way and fails without receiving a part.
    mClient.Send(*mServer, SEND_ARCHIVE);
    Late.Send(*mServer, SEND_ARCHIVE);
    Settle();
    EXPECT_THAT(Late.Received(ARCHIVE_FAILED), SizeIs(1)) << "one at a time";
    EXPECT_THAT(Late.Received(ARCHIVE_PART), IsEmpty());

    QFile Archive(mFolder.filePath("Received"));
    ASSERT_TRUE(Archive.open(QIODevice::WriteOnly));
    std::vector<ULONG> Remaining;
    for (const cZuNetMessage &Message : mClient.mMessages) {
        if (Message.mMethod != ARCHIVE_PART)
            continue;
        // A part begins with four bytes that tell how much is still to come after it. An archive
        // of 102400 bytes would give 62404, 22408 and 0, where 0 marks the end.
        Remaining.push_back(Message.GetDataBufferULONG(0));
        Archive.write(reinterpret_cast<const char *>(&Message.mData[4]), Message.mLength - 4);
    }
    Archive.close();
    const ULONG Size = ULONG(Archive.size());
    EXPECT_THAT(Remaining, ElementsAre(Size - 39996, Size - 2 * 39996, 0));
    ASSERT_TRUE(cArchiveManager::Extract(Archive.fileName(), mFolder.filePath("Extracted")));
    EXPECT_TRUE(Read("Extracted/ExportedEventLogs/M") == Bytes);
    // The server's own temporary archive must be gone once it has been sent.
    EXPECT_FALSE(QFile::exists(cFileLocations::EventLogsTarTempFilePath()));

    ExpectErrorTrace("does not exist");
    ExpectErrorTrace("Cannot open logs export file");
    // The archive has used up the copied logs, so another request fails until they are copied
    // again. The count of 2 includes the failure above.
    Late.Send(*mServer, SEND_ARCHIVE);
    Settle();
    EXPECT_THAT(Late.Received(ARCHIVE_FAILED), SizeIs(2)) << "nothing was copied";
}

// Ends the connection between request and answer: Deliver has brought the requests to the server,
// but the answers are only sent in Settle.
TEST_F(EventLogServer, DoesNotAnswerWhenTheConnectionHasEnded)
{
    DIAGNOSTIC_TRACE("event");
    mClient.Send(*mServer, COPY_LOGS);
    mClient.Send(*mServer, SEND_PRIOR_EVENTS);
    mClient.Send(*mServer, SEND_ARCHIVE);
    Deliver();
    mServer->ConnectionTerminated(LOCAL_CONNECTION, false);
    // Forgets what had arrived by then, so that the check at the end sees only what is sent after
    // the connection ended.
    mClient.mMessages.clear();
    ExpectErrorTrace("Invalid reply destination for event log archive");
    Settle();
    EXPECT_THAT(mClient.mMessages, IsEmpty());
}

TEST_F(EventLogClient, CopiesAndRemovesTheLogs)
{
    int Cleared = 0;
    QObject::connect(&mLogClient, &cEventLogClient::EventLogsCleared, [&] { ++Cleared; });
    DIAGNOSTIC_TRACE("old event");
    // Copy and removal are asked for together and must be done in that order, or the copy would
    // lack the old event.
    mLogClient.SafeCopyEvents();
    mLogClient.RemoveAllEvents();
    Settle();
    EXPECT_EQ(Cleared, 1);
    EXPECT_TRUE(Read("ExportedEventLogs/M").contains("old event"));
    EXPECT_FALSE(Read("Logs/M").contains("old event"));
    EXPECT_EQ(mServer->GetNumberOfInformListItems(0x1002), 1) << "the historic events";
}

// Two events come before the removal and one after it. The signal is connected once the old ones
// have been delivered, so the text must be exactly that of the new event, neither missed nor
// doubled.
TEST_F(EventLogClient, HearsTheFirstEventAfterTheLogsAreRemoved)
{
    DIAGNOSTIC_TRACE("old event");
    DIAGNOSTIC_TRACE("another");
    cEventLogClient Client("Page");
    Client.LinkToServer("Event Log Server", true);
    Settle();
    std::string New;
    QObject::connect(&Client, &cEventLogClient::EventOccurred, [&](const auto &Event) { New += Event.mText; });
    Client.RemoveAllEvents();
    Settle();
    DIAGNOSTIC_TRACE("the first");
    Settle();
    EXPECT_EQ(New, "the first");
}

// An older file lies at the destination and must survive each failure: no copied logs, a folder
// that doesn't exist, and a disk that fills up. Only a complete archive may replace it.
TEST_F(EventLogClient, DownloadsTheArchiveWholeOrNotAtAll)
{
    ASSERT_TRUE(ReplaceFile(mFolder.filePath("Received"), "older"));
    ExpectErrorTrace("does not exist");
    ExpectErrorTrace("Cannot open logs export file");
    Ask("Received");
    EXPECT_THAT(Ends(), ElementsAre(false)) << "nothing was copied";

    // Copied afresh before each request, as sending an archive uses the copy up. The client
    // accepts the missing folder in its request, and the failure shows only when it writes.
    WriteCopiedLog();
    Ask("No such folder/Received");
    ExpectErrorTrace("Unable to open event log temp file");
    EXPECT_THAT(Ends(), ElementsAre(false));

    WriteCopiedLog();
    Ask("Received");
    {
        // The last part does not fit.
        const cFullDisk FullDisk(99000);
        ExpectErrorTrace("Unable to write event log temp file");
        // The client writes in this call, so the full disk must last until it returns.
        EXPECT_THAT(Ends(), ElementsAre(false));
    }
    EXPECT_EQ(Read("Received"), "older");
    // Only the older file may match, so no partly written file stays beside it.
    EXPECT_EQ(QDir(mFolder.path()).entryList({"Received*"}).size(), 1);

    const QByteArray Bytes = WriteCopiedLog();
    Ask("Received");
    EXPECT_THAT(Ends(), ElementsAre(true));
    ASSERT_TRUE(cArchiveManager::Extract(mFolder.filePath("Received"), mFolder.filePath("Extracted")));
    EXPECT_TRUE(Read("Extracted/ExportedEventLogs/M") == Bytes);

    const QByteArray Archive = Read("Received");
    // A last part that nobody asked for. It must be reported and dropped, with no signal and no
    // change to the finished file.
    mClient.Send(mLogClient, ARCHIVE_PART, ULONG(0), UBYTE(1));
    Deliver();
    ExpectErrorTrace("Received unexpected event log data");
    EXPECT_THAT(Ends(), IsEmpty());
    EXPECT_TRUE(Read("Received") == Archive);
}

// Plays the server's role by hand, to send what a real one would not and to leave a download
// unfinished.
TEST_F(EventLogClient, EndsADownloadThatBreaksOff)
{
    // The server never hears of these requests.
    const auto Begin = [this] {
        // Asks for an archive and sends a first part of one byte that promises one more, so the
        // download stays open.
        EXPECT_TRUE(mLogClient.GetEventLogs(mFolder.filePath("Received")));
        mClient.Send(mLogClient, ARCHIVE_PART, ULONG(1), UBYTE(1));
    };
    mServer.reset();
    Deliver();
    EXPECT_FALSE(mLogClient.GetEventLogs(mFolder.filePath("Received"))) << "no log is linked";
    // Links the client to the recording object, which never answers, so a request is accepted
    // again and the test decides what comes back.
    mLogClient.LinkCopyControls("Client");
    Deliver();

    Begin();
    // Two bytes are too few for the four that tell what remains. The part is reported and the
    // download ends as failed, which leaves room for the next.
    mClient.Send(mLogClient, ARCHIVE_PART, UWORD(0));
    Deliver();
    ExpectErrorTrace("outside its data");
    EXPECT_THAT(Ends(), ElementsAre(false));

    Begin();
    Deliver();
    EXPECT_THAT(Ends(), IsEmpty());
    // A lost connection also ends the download as failed, and the byte already received must not
    // appear under the file's name.
    mLogClient.ConnectionTerminated(LOCAL_CONNECTION, true);
    EXPECT_THAT(Ends(), ElementsAre(false));
    EXPECT_EQ(Read("Received"), "missing");
}
