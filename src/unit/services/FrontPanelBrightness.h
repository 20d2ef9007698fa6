#pragma once

#include "unit/objects/Recall.h"
#include "unit/objects/UnitSettings.h"

/// "Unit Front Panel Brightness": that of screen, LEDs and keys. Only the Zem-32 and the Zem-16 have a front panel.
class cFrontPanelBrightness : public cUnitSettings {
public:
    cFrontPanelBrightness(cNonVolatileStorageManager &Storage, const sRecall &Recall);
    ~cFrontPanelBrightness() override;

protected:
    void Apply(int) override { }
};
