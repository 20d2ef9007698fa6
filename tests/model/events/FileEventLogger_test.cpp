/*
 * Checks a file based event logger from the report of an event to the bytes on disk. Events
 * reported by a test go through the logger singleton to a logger that works in a thread of its
 * own, and come back either as its event list or as the files in a temporary folder. A test first
 * puts old files in place, then calls Start, reports events, and waits with Events, which leaves
 * the logger running, or with Finish, which ends it. The last test stands apart and covers the
 * suffix that tells running instances from each other.
 */
#include "ErrorTraces.h"
#include "FullDisk.h"

#include "base/FileLocations.h"
#include "base/FileLock.h"
#include "base/Trace.h"
#include "model/events/EventLoggerController.h"
#include "model/events/EventLoggerFactory.h"
#include "model/events/FileEventLogger.h"

#include <gmock/gmock.h>
#include <QProcess>
#include <QTemporaryDir>
#include <QTextStream>

#include <deque>
#include <thread>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

using tTexts = std::vector<std::string>;

class EventLog : public testing::Test {
protected:
    void Start()
    {
        auto *Logger = new cFileEventLogger(mFolder.filePath("Logs"), "M", mFolder.filePath("Export"));
        mController = std::make_unique<cEventLoggerController>(Logger);
        // The direct connection runs the lambda in the thread that emits, so mEvents is already
        // set when the blocking call in Events returns. A queued one would need an event loop in
        // the test.
        QObject::connect(
            Logger, &cBaseEventLogger::SendPriorEventList, Logger,
            [this](const QList<sTraceEvent> &Events) { mEvents = Events; }, Qt::DirectConnection);
        QObject::connect(
            Logger, &cBaseEventLogger::EventLogsArchived, Logger, [this](bool Success) { mArchived = Success; },
            Qt::DirectConnection);
    }

    /// Everything that was asked for is done; then the log is as after the next start.
    void Finish() { mController.reset(); }

    /// The logger's list, once it has done all that was asked for.
    const QList<sTraceEvent> &Events()
    {
        cBaseEventLogger *Logger = cBaseEventLogger::BaseEventLoggerInstance();
        Logger->RequestPriorEventList(0, 0);
        // The empty call queues up behind everything posted to the logger before and blocks until
        // its turn has come. It must come from another thread than the logger's, or it would wait
        // for itself for ever.
        QMetaObject::invokeMethod(
            Logger, [] {}, Qt::BlockingQueuedConnection);
        return mEvents;
    }

    QString LogPath(const QString &Name) const { return mFolder.filePath("Logs/" + Name); }

    // Replaces the whole file, as WriteOnly truncates, and creates its folder if need be. A name
    // such as "../Export/M" reaches the folder next to the logs.
    void WriteLog(const QString &Name, const QByteArray &Bytes)
    {
        QDir().mkpath(QFileInfo(LogPath(Name)).path());
        QFile File(LogPath(Name));
        File.open(QIODevice::WriteOnly);
        File.write(Bytes);
    }

    /// The texts of the events in a log file.
    tTexts ReadLog(const QString &Name)
    {
        QFile File(LogPath(Name));
        tTexts Texts;
        // Keeps a file that is absent apart from one that is empty, which gives an empty list.
        if (!File.open(QIODevice::ReadOnly))
            return {"missing"};
        QTextStream Stream(&File);
        while (!Stream.atEnd()) {
            sTraceEvent Event;
            Stream >> Event;
            Texts.push_back(Event.mText);
        }
        return Texts;
    }

    tTexts LogFiles() const
    {
        tTexts Names;
        for (const QString &Name : QDir(LogPath("")).entryList(QDir::Files, QDir::Name))
            Names.push_back(Name.toStdString());
        return Names;
    }

    // A line takes 43 bytes plus the text, so 300 lines of "old" make 300 * 46 = 13,800 bytes,
    // well below the 25,000 at which a log file counts as full.
    static QByteArray Lines(int Count, const QByteArray &Text)
    {
        return ("Sat Jan 1 2000 00:00:00.000 :: " + Text + " :: 3 :: -1\n").repeated(Count);
    }

