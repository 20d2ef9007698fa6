/*
 * Puts echo canceller channels into the inserts of inputs by patching: insert A carries the near
 * end, insert B the far end. The assigning methods only write patches. Changes of the patch lead,
 * through a queued signal, to NotifyInsertChanged, which reads back who feeds each channel and
 * tells channels and inputs. Several channels can share one far end, but an input has a single
 * return for insert B, so much of the code decides which channel that return comes from.
 */
#include "AECBackend.h"

using namespace nEchoCanceller;
using enum eAudioSourceType;
using enum cChannelMapperBase::ePatchType;

namespace {

sAudioSource FromAEC(int Source)
{
    return {eEchoCanceller, UWORD(Source)};
}

// Last step of both assignments: a bypassed insert would leave the echo canceller out of the
// signal.
void PutInDigitally(cInsertPoint &Insert)
{
    constexpr int DIGITAL = 0;
    Insert.operatingLevelDriver->setValue(DIGITAL);
    Insert.bypassDriver->setValue(false);
}

// Goes by the ends that NotifyInsertChanged has set last, so a patch written just now doesn't show
// yet.
bool HasFreeEnd(const cAECChannelBackend &AEC, bool NearEnd)
{
    return !(NearEnd ? AEC.nearEndInputChannel() : AEC.farEndInputChannel());
}

} // namespace

cAECBackend::cAECBackend(cPageContext &Context, QQmlObjectListModel<cInputChannelBackend> &Inputs,
                         const cSends &Returns)
    : mReturns(Returns), mPatchBay(Context.mChannelMapper), mInputs(Inputs)
{
    for (int Number = 0; Number < Context.mUnit.mNumberOfAECChannels; ++Number)
        mChannels.emplace_back(Context, *this, Number);
    // Without channels there is nothing to follow, and the shown context gets no backend.
    if (mChannels.empty())
        return;
    // Queued, because an assignment writes several patches in turn: the ends are read when it is
    // through, not between two of its steps.
    connect(
        &mPatchBay, &cChannelMapperManager::PatchSourceChanged, this,
        [this](int Type) {
            if (Type == eExpansionModuleInput)
                NotifyInsertChanged();
        },
        Qt::QueuedConnection);
    Context.mShown.aecBackend = this;
}

// Null for a number out of range, so callers can pass on what they get from the pages.
cAECChannelBackend *cAECBackend::Channel(int Number)
{
    return Number >= 0 && Number < int(mChannels.size()) ? &mChannels[std::size_t(Number)] : nullptr;
}

// The input itself must exist: a null input would otherwise match the first channel that has no
// near end.
QObject *cAECBackend::assignedAECChannelForInsertA(int Number)
{
    const auto Found = std::ranges::find(mChannels, Input(Number), &cAECChannelBackend::nearEndInputChannel);
    return Input(Number) && Found != mChannels.end() ? &*Found : nullptr;
}

// Channels can share a far end; the first of them is returned.
QObject *cAECBackend::assignedAECChannelForInsertB(int Number)
{
    const auto Found = std::ranges::find(mChannels, Input(Number), &cAECChannelBackend::farEndInputChannel);
    return Input(Number) && Found != mChannels.end() ? &*Found : nullptr;
}

int cAECBackend::nextAvailableUnassigned() const
{
    const auto Found = std::ranges::find_if(mChannels, &cAECChannelBackend::IsUnassigned);
    return Found == mChannels.end() ? -1 : Found->channelNumber();
}

