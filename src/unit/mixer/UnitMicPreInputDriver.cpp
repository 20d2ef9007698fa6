/*
 * Turns gains, pads and phantom powers into bytes for the preamp board and trims for the channel
 * map. The setters store codes and bits and mark a frame as pending; TickEvent sends them all in
 * one SPI transaction, so several changes between two ticks share a frame. Trims take another path
 * and reach the channel mapper at once. CreateNetObjects has to run before gains are set or inputs
 * muted, because it supplies that mapper.
 */
#include "UnitMicPreInputDriver.h"

#include "PreampGains.h"

#include "base/Trace.h"

namespace {

constexpr int PHANTOM_POWER_BIT = 0;
constexpr int PAD_BIT = 1;
constexpr UWORD CLOCK_KHZ = 1000;

/// What the preamp board says that it is. The last two do not belong into a unit.
enum eBoardId : UBYTE {
    NO_BOARD = 0,
    ZEM_64_BOARD = 1,
    SECOND_ZEM_64_BOARD = 2,
    ZEM_32_BOARD = 16,
    ZEM_16_BOARD = 24,
    FOREIGN_BOARD = 32,
    SECOND_FOREIGN_BOARD = 40
};

/// Only a unit that was not told its type asks the board.
UBYTE BoardIdOf(nZemUnitType::eZemUnitType UnitType, cSPIMasterBase &SPIMaster)
{
    // The unit type is the index, so the entries must keep the order of the enum's values.
    constexpr UBYTE BY_TYPE[] = {NO_BOARD, ZEM_64_BOARD, ZEM_32_BOARD, ZEM_16_BOARD};
    if (std::size_t(UnitType) >= std::size(BY_TYPE)) {
        ERR_TRACE("Unknown unit type");
        return NO_BOARD;
    }
    UBYTE Id = BY_TYPE[UnitType];
    if (UnitType == nZemUnitType::ZEM_REAL_HW) {
        cSPIMasterBase::sSPIConfig Config{.mClockkHz = CLOCK_KHZ, .mRead = 1, .mChipSelect = CHIP_SELECT_MIC_PREAMPS};
        // The byte read from the board replaces the table's entry.
        SPIMaster.SPITransaction(Config, &Id, 1);
    }
    return Id;
}

// A foreign or unknown id is traced but still gets the full 12 inputs, so the result always fits
// the arrays.
UBYTE NumberOfInputsOf(UBYTE BoardId)
{
    if (BoardId == ZEM_16_BOARD)
        return 8;
    if (BoardId == FOREIGN_BOARD || BoardId == SECOND_FOREIGN_BOARD)
        ERR_TRACE("Wrong BoardID!");
    else if (BoardId != ZEM_64_BOARD && BoardId != SECOND_ZEM_64_BOARD && BoardId != ZEM_32_BOARD)
        ERR_TRACE("Unknown Board ID");
    return cUnitMicPreInputDriver::MOST_INPUTS;
}

} // namespace

cUnitMicPreInputDriver::cUnitMicPreInputDriver(cSPIMasterBase &SPIMaster, cHWGPIODriverBase &GPIODriver,
                                               nZemUnitType::eZemUnitType UnitType)
    : mSPIMaster(SPIMaster), mGPIODriver(GPIODriver), mBoardId(BoardIdOf(UnitType, SPIMaster)),
      mNumberOfInputs(NumberOfInputsOf(mBoardId))
{
    // The inputs beyond mNumberOfInputs keep this code for good, since SetGain ignores them, yet
    // the frame carries them too.
    mGainCodes.fill(PREAMP_GAINS[0].mCode);
}

cUnitMicPreInputDriver::~cUnitMicPreInputDriver() = default;

nZemUnitType::eZemUnitType cUnitMicPreInputDriver::GetZemUnitType() const
{
    if (mBoardId == ZEM_32_BOARD)
        return nZemUnitType::ZEM_32_TINDLE;
    if (mBoardId == ZEM_16_BOARD)
        return nZemUnitType::ZEM_16_MOBBET;
    if (mBoardId != ZEM_64_BOARD && mBoardId != SECOND_ZEM_64_BOARD)
        ERR_TRACE("Unknown Board ID");
    return nZemUnitType::ZEM_64_VARROW;
}

void cUnitMicPreInputDriver::CreateNetObjects(cNonVolatileStorageManager &Storage, cChannelMapper &ChannelMapper)
{
    // Needed before the loop: the new inputs write their stored settings at once, and SetGain
    // already uses the mapper.
    mChannelMapper = &ChannelMapper;
    for (int Input = 0; Input < mNumberOfInputs; ++Input)
        mInputs.push_back(std::make_unique<cAnalogueInput>(nMicPre::OF_UNIT.Name(Input), Storage, *this, UWORD(Input)));
    mFramePending = true;
}

void cUnitMicPreInputDriver::SetGain(UWORD Input, GAIN Gain)
{
    if (Input >= mNumberOfInputs)
        return;
    // Code and trim come from the same row, as only together they make up the gain.
    const int Row = PreampStepOf(Gain);
    mGainCodes[Input] = PREAMP_GAINS[Row].mCode;
    mTrims[Input] = PREAMP_GAINS[Row].mTrim;
    // Hands the new trim to the mapper, which also ends a mute.
    UnMuteInput(Input);
    mFramePending = true;
}

void cUnitMicPreInputDriver::MuteInput(UWORD Input)
{
    // Mutes in the channel map only. The preamp's code and mTrims stay, so UnMuteInput can restore
    // the level.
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
    // Four inputs share a byte, two bits each. The pad of input 5 is bit 2 * 1 + 1 = 3, mask 0x08,
    // of byte 5 / 4 = 1.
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
    // The driver keeps ownership. Before CreateNetObjects the list is empty, so any number gives
    // null.
    if (Input < mInputs.size())
        return mInputs[Input].get();
    ERR_TRACE("Invalid Port Number %d", Input);
    return nullptr;
}

// The first call sends the pending frame and the second one clears GPO_PREAMP_BOARD, so the board
// has its settings a tick before that. The state moves on even without a frame, hence
// CreateNetObjects has to come before the first tick.
void cUnitMicPreInputDriver::TickEvent()
{
    if (mOutputs == eReleaseDue) {
        mGPIODriver.SetGPOState(GPO_PREAMP_BOARD, false);
        mOutputs = eReleased;
    }
    if (std::exchange(mFramePending, false)) {
        const auto &Gains = mGainCodes;
        const auto &Bits = mPadsAndPhantomPowers;
        // The last input goes first. Each byte of bits serves four inputs: Bits[2] those from 8 to
        // 11, Bits[0] those from 0 to 3.
        UBYTE Frame[] = {Gains[11], Gains[10], Bits[2],  Gains[9], Gains[8], Gains[7], Gains[6], Bits[1],
                         Gains[5],  Gains[4],  Gains[3], Gains[2], Bits[0],  Gains[1], Gains[0]};
        cSPIMasterBase::sSPIConfig Config;
        Config.mClockkHz = CLOCK_KHZ;
        Config.mWriteOnly = 1;
        Config.mChipSelect = CHIP_SELECT_MIC_PREAMPS;
        mSPIMaster.SPITransaction(Config, Frame, sizeof Frame);
    }
    if (mOutputs == eHeld)
        mOutputs = eReleaseDue;
}
