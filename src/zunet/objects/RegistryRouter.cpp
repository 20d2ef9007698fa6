/*
 * Keeps the net objects of a process by handle and by name and brings each queued message to its
 * receiver. Posters queue copies under the buffer lock; the poll swaps the whole queue out and
 * delivers it piece by piece under the poll lock. As a receiver itself, the router walks the scan
 * lists on tick and tock and answers look-ups, which may go on to another unit or wait until a
 * connection attempt ends. Where both locks are needed, the poll lock comes first.
 */
#include "RegistryRouter.h"

#include "ConnectionTable.h"
#include "NetObject.h"
#include "Syscall.h"
#include "SystemBuilder.h"

#include "base/FileLocations.h"
#include "base/Trace.h"

#include <QDir>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <numeric>

namespace {

// The position is the method number, since DescribeMethod indexes with it: entry 2 is M_REPLY_OK.
// A name put in between would shift all that follow.
constexpr const char *CORE_METHOD_NAMES[] = {
    "M_INVALID_MESSAGE",
    "M_REG_TICK",
    "M_REPLY_OK",
    "M_REPLY_FAIL",
    "M_REG_FIND_OBJECT",
    "M_TEST_PRINT_REGISTRY",
    "M_OBJECT_ADD_TO_INFORM_LIST",
    "M_OBJECT_REMOVE_FROM_INFORM_LIST",
    "M_OBJECT_ADD_TO_DELETE_LIST",
    "M_OBJECT_DELETED",
    "M_ALL_SET_CURRENT_STORE",
    "M_ALL_GET_CURRENT_STORE",
    "M_ALL_COPY_DEFAULT_TO_CURRENT_STORE",
    "M_OBJECT_REMOVE_FROM_DELETE_LIST",
    "M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED",
    "M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE",
    "M_REG_TOCK",
    "M_TEST_PRINT_MESS_POOLS",
    "M_CURRENT_STORE_TRACKING_CHANGES",
    "M_ALL_RELATIVE_UPDATE_CURRENT_STORE",
};

struct sMethodDescription {
    int mAdjusted;
    std::string mText;
};

// The tests go upwards through the number ranges, so each needs only its upper bound.
// PARAMETER_BASE + 3 comes out as 3 with the text for parameters.
sMethodDescription DescribeMethod(UWORD Method)
{
    if (Method < std::size(CORE_METHOD_NAMES))
        return {Method, std::string("Is: ") + CORE_METHOD_NAMES[Method]};
    if (Method < NON_PARAMETER_BASE)
        return {Method, "unspecified base method"};
    if (Method < PARAMETER_BASE)
        return {Method - NON_PARAMETER_BASE, "NON_PARAMETER_BASE method"};
    return {Method - PARAMETER_BASE, "PARAMETER_BASE method"};
}

} // namespace

void cScanList::Add(cNetObject *Object)
{
    // The handle is copied so that Call can look up the pause flag without touching the object.
    mEntries.push_back({Object, Object->GetHandle()});
    // The handle may come from an object that went while paused; its flag must not silence the new
    // one.
    SetPaused(Object->GetHandle(), false);
}

void cScanList::Remove(cNetObject *Object)
{
    // The entry is emptied, not erased: a handler may remove objects while Call walks by index,
    // and erasing would shift the next entry past the walk. Call clears the empty ones away later.
    if (const auto Entry = std::ranges::find(mEntries, Object, &sEntry::mObject); Entry != mEntries.end())
        Entry->mObject = nullptr;
}

void cScanList::SetPaused(UWORD Handle, bool Paused)
{
    // Objects that could not be registered all have INVALID_HANDLE. A flag there would pause every
    // one of them at once.
    if (Handle != INVALID_HANDLE)
        mPaused[Handle] = Paused;
}

void cScanList::Call(void (cNetObject::*Operation)())
{
    // A handler can cause another walk of the same list, as the poll lock is recursive. Only the
    // outermost walk may erase, or the indices of the outer ones would no longer fit.
    ++mWalks;
    // Goes by index and asks for the size each time, because Add may move the vector's storage. An
    // object added during the walk is still called in it. The entry is copied before the call for
    // the same reason.
    for (std::size_t i = 0; i < mEntries.size(); ++i) {
        if (const auto [Object, Handle] = mEntries[i]; Object && !mPaused[Handle])
            (Object->*Operation)();
    }
    if (--mWalks == 0)
        std::erase_if(mEntries, [](const sEntry &Entry) { return !Entry.mObject; });
}

