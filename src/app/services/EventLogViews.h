#pragma once

#include "model/events/EventLogClient.h"
#include "zunet/objects/PollLocked.h"

#include <QList>

#include <optional>

class cEventLogItem;
class QTextStream;
class QUrl;

/// The event logs as pages show them: the program's own, that of the connected unit, and both in one.
class cEventLogViews : public QObject {
    Q_OBJECT

public:
    using tItems = QList<QObject *>;

    cEventLogViews();
    ~cEventLogViews() override;

    const tItems &GetLocalEvents() const { return mLocal.mEvents; }
    const tItems &GetUnitEvents() const { return mUnit.mEvents; }
    const tItems &GetCombinedEvents() const { return mCombined; }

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
    void LocalEventsChanged();
    void UnitEventsChanged();
    void CombinedEventsChanged();
    void LocalEventOccurred();
    void UnitEventOccurred();
    void NotificationOccurred();
    /// Row is its place among the combined events.
    void ErrorOccurred(int Row, const QString &Text);
    void OldEventsSuppressed();

private:
    struct sLog {
        const bool mIsUnit;
        void (cEventLogViews::*mChanged)();
        void (cEventLogViews::*mOccurred)();
        /// Oldest first; those that are not shown any more came before the others.
        tItems mEvents;
        tItems mCleared;
        std::optional<cPollLocked<cEventLogClient>> mClient;
    };

    void Follow(sLog &Log, const std::string &ClientName, const std::string &ServerPath);
    void EventOccurred(sLog &Log, const sTraceEvent &Event);
    void PriorEventsOccurred(sLog &Log, const QList<sTraceEvent> &Events, bool Complete);
    void Announce(const sLog &Log);
    void Clear(sLog &Log);
    void Forget(tItems &Items, int Count);
    void LimitEvents(sLog &Log);
    void Merge();
    void Changed(const sLog &Log);

    sLog mLocal{false, &cEventLogViews::LocalEventsChanged, &cEventLogViews::LocalEventOccurred, {}, {}, {}};
    sLog mUnit{true, &cEventLogViews::UnitEventsChanged, &cEventLogViews::UnitEventOccurred, {}, {}, {}};
    /// Owned by the logs.
    tItems mCombined;
};