QObject *cAECBackend::NewChannelPicker(sGridSelectionTabs Settings, int Param2,
                                       const std::function<bool(const cAECChannelBackend &)> &IsSelectable) const
{
    // The labels count from 1, the parameters from 0.
    QVector<sGridSelectionItem> Items;
    for (const cAECChannelBackend &AEC : mChannels) {
        Items.append({.mText = tr("AEC %1").arg(AEC.channelNumber() + 1),
                      .mParam1 = AEC.channelNumber(),
                      .mParam2 = Param2,
                      .mSelectable = IsSelectable(AEC)});
    }
    Settings.mMinimumWidth = 350;
    Settings.mMinimumHeight = 100;
    auto *Picker = new cGridSelectionTabsBackend(Settings);
    Picker->AddPage({.mTitle = tr("AEC"), .mColumns = 4, .mItemWidth = 60, .mItemHeight = 30, .mElideLabels = true},
                    Items);
    return Picker;
}

QObject *cAECBackend::createAssignAECSelectGrid(int Input, bool NearEnd)
{
    // The picker offers channels for a given input, so the chosen item brings the channel as its
    // first parameter and the input as its second.
    return NewChannelPicker({.mGridType = NearEnd ? cAECChannelBackend::NEAR_END : cAECChannelBackend::FAR_END,
                             .mTitle = tr("Select AEC"),
                             .mResultObject = this,
                             .mMayNeedConfirm = true},
                            Input, [NearEnd](const cAECChannelBackend &AEC) { return HasFreeEnd(AEC, NearEnd); });
}

// The order turns round here: this picker chooses a channel for an input, while the channel's own
// method expects the input first.
QString cAECBackend::shouldConfirmGridItemChosen(int GridType, int AEC, int Number)
{
    return Channel(AEC) ? Channel(AEC)->shouldConfirmGridItemChosen(GridType, Number, -1) : QString();
}

bool cAECBackend::gridItemChosen(int GridType, int AEC, int Number)
{
    if (!Channel(AEC) || !Input(Number))
        return true;
    const bool NearEnd = GridType == cAECChannelBackend::NEAR_END;
    // Asked again, since the end may have been taken while the picker was open.
    if (!HasFreeEnd(*Channel(AEC), NearEnd))
        return false;
    // Any type other than the near end is treated as the far end.
    return Channel(AEC)->gridItemChosen(NearEnd ? GridType : cAECChannelBackend::FAR_END, Number, -1);
}

// Insert A is released first, then the channel is fed, and only then does the input listen to it.
// In the opposite order the input would for a moment return from a channel without its signal.
void cAECBackend::assignInsertA(cInputChannelBackend &Input, int AEC)
{
    const int Number = Input.mChannel.Number();
    Input.unassignInsert(cInsertPoint::A);
    mPatchBay.SetSourceForPatch({eExpansionModuleInput, NearEndPoint(AEC)}, {eInputInsertASend, UWORD(Number)});
    mPatchBay.SetSourceForPatch({eInputInsertReturn1, Number}, FromAEC(NearEndSource(AEC)));
    PutInDigitally(*Input.insertA());
}

void cAECBackend::assignInsertB(cInputChannelBackend &Input, int AEC)
{
    const int Number = Input.mChannel.Number();
    // Releases only what ties the input to this channel, so other channels that share its far end
    // go on being fed.
    unassignInsertB(Input, AEC);
    mPatchBay.SetSourceForPatch({eExpansionModuleInput, FarEndPoint(AEC)}, {eInputInsertBSend, UWORD(Number)});
    mPatchBay.SetSourceForPatch({eInputInsertReturn2, Number}, FromAEC(FarEndSource(AEC)));
    VerifyAllInsertBReturns();
    PutInDigitally(*Input.insertB());
}

