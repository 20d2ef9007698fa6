#pragma once

#include "unit/objects/UnitSettings.h"

/// "Delay Settings": in which units pages show delays, and the air's temperature. Recalls leave them alone.
class cDelaySettings : public cUnitSettings {
public:
    explicit cDelaySettings(cNonVolatileStorageManager &Storage);
    ~cDelaySettings() override;

protected:
    void Apply(int) override { }
};
