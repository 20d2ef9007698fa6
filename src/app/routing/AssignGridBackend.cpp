/*
 * Shows six kinds of assignment in one grid, with mMode choosing the kind. Rows, Columns and Look
 * read the mode to fill the grid, and Set writes to the sends, the membership switches or the
 * group bits of a crosspoint. Set redraws nothing itself: the change signals connected in the
 * constructor lead to Changed, which looks at that one cell again. With all groups combined a
 * gesture opens a picker instead, and mPicked carries its crosspoints from CreatePicker to
 * gridItemsChosen.
 */
#include "AssignGridBackend.h"

#include "app/context/GridHeaders.h"
#include "app/context/PickerKit.h"

#include <bit>

cAssignGridBackend::cAssignGridBackend(cPageContext &Context, cAssignsHub &Assigns)
    : cChannelGrid(Context), mAssigns(Assigns)
{
    // The mode is compared when a signal arrives, not when it is connected. The same two numbers
    // mean different things in different modes: a change from input 2 to zone 3 must not redraw
    // the cell of zone 2 to zone 3.
    const auto In = [this](eMode Mode) {
        return [this, Mode](int From, int To) {
            if (mMode == Mode)
                Changed(From, To);
        };
    };
    connect(&Assigns.mFromInputs, &cSends::Switched, this, In(eInputToZone));
    connect(&Assigns.mFromZones, &cSends::Switched, this, In(eZoneToZone));
    connect(&Assigns.mFromReturns, &cSends::Switched, this, In(eExpanderToZone));
    connect(&Assigns, &cAssignsHub::crosspointToGroupsChanged, this, In(eCrosspointGroup));
    for (const eMode Mode : {eInputToGroup, eZoneToGroup}) {
        const int Channels = (Mode == eInputToGroup ? Context.mChannels.mInputs : Context.mChannels.mZones).Size();
        for (int Channel = 0; Channel < Channels; ++Channel) {
            for (int Group = 0; Group < nMixer::GROUPS; ++Group)
                connect(&Membership(Mode, Channel, Group), &cParamHubDriver::valueChanged, this,
                        [=] { In(Mode)(Channel, Group); });
        }
    }
    Context.mShown.assignGrid = this;
}

// Runs even if the mode stays the same, as gridItemChosen relies on it to show another group. The
// mode is set before Refresh because whatever fills the grid reads it.
void cAssignGridBackend::SetMode(eMode Mode)
{
    mMode = Mode;
    Refresh();
    emit modeChanged();
}

cSends *cAssignGridBackend::Sends() const
{
    switch (mMode) {
    case eInputToZone:
        return &mAssigns.mFromInputs;
    case eZoneToZone:
        return &mAssigns.mFromZones;
    case eExpanderToZone:
        return &mAssigns.mFromReturns;
    default:
        return nullptr;
    }
}

// Every mode but eInputToGroup gets the zone table, so callers must rule out the crosspoint and
// sends modes first.
cParamHubBoolDriver &cAssignGridBackend::Membership(eMode Mode, int Channel, int Group) const
{
    return *mContext.mMixer.Driver(
        (Mode == eInputToGroup ? nMixer::INPUT_IN_GROUP : nMixer::ZONE_IN_GROUP)[Channel][Group]);
}

QVector<sGridHeader> cAssignGridBackend::Rows()
{
    if (Sends())
        return SenderRows(*Sends());
    return ChannelRows(mMode == eZoneToGroup ? mContext.mChannels.mZones : mContext.mChannels.mInputs);
}

QVector<sGridHeader> cAssignGridBackend::Columns()
{
    const bool Groups = mMode == eInputToGroup || mMode == eZoneToGroup;
    return ChannelColumns(Groups ? mContext.mChannels.mGroups : mContext.mChannels.mZones);
}

sMatrixCell cAssignGridBackend::Look(int From, int To)
{
    // Tested before Sends(), which is null in this mode too and would lead on to Membership.
    if (mMode == eCrosspointGroup)
        return LookOfGroups(mAssigns.GroupsOf(From, To));
    if (!Sends())
        return {.mActive = Membership(mMode, From, To).value()};
    // A cell that is off gets no drivers, so SetLevel and toggleMute leave it alone.
    if (!Sends()->Switch(From, To).value())
        return {};
    const cCrosspoint &Crosspoint = *Sends()->Crosspoint(From, To);
    return {
        .mActive = true, .mFaderDriver = Crosspoint.faderDriver(), .mMuteSwitchDriver = Crosspoint.muteSwitchDriver()};
}

