#pragma once

#include "model/protocol/Schedule.h"
#include "unit/board/SystemClock.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

/// "Scheduled Events Manager": keeps the unit's events, and fires each at its time by the clock on the wall. When the
/// clock jumps forward, the unit takes the preset that it would have by then.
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
    /// Null for a method that is no event's.
    cScheduledEvent *EventOf(UWORD Method) const;
    /// Fires what has come due since the last look.
    void LookAtClock();
    void ActionEvent(cScheduledEvent &Event);
    void InformOfEvent(const cScheduledEvent &Event);

    const cSystemClock &mClock;
    cStoredBlock mBlock;
    const std::span<cScheduledEvent> mEvents;

    int mTicks = 0;
    QDateTime mLastLook;
    /// By the clock on the wall: what came up to this second has fired.
    QDateTime mDoneUntil;
    /// The same from before the clock was set back, until something fires: set forward again, it repeats nothing.
    QDateTime mDoneBefore;
};