// Takes insert B away from one channel, or from all with EVERY_AEC. Suppose the input feeds
// channels 0 and 2, and 0 is released: 2 becomes the keeper, the return moves from 0 to 2, and
// then the point of channel 0 is cleared. Without a keeper the return is cleared too.
void cAECBackend::unassignInsertB(cInputChannelBackend &Input, int AEC)
{
    const sPatchPoint Return{eInputInsertReturn2, Input.mChannel.Number()};
    std::vector<sPatchPoint> Released;
    std::optional<int> Keeper;
    for (const sPatchPoint Point :
         mPatchBay.PointsFedBy({eInputInsertBSend, UWORD(Return.mIndex)},
                               {eLocalOutput, eTetherOutput, eIOPortOutput, eExpansionModuleInput})) {
        // Each channel has PLACES_PER_CHANNEL points in a row, so the division gives the channel.
        // For outputs it means nothing; the condition below releases them before it looks at the
        // owner.
        const int Owner = Point.mIndex / PLACES_PER_CHANNEL;
        if (Point.mType != eExpansionModuleInput || AEC == EVERY_AEC || Owner == AEC)
            Released.push_back(Point);
        else if (!Keeper)
            Keeper = Owner;
    }
    // The return first: the input never listens to a channel that is no longer fed.
    if (!Keeper)
        mPatchBay.SetSourceForPatch(Return, {});
    else if (mPatchBay.SourceOf(Return) == FromAEC(FarEndSource(AEC)))
        mPatchBay.SetSourceForPatch(Return, FromAEC(FarEndSource(*Keeper)));
    for (const sPatchPoint Point : Released)
        mPatchBay.SetSourceForPatch(Point, {});
}

// Null when the point is fed by another kind of source, so an insert A send at a far end doesn't
// count as one.
cInputChannelBackend *cAECBackend::SenderTo(int Point, eAudioSourceType Kind) const
{
    const sAudioSource Source = mPatchBay.SourceOf({eExpansionModuleInput, Point});
    return Source.mSourceType == Kind ? Input(Source.mSourceNumber) : nullptr;
}

void cAECBackend::VerifyAllInsertBReturns()
{
    // Each return is written once, so that no far end is heard through several members in turn.
    std::map<int, int> ReturningAEC;
    // Members of a multi-microphone group all enter their root, so the input hears the same return
    // whichever member comes last. Of channels outside a group that share a far end, the last one
    // wins.
    for (const cAECChannelBackend &AEC : mChannels) {
        if (const cInputChannelBackend *FarEnd = SenderTo(FarEndPoint(AEC.channelNumber()), eInputInsertBSend))
            ReturningAEC[FarEnd->mChannel.Number()] = (AEC.isMultiMic() ? *AEC.multiMicRoot() : AEC).channelNumber();
    }
    for (const auto &[Number, AEC] : ReturningAEC)
        mPatchBay.SetSourceForPatch({eInputInsertReturn2, Number}, FromAEC(FarEndSource(AEC)));
}

void cAECBackend::NotifyInsertChanged()
{
    bool Changed = false;
    for (cAECChannelBackend &AEC : mChannels) {
        cInputChannelBackend *NearEnd = SenderTo(NearEndPoint(AEC.channelNumber()), eInputInsertASend);
        cInputChannelBackend *FarEnd = SenderTo(FarEndPoint(AEC.channelNumber()), eInputInsertBSend);
        // Compared before SetEnds overwrites the old ends. There is no early exit, as every
        // channel has to get its ends even after a change has been found.
        Changed |= NearEnd != AEC.nearEndInputChannel() || FarEnd != AEC.farEndInputChannel();
        AEC.SetEnds(NearEnd, FarEnd);
    }
    // Changes elsewhere among the expansion module's inputs end here, without signals.
    if (!Changed)
        return;
    // Only now: groups and warnings depend on the ends of all channels.
    for (int Number = 0; Number < mInputs.count(); ++Number)
        Input(Number)->SetAECChannels(assignedAECChannelForInsertA(Number), assignedAECChannelForInsertB(Number));
    // The inputs already know their channels by now, so whoever reacts to these signals finds both
    // sides up to date.
    for (cAECChannelBackend &AEC : mChannels) {
        emit AEC.nearEndInputChannelChanged();
        emit AEC.farEndInputChannelChanged();
        emit AEC.multiMicChanged();
        AEC.CheckForWarnings();
    }
    emit assignmentsChanged();
}
