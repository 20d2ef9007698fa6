#pragma once

#include "base/ThreadController.h"
#include "zunet/objects/ZuNetMessage.h"

#include <array>
#include <atomic>

/// Tells every peer once a second that this process is alive.
class cLostCommsSenderWorker : public cThreadWorker {
    Q_OBJECT

public slots:
    void InitOnThread() override;
    void NewUDPConnectionSlot(UWORD ConnectionId);
    void ConnectionClosedSlot(UWORD ConnectionId);
    void TimerFired();

private:
    std::array<bool, NUMBER_OF_CONNECTIONS> mActive{};
};

class cLostCommsSenderController : public cThreadController {
    Q_OBJECT

public:
    cLostCommsSenderController();

signals:
    void NewUDPConnection(UWORD ConnectionId);
    void ConnectionClosed(UWORD ConnectionId);
};

/// Watches for the same sign from the peers; who is silent for 30 seconds is
/// lost.
class cLostCommsReceiverWorker : public cThreadWorker {
    Q_OBJECT

public:
    explicit cLostCommsReceiverWorker(int SecondMilliseconds = 1000) : mSecondMilliseconds(SecondMilliseconds) { }

    std::array<std::atomic<bool>, NUMBER_OF_CONNECTIONS> mReportLostComms;

public slots:
    void InitOnThread() override;
    void ReceivedMessageSlot(UWORD ConnectionId);
    void NewUDPConnectionSlot(UWORD ConnectionId);
    void ConnectionClosedSlot(UWORD ConnectionId);
    /// One second has passed.
    void AgeTTL();

signals:
    void UnitLowTTLWarning(UWORD ConnectionId, bool Low);

private:
    struct sWatch {
        /// Seconds; 0 is nobody to watch.
        int mTimeToLive = 0;
        bool mLowWarningRaised = false;
    };

    void LogLostComms(UWORD ConnectionId);

    const int mSecondMilliseconds;
    std::array<sWatch, NUMBER_OF_CONNECTIONS> mWatches;
};

class cLostCommsReceiverController : public cThreadController {
    Q_OBJECT

public:
    explicit cLostCommsReceiverController(int SecondMilliseconds);

    /// Whether the loss of this connection is to be written to the event log; it
    /// is unless somebody says no.
    void SetReportLostComms(UWORD ConnectionId, bool Report) { mWorker->mReportLostComms[ConnectionId - 1u] = Report; }
    bool GetReportLostComms(UWORD ConnectionId) const { return mWorker->mReportLostComms[ConnectionId - 1u]; }

signals:
    void ReceivedMessage(UWORD ConnectionId);
    void NewUDPConnection(UWORD ConnectionId);
    void ConnectionClosed(UWORD ConnectionId);
    void UnitLowTTLWarning(UWORD ConnectionId, bool Low);

private:
    cLostCommsReceiverWorker *const mWorker;
};
