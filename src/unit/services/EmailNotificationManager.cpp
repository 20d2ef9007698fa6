#include "EmailNotificationManager.h"

#include "EmailNotificationSender.h"

#include "base/FileLocations.h"
#include "model/events/FileEventLogger.h"
#include "model/protocol/Email.h"
#include "model/protocol/EventLog.h"
#include "model/protocol/Schedule.h"

#include <QDir>
#include <QTextStream>

using namespace nEmail;

namespace {

constexpr UWORD SENTINEL_BEGINNING = 0x3A1C;
constexpr UWORD SENTINEL_END = 0x4DE1;
constexpr std::size_t STORED_SIZE = 1284 + 512 + 1;
constexpr UBYTE VERSION1 = 1;
constexpr int MAX_COOLDOWN_CACHED_EVENTS = 20;
constexpr int MAX_MAILED_EVENTS = 1000;
constexpr int TICKS_OF_A_SECOND = 50;
constexpr int TICKS_OF_A_MINUTE = 60 * TICKS_OF_A_SECOND;
constexpr char EMAIL_TRACE_SUBSTRING[] = "EMAIL SYSTEM: ";

void StoredFields(auto &Settings, auto Fields)
{
    cEmailConnectionProfile::StoredFields(Settings.mProfile, Fields);
    sRecipient::StoredFields(Settings.mRecipient, Fields);
    Fields.Field(Settings.mTrigger);
}

/// Scenes and backups hold no password.
struct sStatus : sEmailSettings {
    static void Fields(auto &Record, auto &Fields)
    {
        cEmailConnectionProfile::FieldsWithoutPassword(Record.mProfile, Fields);
        Fields.Field(Record.mTrigger, Record.mRecipient, Record.mTrigger);
    }
};

struct sEventKind {
    int mLevel;
    const char *mTag;
};

sEventKind KindOf(const sTraceEvent &Event)
{
    // By EventLogger::eEventLogLevel.
    constexpr sEventKind KINDS[] = {{sEmailSettings::eAll, " (HISTORY)     :"},
                                    {sEmailSettings::eErrorsAndNotifications, " (NOTIFICATION):"},
                                    {sEmailSettings::eErrors, " (ERROR)       :"},
                                    {sEmailSettings::eAll, " (DIAGNOSTIC)  :"},
                                    {sEmailSettings::eErrors, " (ERROR)       :"}};
    if (std::size_t(Event.mLevel) < std::size(KINDS))
        return KINDS[Event.mLevel];
    return {sEmailSettings::eAll + 1, "***** UNKNOWN TYPE ***** :"};
}

/// The newest first.
QString LogEntries(const QList<sTraceEvent> &Events)
{
    QString Text;
    for (auto Event = Events.rbegin(); Event != Events.rend(); ++Event) {
        Text += Event->mDateTime.toString("dd/MM/yyyy hh:mm:ss ") + KindOf(*Event).mTag +
                QString::fromStdString(Event->mText) + '\n';
    }
    return Text + "\n\n";
}

/// The older one first.
QStringList LogFileNames()
{
    return {cFileLocations::UnitEventLogFileName() + ".1", cFileLocations::UnitEventLogFileName()};
}

QString CopiedLogs()
{
    QList<sTraceEvent> Events;
    for (const QString &Name : LogFileNames()) {
        QFile File(cFileLocations::EventExportDirectory() + Name);
        if (!File.open(QIODevice::ReadOnly)) {
            if (File.exists())
                ERR_TRACE("%s Could not open file %s", EMAIL_TRACE_SUBSTRING, qPrintable(File.fileName()));
            continue;
        }
        QTextStream Stream(&File);
        Stream.setCodec("UTF-8");
        for (sTraceEvent Event; !Stream.atEnd();) {
            Stream >> Event;
            if (!Event.mText.empty())
                Events.append(Event);
        }
    }
    if (Events.size() <= MAX_MAILED_EVENTS)
        return "Logs:\n" + LogEntries(Events);
    return "Logs (Limited to last 1000 events):\n" + LogEntries(Events.mid(Events.size() - MAX_MAILED_EVENTS));
}

/// The folder is in the user's home: what is no copy of a log stays.
void RemoveCopiedLogs()
{
    for (const QString &Name : LogFileNames() + QDir(cFileLocations::EventLogDirectory()).entryList(QDir::Files))
        QFile::remove(cFileLocations::EventExportDirectory() + Name);
}

} // namespace

