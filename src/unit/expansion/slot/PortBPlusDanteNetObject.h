#pragma once

#include "BridgingSwitch.h"
#include "PortBSocketType.h"

#include <bitset>

/// The Dante card's remote preamps, linked both ways with the I/O port's preamp objects, and its version.
class cPortBPlusDanteNetObject : public cBridgingSwitch<nDante::BRIDGING> {
public:
    struct sPreamp {
        UBYTE mChannel;
        /// As the parameter carries it.
        UWORD mGain = nDante::GAIN.mFirst.AsWord().mDefault;
        /// Pad and phantom power, as the card carries them.
        UBYTE mFlags = 0;

        static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mChannel, Record.mGain, Record.mFlags); }
    };

    cPortBPlusDanteNetObject(cNonVolatileStorageManager &Storage, cEthernetSwitchSetup &Switch,
                             cPortBSocketType &SocketTypes, int Preamps);
    ~cPortBPlusDanteNetObject() override { Unregister(); }

    /// The lowest that the card has not been told of.
    std::optional<sPreamp> TakeChangedPreamp();
    /// A whole message from the card. One that is too short for its command changes nothing.
    void Received(std::span<const UBYTE> Message);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void MixPreRxed(cFieldReader &Payload);
    void ChannelStatusRxed(cFieldReader &Payload);
    void VersionRecieved(cFieldReader &Payload);
    void PackVersion();

    cPortBSocketType &mSocketTypes;
    sPreamp mPreamps[nDante::PREAMPS];
    std::bitset<nDante::PREAMPS> mChanged;
    std::string mVersion = "Version Unknown";
};
