/*
 * Gives the objects plain functions for sending messages and for asking about connections. What is
 * meant for this process goes to the router's queue, the rest to the connection table, and without
 * a table it is dropped. The table is reached either through cLockedTable, which holds its mutex,
 * or under the poll lock without that mutex.
 */
#include "Syscall.h"

#include "ConnectionTable.h"
#include "RegistryRouter.h"

cRegistryRouter *gRegistryRouter = nullptr;
cSystemBuilder *gSystemBuilder = nullptr;
std::recursive_mutex gConnectionTableMutex;

namespace {

cConnectionTable *NetworkConnection = nullptr;

/// This thread runs a handler.
thread_local bool Handling = false;

/// Holds the table's lock, so that the table can't go while it is used.
class cLockedTable {
public:
    explicit operator bool() const { return NetworkConnection != nullptr; }
    cConnectionTable *operator->() const { return NetworkConnection; }

private:
    std::lock_guard<std::recursive_mutex> mLock{gConnectionTableMutex};
};

} // namespace

void SetNetworkConnection(cConnectionTable *Table)
{
    // Waits for each cLockedTable in use. Callers under the poll lock read the pointer without
    // this mutex, so taking a table away needs the poll lock too.
    std::lock_guard Lock(gConnectionTableMutex);
    NetworkConnection = Table;
}

// Inside a handler, messages for other processes are only gathered, and leave together in
// SyscallHandlerHasEnded. The flag belongs to the thread, so other threads send at once meanwhile.
void SyscallSendMessage(const cZuNetMessage &Message)
{
    if (Message.mConnectionId == LOCAL_CONNECTION)
        gRegistryRouter->PostLocalMessage(Message);
    else if (Handling && NetworkConnection)
        // The poll lock keeps the table alive.
        NetworkConnection->GatherNetworkMessage(Message);
    else if (cLockedTable Table; Table)
        Table->SendNetworkMessage(Message);
}

void SyscallHandlerBegins()
{
    Handling = true;
}

void SyscallHandlerHasEnded(bool MoreMessagesWait)
{
    Handling = false;
    if (NetworkConnection)
        NetworkConnection->SendGatheredMessages(MoreMessagesWait);
}

// Datagrams are not gathered, even inside a handler.
void SyscallSendDatagramMessage(const cZuNetMessage &Message)
{
    if (Message.mConnectionId == LOCAL_CONNECTION)
        gRegistryRouter->PostLocalMessage(Message);
    else if (cLockedTable Table; Table)
        Table->SendNetworkDatagramMessage(Message);
}

void NetworkDeliverMessages(UWORD ConnectionId)
{
    if (NetworkConnection)
        NetworkConnection->DeliverMessages(ConnectionId);
}

void SyscallMessagesPollLock()
{
    gRegistryRouter->MessagesPollLock();
}

void SyscallMessagesPollUnLock()
{
    gRegistryRouter->MessagesPollUnLock();
}

ULONG SyscallGetNumberOfMessagesInBuffer()
{
    return gRegistryRouter->GetNumberOfMessagesInBuffer();
}

UWORD NetworkFindConnection(const std::string &HostName)
{
    cLockedTable Table;
    return Table ? Table->GetConnectionIDFromHostName(HostName) : INVALID_CONNECTION;
}

bool NetworkOpenConnection(const std::string &HostName)
{
    // The poll lock keeps the table alive.
    if (NetworkConnection)
        NetworkConnection->OutgoingRemoteConnection(HostName);
    // True says that there is a network to try, not that the connection stands.
    return NetworkConnection != nullptr;
}

void NetworkLeaveHost(const std::string &HostName)
{
    if (NetworkConnection)
        NetworkConnection->LeaveHost(HostName);
}

void TellAttemptEnded(const std::string &HostName)
{
    cZuNetMessage Message;
    // The closing zero travels along: a name of 5 characters makes 6 bytes.
    Message.SetValues(std::span(HostName.c_str(), HostName.size() + 1));
    // Takes the place of a real connection, by which the receiver can tell this message from
    // others.
    Message.mConnectionId = ATTEMPT_ENDED;
    gRegistryRouter->PostLocalMessage(Message);
}

bool DoesNetworkConnectionExist(const std::string &HostName)
{
    return NetworkFindConnection(HostName) != INVALID_CONNECTION;
}

std::string NetworkGetHostNameFromConnId(UWORD ConnectionId)
{
    cLockedTable Table;
    return Table ? Table->GetHostNameFromConnectionID(ConnectionId) : std::string();
}

bool NetworkIsCongested(UWORD ConnectionId)
{
    cLockedTable Table;
    return Table && Table->IsCongested(ConnectionId);
}

// "Unit1/Lamp" gives "Unit1"; "Lamp" and "/Lamp" give an empty string. Only the first slash
// counts.
std::string UnitPartOfPath(const std::string &Path)
{
    const std::size_t Slash = Path.find('/');
    return Slash == std::string::npos ? std::string() : Path.substr(0, Slash);
}