    // Declared before the controller and thus destroyed after it, so the folder still exists while
    // the logger shuts down in a test that never calls Finish.
    const QTemporaryDir mFolder;
    std::unique_ptr<cEventLoggerController> mController;
    QList<sTraceEvent> mEvents;
    bool mArchived = false;
};

} // namespace

TEST_F(EventLog, KeepsWhatAnyThreadReports)
{
    Start();
    EXPECT_FALSE(cEventLogger::Instance()->CheckIfErrorLogged());
    const QDateTime Before = QDateTime::currentDateTime();
    HISTORY_TRACE("history");
    NOTIF_TRACE("notification");
    ExpectErrorTrace("error");
    // Joined at once, so that the order of the events, and with it their sequence numbers, is
    // certain.
    std::thread([] { ERR_TRACE("error"); }).join();
    DIAGNOSTIC_TRACE("event");
    cEventLogger::Instance()->EventLoggerReportExplicitErrorEvent(std::string(600, 'x').c_str());

    const QList<sTraceEvent> Events = this->Events();
    ASSERT_EQ(Events.size(), 5);
    // The five reports were made in the order of their levels, from 0 for history to 4 for an
    // explicit error, so the index serves as level and as sequence number.
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(Events[i].mLevel, i);
        EXPECT_EQ(Events[i].mSequenceNumber, i);
        EXPECT_EQ(Events[i].mValue, -1);
        EXPECT_GE(Events[i].mDateTime, Before);
        EXPECT_EQ(Events[i].mDateTime.timeSpec(), Qt::LocalTime);
    }
    EXPECT_EQ(Events[0].mText, "history");
    // Of the 600 characters 511 are kept.
    EXPECT_EQ(Events[4].mText, std::string(511, 'x'));
    EXPECT_TRUE(cEventLogger::Instance()->CheckIfErrorLogged());

    Finish();
    EXPECT_EQ(cEventLogger::Instance(), nullptr);
    EXPECT_THAT(ReadLog("M"), SizeIs(5));
}

TEST_F(EventLog, LoadsTheNewestEventsOfTheLastTwoFiles)
{
    WriteLog("M.1", Lines(300, "old"));
    WriteLog("M", Lines(1, "first") + Lines(299, "new"));
    Start();
    DIAGNOSTIC_TRACE("live");
    const QList<sTraceEvent> Events = this->Events();
    ASSERT_EQ(Events.size(), 601);
    EXPECT_EQ(Events[0].mText, "old");
    // Events from earlier runs count up to -1, so that the first live event has the number 0
    // however many were loaded: here 600 old ones give -600 to -1.
    EXPECT_EQ(Events[0].mSequenceNumber, -600);
    EXPECT_EQ(Events[300].mText, "first");
    EXPECT_EQ(Events[599].mSequenceNumber, -1);
    EXPECT_EQ(Events[600].mSequenceNumber, 0);
    Finish();
    // The live event is appended to the 300 lines already in M, and those of M.1 are not copied
    // into it.
    EXPECT_THAT(ReadLog("M"), SizeIs(301));
}

TEST_F(EventLog, TurnsAFullFileIntoAnOlderOne)
{
    // The limit is checked at the start: 25,000 bytes still stay in M, while one more turns it
    // into M.1 and a new, empty M begins.
    struct {
        int mSize;
        tTexts mFiles;
    } const Cases[] = {{25000, {"M"}}, {25001, {"M", "M.1"}}};
    for (const auto &[Size, Files] : Cases) {
        WriteLog("M", QByteArray(Size, 'x'));
        Start();
        Finish();
        EXPECT_EQ(LogFiles(), Files);
    }
    EXPECT_THAT(ReadLog("M"), IsEmpty());

    // With all ten older files present each moves up by one: the text "1" goes from M.1 to M.2,
    // "9" ends in M.10, and the old M.10 is dropped. M and ten older files make 11.
    for (int i = 1; i <= 10; ++i)
        WriteLog("M." + QString::number(i), Lines(1, QByteArray::number(i)));
    WriteLog("M", QByteArray(25001, 'x'));
    Start();
    Finish();
    EXPECT_THAT(LogFiles(), SizeIs(11));
    EXPECT_THAT(ReadLog("M.2"), ElementsAre("1"));
    EXPECT_THAT(ReadLog("M.10"), ElementsAre("9"));
}

