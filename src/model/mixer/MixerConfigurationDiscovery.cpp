#include "MixerConfigurationDiscovery.h"

#include "zunet/objects/SystemBuilder.h"

cMixerConfigurationDiscovery::cMixerConfigurationDiscovery(const std::string &UnitPath, const std::string &Name,
                                                           UBYTE NumberOfInputs, UBYTE NumberOfMixes)
    : cNetObject(Name, 2), cMixerConfiguration(NumberOfInputs, NumberOfMixes)
{
    for (const UWORD Parameter : {ZONES, INPUT_PAIRS}) {
        gSystemBuilder->AddLinkCommandToList(
            {.mSourceParam = Parameter,
             .mDestParam = Parameter,
             .mSourcePath = UnitPath + (UnitPath.empty() ? "" : "/") + MIXER_CONFIGURATION_NAME,
             .mDestinationPath = GetName(),
             .mSync = true},
            true);
    }
}

void cMixerConfigurationDiscovery::EntrypointMessage(cZuNetMessage &Message)
{
    const cMixerConfiguration Old = *this;
    if (Message.mMethod == ZONES) {
        if (!UnpackZones(Message))
            return;
        if (GetNumberOfZones() != Old.GetNumberOfZones())
            ZoneCountChanged(Old.GetNumberOfZones(), GetNumberOfZones());
        bool WaysChanged = false;
        for (int Zone = 0; Zone < GetNumberOfMixes(); ++Zone)
            WaysChanged |= GetXOverWays(Zone) != Old.GetXOverWays(Zone);
        if (WaysChanged)
            XOverWaysChanged();
        for (UBYTE Pair = 0; Pair < GetNumberOfMixes() / 2; ++Pair) {
            if (IsZonePairStereo(Pair) != Old.IsZonePairStereo(Pair))
                ZoneStereoPairChanged(Pair);
        }
    } else if (Message.mMethod == INPUT_PAIRS) {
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
