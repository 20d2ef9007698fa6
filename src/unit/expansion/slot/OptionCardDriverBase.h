#pragma once

#include "unit/board/SPIDevice.h"
#include "unit/board/UnitHardware.h"

class cNonVolatileStorageManager;

/// A card in the I/O port. Each has an FPGA that the unit programs, a program register, and a chip select for its data.
class cOptionCardDriverBase {
public:
    virtual ~cOptionCardDriverBase() = default;

    /// Programs the FPGA; false, with a trace, when it does not run afterwards.
    virtual bool SetupCard();
    /// What remains to be set up once the outputs are on.
    virtual void DoMoreSetup() { }
    virtual void CreateNetObjects(cNonVolatileStorageManager &) { }
    virtual void SetRecallFlag(const bool & /*IsRecalled*/) { }
    virtual void TickEvent() { }

protected:
    struct sFPGA {
        /// What the program register holds while nothing is done.
        UBYTE mIdle;
        eDeviceImage mImage;
        const char *mFailure = "FPGA Programming failed";
    };

    cOptionCardDriverBase(const sUnitHardware &Hardware, const sFPGA &FPGA);

    void SetupProgReg(UBYTE Value) { mProgramRegister.Write({Value}); }

    const sUnitHardware &mHardware;
    const sSPIDevice mProgramRegister;
    const sSPIDevice mData;

private:
    const sFPGA mFPGA;
};
