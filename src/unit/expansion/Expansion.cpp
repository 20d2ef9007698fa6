/*
 * Builds the I/O port, the card slot that works on its link and, on a ZEM_64_VARROW, the Tether
 * port. Each gets its recall flags here.
 */
#include "Expansion.h"

// Members are built in the order of their declaration: the port gets a callback into the socket
// types and the slot uses the port's link, so both must be declared before their users.
cExpansion::cExpansion(nZemUnitType::eZemUnitType UnitType, const sUnitHardware &Hardware,
                       cNonVolatileStorageManager &Storage, cChannelMapper &ChannelMapper, const sRecall &Recall)
    : mIOPort(cLinkFPGA::ON_OPTION_CARD, {Hardware, Storage, ChannelMapper},
              std::bind_front(&cPortBSocketType::UpdatePortBSocketTypes, &mSocketTypes)),
      mSlot(Hardware, Storage, mSocketTypes, mIOPort.Link())
{
    for (int Input = 0; Input < mSlot.NumberOfPreamps(); ++Input)
        mIOPort.Equip(Input, cExpanderPort::DANTE_CARD);
    mIOPort.SetRecallFlags(Recall.mFilter.mIOPortMicPres);
    mSlot.SetRecallFlag(Recall.mFilter.mOther[sOtherSceneSafeRecallFilter::eIOPort]);
    if (UnitType == nZemUnitType::ZEM_64_VARROW) {
        mTether.emplace(cExpanderPort::sParts{Hardware, Storage, ChannelMapper});
        mTether->SetRecallFlags(Recall.mFilter.mTetherMicPres);
    }
}

void cExpansion::TickEvent()
{
    if (mTether)
        mTether->TickEvent();
    mSlot.TickEvent();
}
