#pragma once

/// The port of the unit's Ethernet switch that serves the option card. A desktop has none.
class cEthernetSwitchSetup {
public:
    virtual ~cEthernetSwitchSetup() = default;
    virtual void SetPortEnabledState(bool /*Enabled*/) { }
};
