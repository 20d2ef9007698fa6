#pragma once

#include "CoilTransport.h"
#include "DiscoveredCoilDevice.h"

/// What the sockets of a link are set to, whether a device has them or not, and the messages that tell a card of it.
/// Inputs are below nCoilLink::SOCKETS, pairs below half of it.
class cCoilSocketSettings {
public:
    /// What the link has to tell the port that it serves.
    struct sPort {
        /// What the unit must add to an input whose preamp has only coarse steps.
        std::function<void(int Input, GAIN Gain)> mSetDigitalGain;
        /// An input has a preamp on a card of that kind, which is about to get its settings.
        std::function<void(int Input, UBYTE CardKind)> mHasPreamp;
    };

    cCoilSocketSettings(const tCoilSlots &Slots, cCoilTransport &Transport, sPort Port);

    void SetGain(int Input, GAIN Gain);
    void SetPad(int Input, bool On);
    void SetPhPwr(int Input, bool On);
    void SetSRCBypass(int Pair, bool On);
    void SetSampleRate(int Pair, UBYTE Rate);

    /// Only an input with a preamp, and only until its digital gain is next brought up to date.
    void MuteInput(int Input);
    void UpdateDigitalGain(int Input);

    /// When a device or a card has come: other preamps need other digital gains.
    void UpdateMicPreData();
    void ConfigureNewCard(const sDiscoveredCoilDevice &Device, int Card);

private:
    using tBytes = std::vector<UBYTE>;

    struct sPreamp {
        int mdB = 0;
        bool mPad = true;
        bool mPhantomPower = false;
    };

    /// The sockets of one card.
    struct sCard {
        const sDiscoveredCoilDevice &mDevice;
        UBYTE mNumber;
        int mFirst;
        int mSockets;

        sExpanderCard::eKind Kind() const { return ExpanderCardOf(mDevice.mIOCards[mNumber]).mKind; }
        bool HasPreamps() const;
    };

    /// None when no device has the socket on a card.
    std::optional<sCard> FindInput(int Input) const;
    std::optional<sCard> FindOutput(int Output) const;

    void SendMicPreMessage(int Input);
    tBytes PackCoilMicPreMessage(const sCard &Card) const;
    tBytes PackCoilDeluxeMicPreMessage(const sCard &Card) const;
    tBytes PackDriftMicPreMessage(const sCard &Card) const;
    void AddSRCBypassMessage(int Input);
    void AddDigitalOutputSampleRateMessage(int Output);
    void AddLineOutMessage(int Output);

    const tCoilSlots &mSlots;
    cCoilTransport &mTransport;
    const sPort mPort;
    sPreamp mPreamps[nCoilLink::SOCKETS];
    bool mSRCBypass[nCoilLink::SOCKETS / 2] = {};
    UBYTE mRates[nCoilLink::SOCKETS / 2];
};
