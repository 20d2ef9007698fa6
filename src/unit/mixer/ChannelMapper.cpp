/*
 * Keeps the patch bay: for each type of patch point, a table of the sources that feed it. Tables
 * from messages and from status records both pass through SetTable() to SetSource(), the one place
 * that accepts a source, refuses it, leaves the old one or puts silence in its stead. Others are
 * told afterwards, a whole table at a time. Beside the tables it keeps the keys of the side
 * chains, and the coefficients of the input gains, which are guarded by a mutex and carry a mark
 * until they are taken.
 */
#include "ChannelMapper.h"

#include "base/Trace.h"
#include "unit/dsp/CoeffLookup.h"

#include <algorithm>

namespace {

using tPatchType = cChannelMapperBase::ePatchType;

// The first byte of a record. SetStatus() refuses a record with any other version as a whole.
constexpr UBYTE STATUS_VERSION = 1;

bool IsInsertReturn(tPatchType Type)
{
    // Relies on the order of the enumeration: the insert returns must stay next to each other.
    // IsInsertSend() relies on the same for the sends.
    return Type >= tPatchType::eInputInsertReturn1 && Type <= tPatchType::eZoneInsertReturn;
}

bool IsInsertSend(const sAudioSource &Source)
{
    return Source.mSourceType >= eAudioSourceType::eInputInsertASend &&
           Source.mSourceType <= eAudioSourceType::eZoneInsertSend;
}

/// The part of a recall's scope that decides. Sends go with the returns of their inserts: one without the other leaves
/// a silent channel.
int PartOf(tPatchType Type, const sAudioSource &Now, const sAudioSource &OfScene)
{
    using tFilter = sChannelMapperSceneSafeRecallFilter;
    // For an input the type alone decides, whatever feeds it.
    if (Type == tPatchType::eInputChannel)
        return tFilter::eInputPatch;
    // Looks at both sources, so an output belongs to the inserts if it carries a send now and also
    // if the scene would give it one.
    return IsInsertReturn(Type) || IsInsertSend(Now) || IsInsertSend(OfScene) ? tFilter::eInsertPatch
                                                                              : tFilter::eOutputPatch;
}

/// -1 for what comes from no zone.
int ZoneOf(const sAudioSource &Source)
{
    switch (Source.mSourceType) {
    case eAudioSourceType::eZone:
    case eAudioSourceType::eZoneInsertSend:
        return Source.mSourceNumber;
    case eAudioSourceType::eXOverWay:
        // The zone is in the upper part of the number: 515 is zone 2, as 515 / 256 = 2, with 3
        // left for the way.
        return Source.mSourceNumber / 256;
    default:
        return -1;
    }
}

} // namespace

cChannelMapper::cChannelMapper(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                               UBYTE NumberOfMicPreamps, const sRecall &Recall, fSourceChanged SourceChanged)
    : cStoringObject(nPatchBay::OBJECT.mName, sPatchBaySize{Configuration.GetNumberOfInputs(),
                                                            Configuration.GetNumberOfMixes(), NumberOfMicPreamps}),
      mConfiguration(Configuration), mRecall(Recall), mSourceChanged(std::move(SourceChanged)),
      mBlock(Storage, 0x7104, 0x8EFB)
{
    for (std::size_t Type = 0; Type < NUMBER_OF_PATCH_TYPES; ++Type) {
        // The tables are views into the stored block, so writing a source changes what is stored.
        // They are taken in the order of the types, which fixes the layout of the block.
        const std::size_t Entries = NumberOfPatchPoints(ePatchType(Type));
        mTables[Type] = {mBlock.Take<sAudioSource>(Entries), Entries};
    }
    // A block without values is filled with default sources before anything can read it.
    if (!mBlock.HoldsValues()) {
        for (const std::span<sAudioSource> Table : mTables)
            std::fill(Table.begin(), Table.end(), sAudioSource());
        mBlock.Keep();
    }
    // The sizes stay as they are set here, and SetInputCoefficient() drops inputs beyond them.
    mInputGains[UNIT_INPUTS].resize(12);
    mInputGains[TETHER_INPUTS].resize(128);
    mInputGains[IO_PORT_INPUTS].resize(128);
}

