/*
 * Keeps watch on connections from both sides. The sender worker sends a keepalive to each active
 * connection on every tick; the receiver worker counts down a time to live for each peer, which
 * any received message sets back to full. The controllers' signals tell the workers of new, heard
 * and closed connections. Connection ids start at 1 and index the arrays as id - 1, so an id of 0
 * must never get here.
 */
#include "LostComms.h"

#include "NetworkConnection.h"

#include "base/Trace.h"

#include <QTimer>

#include <pthread.h>
#include <sched.h>

namespace {

constexpr int KEEPALIVE_MILLISECONDS = 1000;
constexpr int FULL_TIME_TO_LIVE = 30;
constexpr int LOW_TIME_TO_LIVE = 25;

} // namespace

cLostCommsSenderController::cLostCommsSenderController() : cThreadController(QThread::HighPriority)
{
    auto *Worker = new cLostCommsSenderWorker;
    connect(this, &cLostCommsSenderController::NewUDPConnection, Worker, &cLostCommsSenderWorker::NewUDPConnectionSlot);
    connect(this, &cLostCommsSenderController::ConnectionClosed, Worker, &cLostCommsSenderWorker::ConnectionClosedSlot);
    SetThreadWorkerAndStartThread(Worker);
}

void cLostCommsSenderWorker::InitOnThread()
{
    // A busy machine must not look like a dead one. Ordinary users are refused this.
    const sched_param RealTime = {60};
    // A refusal is only traced; the keepalives then go out at the thread's ordinary priority.
    if (pthread_setschedparam(pthread_self(), SCHED_RR, &RealTime) != 0)
        DIAGNOSTIC_TRACE("Unable to set LostCommsSender priority");
    // Created here and not in a constructor, so that the timer belongs to the worker's thread and
    // fires there.
    auto *Timer = new QTimer(this);
    connect(Timer, &QTimer::timeout, this, &cLostCommsSenderWorker::TimerFired);
    Timer->start(KEEPALIVE_MILLISECONDS);
}

void cLostCommsSenderWorker::NewUDPConnectionSlot(UWORD ConnectionId)
{
    if (std::exchange(mActive[ConnectionId - 1u], true))
        ERR_TRACE("Lost Comms Sender already active, ConnectionId %d", ConnectionId);
}

void cLostCommsSenderWorker::ConnectionClosedSlot(UWORD ConnectionId)
{
    mActive[ConnectionId - 1u] = false;
}

void cLostCommsSenderWorker::TimerFired()
{
    cNetworkConnection *Network = cNetworkConnection::Instance();
    // Without a network object the tick is skipped; the connections stay active for the next one.
    for (UWORD ConnectionId = 1; Network && ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
        if (mActive[ConnectionId - 1u])
            Network->SendKeepalive(ConnectionId);
    }
}

cLostCommsReceiverController::cLostCommsReceiverController(int SecondMilliseconds)
    : cThreadController(QThread::LowestPriority), mWorker(new cLostCommsReceiverWorker(SecondMilliseconds))
{
    using tWorker = cLostCommsReceiverWorker;
    using tController = cLostCommsReceiverController;
    connect(this, &tController::ReceivedMessage, mWorker, &tWorker::ReceivedMessageSlot);
    connect(this, &tController::NewUDPConnection, mWorker, &tWorker::NewUDPConnectionSlot);
    connect(this, &tController::ConnectionClosed, mWorker, &tWorker::ConnectionClosedSlot);
    connect(mWorker, &tWorker::UnitLowTTLWarning, this, &tController::UnitLowTTLWarning);
    SetThreadWorkerAndStartThread(mWorker);
}

void cLostCommsReceiverWorker::InitOnThread()
{
    auto *Timer = new QTimer(this);
    connect(Timer, &QTimer::timeout, this, &cLostCommsReceiverWorker::AgeTTL);
    Timer->start(mSecondMilliseconds);
}

void cLostCommsReceiverWorker::ReceivedMessageSlot(UWORD ConnectionId)
{
    // A message that is still queued when its connection closes must not start the watch again, so
    // 0 stays 0.
    if (sWatch &Watch = mWatches[ConnectionId - 1u]; Watch.mTimeToLive != 0)
        Watch.mTimeToLive = FULL_TIME_TO_LIVE;
}

void cLostCommsReceiverWorker::NewUDPConnectionSlot(UWORD ConnectionId)
{
    sWatch &Watch = mWatches[ConnectionId - 1u];
    if (Watch.mTimeToLive != 0) {
        ERR_TRACE("Lost Comms Receiver Unit Already in Use, ConnectionId %d", ConnectionId);
        return;
    }
    Watch = {FULL_TIME_TO_LIVE, false};
    // Ids are used again: a "no" that was given for the former connection must not silence the new
    // one.
    mReportLostComms[ConnectionId - 1u] = true;
}

void cLostCommsReceiverWorker::ConnectionClosedSlot(UWORD ConnectionId)
{
    mWatches[ConnectionId - 1u].mTimeToLive = 0;
}

void cLostCommsReceiverWorker::AgeTTL()
{
    cNetworkConnection *Network = cNetworkConnection::Instance();
    for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
        sWatch &Watch = mWatches[ConnectionId - 1u];
        if (Watch.mTimeToLive == 0)
            continue;
        // With a full 30, the fifth silent tick leaves 25 and raises the warning, and the
        // thirtieth leaves 0, which is the loss. From then on the check above skips the
        // connection, so a loss is handled once.
        --Watch.mTimeToLive;
        // A stalled connection counts as low, too, however recently its peer was heard.
        const bool Low = Watch.mTimeToLive <= LOW_TIME_TO_LIVE || (Network && Network->IsStalled(ConnectionId));
        // The signal comes only when the state changes: once with true on becoming low, once with
        // false on recovery.
        if (std::exchange(Watch.mLowWarningRaised, Low) != Low)
            emit UnitLowTTLWarning(ConnectionId, Low);
        if (Watch.mTimeToLive == 0) {
            // Logged before the loss is passed on, since the entry asks the network for the host's
            // name by this connection id.
            LogLostComms(ConnectionId);
            if (Network)
                Network->LostCommsForConnectionID(ConnectionId);
        }
    }
}

void cLostCommsReceiverWorker::LogLostComms(UWORD ConnectionId)
{
    cNetworkConnection *Network = cNetworkConnection::Instance();
    if (Network && mReportLostComms[ConnectionId - 1u])
        HISTORY_TRACE("Communication lost to unit - %s", Network->GetHostStringFromConnectionID(ConnectionId).c_str());
}