cRegistryRouter::cRegistryRouter(ULONG MaxSmallMessages)
    : mNames(static_cast<tName *>(std::calloc(MAX_HANDLE + 1, sizeof(tName))), std::free),
      mObjects(MAX_HANDLE + 1, nullptr), mFreeHandles(MAX_HANDLE), mPool(MaxSmallMessages)
{
    // Fills in 1 to MAX_HANDLE; 0 is missing because it addresses the router.
    std::iota(mFreeHandles.begin(), mFreeHandles.end(), UWORD(1));
}

// Every failure returns before YourHandleIs, so the object keeps INVALID_HANDLE and its empty
// name. The name check comes after the handle is taken and therefore has to give it back.
void cRegistryRouter::RegisterNetworkObject(cNetObject &Object, const char *Name)
{
    std::lock_guard Lock(mObjectMutex);
    const std::size_t Length = std::strlen(Name);
    // 63 characters and the terminating zero just fill a slot of 64.
    if (Length > MAX_NAME_LENGTH) {
        ERR_TRACE("ObjectName length too long: %d", int(Length));
        ERR_TRACE("Name: \"%s\"", Name);
        return;
    }
    const UWORD Handle = TakeHandle();
    if (Handle == INVALID_HANDLE) {
        ERR_TRACE("Registry is full");
        return;
    }
    if (mNameTable.count(Name)) {
        ReleaseHandle(Handle);
        ERR_TRACE("Net object name is not unique, %s", Name);
        return;
    }
    char *Slot = mNames[Handle].data();
    std::memcpy(Slot, Name, Length + 1);
    // The key must view the slot, not the caller's Name, which may be gone after the call. The
    // slot is not written again before the handle is released, and by then the key has been
    // erased.
    mNameTable.emplace(std::string_view(Slot, Length), &Object);
    mObjects[Handle] = &Object;
    Object.YourHandleIs(Handle, Slot);
}

void cRegistryRouter::UnRegisterNetworkObject(cNetObject &Object)
{
    std::lock_guard Lock(mObjectMutex);
    // Comes before the handle test, because objects without a valid handle can be in the scan
    // lists too.
    mScanList.Remove(&Object);
    mTockScanList.Remove(&Object);
    // Compares the object, not just the handle: on a second call the place is empty or already
    // belongs to another object, which must keep its registration.
    if (ObjectAt(Object.GetHandle()) != &Object)
        return;
    mNameTable.erase(Object.GetName());
    mObjects[Object.GetHandle()] = nullptr;
    ReleaseHandle(Object.GetHandle());
}

void cRegistryRouter::AddObjectToScan(cNetObject &Object)
{
    std::lock_guard Lock(mObjectMutex);
    mScanList.Add(&Object);
}

void cRegistryRouter::AddObjectToTockScan(cNetObject &Object)
{
    std::lock_guard Lock(mObjectMutex);
    mTockScanList.Add(&Object);
}

// Of 60000 handles at most 59999 are in use at a time. Callers hold the poll lock.
UWORD cRegistryRouter::TakeHandle()
{
    // The last free handle stays free, so that none is used again at once.
    if (mFreeHandles.size() <= 1) {
        ERR_TRACE("Not enough handles available!");
        return INVALID_HANDLE;
    }
    const UWORD Handle = mFreeHandles.front();
    mFreeHandles.pop_front();
    return Handle;
}

void cRegistryRouter::ReleaseHandle(UWORD Handle)
{
    // With all handles free, one more would be in the queue twice and could be given to two
    // objects.
    if (mFreeHandles.size() >= MAX_HANDLE) {
        ERR_TRACE("There are no used handles to release!");
        return;
    }
    mFreeHandles.push_back(Handle);
}

// A handle that was never used gives an empty string, a released one the name of its last object.
const char *cRegistryRouter::GetObjectName(UWORD Handle) const
{
    if (Handle > MAX_HANDLE) {
        ERR_TRACE("Invalid Handle %d", Handle);
        return nullptr;
    }
    return Handle == ROUTER_HANDLE ? nullptr : mNames[Handle].data();
}

