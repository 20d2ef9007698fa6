#pragma once

#include "BridgingSwitch.h"
#include "PortBSocketType.h"

#include <optional>

/// The Dante card's remote preamps, linked both ways with the I/O port's preamp objects, and its version.
class cPortBPlusDanteNetObject : public cBridgingSwitch<nDante::BRIDGING> {
public:
    struct sPreamp {
        UBYTE mChannel;
        /// As the parameter carries it.
        UWORD mGain = nDante::GAIN.mFirst.AsWord().mDefault;
        /// Pad and phantom power, as the card carries them.
        UBYTE mFlags = 0;

        bool operator==(const sPreamp &) const = default;

        static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mChannel, Record.mGain, Record.mFlags); }
    };

    cPortBPlusDanteNetObject(cNonVolatileStorageManager &Storage, cEthernetSwitchSetup &Switch,
                             cPortBSocketType &SocketTypes, int Preamps);
    ~cPortBPlusDanteNetObject() override { Unregister(); }

    /// The lowest that the card has not been told of. Asked once a tick.
    std::optional<sPreamp> TakeChangedPreamp();
    /// A whole message from the card. One that is too short for its command changes nothing.
    void Received(std::span<const UBYTE> Message);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    /// The card's reports cross with edits. While one is on its way and for a while after it, only the last report
    /// counts, and when that still differs, the card is told once more.
    struct sEdit {
        bool mIsToSend = false;
        bool mIsRepeated = false;
        int mTicksToSettle = 0;
        std::optional<sPreamp> mReport = {};
    };

    void MixPreRxed(cFieldReader &Payload);
    void Settle(UBYTE Channel);
    void Adopt(const sPreamp &New);
    void ChannelStatusRxed(cFieldReader &Payload);
    void VersionRecieved(cFieldReader &Payload);
    void PackVersion();

    cPortBSocketType &mSocketTypes;
    sPreamp mPreamps[nDante::PREAMPS];
    sEdit mEdits[nDante::PREAMPS];
    std::string mVersion = "Version Unknown";
};
