#include "LiveMessagingCore.h"

#include "zunet/transport/NetworkConnection.h"

cLiveMessagingCore::cLiveMessagingCore(int SecondMilliseconds) : mNetwork(InitialiseSyscall())
{
    mNetwork->InitialiseLostComms(SecondMilliseconds);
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
