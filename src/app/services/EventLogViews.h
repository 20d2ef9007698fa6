#pragma once

#include "EventLogItem.h"

#include "model/events/EventLogClient.h"
#include "ui/lists/QQmlObjectListModel.h"
#include "zunet/objects/PollLocked.h"

#include <optional>

/// The event logs as pages show them: the program's own, that of the connected unit, and both in one.
class cEventLogViews : public QObject {
    Q_OBJECT

public:
    /// Oldest first.
    using tEvents = QQmlObjectListModel<cEventLogItem>;

    cEventLogViews();

    tEvents &GetLocalEvents() { return mLocal.mEvents; }
    tEvents &GetUnitEvents() { return mUnit.mEvents; }
    tEvents &GetCombinedEvents() { return mCombined; }

    /// Begins anew with the log of another unit.
    void FollowUnit(const std::string &ServerPath);
    /// What the unit has reported stays in view.
    void LeaveUnit();
    void ForgetUnit();
    /// Signals the errors and notifications of this run of the program, for those who did not listen yet.
    void AnnounceLocalEvents() { Announce(mLocal); }

    /// Takes all present events out of view, for the next runs, too. The logs keep them.
    void suppressOldEvents();
    /// Unit says what the program is connected to; empty when it isn't. False, with a trace, when the file can't be
    /// written.
    QString writeEventLogs(const QString &FilePath, const QString &Unit) const;

signals:
    /// All that the unit has reported before.
    void UnitLogReceived();
    void LocalEventOccurred();
    void UnitEventOccurred();
    void NotificationOccurred();
    /// Row is its place among the combined events.
    void ErrorOccurred(int Row, const QString &Text);
    void OldEventsSuppressed();

private:
    struct sLog {
        const bool mIsUnit;
        void (cEventLogViews::*mOccurred)();
        tEvents mEvents{};
        /// Events that are not shown any more. They came before the others.
        QList<cEventLogItem *> mCleared = {};
        std::optional<cPollLocked<cEventLogClient>> mClient = {};
    };

    void Follow(sLog &Log, const std::string &ClientName, const std::string &ServerPath);
    void EventOccurred(sLog &Log, const sTraceEvent &Event);
    void PriorEventsOccurred(sLog &Log, const QList<sTraceEvent> &Events, bool Complete);
    void Announce(const sLog &Log);
    void Clear(sLog &Log);
    void ForgetCleared(sLog &Log, int Count);
    void ForgetShown(sLog &Log, int Count);
    void LimitEvents(sLog &Log);
    void Merge();

    sLog mLocal{false, &cEventLogViews::LocalEventOccurred};
    sLog mUnit{true, &cEventLogViews::UnitEventOccurred};
    tEvents mCombined;
};