sMatrixCell cAssignGridBackend::LookOfGroups(tGroups Groups) const
{
    if (mGroup != COMBINED)
        return {.mActive = Groups[mGroup]};
    // A lone group shows its number counted from 1: only bit 2 set gives 4, whose bit width is 3.
    // Several groups show as active without text.
    return {.mActive = Groups.any(),
            .mText = Groups.count() == 1 ? QString::number(std::bit_width(Groups.to_ulong())) : QString()};
}

void cAssignGridBackend::Set(int From, int To, bool On)
{
    // Only the bit of mGroup changes, the other groups stay. It must be a real group here: for
    // COMBINED, which is -1, set would throw.
    if (mMode == eCrosspointGroup)
        mAssigns.SetGroups(From, To, mAssigns.GroupsOf(From, To).set(mGroup, On));
    else
        (Sends() ? Sends()->Switch(From, To) : Membership(mMode, From, To)).setValue(On);
}

void cAssignGridBackend::SetLevel(int Row, int Column, UWORD Level)
{
    if (auto *Fader = static_cast<cParamHubCCDriver *>(CellAt(Row, Column).mFaderDriver))
        Fader->setValueUWORD(Level);
}

void cAssignGridBackend::toggleMute(int Row, int Column)
{
    if (auto *Mute = static_cast<cParamHubBoolDriver *>(CellAt(Row, Column).mMuteSwitchDriver))
        Mute->setValue(!Mute->value());
}

QObject *cAssignGridBackend::createCrosspointGroupSelectionGrid()
{
    auto *Picker = NewPicker({.mTitle = tr("View Individual Control Group or Combined"),
                              .mResultObject = this,
                              .mTopLevelChoice = tr("Combined"),
                              .mTopLevelChoiceActive = mGroup == COMBINED,
                              .mTopLevelChoiceParam1 = COMBINED});
    AddChannelPage(
        *Picker, mContext.mChannels.mGroups, {},
        [this](const cKnownChannel &Group, sGridSelectionItem &Item) { Item.mHighlighted = Group.Number() == mGroup; });
    return Picker;
}

void cAssignGridBackend::gridItemChosen(int, int Group, int)
{
    // mGroup serves as a bit index later, hence the range check. Choosing the current group does
    // nothing, not even a change of mode.
    if (Group == mGroup || Group < COMBINED || Group >= nMixer::GROUPS)
        return;
    mGroup = Group;
    SetMode(eCrosspointGroup);
}

QObject *cAssignGridBackend::CreatePicker(const tPositions &Positions, eGesture Gesture)
{
    mPicked.clear();
    // Groups that affect at least one picked crosspoint start out selected. With {1} and {2}
    // picked, accepting the picker as it is gives both crosspoints {1, 2}.
    tGroups OfAny;
    for (const QPoint At : Positions) {
        const int Input = RowHeader(At.y()).mIndex;
        const int Zone = ColumnHeader(At.x()).mIndex;
        mPicked.push_back({Input, Zone, mAssigns.GroupsOf(Input, Zone)});
        OfAny |= mPicked.back().mBefore;
    }
    const QString Title = Gesture != eClick ? tr("Select Control Groups to use for selected cells")
                                            : tr("Select Control Groups affecting crosspoint for Input %1 to Zone %2")
                                                  .arg(mPicked[0].mInput + 1)
                                                  .arg(mPicked[0].mZone + 1);
    auto *Picker = NewPicker({.mSelectionMode = eChooseSeveral, .mTitle = Title, .mResultObject = this});
    AddChannelPage(*Picker, mContext.mChannels.mGroups, {}, [&](const cKnownChannel &Group, sGridSelectionItem &Item) {
        Item.mSelected = OfAny[Group.Number()];
    });
    return Picker;
}

void cAssignGridBackend::gridItemsChosen(int, const QList<int> &Groups)
{
    tGroups Chosen;
    for (int Group = 0; Group < nMixer::GROUPS; ++Group)
        Chosen[Group] = Groups.contains(Group);
    // Only groups in which the choice differs from the snapshot are written, onto what the
    // crosspoint has now. With {1} before and {1, 2} chosen, a group 3 added meanwhile stays,
    // which gives {1, 2, 3}. The exchange empties mPicked, so a repeated answer does nothing.
    for (const auto &[Input, Zone, Before] : std::exchange(mPicked, {})) {
        const tGroups Changed = Chosen ^ Before;
        if (mAssigns.mFromInputs.IsInUse(Input, Zone))
            mAssigns.SetGroups(Input, Zone, (mAssigns.GroupsOf(Input, Zone) & ~Changed) | (Chosen & Changed));
    }
}
