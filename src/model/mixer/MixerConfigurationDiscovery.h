#pragma once

#include "MixerConfiguration.h"

#include "zunet/objects/NetObject.h"

/// Mirrors the mixer configuration of a unit.
class cMixerConfigurationDiscovery : public cNetObject, public cMixerConfiguration {
public:
    /// The unit path is the unit's name, or empty for the unit of this process.
    cMixerConfigurationDiscovery(const std::string &UnitPath, const std::string &Name, UBYTE NumberOfInputs,
                                 UBYTE NumberOfMixes);
    ~cMixerConfigurationDiscovery() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;

protected:
    /// Sends the unit the data of mSendMessage, at once or when the parameter's link is made. Under the poll lock.
    void AskFor(UWORD Parameter);

    /// Called on the syscall thread after the new values have been stored.
    virtual void ZoneCountChanged(UBYTE /*Old*/, UBYTE /*New*/) { }
    virtual void InputStereoPairChanged(UBYTE /*Pair*/) { }
    virtual void ZoneStereoPairChanged(UBYTE /*Pair*/) { }
    virtual void XOverWaysChanged() { }
};