UWORD cRegistryRouter::GetObjectHandle(std::string_view Name) const
{
    const auto Found = mNameTable.find(Name);
    return Found == mNameTable.end() ? INVALID_HANDLE : Found->second->GetHandle();
}

// Takes only the buffer lock, so a long handler does not hold up the poster. When the pool gives
// no message, this one is dropped.
void cRegistryRouter::PostLocalMessage(const cZuNetMessage &Message)
{
    bool Report = false;
    {
        std::lock_guard Lock(mBufferMutex);
        if (std::unique_ptr<cZuNetMessage> Copy = mPool.GetZuNetMessage(Message.mLength)) {
            *Copy = Message;
            mQueue.push_back(std::move(Copy));
            // Counted under the buffer lock, where WaitForMessages checks the count, so that the
            // wake-up cannot fall between its check and its sleep.
            ++mMessagesInBuffer;
            mMessagesWaiting.notify_one();
        } else {
            // Only the first failure is reported, as nothing resets the flag. The report itself
            // waits until the buffer lock is released, since nothing else may be taken under that.
            Report = !std::exchange(mPoolsFullReported, true);
        }
    }
    if (Report)
        ReportPoolsFull(Message);
}

void cRegistryRouter::SendLocalMessage(cZuNetMessage &Message)
{
    std::lock_guard Lock(mObjectMutex);
    Deliver(Message);
}

// The two special connection ids are tested first, because such messages carry something else in
// their fields: mSource goes to the network call, or the data is a unit's name. What is addressed
// to a handle without an object vanishes, except a subscription, whose sender is told of the end.
void cRegistryRouter::Deliver(cZuNetMessage &Message)
{
    if (Message.mConnectionId == MESSAGES_ARRIVED)
        NetworkDeliverMessages(Message.mSource);
    else if (Message.mConnectionId == ATTEMPT_ENDED)
        GoOnWithLookUps(Message.GetDataBufferString(0));
    else if (Message.mDestination == ROUTER_HANDLE)
        EntrypointMessage(Message);
    else if (cNetObject *Object = ObjectAt(Message.mDestination))
        Object->EntrypointMessage(Message);
    else if (Message.mMethod == M_OBJECT_ADD_TO_DELETE_LIST)
        TellOfEnd(Message);
}

/// The object went before it heard of the subscription, so it could not end that. A later one will have its handle.
void cRegistryRouter::TellOfEnd(const cZuNetMessage &Subscribed)
{
    // Goes back the way the subscription came: for one from handle 7 to handle 12, the answer goes
    // to 7 and names 12 as the object that is gone.
    mReplyMessage.SetLength(0);
    mReplyMessage.mConnectionId = Subscribed.mConnectionId;
    mReplyMessage.mDestination = Subscribed.mSource;
    mReplyMessage.mSource = Subscribed.mDestination;
    mReplyMessage.mMethod = M_OBJECT_DELETED;
    SyscallSendMessage(mReplyMessage);
}

void cRegistryRouter::MessagesPollLock()
{
    // Who has the lock may take it again.
    if (mObjectMutex.try_lock())
        return;
    // One waiter at a time holds this mutex while it blocks on the poll lock. The poll sees the
    // flag and queues up behind the mutex, so it cannot take the poll lock again before the waiter
    // has it.
    std::lock_guard Next(mNextMutex);
    mNextIsWaiting = true;
    mObjectMutex.lock();
    mNextIsWaiting = false;
}

void cRegistryRouter::SyscallPoll()
{
    while (mPollCanRun) {
        // The guard lives for this one statement: it waits until the next thread has got the poll
        // lock, and holds nothing afterwards.
        if (mNextIsWaiting)
            std::lock_guard Next(mNextMutex);
        // Taken anew for each message, so that others get their turn between two deliveries.
        std::lock_guard Lock(mObjectMutex);
        if (mDelivered == mDelivery.size() && !TakeQueue())
            return;
        SyscallHandlerBegins();
        Deliver(*mDelivery[mDelivered]);
        // Moves on only after the handler, so while that runs its own message still counts as
        // waiting for ForEachWaitingMessage.
        ++mDelivered;
        // The handler's message is counted until here. The argument tells whether more are left:
        // with three messages and no new ones it is true, true, false.
        SyscallHandlerHasEnded(--mMessagesInBuffer != 0);
    }
}

