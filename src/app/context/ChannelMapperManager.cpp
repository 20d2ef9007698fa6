#include "ChannelMapperManager.h"

#include "ConnectedUnit.h"
#include "SystemManagerMixerConfigurationDiscovery.h"

#include "base/Trace.h"

cChannelMapperManager::cChannelMapperManager(const sConnectedUnit &Unit,
                                             const cSystemManagerMixerConfigurationDiscovery &Configuration)
    : cChannelMapperDiscovery("SM Channel Mapper Manager", Unit.ConnectedUnitPath(nPatchBay::OBJECT.mName),
                              {Unit.mNumberOfInputs, Unit.mNumberOfMixes, Unit.mNumberOfMicPres}),
      mConfiguration(Configuration)
{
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
    if (!HasSource(Source)) {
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
