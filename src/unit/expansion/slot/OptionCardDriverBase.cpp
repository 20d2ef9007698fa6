/*
 * Puts a card's program register into its idle state on construction and later loads the FPGA
 * image over SPI. The register at one chip select both controls the loading and reports its
 * status, while the image goes through the data chip select.
 */
#include "OptionCardDriverBase.h"

#include "base/Trace.h"
#include "unit/board/FPGALoader.h"

namespace {

constexpr UWORD CLOCK_KHZ = 3000;

} // namespace

cOptionCardDriverBase::cOptionCardDriverBase(const sUnitHardware &Hardware, const sFPGA &FPGA)
    : mHardware(Hardware), mProgramRegister{*Hardware.mSPIMaster, CHIP_SELECT_OPTION_CARD_ID, CLOCK_KHZ},
      mData{*Hardware.mSPIMaster, CHIP_SELECT_OPTION_CARD_DATA, CLOCK_KHZ}, mFPGA(FPGA)
{
    SetupProgReg(FPGA.mIdle);
}

bool cOptionCardDriverBase::SetupCard()
{
    const sFPGALoading Loading = {.mDataChipSelect = mData.mChipSelect,
                                  .mControlChipSelect = mProgramRegister.mChipSelect,
                                  .mStatusChipSelect = mProgramRegister.mChipSelect,
                                  .mControlLength = 1,
                                  .mStatusLength = 1,
                                  .mProgramMask = 0x01,
                                  .mInitMask = 0x80,
                                  .mDoneMask = 0x40,
                                  .mFirstControlByte = 0,
                                  .mDataClockkHz = 16000,
                                  .mControlClockkHz = CLOCK_KHZ,
                                  .mControlIdleValue = mFPGA.mIdle};
    const auto Image = mHardware.mImages.find(mFPGA.mImage);
    // An image that is not in the map counts as a failed load: the loader is not called, and the
    // card's own failure text is traced.
    if (Image != mHardware.mImages.end() &&
        LoadFPGA(*mHardware.mSPIMaster, Loading, Image->second.data(), ULONG(Image->second.size())))
        return true;
    ERR_TRACE("%s", mFPGA.mFailure);
    return false;
}