/// False when it is empty.
bool cRegistryRouter::TakeQueue()
{
    std::lock_guard Lock(mBufferMutex);
    // The pool belongs to the buffer lock, so messages go back in one batch, here. Until then
    // delivered ones still occupy it.
    for (std::unique_ptr<cZuNetMessage> &Message : mDelivery)
        mPool.ReturnZuNetMessage(std::move(Message));
    mDelivery.clear();
    mDelivered = 0;
    // The posters go on with the emptied vector and the storage it has already grown.
    mDelivery.swap(mQueue);
    return !mDelivery.empty();
}

// Takes the locks in the same order as the poll; the other way round the two could block each
// other. The operation must not post, since the buffer lock is held and is not recursive.
template <class tOperation>
void cRegistryRouter::ForEachWaitingMessage(tOperation Operation)
{
    std::lock_guard ObjectLock(mObjectMutex);
    std::lock_guard BufferLock(mBufferMutex);
    for (std::size_t i = mDelivered; i < mDelivery.size(); ++i)
        Operation(*mDelivery[i]);
    for (const std::unique_ptr<cZuNetMessage> &Message : mQueue)
        Operation(*Message);
}

void cRegistryRouter::SetSyscallPollCanRun(bool CanRun)
{
    std::lock_guard Lock(mBufferMutex);
    mPollCanRun = CanRun;
    mMessagesWaiting.notify_all();
}

void cRegistryRouter::WaitForMessages(const std::atomic<bool> &Running)
{
    std::unique_lock Lock(mBufferMutex);
    // While the poll may not run, waiting messages do not end the sleep, or the thread would spin
    // without delivering.
    mMessagesWaiting.wait(Lock, [&] { return !Running || (mPollCanRun && mMessagesInBuffer != 0); });
}

void cRegistryRouter::EntrypointMessage(cZuNetMessage &Message)
{
    // Time passes for this process alone: with another one's ticks whatever waits here would time out.
    const bool IsClock = Message.mMethod == M_REG_TICK || Message.mMethod == M_REG_TOCK;
    if (IsClock && Message.mConnectionId != LOCAL_CONNECTION)
        return;
    switch (Message.mMethod) {
    case M_REG_TICK:
        mScanList.Call(&cNetObject::ActionTick);
        mReplyMessage.SetLength(0);
        mReplyMessage.mConnectionId = LOCAL_CONNECTION;
        mReplyMessage.mDestination = ROUTER_HANDLE;
        mReplyMessage.mSource = ROUTER_HANDLE;
        // The tock is a message of its own, sent after every ActionTick of this walk has returned.
        mReplyMessage.mMethod = M_REG_TOCK;
        SyscallSendMessage(mReplyMessage);
        break;
    case M_REG_TOCK:
        mTockScanList.Call(&cNetObject::ActionTock);
        break;
    case M_REG_FIND_OBJECT:
        FindObject(Message);
        break;
    case M_TEST_PRINT_REGISTRY:
        break;
    case M_TEST_PRINT_MESS_POOLS:
        PrintMesspools();
        break;
    default:
        ERR_TRACE("Reg EntrypointMessage unknown method 0x%X, Message->mSource = "
                  "0x%X, Message->mConnectionId = 0x%X",
                  Message.mMethod, Message.mSource, Message.mConnectionId);
    }
}

// Ends in one of three ways: the question goes on to a connected unit, it waits for the connection
// that is being opened, or it is answered at once. A peer that names a unit gets M_REPLY_FAIL.
void cRegistryRouter::FindObject(const cZuNetMessage &Message)
{
    const std::string Path = Message.GetDataBufferString(0);
    const std::string Unit = UnitPartOfPath(Path);
    // The other unit's answer comes to this process: only objects of this process may ask that far.
    const bool AskFurther = !Unit.empty() && Message.mConnectionId == LOCAL_CONNECTION;
    if (AskFurther && AskUnit(Unit, Message))
        return;
    if (AskFurther && NetworkOpenConnection(Unit))
        mWaitingLookUps.push_back(Message);
    else
        AnswerLookUp(Message, Unit.empty() ? GetObjectHandle(Path) : INVALID_HANDLE);
}

