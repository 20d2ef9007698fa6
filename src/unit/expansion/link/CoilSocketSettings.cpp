/*
 * Turns the settings of a link's sockets into messages for the cards that have them. A setter
 * stores its value first and then looks for the card; where there is none, the value waits until
 * ConfigureNewCard sends it. A message speaks for a whole card, so the packers also read the
 * settings of the neighbouring sockets. What a preamp can't do in its own steps goes to the port
 * as a digital gain. The slots belong to someone else and are searched afresh at each call.
 */
#include "CoilSocketSettings.h"

#include "unit/mixer/PreampGains.h"

namespace {

/// For each whole dB.
constexpr UWORD DRIFT_CODES[] = {
    0x0000, 0x0000, 0x0000, 0x0000, 0x0000, 0x0000, 0x0000, 0x1240, 0x0040, 0x0800, 0x0840, 0x1020, 0x1020,
    0x0020, 0x0820, 0x04C0, 0x0440, 0x1260, 0x0060, 0x0860, 0x0C80, 0x0C40, 0x0C20, 0x06C0, 0x0640, 0x0620,
    0x1A10, 0x0810, 0x0410, 0x0C10, 0x0610, 0x0610, 0x0850, 0x0260, 0x0C50, 0x0210, 0x0A10, 0x0A10, 0x0250,
    0x0830, 0x0630, 0x0230, 0x0230, 0x0A30, 0x0EB0, 0x0C70, 0x0270, 0x0A70, 0x0E30, 0x0E30, 0x0E70, 0x9080,
    0x8450, 0x8C30, 0x8A30, 0x8A70, 0x1228, 0x1238, 0x0478, 0x0E38, 0x82A8,
};
// Both tables are indexed by the same mdB, so a step added to one must be added to the other.
static_assert(std::size(DRIFT_CODES) == std::size(PREAMP_GAINS));

/// A Drift preamp begins at 7 dB; the two steps below are made digitally.
GAIN DriftTrimOf(int dB)
{
    // 5 dB gives a trim of -2 and 6 dB one of -1; any other step gets none.
    return dB == 5 || dB == 6 ? GainOf(dB - 7) : 0;
}

constexpr int RATE_96K = 3;
constexpr int SOCKETS_OF_SMALL_CARD = 8;

/// A Drift device doesn't say what its cards are, but each product has its own.
constexpr UBYTE FIRST_DRIFT_KIND = 0xE0;

} // namespace

cCoilSocketSettings::cCoilSocketSettings(const tCoilSlots &Slots, cCoilTransport &Transport, sPort Port)
    : mSlots(Slots), mTransport(Transport), mPort(std::move(Port))
{
    // The header gives mRates no values, so without this the first rate message would be made from
    // indeterminate ones.
    std::ranges::fill(mRates, RATE_96K);
}

bool cCoilSocketSettings::sCard::HasPreamps() const
{
    // Only a modular device is judged by the card in question; for any other the product alone
    // decides.
    if (mDevice.Product().Is(sSoundbayProduct::MODULAR))
        return Kind() == sExpanderCard::MIC_IN || Kind() == sExpanderCard::DELUXE_MIC_IN;
    return mDevice.Product().Is(sSoundbayProduct::PREAMPS);
}

std::optional<cCoilSocketSettings::sCard> cCoilSocketSettings::FindInput(int Input) const
{
    // The first slot that matches wins, so where two devices claim a number, the one in the
    // earlier slot has it.
    const auto Device =
        std::ranges::find_if(mSlots, [&](const auto &Slot) { return Slot.IsInUse() && HoldsInput(Slot, Input); });
    if (Device == mSlots.end())
        return {};
    // With a first port of 16 and eight inputs per card, card 1 begins at input 24. The result
    // refers to the slot itself, so it is meant for use at once and not for keeping.
    const int Card = CardOfInput(*Device, Input), Sockets = Device->Product().InputsPerCard();
    return sCard{*Device, UBYTE(Card), Device->mFirstInputPort + Card * Sockets, Sockets};
}

std::optional<cCoilSocketSettings::sCard> cCoilSocketSettings::FindOutput(int Output) const
{
    const auto Device =
        std::ranges::find_if(mSlots, [&](const auto &Slot) { return Slot.IsInUse() && HoldsOutput(Slot, Output); });
    if (Device == mSlots.end())
        return {};
    const int Card = CardOfOutput(*Device, Output), Sockets = Device->Product().OutputsPerCard();
    return sCard{*Device, UBYTE(Card), Device->mFirstOutputPort + Card * Sockets, Sockets};
}

void cCoilSocketSettings::SetGain(int Input, GAIN Gain)
{
    // The step must be stored first, because both calls below read it back from mPreamps.
    mPreamps[Input].mdB = PreampStepOf(Gain);
    UpdateDigitalGain(Input);
    SendMicPreMessage(Input);
}

void cCoilSocketSettings::SetPad(int Input, bool On)
{
    mPreamps[Input].mPad = On;
    SendMicPreMessage(Input);
}

void cCoilSocketSettings::SetPhPwr(int Input, bool On)
{
    mPreamps[Input].mPhantomPower = On;
    SendMicPreMessage(Input);
}

