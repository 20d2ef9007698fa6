#pragma once

#include "SoftLEDControl.h"
#include "SoftSwitchControl.h"

class cFrontPanel;

/// What soft controls know of the surface whose keys they serve.
struct sSurface {
    const cMixerConfigurationBase &mConfiguration;
    /// The surface's own object, when that has layers.
    std::string mLayerOwner = {};
    cFrontPanel *mPanel = nullptr;
    /// Sound presses its keys.
    bool mIsSensor = false;
};

/// A setting as the unit keeps it: the factory of the objects that carry it out.
class cUnitSoftControlSetting : public cSoftControlSetting {
public:
    /// Null when the function does nothing on this surface, or names something that the unit does not have.
    std::unique_ptr<cSoftSwitchControl> CreateSoftControl(const cSoftSwitchControl::sIdentity &Identity,
                                                          const sSurface &Surface) const;
    /// Null, with a trace, for a function that no LED can have. PagingSwitch names the press object of the same key,
    /// when that is one for paging.
    std::unique_ptr<cSoftLEDControl> CreateSoftLED(const cSoftLEDControl::sIdentity &Identity, const sSurface &Surface,
                                                   const std::string &PagingSwitch = {}) const;

    /// Whether the unit and the surface have the channels, scene or layers that the setting names.
    bool ValidateSoftControl(const sSurface &Surface) const;
};
