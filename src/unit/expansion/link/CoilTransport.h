#pragma once

#include "CoilMessage.h"
#include "LinkFPGA.h"

#include <deque>
#include <functional>

/// Brings messages to the devices of a link and their replies back: the queue, the message ids, time-outs and retries,
/// and what one tick may spend on the bus.
class cCoilTransport {
public:
    class cListener {
    public:
        /// Answered is the message that it is the reply to; null when none waits for it.
        virtual void Received(const sReceivedCoilMessage &Message, const sCoilMessage *Answered) = 0;
        /// No reply has come after its last retry.
        virtual void GivenUp(const sCoilMessage &Message) = 0;
        /// Called at each poll while the queue is short.
        virtual void HasRoom() = 0;

    protected:
        ~cListener() = default;
    };

    using fPick = std::function<bool(const sCoilMessage &)>;
    enum ePlace { AT_BACK, AT_FRONT };

    cCoilTransport(cLinkFPGA &FPGA, cListener &Listener);

    void AddMessageToQueue(sCoilMessage Message, ePlace Place = AT_BACK);
    /// Such messages are not sent, or not again, and what they are answered is nobody's matter.
    void Withdraw(const fPick &Pick);
    /// How many are in the queue, or wait for their reply.
    int CountUnderWay(const fPick &Pick) const;

    /// Every tick instead of every fifth.
    void PollOften(bool Often) { mPollsOften = Often; }
    int PutAtFrontThisTick() const { return mPutAtFront; }

    /// A tick's first step: what has waited too long is queued again or given up.
    void BeginTick();
    /// A tick's last step: polls, reads and sends until nothing is left or the tick's share is spent.
    void Transfer();

private:
    void Enqueue(sCoilMessage Message, ePlace Place);
    void ReturnMessageID(const sCoilMessage &Message);
    void SendMissed(UBYTE Device);
    bool TransferOnce();
    bool SendNext();
    void Read();

    cLinkFPGA &mFPGA;
    cListener &mListener;
    std::deque<sCoilMessage> mCoilMessageQueue;
    /// Each message holds an id, so there are never more than ids.
    std::vector<sCoilMessage> mCoilMessagesAwaitingReply;
    /// What must arrive, and waits until its device answers anything.
    std::vector<sCoilMessage> mMissed;
    std::deque<UBYTE> mMessageIDPool;

    std::size_t mBytesSent = 0;
    int mPutAtFront = 0;
    int mTicksSincePoll = 2;
    bool mPollsOften = false;
    bool mPollNow = false;
    /// The answer to the last poll, until those bytes are read.
    UBYTE mWaiting = 0;
};
