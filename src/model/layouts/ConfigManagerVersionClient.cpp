/*
 * Finds the version object of a unit's manager, asks it and hands the answer to the callback.
 * StartSeek leads to FoundObject, which sends the question and remembers the connection;
 * EntrypointMessage then takes the next message from that connection as the answer.
 */
#include "ConfigManagerVersionClient.h"

namespace CustomController {

cConfigManagerVersionClient::cConfigManagerVersionClient(const std::string &OwnerName,
                                                         std::function<void(const sManagerVersion &)> Complete)
    : cSeekObject(OwnerName + "_ManagerVersionSeek", 0, false, 0), mComplete(std::move(Complete))
{
}

void cConfigManagerVersionClient::StartSeek(const std::string &Unit)
{
    mAskedConnection.reset();
    SeekObject((Unit.empty() ? Unit : Unit + "/") + MANAGER_VERSION.mName);
}

void cConfigManagerVersionClient::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    if (ConnectionId == INVALID_CONNECTION) {
        mComplete({});
        return;
    }
    mAskedConnection = ConnectionId;
    SendValues(ConnectionId, Handle, M_GET_MANAGER_VERSION);
}

void cConfigManagerVersionClient::EntrypointMessage(cZuNetMessage &Message)
{
    // An empty optional equals no id, so while nothing is asked every message goes to the base
    // class.
    if (Message.mConnectionId != mAskedConnection) {
        cSeekObject::EntrypointMessage(Message);
        return;
    }
    // Cleared before the callback, so that a seek started from there is not undone afterwards.
    mAskedConnection.reset();
    sManagerVersion Version;
    if (Message.mMethod == M_REPLY_OK)
        UnpackRecord(Message, Version);
    mComplete(Version);
}

void cConfigManagerVersionClient::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (ConnectionId == mAskedConnection)
        mAskedConnection.reset();
}

} // namespace CustomController