void cCoilSocketSettings::SetSRCBypass(int Pair, bool On)
{
    mSRCBypass[Pair] = On;
    // The first socket stands for its pair: pair 5 becomes input 10, which leads to the card.
    AddSRCBypassMessage(2 * Pair);
}

void cCoilSocketSettings::SetSampleRate(int Pair, UBYTE Rate)
{
    mRates[Pair] = Rate;
    AddDigitalOutputSampleRateMessage(2 * Pair);
}

void cCoilSocketSettings::MuteInput(int Input)
{
    if (const auto Card = FindInput(Input); Card && Card->HasPreamps())
        mPort.mSetDigitalGain(Input, GAIN_OFF);
}

void cCoilSocketSettings::UpdateMicPreData()
{
    for (int Input = 0; Input < nCoilLink::SOCKETS; ++Input)
        UpdateDigitalGain(Input);
}

void cCoilSocketSettings::UpdateDigitalGain(int Input)
{
    const auto Card = FindInput(Input);
    if (!Card)
        return;
    // An input that needs no help must not keep that of the card which was there before.
    const int dB = mPreamps[Input].mdB;
    // A deluxe preamp is told each single dB in its own message, so it needs no trim. The others
    // index the tables with the stored step.
    if (!Card->HasPreamps() || Card->Kind() == sExpanderCard::DELUXE_MIC_IN)
        mPort.mSetDigitalGain(Input, 0);
    else
        mPort.mSetDigitalGain(Input, Card->mDevice.IsDrift() ? DriftTrimOf(dB) : PREAMP_GAINS[dB].mTrim);
}

// Device must be the entry of mSlots and not a copy, since the preamp case compares addresses to
// learn whether the input is really this device's.
void cCoilSocketSettings::ConfigureNewCard(const sDiscoveredCoilDevice &Device, int Card)
{
    const sExpanderCard &Type = ExpanderCardOf(Device.mIOCards[Card]);
    const int Input = Device.mFirstInputPort + Card * Type.mSockets;
    const int Output = Device.mFirstOutputPort + Card * Type.mSockets;
    switch (Type.mKind) {
    case sExpanderCard::UNKNOWN:
        ERR_TRACE("Unknown Card Type %d ", Device.mIOCards[Card]);
        break;
    case sExpanderCard::NO_SETTINGS:
        break;
    case sExpanderCard::MIC_IN:
    case sExpanderCard::DELUXE_MIC_IN:
        // The numbers may be those of sockets of the device in front.
        if (const auto Owner = FindInput(Input); !Owner || &Owner->mDevice != &Device)
            break;
        // The port hears of the preamps before their settings are packed, so that what it changes
        // for another kind of card is in time for the message. A Drift device of product type 2 is
        // reported as 0xE2.
        for (int Socket = 0; Socket < Type.mSockets; ++Socket)
            mPort.mHasPreamp(Input + Socket,
                             Device.IsDrift() ? UBYTE(FIRST_DRIFT_KIND + Device.mProductType) : Type.mCode);
        SendMicPreMessage(Input);
        break;
    case sExpanderCard::DIGITAL_IN:
        AddSRCBypassMessage(Input);
        break;
    case sExpanderCard::LINE_OUT:
        AddLineOutMessage(Output);
        break;
    case sExpanderCard::DIGITAL_OUT:
        AddDigitalOutputSampleRateMessage(Output);
        break;
    }
}

void cCoilSocketSettings::SendMicPreMessage(int Input)
{
    const auto Card = FindInput(Input);
    if (!Card || !Card->HasPreamps())
        return;
    const UBYTE Slot = Card->mDevice.mSlot;
    // Drift is asked first, because such a device doesn't say what its cards are and Kind() can't
    // choose its format.
    if (Card->mDevice.IsDrift())
        mTransport.AddMessageToQueue({nCoilMessage::DRIFT_MIC_PRE, Slot, PackDriftMicPreMessage(*Card)});
    else if (Card->Kind() == sExpanderCard::DELUXE_MIC_IN)
        mTransport.AddMessageToQueue({nCoilMessage::DELUXE_MIC_PRE, Slot, PackCoilDeluxeMicPreMessage(*Card)});
    else
        mTransport.AddMessageToQueue({nCoilMessage::MIC_PRE, Slot, PackCoilMicPreMessage(*Card)});
}

