/*
 * Keeps and checks the division of mixes into zones and crossover ways, and carries it to and from
 * messages. The base class works through pointers and spans that SetMemory aims at the deriving
 * class's memory; cMixerConfiguration aims them at its own arrays. Setting and unpacking do not
 * judge whether the ways fit, which is what IsConfigValid is for.
 */
#include "MixerConfiguration.h"

#include "base/Trace.h"
#include "zunet/objects/ZuNetMessage.h"

#include <algorithm>

cMixerConfigurationBase &cMixerConfigurationBase::operator=(const cMixerConfigurationBase &Other)
{
    *mNumberOfZones = *Other.mNumberOfZones;
    // The loops run over this object's sizes and read through getters, so places that a smaller
    // Other lacks become mono or 0.
    for (std::size_t i = 0; i < mInputStereoPairs.size(); ++i)
        mInputStereoPairs[i] = Other.IsInputPairStereo(int(i));
    for (std::size_t i = 0; i < mZoneStereoPairs.size(); ++i)
        mZoneStereoPairs[i] = Other.GetZonePairFlag(int(i));
    for (std::size_t i = 0; i < mXOverWays.size(); ++i)
        mXOverWays[i] = Other.GetXOverWays(int(i));
    return *this;
}

bool cMixerConfigurationBase::operator==(const cMixerConfigurationBase &Other) const
{
    return *mNumberOfZones == *Other.mNumberOfZones && std::ranges::equal(mInputStereoPairs, Other.mInputStereoPairs) &&
           std::ranges::equal(mZoneStereoPairs, Other.mZoneStereoPairs) &&
           std::ranges::equal(mXOverWays, Other.mXOverWays);
}

bool cMixerConfigurationBase::IsConfigValid() const
{
    const int Zones = *mNumberOfZones;
    // The number of zones is tested first because first() needs that many elements.
    if (Zones > mNumberOfMixes ||
        std::ranges::any_of(mXOverWays.first(std::size_t(Zones)), [](UBYTE Ways) { return Ways > MOST_XOVER_WAYS; }))
        return false;
    // When the last zone has the flag of a pair, units count mixes for the ways of its partner all the same.
    const int OfPartner = Zones % 2 == 1 && GetZonePairFlag(Zones / 2) ? GetXOverWays(Zones - 1) : 0;
    // With 12 mixes and 4 mono zones of 2 ways, 8 ways fit exactly into the 8 mixes left.
    return NumberOfXOverMixes(Zones) + OfPartner <= mNumberOfMixes - Zones;
}

UBYTE cMixerConfigurationBase::GetMixNumberForXOver(UBYTE Zone, UBYTE Way) const
{
    // The ways of earlier zones come first: with 4 mono zones of 2 ways, way 1 of zone 2 is mix 4
    // + 4 + 1 = 9.
    return UBYTE(*mNumberOfZones + NumberOfXOverMixes(Zone) + Way);
}

void cMixerConfigurationBase::PackZones(cZuNetMessage &Message, bool AtOnce) const
{
    Message.SetValues(*mNumberOfZones, mXOverWays, mZoneStereoPairs, AtOnce);
}

void cMixerConfigurationBase::PackInputPairs(cZuNetMessage &Message) const
{
    Message.SetValues(mInputStereoPairs);
}

bool cMixerConfigurationBase::UnpackZones(const cZuNetMessage &Message, bool *AtOnce)
{
    // AtOnce is not counted, so a message that ends before it is accepted.
    const std::size_t Length = 1 + mXOverWays.size() + mZoneStereoPairs.size();
    if (Message.mLength < Length || Message.GetDataBufferUBYTE(0) > mNumberOfMixes) {
        ERR_TRACE("Invalid zone configuration, Length: %d, Mixes: %d", Message.mLength, mNumberOfMixes);
        return false;
    }
    cFieldReader Fields(Message.mData.get(), Message.mLength);
    Fields.Field(*mNumberOfZones);
    Fields.Field(mXOverWays);
    Fields.Field(mZoneStereoPairs);
    if (AtOnce) {
        *AtOnce = false;
        Fields.Field(*AtOnce);
    }
    return true;
}

bool cMixerConfigurationBase::UnpackInputPairs(const cZuNetMessage &Message)
{
    return Message.GetValues(mInputStereoPairs);
}

void cMixerConfigurationBase::SetMemory(UBYTE *NumberOfZones, bool *InputStereoPairs, bool *ZoneStereoPairs,
                                        UBYTE *XOverWays)
{
    // Only the addresses are kept, so the memory must live as long as it is used here.
    mNumberOfZones = NumberOfZones;
    mInputStereoPairs = {InputStereoPairs, std::size_t(mNumberOfInputs / 2)};
    mZoneStereoPairs = {ZoneStereoPairs, std::size_t(mNumberOfMixes / 2)};
    mXOverWays = {XOverWays, mNumberOfMixes};
}

int cMixerConfigurationBase::NumberOfXOverMixes(int NumberOfZones) const
{
    int Mixes = 0;
    for (int Zone = 0; Zone < NumberOfZones; ++Zone)
        Mixes += GetXOverWays(IsZoneStereoRight(Zone) ? Zone - 1 : Zone);
    // A right zone takes as many mixes as its left one, whatever its own value: ways 2 and 0 in a
    // stereo pair count as 4.
    return Mixes;
}

cMixerConfiguration::cMixerConfiguration(UBYTE NumberOfInputs, UBYTE NumberOfMixes)
    : cMixerConfigurationBase(NumberOfInputs, NumberOfMixes)
{
    // 256 places suffice for any UBYTE count of channels.
    SetMemory(&mZones, mInputPairs, mZonePairs, mWays);
}

// Goes through the sizes and then the values, so that the spans refer to the new object's arrays
// and not to Other's.
cMixerConfiguration::cMixerConfiguration(const cMixerConfigurationBase &Other)
    : cMixerConfiguration(Other.GetNumberOfInputs(), Other.GetNumberOfMixes())
{
    *this = Other;
}

cMixerConfiguration::cMixerConfiguration(const cMixerConfiguration &Other)
    : cMixerConfiguration(static_cast<const cMixerConfigurationBase &>(Other))
{
}

cMixerConfiguration &cMixerConfiguration::operator=(const cMixerConfigurationBase &Other)
{
    cMixerConfigurationBase::operator=(Other);
    return *this;
}

cMixerConfiguration &cMixerConfiguration::operator=(const cMixerConfiguration &Other)
{
    // The cast selects the overload above; without it this operator would call itself without end.
    return *this = static_cast<const cMixerConfigurationBase &>(Other);
}