bool cRegistryRouter::AskUnit(const std::string &Unit, const cZuNetMessage &LookUp)
{
    // The copy keeps the asker as source and the router's handle as destination, so the other
    // router receives it and its answer goes straight to the asker.
    cZuNetMessage Request(LookUp);
    Request.mConnectionId = NetworkFindConnection(Unit);
    if (Request.mConnectionId == INVALID_CONNECTION)
        return false;
    // Skips the unit and one separator: after a unit of 4 characters the object's path begins at
    // 5.
    const std::string Object = LookUp.GetDataBufferString(int(Unit.size()) + 1);
    if (Object.empty()) {
        AnswerLookUp(LookUp, Request.mConnectionId);
        return true;
    }
    Request.SetValues(std::span(Object.c_str(), Object.size() + 1));
    SyscallSendMessage(Request);
    return true;
}

// Runs when an attempt has ended, well or badly; AskUnit finds out which by looking for the
// connection. Each look-up for this unit is settled and leaves the list, the others stay.
void cRegistryRouter::GoOnWithLookUps(const std::string &Unit)
{
    std::erase_if(mWaitingLookUps, [&](const cZuNetMessage &LookUp) {
        if (UnitPartOfPath(LookUp.GetDataBufferString(0)) != Unit)
            return false;
        if (!AskUnit(Unit, LookUp))
            AnswerLookUp(LookUp, INVALID_HANDLE);
        return true;
    });
}

void cRegistryRouter::AnswerLookUp(const cZuNetMessage &LookUp, UWORD Handle)
{
    mReplyMessage.mConnectionId = LookUp.mConnectionId;
    mReplyMessage.mDestination = LookUp.mSource;
    mReplyMessage.mSource = ROUTER_HANDLE;
    if (Handle != INVALID_HANDLE) {
        mReplyMessage.mMethod = M_REPLY_OK;
        mReplyMessage.SetValues(Handle);
    } else {
        mReplyMessage.mMethod = M_REPLY_FAIL;
        // The reply message is used again and again, so the data of an earlier answer has to go.
        mReplyMessage.SetLength(0);
    }
    SyscallSendMessage(mReplyMessage);
}

void cRegistryRouter::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    std::lock_guard Lock(mObjectMutex);
    // Reads each place afresh, because a handler may delete other objects. The vector keeps its
    // size, so the walk stays valid.
    for (ULONG Handle = 1; Handle <= MAX_HANDLE; ++Handle) {
        if (mObjects[Handle])
            mObjects[Handle]->ConnectionTerminated(ConnectionId, LostComms);
    }
}

void cRegistryRouter::DropLinkMessagesOfConnection(UWORD ConnectionId)
{
    // The messages stay in the queue, so that mMessagesInBuffer remains right; without a valid
    // destination Deliver finds no object for them.
    ForEachWaitingMessage([ConnectionId](cZuNetMessage &Message) {
        if (Message.mConnectionId != ConnectionId)
            return;
        // What is still delivered gets no answer.
        Message.mConnectionId = INVALID_CONNECTION;
        const UWORD Method = Message.mMethod;
        // By the numbers in CORE_METHOD_NAMES these are 2 to 4, 6 to 9 and 13. A new method that
        // makes or ends links has to be added here.
        const bool MakesLinks = (Method >= M_REPLY_OK && Method <= M_REG_FIND_OBJECT) ||
                                (Method >= M_OBJECT_ADD_TO_INFORM_LIST && Method <= M_OBJECT_DELETED) ||
                                Method == M_OBJECT_REMOVE_FROM_DELETE_LIST;
        if (MakesLinks)
            Message.mDestination = INVALID_HANDLE;
    });
}

bool cRegistryRouter::IsLookUpWaiting(UWORD Handle)
{
    // A look-up can be in two places: set aside until a connection attempt ends, or still in the
    // queue.
    bool Waiting = std::ranges::count(mWaitingLookUps, Handle, &cZuNetMessage::mSource) > 0;
    ForEachWaitingMessage([&](const cZuNetMessage &Message) {
        Waiting |= Message.mMethod == M_REG_FIND_OBJECT && Message.mConnectionId == LOCAL_CONNECTION &&
                   Message.mDestination == ROUTER_HANDLE && Message.mSource == Handle;
    });
    return Waiting;
}

