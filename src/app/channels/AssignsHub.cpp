/*
 * Brings together the sends into zones from inputs, zones and expander returns, and keeps the
 * control groups of each send from an input. Groups arrive from the unit through Receive, from an
 * edit through SetGroups, or from the left half through Fetch when a pair is split. All three go
 * through Keep, which updates mGroups and notifies; only SetGroups passes an edit on to the
 * mirror.
 */
#include "AssignsHub.h"

#include "base/Trace.h"
#include "model/protocol/MixMixer.h"

namespace {

/// The control groups of a send, which join and leave it one by one.
struct sGroupFlags {
    // One byte per group, in the order of the record, so two of these can be compared group by
    // group.
    explicit sGroupFlags(tGroups Groups = {})
    {
        for (int Group = 0; Group < nMixer::GROUPS; ++Group)
            mFlags[Group] = Groups[Group];
    }

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mFlags); }
    static void Parts(auto Part)
    {
        // Names the flags as the part in which two records may differ.
        Part([](auto &Flags) -> auto & { return Flags.mFlags; });
    }

    UBYTE mFlags[nMixer::GROUPS];
};

} // namespace

cAssignsHub::cAssignsHub(cPageContext &Context, const QQmlObjectListModelBase &Inputs,
                         const QQmlObjectListModelBase &Zones)
    : mContext(Context),
      mMixMixer("SM Mix Mixer Hub", Context.Path(nMixMixer::OBJECT.mName), nMixMixer::OBJECT.mParameters),
      mReturnMixer("SM ExpRet Mixer Hub", Context.Path(nExpanderReturnMixer::OBJECT.mName),
                   nExpanderReturnMixer::OBJECT.mParameters),
      mFromInputs(Context, *this, Context.mMixer, nMixer::SENDS,
                  {cStripBackend::eZoneInputCross, Inputs.count(), &Inputs}),
      mFromZones(Context, *this, mMixMixer, nMixMixer::SENDS, {cStripBackend::eZoneZoneCross, Zones.count(), &Zones}),
      mFromReturns(Context, *this, mReturnMixer, nExpanderReturnMixer::SENDS,
                   {cStripBackend::eZoneExpanderCross, Context.mUnit.mNumberOfExpanderReturns}),
      mMirror("SM Assigns Hub", Context.Path(nMixer::OBJECT.mName), nMixer::OBJECT.mParameters)
{
    const int NumberOfInputs = Inputs.count();
    const int NumberOfMixes = Zones.count();
    for (int Input = 0; Input < NumberOfInputs; ++Input) {
        for (int Zone = 0; Zone < NumberOfMixes; ++Zone)
            mMirror.FollowRecord<sGroupFlags>(nMixer::SEND_GROUPS[Input][Zone],
                                              [=, this](const cZuNetMessage &Flags) { Receive(Input, Zone, Flags); });
        // Taking Input - 1 as the left half fits only a right half: when input 5 leaves its pair,
        // it starts with the groups of input 4, in each zone.
        connect(&Context.mChannels.mInputs[Input], &cKnownChannel::LeftItsPair, this, [=, this] {
            for (int Zone = 0; Zone < NumberOfMixes; ++Zone)
                Fetch(Input, Zone, GroupsOf(Input - 1, Zone));
        });
    }
    for (int Zone = 0; Zone < NumberOfMixes; ++Zone) {
        // The same for zones: the right zone takes over from the zone before it, for each input.
        connect(&Context.mChannels.mZones[Zone], &cKnownChannel::LeftItsPair, this, [=, this] {
            for (int Input = 0; Input < NumberOfInputs; ++Input)
                Fetch(Input, Zone, GroupsOf(Input, Zone - 1));
        });
    }
}

bool cAssignsHub::Keep(int Input, int Zone, tGroups Groups)
{
    // Returns whether anything changed. SetGroups relies on this to send nothing for an edit
    // without effect.
    if (std::exchange(mGroups[Input][Zone], Groups) == Groups)
        return false;
    emit crosspointToGroupsChanged(Input, Zone);
    // A crosspoint that has not been made yet needs no signal and is not made for it.
    if (cCrosspoint *Crosspoint = mFromInputs.MadeCrosspoint(Input, Zone))
        emit Crosspoint->groupGainSummaryChanged();
    return true;
}

void cAssignsHub::Receive(int Input, int Zone, const cZuNetMessage &Flags)
{
    // A short record is dropped whole, leaving the groups as they were; bytes beyond the last
    // group are ignored.
    if (Flags.mLength < nMixer::GROUPS) {
        ERR_TRACE("Message too short: SM Assigns Hub, Method: 0x%X, Length: %d", Flags.mMethod, Flags.mLength);
        return;
    }
    tGroups Groups;
    for (int Group = 0; Group < nMixer::GROUPS; ++Group)
        Groups[Group] = UBYTEToBool(Flags.mData[Group]);
    // Goes to Keep and not to SetGroups, so what the unit reports is not sent back to it as an
    // edit.
    Keep(Input, Zone, Groups);
}

void cAssignsHub::SetGroups(int Input, int Zone, tGroups Groups)
{
    // Read before Keep overwrites it; the mirror needs both states to tell which groups changed.
    const tGroups Before = GroupsOf(Input, Zone);
    if (Keep(Input, Zone, Groups))
        mMirror.EditRecord(nMixer::SEND_GROUPS[Input][Zone], sGroupFlags(Before), sGroupFlags(Groups));
}

void cAssignsHub::Fetch(int Input, int Zone, tGroups OfLeftHalf)
{
    // The unit holds the same for both halves.
    Keep(Input, Zone, OfLeftHalf);
    // The left half's groups stand in until the record itself has been read again.
    mMirror.Refresh(nMixer::SEND_GROUPS[Input][Zone]);
}

// The summary depends on the groups, so a change in one concerns each send that belongs to it. All
// inputs and zones are searched, as no list of a group's members is kept.
void cAssignsHub::GroupChanged(int Group)
{
    for (int Input = 0; Input < mFromInputs.NumberOfSenders(); ++Input) {
        for (int Zone = 0; Zone < mContext.mChannels.mZones.Size(); ++Zone) {
            if (cCrosspoint *Member = GroupsOf(Input, Zone)[Group] ? mFromInputs.MadeCrosspoint(Input, Zone) : nullptr)
                emit Member->groupGainSummaryChanged();
        }
    }
}
