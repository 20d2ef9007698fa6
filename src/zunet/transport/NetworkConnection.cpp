/*
 * Keeps a fixed table of network connections, each with its own thread, and passes messages
 * between them and the rest of the program. An id is reserved first, then a controller is started.
 * An outgoing controller enters its slot once its attempt succeeds, an incoming one before its
 * thread starts. Taking a connection down marks the slot, empties it and tells the controller to
 * end, but the id stays taken until the thread has ended. gConnectionTableMutex guards the slots
 * and the lists of opening and ending controllers. Where the poll lock is needed too, it is taken
 * first.
 */
#include "NetworkConnection.h"

#include "FairShare.h"
#include "LostComms.h"
#include "ServerConnectionThread.h"

#include "base/Trace.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/objects/Syscall.h"

#include <QCoreApplication>
#include <QNetworkProxy>

#include <algorithm>
#include <unistd.h>

namespace {

// In bytes. One connection's frames reaching this size cause everything gathered to be sent, for
// the other connections too.
constexpr std::size_t ENOUGH_GATHERED = 0x10000;

// While this is false, Instance() gives null even if the object still exists.
std::atomic<bool> InstanceAllowed = true;
std::atomic<cNetworkConnection *> Singleton = nullptr;

// Needs a living application object, whose thread counts as the main one.
bool OnMainThread()
{
    return QThread::currentThread() == QCoreApplication::instance()->thread();
}

/// Units and what works with them are on the computer's own network. A company's proxy leads only out of it.
void ReachUnitsDirectly()
{
    QNetworkProxy::setApplicationProxy(QNetworkProxy::NoProxy);
}

} // namespace

// Runs while the application object is being constructed, so the setting is in place before code
// that needs that object opens sockets.
Q_COREAPP_STARTUP_FUNCTION(ReachUnitsDirectly)

cNetworkConnection *cNetworkConnection::Instance()
{
    if (!InstanceAllowed) {
        ERR_TRACE("Network Connection access after destruction");
        return nullptr;
    }
    // An existing instance is given to callers on any thread. Only its creation is bound to the
    // main thread, whose event loop then runs the queued calls to it.
    if (cNetworkConnection *Existing = Singleton)
        return Existing;
    if (!OnMainThread()) {
        ERR_TRACE("Attempting to create instance on non-main thread");
        return nullptr;
    }
    Singleton = new cNetworkConnection;
    SetNetworkConnection(Singleton);
    return Singleton;
}

void cNetworkConnection::AllowInstanceOf(bool Allow)
{
    InstanceAllowed = Allow;
}

// The pointer is cleared after the destructor has run, so code called from the destructor still
// gets the old object. Afterwards Instance() would create a new one, unless AllowInstanceOf(false)
// was called.
void cNetworkConnection::DeleteInstance()
{
    if (!OnMainThread()) {
        ERR_TRACE("Attempting to delete instance on non-main thread");
        return;
    }
    delete Singleton;
    Singleton = nullptr;
}

cNetworkConnection::cNetworkConnection()
{
    // Between threads signals find the types of their arguments by name.
    qRegisterMetaType<UBYTE>("UBYTE");
    qRegisterMetaType<UWORD>("UWORD");
    qRegisterMetaType<std::string>("std::string");
    qRegisterMetaType<QAbstractSocket::SocketError>("QAbstractSocket::SocketError");
    // Queued even within one thread: DisconnectAtIndex wants the poll lock, and this signal is
    // also emitted with the table mutex held, as in LeaveHost. The call then comes from the event
    // loop, without that mutex.
    connect(this, &cNetworkConnection::CallDisconnectAtIndex, this, &cNetworkConnection::DisconnectAtIndex,
            Qt::QueuedConnection);
}

