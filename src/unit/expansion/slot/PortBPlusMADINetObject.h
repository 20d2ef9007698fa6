#pragma once

#include "model/protocol/OptionCards.h"
#include "unit/objects/UnitSettings.h"

/// The MADI card's settings, and what its two links receive.
class cPortBPlusMADINetObject : public cUnitSettings {
public:
    /// The settings in the form in which the card takes them.
    struct sControl {
        UBYTE mLinks[nMADI::LINKS];
        UBYTE mMode;
        UBYTE mGlobal;
    };

    explicit cPortBPlusMADINetObject(cNonVolatileStorageManager &Storage);
    ~cPortBPlusMADINetObject() override { Unregister(); }

    sControl Control() const;
    /// True once after a setting has changed.
    bool TakeChange() { return std::exchange(mHasChanged, false); }
    /// Tells what differs from the link's last status word.
    void SendOutNewStatus(int Link, UWORD Status);

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void Apply(int) override { mHasChanged = true; }
    std::optional<SLONG> Accept(int Setting, SLONG Value) const override;

    bool mHasChanged = false;
    UWORD mStatus[nMADI::LINKS] = {};
};
