#pragma once

#include "ZuNetMessage.h"

#include <mutex>
#include <set>
#include <string>

/// In place of a connection's id, which no sender can do: messages of the connection mSource wait to be delivered.
inline constexpr UWORD MESSAGES_ARRIVED = 0xFFFE;
/// Likewise: the attempt to connect to the host that the data name has ended.
inline constexpr UWORD ATTEMPT_ENDED = 0xFFFD;

/// What net objects need of the process's connections to others. The network
/// connection implements it.
class cConnectionTable {
public:
    virtual ~cConnectionTable() = default;

    /// Queue the message on the connection that its header names; without such a
    /// connection it is dropped.
    virtual void SendNetworkMessage(const cZuNetMessage &Message) = 0;
    virtual void SendNetworkDatagramMessage(const cZuNetMessage &Message) = 0;
    /// What handlers send is gathered, so that thousands of messages leave in a few pieces. Both only under the poll
    /// lock, which is not released in between. More is true when further messages wait to be handled.
    virtual void GatherNetworkMessage(const cZuNetMessage &Message) { SendNetworkMessage(Message); }
    virtual void SendGatheredMessages(bool) { }
    /// Delivers what has arrived from a connection, under the poll lock.
    virtual void DeliverMessages(UWORD) { }
    virtual bool IsCongested(UWORD) { return false; }

    /// INVALID_CONNECTION when there is none.
    virtual UWORD GetConnectionIDFromHostName(const std::string &HostName) = 0;
    /// Begins to open a connection, unless that is under way already, and waits for nothing. TellAttemptEnded follows,
    /// whatever comes of it.
    virtual void OutgoingRemoteConnection(const std::string &HostName) = 0;
    /// Ends the connection to a host soon, or the attempt to open one. A program that has called from there stays.
    virtual void LeaveHost(const std::string &HostName) = 0;
    /// Empty when there is no such connection.
    virtual std::string GetHostNameFromConnectionID(UWORD ConnectionId) = 0;
};

/// As long as it lives, what arrives from this peer is not delivered: something that it has asked for takes several
/// messages within this process. All under the poll lock.
class cPeerWaits {
public:
    /// In place of a connection's id, which no connection has.
    static constexpr UWORD EVERY_PEER = 0xFFFC;

    explicit cPeerWaits(UWORD ConnectionId) : mPlace(mPeers.insert(ConnectionId)) { }
    ~cPeerWaits() { mPeers.erase(mPlace); }
    cPeerWaits(const cPeerWaits &) = delete;
    cPeerWaits &operator=(const cPeerWaits &) = delete;

    static bool Is(UWORD ConnectionId) { return mPeers.contains(ConnectionId) || mPeers.contains(EVERY_PEER); }

private:
    inline static std::multiset<UWORD> mPeers;
    const std::multiset<UWORD>::iterator mPlace;
};

/// Guards the table's slots and the pointer below; it outlives every table.
extern std::recursive_mutex gConnectionTableMutex;

/// Null while there is no table. Set and cleared under the poll lock and the
/// mutex above.
void SetNetworkConnection(cConnectionTable *Table);

/// For the table, from any thread: the router goes on with the look-ups that wait for that host.
void TellAttemptEnded(const std::string &HostName);

/// Any thread. Who sends megabytes pauses while this is true: a connection whose peer falls too far behind is cut.
bool NetworkIsCongested(UWORD ConnectionId);
