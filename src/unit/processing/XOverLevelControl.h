#pragma once

#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/XOver.h"
#include "unit/objects/UnitSettings.h"

/// The levels and polarities of a zone's crossover ways. The mixer's outputs that carry the ways follow them.
class cXOverLevelControl : public cUnitSettings {
public:
    static const sSettingsTable TABLE;

    cXOverLevelControl(const std::string &Name, UBYTE Zone, const cMixerConfigurationBase &Configuration,
                       cNonVolatileStorageManager &Storage);
    ~cXOverLevelControl() override;

    /// Lets the outputs follow that carry the ways from now on, and no others.
    void NewMixerConfiguration(const cMixerConfigurationBase &Configuration);

protected:
    void Apply(int) override { }
    bool ReadOldStatus(UBYTE Version, cFieldReader &Status, std::span<SLONG> Values) const override;

private:
    void LinkMixer(bool Remove);

    const UBYTE mZone;
    cMixerConfiguration mConfiguration;
};