// Reads mObjects, so the caller holds the poll lock.
std::string cRegistryRouter::DescribeObject(UWORD Handle) const
{
    if (Handle == ROUTER_HANDLE)
        return "Registry";
    if (Handle > MAX_HANDLE)
        return "INVALID_HANDLE";
    if (const cNetObject *Object = mObjects[Handle])
        return Object->GetName();
    return "NULL Object - Handle " + std::to_string(Handle);
}

void cRegistryRouter::PrintMesspools()
{
    constexpr qint64 FULL_SIZE = 1 << 20;
    const QString Path = cFileLocations::MessagePoolsFilePath();

    // Any peer may ask for it, as often as it likes.
    const bool IsFull = QFileInfo(Path).size() >= FULL_SIZE;
    // Traces only when the file has just become full. Once it is deleted, the next time is traced
    // again.
    if (!std::exchange(mPrintoutIsFull, IsFull) && IsFull)
        ERR_TRACE("%s is full: delete it to get more printouts", qPrintable(Path));
    if (IsFull)
        return;

    struct sQueuedMessage {
        UWORD mConnectionId, mMethod, mLength, mSource, mDestination;
    };
    // Copies the few fields first, so that posters do not wait for the buffer lock while the file
    // is written.
    std::vector<sQueuedMessage> Snapshot;
    ForEachWaitingMessage([&](const cZuNetMessage &Message) {
        Snapshot.push_back(
            {Message.mConnectionId, Message.mMethod, Message.mLength, Message.mSource, Message.mDestination});
    });

    QDir().mkpath(QFileInfo(Path).path());
    const std::unique_ptr<FILE, int (*)(FILE *)> File(std::fopen(QFile::encodeName(Path), "a"), &std::fclose);
    if (!File) {
        ERR_TRACE("Could not open Messpools.txt for writing");
        return;
    }
    char Time[32];
    const std::time_t Now = std::time(nullptr);
    std::tm LocalTime;
    std::strftime(Time, sizeof Time, "%H:%M:%S %d/%m/%Y", localtime_r(&Now, &LocalTime));

    std::fprintf(File.get(), "-------------------Messpools Printout: %s\n", Time);
    for (const sQueuedMessage &Message : Snapshot) {
        const sMethodDescription Method = DescribeMethod(Message.mMethod);
        // A remote source's handle counts in its own process; here it could belong to a quite
        // different object.
        const std::string Source = Message.mConnectionId != LOCAL_CONNECTION
                                       ? "Remote Object - Handle " + std::to_string(Message.mSource)
                                       : DescribeObject(Message.mSource);
        std::fprintf(File.get(),
                     "Message - Connection ID: %d   RawMethod: %d  Adjusted: %d  %s   Length: %d   Source: \"%s\"   "
                     "Destination: \"%s\"\n",
                     Message.mConnectionId, Message.mMethod, Method.mAdjusted, Method.mText.c_str(), Message.mLength,
                     Source.c_str(), DescribeObject(Message.mDestination).c_str());
    }
    std::fprintf(File.get(), "----------------------------------End: %s\n", Time);
}

void cRegistryRouter::ReportPoolsFull(const cZuNetMessage &Message)
{
    ERR_TRACE("Message Pools Full, Length: %d,  CID:%d, S:%d, D:%d, M:%d", Message.mLength, Message.mConnectionId,
              Message.mSource, Message.mDestination, Message.mMethod);
    // Names outlive their objects: this thread need not hold the poll lock.
    for (const auto &[What, Handle] : {std::pair("Source", Message.mSource), {"Destination", Message.mDestination}}) {
        // The order matters: GetObjectName gives null for the router's handle, which must not be
        // dereferenced. The source may be remote and share its number with a local object, hence
        // "Possible".
        if (Handle != ROUTER_HANDLE && Handle <= MAX_HANDLE && *GetObjectName(Handle))
            ERR_TRACE("Possible Local %s = 0x%X :- \"%s\"", What, Handle, GetObjectName(Handle));
    }
    if (gSystemBuilder && gSystemBuilder->IsBusy()) {
        ERR_TRACE("SysBuild is busy. Current link is:");
        gSystemBuilder->ReportCurrentLinkAsAnError();
    }
    if (gSystemBuilder)
        gSystemBuilder->ReportLinkPerformance();
}
