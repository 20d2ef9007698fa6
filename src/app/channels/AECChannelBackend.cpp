/*
 * Turns choices in pickers into patches for one echo canceller channel. A picker is made for an
 * end or for a new group member, its answer may first raise a question, and gridItemChosen then
 * hands the change to Assign, which patches inserts through mAll or the input itself. None of
 * these steps writes mNearEnd or mFarEnd: SetEnds does that afterwards, from what the patch bay
 * says. Groups are not stored either; Members works them out from equal far ends each time it is
 * called.
 */
#include "AECChannelBackend.h"

#include "AECBackend.h"

#include "app/context/PickerKit.h"
#include "base/FormatText.h"

cAECChannelBackend::cAECChannelBackend(cPageContext &Context, cAECBackend &All, int Number)
    : mContext(Context), mNumber(Number),
      mHub(FormatText("SM AEC CHANNEL BACKEND HUB %d", Number + 1), Context.Path(nEchoCanceller::ChannelName(Number)),
           nEchoCanceller::PARAMETERS),
      mAll(All)
{
}

// The list always holds this channel, so first() is valid on it, and it follows the order of
// mChannels. If channels 2, 5 and 6 share a far end, each of them gets 2, 5, 6. Without a far end
// a channel gets only itself, because two empty far ends do not make a group.
QList<int> cAECChannelBackend::Members() const
{
    QList<int> Members;
    for (const cAECChannelBackend &Other : mAll.mChannels) {
        if (&Other == this || (mFarEnd && Other.mFarEnd == mFarEnd))
            Members.append(Other.mNumber);
    }
    return Members;
}

cAECChannelBackend *cAECChannelBackend::multiMicRoot() const
{
    return isMultiMic() ? mAll.Channel(Members().first()) : nullptr;
}

// The watch on the former near end has to go first, or that input's gate would still trigger
// checks here. The group is looked up when the gate changes, not when the connection is made, so
// the check reaches whichever channel is root by then.
void cAECChannelBackend::SetEnds(cInputChannelBackend *NearEnd, cInputChannelBackend *FarEnd)
{
    mNearEnd = NearEnd;
    mFarEnd = FarEnd;
    disconnect(mGateWatch);
    if (mNearEnd)
        mGateWatch = connect(mNearEnd->gateBackend()->bypassDriver, &cParamHubDriver::valueChanged, this,
                             [this] { mAll.Channel(Members().first())->CheckForWarnings(); });
}

void cAECChannelBackend::CheckForWarnings()
{
    QString Warning;
    // Only the first of the group looks for a gate. Any other member ends with an empty text,
    // which also clears a warning it had while it stood alone.
    if (const QList<int> Group = Members(); Group.first() == mNumber) {
        for (const int Member : Group) {
            cInputChannelBackend *Input = mAll.Channel(Member)->mNearEnd;
            if (Input && !Input->gateBackend()->bypassDriver->value()) {
                Warning = tr("Input channel %1 Gate should be disabled").arg(Input->mChannel.Number() + 1);
                // One input is named at a time. When its gate is bypassed, the next check names
                // the next member's input, if that has its gate on.
                break;
            }
        }
    }
    // Stores the new text and compares the old one with it, so that a check without a new result
    // emits nothing.
    if (std::exchange(mWarning, Warning) != Warning)
        emit hasWarningChanged();
}

QObject *cAECChannelBackend::CreateInputPicker(eGridType End)
{
    const cInputChannelBackend *Present = End == NEAR_END ? mNearEnd : mFarEnd;
    const int Current = Present ? Present->mChannel.Number() : -1;
    // Unassigning travels as channel -1, for which Input() returns null; Assign takes a null input
    // as an order to clear the end.
    auto *Picker = NewPicker({.mGridType = End,
                              .mTitle = End == NEAR_END ? tr("Select Near-end Input") : tr("Select Far-end Input"),
                              .mResultObject = this,
                              .mTopLevelChoice = tr("Unassign"),
                              .mTopLevelChoiceActive = !Present,
                              .mTopLevelChoiceParam1 = -1,
                              .mTopLevelChoiceParam2 = Current,
                              .mMayNeedConfirm = true});
    AddChannelPage(*Picker, mContext.mChannels.mInputs, {.mTitle = tr("Inputs")},
                   [&](const cKnownChannel &Input, sGridSelectionItem &Item) {
                       const auto *Other = qobject_cast<cAECChannelBackend *>(
                           End == NEAR_END ? mAll.assignedAECChannelForInsertA(Input.Number())
                                           : mAll.assignedAECChannelForInsertB(Input.Number()));
                       Item.mParam2 = Current;
                       Item.mHighlighted = Input.Number() == Current;
                       // An input that serves this end of another channel cannot be taken from it
                       // here. The present one stays selectable, although the lookup finds a
                       // channel for it too, namely this one or a member of its group.
                       Item.mSelectable = !Input.IsLeft() && (!Other || Item.mHighlighted);
                       if (!Item.mSelectable)
                           Item.mHoveredInfo = Other ? tr("In AEC %1").arg(Other->mNumber + 1) : tr("Stereo pair");
                   });
    return Picker;
}

QObject *cAECChannelBackend::createAddMultiMicSelectGrid()
{
    return mAll.NewChannelPicker(
        {.mGridType = NEW_MEMBER, .mTitle = tr("Select AEC to add to multi-mic setup"), .mResultObject = this}, 0,
        [this](const cAECChannelBackend &Other) { return Other.IsUnassigned() && &Other != this; });
}

