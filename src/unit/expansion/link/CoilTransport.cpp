/*
 * Moves messages from a queue to the link hardware and matches what comes back by message id. A
 * message takes an id when it is first sent, then waits for its reply; without one it is queued
 * again, and after its last retry it is reported or, if it must arrive, set aside until its device
 * answers something. A tick calls BeginTick first and Transfer last. An id is held by one message
 * at a time and must go back to the pool when that message ends.
 */
#include "CoilTransport.h"

namespace {

constexpr int MS_PER_TICK = 20;
constexpr int TICKS_BETWEEN_POLLS = 5;
constexpr int MESSAGE_IDS = 255;
constexpr std::size_t COIL_BYTES_PER_TICK = 256;
constexpr int TRANSFERS_PER_TICK = 100;
constexpr int FULL_QUEUE = 8192;
constexpr std::size_t SHORT_QUEUE = 48;
/// Length, destination, id and command.
constexpr std::size_t HEAD = 4;

bool HoldsId(const sCoilMessage &Message)
{
    return Message.mId.has_value();
}

} // namespace

cCoilTransport::cCoilTransport(cLinkFPGA &FPGA, cListener &Listener) : mFPGA(FPGA), mListener(Listener)
{
    for (int Id = 0; Id < MESSAGE_IDS; ++Id)
        mMessageIDPool.push_back(UBYTE(Id));
}

void cCoilTransport::AddMessageToQueue(sCoilMessage Message, ePlace Place)
{
    if (Message.Is(sCoilMessage::REPLACES)) {
        const auto IsOlderOne = [&](const sCoilMessage &Other) {
            return Other.mCommand == Message.mCommand && Other.mDestination == Message.mDestination &&
                   Other.Subject() == Message.Subject();
        };
        // The newer message takes over the older one's turn, so Place has no effect here.
        if (const auto Older = std::ranges::find_if(mCoilMessageQueue, IsOlderOne); Older != mCoilMessageQueue.end()) {
            // A late reply to the older one must not confirm it.
            ReturnMessageID(*Older);
            *Older = std::move(Message);
            return;
        }
        // None is left in the queue, so this stops one that was sent or missed from being repeated
        // after the newer.
        Withdraw(IsOlderOne);
    }
    Enqueue(std::move(Message), Place);
}

void cCoilTransport::Enqueue(sCoilMessage Message, ePlace Place)
{
    if (mCoilMessageQueue.size() > FULL_QUEUE) {
        ERR_TRACE("mCoilMessageQueue is full with %d elements.", FULL_QUEUE);
        ReturnMessageID(Message);
    } else if (Place == AT_FRONT) {
        ++mPutAtFront;
        mCoilMessageQueue.push_front(std::move(Message));
    } else {
        mCoilMessageQueue.push_back(std::move(Message));
    }
}

void cCoilTransport::ReturnMessageID(const sCoilMessage &Message)
{
    // Ids go back at the end and are taken from the front, so one rests as long as possible before
    // a late reply could meet its next user.
    if (Message.mId)
        mMessageIDPool.push_back(*Message.mId);
}

void cCoilTransport::Withdraw(const fPick &Pick)
{
    const auto From = [&](auto &Messages) {
        // Pick is asked twice about each message and must answer alike, or ids are lost or given
        // out twice.
        for (const sCoilMessage &Message : Messages) {
            if (Pick(Message))
                ReturnMessageID(Message);
        }
        std::erase_if(Messages, Pick);
    };
    From(mCoilMessageQueue);
    From(mCoilMessagesAwaitingReply);
    From(mMissed);
}

int cCoilTransport::CountUnderWay(const fPick &Pick) const
{
    return int(std::ranges::count_if(mCoilMessagesAwaitingReply, Pick) +
               std::ranges::count_if(mCoilMessageQueue, Pick));
}

void cCoilTransport::BeginTick()
{
    mBytesSent = 0;
    mPutAtFront = 0;
    ++mTicksSincePoll;

    std::vector<sCoilMessage> GivenUp;
    // The list is taken out whole, because those that still wait are put back into it.
    for (sCoilMessage &Message : std::exchange(mCoilMessagesAwaitingReply, {})) {
        // With a time-out of 100 ms and no extra, five ticks count up to 100 and the sixth acts.
        if (Message.mElapsedMs < Message.mTimeOutMs + Message.mExtraTimeMs) {
            Message.mElapsedMs += MS_PER_TICK;
            mCoilMessagesAwaitingReply.push_back(std::move(Message));
        } else if (Message.mRetriesDone < Message.mRetries) {
            // A retry keeps its id, so a late reply to an earlier try still counts.
            const bool IsLastTry = ++Message.mRetriesDone == Message.mRetries;
            Enqueue(std::move(Message), IsLastTry ? AT_FRONT : AT_BACK);
        } else {
            ReturnMessageID(Message);
            Message.mId.reset();
            (Message.Is(sCoilMessage::MUST_ARRIVE) ? mMissed : GivenUp).push_back(std::move(Message));
        }
    }
    // Told only after the loop, so that a listener that queues or withdraws messages finds the
    // lists complete.
    for (const sCoilMessage &Message : GivenUp)
        mListener.GivenUp(Message);
}

