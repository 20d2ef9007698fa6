/*
 * Joins one expander link to the unit's settings: it owns the link's manager, the object that
 * pages see, and the analogue and digital sockets. PLACES supplies the names and the gain table by
 * which the two ports differ. Digital settings flow from the sockets into the manager, while
 * digital gains and news of preamps come back through the functions given to it.
 */
#include "ExpanderPort.h"

#include "model/protocol/DigitalSockets.h"
#include "unit/dsp/CoeffLookup.h"

namespace {

/// In the order of cLinkFPGA::ePlace.
constexpr struct {
    /// As pages call it.
    const char *mInput;
    const char *mKnownEquipment;
    sObject mLink;
    sBlock mAnalogueInput;
    sBlock mDigitalInput;
    sBlock mDigitalOutput;
    cChannelMapper::eInputTable mGains;
} PLACES[] = {
    {"Tether Input", "Equipment of the Tether port", nCoilLink::OF_UNIT, nMicPre::OF_TETHER, nDigitalInput::OF_TETHER,
     nDigitalOutput::OF_TETHER, cChannelMapper::TETHER_INPUTS},
    {"I/O Port Input", "Equipment of the I/O port", nCoilLink::OF_IO_PORT, nMicPre::OF_IO_PORT,
     nDigitalInput::OF_IO_PORT, nDigitalOutput::OF_IO_PORT, cChannelMapper::IO_PORT_INPUTS},
};

} // namespace

// mKnown refers into mBlock, and the manager is given its owners, so these members must be
// declared in that order. The channel mapper is held by reference and must outlive the port.
cExpanderPort::cExpanderPort(cLinkFPGA::ePlace Place, const sParts &Parts,
                             cCoilNetObject::fNewDeviceStatus NewDeviceStatus)
    : mPlace(Place), mBlock(Parts.mStorage, PLACES[Place].mKnownEquipment), mKnown(*mBlock.Take<sKnownEquipment>()),
      mManager(Parts.mHardware, Place, mKnown.mOwners,
               {.mSetDigitalGain =
                    [&Mapper = Parts.mChannelMapper, Place](int Input, GAIN Gain) {
                        Mapper.SetInputCoefficient(PLACES[Place].mGains, UWORD(Input),
                                                   COEFF_LOOKUP.GetCoeffS4d27(Gain));
                    },
                .mHasPreamp = std::bind_front(&cExpanderPort::Equip, this)}),
      mCoilNetObject(PLACES[Place].mLink, Parts.mStorage, mManager, std::move(NewDeviceStatus))
{
    if (!mBlock.HoldsValues())
        mBlock.Keep();
    const auto &Names = PLACES[Place];
    for (UWORD Input = 0; Input < nCoilLink::SOCKETS; ++Input) {
        mAnalogueInputs.push_back(
            std::make_unique<cAnalogueInput>(Names.mAnalogueInput.Name(Input), Parts.mStorage, *this, Input));
    }
    for (int Pair = 0; Pair < nCoilLink::SOCKETS / 2; ++Pair) {
        // A socket pushes its value while it is being made, so the manager must already exist.
        // Pair is captured by value, since the loop's own variable is gone when later changes
        // come.
        mDigitalInputs.emplace_back(Names.mDigitalInput.Name(Pair), cDigitalSocket::INPUT, Parts.mStorage,
                                    [this, Pair](bool On) { mManager.Sockets().SetSRCBypass(Pair, On); });
        mDigitalOutputs.emplace_back(Names.mDigitalOutput.Name(Pair), cDigitalSocket::OUTPUT, Parts.mStorage,
                                     [this, Pair](UBYTE Rate) { mManager.Sockets().SetSampleRate(Pair, Rate); });
    }
}

void cExpanderPort::Equip(int Input, UBYTE Card)
{
    // The new card is remembered even when nothing else is done, so the next call compares with
    // it.
    const UBYTE Before = std::exchange(mKnown.mCards[Input], Card);
    // Boards of two types are one kind.
    const sExpanderCard &Type = ExpanderCardOf(Card);
    // Two codes with the same text count as one card. An unknown type has no text to go by, so any
    // change to it counts.
    const bool IsOther = Before != Card && (Type.mKind == sExpanderCard::UNKNOWN ||
                                            std::strcmp(ExpanderCardOf(Before).mText, Type.mText) != 0);
    cAnalogueInput &Preamp = *mAnalogueInputs[std::size_t(Input)];
    // An input that had no card before keeps its phantom power, as no equipment was changed for
    // another.
    if (Before == sExpanderCard::NOT_FITTED || !IsOther || !Preamp.Value(cAnalogueInput::ePhantomPower))
        return;
    Preamp.SetAndInform(cAnalogueInput::ePhantomPower, false);
    NOTIF_TRACE("%s %d has another card now, so its 48V is off", PLACES[mPlace].mInput, Input + 1);
}

void cExpanderPort::SetRecallFlags(std::span<const sIOSceneSafeRecallFilter> Filter)
{
    // Filter needs an entry for each input, as it is indexed unchecked. Inputs 6 and 7 share pair
    // 3, which ends with the flag of 7.
    for (std::size_t Input = 0; Input < mAnalogueInputs.size(); ++Input) {
        const bool &IsRecalled = Filter[Input][0];
        mAnalogueInputs[Input]->SetRecallFlag(IsRecalled);
        GetDigitalInput(UWORD(Input / 2))->SetRecallFlag(IsRecalled);
        mDigitalOutputs[Input / 2].SetRecallFlag(IsRecalled);
    }
}

cAnalogueInput *cExpanderPort::GetAnalogueInput(UWORD Input) const
{
    // Null for an input out of range, so a caller with an unchecked number must test the result.
    if (Input < mAnalogueInputs.size())
        return mAnalogueInputs[Input].get();
    ERR_TRACE("Invalid Port Number %d", Input);
    return nullptr;
}

cDigitalSocket *cExpanderPort::GetDigitalInput(UWORD Pair)
{
    if (Pair < mDigitalInputs.size())
        return &mDigitalInputs[Pair];
    ERR_TRACE("Invalid Port Number %d", Pair);
    return nullptr;
}