cNetworkConnection::~cNetworkConnection()
{
    // From here on the object's own signals reach nobody, CallDisconnectAtIndex included. That is
    // why the loop below calls DisconnectAtIndex directly.
    blockSignals(true);
    {
        // Objects that outlive the table must not keep subscribers behind connections that are gone.
        cPollLock PollLock;
        {
            // GiveUpAttempt takes the controller out of mOpening, which is what ends this loop.
            std::lock_guard Lock(gConnectionTableMutex);
            while (!mOpening.isEmpty())
                GiveUpAttempt(*mOpening.first());
        }
        for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
            if (MarkForTearDown(ConnectionId))
                DisconnectAtIndex(ConnectionId - 1, false);
        }
        SetNetworkConnection(nullptr);
    }
    // Holds the attempts given up and the connections taken down above, as well as earlier ones
    // whose threads have not reported their end.
    qDeleteAll(mEnding);
    // Waiting descriptors belong to no controller yet, so nobody else would close them.
    for (qintptr Newcomer : mNewcomers)
        close(int(Newcomer));
}

// Takes the lowest free slot. With slots 0 and 1 in use, slot 2 is found and the id is 3, since
// ids start at 1. Returns INVALID_CONNECTION when the table is full.
UWORD cNetworkConnection::AcquireNextAvaiableConnectionID()
{
    UWORD ConnectionId = INVALID_CONNECTION;
    {
        std::lock_guard Lock(gConnectionTableMutex);
        const auto Free = std::find_if(mSlots.begin(), mSlots.end(), [](const sSlot &Slot) { return !Slot.mInUse; });
        if (Free != mSlots.end()) {
            *Free = {.mInUse = true, .mSerial = ++mLastSerial};
            // The assignment above also puts the slot's other members back to their defaults, so
            // no controller or tear-down mark of the previous user remains. The new serial tells
            // successive users of one id apart.
            ConnectionId = UWORD(Free - mSlots.begin() + 1);
        }
    }
    if (ConnectionId != INVALID_CONNECTION)
        emit NumberOfConnectionsChanged(GetNumberOfConnections());
    return ConnectionId;
}

// Chooses who must go when the table is full. True means that an id will become free, not that it
// is: it is released in ConnectionThreadHasEnded. Until then an incoming socket waits in
// mNewcomers.
bool cNetworkConnection::MakeRoom(const QHostAddress &Newcomer)
{
    UWORD Leaving = INVALID_CONNECTION;
    {
        std::lock_guard Lock(gConnectionTableMutex);
        const QList<QHostAddress> Peers = GetPeers();
        // Who has enough replaces only his own.
        const bool HasEnough = HasSurplus(Peers, Newcomer);
        // Before a silent peer, which may be about to say Hello.
        if (!HasEnough && !mOpening.isEmpty()) {
            // New attempts are appended, so the first is the oldest.
            GiveUpAttempt(*mOpening.first());
            return true;
        }
        // Finds the longest-connected peer that has not said Hello, by the lowest serial. If ids 2
        // and 5 are silent with serials 9 and 7, Leaving is first 2, then 5. Ids alone do not show
        // age, because they are reused.
        for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
            const QHostAddress &Peer = Peers[ConnectionId - 1];
            const bool MayLeave = HasEnough ? Peer == Newcomer : !Peer.isNull();
            if (MayLeave && !ConnectionAt(ConnectionId)->HasSaidHello() &&
                (Leaving == INVALID_CONNECTION || mSlots[ConnectionId - 1u].mSerial < mSlots[Leaving - 1u].mSerial))
                Leaving = ConnectionId;
        }
        // Only when no silent peer was found does one that has said Hello have to go. Places count
        // from 0, so place 3 is id 4.
        if (const int Place = FindSurplusPlace(Peers, Newcomer); Leaving == INVALID_CONNECTION && Place >= 0)
            Leaving = UWORD(Place + 1);
    }
    // The mutex was released in between, so the chosen connection may have left its slot by now.
    // Then no room is promised.
    if (Leaving == INVALID_CONNECTION || !MarkForTearDown(Leaving)) {
        ERR_TRACE("All availible connections are in use");
        return false;
    }
    // Nobody waits for its goodbye.
    emit CallDisconnectAtIndex(Leaving - 1, true);
    return true;
}

