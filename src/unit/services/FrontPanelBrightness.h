#pragma once

#include "unit/objects/UnitSettings.h"

/// "Unit Front Panel Brightness": that of screen, LEDs and keys. Only the Zem-32 and the Zem-16 have a front panel.
class cFrontPanelBrightness : public cUnitSettings {
public:
    explicit cFrontPanelBrightness(cNonVolatileStorageManager &Storage);
    ~cFrontPanelBrightness() override;

protected:
    void Apply(int) override { }
};
