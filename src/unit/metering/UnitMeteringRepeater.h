#pragma once

#include "model/mixer/MeteringRepeaterBase.h"
#include "unit/objects/StoredBlock.h"

/// "Metering Repeater": each of the unit's meters as a parameter of its own, with ballistics that survive a restart.
/// It tells nothing before CreateAssignments has linked it with "Metering Sources".
class cUnitMeteringRepeater : public cMeteringRepeaterBase {
public:
    cUnitMeteringRepeater(const std::string &Name, cNonVolatileStorageManager &Storage, UBYTE NumberOfInputs,
                          UBYTE NumberOfZones);
    ~cUnitMeteringRepeater() override { Unregister(); }

private:
    cStoredBlock mBlock;
};