// The caller must hold the table mutex. The list has one entry for each slot, so that place 0 is
// id 1. A null address stands for a slot without a controller, such as that of an open attempt, or
// for one already marked for tear-down.
QList<QHostAddress> cNetworkConnection::GetPeers()
{
    QList<QHostAddress> Peers;
    for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
        const sSlot &Slot = mSlots[ConnectionId - 1u];
        const cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
        const bool IsLeaving = !Connection || Slot.mTearDownSerial == Slot.mSerial;
        Peers.append(IsLeaving ? QHostAddress() : Connection->GetRemoteAddress());
    }
    return Peers;
}

void cNetworkConnection::ReleaseConnectionID(UWORD ConnectionId)
{
    {
        std::lock_guard Lock(gConnectionTableMutex);
        // Only the flag changes. The controller has left the slot before, or never entered it if
        // its attempt failed.
        mSlots[ConnectionId - 1u].mInUse = false;
    }
    emit NumberOfConnectionsChanged(GetNumberOfConnections());
}

// Counts reserved ids, so open attempts and connections whose threads are still ending are
// included.
UBYTE cNetworkConnection::GetNumberOfConnections()
{
    std::lock_guard Lock(gConnectionTableMutex);
    return UBYTE(std::count_if(mSlots.begin(), mSlots.end(), [](const sSlot &Slot) { return Slot.mInUse; }));
}

void cNetworkConnection::Follow(cConnectionThreadControllerBase &Controller)
{
    using tController = cConnectionThreadControllerBase;
    connect(&Controller, &tController::ConnectionThreadDisconnected, this,
            &cNetworkConnection::ConnectionThreadHasDisconnected);
    // The id is copied now, because the worker may be gone when the signal is handled.
    connect(&Controller, &tController::ConnectionThreadEnded, this,
            [&, this, ConnectionId = Controller.Worker().GetConnectionID()] {
                ConnectionThreadHasEnded(Controller, ConnectionId);
            });
    // Must be called on the thread that created the controller, as an object can only be pushed
    // away from its own thread. Afterwards its deleteLater() is carried out by this object's event
    // loop.
    Controller.moveToThread(thread());
}

void cNetworkConnection::StoreController(cConnectionThreadControllerBase &Controller)
{
    const UWORD ConnectionId = Controller.Worker().GetConnectionID();
    std::lock_guard Lock(gConnectionTableMutex);
    // Stored before delivery is asked for, because DeliverMessages finds the entrance through the
    // slot.
    mSlots[ConnectionId - 1u].mController = &Controller;
    // Messages that came before could not be delivered.
    Controller.Worker().GetEntrance()->AskForDelivery();
}

