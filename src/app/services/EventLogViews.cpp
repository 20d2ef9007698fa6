/*
 * Collects the events of two logs, the program's and the unit's, into a list for each and a
 * combined one. A client's signals lead to EventOccurred() for a live event and to
 * PriorEventsOccurred() for earlier ones, which come in batches. A marker among them moves what
 * its log shows to the cleared events, which still count towards the limit and still go into the
 * written file. The combined list refers to the same items as the logs' lists, so an item has to
 * leave both before it is deleted.
 */
#include "EventLogViews.h"

#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "base/Version.h"
#include "model/protocol/EventLog.h"

#include <QTextStream>

namespace {

/// The most events that are kept of each log, shown or not. The oldest go in batches.
constexpr int MOST_EVENTS = 3000;
// Dropping many at once means that the limit isn't reached again with the very next event.
constexpr int EVENTS_OF_A_BATCH = 500;

const char *LabelOf(EventLogger::eEventLogLevel Level)
{
    // The labels are equally long, 26 characters, so the texts behind them line up. A level that
    // isn't listed gets one of that length, too.
    switch (Level) {
    case EventLogger::eHistory:
        return "       (HISTORY)         :";
    case EventLogger::eNotification:
        return "     (NOTIFICATION)      :";
    case EventLogger::eError:
        return "*****INTERNAL ERROR***** :";
    case EventLogger::eEvent:
        return "*****  DIAGNOSTIC  ***** :";
    case EventLogger::eExplicitError:
        return "*****EXPLICIT ERROR***** :";
    default:
        return "***** UNKNOWN TYPE ***** :";
    }
}

/// Newest first.
void WriteSection(QTextStream &Stream, const QString &Title, const QList<cEventLogItem *> &Events, bool WithOrigin)
{
    Stream << "\n\n######################  " << Title
           << "  ######################\n\nSTART OF EVENTS FROM MOST RECENT BOOT\n\n";
    bool Old = false;
    // Events come oldest first, so this goes backwards. With two old events followed by two new
    // ones it writes the two new ones, the heading for previous boots once, and then the two old
    // ones.
    for (int i = Events.size() - 1; i >= 0; --i) {
        const cEventLogItem &Event = *Events[i];
        if (Event.IsOld() && !std::exchange(Old, true))
            Stream << "\n\nSTART OF EVENTS FROM PREVIOUS BOOTS\n\n";
        Stream << Event.dateText("dd/MM/yyyy hh:mm:ss ") << LabelOf(Event.GetLevel());
        if (WithOrigin)
            Stream << (Event.IsUnitEvent() ? ": [UNIT] " : ": [MNGR] ");
        Stream << Event.GetText() << '\n';
    }
}

} // namespace

cEventLogViews::cEventLogViews()
{
    Follow(mLocal, "SM Local Event Log Client", nEventLog::OBJECT.mName);
}

void cEventLogViews::Follow(sLog &Log, const std::string &ClientName, const std::string &ServerPath)
{
    // Replaces a former client of this log, and its connections end with it. The handlers refer to
    // Log, which must therefore outlive the client: it is a member of this object.
    Log.mClient.emplace(ClientName);
    cEventLogClient &Client = **Log.mClient;
    // What a client still has to say ends with it.
    connect(&Client, &cEventLogClient::EventOccurred, &Client,
            [&](const sTraceEvent &Event) { EventOccurred(Log, Event); });
    connect(&Client, &cEventLogClient::PriorEventsOccurred, &Client,
            [&](const QList<sTraceEvent> &Events, bool Complete) { PriorEventsOccurred(Log, Events, Complete); });
    // Linked only after both signals are connected, so that no event is reported before somebody
    // listens.
    Client.LinkToServer(ServerPath, true);
}

void cEventLogViews::ForgetUnit()
{
    // The client goes first, so that it can't add events while the lists are being emptied.
    LeaveUnit();
    ForgetCleared(mUnit, mUnit.mCleared.size());
    ForgetShown(mUnit, mUnit.mEvents.count());
}

void cEventLogViews::FollowUnit(const std::string &ServerPath)
{
    ForgetUnit();
    Follow(mUnit, "SM Unit Event Log Client", ServerPath);
}

void cEventLogViews::LeaveUnit()
{
    mUnit.mClient.reset();
}

void cEventLogViews::EventOccurred(sLog &Log, const sTraceEvent &Event)
{
    const auto Item = new cEventLogItem(Event, Log.mIsUnit, this);
    Log.mEvents.append(Item);
    mCombined.append(Item);
    // Has to come before the row is worked out below, since dropping old events moves the new one
    // up in the combined list.
    LimitEvents(Log);
    // The marker goes out of view together with the events before it, and isn't signalled as an
    // event.
    if (Item->IsMarker())
        return Clear(Log);
    if (Item->IsError())
        emit ErrorOccurred(mCombined.count() - 1,
                           Log.mIsUnit ? tr("Unit error occurred, review Event Logs for more information")
                                       : tr("Error occurred, review Event Logs for more information"));
    if (Item->IsNotification())
        emit NotificationOccurred();
    emit(this->*Log.mOccurred)();
}

