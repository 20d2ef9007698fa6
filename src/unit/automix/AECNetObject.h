#pragma once

#include "unit/objects/UnitSettings.h"

class cAECController;

/// The settings of one channel of the echo canceller. Those that the module's FPGAs take go to the controller's queue.
class cAECNetObject : public cUnitSettings {
public:
    cAECNetObject(cAECController &Controller, UBYTE Channel, cNonVolatileStorageManager &Storage);
    ~cAECNetObject() override { Unregister(); }

    void AddAllParametersToControllerQueue();
    /// Keeps them, too: the pages show what is in force.
    void TakeFarEndSettings(const cAECNetObject &Model);

    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    void Apply(int Setting) override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;
    void Queue(UWORD Parameter, bool Gang);

    cAECController &mController;
    const UBYTE mChannel;
};