cChannelMapper::~cChannelMapper()
{
    Unregister();
}

int cChannelMapper::WaysOf(int Zone) const
{
    // The right half of a pair goes by the crossover of the left one, the zone before it.
    return mConfiguration.GetXOverWays(mConfiguration.IsZoneStereoRight(Zone) ? Zone - 1 : Zone);
}

bool cChannelMapper::IsLeftAlone(ePatchType Type, int Index, const sAudioSource &OfScene) const
{
    // Tells whether a recall must leave this point as it is, because the crossover of a zone
    // involved differs from the scene's, or because the scene does not know the zone.
    const sAudioSource &Now = mTables[Type][std::size_t(Index)];
    const auto HasOtherWays = [this](const sAudioSource &Source) {
        if (Source.mSourceType != eAudioSourceType::eZone && Source.mSourceType != eAudioSourceType::eXOverWay)
            return false;
        const int Zone = ZoneOf(Source);
        // A zone that the scene does not cover counts as fitting here. If the scene had 3 ways and
        // the zone now has 2, its outputs stay, as the scene's ways would not match them.
        const int WaysOfScene = Zone < mRecall.Zones() ? mRecall.mWays[std::size_t(Zone)] : nXOver::ANY_WAYS;
        return WaysOfScene != nXOver::ANY_WAYS && WaysOfScene != WaysOf(Zone);
    };
    // A zone that is gone keeps no output from the others.
    const int Zone = Type == eZoneInsertReturn ? Index : ZoneOf(Now);
    // The return of a zone's insert belongs to that zone whatever feeds it; other points belong to
    // the zone they carry now. The scene's source is checked as well, so no output gets a way of a
    // crossover that is set up differently.
    return (IsZone(Zone) && (Zone >= mRecall.Zones() || HasOtherWays(Now))) || HasOtherWays(OfScene);
}

bool cChannelMapper::SetTable(ePatchType Type, cFieldReader &Reader, int Entries, bool &Changed, bool IsOfScene)
{
    bool AllAccepted = true;
    for (int Index = 0; Index < Entries; ++Index) {
        sAudioSource Source;
        // Read even when the table has no such entry, so that the reader stands at the start of
        // the next table. Of 16 entries for a table of 12, the last 4 are read and dropped.
        sAudioSource::Fields(Source, Reader);
        // With &= each entry is tried, even after one has been refused.
        if (std::size_t(Index) < mTables[Type].size())
            AllAccepted &= SetSource(Type, Index, Source, Changed, IsOfScene);
    }
    return AllAccepted;
}

// False means only that the source does not exist. A point that already has the source, or that a
// recall leaves alone, counts as accepted, but does not set Changed.
bool cChannelMapper::SetSource(ePatchType Type, int Index, sAudioSource Source, bool &Changed, bool IsOfScene)
{
    // A scene may name sources that this unit lacks. They turn into silence before the comparison,
    // so a point that is already silent does not count as changed.
    if (IsOfScene && !HasSource(Source))
        Source = {};
    const sAudioSource &Now = mTables[Type][std::size_t(Index)];
    if (Now == Source ||
        (IsOfScene && (!mRecall.mFilter.mChannelMapper[PartOf(Type, Now, Source)] || IsLeftAlone(Type, Index, Source))))
        return true;
    if (!HasSource(Source))
        return false;
    // A smaller model may have had no room for the crossover.
    if (IsOfScene && Source.mSourceType == eAudioSourceType::eXOverWay && WaysOf(ZoneOf(Source)) == 0)
        Source = {};
    // Written before the callback and the reports, so whoever they reach finds the new source in
    // the table.
    mTables[Type][std::size_t(Index)] = Source;
    Changed = true;
    if ((Type == eInputChannel || IsInsertReturn(Type)) && mSourceChanged)
        mSourceChanged(Type, UBYTE(Index));
    if (Type == eInputChannel && mMIDI) {
        // These values belong to the socket behind the input. With another socket they may all
        // differ, though no preamp has changed.
        for (const eMIDIValue Value : {eMIDIValue::ePreampGain, eMIDIValue::ePad, eMIDIValue::ePhantomPower})
            mMIDI->Report({eStripKind::eInput, Index, Value});
    }
    return true;
}

