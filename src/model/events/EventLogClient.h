#pragma once

#include "TraceEvent.h"

#include "base/ReplaceFile.h"
#include "zunet/objects/NetObject.h"

#include <QObject>

#include <optional>

/// Follows an event log, of this process or of a unit: first its recent events, then each new one once and in order.
/// Built and deleted under the poll lock; the signals come from the syscall thread, but for EventLogsReceived.
class cEventLogClient : public QObject, public cNetObject {
    Q_OBJECT

public:
    explicit cEventLogClient(const std::string &Name);
    ~cEventLogClient() override { Unregister(); }

    /// Events of the log's earlier runs have negative sequence numbers.
    void LinkToServer(const std::string &ServerPath, bool WithEarlierRuns);
    /// Lets the log note that the events so far shall not be shown any more. Any thread.
    void AddSuppressionMarker();
    /// Lets the log delete its events and files for good. Any thread.
    void RemoveAllEvents();
    /// Subscribes to the historic events; whatever a log sends of them is ignored.
    void LinkHistoric(const std::string &ServerPath);

    /// Needed for SafeCopyEvents and GetEventLogs.
    void LinkCopyControls(const std::string &ServerPath);
    /// Lets the log copy its files to the folder for exports. Any thread.
    void SafeCopyEvents();
    /// Fetches an archive of the copied files; EventLogsReceived tells the end, and a failure leaves the file as it
    /// was. False, with no signal, while another download runs or no log is linked. In the client's own thread.
    bool GetEventLogs(const QString &DownloadPath);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    /// Subscribing to a client gives nothing.
    void UpdateNewObject(UWORD, UWORD, UWORD, UWORD) override { }

signals:
    void EventOccurred(const sTraceEvent &Event);
    /// A part of the recent events; Complete with the last one.
    void PriorEventsOccurred(const QList<sTraceEvent> &Events, bool Complete);
    /// Both come also when another program has asked for it.
    void EventLogsCleared();
    void EventLogsCopied();
    /// From the client's own thread.
    void EventLogsReceived(bool Success);

private:
    struct sDownload {
        explicit sDownload(const QString &Path) : mFile(Path) { }

        cReplacementFile mFile;
        /// The parts that are still to come are dropped.
        bool mFailed = false;
    };

    void ProcessEvent(const sTraceEvent &Event);
    void ProcessPriorEvents(const cZuNetMessage &Message);
    void EventLogPartReceived(const cZuNetMessage &Message);
    void EndDownload(bool Success);
    void FailDownloadLater();

    bool mWithEarlierRuns = true;
    bool mPriorEventsComplete = false;
    /// Events that came before the list of the recent ones was complete.
    QList<sTraceEvent> mPendingEvents;
    static constexpr SLONG BEFORE_THE_FIRST = -1;
    SLONG mLastSequenceNumber = BEFORE_THE_FIRST;
    /// Belongs to the client's own thread, so that no disk holds up the messages.
    std::optional<sDownload> mDownload;
};
