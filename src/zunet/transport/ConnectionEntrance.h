#pragma once

#include "objects/ZuNetMessage.h"

#include <mutex>

/// Where the messages of one connection, from its stream and its datagrams,
/// enter this process.
class cConnectionEntrance {
public:
    explicit cConnectionEntrance(UWORD ConnectionId) : mConnectionId(ConnectionId) { }

    /// Posts the message to its object under this side's id of the connection.
    void Post(cZuNetMessage &Message);
    /// When it returns, nothing more enters.
    void Close();

private:
    const UWORD mConnectionId;
    std::mutex mMutex;
    bool mClosed = false;
};