QString cAECChannelBackend::shouldConfirmGridItemChosen(int GridType, int Chosen, int) const
{
    // This has to come before the lookup below: -1 yields no input, and the method would return
    // without a question.
    if (GridType == FAR_END && Chosen < 0 && isMultiMic())
        return tr("\nUnassigning Far End will remove Multi-Mic setup.\n\nUnassign anyway?");
    cInputChannelBackend *Input = mAll.Input(Chosen);
    if (GridType == NEW_MEMBER || !Input || Input == (GridType == NEAR_END ? mNearEnd : mFarEnd))
        return {};
    QStringList Remarks;
    const cInsertPoint &Insert = GridType == NEAR_END ? *Input->insertA() : *Input->insertB();
    if (Insert.SendAssigned() || Insert.ReturnAssigned())
        Remarks.append(tr("The echo canceller takes insert %1 of %2 from the device that is there now.")
                           .arg(GridType == NEAR_END ? "A" : "B")
                           .arg(Input->mChannel.NumberedName()));
    // Whoever had the channel before may have sent its return into zones.
    QStringList Zones;
    for (const cKnownChannel &Zone : mContext.mChannels.mZones) {
        // Only a new near end changes what the return carries, so a new far end raises no remark
        // about zones.
        if (GridType == NEAR_END && mAll.mReturns.IsInUse(mNumber, Zone.Number()) &&
            mAll.mReturns.Switch(mNumber, Zone.Number()).value())
            Zones.append(Zone.Numbers());
    }
    // One arg() call fills all three places at once, so a "%1" within a channel's name stays as it
    // is.
    if (!Zones.isEmpty())
        Remarks.append(tr("The return of AEC %1 goes into zones: %2. It brings %3 there, even while that is muted. If "
                          "that is not wanted, switch the return off under Routing / Assign first.")
                           .arg(QString::number(mNumber + 1), Zones.join(", "), Input->mChannel.NumberedName()));
    return Remarks.join("\n\n");
}

// The ends may have changed while the picker was open: they count, not what it remembers.
bool cAECChannelBackend::gridItemChosen(int GridType, int Chosen, int)
{
    const cAECChannelBackend *const Member = GridType == NEW_MEMBER ? mAll.Channel(Chosen) : this;
    // A new member needs a far end to share and must still have neither end itself. For the other
    // two kinds Member is this channel, whose ends may be taken.
    if (GridType == NEW_MEMBER && (!mFarEnd || !Member || !Member->IsUnassigned()))
        return false;
    // Two inputs on one channel would both sound like the same microphone.
    mContext.mCatchUp.IfStill(
        [=, this] {
            // What the decision rests on: both ends, whether the member is free, and the question
            // as it would read now. True is returned once the check above has passed and says
            // nothing about what became of the change.
            return std::tuple(mNearEnd, mFarEnd, Member->IsUnassigned(),
                              shouldConfirmGridItemChosen(GridType, Chosen, -1));
        },
        [=, this] { Assign(GridType, Chosen); });
    return true;
}

void cAECChannelBackend::Assign(int GridType, int Chosen)
{
    if (GridType == NEW_MEMBER) {
        // The settings go over before the patch, so the channel has the group's values when it
        // joins. mFarEnd is not tested here; gridItemChosen has done that.
        CopyFarEndSettingsTo(Chosen);
        mAll.assignInsertB(*mFarEnd, Chosen);
        return;
    }
    cInputChannelBackend *Input = mAll.Input(Chosen);
    // Choosing the same input again does nothing. Otherwise the old input gives up its insert A
    // before the new one is patched.
    if (GridType == NEAR_END && Input != mNearEnd) {
        if (mNearEnd)
            mNearEnd->unassignInsert(cInsertPoint::A);
        if (Input)
            mAll.assignInsertA(*Input, mNumber);
    } else if (GridType == FAR_END && Input != mFarEnd) {
        if (mFarEnd)
            mAll.unassignInsertB(*mFarEnd, cAECBackend::EVERY_AEC);
        // The far end belongs to the group, so every member moves along. Members() still gives the
        // old group here although the send has just been taken off, because the ends follow only
        // after the operation. With channels 0 and 1 in a group, both get the new input; with no
        // input the loop is empty and they stay without a far end.
        for (const int Member : Input ? Members() : QList<int>())
            mAll.assignInsertB(*Input, Member);
    }
}

// Takes only this channel out: the far end is released for mNumber alone, so the rest of a group
// keeps it.
void cAECChannelBackend::unassignNearFar()
{
    if (mFarEnd)
        mAll.unassignInsertB(*mFarEnd, mNumber);
    if (mNearEnd)
        mNearEnd->unassignInsert(cInsertPoint::A);
}

void cAECChannelBackend::unassignAllMultiMic()
{
    // The list is a copy made before the first member is released, and it is empty outside a
    // group, where nothing happens.
    for (const int Member : multiMicAECs())
        mAll.Channel(Member)->unassignNearFar();
}

void cAECChannelBackend::shareFarEndSettings()
{
    for (const int Member : Members())
        CopyFarEndSettingsTo(Member);
}

// The trim goes over as its network value, without a conversion to the shown value and back.
void cAECChannelBackend::CopyFarEndSettingsTo(int Channel)
{
    mAll.Channel(Channel)->agcToggleDriver->setValue(agcToggleDriver->value());
    mAll.Channel(Channel)->farEndTrimDriver->setNetworkValue(farEndTrimDriver->networkValue());
}
