/*
 * Checks delivery on a thread of its own, starting and stopping that thread, and the driver that
 * feeds ticks into the queue. The test thread posts messages and waits on the semaphores that
 * cCounter releases from the delivering thread. The last test runs without a thread, so that
 * queued ticks pile up and can be counted.
 */
#include "MessagingCoreTest.h"

#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/RegistryRouter.h"
#include "zunet/objects/SyscallThread.h"

#include <semaphore>

namespace {

// An upper limit for a failing run only; a wait ends as soon as the semaphore is released.
constexpr std::chrono::seconds LONG_ENOUGH(20);

/// Tells another thread of every message and tick.
class cCounter : public cNetObject {
public:
    cCounter() : cNetObject("Counter", 1, true) { }
    ~cCounter() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &) override { mHandled.release(); }
    void ActionTick() override { mTicked.release(); }

    std::counting_semaphore<> mHandled{0};
    std::counting_semaphore<> mTicked{0};
};

class cSyscallThreadTest : public cMessagingCoreTest {
protected:
    void Post()
    {
        cZuNetMessage Message;
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mCounter.GetHandle();
        SyscallSendMessage(Message);
    }

    // As a member of the fixture, the receiver outlives the thread object that each test body
    // creates.
    cCounter mCounter;
};

TEST_F(cSyscallThreadTest, EveryPostWakesTheThread)
{
    cSyscallThread Thread;
    Thread.StartSyscall();
    for (int i = 0; i < 20000; ++i) {
        Post();
        // Waiting for each message lets the queue run empty, so the next post often meets a thread
        // that is just going to sleep. A lost wake-up would show as a timeout.
        ASSERT_TRUE(mCounter.mHandled.try_acquire_for(LONG_ENOUGH)) << "Message " << i;
    }
}

TEST_F(cSyscallThreadTest, WhatIsQueuedAtTheEndWaitsForTheNextStart)
{
    cSyscallThread Thread;
    for (int i = 0; i < 50; ++i) {
        Thread.StartSyscall();
        Post();
        ASSERT_TRUE(mCounter.mHandled.try_acquire_for(LONG_ENOUGH));
        // Its source doesn't exist, so this link could wait for a long time. Stopping the thread
        // must not leave the builder busy with it.
        gSystemBuilder->AddLinkCommandToList({.mSourcePath = "Nobody", .mDestinationPath = "Counter"});
        Thread.QuitSyscallAndWait();
        EXPECT_FALSE(gSystemBuilder->IsBusy());
        Post();
        // The thread has ended by now, so an immediate check is conclusive. The message stays
        // queued until the restart below.
        EXPECT_FALSE(mCounter.mHandled.try_acquire());
        Thread.StartSyscall();
        ASSERT_TRUE(mCounter.mHandled.try_acquire_for(LONG_ENOUGH));
        Thread.QuitSyscallAndWait();
    }
}

TEST_F(cSyscallThreadTest, TicksComeByThemselves)
{
    cSyscallThread Thread;
    cActionTickDriver Driver;
    Thread.StartSyscall();
    ASSERT_TRUE(mCounter.mTicked.try_acquire_for(LONG_ENOUGH)) << "The driver's own first tick";
    Driver.StartTimer();
    SyscallSetStartTicks(true);
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE(mCounter.mTicked.try_acquire_for(LONG_ENOUGH));
    // The switch is a global function and not part of Driver, so it is turned off again before the
    // test ends.
    SyscallSetStartTicks(false);
}

TEST_F(cSyscallThreadTest, TicksAreDroppedWhenDeliveryFallsBehind)
{
    struct sParent : cActionTickParent {
        void TickTimerEvent() override { ++mTicks; }
        int mTicks = 0;
    } Parent;
    cActionTickDriver Driver(&Parent);
    const auto Queued = [&Driver] {
        Driver.TickMe();
        return SyscallGetNumberOfMessagesInBuffer();
    };
    EXPECT_EQ(1u, Queued()) << "Only the driver's own first tick while ticks have not started";
    SyscallSetStartTicks(true);
    EXPECT_EQ(2u, Queued());
    // With two ticks undelivered, a further one is dropped. The parent is still told every time,
    // hence the 3 below.
    EXPECT_EQ(2u, Queued()) << "At most two are under way";
    EXPECT_EQ(3, Parent.mTicks);

    Deliver();
    // One tick still fits behind 4999 messages. At 5000 the next is refused because of the queue's
    // length, although only one tick is waiting.
    while (SyscallGetNumberOfMessagesInBuffer() < 4999)
        Post();
    EXPECT_EQ(5000u, Queued());
    EXPECT_EQ(5000u, Queued()) << "The queue is too long, though one tick is under way only";
    SyscallSetStartTicks(false);
}

} // namespace
