#pragma once

#include "zunet/objects/ConnectionTable.h"
#include "zunet/objects/NetObject.h"
#include "zunet/objects/RegistryRouter.h"

#include <map>
#include <vector>

/// Plays the units at the other end of the connections: while it lives it takes the place of the real ones.
class cOtherUnits : public cConnectionTable {
public:
    cOtherUnits();
    ~cOtherUnits() override;

    /// From now on the unit can be reached. The connection id comes back, the objects have handles from 1.
    UWORD Add(const std::string &Unit, const std::vector<std::string> &Objects);
    /// The unit builds its objects anew: now they have handles from 101.
    void Rebuild(UWORD ConnectionId) { mUnits[ConnectionId].mFirstHandle = 101; }
    /// The connection ends as a real one does, and the unit can't be reached any more.
    void Lose(const std::string &Unit);
    /// Connections to those who are not needed any more end only here, as real ones do soon after they were left.
    void EndLeftConnections();

    /// A message of these values arrives over the connection for an object of this process.
    template <class... tValues>
    void Send(UWORD ConnectionId, UWORD Handle, UWORD Method, const tValues &...Values)
    {
        cZuNetMessage Message;
        Message.SetValues(Values...);
        Message.mConnectionId = ConnectionId;
        Message.mDestination = Handle;
        Message.mSource = 1;
        Message.mMethod = Method;
        gRegistryRouter->PostLocalMessage(Message);
    }

    /// The paths that the units were asked for, with the unit's name.
    std::vector<std::string> mLookUps;
    /// What a unit's "Box Identification" answers to the question for its name.
    std::map<std::string, std::string> mNames;
    /// All else that they got.
    std::vector<cZuNetMessage> mMessages;
    std::vector<cZuNetMessage> mDatagrams;
    /// False: look-ups get no answer.
    bool mAnswering = true;
    int mConnectionAttempts = 0;
    /// Who is not needed any more.
    std::vector<std::string> mLeft;

    void SendNetworkMessage(const cZuNetMessage &Message) override;
    void SendNetworkDatagramMessage(const cZuNetMessage &Message) override { mDatagrams.push_back(Message); }
    UWORD GetConnectionIDFromHostName(const std::string &HostName) override;
    void OutgoingRemoteConnection(const std::string &HostName) override;
    void LeaveHost(const std::string &HostName) override { mLeft.push_back(HostName); }
    std::string GetHostNameFromConnectionID(UWORD ConnectionId) override;

private:
    struct sUnit {
        std::string mName;
        std::vector<std::string> mObjects;
        bool mConnected = false;
        UWORD mFirstHandle = 1;
    };

    std::map<UWORD, sUnit> mUnits;
    UWORD mNextConnectionId = 1;
};