// Each request is answered through TellAttemptEnded, whether it succeeds, fails or was needless. A
// second request for a host that is still being opened is the exception: the end of the running
// attempt answers both.
void cNetworkConnection::OutgoingRemoteConnection(const std::string &HostName)
{
    bool AreOthersOpening = false;
    {
        std::lock_guard Lock(gConnectionTableMutex);
        if (std::ranges::any_of(mOpening, [&](auto *Opening) { return Opening->Worker().GetHostName() == HostName; }))
            return;
        // An attempt may have succeeded just now.
        if (GetConnectionIDFromHostName(HostName) != INVALID_CONNECTION) {
            TellAttemptEnded(HostName);
            return;
        }
        // Remembered for the case of a full table: MakeRoom could give up one of those attempts,
        // and hosts that are tried in turn would keep pushing each other out.
        AreOthersOpening = !mOpening.isEmpty();
    }
    const UWORD ConnectionId = AcquireNextAvaiableConnectionID();
    if (ConnectionId == INVALID_CONNECTION) {
        // Whoever tries again finds room, also when another attempt has ended.
        if (!AreOthersOpening)
            MakeRoom({});
        DIAGNOSTIC_TRACE("Outgoing Remote Connection rejected: \"%s\"", HostName.c_str());
        TellAttemptEnded(HostName);
        return;
    }
    DIAGNOSTIC_TRACE("Outgoing Remote Connection: %d - \"%s\"", ConnectionId, HostName.c_str());
    auto *Controller = new cClientConnectionThreadController(ConnectionId, HostName);
    // A direct connection runs AttemptHasEnded in the emitting thread, so the controller is stored
    // or given up before the worker goes on.
    connect(
        &Controller->Client(), &cClientConnectionThreadWorker::AttemptEnded, this,
        [this, Controller, &Client = Controller->Client()] { AttemptHasEnded(Client, *Controller); },
        Qt::DirectConnection);
    Follow(*Controller);
    {
        // Must come before Start(). An attempt that ended before it was listed would be taken for
        // one already given up, and its controller would never reach a slot.
        std::lock_guard Lock(gConnectionTableMutex);
        mOpening.append(Controller);
    }
    Controller->Start();
}

void cNetworkConnection::AttemptHasEnded(const cClientConnectionThreadWorker &Client,
                                         cClientConnectionThreadController &Controller)
{
    const UWORD ConnectionId = Client.GetConnectionID();
    const std::string HostName = Client.GetHostName();
    if (Client.IsSocketConnected())
        WatchForSilence(ConnectionId);
    else
        DIAGNOSTIC_TRACE("Unsuccessful Connection: %d, Code: %d, Resolved: %s - \"%s\"", ConnectionId,
                         Client.GetSocketErrorValue(), Client.DidHostNameResolve() ? "True" : "False",
                         HostName.c_str());
    std::lock_guard Lock(gConnectionTableMutex);
    // Not listed any more means that GiveUpAttempt got there first. It has moved the controller to
    // mEnding and told of the end, so even a connected socket is left alone.
    if (!mOpening.contains(&Controller))
        return;
    if (!Client.IsSocketConnected()) {
        GiveUpAttempt(Controller);
        return;
    }
    mOpening.removeOne(&Controller);
    // Stored before the end is told, so that whoever hears of it finds the connection by its host
    // name.
    StoreController(Controller);
    TellAttemptEnded(HostName);
}

// The caller must hold the table mutex. The id stays reserved until the thread has ended, and
// mEnding keeps the controller until then.
void cNetworkConnection::GiveUpAttempt(cClientConnectionThreadController &Controller)
{
    // The worker may go as soon as it is told to end.
    const std::string HostName = Controller.Worker().GetHostName();
    mOpening.removeOne(&Controller);
    mEnding.append(&Controller);
    Controller.End();
    TellAttemptEnded(HostName);
}

void cNetworkConnection::StopOpening(const std::string &HostName)
{
    std::lock_guard Lock(gConnectionTableMutex);
    const auto Opening = std::ranges::find_if(
        mOpening, [&](auto *Controller) { return Controller->Worker().GetHostName() == HostName; });
    if (Opening != mOpening.end())
        GiveUpAttempt(**Opening);
}

void cNetworkConnection::LeaveHost(const std::string &HostName)
{
    // Attempts come first. One that succeeds just before this call is already in its slot and is
    // found by the loop below; in the reverse order it could slip through between the two steps.
    StopOpening(HostName);
    std::lock_guard Lock(gConnectionTableMutex);
    for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
        const cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
        // Takes down every match, while DisconnectFromHost stops at the lowest id.
        // DisconnectConnectionID locks the table mutex again, so that mutex has to be recursive.
        if (Connection && !Connection->HasCalled() && Connection->GetHostName() == HostName)
            DisconnectConnectionID(ConnectionId);
    }
}