TEST_F(EventLog, LeavesItsFilesAloneOnceTheyAreReleased)
{
    Start();
    DIAGNOSTIC_TRACE("before");
    // Must write what is pending before it returns, because the file is read right after it
    // without a wait.
    static_cast<cFileEventLogger *>(cBaseEventLogger::BaseEventLoggerInstance())->PublicReleaseFiles();
    EXPECT_THAT(ReadLog("M"), ElementsAre("before"));
    DIAGNOSTIC_TRACE("after");
    // The list goes on after the release; only the file no longer grows.
    EXPECT_THAT(Events(), SizeIs(2));
    Finish();
    EXPECT_THAT(ReadLog("M"), ElementsAre("before"));
}

TEST_F(EventLog, LosesNoEventOfAFlood)
{
    constexpr int COUNT = 1500;
    Start();
    for (int i = 0; i < COUNT; ++i)
        DIAGNOSTIC_TRACE("%d", i);
    // The list holds the newest 1,000 events, so of 0 to 1499 the first one left is 500. The files
    // have to keep all 1,500.
    EXPECT_EQ(Events().size(), 1000);
    EXPECT_EQ(Events().first().mText, "500");
    Finish();

    tTexts Texts;
    const tTexts Files = LogFiles();
    // Goes from the highest number down to M, that is from the oldest file to the newest, so the
    // texts line up in the order of reporting. Names are built from the count because sorted by
    // name M.10 would come before M.2.
    for (std::size_t Age = Files.size(); Age-- > 0;) {
        const QString Name = Age ? "M." + QString::number(Age) : QString("M");
        // A file may pass 25,000 bytes a little before it is replaced, but not by 1,000.
        EXPECT_LT(QFileInfo(LogPath(Name)).size(), 26000);
        for (const std::string &Text : ReadLog(Name))
            Texts.push_back(Text);
    }
    ASSERT_THAT(Texts, SizeIs(COUNT));
    for (int i = 0; i < COUNT; ++i)
        EXPECT_EQ(Texts[std::size_t(i)], std::to_string(i));
}

TEST_F(EventLog, CountsWhatItCantKeepUpWith)
{
    Start();
    // Reported from its own thread, nothing is logged meanwhile.
    const auto Flood = [] {
        // The logger can't empty its queue while its own thread is busy here, so the outcome
        // doesn't depend on timing: 10,000 events find room and 500 are only counted.
        for (int i = 0; i < 10500; ++i)
            cEventLogger::Instance()->EventLoggerReportEvent("flood");
    };
    QMetaObject::invokeMethod(cBaseEventLogger::BaseEventLoggerInstance(), Flood, Qt::BlockingQueuedConnection);
    Events();
    EXPECT_EQ(Events().last().mText, "Too many events, 500 not logged");
}

TEST_F(EventLog, LeavesOutMostOfAFloodThatGoesOn)
{
    Start();
    // Events lets the logger catch up after each thousand, so it is not a full queue that holds
    // events back here. Of 30,000 reports at least 5,000 have to be left out.
    for (int i = 0; i < 30; ++i) {
        for (int j = 0; j < 1000; ++j)
            cEventLogger::Instance()->EventLoggerReportEvent("flood");
        Events();
    }
    // The first event has the number 0. A second has room for a hundred more.
    EXPECT_LT(Events().last().mSequenceNumber, 25000);
}

TEST_F(EventLog, WritesLaterWhatAFullDiskRefuses)
{
    WriteLog("M", Lines(1, "before"));
    const qint64 Size = QFileInfo(LogPath("M")).size();
    Start();
    ExpectErrorTrace("Failed to open log file: ");
    {
        // The 20 bytes of room are less than the line of the event, which takes at least 48. A
        // write could thus succeed in part, and the size check below makes sure that no piece of a
        // line stays behind.
        const cFullDisk FullDisk(rlim_t(Size) + 20);
        DIAGNOSTIC_TRACE("event");
        // Copying makes the logger write first.
        cEventLogger::Instance()->CopyEventLogs();
        cEventLogger::Instance()->CopyEventLogs();
        Events();
        EXPECT_EQ(QFileInfo(LogPath("M")).size(), Size);
    }
    Finish();
    const tTexts Texts = ReadLog("M");
    // The third text is the error report itself. Two copies were asked for while the disk was
    // full, yet the failure is reported once.
    ASSERT_THAT(Texts, SizeIs(3)) << "one report";
    EXPECT_EQ(Texts[0], "before");
    EXPECT_EQ(Texts[1], "event");
}

