/*
 * Posts ticks to the router from a timer on a thread of its own and counts those still under way.
 * Posting raises mOutstandingTicks, and the listener, a scanned net object, lowers it when its own
 * tick arrives.
 */
#include "ActionTickDriver.h"

#include <QTimer>

namespace {

constexpr ULONG MAX_QUEUED_MESSAGES = 4999;
constexpr int MAX_OUTSTANDING_TICKS = 1;

std::atomic<bool> StartTicks = false;

class cTickListener : public cNetObject {
public:
    explicit cTickListener(std::atomic<int> &OutstandingTicks)
        : cNetObject("Action Tick Driver", 0, true), mOutstandingTicks(OutstandingTicks)
    {
    }
    ~cTickListener() override { Unregister(); }

    void ActionTick() override { --mOutstandingTicks; }

private:
    std::atomic<int> &mOutstandingTicks;
};

} // namespace

void SyscallSetStartTicks(bool Start)
{
    StartTicks = Start;
}

bool SyscallGetStartTicks()
{
    return StartTicks;
}

cActionTickDriver::cActionTickDriver(cActionTickParent *Parent) : mParent(Parent)
{
    setObjectName("ActionTickThread");
    {
        cPollLock Lock;
        mListener = std::make_unique<cTickListener>(mOutstandingTicks);
    }
    mTickMessage.mConnectionId = LOCAL_CONNECTION;
    mTickMessage.mDestination = ROUTER_HANDLE;
    mTickMessage.mSource = INVALID_HANDLE;
    mTickMessage.mMethod = M_REG_TICK;
    PostSyscallTick();
}

cActionTickDriver::~cActionTickDriver()
{
    quit();
    // The lock is taken only after the thread has ended, so a timer callback that needs it can
    // still finish.
    wait();
    cPollLock Lock;
    mListener.reset();
}

void cActionTickDriver::run()
{
    QTimer Timer;
    Timer.setTimerType(Qt::PreciseTimer);
    // With the timer as context the callback runs on this thread; the driver object itself belongs
    // to the thread that created it.
    connect(&Timer, &QTimer::timeout, &Timer, [this] { TickMe(); });
    Timer.start(TICK_MILLISECONDS);
    setPriority(QThread::HighPriority);
    exec();
}

void cActionTickDriver::TickMe()
{
    if (mParent)
        mParent->TickTimerEvent();
    // At a count of 1 another tick is posted, which makes 2; at 2 the timer skips until the
    // listener has lowered it.
    if (StartTicks && SyscallGetNumberOfMessagesInBuffer() <= MAX_QUEUED_MESSAGES &&
        mOutstandingTicks <= MAX_OUTSTANDING_TICKS)
        PostSyscallTick();
}

void cActionTickDriver::PostSyscallTick()
{
    // Counted before sending, as the listener may lower the count before the send returns.
    ++mOutstandingTicks;
    SyscallSendMessage(mTickMessage);
}