// Takes over the descriptor: it goes to a controller, waits in mNewcomers or is closed here.
// ConnectionThreadHasEnded calls this again for one that waited, and it queues anew if the free id
// has been taken meanwhile.
void cNetworkConnection::IncomingRemoteConnection(qintptr SocketDescriptor)
{
    DIAGNOSTIC_TRACE("Incoming Remote Connection");
    const UWORD ConnectionId = AcquireNextAvaiableConnectionID();
    if (ConnectionId == INVALID_CONNECTION) {
        if (MakeRoom(PeerAddress(int(SocketDescriptor))))
            mNewcomers.push_back(SocketDescriptor);
        else
            close(int(SocketDescriptor));
        return;
    }
    auto *Controller = new cServerConnectionThreadController(ConnectionId, SocketDescriptor);
    Follow(*Controller);
    WatchForSilence(ConnectionId);
    StoreController(*Controller);
    Controller->Start();
}

// The caller must hold the table mutex for as long as it uses the result, since the controller may
// leave its slot afterwards. Ids outside 1 to NUMBER_OF_CONNECTIONS give null.
cConnectionThreadWorkerBase *cNetworkConnection::ConnectionAt(UWORD ConnectionId)
{
    if (ConnectionId < 1 || ConnectionId > NUMBER_OF_CONNECTIONS)
        return nullptr;
    cConnectionThreadControllerBase *Controller = mSlots[ConnectionId - 1u].mController;
    return Controller ? &Controller->Worker() : nullptr;
}

// Finds the lowest id with that name. A connection marked for tear-down still counts until its
// slot is emptied; an open attempt does not.
UWORD cNetworkConnection::GetConnectionIDFromHostName(const std::string &HostName)
{
    std::lock_guard Lock(gConnectionTableMutex);
    for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
        const cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
        if (Connection && Connection->GetHostName() == HostName)
            return ConnectionId;
    }
    return INVALID_CONNECTION;
}

std::string cNetworkConnection::GetHostNameFromConnectionID(UWORD ConnectionId)
{
    std::lock_guard Lock(gConnectionTableMutex);
    const cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
    return Connection ? Connection->GetHostName() : std::string();
}

std::string cNetworkConnection::GetHostStringFromConnectionID(UWORD ConnectionId)
{
    std::lock_guard Lock(gConnectionTableMutex);
    const cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
    return Connection ? Connection->GetHostDescription() : std::string();
}

QHostAddress cNetworkConnection::GetRemoteAddressFromHostName(const std::string &HostName)
{
    std::lock_guard Lock(gConnectionTableMutex);
    const cConnectionThreadWorkerBase *Connection = ConnectionAt(GetConnectionIDFromHostName(HostName));
    return Connection ? Connection->GetRemoteAddress() : QHostAddress();
}

// Packs the message before locking, to hold the mutex only for the handover. A message for an
// empty slot is dropped. Gathered messages are not sent first, so callers that need the order call
// SendGatheredMessages before this.
void cNetworkConnection::SendNetworkMessage(const cZuNetMessage &Message)
{
    cFrameBuffer Frame;
    cConnectionBase::PackageMessage(Message, Frame);
    std::lock_guard Lock(gConnectionTableMutex);
    if (cConnectionThreadWorkerBase *Connection = ConnectionAt(Message.mConnectionId))
        Connection->SendNetworkMessages(Frame.Bytes(), false);
}

// Touches mGathered without a lock of its own, while DisconnectAtIndex sends and clears it under
// the poll lock. Callers must keep the two apart.
void cNetworkConnection::GatherNetworkMessage(const cZuNetMessage &Message)
{
    if (Message.mConnectionId < 1 || Message.mConnectionId > NUMBER_OF_CONNECTIONS)
        return;
    cFrameBuffer &Frames = mGathered[Message.mConnectionId - 1u];
    cConnectionBase::PackageMessage(Message, Frames);
    mHasGathered = true;
    // Checked after appending, so the buffer may exceed the limit: 65,000 bytes plus a frame of
    // 1,000 make 66,000, which is over 65,536, and all is sent.
    if (Frames.Bytes().size() >= ENOUGH_GATHERED)
        SendGatheredMessages(false);
}

