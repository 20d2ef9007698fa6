#pragma once

#include "TraceEvent.h"

#include "zunet/objects/NetObject.h"

#include <QObject>

/// Follows an event log, of this process or of a unit: first its recent events, then each new one once and in order.
/// Built and deleted under the poll lock; the signals come from the syscall thread.
class cEventLogClient : public QObject, public cNetObject {
    Q_OBJECT

public:
    explicit cEventLogClient(const std::string &Name);
    ~cEventLogClient() override { Unregister(); }

    /// Events of the log's earlier runs have negative sequence numbers.
    void LinkToServer(const std::string &ServerPath, bool WithEarlierRuns);
    /// Lets the log note that the events so far shall not be shown any more. Any thread.
    void AddSuppressionMarker();
    /// Needed for CopyEventLogs.
    void LinkCopyControls(const std::string &ServerPath);
    /// Lets the log copy its files to the folder for exports. Under the poll lock.
    void CopyEventLogs();

    void EntrypointMessage(cZuNetMessage &Message) override;
    /// Subscribing to a client gives nothing.
    void UpdateNewObject(UWORD, UWORD, UWORD, UWORD) override { }

signals:
    void EventOccurred(const sTraceEvent &Event);
    /// A part of the recent events; Complete with the last one.
    void PriorEventsOccurred(const QList<sTraceEvent> &Events, bool Complete);
    /// Whoever has asked for it.
    void EventLogsCopied();

private:
    void ProcessEvent(const sTraceEvent &Event);
    void ProcessPriorEvents(const cZuNetMessage &Message);

    bool mWithEarlierRuns = true;
    bool mPriorEventsComplete = false;
    /// They came before the recent ones were complete.
    QList<sTraceEvent> mPendingEvents;
    SLONG mLastSequenceNumber = 0;
};
