/*
 * Reads and writes a zone's two priority inputs and their reductions through the ducker's drivers,
 * which hold the state; nothing is cached here. A change of either choice emits the same signal,
 * so a receiver has to read both again. The picker is made for one of the two and looks at the
 * other, to keep one input from being picked for both.
 */
#include "PriorityInputs.h"

#include "app/context/PickerKit.h"
#include "model/protocol/PriorityDucker.h"

using namespace nPriorityDucker;

cPriorityInputs::cPriorityInputs(cPageContext &Context, int Zone) : mContext(Context), mZone(Zone)
{
    for (int Which = 0; Which < PRIORITIES; ++Which)
        connect(Choice(Which), &cParamHubDriver::valueChanged, this, &cPriorityInputs::Changed);
}

cParamHubUBYTEDriver *cPriorityInputs::Choice(int Which) const
{
    return mContext.mPriorityDucker.Driver(PRIORITY_INPUT[Which != 0][mZone]);
}

cParamHubSWORDDriver *cPriorityInputs::Reduction(int Which) const
{
    return mContext.mPriorityDucker.Driver(REDUCTION[Which][mZone]);
}

QObject *cPriorityInputs::Input(int Which) const
{
    // The input's number serves as its row in the list of backends.
    return static_cast<QQmlObjectListModelBase *>(mContext.mShown.inputChannelBackends)->get(Choice(Which)->value());
}

QObject *cPriorityInputs::CreatePicker(int Which)
{
    const int Current = Choice(Which)->value();
    const int Other = Choice(!Which)->value();
    auto *Picker = NewPicker(
        {.mGridType = Which,
         .mTitle =
             tr("Select Priority Input %1 for %2").arg(Which + 1).arg(mContext.mChannels.mZones[mZone].NumberedName()),
         .mResultObject = this,
         .mTopLevelChoice = tr("Unassigned"),
         .mTopLevelChoiceActive = Current == NO_INPUT,
         .mTopLevelChoiceParam1 = NO_INPUT,
         .mTopLevelChoiceParam2 = -1});
    // With input 4 as Current and 7 as Other, 4 is highlighted and 7 cannot be selected.
    AddChannelPage(*Picker, mContext.mChannels.mInputs, {.mTitle = tr("Inputs")},
                   [&](const cKnownChannel &Input, sGridSelectionItem &Item) {
                       Item.mSelectable = Input.Number() != Other;
                       Item.mHighlighted = Input.Number() == Current;
                   });
    return Picker;
}