void cNetworkConnection::SendGatheredMessages(bool More)
{
    // With nothing gathered, this returns without taking the mutex or walking through the slots.
    if (!std::exchange(mHasGathered, false))
        return;
    std::lock_guard Lock(gConnectionTableMutex);
    for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId) {
        cFrameBuffer &Frames = mGathered[ConnectionId - 1u];
        cConnectionThreadWorkerBase *Connection = Frames.IsEmpty() ? nullptr : ConnectionAt(ConnectionId);
        if (Connection)
            Connection->SendNetworkMessages(Frames.Bytes(), More);
        // Cleared even if there was no connection to send to. Otherwise the next user of the id
        // would receive frames meant for the previous one.
        Frames.Clear();
    }
}

void cNetworkConnection::SendNetworkDatagramMessage(const cZuNetMessage &Message)
{
    cFrameBuffer Frame;
    cConnectionBase::PackageMessage(Message, Frame);
    std::lock_guard Lock(gConnectionTableMutex);
    if (cConnectionThreadWorkerBase *Connection = ConnectionAt(Message.mConnectionId))
        Connection->SendNetworkDatagramMessage(Frame.Bytes());
}

// Sends the same frame both as a datagram and along with the ordinary messages.
void cNetworkConnection::SendKeepalive(UWORD ConnectionId)
{
    cFrameBuffer Frame;
    cConnectionBase::PackageMessage({&KEEPALIVE, 1}, Frame);
    std::lock_guard Lock(gConnectionTableMutex);
    if (cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId)) {
        Connection->SendNetworkDatagramMessage(Frame.Bytes());
        Connection->SendNetworkMessages(Frame.Bytes(), false);
    }
}

void cNetworkConnection::DeliverMessages(UWORD ConnectionId)
{
    // Shared ownership keeps the entrance alive once the mutex is released, so that Deliver() runs
    // without holding up the table.
    std::shared_ptr<cConnectionEntrance> Entrance;
    {
        std::lock_guard Lock(gConnectionTableMutex);
        if (cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId))
            Entrance = Connection->GetEntrance();
    }
    // A handler may take the connection down.
    if (Entrance)
        Entrance->Deliver();
}

// False also when the id has no connection; IsStalled does the same.
bool cNetworkConnection::IsCongested(UWORD ConnectionId)
{
    std::lock_guard Lock(gConnectionTableMutex);
    cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
    return Connection && Connection->IsCongested();
}

bool cNetworkConnection::IsStalled(UWORD ConnectionId)
{
    std::lock_guard Lock(gConnectionTableMutex);
    cConnectionThreadWorkerBase *Connection = ConnectionAt(ConnectionId);
    return Connection && Connection->IsStalled();
}

// Notes which user of the id is meant. Suppose id 3 is marked at serial 7 and is given away again
// with serial 8 before a queued call arrives: the mark is gone from the slot, and
// DisconnectAtIndex leaves the new connection alone.
bool cNetworkConnection::MarkForTearDown(UWORD ConnectionId)
{
    std::lock_guard Lock(gConnectionTableMutex);
    if (!ConnectionAt(ConnectionId))
        return false;
    sSlot &Slot = mSlots[ConnectionId - 1u];
    Slot.mTearDownSerial = Slot.mSerial;
    return true;
}

// May be called on any thread and with the table mutex held, as the work itself is queued.
void cNetworkConnection::DisconnectConnectionID(UWORD ConnectionId)
{
    if (ConnectionId == INVALID_CONNECTION)
        ERR_TRACE("Invalid Connection ID");
    else if (MarkForTearDown(ConnectionId))
        emit CallDisconnectAtIndex(ConnectionId - 1, false);
}

