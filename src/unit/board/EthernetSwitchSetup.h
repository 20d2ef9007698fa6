#pragma once

/// The unit's network switch; a desktop has none.
class cEthernetSwitchSetup {
public:
    void SetPortEnabledState(bool) { }
};
