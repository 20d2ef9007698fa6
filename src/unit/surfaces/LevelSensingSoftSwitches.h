#pragma once

#include "SoftControlManager.h"

/// "level Sensing Soft Switch Manager": ten keys that are down while there is sound at a meter.
class cLevelSensingSoftSwitches : public cSoftControlManager {
public:
    explicit cLevelSensingSoftSwitches(const sUnit &Unit);
};
