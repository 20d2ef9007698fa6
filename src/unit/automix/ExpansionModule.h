#pragma once

#include "AEC16ModuleDriver.h"
#include "AECController.h"

#include "base/ZemUnitType.h"
#include "model/protocol/Identity.h"

#include <optional>

class cMeteringDriverBase;
struct sUnitHardware;

/// The unit's slot for an expansion module, and what drives the module in it. All units but the Zem-16 have the echo
/// canceller there.
class cExpansionModule {
public:
    cExpansionModule(const sUnitHardware &Hardware, nZemUnitType::eZemUnitType UnitType,
                     cNonVolatileStorageManager &Storage, cMeteringDriverBase &Meters, const sRecall &Recall);
    ~cExpansionModule();

    eExpansionModuleType GetType() const { return mDriver ? EXPANSION_MODULE_AEC : EXPANSION_MODULE_NONE; }
    void TickEvent();

private:
    cMeteringDriverBase &mMeters;
    std::optional<cAEC16ModuleDriver> mDriver;
    std::optional<cAECController> mController;
};
