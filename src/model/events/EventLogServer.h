#pragma once

#include "TraceEvent.h"

#include "zunet/objects/NetObject.h"

#include <QObject>

#include <mutex>
#include <vector>

/// Makes the event log of this process reachable: sends each new event to those who subscribe, the recent ones and an
/// archive of the log files to those who ask, and lets them clear and copy the logs. Create it after the event logger
/// and delete it before.
///
/// What the logger tells arrives on the thread that created the server, and leaves on the next tick.
class cEventLogServer : public QObject, public cNetObject {
    Q_OBJECT

public:
    explicit cEventLogServer(const std::string &Name);
    ~cEventLogServer() override;

    /// For a client that does not link itself. Any thread.
    void LinkToClient(const std::string &ClientPath) const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    struct sRequester {
        UWORD mConnectionId = INVALID_CONNECTION;
        UWORD mHandle = INVALID_HANDLE;

        bool operator==(const sRequester &) const = default;
    };
    using tMessages = std::vector<cZuNetMessage>;

    void SendPriorEventList(const sRequester &Requester);
    void SendArchive(const sRequester &Requester);
    void PriorEventList(const QList<sTraceEvent> &Events, UWORD ConnectionId, UWORD Handle);
    void LogsArchived(bool Success);

    /// To the requester, or with an empty one to all subscribers. Under the mutex.
    void Queue(const tMessages &Messages, const sRequester &Requester);

    /// Guards what follows.
    std::mutex mMutex;
    tMessages mQueue;
    std::vector<sRequester> mPriorEventRequests;
    bool mArchiving = false;
    sRequester mArchiveRequester;
};
