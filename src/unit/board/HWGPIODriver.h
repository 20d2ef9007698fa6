#pragma once

#include "base/Types.h"

/// The board's outputs.
enum eHWGPIOIdents {
    GPO_UNIT_OUTPUTS_ON = 0,
    GPO_PREAMP_BOARD = 2,
    GPO_OPTION_SLOT_A = 3,
    GPO_OPTION_SLOT_B = 4,
    GPO_1 = 10,
    GPO_2 = 11,
};

/// The board's inputs.
inline constexpr UBYTE GPI_1 = 0;
inline constexpr UBYTE GPI_2 = 1;
inline constexpr UBYTE GPI_POWER_SUPPLY_1 = 21;
inline constexpr UBYTE GPI_POWER_SUPPLY_2 = 22;

class cHWGPIODriverBase {
public:
    virtual ~cHWGPIODriverBase() = default;
    virtual void SetGPOState(eHWGPIOIdents Output, bool On) = 0;
    virtual bool GetGPIState(UBYTE Input) = 0;
    /// Whether the audio runs by the word clock that was chosen.
    virtual bool IsClockLocked() = 0;
};

/// No board on a desktop: every input is off, and there is no clock to lock to.
class cHWGPIODriver : public cHWGPIODriverBase {
public:
    void SetGPOState(eHWGPIOIdents, bool) override { }
    bool GetGPIState(UBYTE) override { return false; }
    bool IsClockLocked() override { return false; }
};
