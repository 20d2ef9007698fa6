#pragma once

#include "model/protocol/Expanders.h"
#include "model/protocol/OptionCards.h"
#include "zunet/objects/NetObject.h"

/// Tells pages which inputs of the I/O port have a preamp or a converter.
class cPortBSocketType : public cNetObject {
public:
    cPortBSocketType() : cNetObject(nSocketTypes::OBJECT.mName, nSocketTypes::OBJECT.mParameters) { }
    ~cPortBSocketType() override { Unregister(); }

    void SetInputSocketType(int Channel, eInputSocketType Type);
    /// An expander behind a Tether card has come, gone or changed its cards.
    void UpdatePortBSocketTypes(const sCoilDeviceStatus &Device);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    UBYTE mTypes[nSocketTypes::TYPE.mCount] = {};
};
