/*
 * Ties the send and return of an insert to patch points of the unit, names them for the user and
 * changes them through pickers. Nothing about the patch is kept here: labels and states are read
 * from the channel mapper at each call, and choices are written straight back to it. Send and
 * Return turn the place, the insert letter and the half of a pair into the address that the other
 * methods work with. A picker gets this object as its result object and reports to it with the
 * grid type that it was made with.
 */
#include "InsertPoint.h"

#include "app/context/PatchLabels.h"
#include "app/context/PatchPickers.h"

using enum eAudioSourceType;
using enum cChannelMapperBase::ePatchType;

cInsertPoint::cInsertPoint(cPageContext &Context, sPlace Place, eInsert Insert)
    : cBlockBackend(Context, Place.mKind == sPlace::INPUT ? nInsert::OF_INPUT[Insert] : nInsert::OF_ZONE, Place),
      mInsert(Insert)
{
}

// The half is added to the channel number, as OWN is 0 and PARTNERS is 1: for the left input 4,
// the partner's send has number 5. That holds only when the place is the left half, so callers
// check IsLeft before they ask for the partner.
sAudioSource cInsertPoint::Send(eHalf Half) const
{
    const auto Type = mPlace.mKind == sPlace::ZONE ? eZoneInsertSend
                      : mInsert == A               ? eInputInsertASend
                                                   : eInputInsertBSend;
    return {Type, UWORD(mPlace.mChannel + Half)};
}

sPatchPoint cInsertPoint::Return(eHalf Half) const
{
    const auto Type = mPlace.mKind == sPlace::ZONE ? eZoneInsertReturn
                      : mInsert == A               ? eInputInsertReturn1
                                                   : eInputInsertReturn2;
    return {Type, mPlace.mChannel + Half};
}

std::vector<sPatchPoint> cInsertPoint::Destinations(eHalf Half) const
{
    // Only these four kinds of destination count for an insert; other points fed by the send are
    // neither shown nor cleared by UnassignSend.
    return mContext.mChannelMapper.PointsFedBy(Send(Half),
                                               {eLocalOutput, eTetherOutput, eIOPortOutput, eExpansionModuleInput});
}

QString cInsertPoint::SendLabel() const
{
    const auto Points = Destinations();
    return Points.empty() ? QObject::tr("Unassigned") : LabelForPatch(Points.front().mType, Points.front().mIndex);
}

bool cInsertPoint::SendAssigned() const
{
    const auto FeedsSocket = [this](eHalf Half) {
        const auto Points = Destinations(Half);
        return !Points.empty() && Points.front().mType != eExpansionModuleInput;
    };
    return FeedsSocket(OWN) || (mHub.mChannel.IsLeft() && FeedsSocket(PARTNERS));
}

QString cInsertPoint::ReturnLabel() const
{
    const sAudioSource Source = mContext.mChannelMapper.SourceOf(Return());
    return mHub.mChannel.IsLeft() ? SourcesString(Source, mContext.mChannelMapper.SourceOf(Return(PARTNERS)))
                                  : SourceString(Source, false);
}

bool cInsertPoint::ReturnAssigned() const
{
    const auto HasSource = [this](eHalf Half) {
        return mContext.mChannelMapper.SourceOf(Return(Half)).mSourceType != eNoSource;
    };
    return HasSource(OWN) || (mHub.mChannel.IsLeft() && HasSource(PARTNERS));
}

bool cInsertPoint::ReturnConnected() const
{
    // Stricter than ReturnAssigned: of a pair both sources must be present, where one was enough
    // there.
    const auto IsThere = [this](eHalf Half) {
        return mContext.mChannelStatus.AudioSourcePresent(mContext.mChannelMapper.SourceOf(Return(Half)));
    };
    return IsThere(OWN) && (!mHub.mChannel.IsLeft() || IsThere(PARTNERS));
}

QString cInsertPoint::Title(const QString &Way) const
{
    const QString Numbers = mHub.mChannel.Numbers();
    if (mPlace.mKind == sPlace::ZONE)
        return QObject::tr("Insert %1 for Zone %2").arg(Way, Numbers);
    return QObject::tr("Insert %1 %2 for Input %3").arg(mInsert == A ? "A" : "B", Way, Numbers);
}

QObject *cInsertPoint::CreateSendPicker()
{
    return NewOutputPicker(
        mContext, {.mGridType = SEND, .mTitle = Title(tr("Send")) + mHub.mChannel.Half(), .mResultObject = this},
        Send());
}

QObject *cInsertPoint::CreateReturnPicker()
{
    // For a left half the picker is told to offer pairs, since SetReturn will patch both returns
    // from the one choice.
    return NewSourcePicker(mContext, {.mGridType = RETURN, .mTitle = Title(tr("Return")), .mResultObject = this},
                           {.mCurrent = mContext.mChannelMapper.SourceOf(Return()),
                            .mPair = mHub.mChannel.IsLeft(),
                            .mOnlySockets = true});
}

void cInsertPoint::updateGridItem(QObject *Item, int GridType)
{
    if (GridType == SEND)
        UpdateOutputItem(mContext, Item, Send());
    else
        UpdateSourceItem(mContext, Item);
}

QString cInsertPoint::shouldConfirmGridItemChosen(int, int PatchType, int Index)
{
    if (PatchType < 0)
        return {};
    return PatchWarning(mContext, Send(), {{cChannelMapperBase::ePatchType(PatchType), Index}}, eChooseOne);
}

void cInsertPoint::gridItemChosen(int GridType, int Type, int Number)
{
    if (GridType == RETURN) {
        SetReturn({eAudioSourceType(Type), UWORD(Number)});
        return;
    }
    // The old destinations are cleared first, so that the send ends up at the chosen one alone.
    // The partner's send is left as it is, since each half has its own. A negative type chooses no
    // destination and leaves the send unassigned.
    UnassignSend(OWN);
    if (Type >= 0)
        mContext.mChannelMapper.SetSourceForPatch({cChannelMapperBase::ePatchType(Type), Number}, Send());
}

void cInsertPoint::UnassignSend(eHalf Half)
{
    // Destinations returns a vector of its own, so clearing points in the mapper does not change
    // what is being looped over.
    for (const sPatchPoint Point : Destinations(Half))
        mContext.mChannelMapper.SetSourceForPatch(Point, {});
}

void cInsertPoint::SetReturn(const sAudioSource &Source)
{
    mContext.mChannelMapper.SetSourceForPatch(Return(), Source);
    if (mHub.mChannel.IsLeft()) {
        // The partner listens to the next source: number 6 for the left gives 7 for the right.
        // Without a source nothing is added, so both halves get the same empty value.
        const auto Next = UWORD(Source.mSourceNumber + (Source.mSourceType != eNoSource));
        mContext.mChannelMapper.SetSourceForPatch(Return(PARTNERS), {Source.mSourceType, Next});
    }
}

void cInsertPoint::Unassign()
{
    // The return first: the channel never listens to a device that is no longer fed.
    SetReturn({});
    UnassignSend(OWN);
    if (mHub.mChannel.IsLeft())
        UnassignSend(PARTNERS);
}
