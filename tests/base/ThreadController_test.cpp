/*
 * Checks that cThreadController runs InitOnThread and the destructor of its worker on one and the
 * same thread, which isn't the caller's.
 */
#include "base/ThreadController.h"

#include <gtest/gtest.h>

namespace {

class cWorker : public cThreadWorker {
public:
    explicit cWorker(QList<QThread *> &Threads) : mThreads(Threads) { }
    ~cWorker() override { mThreads.append(QThread::currentThread()); }

    void InitOnThread() override { mThreads.append(QThread::currentThread()); }

private:
    QList<QThread *> &mThreads;
};

TEST(ThreadController, AWorkerBeginsAndEndsOnItsThread)
{
    // Declared outside the block because the worker still appends to it while the controller is
    // being destroyed.
    QList<QThread *> Threads;
    {
        cThreadController Controller(QThread::NormalPriority);
        Controller.SetThreadWorkerAndStartThread(new cWorker(Threads));
    }
    ASSERT_EQ(2, Threads.size());
    EXPECT_NE(QThread::currentThread(), Threads[0]);
    EXPECT_EQ(Threads[0], Threads[1]);
}

} // namespace
