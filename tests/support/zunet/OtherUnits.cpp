/*
 * Stands in for the connection table, so that remote units can be scripted without sockets. A unit
 * made by Add starts unconnected and is found by name once OutgoingRemoteConnection has been
 * called for it. SendNetworkMessage answers look-ups from the unit's object list and keeps other
 * messages for the test. Answers go back through the router's local queue.
 */
#include "OtherUnits.h"

#include <algorithm>

cOtherUnits::cOtherUnits()
{
    SetNetworkConnection(this);
}

cOtherUnits::~cOtherUnits()
{
    SetNetworkConnection(nullptr);
}

UWORD cOtherUnits::Add(const std::string &Unit, const std::vector<std::string> &Objects)
{
    mUnits[mNextConnectionId] = {Unit, Objects};
    return mNextConnectionId++;
}

void cOtherUnits::Lose(const std::string &Unit)
{
    cPollLock Lock;
    const UWORD ConnectionId = GetConnectionIDFromHostName(Unit);
    // The unit is still in mUnits here, so the router can still get its name from the id during
    // this call.
    gRegistryRouter->ConnectionTerminated(ConnectionId, true);
    mUnits.erase(ConnectionId);
    gRegistryRouter->DropLinkMessagesOfConnection(ConnectionId);
}

void cOtherUnits::EndLeftConnections()
{
    cPollLock Lock;
    for (auto &[ConnectionId, Unit] : mUnits) {
        if (!Unit.mConnected || std::ranges::find(mLeft, Unit.mName) == mLeft.end())
            continue;
        gRegistryRouter->ConnectionTerminated(ConnectionId, false);
        // The entry stays, unlike in Lose, so a later attempt connects the unit again under the
        // same id.
        Unit.mConnected = false;
    }
    mLeft.clear();
}

void cOtherUnits::SendNetworkMessage(const cZuNetMessage &Message)
{
    const auto Unit = mUnits.find(Message.mConnectionId);
    if (Unit == mUnits.end())
        return;
    const auto &[Name, Objects, Connected, FirstHandle] = Unit->second;
    // A handle below FirstHandle wraps to a huge number and fails the size check: after Rebuild,
    // handle 1 gives 1 - 101 = -100.
    const auto Asked = std::size_t(Message.mDestination - FirstHandle);
    if (Message.mMethod == 0x103 && Asked < Objects.size() && Objects[Asked] == "Box Identification") {
        Send(Message.mConnectionId, Message.mSource, M_REPLY_OK, std::span<const char>(mNames[Name]));
        return;
    }
    if (Message.mMethod != M_REG_FIND_OBJECT) {
        mMessages.push_back(Message);
        return;
    }
    const std::string Object = Message.GetDataBufferString(0);
    mLookUps.push_back(Name + "/" + Object);
    if (!mAnswering)
        return;
    cZuNetMessage Answer;
    Answer.mConnectionId = Message.mConnectionId;
    Answer.mDestination = Message.mSource;
    Answer.mMethod = M_REPLY_FAIL;
    if (const auto Found = std::ranges::find(Objects, Object); Found != Objects.end()) {
        Answer.mMethod = M_REPLY_OK;
        // Handles follow the order of the list: the third object has 1 + 2 = 3, or 101 + 2 = 103
        // after Rebuild.
        Answer.SetValues(UWORD(FirstHandle + (Found - Objects.begin())));
    }
    gRegistryRouter->PostLocalMessage(Answer);
}

UWORD cOtherUnits::GetConnectionIDFromHostName(const std::string &HostName)
{
    const auto Unit = std::ranges::find_if(
        mUnits, [&](const auto &Item) { return Item.second.mConnected && Item.second.mName == HostName; });
    return Unit == mUnits.end() ? INVALID_CONNECTION : Unit->first;
}

void cOtherUnits::OutgoingRemoteConnection(const std::string &HostName)
{
    ++mConnectionAttempts;
    for (auto &[ConnectionId, Unit] : mUnits)
        Unit.mConnected |= Unit.mName == HostName;
    // Told for unknown names as well, where no unit has become connected.
    TellAttemptEnded(HostName);
}

std::string cOtherUnits::GetHostNameFromConnectionID(UWORD ConnectionId)
{
    const auto Unit = mUnits.find(ConnectionId);
    return Unit != mUnits.end() && Unit->second.mConnected ? Unit->second.mName : std::string();
}