void cNetworkConnection::DisconnectFromHost(const std::string &HostName)
{
    const UWORD ConnectionId = GetConnectionIDFromHostName(HostName);
    if (ConnectionId == INVALID_CONNECTION)
        ERR_TRACE("Cannot find connection for host: %s", HostName.c_str());
    else
        DisconnectConnectionID(ConnectionId);
}

// The slot is empty on return, unless another call is already taking the connection down. The poll
// lock is taken on the calling thread, so the table mutex must not be held here.
void cNetworkConnection::ImmediateDisconnectFromHost(const std::string &HostName)
{
    const UWORD ConnectionId = GetConnectionIDFromHostName(HostName);
    if (ConnectionId == INVALID_CONNECTION)
        ERR_TRACE("Cannot find connection for host: %s", HostName.c_str());
    else if (MarkForTearDown(ConnectionId))
        DisconnectAtIndex(ConnectionId - 1, false);
}

void cNetworkConnection::ConnectionThreadHasDisconnected(UWORD ConnectionId)
{
    DisconnectConnectionID(ConnectionId);
}

/// Takes a connection down. Its goodbye may last half a minute, so nobody waits
/// for it here.
void cNetworkConnection::DisconnectAtIndex(UWORD Index, bool HasLostComms)
{
    const UWORD ConnectionId = Index + 1;
    // Only under this lock do controllers leave their slots.
    cPollLock PollLock;
    // Done while the controller is still in its slot, so that messages gathered for it go out
    // before its end.
    SendGatheredMessages(false);
    cConnectionThreadControllerBase *Controller = nullptr;
    {
        std::lock_guard Lock(gConnectionTableMutex);
        sSlot &Slot = mSlots[Index];
        // Passes one call for each use of the slot. A stale queued call fails at the serial, and a
        // second call, even from a handler further down, fails at mTearingDown.
        if (!Slot.mController || Slot.mTearDownSerial != Slot.mSerial || std::exchange(Slot.mTearingDown, true))
            return;
        Controller = Slot.mController;
    }
    cConnectionThreadWorkerBase &Connection = Controller->Worker();
    if (HasLostComms)
        Connection.SetHasLostComms();
    Connection.GetEntrance()->Close();
    // Copied because the name is still needed after End(), when the worker may be gone.
    const std::string HostName = Connection.GetHostName();
    emit ConnectionDisconnected(ConnectionId, HostName, Connection.WasSocketErrorReported(),
                                Connection.GetSocketError());
    gRegistryRouter->ConnectionTerminated(ConnectionId, HasLostComms);
    {
        std::lock_guard Lock(gConnectionTableMutex);
        // Emptied only after the end was announced, so directly connected handlers can still look
        // up the connection by its id.
        mSlots[Index].mController = nullptr;
        mEnding.append(Controller);
    }
    // The end asked for below must not request another tear-down. ConnectionThreadEnded stays
    // connected, because it releases the id.
    disconnect(Controller, &cConnectionThreadControllerBase::ConnectionThreadDisconnected, this, nullptr);
    gRegistryRouter->DropLinkMessagesOfConnection(ConnectionId);
    TellLostCommsOfClosedConnection(ConnectionId);
    Controller->End();
    // Who hears of both signals and takes the poll lock in between hears of the loss first.
    if (HasLostComms)
        emit LostComms(ConnectionId, HostName);
}

/// Only now may the id become another connection's.
void cNetworkConnection::ConnectionThreadHasEnded(cConnectionThreadControllerBase &Controller, UWORD ConnectionId)
{
    {
        std::lock_guard Lock(gConnectionTableMutex);
        mEnding.removeOne(&Controller);
    }
    // Deleted later, since this runs in answer to the controller's own signal.
    Controller.deleteLater();
    // Again: a late answer to Hello may have registered it after its end.
    TellLostCommsOfClosedConnection(ConnectionId);
    // Comes after the lost comms threads were told, or their notice could hit the next connection
    // with this id. One thread's end frees one id, so one newcomer is let in.
    ReleaseConnectionID(ConnectionId);
    if (!mNewcomers.empty()) {
        const qintptr Newcomer = mNewcomers.front();
        mNewcomers.pop_front();
        IncomingRemoteConnection(Newcomer);
    }
}

