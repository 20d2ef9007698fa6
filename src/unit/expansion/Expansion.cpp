#include "Expansion.h"

cExpansion::cExpansion(nZemUnitType::eZemUnitType UnitType, const sUnitHardware &Hardware,
                       cNonVolatileStorageManager &Storage, cChannelMapper &ChannelMapper, tList &Followers)
    : cUnitFollower(Followers), mIOPort(cLinkFPGA::ON_OPTION_CARD, {Hardware, Storage, ChannelMapper},
                                        std::bind_front(&cPortBSocketType::UpdatePortBSocketTypes, &mSocketTypes)),
      mSlot(Hardware, Storage, mSocketTypes, mIOPort.Link())
{
    for (int Input = 0; Input < mSlot.NumberOfPreamps(); ++Input)
        mIOPort.Equip(Input, cExpanderPort::DANTE_CARD);
    if (UnitType == nZemUnitType::ZEM_64_VARROW)
        mTether.emplace(cExpanderPort::sParts{Hardware, Storage, ChannelMapper});
}

void cExpansion::TickEvent()
{
    if (mTether)
        mTether->TickEvent();
    mSlot.TickEvent();
}

void cExpansion::SetRecallFilters(const cUnitSceneSafesOrRecallFilter &Filter)
{
    if (mTether)
        mTether->SetRecallFilters(Filter.mTetherMicPres);
    mIOPort.SetRecallFilters(Filter.mIOPortMicPres);
    mSlot.SetRecallFilter(Filter.mOther[sOtherSceneSafeRecallFilter::eIOPort]);
}
