#pragma once

#include "model/protocol/PatchBay.h"
#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"

/// "Output Socket Polarity": a switch for each output of the unit, of the expander link and of the I/O port.
class cOutputPolarity : public cUnitObject {
public:
    static constexpr int NUMBER_OF_OUTPUTS = nOutputPolarity::ANY.mCount;

    explicit cOutputPolarity(cNonVolatileStorageManager &Storage);
    ~cOutputPolarity() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    cStoredBlock mBlock;
    bool *const mInverted;
};