TEST_F(EventLog, IsRemoved)
{
    for (const char *Name : {"M", "M.1", "M.instance2", "a.dmp", "b.dmp"})
        WriteLog(Name, Lines(1, "old"));
    Start();
    cEventLogger::Instance()->EventLoggerReportExplicitErrorEvent("error");
    cEventLogger::Instance()->PermanentlyRemoveAllLogs();
    // The first list after the removal is empty; the report about the dump files arrives as a new
    // event in the second, and numbering starts again from 0.
    EXPECT_THAT(this->Events(), IsEmpty());
    const QList<sTraceEvent> Events = this->Events();
    EXPECT_FALSE(cEventLogger::Instance()->CheckIfErrorLogged());
    EXPECT_THAT(LogFiles(), ElementsAre("M"));
    ASSERT_EQ(Events.size(), 1);
    EXPECT_EQ(Events[0].mText, "Removed 2 dump files from " + mFolder.filePath("Logs").toStdString());
    EXPECT_EQ(Events[0].mSequenceNumber, 0);
}

TEST_F(EventLog, IsArchived)
{
    const QString Archive = mFolder.filePath("Archive.tar.gz");
    Start();
    DIAGNOSTIC_TRACE("event");
    for (const bool UserHasAFileThere : {true, false}) {
        // Nobody has fetched this one.
        WriteLog("../Export/M", "old");
        if (UserHasAFileThere)
            WriteLog("../Export/Notes", "mine");
        cEventLogger::Instance()->CopyEventLogs();
        cEventLogger::Instance()->ArchiveEventLogs(Archive.toLocal8Bit());
        Events();
        EXPECT_TRUE(mArchived);
        // The export folder goes away after archiving unless something else is in it. The file of
        // the user is neither packed nor deleted, which is why the archive lists M alone in both
        // rounds.
        EXPECT_EQ(QFileInfo::exists(mFolder.filePath("Export")), UserHasAFileThere);
        EXPECT_EQ(QFile::remove(mFolder.filePath("Export/Notes")), UserHasAFileThere);
        QProcess Tar;
        Tar.start("tar", {"-tf", Archive});
        Tar.waitForFinished();
        EXPECT_EQ(Tar.readAllStandardOutput(), "Export/M\n");
    }

    // The second round left no export folder, so there is nothing to pack, although the archive of
    // that round still exists.
    ExpectErrorTrace("/Export does not exist");
    cEventLogger::Instance()->ArchiveEventLogs(Archive.toLocal8Bit());
    Events();
    EXPECT_FALSE(mArchived) << "an old file is not the new archive";

    // A plain file now has the name of the folder, so the folder can't be created.
    WriteLog("../Export", "no folder");
    ExpectErrorTrace("Failed to create directory '" + mFolder.filePath("Export").toStdString());
    cEventLogger::Instance()->CopyEventLogs();
    Events();
}

TEST(EventLogSuffix, NumbersTheInstances)
{
    std::deque<std::unique_ptr<cFileLock>> Others;
    for (int i = 1; i <= 9; ++i)
        ASSERT_TRUE(Others.emplace_back(
            cFileLock::Take(cFileLocations::EventLogDirectory() + ".instance" + QString::number(i))));
    const std::pair<std::size_t, QString> Cases[] = {{9, ".instance10"}, {2, ".instance3"}, {0, ""}};
    for (const auto &[Running, Suffix] : Cases) {
        // Locks are given up from the highest number down, so those still held are 1 to Running
        // without a gap, and the next free number is expected: with 1 and 2 taken it is 3. The
        // first instance gets no suffix.
        while (Others.size() > Running)
            Others.pop_back();
        EXPECT_EQ(CreateUniqueLoggingSuffixForApp(), Suffix);
    }
}
