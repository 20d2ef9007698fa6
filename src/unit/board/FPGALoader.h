#pragma once

#include "SPIMaster.h"

/// How an option card's FPGA takes its image over the serial bus.
struct sFPGALoading {
    eSPIChipSelect mDataChipSelect;
    eSPIChipSelect mControlChipSelect;
    eSPIChipSelect mStatusChipSelect;
    UBYTE mControlLength;
    UBYTE mStatusLength;
    UBYTE mProgramMask;
    UBYTE mInitMask;
    UBYTE mDoneMask;
    /// Which byte of the control word carries the program bits.
    UBYTE mFirstControlByte;
    UWORD mDataClockkHz;
    UWORD mControlClockkHz;
    UBYTE mControlIdleValue;
};

/// Sends the image; true when the FPGA says that it runs.
bool LoadFPGA(cSPIMasterBase &SPIMaster, const sFPGALoading &Loading, const UBYTE *Image, ULONG ImageSize);