void cCoilTransport::SendMissed(UBYTE Device)
{
    for (sCoilMessage &Message : std::exchange(mMissed, {})) {
        if (Message.mDestination != Device) {
            mMissed.push_back(std::move(Message));
            continue;
        }
        // It starts over with all its retries; its id was given back, so SendNext gives it a new
        // one.
        Message.mRetriesDone = Message.mExtraTimeMs = 0;
        Enqueue(std::move(Message), AT_BACK);
    }
}

void cCoilTransport::Transfer()
{
    for (int Transfers = 0; Transfers < TRANSFERS_PER_TICK && TransferOnce(); ++Transfers) {
    }
}

bool cCoilTransport::TransferOnce()
{
    // OUT_OF_STEP shares mWaiting with the byte count, so it must be ruled out before a count is
    // read.
    if (mWaiting == cLinkFPGA::OUT_OF_STEP) {
        if (mFPGA.Resynchronise() != cLinkFPGA::OUT_OF_STEP)
            mWaiting = 0;
    } else if (mWaiting > 0) {
        Read();
    } else if (mPollNow || mTicksSincePoll >= (mPollsOften ? 1 : TICKS_BETWEEN_POLLS)) {
        mPollNow = false;
        mTicksSincePoll = 0;
        ++mPutAtFront;
        if (mCoilMessageQueue.size() <= SHORT_QUEUE)
            mListener.HasRoom();
        mWaiting = mFPGA.CheckForNewMessage();
    } else {
        return SendNext();
    }
    return true;
}

bool cCoilTransport::SendNext()
{
    if (mCoilMessageQueue.empty())
        return false;
    sCoilMessage &Message = mCoilMessageQueue.front();
    // Ids in the queue belong to retries. If they hold all 255, nothing waits for a reply that
    // could free one, so a retry is brought to the front for the next tick.
    if (!Message.mId && mMessageIDPool.empty()) {
        // With every id behind it in the queue, none would ever come back.
        if (std::ranges::count_if(mCoilMessageQueue, HoldsId) == MESSAGE_IDS)
            std::swap(Message, *std::ranges::find_if(mCoilMessageQueue, HoldsId));
        return false;
    }
    const std::size_t Size = HEAD + Message.mPayload.size();
    // Head and payload must stay below 256 bytes together, or the message never gets its turn.
    if (mBytesSent + Size >= COIL_BYTES_PER_TICK)
        return false;
    mBytesSent += Size;

    // The id also sets the spread below: id 7 adds 20 ms at each sending, id 5 takes 20 away.
    if (!Message.mId) {
        Message.mId = mMessageIDPool.front();
        mMessageIDPool.pop_front();
    }
    // Messages that were lost together are not sent again together.
    Message.mExtraTimeMs += (*Message.mId % 5 - 1) * MS_PER_TICK;
    Message.mElapsedMs = 0;

    // The length doesn't count its own byte: a payload of 11 makes 15 bytes and a length of 14.
    cLinkFPGA::tBytes Bytes = {UBYTE(Size - 1),
                               Message.Is(sCoilMessage::IS_HEARD_BY_ALL) ? ALL_COIL_DEVICES : Message.mDestination,
                               *Message.mId, Message.mCommand};
    Bytes.insert(Bytes.end(), Message.mPayload.begin(), Message.mPayload.end());
    mFPGA.SendCoilMessage(Bytes);
    mCoilMessagesAwaitingReply.push_back(std::move(Message));
    mCoilMessageQueue.pop_front();
    return true;
}

void cCoilTransport::Read()
{
    const cLinkFPGA::tBytes Bytes = mFPGA.ReadCoilMessage(std::exchange(mWaiting, 0));
    // Another reply may be waiting, so the next round asks at once.
    mPollNow = true;
    sReceivedCoilMessage Message = {};
    // A short reply leaves the remaining fields zero, and a long one is cut.
    std::memcpy(&Message, Bytes.data(), std::min(Bytes.size(), sizeof Message));

    const auto Waiting = std::ranges::find(mCoilMessagesAwaitingReply, Message.mId, &sCoilMessage::mId);
    const bool IsReply = Message.mCommand == COIL_CONFIRMATION || Message.IsStatus();
    if (!IsReply || Waiting == mCoilMessagesAwaitingReply.end()) {
        mListener.Received(Message, nullptr);
        return;
    }
    // A copy, because the entry is erased before the listener sees it.
    const sCoilMessage Answered = *Waiting;
    // Another device may confirm a setting that it has only heard.
    if (Answered.Is(sCoilMessage::IS_HEARD_BY_ALL) && Answered.Is(sCoilMessage::MUST_ARRIVE) &&
        Message.Sender() != Answered.mDestination) {
        mListener.Received(Message, nullptr);
        return;
    }
    // Any number of devices may answer a discovery.
    if (Answered.mCommand != COIL_DISCOVERY) {
        mCoilMessagesAwaitingReply.erase(Waiting);
        ReturnMessageID(Answered);
    }
    SendMissed(Answered.mDestination);
    mListener.Received(Message, &Answered);
}
