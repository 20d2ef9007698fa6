#pragma once

#include "model/protocol/Schedule.h"
#include "unit/board/SystemClock.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

/// "Scheduled Events Manager": keeps the unit's events, and fires each at its time. Of two at the same second only the
/// one with the lower number fires.
class cScheduledEventManager : public cUnitObject {
public:
    cScheduledEventManager(cNonVolatileStorageManager &Storage, const cSystemClock &Clock);
    ~cScheduledEventManager() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    /// In whole seconds.
    QDateTime Now() const;
    /// Null for a method that is no event's.
    cScheduledEvent *EventOf(UWORD Method) const;
    void EventsChanged();
    void FindNextEventToday(const QDateTime &From);
    void ActionEvent(cScheduledEvent &Event);
    void InformOfEvent(const cScheduledEvent &Event);

    const cSystemClock &mClock;
    cStoredBlock mBlock;
    const std::span<cScheduledEvent> mEvents;

    int mTicks = 0;
    QDateTime mLastCheck;
    QDateTime mLastFired;
    /// The next one of mDay; null when that has none left.
    cScheduledEvent *mNext = nullptr;
    QDate mDay;
};
