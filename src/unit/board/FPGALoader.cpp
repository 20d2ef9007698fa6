#include "FPGALoader.h"

#include <vector>

namespace {

constexpr int MAX_STATUS_READS = 100;

void WriteControl(cSPIMasterBase &SPIMaster, const sFPGALoading &Loading, UBYTE Value)
{
    std::vector<UBYTE> Control(Loading.mControlLength, 0);
    Control[Loading.mFirstControlByte] = Value;
    cSPIMasterBase::sSPIConfig Config;
    Config.mClockkHz = Loading.mControlClockkHz;
    Config.mWriteOnly = 1;
    Config.mChipSelect = Loading.mControlChipSelect;
    SPIMaster.SPITransaction(Config, Control.data(), Loading.mControlLength);
}

bool StatusHas(cSPIMasterBase &SPIMaster, const sFPGALoading &Loading, UBYTE Mask)
{
    std::vector<UBYTE> Status(Loading.mStatusLength, 0);
    cSPIMasterBase::sSPIConfig Config;
    Config.mClockkHz = Loading.mControlClockkHz;
    Config.mRead = 1;
    Config.mChipSelect = Loading.mStatusChipSelect;
    SPIMaster.SPITransaction(Config, Status.data(), Loading.mStatusLength);
    return (Status[0] & Mask) == Mask;
}

} // namespace

bool LoadFPGA(cSPIMasterBase &SPIMaster, const sFPGALoading &Loading, const UBYTE *Image, ULONG ImageSize)
{
    WriteControl(SPIMaster, Loading, Loading.mControlIdleValue & ~Loading.mProgramMask);
    WriteControl(SPIMaster, Loading, Loading.mControlIdleValue);
    for (int Reads = 0; Reads < MAX_STATUS_READS && !StatusHas(SPIMaster, Loading, Loading.mInitMask); ++Reads) {
    }

    std::vector<UBYTE> Data(Image, Image + ImageSize);
    cSPIMasterBase::sSPIConfig Config;
    Config.mClockkHz = Loading.mDataClockkHz;
    Config.mWriteOnly = 1;
    Config.mChipSelect = Loading.mDataChipSelect;
    SPIMaster.SPITransaction(Config, Data.data(), ImageSize);
    return StatusHas(SPIMaster, Loading, Loading.mDoneMask);
}
