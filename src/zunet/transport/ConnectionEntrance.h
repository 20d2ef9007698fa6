#pragma once

#include "FrameBuffer.h"

#include "zunet/objects/ZuNetMessage.h"

#include <condition_variable>
#include <mutex>

/// Where the messages of one connection, from its stream and its datagrams, wait until the syscall thread delivers
/// them. A peer that sends faster than they can be handled has to wait, too.
class cConnectionEntrance {
public:
    explicit cConnectionEntrance(UWORD ConnectionId) : mConnectionId(ConnectionId) { }

    /// The connection's thread: takes object frames, and lets in all that it has taken.
    void Take(std::span<const UBYTE> Frames) { mTaken.Append(Frames); }
    void LetIn();
    /// Any thread.
    void AskForDelivery();

    /// Under the poll lock: delivers a part of what waits. The rest gets its next turn after what else is queued.
    void Deliver();
    /// Under the poll lock: nothing more enters. What waits goes into the router's queue.
    void Close();

private:
    bool Next(cZuNetMessage &Message);

    const UWORD mConnectionId;
    /// The connection's thread's.
    cFrameBuffer mTaken;

    std::mutex mMutex;
    std::condition_variable mRoom;
    cFrameBuffer mWaiting;
    bool mClosed = false;

    /// Under the poll lock.
    cFrameBuffer mDelivery;
    std::span<const UBYTE> mUndelivered;
};
