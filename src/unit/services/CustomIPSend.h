#pragma once

#include "model/scenes/CustomIPMessageForPresets.h"
#include "unit/objects/UnitObject.h"

/// "Custom IP Send": holds a message for a host in the network; recalling a scene sends the scene's, if the unit is in
/// a rack.
class cCustomIPSend : public cUnitObject {
public:
    explicit cCustomIPSend(bool IsInRack = true);
    ~cCustomIPSend() override;

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    const bool mIsInRack;
    sCustomIPMessageForPresets mMessage;
};