cEmailNotificationManager::cEmailNotificationManager(const std::string &UnitName, cNonVolatileStorageManager &Storage)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters, true), mUnitName(UnitName),
      mBlock(Storage, SENTINEL_BEGINNING, SENTINEL_END), mStored(mBlock.Take<UBYTE>(STORED_SIZE))
{
    if (mBlock.HoldsValues()) {
        StoredFields(mSettings, cFieldReader(mStored, STORED_SIZE));
        mAccount = mSettings.mProfile;
        return;
    }
    Store();
    mBlock.Keep();
}

void cEmailNotificationManager::SetEmailNotificationSender(cEmailNotificationSender &Sender)
{
    mSender = &Sender;
    connect(&Sender, &cEmailNotificationSender::messageResult, this, &cEmailNotificationManager::MessageResult,
            Qt::QueuedConnection);

    cEventLogClient &Client = mClient.emplace("Unit Email Event Log Client");
    const auto TakeAll = [this](const QList<sTraceEvent> &Events) {
        for (const sTraceEvent &Event : Events)
            EventOccurred(Event);
    };
    connect(&Client, &cEventLogClient::PriorEventsOccurred, this, TakeAll, Qt::DirectConnection);
    connect(&Client, &cEventLogClient::EventOccurred, this, &cEmailNotificationManager::EventOccurred,
            Qt::DirectConnection);
    connect(&Client, &cEventLogClient::EventLogsCopied, this, &cEmailNotificationManager::EventLogsCopied,
            Qt::QueuedConnection);
    // An empty log would never answer the client, which holds new events back until it has the earlier ones.
    DIAGNOSTIC_TRACE("%s Started", EMAIL_TRACE_SUBSTRING);
    Client.LinkCopyControls(nEventLog::OBJECT.mName);
    Client.LinkToServer(nEventLog::OBJECT.mName, false);
}

void cEmailNotificationManager::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == SEND_TEST.mId) {
        SendTestMessage(Message);
    } else if (Message.mMethod != SETTINGS.mId) {
        cUnitObject::EntrypointMessage(Message);
    } else if (sEmailSettings New; UnpackRecord(*this, Message, New)) {
        const bool HasPassword = New.mProfile.TakePasswordFrom(mSettings.mProfile);
        mSettings = New;
        if (!New.mProfile.GetPassword().empty() || New.mProfile.IsSameAccount(mAccount))
            mAccount = New.mProfile;
        Store();
        PackRecord(Message, Told());
        InformOtherObjects(Message);
        // The sender sees that its password is to be typed again.
        if (!HasPassword)
            InformThisObject(Message);
    }
}

sEmailSettings cEmailNotificationManager::Told() const
{
    sEmailSettings Settings = mSettings;
    Settings.mProfile.HidePassword();
    return Settings;
}

void cEmailNotificationManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod,
                                                UWORD SourceMethod)
{
    if (SourceMethod == SETTINGS.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, Told());
}

void cEmailNotificationManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(VERSION1, sStatus{mSettings});
}

void cEmailNotificationManager::SetStatus(const cZuNetMessage &Status, bool)
{
    sStatus New{mSettings};
    if (!UnpackStatus(Status, VERSION1, "Version number mismatch, Version  = %d", New))
        return;
    // Whoever sends a status may name any server.
    New.mProfile.SetPassword(cEmailConnectionProfile::SAME_PASSWORD);
    New.mProfile.TakePasswordFrom(mAccount);
    mSettings = New;
    Store();
    InformEverybody(SETTINGS.mId, Told());
}

void cEmailNotificationManager::Store()
{
    StoredFields(mSettings, cFieldWriter(mStored, STORED_SIZE));
}

