#include "ChannelMapperManager.h"

#include "ConnectedUnit.h"
#include "SystemManagerMixerConfigurationDiscovery.h"

#include "base/Trace.h"

#include <limits>

cChannelMapperManager::cChannelMapperManager(const sConnectedUnit &Unit,
                                             const cSystemManagerMixerConfigurationDiscovery &Configuration)
    : cChannelMapperDiscovery("SM Channel Mapper Manager", Unit.ConnectedUnitPath(nPatchBay::OBJECT.mName),
                              UBYTE(Unit.mNumberOfInputs), UBYTE(Unit.mNumberOfMixes)),
      mUnit(Unit), mConfiguration(Configuration)
{
}

int cChannelMapperManager::NumberOfSources(eAudioSourceType Type) const
{
    switch (Type) {
    case eAudioSourceType::eLocalInput:
        return mUnit.mNumberOfMicPres;
    case eAudioSourceType::eNoSource:
        return 1;
    case eAudioSourceType::eMixerOutput:
    case eAudioSourceType::eZone:
    case eAudioSourceType::eZoneInsertSend:
        return mUnit.mNumberOfMixes;
    case eAudioSourceType::eInputDirectOutput:
    case eAudioSourceType::eInputInsertASend:
    case eAudioSourceType::eInputInsertBSend:
        return mUnit.mNumberOfInputs;
    case eAudioSourceType::ePlayback:
        return 4;
    case eAudioSourceType::eSignalGenerator:
        return 8;
    case eAudioSourceType::eEchoCanceller:
        return 256;
    case eAudioSourceType::eIOPortInput:
    case eAudioSourceType::eTetherInput:
        return 128;
    case eAudioSourceType::eXOverWay:
        return std::numeric_limits<UWORD>::max() + 1;
    case eAudioSourceType::eMonitorOutput:
        return 2;
    }
    return 0;
}

void cChannelMapperManager::SetSourceForPatch(ePatchType Type, UWORD Index, const sAudioSource &Source)
{
    if (Type >= NUMBER_OF_PATCH_TYPES || Index >= mTables[Type].size()) {
        ERR_TRACE("Unknown Patch Type %d", int(Type));
        return;
    }
    const int End = NumberOfSources(Source.mSourceType);
    if (End == 0) {
        ERR_TRACE("Unknown SourceType");
        return;
    }
    if (Source.mSourceNumber >= End) {
        ERR_TRACE("SourceNumber out-of-bounds (max %d, value %d, type %d)", End, Source.mSourceNumber,
                  int(Source.mSourceType));
        return;
    }
    const bool Pair = Type == eInputChannel && mConfiguration.Get().IsInputStereoLeft(Index);
    {
        const cPollLock Lock;
        mTables[Type][Index] = Source;
        if (Pair) {
            const bool Same = Source.mSourceType == eAudioSourceType::eNoSource ||
                              Source.mSourceType == eAudioSourceType::eSignalGenerator;
            mTables[Type][Index + 1] = {Source.mSourceType, UWORD(Source.mSourceNumber + !Same)};
        }
        SendNewPatch(Type);
    }
    emit PatchSourceChanged(int(Type), Index);
    if (Pair)
        emit PatchSourceChanged(int(Type), Index + 1);
}