/// The bytes pass through the card's shift registers, so they stand as its chips do.
cCoilSocketSettings::tBytes cCoilSocketSettings::PackCoilMicPreMessage(const sCard &Card) const
{
    const sPreamp *const Preamps = &mPreamps[Card.mFirst];
    const auto Code = [&](int Socket) { return PREAMP_GAINS[Preamps[Socket].mdB].mCode; };
    // Two bits for each socket, phantom power below pad, the first one named in the lowest bits.
    // Switches(4, 5, 6, 7) with phantom power on 4 and the pad on 5 alone gives 1 | 2 << 2, which
    // is 9.
    const auto Switches = [&](auto... Sockets) {
        int Bits = 0, Shift = 0;
        for (const int Socket : {Sockets...}) {
            Bits |= (Preamps[Socket].mPhantomPower | Preamps[Socket].mPad << 1) << Shift;
            Shift += 2;
        }
        return UBYTE(Bits);
    };

    tBytes Bytes = {Card.mNumber};
    if (Card.mSockets == SOCKETS_OF_SMALL_CARD) {
        Bytes.insert(Bytes.end(), {Code(7), Code(6), Switches(4, 5, 6, 7)});
    } else {
        // Any card that isn't small is packed as one of twelve sockets. The zeros after a pair
        // only fill the byte.
        Bytes.insert(Bytes.end(), {Switches(10, 11, 0, 0), Code(11), Code(10), Code(9), Code(8), Switches(6, 7, 8, 9),
                                   Code(7), Code(6), Switches(4, 5, 0, 0)});
    }
    Bytes.insert(Bytes.end(), {Code(5), Code(4), Code(3), Code(2), Switches(0, 1, 2, 3), Code(1), Code(0)});
    return Bytes;
}

/// Steps of 3 dB, and the rest beside the switches.
cCoilSocketSettings::tBytes cCoilSocketSettings::PackCoilDeluxeMicPreMessage(const sCard &Card) const
{
    tBytes Bytes = {Card.mNumber};
    for (int Socket = SOCKETS_OF_SMALL_CARD - 1; Socket >= 0; --Socket) {
        // The last socket goes first. 20 dB becomes 6 steps and a rest of 2, which is sent as 3 -
        // 2 = 1; with phantom power on and no pad the second byte is 0x39.
        const sPreamp &Preamp = mPreamps[Card.mFirst + Socket];
        Bytes.push_back(UBYTE(Preamp.mdB / 3));
        Bytes.push_back(UBYTE(0x30 | Preamp.mPhantomPower << 3 | Preamp.mPad << 2 | (3 - Preamp.mdB % 3)));
    }
    return Bytes;
}

cCoilSocketSettings::tBytes cCoilSocketSettings::PackDriftMicPreMessage(const sCard &Card) const
{
    // The card number counts on from the device's first card, not from 0 as in the Coil messages.
    tBytes Bytes = {UBYTE(Card.mDevice.mFirstDriftCard + Card.mNumber)};
    for (int Socket = SOCKETS_OF_SMALL_CARD - 1; Socket >= 0; --Socket) {
        const sPreamp &Preamp = mPreamps[Card.mFirst + Socket];
        // The codes leave bits 1 and 2 clear for the switches. At 10 dB, 0x0840 with pad and
        // phantom power becomes 0x0846, sent as 0x08 and then 0x46.
        const int Word = DRIFT_CODES[Preamp.mdB] | Preamp.mPad << 2 | Preamp.mPhantomPower << 1;
        Bytes.insert(Bytes.end(), {UBYTE(Word >> 8), UBYTE(Word)});
    }
    return Bytes;
}

void cCoilSocketSettings::AddSRCBypassMessage(int Input)
{
    const auto Card = FindInput(Input);
    if (!Card)
        return;
    int Bits = 0;
    // Bit 0 is the card's own first pair: on a card that begins at input 8, a bypass of pair 5
    // alone gives 2.
    for (int Pair = 0; Pair < Card->mSockets / 2; ++Pair)
        Bits |= mSRCBypass[Card->mFirst / 2 + Pair] << Pair;
    mTransport.AddMessageToQueue(
        {nCoilMessage::SRC_BYPASS, Card->mDevice.mSlot, {Card->mNumber, UBYTE(Bits), 0, 0, 0}});
}

void cCoilSocketSettings::AddDigitalOutputSampleRateMessage(int Output)
{
    const auto Card = FindOutput(Output);
    if (!Card)
        return;
    const auto Rate = [&](int Pair) { return mRates[Card->mFirst / 2 + Pair]; };
    // Codes run against the rates: 3 becomes 0, 2 becomes 1 and 0 becomes 3. A rate above 3 is
    // held at 0, as a negative shift below would be undefined.
    const auto Code = [&](int Pair) { return std::max(RATE_96K - Rate(Pair), 0); };
    // Two pairs share a byte, the later one in the upper half: codes 0 and 1 give 0x20 | 0x01.
    const auto OneHot = [&](int Pair) { return UBYTE(0x10 << Code(Pair + 1) | 1 << Code(Pair)); };
    ULONG Codes = 0, FullRates = 0;
    for (int Pair = 0; Pair < Card->mSockets / 2; ++Pair) {
        Codes |= ULONG(Code(Pair)) << 2 * Pair;
        FullRates |= ULONG(Rate(Pair) == RATE_96K) << Pair;
    }
    mTransport.AddMessageToQueue({nCoilMessage::OUTPUT_RATE,
                                  Card->mDevice.mSlot,
                                  {Card->mNumber, UBYTE(Codes), OneHot(2), OneHot(0), UBYTE(FullRates)}});
}

void cCoilSocketSettings::AddLineOutMessage(int Output)
{
    if (const auto Card = FindOutput(Output))
        mTransport.AddMessageToQueue({nCoilMessage::LINE_OUT, Card->mDevice.mSlot, {Card->mNumber}});
}
