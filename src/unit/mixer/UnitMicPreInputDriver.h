#pragma once

#include "AnalogueInput.h"
#include "ChannelMapper.h"

#include "base/ZemUnitType.h"
#include "unit/board/HWGPIODriver.h"
#include "unit/board/SPIMaster.h"

#include <array>

/// The unit's own mic preamps. A gain becomes a coarse code for the preamp and a fine digital trim for the channel map;
/// the codes, pads and phantom powers go to the board in one frame.
class cUnitMicPreInputDriver : public cInputDriverBase {
public:
    static constexpr UBYTE MOST_INPUTS = 12;

    cUnitMicPreInputDriver(cSPIMasterBase &SPIMaster, cHWGPIODriverBase &GPIODriver,
                           nZemUnitType::eZemUnitType UnitType);
    ~cUnitMicPreInputDriver() override;

    /// By the preamp board; a Zem-64, with a trace, for one that is not known.
    nZemUnitType::eZemUnitType GetZemUnitType() const;
    UBYTE NumberOfInputs() const { return mNumberOfInputs; }
    /// "Unit Analogue Input, Number 01" and so on. They write their stored settings at once.
    void CreateNetObjects(cNonVolatileStorageManager &Storage, cChannelMapper &ChannelMapper);

    void SetGain(UWORD Input, GAIN Gain) override;
    void SetPad(UWORD Input, bool On) override;
    void SetPhPwr(UWORD Input, bool On) override;
    void MuteInput(UWORD Input) override;
    void UnMuteInput(UWORD Input) override;
    cAnalogueInput *GetAnalogueInput(UWORD Input) const override;

    /// What the board does with the settings, a step for each call.
    void TickEvent();

private:
    void SetInputBit(UWORD Input, int Bit, bool On);

    cSPIMasterBase &mSPIMaster;
    cHWGPIODriverBase &mGPIODriver;
    const UBYTE mBoardId;
    const UBYTE mNumberOfInputs;
    cChannelMapper *mChannelMapper = nullptr;
    std::array<UBYTE, MOST_INPUTS> mGainCodes;
    std::array<GAIN, MOST_INPUTS> mTrims = {};
    /// Two bits for each input: phantom power, pad.
    std::array<UBYTE, 3> mPadsAndPhantomPowers = {0xAA, 0xAA, 0xAA};
    bool mFramePending = false;
    enum { eHeld, eReleaseDue, eReleased } mOutputs = eHeld;
    std::vector<std::unique_ptr<cAnalogueInput>> mInputs;
};
