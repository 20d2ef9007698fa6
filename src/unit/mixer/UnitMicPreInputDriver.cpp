#include "UnitMicPreInputDriver.h"

#include "PreampGains.h"

#include "base/Trace.h"

namespace {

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
    mGainCodes.fill(PREAMP_GAINS[0].mCode);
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
    const int Row = PreampStepOf(Gain);
    mGainCodes[Input] = PREAMP_GAINS[Row].mCode;
    mTrims[Input] = PREAMP_GAINS[Row].mTrim;
    UnMuteInput(Input);
    mFramePending = true;
}

void cUnitMicPreInputDriver::MuteInput(UWORD Input)
{
    if (Input < mNumberOfInputs)
        mChannelMapper->SetUnitInputGain(Input, GAIN_OFF);
}

void cUnitMicPreInputDriver::UnMuteInput(UWORD Input)
{
    if (Input < mNumberOfInputs)
        mChannelMapper->SetUnitInputGain(Input, mTrims[Input]);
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