void cEmailNotificationManager::SendTestMessage(const cZuNetMessage &Message)
{
    sTestEmail Test;
    if (!UnpackRecord(*this, Message, Test))
        return;
    if (!mSender)
        return InformEverybody(RESULT.mId, sResult{"This unit sends no mail."});
    if (!Test.mProfile.TakePasswordFrom(mSettings.mProfile))
        return InformEverybody(RESULT.mId, sResult{"The password was for another account: type it again."});
    mSender->SendEmails({{.mProfile = Test.mProfile,
                          .mRecipient = Test.mRecipient,
                          .mSubject = "Zem Test Message from " + UnitName(),
                          .mBody = "This is an Zem test message.",
                          .mPassToUser = true}});
}

void cEmailNotificationManager::EventOccurred(const sTraceEvent &Event)
{
    const auto Says = [&](const char *Text) { return Event.mText.find(Text) != std::string::npos; };
    // The mail that waits for the logs says why it has none. It would be no better for the next one.
    if (!mEventsBeingSent.isEmpty() && std::ranges::any_of(cFileEventLogger::COPY_FAILURES, Says)) {
        mEventsBeingSent.append(Event);
        return;
    }
    const int Level = KindOf(Event).mLevel;
    // Or else a mail that fails would prompt the next one, for ever.
    const bool IsAboutMail =
        Says(EMAIL_TRACE_SUBSTRING) || std::ranges::any_of(cEmailNotificationSender::FAILURE_TRACES, Says);
    if (!Says(nSchedule::EMAIL_REQUEST_LOGS_STRING) && (Level > mSettings.mTrigger || IsAboutMail))
        return;
    mCachedEvents.append(Event);
    if (mCachedEvents.size() > MAX_COOLDOWN_CACHED_EVENTS)
        mCachedEvents.removeFirst();
    mMostUrgentLevel = std::min(mMostUrgentLevel, Level);
    if (mStage == eCollecting || (mStage != eIdle && mMostUrgentLevel >= mArmedLevel))
        return;
    mArmedLevel = mMostUrgentLevel;
    mStage = eCollecting;
    mTicksToTimeout = TICKS_OF_A_SECOND;
}

void cEmailNotificationManager::ActionTick()
{
    if (mTicksToTimeout > 0 && --mTicksToTimeout == 0)
        CooldownTimeout();
}

void cEmailNotificationManager::CooldownTimeout()
{
    if (mCachedEvents.isEmpty() && mStage <= eCollecting) {
        mStage = eIdle;
        mMostUrgentLevel = mArmedLevel = sEmailSettings::eAll;
        return;
    }
    if (mCachedEvents.isEmpty()) {
        mStage = eStage(mStage - 1);
    } else if (mEventsBeingSent.isEmpty()) {
        mEventsBeingSent.swap(mCachedEvents);
        RemoveCopiedLogs();
        mClient->SafeCopyEvents();
        mStage = mStage == eCollecting ? eCoolingDown : eCoolingDownAgain;
    }
    const bool MailWaits = !mCachedEvents.isEmpty();
    mTicksToTimeout = mStage == eCollecting || MailWaits ? TICKS_OF_A_SECOND : TICKS_OF_A_MINUTE;
}

void cEmailNotificationManager::EventLogsCopied()
{
    // Others have the logs copied, too.
    if (const cPollLock Lock; mEventsBeingSent.isEmpty())
        return;
    const QString Logs = CopiedLogs();
    RemoveCopiedLogs();

    const cPollLock Lock;
    const QString Body = "Email prompted by:\n" + LogEntries(std::exchange(mEventsBeingSent, {})) + Logs;
    if (mSender)
        mSender->SendEmails(
            {{mSettings.mProfile, mSettings.mRecipient, "Zem Event Notification from " + UnitName(), Body}});
}

void cEmailNotificationManager::MessageResult(bool PassToUser, bool Error, const QString &Text)
{
    if (PassToUser) {
        const cPollLock Lock;
        InformEverybody(RESULT.mId, sResult{Text.toStdString()});
    }
    if (Error)
        NOTIF_TRACE("%s Error Sending Email: %s", EMAIL_TRACE_SUBSTRING, qUtf8Printable(Text));
    else
        HISTORY_TRACE("%s Sent Email", EMAIL_TRACE_SUBSTRING);
}
