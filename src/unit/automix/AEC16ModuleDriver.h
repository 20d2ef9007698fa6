#pragma once

#include "unit/board/MixFPGASensorsDriver.h"
#include "unit/board/SPIDevice.h"

#include <array>
#include <span>

/// Reads the status word of one FPGA of the echo canceller's module.
class cFPGASystemControl {
public:
    cFPGASystemControl(cSPIMasterBase &SPIMaster, UBYTE FPGA)
        : mDevice{SPIMaster, CHIP_SELECT_EXPANSION_MODULE, 2000}, mFPGA(FPGA)
    {
    }

    ULONG ReadGPIO() const;

private:
    const sSPIDevice mDevice;
    const UBYTE mFPGA;
};

/// Brings the echo canceller's module up, a step with each tick: writes its flash where that holds another image,
/// starts and checks its FPGAs, and then regulates its fan. It gives up on a module that does not come up.
class cAEC16ModuleDriver {
public:
    static constexpr int NUMBER_OF_AEC_FPGAS = 2;

    /// The image outlives the driver. Without one the module starts with what its flash holds.
    cAEC16ModuleDriver(cSPIMasterBase &SPIMaster, std::span<const UBYTE> Image);

    void DoNextTransaction();
    bool IsRunning() const { return mState == RUNNING; }

    /// The next control frame carries it.
    void SetFanSpeedPercent(UBYTE Percent);
    /// Degrees Celsius.
    float GetDeviceCoreTemperature(UBYTE FPGA) const { return mSensors.at(FPGA).mCoreTemperature; }
    float GetHighestCurrentCoreTemperatureCelcius() const { return mHighestCoreTemperature; }

    std::array<cMixFPGASensorsDriver, NUMBER_OF_AEC_FPGAS> mSensors;

private:
    enum eState {
        RESTART,
        CHECK_VERSION,
        ENABLE_WRITING,
        ERASE_VERSION,
        ERASE_BLOCKS,
        WAIT_FOR_FLASH,
        PROGRAM,
        VERIFY,
        WRITE_VERSION,
        RELEASE,
        WAIT_FOR_BOOT,
        SETTLE,
        CHECK_MEMORY_TESTS,
        RUNNING,
        FAILED,
    };

    void WatchBootTime();
    /// These do the step of a state, and return the next one.
    eState Step();
    eState CheckVersion();
    eState EraseBlock();
    eState ProgramPage();
    eState VerifyPage();
    eState WaitForBoot();
    /// The state First, which then leads to Next.
    eState Via(eState First, eState Next);
    void CheckMemoryTests() const;
    void RegulateFan();
    sSPIDevice::tBytes ControlFrame(bool Restart = false) const;
    /// Of the image at the cursor; empty behind its end.
    std::span<const UBYTE> Page() const;

    const sSPIDevice mModule;
    const std::span<const UBYTE> mImage;
    eState mState = RESTART;
    eState mNextState = CHECK_VERSION;
    ULONG mFlashAddress = 0;
    bool mVerifyFailed = false;
    bool mResetAsserted = false;
    std::chrono::steady_clock::time_point mBootStartTime;
    int mBootAttempts = 0;

    int mFanPercent;
    UBYTE mFanSpeed = 0;
    bool mFanStalled = false;
    float mHighestCoreTemperature = 0;
};
