#pragma once

#include "model/scenes/CustomIPMessageForPresets.h"
#include "unit/objects/UnitObject.h"

/// "Custom IP Send": holds the message for a host in the network that a scene is about to get. Recalling a scene sends
/// the scene's, if the unit is in a rack, and leaves that alone.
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
