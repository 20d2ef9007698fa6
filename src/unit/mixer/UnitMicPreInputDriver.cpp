#include "UnitMicPreInputDriver.h"

#include "base/Trace.h"

#include <algorithm>

namespace {

struct sPreampGain {
    UBYTE mCode;
    GAIN mTrim;
};

/// For each whole dB: the preamp's code and what the digital trim adds.
constexpr sPreampGain GAINS[] = {
    {0x88, -256}, {0x88, 0},    {0x88, 256},  {0x88, 512},  {0x88, 768},  {0x48, -691}, {0x48, -435}, {0x48, -179},
    {0x48, 76},   {0x40, -128}, {0x40, 102},  {0x44, -76},  {0x28, -153}, {0x20, -179}, {0x24, -230}, {0x82, 0},
    {0x02, -25},  {0x42, 0},    {0x68, 0},    {0x22, -25},  {0x64, 153},  {0x86, 0},    {0x46, 0},    {0x26, -25},
    {0x83, 0},    {0x23, -128}, {0x18, -153}, {0x14, -25},  {0x12, -128}, {0x12, 128},  {0x16, 0},    {0x13, -25},
    {0x81, -25},  {0x21, 51},   {0x61, 128},  {0x45, 25},   {0x11, 76},   {0x58, -25},  {0x56, -76},  {0x30, -51},
    {0x36, 0},    {0x51, 0},    {0x31, -51},  {0x35, -51},  {0x35, 204},  {0x70, 0},    {0x17, 0},    {0x71, 51},
    {0x57, 0},    {0x37, 102},  {0x37, 358},  {0x77, -25},  {0x77, 230},  {0x77, 486},  {0x77, 742},  {0x77, 998},
    {0x77, 1254}, {0x77, 1510}, {0x77, 1766}, {0x77, 2022}, {0x77, 2278},
};

constexpr int GAIN_STEPS_PER_DB = 256;
constexpr int PHANTOM_POWER_BIT = 0;
constexpr int PAD_BIT = 1;

} // namespace

UBYTE cUnitMicPreInputDriver::NumberOfInputs(nZemUnitType::eZemUnitType UnitType)
{
    return UnitType == nZemUnitType::ZEM_16_MOBBET ? 8 : MOST_INPUTS;
}

cUnitMicPreInputDriver::cUnitMicPreInputDriver(cSPIMasterBase &SPIMaster, cHWGPIODriverBase &GPIODriver,
                                               nZemUnitType::eZemUnitType UnitType)
    : mSPIMaster(SPIMaster), mGPIODriver(GPIODriver), mNumberOfInputs(NumberOfInputs(UnitType))
{
    mGainCodes.fill(GAINS[0].mCode);
}

cUnitMicPreInputDriver::~cUnitMicPreInputDriver() = default;

void cUnitMicPreInputDriver::CreateNetObjects(cNonVolatileStorageManager &Storage, cChannelMapper &ChannelMapper)
{
    mChannelMapper = &ChannelMapper;
    for (int Input = 0; Input < mNumberOfInputs; ++Input)
        mInputs.push_back(std::make_unique<cAnalogueInput>(nMicPre::OF_UNIT.Name(Input), Storage, *this, UWORD(Input)));
    mFramePending = true;
}

void cUnitMicPreInputDriver::SetGain(UWORD Input, GAIN Gain)
{
    if (Input >= mNumberOfInputs)
        return;
    const int Row = std::clamp(Gain / GAIN_STEPS_PER_DB, 0, int(std::size(GAINS)) - 1);
    mGainCodes[Input] = GAINS[Row].mCode;
    mChannelMapper->SetUnitInputGain(Input, GAINS[Row].mTrim);
    mFramePending = true;
}

void cUnitMicPreInputDriver::SetInputBit(UWORD Input, int Bit, bool On)
{
    if (Input >= mNumberOfInputs)
        return;
    const auto Mask = UBYTE(1 << (2 * (Input % 4) + Bit));
    UBYTE &Byte = mPadsAndPhantomPowers[Input / 4u];
    Byte = UBYTE(On ? Byte | Mask : Byte & ~Mask);
    mFramePending = true;
}

void cUnitMicPreInputDriver::SetPad(UWORD Input, bool On)
{
    SetInputBit(Input, PAD_BIT, On);
}

void cUnitMicPreInputDriver::SetPhPwr(UWORD Input, bool On)
{
    SetInputBit(Input, PHANTOM_POWER_BIT, On);
}

cAnalogueInput *cUnitMicPreInputDriver::GetAnalogueInput(UWORD Input) const
{
    if (Input < mInputs.size())
        return mInputs[Input].get();
    ERR_TRACE("Invalid Port Number %d", Input);
    return nullptr;
}

void cUnitMicPreInputDriver::SetRecallFilter(UWORD Input, bool Safe)
{
    if (Input < mInputs.size())
        mInputs[Input]->SetRecallSafe(Safe);
}

void cUnitMicPreInputDriver::TickEvent()
{
    if (mOutputs == eReleaseDue) {
        mGPIODriver.SetGPOState(GPO_PREAMP_BOARD, false);
        mOutputs = eReleased;
    }
    if (std::exchange(mFramePending, false)) {
        const auto &Gains = mGainCodes;
        const auto &Bits = mPadsAndPhantomPowers;
        UBYTE Frame[] = {Gains[11], Gains[10], Bits[2],  Gains[9], Gains[8], Gains[7], Gains[6], Bits[1],
                         Gains[5],  Gains[4],  Gains[3], Gains[2], Bits[0],  Gains[1], Gains[0]};
        cSPIMasterBase::sSPIConfig Config;
        Config.mClockkHz = 1000;
        Config.mWriteOnly = 1;
        Config.mChipSelect = CHIP_SELECT_MIC_PREAMPS;
        mSPIMaster.SPITransaction(Config, Frame, sizeof Frame);
    }
    if (mOutputs == eHeld)
        mOutputs = eReleaseDue;
}
