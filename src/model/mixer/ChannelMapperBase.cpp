/*
 * Works out from the sizes of a unit which patch points and sources exist, and translates between
 * kinds of point and the methods that carry their tables. Counts come from mSize where they depend
 * on the model, otherwise from the constants below. HasSource builds on NumberOfSources, so a new
 * kind of source needs its case there.
 */
#include "ChannelMapperBase.h"

#include "MixerConfiguration.h"

#include "model/protocol/SignalGenerator.h"

namespace {

constexpr int PLAYBACK_CHANNELS = 4;
constexpr int LINK_CHANNELS = nOutputPolarity::TETHER.mCount;
constexpr int MODULE_CHANNELS = 256;
constexpr int NUMBERS_PER_CROSSOVER = 256;

} // namespace

sAudioSource cChannelMapperBase::GetInputChannelSource(UBYTE Channel) const
{
    // Still an empty span until a derived class sets it, which then gives no source.
    const std::span<sAudioSource> Inputs = mTables[eInputChannel];
    return Channel < Inputs.size() ? Inputs[Channel] : sAudioSource();
}

UWORD cChannelMapperBase::MethodOf(ePatchType Type)
{
    // The position in TABLES is the index of the parameter, and it is not the enum value:
    // eTetherOutput is 6 but stands at position 7. Type has to be one that TABLES lists.
    return nPatchBay::TABLE[int(std::ranges::find(TABLES, Type) - TABLES)].mId;
}

std::optional<cChannelMapperBase::ePatchType> cChannelMapperBase::TypeOf(UWORD Method)
{
    if (const auto Table = nPatchBay::TABLE.IndexOf(Method))
        return TABLES[*Table];
    return {};
}

UWORD cChannelMapperBase::NumberOfPatchPoints(ePatchType Type, const sPatchBaySize &Size)
{
    switch (Type) {
    case eInputChannel:
    case eInputInsertReturn1:
    case eInputInsertReturn2:
        return UWORD(Size.mInputs);
    case eZoneInsertReturn:
        return UWORD(Size.mMixes);
    case eLocalOutput:
        return nOutputPolarity::LOCAL.mCount;
    case eiMX6Input:
        return PLAYBACK_CHANNELS;
    case eTetherOutput:
    case eIOPortOutput:
        return LINK_CHANNELS;
    case eExpansionModuleInput:
        return MODULE_CHANNELS;
    default:
        return 0;
    }
}

int cChannelMapperBase::NumberOfSources(eAudioSourceType Type) const
{
    using enum eAudioSourceType;
    switch (Type) {
    case eLocalInput:
        return mSize.mMicPreamps;
    case eNoSource:
        return 1;
    case eMixerOutput:
    case eZone:
    case eZoneInsertSend:
        return mSize.mMixes;
    case eInputDirectOutput:
    case eInputInsertASend:
    case eInputInsertBSend:
        return mSize.mInputs;
    case ePlayback:
        return PLAYBACK_CHANNELS;
    case eSignalGenerator:
        return nSignalGenerator::COUNT;
    case eEchoCanceller:
        return HasEchoCanceller() ? MODULE_CHANNELS : 0;
    case eIOPortInput:
        return LINK_CHANNELS;
    case eTetherInput:
        return HasTether() ? LINK_CHANNELS : 0;
    case eXOverWay:
        // The end of the number range, not a count of ways: 3 mixes give 768.
        return mSize.mMixes * NUMBERS_PER_CROSSOVER;
    case eMonitorOutput:
        return 2;
    }
    // Reached by kinds that the enum doesn't know, which a unit may send.
    return 0;
}

bool cChannelMapperBase::HasSource(const sAudioSource &Source) const
{
    // 261 is way 5 of zone 1, as 261 % 256 = 5; it exists only if MOST_XOVER_WAYS is above 5.
    const bool InGap = Source.mSourceType == eAudioSourceType::eXOverWay &&
                       Source.mSourceNumber % NUMBERS_PER_CROSSOVER >= cMixerConfigurationBase::MOST_XOVER_WAYS;
    return Source.mSourceNumber < NumberOfSources(Source.mSourceType) && !InGap;
}