void cChannelMapper::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Found = TypeOf(Message.mMethod);
    if (!Found) {
        cStoringObject::EntrypointMessage(Message);
        return;
    }
    const ePatchType Type = *Found;
    const int Entries = int(mTables[Type].size());
    // A message must hold the whole table, as single entries can't be sent. The check comes before
    // anything is read or set.
    if (Message.mLength < Entries * BYTES_PER_SOURCE) {
        TraceShortMessage(Message);
        return;
    }
    cFieldReader Reader(Message.mData.get(), Message.mLength);
    bool Changed = false;
    // Entries that were accepted hold even if another one was refused. Only if all were accepted
    // can the message itself be passed on, since it then matches the table.
    if (SetTable(Type, Reader, Entries, Changed)) {
        InformOtherObjects(Message);
    } else {
        // The sender, too, sees what holds.
        PackTable(Type);
        InformEverybodyOf(Message.mMethod);
    }
}

void cChannelMapper::PackTable(ePatchType Type)
{
    // All tables share this one message, so it has to be sent before the next table is packed. The
    // length is set first, because the writer takes its buffer and size from it.
    mSendMessage.SetLength(UWORD(mTables[Type].size() * BYTES_PER_SOURCE));
    cFieldWriter Writer(mSendMessage.mData.get(), mSendMessage.mLength);
    for (const sAudioSource &Source : mTables[Type])
        sAudioSource::Fields(Source, Writer);
}

void cChannelMapper::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Found = TypeOf(SourceMethod);
    if (!Found) {
        cStoringObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        return;
    }
    const ePatchType Type = *Found;
    PackTable(Type);
    SendTo(ConnectionId, Handle, DestinationMethod);
}

void cChannelMapper::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION);
    // With these two sizes SetStatus() can work out how many entries each table has in a record
    // from a larger or smaller model.
    Status.FieldAs<UBYTE>(mSize.mInputs);
    Status.FieldAs<UBYTE>(mSize.mMixes);
    for (const ePatchType Type : TABLES) {
        for (const sAudioSource &Source : mTables[Type])
            sAudioSource::Fields(Source, Status);
    }
}

void cChannelMapper::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    UBYTE Version = 0, Inputs = 0, Mixes = 0;
    Reader.Field(Version);
    Reader.Field(Inputs);
    Reader.Field(Mixes);
    // Counted from the record's own sizes, not from this unit's. The number of preamps is not in
    // the record, hence the 0.
    const auto EntriesInRecord = [&](ePatchType Type) { return NumberOfPatchPoints(Type, {Inputs, Mixes, 0}); };
    // The bytes of all tables are added up before any is set, so a record that is too short
    // changes nothing.
    std::size_t Needed = 0;
    for (const ePatchType Type : TABLES)
        Needed += std::size_t(EntriesInRecord(Type) * BYTES_PER_SOURCE);
    if (Version != STATUS_VERSION || Reader.BytesLeft() < Needed) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    for (const ePatchType Type : TABLES) {
        bool Changed = false;
        // The result is not needed: a scene's source that does not exist has become silence, not a
        // refusal.
        SetTable(Type, Reader, EntriesInRecord(Type), Changed, true);
        // What a smaller model does not have is silent after its backup.
        for (int Index = EntriesInRecord(Type); !Recall && Index < int(mTables[Type].size()); ++Index)
            SetSource(Type, Index, {}, Changed, true);
        // One message for each table that has changed, after all of its entries are in place.
        if (Changed) {
            PackTable(Type);
            InformEverybodyOf(MethodOf(Type));
        }
    }
}

