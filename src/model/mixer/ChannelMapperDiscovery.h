#pragma once

#include "ChannelMapperBase.h"

#include "zunet/objects/SharedRecords.h"

#include <vector>

/// Mirrors the patch bay of a unit and patches it. Tables travel whole; what others patch at the same time stays.
class cChannelMapperDiscovery : public cChannelMapperBase {
public:
    /// Path is where the unit's patch bay is found.
    cChannelMapperDiscovery(const std::string &Name, const std::string &Path, const sPatchBaySize &Size);
    ~cChannelMapperDiscovery() override { Unregister(); }

    /// Any thread. For a point that there is not: an error trace and no source.
    sAudioSource GetSourceForPatch(ePatchType Type, UWORD Index) const;
    /// Any thread. Gives sources to points side by side, from Index on.
    void Patch(ePatchType Type, UWORD Index, const std::vector<sAudioSource> &Sources);

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    /// Called on the syscall thread for each point whose source the unit has changed.
    virtual void SourceChanged(ePatchType /*Type*/, UWORD /*Index*/, const sAudioSource & /*Source*/,
                               const sAudioSource & /*PriorSource*/)
    {
    }

private:
    void NewPatch(ePatchType Type, const cZuNetMessage &Message);

    std::vector<sAudioSource> mSources[NUMBER_OF_PATCH_TYPES];
    cSharedRecords mRecords{*this};
};
