/*
 * Runs the messaging core in the test's own thread, where messages move when SyscallPoll is
 * called. Tick and Link queue their work and then call Deliver, so its effects are complete when
 * they return. cRecordingObject stores what reaches it, and Received filters that record by
 * method.
 */
#include "MessagingCoreTest.h"

#include "zunet/objects/RegistryRouter.h"
#include "zunet/transport/NetworkConnection.h"

cMessagingCoreTest::cMessagingCoreTest()
{
    InitialiseSyscall();
    gRegistryRouter->SetSyscallPollCanRun(true);
}

cMessagingCoreTest::~cMessagingCoreTest()
{
    // The connection goes first, while the core that it was made in is still initialised.
    cNetworkConnection::DeleteInstance();
    UninitialiseSyscall();
}

void cMessagingCoreTest::Deliver()
{
    gRegistryRouter->SyscallPoll();
}

void cMessagingCoreTest::Tick(int Count)
{
    cZuNetMessage TickMessage;
    TickMessage.mConnectionId = LOCAL_CONNECTION;
    TickMessage.mDestination = ROUTER_HANDLE;
    TickMessage.mMethod = M_REG_TICK;
    Deliver();
    for (int i = 0; i < Count; ++i) {
        SyscallSendMessage(TickMessage);
        Deliver();
    }
}

void cMessagingCoreTest::Link(sParameterLinkingCommand Command, bool Bidirectional)
{
    gSystemBuilder->AddLinkCommandToList(std::move(Command), Bidirectional);
    Deliver();
}

cRecordingObject::cRecordingObject(const std::string &Name, UWORD NumberOfParameters)
    : cNetObject(Name, NumberOfParameters)
{
}

cRecordingObject::~cRecordingObject()
{
    Unregister();
}

UWORD cRecordingObject::Find(const std::string &Name)
{
    mSendMessage.SetLength(UWORD(Name.size() + 1));
    mSendMessage.SetDataBufferString(Name.c_str(), 0);
    SendTo(LOCAL_CONNECTION, ROUTER_HANDLE, M_REG_FIND_OBJECT);
    gRegistryRouter->SyscallPoll();
    // The poll has delivered the reply by now, and it is taken to be the newest message. It stays
    // in mMessages, so Received(M_REPLY_OK) shows it too.
    const cZuNetMessage &Answer = mMessages.back();
    return Answer.mMethod == M_REPLY_OK ? Answer.GetDataBufferUWORD(0) : INVALID_HANDLE;
}

void cRecordingObject::EntrypointMessage(cZuNetMessage &Message)
{
    // Recorded before the base class handles it; methods outside this range are recorded and go no
    // further.
    mMessages.push_back(Message);
    if (Message.mMethod >= M_OBJECT_ADD_TO_INFORM_LIST && Message.mMethod < NON_PARAMETER_BASE)
        cNetObject::EntrypointMessage(Message);
}

std::vector<std::vector<int>> cRecordingObject::Received(UWORD Method) const
{
    std::vector<std::vector<int>> Data;
    for (const cZuNetMessage &Message : mMessages) {
        if (Message.mMethod == Method)
            Data.emplace_back(Message.mData.get(), Message.mData.get() + Message.mLength);
    }
    return Data;
}
