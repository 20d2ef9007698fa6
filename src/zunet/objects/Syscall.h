#pragma once

#include "ZuNetMessage.h"

#include <string>

class cRegistryRouter;
class cSystemBuilder;

/// Null outside InitialiseSyscall ... UninitialiseSyscall.
extern cRegistryRouter *gRegistryRouter;
extern cSystemBuilder *gSystemBuilder;

/// Any thread may send, with or without the poll lock. The message is copied.
/// Connection 0 is this process; a message for a connection that does not exist
/// is dropped.
void SyscallSendMessage(const cZuNetMessage &Message);
/// The same, but over a network the message may get lost or overtake others.
void SyscallSendDatagramMessage(const cZuNetMessage &Message);

/// What the calling thread sends to other processes from here on leaves when it says that the handler has ended. For
/// the router, under the poll lock.
void SyscallHandlerBegins();
void SyscallHandlerHasEnded(bool MoreMessagesWait);
void NetworkDeliverMessages(UWORD ConnectionId);

/// The poll lock (recursive): the syscall thread holds it while it delivers a
/// message.
void SyscallMessagesPollLock();
void SyscallMessagesPollUnLock();

/// Holds the poll lock: net objects are built, used and deleted from other
/// threads only under it.
class cPollLock {
public:
    cPollLock() { SyscallMessagesPollLock(); }
    ~cPollLock() { SyscallMessagesPollUnLock(); }
    cPollLock(const cPollLock &) = delete;
    cPollLock &operator=(const cPollLock &) = delete;
};

ULONG SyscallGetNumberOfMessagesInBuffer();

/// The connection to a host; INVALID_CONNECTION when there is none.
UWORD NetworkFindConnection(const std::string &HostName);
/// Under the poll lock: opens one in the background. The router hears of the attempt's end. False when this process has
/// no network.
bool NetworkOpenConnection(const std::string &HostName);
/// Under the poll lock: ends the connection to a host, or the attempt to open one.
void NetworkLeaveHost(const std::string &HostName);
bool DoesNetworkConnectionExist(const std::string &HostName);
/// Empty when there is no such connection.
std::string NetworkGetHostNameFromConnId(UWORD ConnectionId);

/// The unit's name in a path of unit name, "/" and object name; empty for an
/// object of this process.
std::string UnitPartOfPath(const std::string &Path);
