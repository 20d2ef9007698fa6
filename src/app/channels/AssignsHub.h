#pragma once

#include "Sends.h"

#include <bitset>

using tGroups = std::bitset<nMixer::GROUPS>;

/// What is assigned to what in the unit: the sends into the zones, and the control groups of the inputs' sends.
class cAssignsHub : public QObject {
    Q_OBJECT

    cPageContext &mContext;
    cParamHub mMixMixer;
    cParamHub mReturnMixer;

public:
    /// Takes the lists of the backends of all inputs and all mixes.
    cAssignsHub(cPageContext &Context, const QQmlObjectListModelBase &Inputs, const QQmlObjectListModelBase &Zones);

    /// Of a crosspoint that mFromInputs contains.
    tGroups GroupsOf(int Input, int Zone) const { return mGroups[Input][Zone]; }
    /// Sends them if they are others than it has.
    void SetGroups(int Input, int Zone, tGroups Groups);
    /// The group's level, mute or name has: its crosspoints say so.
    void GroupChanged(int Group);

    cSends mFromInputs;
    cSends mFromZones;
    cSends mFromReturns;

signals:
    void crosspointToGroupsChanged(int Input, int Zone);

private:
    /// False when it changes nothing.
    bool Keep(int Input, int Zone, tGroups Groups);
    void Receive(int Input, int Zone, const cZuNetMessage &Flags);
    /// A crosspoint of a right half is on its own again.
    void Fetch(int Input, int Zone, tGroups OfLeftHalf);

    std::array<std::array<tGroups, nMixer::MOST_MIXES>, nMixer::MOST_INPUTS> mGroups;
    cUnitMirror mMirror;
};
