/*
 * Builds the process-wide messaging core and takes it down in reverse, so that the tick driver and
 * the syscall thread are gone before the connection table and the registry router are deleted.
 */
#include "LiveMessagingCore.h"

#include "zunet/transport/NetworkConnection.h"

cLiveMessagingCore::cLiveMessagingCore() : mNetwork(InitialiseSyscall())
{
    mNetwork->InitialiseLostComms();
    mSyscallThread.emplace();
    mTickDriver.emplace();
    mTickDriver->StartTimer();
}

cLiveMessagingCore::~cLiveMessagingCore()
{
    SyscallSetStartTicks(false);
    mTickDriver.reset();
    mSyscallThread.reset();
    mNetwork->UninitialiseLostComms();
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
}

void cLiveMessagingCore::Start()
{
    mSyscallThread->StartSyscall();
    SyscallSetStartTicks(true);
}
