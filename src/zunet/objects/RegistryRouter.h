#pragma once

#include "ZuNetMessagePool.h"

#include <array>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <vector>

class cNetObject;

/// From name to object; the keys are the names in the router's slots.
using cNetObjectHashMap = std::unordered_map<std::string_view, cNetObject *>;

/// Objects that are called on every tick or tock. They may come and go while the list is walked.
class cScanList {
public:
    void Add(cNetObject *Object);
    void Remove(cNetObject *Object);
    /// A paused object keeps its place and is left out. Any thread.
    void SetPaused(UWORD Handle, bool Paused);
    void Call(void (cNetObject::*Operation)());

private:
    struct sEntry {
        cNetObject *mObject;
        UWORD mHandle;
    };

    std::vector<sEntry> mEntries;
    /// By handle. Not in the objects: to look into thousands of them is what a tick would cost.
    std::vector<std::atomic<bool>> mPaused = std::vector<std::atomic<bool>>(INVALID_HANDLE + 1);
    int mWalks = 0;
};

/// The one registry of net objects in a process: gives each a handle, keeps its name, and delivers the messages for
/// local objects one by one in the order in which they were posted. As handle 0 it answers ticks and look-ups by path.
class cRegistryRouter {
public:
    static constexpr std::size_t MAX_NAME_LENGTH = 63;
    static constexpr UWORD MAX_HANDLE = 60000;

    /// A maximum of 0 is none.
    explicit cRegistryRouter(ULONG MaxSmallMessages = 0);

    /// On failure the object keeps no handle and no name: it works, but nobody can address it.
    void RegisterNetworkObject(cNetObject &Object, const char *Name);
    void UnRegisterNetworkObject(cNetObject &Object);
    void AddObjectToScan(cNetObject &Object);
    void AddObjectToTockScan(cNetObject &Object);
    void SetTicksPaused(UWORD Handle, bool Paused) { mScanList.SetPaused(Handle, Paused); }
    /// Null for 0 and, with a trace, above MAX_HANDLE.
    const char *GetObjectName(UWORD Handle) const;
    /// For whoever holds the poll lock; INVALID_HANDLE when this process has no such object.
    UWORD GetObjectHandle(std::string_view Name) const;

    /// Queues a copy and wakes the syscall thread. Any thread; waits for no delivery.
    void PostLocalMessage(const cZuNetMessage &Message);
    /// Delivers on the calling thread, now.
    void SendLocalMessage(cZuNetMessage &Message);
    /// Delivers now for a caller that holds the poll lock.
    void Deliver(cZuNetMessage &Message);

    /// Delivers until the queue is empty or the poll may no longer run. One thread at a time.
    void SyscallPoll();
    void SetSyscallPollCanRun(bool CanRun);
    /// Sleeps until there is something to deliver. SetSyscallPollCanRun wakes it when Running has become false.
    void WaitForMessages(const std::atomic<bool> &Running);
    /// Counts the message that is being delivered, too.
    ULONG GetNumberOfMessagesInBuffer() const { return mMessagesInBuffer; }

    /// Waits for one delivery at most, however many messages there are.
    void MessagesPollLock();
    void MessagesPollUnLock() { mObjectMutex.unlock(); }
    /// Somebody waits for the poll lock: whoever delivers several messages in a row pauses.
    bool IsPollLockWanted() const { return mNextIsWaiting; }

    void EntrypointMessage(cZuNetMessage &Message);

    /// Tells every object, in the order of handles, that the connection has ended.
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms);
    /// Answers, look-ups and subscriptions of an ended connection that still wait must not reach objects any more: its
    /// id may soon be another peer's. Changed parameters do.
    void DropLinkMessagesOfConnection(UWORD ConnectionId);
    /// Whether a look-up that the object has asked for still waits to be delivered, here or to the other unit. Under
    /// the poll lock.
    bool IsLookUpWaiting(UWORD Handle);

private:
    using tName = std::array<char, MAX_NAME_LENGTH + 1>;
    using tMessages = std::vector<std::unique_ptr<cZuNetMessage>>;

    UWORD TakeHandle();
    void ReleaseHandle(UWORD Handle);
    cNetObject *ObjectAt(UWORD Handle) const { return Handle <= MAX_HANDLE ? mObjects[Handle] : nullptr; }
    bool TakeQueue();
    /// Every message that is not delivered yet, in order.
    template <class tOperation>
    void ForEachWaitingMessage(tOperation Operation);
    void FindObject(const cZuNetMessage &Message);
    /// Who asks for no object of the unit gets its connection. False when the unit is not connected.
    bool AskUnit(const std::string &Unit, const cZuNetMessage &LookUp);
    void GoOnWithLookUps(const std::string &Unit);
    void AnswerLookUp(const cZuNetMessage &LookUp, UWORD Handle);
    void TellOfEnd(const cZuNetMessage &Subscribed);
    void PrintMesspools();
    std::string DescribeObject(UWORD Handle) const;
    void ReportPoolsFull(const cZuNetMessage &Message);

    /// The poll lock: guards what follows.
    std::recursive_mutex mObjectMutex;
    cNetObjectHashMap mNameTable;
    /// An object's name stays readable after it has unregistered, until its handle is used again. From calloc: what no
    /// name has used yet costs no time at the start.
    std::unique_ptr<tName[], void (*)(void *)> mNames;
    std::vector<cNetObject *> mObjects;
    /// First in, first out: a released handle rests for as long as possible.
    std::deque<UWORD> mFreeHandles;
    cScanList mScanList;
    cScanList mTockScanList;
    cZuNetMessage mReplyMessage;
    /// For objects of units to which a connection is being opened.
    std::vector<cZuNetMessage> mWaitingLookUps;
    bool mPrintoutIsFull = false;
    /// The poll takes the whole queue at once, so that it seldom meets the posters.
    tMessages mDelivery;
    std::size_t mDelivered = 0;

    /// The buffer lock: guards what follows; nothing else is taken under it.
    std::mutex mBufferMutex;
    std::condition_variable mMessagesWaiting;
    tMessages mQueue;
    cZuNetMessagePool mPool;
    bool mPoolsFullReported = false;

    std::atomic<ULONG> mMessagesInBuffer = 0;
    std::atomic<bool> mPollCanRun = false;

    /// Held by the thread that gets the poll lock next. The poll lets it go first: a mutex favours whoever had it last,
    /// and the window would stand still until the queue is empty.
    std::mutex mNextMutex;
    std::atomic<bool> mNextIsWaiting = false;
};
