#pragma once

#include "zunet/objects/NetObject.h"

/// Stands where the settings of a preamp are expected and there is none: its values never change.
class cZerodBInput : public cNetObject {
public:
    static constexpr char NAME[] = "Zero dB Mic-Pre";
    /// The parameter that is always the word 0.
    static constexpr UWORD ZERO = 0x1004;

    cZerodBInput();
    ~cZerodBInput() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// Into mSendMessage; false for what is no parameter.
    bool PackValue(UWORD Parameter);
};
