#include "CubbyTestDriver.h"

namespace {

constexpr UWORD CLOCK_KHZ = 1000;
constexpr UBYTE PROBE = 0x36;
constexpr UBYTE IDENT_MASK = 0x3F;
constexpr UBYTE TEST_MODULE_IDENT = 0x21;
constexpr UBYTE UNDERSTOOD = 0x1B;

void WriteByte(cSPIMasterBase &SPIMaster, eSPIChipSelect ChipSelect, UBYTE Byte)
{
    cSPIMasterBase::sSPIConfig Config;
    Config.mClockkHz = CLOCK_KHZ;
    Config.mWriteOnly = 1;
    Config.mChipSelect = ChipSelect;
    SPIMaster.SPITransaction(Config, &Byte, 1);
}

UBYTE ReadByte(cSPIMasterBase &SPIMaster, eSPIChipSelect ChipSelect)
{
    cSPIMasterBase::sSPIConfig Config;
    Config.mClockkHz = CLOCK_KHZ;
    Config.mRead = 1;
    Config.mChipSelect = ChipSelect;
    UBYTE Byte = 0;
    SPIMaster.SPITransaction(Config, &Byte, 1);
    return Byte;
}

} // namespace

cCubbyTestDriver::cCubbyTestDriver(cSPIMasterBase &SPIMaster)
{
    WriteByte(SPIMaster, CHIP_SELECT_EXPANSION_MODULE, PROBE);
    mPresent = (ReadByte(SPIMaster, CHIP_SELECT_EXPANSION_MODULE_ID) & IDENT_MASK) == TEST_MODULE_IDENT;
    WriteByte(SPIMaster, CHIP_SELECT_EXPANSION_MODULE_ID, mPresent ? UNDERSTOOD : 0);
}