// Sender and receiver exist together or not at all. A second call leaves the running pair as it
// is.
void cNetworkConnection::InitialiseLostComms(int SecondMilliseconds)
{
    if (!OnMainThread()) {
        ERR_TRACE("Must be called on main thread");
        return;
    }
    std::lock_guard Lock(mLostCommsMutex);
    if (mLostCommsSender || mLostCommsReceiver) {
        ERR_TRACE("Inconsistent state");
        return;
    }
    mLostCommsSender = std::make_unique<cLostCommsSenderController>();
    mLostCommsReceiver = std::make_unique<cLostCommsReceiverController>(SecondMilliseconds);
    connect(mLostCommsReceiver.get(), &cLostCommsReceiverController::UnitLowTTLWarning, this,
            &cNetworkConnection::UnitLowTTLWarning);
}

void cNetworkConnection::UninitialiseLostComms()
{
    if (!OnMainThread()) {
        ERR_TRACE("Must be called on main thread");
        return;
    }
    std::unique_ptr<cLostCommsSenderController> Sender;
    std::unique_ptr<cLostCommsReceiverController> Receiver;
    {
        std::lock_guard Lock(mLostCommsMutex);
        // Once swapped out, other threads find null and skip their notices.
        Sender.swap(mLostCommsSender);
        Receiver.swap(mLostCommsReceiver);
    }
    // Their threads are waited for without the mutex, which the receiver may
    // want.
    Receiver.reset();
    Sender.reset();
}

// The receiver gets ReceivedMessage and not NewUDPConnection, as WatchForSilence has already
// announced the connection to it. Does nothing before InitialiseLostComms.
void cNetworkConnection::RegisterConnectionWithLostComms(UWORD ConnectionId)
{
    std::lock_guard Lock(mLostCommsMutex);
    if (mLostCommsSender)
        emit mLostCommsSender->NewUDPConnection(ConnectionId);
    if (mLostCommsReceiver)
        emit mLostCommsReceiver->ReceivedMessage(ConnectionId);
}

/// From the start, not from the Hello: peers that never say one would keep their ids for good.
void cNetworkConnection::WatchForSilence(UWORD ConnectionId)
{
    std::lock_guard Lock(mLostCommsMutex);
    if (mLostCommsReceiver)
        emit mLostCommsReceiver->NewUDPConnection(ConnectionId);
}

void cNetworkConnection::TellLostCommsOfClosedConnection(UWORD ConnectionId)
{
    std::lock_guard Lock(mLostCommsMutex);
    if (mLostCommsReceiver)
        emit mLostCommsReceiver->ConnectionClosed(ConnectionId);
    if (mLostCommsSender)
        emit mLostCommsSender->ConnectionClosed(ConnectionId);
}

// Only the first byte counts. A keepalive, as SendKeepalive packs it, is passed to the receiver as
// a sign of life; an empty payload is ignored.
void cNetworkConnection::UtilityMessageReceived(std::span<const UBYTE> Payload, UWORD ConnectionId)
{
    if (Payload.empty())
        return;
    if (Payload[0] != KEEPALIVE) {
        ERR_TRACE("Unknown Util Message Received Byte[0] %d", Payload[0]);
        return;
    }
    std::lock_guard Lock(mLostCommsMutex);
    if (mLostCommsReceiver)
        emit mLostCommsReceiver->ReceivedMessage(ConnectionId);
}

// Takes the connection down on the calling thread instead of queueing, and LostComms is emitted
// before this returns. Does nothing if the slot is already empty.
void cNetworkConnection::LostCommsForConnectionID(UWORD ConnectionId)
{
    if (MarkForTearDown(ConnectionId))
        DisconnectAtIndex(ConnectionId - 1, true);
}
