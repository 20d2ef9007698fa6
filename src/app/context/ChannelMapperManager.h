#pragma once

#include "model/mixer/ChannelMapperDiscovery.h"
#include "ui/QObjectCppOwned.h"

class cSystemManagerMixerConfigurationDiscovery;
struct sConnectedUnit;

/// The unit's patch bay, for pages. GUI thread; made and deleted under the poll lock.
class cChannelMapperManager : public cQObjectCppOwned, public cChannelMapperDiscovery {
    Q_OBJECT

public:
    cChannelMapperManager(const sConnectedUnit &Unit, const cSystemManagerMixerConfigurationDiscovery &Configuration);
    ~cChannelMapperManager() override { Unregister(); }

    /// Patches the source, and the one beside it when the point is the left input of a stereo pair. What the unit does
    /// not have leaves a trace and changes nothing.
    void SetSourceForPatch(ePatchType Type, UWORD Index, const sAudioSource &Source);

signals:
    /// By a page, or by the unit.
    void PatchSourceChanged(int PatchType, int Index);

protected:
    void SourceChanged(ePatchType Type, UWORD Index, const sAudioSource &, const sAudioSource &) override
    {
        emit PatchSourceChanged(int(Type), Index);
    }

private:
    const cSystemManagerMixerConfigurationDiscovery &mConfiguration;
};
