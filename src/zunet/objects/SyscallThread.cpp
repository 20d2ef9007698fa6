/*
 * Runs a thread that delivers the router's messages and waits for more, in turn, until mRunning is
 * false.
 */
#include "SyscallThread.h"

#include "RegistryRouter.h"
#include "Syscall.h"
#include "SystemBuilder.h"

cSyscallThread::~cSyscallThread()
{
    QuitSyscallAndWait();
}

void cSyscallThread::StartSyscall()
{
    if (mRunning.exchange(true))
        return;
    gRegistryRouter->SetSyscallPollCanRun(true);
    start(QThread::NormalPriority);
}

void cSyscallThread::run()
{
    while (mRunning) {
        gRegistryRouter->SyscallPoll();
        gRegistryRouter->WaitForMessages(mRunning);
    }
}

void cSyscallThread::QuitSyscallAndWait()
{
    mRunning = false;
    gRegistryRouter->SetSyscallPollCanRun(false);
    // Links are dropped only after this, when the thread can no longer be making one.
    wait();
    if (gSystemBuilder)
        gSystemBuilder->AbortAllLinksAndExitbusy();
}
