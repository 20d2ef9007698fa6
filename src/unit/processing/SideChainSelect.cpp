/*
 * Chooses what the detector of a dynamics processor listens to and keeps the choice as one word,
 * with the channel in the low byte and its type above. Accept turns a wanted source into one that
 * may be used: it asks the channel mapper for another channel or falls back to the default. Apply
 * then sends the DSP two flags, whether the channel is one of a stereo pair and whether it keys
 * itself. RefreshSource passes the present source through Accept again.
 */
#include "SideChainSelect.h"

namespace {

enum eSetting { eSource };
/// Its two bytes are kept as one word.
constexpr sUnitSetting SETTINGS[] = {Setting(sWordParameter{nSideChain::SOURCE.mId})};

} // namespace

const sSettingsTable cSideChainSelect::TABLE = {.mSettings = SETTINGS,
                                                .mSentinelBegin = 275,
                                                .mSentinelEnd = 5168,
                                                .mVersionTrace = "Side chain select version mismatch: %d"};

cSideChainSelect::cSideChainSelect(const std::string &Name, cSideChainSelectDriver &Driver,
                                   cChannelMapper &ChannelMapper, const sSideChainPlace &Place, bool Stereo,
                                   cNonVolatileStorageManager &Storage, bool LoadDefaults)
    : cUnitSettings(Name, TABLE, Storage), mDriver(Driver), mChannelMapper(ChannelMapper), mPlace(Place),
      mStereo(Stereo)
{
    // Comes after the members are set, as Accept, DefaultOf and Apply read them.
    Start(LoadDefaults);
}

cSideChainSelect::~cSideChainSelect()
{
    Unregister();
}

void cSideChainSelect::SetStereo(bool Stereo)
{
    if (Stereo == mStereo)
        return;
    // Asked before mStereo changes, because the answer depends on it: channel 5 of a pair listens
    // to 4, which counts as its own source only while mStereo is set.
    const bool SelfKeyed = IsSelfKeyed(Value(eSource));
    mStereo = Stereo;
    // Accept returns a value on every path, so it can be dereferenced.
    SetAndInform(eSource, SelfKeyed ? DefaultOf(eSource) : *Accept(eSource, Value(eSource)));
}

void cSideChainSelect::RefreshSource()
{
    const SLONG Source = *Accept(eSource, Value(eSource));
    if (Source != Value(eSource))
        SetAndInform(eSource, Source);
}

SLONG cSideChainSelect::DefaultOf(int) const
{
    // Clearing the lowest bit gives the left channel: 4 and 5 both become 4.
    return SourceOf(mPlace.mType, mStereo ? mPlace.mChannel & ~1 : mPlace.mChannel);
}

bool cSideChainSelect::IsSelfKeyed(SLONG Source) const
{
    return Source == SourceOf(mPlace.mType, mPlace.mChannel) || Source == DefaultOf(eSource);
}

std::optional<SLONG> cSideChainSelect::Accept(int, SLONG Wanted) const
{
    // Of a pair, the left half is the key.
    const auto Type = eAudioChannelType(Wanted >> 8);
    const SLONG Source = SourceOf(Type, mChannelMapper.SpeakerOf(Type, UBYTE(Wanted)));
    // A crossover way listens to itself, also when it comes from another mix.
    const bool IsWay = mPlace.mType == ZONE_CHANNEL && !mChannelMapper.IsZone(mPlace.mChannel);
    if (IsWay && Source >> 8 == ZONE_CHANNEL && !mChannelMapper.IsZone(Source & 0xFF))
        return DefaultOf(eSource);
    // A self-keyed source does not reach the mapper; for another one, the mapper's refusal leads
    // to the default.
    if (IsSelfKeyed(Source) || mChannelMapper.SetSideChainSelect(mPlace.mSecond, mPlace.mType, mPlace.mChannel,
                                                                 eAudioChannelType(Source >> 8), UBYTE(Source)))
        return Source;
    return DefaultOf(eSource);
}

void cSideChainSelect::GetStatus(cFieldWriter &Status) const
{
    // The pair may be parted when it is recalled: the right half listens to itself then, not to the left one.
    const SLONG Source = Value(eSource);
    Status.Field(TABLE.mStatusVersion);
    // For channel 5 of a pair, source 4 is written as 5.
    WriteParameter(Status, FORM_WORD, IsSelfKeyed(Source) ? SourceOf(mPlace.mType, mPlace.mChannel) : Source);
}

void cSideChainSelect::Apply(int)
{
    mDriver.SetSource(mPlace, mStereo, IsSelfKeyed(Value(eSource)));
}

cSideChainSelectDriver::cSideChainSelectDriver(const std::string &Name, cChannelMapper &ChannelMapper,
                                               const sSideChainPlace &Place, bool Stereo,
                                               cNonVolatileStorageManager &Storage, cFPGAAudioProc &Processor,
                                               bool LoadDefaults)
    : mProcessor(Processor)
{
    // mProcessor is set by now, as the new object may call SetSource while it starts.
    CreateAudioObject<cSideChainSelect>(Name, *this, ChannelMapper, Place, Stereo, Storage, LoadDefaults);
}

void cSideChainSelectDriver::SetSource(const sSideChainPlace &Place, bool Stereo, bool SelfKeyed)
{
    mProcessor.SetFlagMemory(Place.mChannel, Place.mSelfKeyedFlag, SelfKeyed);
    mProcessor.SetFlagMemory(Place.mChannel, Place.mStereoFlag, Stereo);
}
