/*
 * Keeps a copy of a unit's mixer configuration up to date through two sync links, and calls a
 * virtual method for what has changed. A message is unpacked into this object first and then
 * compared with the values from before, so the hooks see the new state. Requests to the unit leave
 * through AskFor.
 */
#include "MixerConfigurationDiscovery.h"

#include "zunet/objects/SystemBuilder.h"

using namespace nMixerConfiguration;

cMixerConfigurationDiscovery::cMixerConfigurationDiscovery(const std::string &UnitPath, const std::string &Name,
                                                           UBYTE NumberOfInputs, UBYTE NumberOfMixes)
    : cNetObject(Name, OBJECT.mParameters), cMixerConfiguration(NumberOfInputs, NumberOfMixes)
{
    for (const UWORD Parameter : {ZONES.mId, INPUT_PAIRS.mId}) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = Parameter,
                                              .mSourcePath = UnitPath + (UnitPath.empty() ? "" : "/") + OBJECT.mName,
                                              .mDestinationPath = GetName(),
                                              .mSync = true},
                                             true);
    }
}

void cMixerConfigurationDiscovery::AskFor(UWORD Parameter)
{
    // The message is captured by value and put back before sending, because mSendMessage may hold
    // something else by the time the link is made.
    const auto Send = [this, Parameter, Wanted = mSendMessage] {
        mSendMessage = Wanted;
        InformEverybodyOf(Parameter);
    };
    if (GetNumberOfInformListItems(Parameter) > 0)
        Send();
    else
        gSystemBuilder->AfterWaitingLinks(GetName(), Send);
}

void cMixerConfigurationDiscovery::EntrypointMessage(cZuNetMessage &Message)
{
    // Must be taken before unpacking, which overwrites the values in place.
    const cMixerConfiguration Old = *this;
    if (Message.mMethod == ZONES.mId) {
        if (!UnpackZones(Message))
            return;
        if (GetNumberOfZones() != Old.GetNumberOfZones())
            ZoneCountChanged(Old.GetNumberOfZones(), GetNumberOfZones());
        bool WaysChanged = false;
        for (int Zone = 0; Zone < GetNumberOfMixes(); ++Zone)
            WaysChanged |= GetXOverWays(Zone) != Old.GetXOverWays(Zone);
        if (WaysChanged)
            XOverWaysChanged();
        // Both are compared because a pair can change while its flag stays: with pair 1 flagged,
        // going from 4 zones to 3 ends its stereo, as zone 3 is gone.
        for (UBYTE Pair = 0; Pair < GetNumberOfMixes() / 2; ++Pair) {
            if (GetZonePairFlag(Pair) != Old.GetZonePairFlag(Pair) ||
                IsZonePairStereo(Pair) != Old.IsZonePairStereo(Pair))
                ZoneStereoPairChanged(Pair);
        }
    } else if (Message.mMethod == INPUT_PAIRS.mId) {
        if (!UnpackInputPairs(Message))
            return;
        for (UBYTE Pair = 0; Pair < GetNumberOfInputs() / 2; ++Pair) {
            if (IsInputPairStereo(Pair) != Old.IsInputPairStereo(Pair))
                InputStereoPairChanged(Pair);
        }
    } else {
        cNetObject::EntrypointMessage(Message);
    }
}
