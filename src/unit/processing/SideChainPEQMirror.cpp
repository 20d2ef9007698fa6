/*
 * Keeps a copy of the filter's settings for the pages and passes messages between them and one or
 * two filters. A page's edit of a single value is stored and forwarded to the left filter. The
 * record with which that filter answers is stored, forwarded to the right filter and split into
 * the single values it changed, which are announced one by one.
 */
#include "SideChainPEQMirror.h"

#include "zunet/objects/SystemBuilder.h"

cSideChainPEQMirror::cSideChainPEQMirror(cNetObject &Object, UWORD FirstMethod, const std::string &Left,
                                         const std::string &Right)
    : cObjectPart(Object, FirstMethod)
{
    mSettings.mFilter[sSideChainSettings::eBandPassFrequency] = FrequencyWordOf(200);
    for (sFilterBand &Band : mSettings.mBands)
        Band.mSettings = {0, FrequencyWordOf(2000), 3328};

    const std::string Name = Object.GetName();
    for (UWORD Parameter = 0; Parameter < sSideChainSettings::NUMBER_OF_PARAMETERS; ++Parameter) {
        // Single values go to the left filter alone, since the right one gets finished sections
        // with the records.
        if (mSettings.Find(Parameter)) {
            Link(Name, Left, Parameter);
            continue;
        }
        if (!Right.empty())
            Link(Name, Right, Parameter);
        Link(Left, Name, Parameter, Parameter == sSideChainSettings::eSettings);
    }
}

void cSideChainPEQMirror::Link(const std::string &Source, const std::string &Destination, UWORD Parameter, bool Sync)
{
    const UWORD Method = UWORD(mFirstMethod + Parameter);
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = Method,
                                          .mDestParam = Method,
                                          .mSourcePath = Source,
                                          .mDestinationPath = Destination,
                                          .mSync = Sync});
}

bool cSideChainPEQMirror::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Parameter = ParameterOf(Message.mMethod);
    if (Parameter >= sSideChainSettings::NUMBER_OF_PARAMETERS)
        return false;
    if (SLONG *Value = mSettings.Find(Parameter)) {
        const auto NewValue = UnpackParameter(mObject, Message, sSideChainSettings::FormOf(Parameter));
        // An unchanged value is not forwarded, so an edit that comes back ends here.
        if (NewValue && *NewValue != *Value) {
            *Value = *NewValue;
            mObject.InformOtherObjects(Message);
        }
        // True even when unpacking failed: the parameter is still the filter's.
        return true;
    }
    // Copied before TakeRecord overwrites mSettings, to find out below which values the record
    // changed.
    sSideChainSettings Old = mSettings;
    if (!mSettings.TakeRecord(mObject, Parameter, Message))
        return true;
    mObject.InformOtherObjects(Message);
    for (UWORD Changed = 0; Changed < sSideChainSettings::NUMBER_OF_PARAMETERS; ++Changed) {
        const SLONG *Value = mSettings.Find(Changed);
        // Find depends on the parameter alone, so a value found in the new settings also exists in
        // the old ones.
        if (!Value || *Value == *Old.Find(Changed))
            continue;
        mSettings.Pack(Changed, mSendMessage);
        InformOthersOf(Changed, Message);
    }
    return true;
}

bool cSideChainPEQMirror::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const UWORD Parameter = ParameterOf(SourceMethod);
    if (Parameter >= sSideChainSettings::NUMBER_OF_PARAMETERS || !mSettings.Find(Parameter))
        return false;
    mSettings.Pack(Parameter, mSendMessage);
    SendTo(ConnectionId, Handle, DestinationMethod);
    return true;
}
