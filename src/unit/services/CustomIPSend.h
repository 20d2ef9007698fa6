#pragma once

#include "model/scenes/CustomIPMessageForPresets.h"
#include "unit/objects/UnitObject.h"

/// "Custom IP Send": holds a message for a host in the network; recalling a scene sends the scene's.
class cCustomIPSend : public cUnitObject {
public:
    cCustomIPSend();
    ~cCustomIPSend() override;

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    sCustomIPMessageForPresets mMessage;
};