void cEventLogViews::PriorEventsOccurred(sLog &Log, const QList<sTraceEvent> &Events, bool Complete)
{
    for (const sTraceEvent &Event : Events) {
        const auto Item = new cEventLogItem(Event, Log.mIsUnit, this);
        Log.mEvents.append(Item);
        if (Item->IsMarker())
            Clear(Log);
    }
    // Until the last batch is in, the new items are only in their own log. Announce() looks for
    // them in the combined list and reports rows of it, so Merge() has to come first.
    if (Complete) {
        Merge();
        Announce(Log);
    }
    emit(this->*Log.mOccurred)();
    if (Complete && Log.mIsUnit)
        emit UnitLogReceived();
}

void cEventLogViews::Announce(const sLog &Log)
{
    // The newest error is enough.
    for (int Row = mCombined.count() - 1; Row >= 0; --Row) {
        const cEventLogItem &Event = *mCombined.itemAt(Row);
        // The combined list holds both logs, and errors of earlier runs are not worth a message
        // now.
        if (Event.IsUnitEvent() != Log.mIsUnit || Event.IsOld())
            continue;
        if (Event.IsNotification())
            emit NotificationOccurred();
        if (Event.IsError()) {
            emit ErrorOccurred(Row, Log.mIsUnit
                                        ? tr("Unit Errors occurred prior to connection, review Event Logs for more "
                                             "information")
                                        : tr("Error occurred, review Event Logs for more information"));
            break;
        }
    }
}

void cEventLogViews::Clear(sLog &Log)
{
    // Appending keeps the cleared events oldest first, which ForgetCleared() and the written file
    // rely on. The items stay alive, only the lists that show them let go.
    Log.mCleared += Log.mEvents.items();
    Log.mEvents.clear();
    Merge();
}

void cEventLogViews::ForgetCleared(sLog &Log, int Count)
{
    // Count must not exceed the number of cleared events. These are no longer in the combined
    // list, because Clear() has merged it anew.
    while (Count-- > 0)
        Log.mCleared.takeFirst()->deleteLater();
}

void cEventLogViews::ForgetShown(sLog &Log, int Count)
{
    while (Count-- > 0) {
        cEventLogItem *const Oldest = Log.mEvents.itemAt(0);
        // Both lists let go of the item before it is deleted, and the deletion waits for the event
        // loop, so code that is still handling the item can finish.
        mCombined.remove(Oldest);
        Log.mEvents.remove(0);
        Oldest->deleteLater();
    }
}

void cEventLogViews::LimitEvents(sLog &Log)
{
    if (Log.mEvents.count() + Log.mCleared.size() <= MOST_EVENTS)
        return;
    // Cleared events are older than the shown ones and go first. With 200 cleared and 2801 shown
    // there are 3001, so the 200 and the 300 oldest shown ones go, and 2501 stay.
    const int Cleared = std::min(Log.mCleared.size(), EVENTS_OF_A_BATCH);
    ForgetCleared(Log, Cleared);
    ForgetShown(Log, EVENTS_OF_A_BATCH - Cleared);
}

/// The combined log is in order of time, but events of earlier runs come first.
void cEventLogViews::Merge()
{
    const auto IsBefore = [](const cEventLogItem *Local, const cEventLogItem *Unit) {
        // An old event of 12:00 comes before a new one of 11:00; the dates decide only if both are
        // old or both are new. At equal times the unit's event comes first, as its list is the
        // first one merged.
        return Local->IsOld() != Unit->IsOld() ? Local->IsOld() : Local->GetDate() < Unit->GetDate();
    };
    QList<cEventLogItem *> Merged;
    std::ranges::merge(mUnit.mEvents.items(), mLocal.mEvents.items(), std::back_inserter(Merged), IsBefore);
    mCombined.clear();
    mCombined.append(Merged);
}

void cEventLogViews::suppressOldEvents()
{
    // The logs answer with a marker, which hides them.
    (*mLocal.mClient)->AddSuppressionMarker();
    if (mUnit.mClient) {
        (*mUnit.mClient)->AddSuppressionMarker();
    } else {
        // Without a client no marker can come back, so the unit's shown events are dropped right
        // here.
        ForgetShown(mUnit, mUnit.mEvents.count());
    }
    emit OldEventsSuppressed();
}

QString cEventLogViews::writeEventLogs(const QString &FilePath, const QString &Unit) const
{
    QString Text;
    QTextStream Stream(&Text);
    Stream << "System Manager Event Logs " << VERSION_TEXT << '\n'
           << (Unit.isEmpty() ? "Not connected to unit" : "Connected to unit " + Unit) << '\n'
           << "Total System Manager Events: " << mLocal.mEvents.count() + mLocal.mCleared.size() << '\n'
           << "Total Unit Events: " << mUnit.mEvents.count() + mUnit.mCleared.size() << "\n\n";
    // Cleared events are put before the shown ones, which gives the order from oldest to newest
    // that WriteSection() expects.
    WriteSection(Stream, "System Manager Events", mLocal.mCleared + mLocal.mEvents.items(), false);
    if (!Unit.isEmpty()) {
        WriteSection(Stream, "Unit Events", mUnit.mCleared + mUnit.mEvents.items(), false);
        WriteSection(Stream, "Combined Events (NOTE: omits cleared events)", mCombined.items(), true);
    }
    const QByteArray Bytes = Text.toUtf8();
    cReplacementFile File(FilePath);
    // A short write counts as a failure, and Replace() is reached only when all bytes are written.
    // An empty result means success, otherwise it is the file's error text.
    if (File.Create() && File.write(Bytes) == Bytes.size() && File.Replace())
        return {};
    ERR_TRACE("Could not open file %s", qUtf8Printable(FilePath));
    return File.ErrorText();
}
