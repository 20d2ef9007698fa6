#pragma once

#include "model/events/EventLogClient.h"
#include "model/identity/EmailConnectionProfile.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

#include <QPointer>

#include <optional>

class cEmailNotificationSender;

/// "Email Notification Manager": keeps the e-mail settings, whose password it tells nobody. With a sender it also sends
/// test mails, and mails the event log a second after an event that passes the trigger. What follows is collected for a
/// minute, unless it is more urgent. The logs are read in the thread that has made it; all else happens under the poll
/// lock.
class cEmailNotificationManager : public QObject, public cUnitObject {
public:
    cEmailNotificationManager(const std::string &UnitName, cNonVolatileStorageManager &Storage);
    ~cEmailNotificationManager() override { Unregister(); }

    /// Call it once. From then on the manager follows the event log of this process.
    void SetEmailNotificationSender(cEmailNotificationSender &Sender);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    enum eStage { eIdle, eCollecting, eCoolingDown, eCoolingDownAgain };

    void Store();
    /// What others may see.
    sEmailSettings Told() const;
    QString UnitName() const { return QString::fromLatin1(mUnitName.c_str()); }
    void SendTestMessage(const cZuNetMessage &Message);
    void EventOccurred(const sTraceEvent &Event);
    void CooldownTimeout();
    void EventLogsCopied();
    void MessageResult(bool PassToUser, bool Error, const QString &Text);

    /// The unit's, which may be renamed.
    const std::string &mUnitName;
    cStoredBlock mBlock;
    UBYTE *const mStored;
    sEmailSettings mSettings;
    /// The last that somebody gave a password: the backup of another site replaces it, and its own one is restored
    /// later.
    cEmailConnectionProfile mAccount;
    QPointer<cEmailNotificationSender> mSender;
    std::optional<cEventLogClient> mClient;

    QList<sTraceEvent> mCachedEvents;
    /// The events for whose mail the logs are being copied.
    QList<sTraceEvent> mEventsBeingSent;
    eStage mStage = eIdle;
    /// Each the lowest trigger that lets an event pass: of all since eIdle, and of those that began the last stages.
    int mMostUrgentLevel = sEmailSettings::eAll;
    int mArmedLevel = sEmailSettings::eAll;
    int mTicksToTimeout = 0;
};