bool cChannelMapper::IsInsertAssigned(ePatchType Type, UBYTE Index) const
{
    // An index beyond the table counts as not assigned.
    return Index < mTables[Type].size() && mTables[Type][Index].mSourceType != eAudioSourceType::eNoSource;
}

UBYTE cChannelMapper::SpeakerOf(eAudioChannelType Type, UBYTE Channel) const
{
    const bool IsRight = (Type == INPUT_CHANNEL && mConfiguration.IsInputStereoRight(Channel)) ||
                         (Type == ZONE_CHANNEL && mConfiguration.IsZoneStereoRight(Channel));
    // IsRight counts as 1: if channel 5 is a right half, the answer is 4, its left half. All
    // others are returned as they are.
    return UBYTE(Channel - IsRight);
}

bool cChannelMapper::SetSideChainSelect(bool Second, eAudioChannelType DestinationType, UBYTE Destination,
                                        eAudioChannelType SourceType, UBYTE Source)
{
    // The first fault found is the one that is traced. Types are checked before numbers, since the
    // type decides which count the number is held against.
    const char *Fault = nullptr;
    if (SourceType != INPUT_CHANNEL && SourceType != ZONE_CHANNEL)
        Fault = "unknown source type";
    else if (SourceType == ZONE_CHANNEL && Source >= mConfiguration.GetNumberOfZones())
        Fault = "no such zone";
    else if (SourceType == INPUT_CHANNEL && Source >= mSize.mInputs)
        Fault = "no such input";
    else if (DestinationType != INPUT_CHANNEL && DestinationType != ZONE_CHANNEL)
        Fault = "unknown destination type";
    else if (DestinationType == ZONE_CHANNEL && !Second)
        Fault = "a zone has no gate";
    if (Fault) {
        ERR_TRACE("Side chain of channel %d can't listen to channel %d: %s", Destination, Source, Fault);
        return false;
    }
    // Replaces an earlier key of the same side chain. A refused request has left that key
    // untouched.
    mSideChainKeys[{Second, DestinationType, Destination}] = {SourceType, Source};
    return true;
}

std::optional<cChannelMapper::tKey> cChannelMapper::GetSideChainKey(bool Second, eAudioChannelType Type,
                                                                    UBYTE Channel) const
{
    const auto Key = mSideChainKeys.find({Second, Type, Channel});
    // Nothing means that no key was ever set; the caller has to decide what the channel then
    // listens to.
    return Key == mSideChainKeys.end() ? std::nullopt : std::optional(Key->second);
}

void cChannelMapper::SetUnitInputGain(UWORD Input, GAIN Gain)
{
    // The coefficient is looked up before the mutex is taken, which keeps the lock short.
    SetInputCoefficient(UNIT_INPUTS, Input, COEFF_LOOKUP.GetCoeffS4d27(Gain));
}

void cChannelMapper::SetInputCoefficient(eInputTable Table, UWORD Input, ULONG Coefficient)
{
    std::lock_guard Lock(mInputGainsMutex);
    // Setting the same coefficient again raises no mark, but does not clear one either. If it goes
    // from A to B and back to A before it is taken, it is still taken once, as A.
    if (Input < mInputGains[Table].size() && mInputGains[Table][Input].mCoefficient != Coefficient)
        mInputGains[Table][Input] = {Coefficient, true};
}

bool cChannelMapper::TakeChangedCoefficient(eInputTable Table, UWORD Input, ULONG &Coefficient)
{
    std::lock_guard Lock(mInputGainsMutex);
    // Input must be below the size that the constructor has given this table.
    sInputGain &Gain = mInputGains[Table][Input];
    Coefficient = Gain.mCoefficient;
    // Read and unmarked under one lock, so a change can't slip in between and be lost. Coefficient
    // is filled in even when the result is false.
    return std::exchange(Gain.mChanged, false);
}
