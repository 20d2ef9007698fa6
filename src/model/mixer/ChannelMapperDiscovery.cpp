/*
 * Keeps a local copy of a unit's patch tables and edits it. Tables from the unit come through
 * EntrypointMessage, where mRecords sees them first, and NewPatch then stores them and reports
 * each changed point. Patch goes the other way: it changes the local table and hands mRecords the
 * table before and after. TakeOverSources settles, point by point, what happens when somebody else
 * has patched the same table.
 */
#include "ChannelMapperDiscovery.h"

#include "base/Trace.h"
#include "zunet/objects/SystemBuilder.h"

namespace {

/// How traces call the points of each kind.
constexpr const char *POINT_NAMES[cChannelMapperBase::NUMBER_OF_PATCH_TYPES] = {
    "input channel",
    "input channel insert return 1",
    "input channel insert return 2",
    "zone insert return",
    "local output channel",
    "imx6 channel",
    "Tether Output channel",
    "IO Port channel",
    "AEC Output channel",
};

/// Whoever only takes a point from its source leaves it to another one that has got it meanwhile.
void TakeOverSources(cZuNetMessage &Table, const cZuNetMessage &Before, const cZuNetMessage &Other)
{
    constexpr int SIZE = cChannelMapperBase::BYTES_PER_SOURCE;
    // Points beyond the shortest of the three tables stay as they are in Table.
    const int End = std::min({Table.mLength, Before.mLength, Other.mLength});
    for (int Start = 0; Start + SIZE <= End; Start += SIZE) {
        UBYTE *const Source = &Table.mData[std::size_t(Start)];
        const std::span Seen(&Before.mData[std::size_t(Start)], SIZE), Present(&Other.mData[std::size_t(Start)], SIZE);
        const bool IsOnlyTaken = eAudioSourceType(*Source) == eAudioSourceType::eNoSource;
        // The present source wins where this side changed nothing, or where it only cleared a
        // point that has changed since. If a point had mixer output 3 and is cleared here while
        // another sets 5, 5 stays; if it is set to 4 here, 4 wins.
        if (std::ranges::equal(Seen, std::span(Source, SIZE)) || (IsOnlyTaken && !std::ranges::equal(Seen, Present)))
            std::ranges::copy(Present, Source);
    }
}

} // namespace

cChannelMapperDiscovery::cChannelMapperDiscovery(const std::string &Name, const std::string &Path,
                                                 const sPatchBaySize &Size)
    : cChannelMapperBase(Name, Size)
{
    for (ULONG i = 0; i < NUMBER_OF_PATCH_TYPES; ++i) {
        mSources[i].resize(NumberOfPatchPoints(ePatchType(i)));
        // The spans point into these vectors, which therefore must not be resized afterwards.
        mTables[i] = mSources[i];
        // Here i is a position in the parameter list, not a kind. The loop goes through all of
        // them, so the different order does no harm.
        const UWORD Parameter = nPatchBay::TABLE[int(i)].mId;
        mRecords.Add(Parameter, TakeOverSources);
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = Parameter,
                                              .mSourcePath = Path,
                                              .mDestinationPath = Name,
                                              .mSync = true},
                                             true);
    }
}

sAudioSource cChannelMapperDiscovery::GetSourceForPatch(ePatchType Type, UWORD Index) const
{
    // Has to come first, since Type indexes both mTables and POINT_NAMES.
    if (Type >= NUMBER_OF_PATCH_TYPES) {
        ERR_TRACE("Requested audio source for invalid patch type PatchType = %d", int(Type));
        return {};
    }
    const cPollLock Lock;
    if (Index >= mTables[Type].size()) {
        ERR_TRACE("Requested audio source for invalid %s", POINT_NAMES[Type]);
        return {};
    }
    return mTables[Type][Index];
}

void cChannelMapperDiscovery::Patch(ePatchType Type, UWORD Index, const std::vector<sAudioSource> &Sources)
{
    const cPollLock Lock;
    cZuNetMessage Before, After;
    // Taken before the copy, because only the difference to After shows which points were meant.
    Before.SetValues(mTables[Type]);
    // Index + Sources.size() must not exceed the table, as subspan requires. The local table
    // changes at once, without SourceChanged.
    std::ranges::copy(Sources, mTables[Type].subspan(Index, Sources.size()).begin());
    After.SetValues(mTables[Type]);
    mRecords.Edit(MethodOf(Type), Before, After);
}

void cChannelMapperDiscovery::EntrypointMessage(cZuNetMessage &Message)
{
    if (!mRecords.Take(Message))
        return;
    if (const auto Type = TypeOf(Message.mMethod))
        NewPatch(*Type, Message);
    else
        cNetObject::EntrypointMessage(Message);
}

void cChannelMapperDiscovery::NewPatch(ePatchType Type, const cZuNetMessage &Message)
{
    const std::span<sAudioSource> Table = mTables[Type];
    // A source takes 3 bytes, so 64 points need 192. A shorter message is dropped before any point
    // is touched; extra bytes are ignored.
    if (Message.mLength < Table.size() * FieldsSize(sAudioSource())) {
        ERR_TRACE("Short patch table, Method: %d, Length: %d", Message.mMethod, Message.mLength);
        return;
    }
    cFieldReader Fields(Message.mData.get(), Message.mLength);
    for (std::size_t i = 0; i < Table.size(); ++i) {
        const sAudioSource Prior = Table[i];
        Fields.Field(Table[i]);
        // During this call the points after i still hold their old sources.
        if (Table[i] != Prior)
            SourceChanged(Type, UWORD(i), Table[i], Prior);
    }
    // Follows the loop, so that the whole table is new by then.
    InformOtherObjects(Message);
}
