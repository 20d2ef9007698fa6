/*
 * Runs the expansion module as a state machine, in which each tick does the step of the present
 * state and gets the next one. From a restart the path leads over the version check, and if needed
 * over erasing, programming and verifying the flash, to the release of the FPGAs, the wait for
 * their boot and the memory tests. After that each tick serves the temperature sensors and the
 * fan. mFlashAddress is the cursor that the flash steps share, and mNextState says where to go
 * after waiting for the flash or enabling writing.
 */
#include "AEC16ModuleDriver.h"

#include "base/Trace.h"
#include "zunet/objects/ZuNetMessage.h"

#include <algorithm>

using namespace std::chrono_literals;
using tBytes = sSPIDevice::tBytes;

namespace {

constexpr int MAX_BOOT_ATTEMPTS = 5;
constexpr auto DRAM_TEST_BOOT_TIME_LIMIT_SECONDS = 70s;
constexpr auto DDR_CALIBRATION_DELAY_MS = 250ms;
constexpr int SPI_TEST_EXPECTED_BYTE = 0x17;

constexpr int INITIAL_FAN_SPEED_PERCENT = 85;
constexpr int LEAST_FAN_PERCENT = 30;
constexpr float TARGET_CORE_TEMPERATURE_CELCIUS = 65;
constexpr float HIGHEST_CORE_TEMPERATURE = 90;
constexpr float FAN_CONTROL_KP = 1;

// What a frame begins with.
constexpr UBYTE TO_FLASH = 0x04;
constexpr UBYTE TO_CONTROL = 0x05;

enum eFlashCommand : UBYTE {
    FLASH_PROGRAM = 0x02,
    FLASH_READ = 0x03,
    FLASH_READ_STATUS = 0x05,
    FLASH_WRITE_ENABLE = 0x06,
    FLASH_ERASE_SECTOR = 0x20,
    FLASH_ERASE_BLOCK = 0xD8,
};
constexpr UBYTE FLASH_BUSY = 0x01;
constexpr ULONG PAGE_SIZE_BYTES = 0x100;
constexpr ULONG BLOCK_SIZE_BYTES = 0x10000;
// A single byte just below 4 MiB (0x400000) that tells which image the flash holds.
constexpr ULONG VERSION_ADDRESS = 0x3FFFFF;
constexpr UBYTE QUICK_MEMORY_TEST_FLASH_VERSION = 253;

// The answer to a control frame.
enum { STATUS_BYTE = 1, FAN_BYTE };
constexpr UBYTE RESET_ASSERTED = 0x40;
constexpr UBYTE BOOT_COMPLETE = 0x80;
constexpr UBYTE FAN_STALLED = 255;

// The address goes out as 24 bits, high byte first: VERSION_ADDRESS becomes 3F FF FF.
tBytes FlashFrame(eFlashCommand Command, ULONG Address, const tBytes &Data = {})
{
    tBytes Frame{TO_FLASH, Command, UBYTE(Address >> 16), UBYTE(Address >> 8), UBYTE(Address)};
    std::ranges::copy(Data, std::back_inserter(Frame));
    return Frame;
}

// SPI sends and receives at the same time, so Count zero bytes follow the command to clock the
// data in, and the data are the last Count bytes of the answer.
tBytes ReadFlash(const sSPIDevice &Module, ULONG Address, ULONG Count)
{
    const tBytes Answer = Module.Exchange(FlashFrame(FLASH_READ, Address, tBytes(Count)));
    return {Answer.end() - Count, Answer.end()};
}

} // namespace

ULONG cFPGASystemControl::ReadGPIO() const
{
    constexpr UBYTE READ_GPIO = 2 << 5 | 0x0C;
    constexpr std::size_t FRAME_LENGTH = 15;
    constexpr std::size_t BEFORE_WORD = 10;
    tBytes Frame{mFPGA, READ_GPIO};
    // Filled up with zeros to the length of the answer, as only bytes sent bring bytes back.
    Frame.resize(FRAME_LENGTH);
    Frame = mDevice.Exchange(Frame);
    ULONG Word = 0;
    cFieldReader(Frame.data() + BEFORE_WORD, sizeof Word).Field(Word);
    return Word;
}

cAEC16ModuleDriver::cAEC16ModuleDriver(cSPIMasterBase &SPIMaster, std::span<const UBYTE> Image)
    : mSensors{{{SPIMaster, CHIP_SELECT_EXPANSION_MODULE, "AEC FPGA 0"},
                {SPIMaster, CHIP_SELECT_EXPANSION_MODULE, "AEC FPGA 1"}}},
      mModule{SPIMaster, CHIP_SELECT_EXPANSION_MODULE, 48000}, mImage(Image), mBootStartTime(SPIMaster.Now()),
      mFanPercent(INITIAL_FAN_SPEED_PERCENT)
{
    // Works out mFanSpeed, which would otherwise be 0 in the first control frame.
    SetFanSpeedPercent(INITIAL_FAN_SPEED_PERCENT);
}

void cAEC16ModuleDriver::DoNextTransaction()
{
    // This can replace the state by RESTART or FAILED, and Step acts on that in the same tick.
    if (mState != RUNNING && mState != FAILED)
        WatchBootTime();
    mState = Step();
}

// The limit counts from construction or from the last restart, and flash work falls under it too.
// Four overruns each lead to a restart and the fifth to FAILED, so a silent module is given up
// after five spans of 70 s, about 350 s.
void cAEC16ModuleDriver::WatchBootTime()
{
    if (mModule.mMaster.Now() - mBootStartTime <= DRAM_TEST_BOOT_TIME_LIMIT_SECONDS)
        return;
    mBootStartTime = mModule.mMaster.Now();
    mState = ++mBootAttempts < MAX_BOOT_ATTEMPTS ? RESTART : FAILED;
    if (mState == FAILED)
        ERR_TRACE("Expansion module boot failed after %d attempts", mBootAttempts);
}

cAEC16ModuleDriver::eState cAEC16ModuleDriver::Step()
{
    switch (mState) {
    case RESTART:
        mModule.Write(ControlFrame(true));
        return CHECK_VERSION;
    case CHECK_VERSION:
        return CheckVersion();
    // Flash chips drop the write enable after each erase or program command, so each of these
    // needs a pass through here first.
    case ENABLE_WRITING:
        mModule.Write({TO_FLASH, FLASH_WRITE_ENABLE});
        return mNextState;
    // The version goes first and is written last, after verifying. If the work is broken off in
    // between, the flash has no valid version, and the next start writes the image again.
    case ERASE_VERSION:
        mModule.Write(FlashFrame(FLASH_ERASE_SECTOR, VERSION_ADDRESS));
        mFlashAddress = 0;
        return Via(WAIT_FOR_FLASH, ERASE_BLOCKS);
    case ERASE_BLOCKS:
        return EraseBlock();
    // Polls once a tick. When the flash is ready, erasing and programming go over ENABLE_WRITING,
    // which finds its way on by the same mNextState; verifying and releasing need no write enable.
    case WAIT_FOR_FLASH:
        if (mModule.Exchange({TO_FLASH, FLASH_READ_STATUS, 0}).back() & FLASH_BUSY)
            return WAIT_FOR_FLASH;
        return mNextState == ERASE_BLOCKS || mNextState == PROGRAM ? ENABLE_WRITING : mNextState;
    case PROGRAM:
        return ProgramPage();
    case VERIFY:
        return VerifyPage();
    case WRITE_VERSION:
        mModule.Write(FlashFrame(FLASH_PROGRAM, VERSION_ADDRESS, {QUICK_MEMORY_TEST_FLASH_VERSION}));
        return Via(WAIT_FOR_FLASH, RELEASE);
    case RELEASE:
        mModule.Write(ControlFrame());
        return WAIT_FOR_BOOT;
    case WAIT_FOR_BOOT:
        return WaitForBoot();
    case SETTLE:
        mModule.mMaster.Wait(DDR_CALIBRATION_DELAY_MS);
        return CHECK_MEMORY_TESTS;
    // Failed tests are only traced: the module goes to RUNNING in either case.
    case CHECK_MEMORY_TESTS:
        CheckMemoryTests();
        return RUNNING;
    case RUNNING:
        RegulateFan();
        break;
    case FAILED:
        break;
    }
    return mState;
}

// First must be WAIT_FOR_FLASH or ENABLE_WRITING, the two states that look at mNextState.
cAEC16ModuleDriver::eState cAEC16ModuleDriver::Via(eState First, eState Next)
{
    mNextState = Next;
    return First;
}

// Each control frame sets the fan as well, even one that is sent only to ask for the status.
tBytes cAEC16ModuleDriver::ControlFrame(bool Restart) const
{
    constexpr UBYTE RESTART_FPGAS = 0x01;
    constexpr UBYTE LET_FPGAS_RUN = 0xFE;
    return {TO_CONTROL, mFanSpeed, Restart ? RESTART_FPGAS : LET_FPGAS_RUN};
}

std::span<const UBYTE> cAEC16ModuleDriver::Page() const
{
    // The cursor can lie beyond the end, where subspan must not start, hence the limit. An image
    // of 0x180 bytes gives 256 bytes at 0, 128 at 0x100 and none at 0x200.
    const auto Rest = mImage.subspan(std::min<std::size_t>(mFlashAddress, mImage.size()));
    return Rest.first(std::min<std::size_t>(PAGE_SIZE_BYTES, Rest.size()));
}

// Only the version is compared, not the image, so a changed image reaches the flash only with
// another version number.
cAEC16ModuleDriver::eState cAEC16ModuleDriver::CheckVersion()
{
    const bool HoldsImage = ReadFlash(mModule, VERSION_ADDRESS, 1).front() == QUICK_MEMORY_TEST_FLASH_VERSION;
    if (HoldsImage || !mImage.empty())
        DIAGNOSTIC_TRACE("AEC12 card quick memory test mode enabled. AEC will not work.");
    return HoldsImage || mImage.empty() ? RELEASE : Via(ENABLE_WRITING, ERASE_VERSION);
}

// An image of 0x18000 bytes has the blocks at 0 and 0x10000 erased; at 0x20000 the page is empty,
// and programming starts again from 0.
cAEC16ModuleDriver::eState cAEC16ModuleDriver::EraseBlock()
{
    if (Page().empty()) {
        mFlashAddress = 0;
        return Via(WAIT_FOR_FLASH, PROGRAM);
    }
    mModule.Write(FlashFrame(FLASH_ERASE_BLOCK, mFlashAddress));
    mFlashAddress += BLOCK_SIZE_BYTES;
    return Via(WAIT_FOR_FLASH, ERASE_BLOCKS);
}

// Starting from 0 in steps of 256 keeps each write within one flash page, where a longer or
// shifted one would wrap round to the start of the page.
cAEC16ModuleDriver::eState cAEC16ModuleDriver::ProgramPage()
{
    const auto Bytes = Page();
    if (Bytes.empty()) {
        mVerifyFailed = false;
        mFlashAddress = 0;
        return Via(WAIT_FOR_FLASH, VERIFY);
    }
    mModule.Write(FlashFrame(FLASH_PROGRAM, mFlashAddress, tBytes(Bytes.begin(), Bytes.end())));
    mFlashAddress += PAGE_SIZE_BYTES;
    return Via(WAIT_FOR_FLASH, PROGRAM);
}

// A mismatch is traced in one tick and leads to FAILED in the next, which no restart follows. The
// version stays unwritten.
cAEC16ModuleDriver::eState cAEC16ModuleDriver::VerifyPage()
{
    if (mVerifyFailed) {
        ERR_TRACE("Expansion module programming operation failed");
        return FAILED;
    }
    const auto Wanted = Page();
    if (Wanted.empty())
        return Via(ENABLE_WRITING, WRITE_VERSION);
    const tBytes Found = ReadFlash(mModule, mFlashAddress, PAGE_SIZE_BYTES);
    // The last page may be shorter than what was read. The comparison ends with the shorter range,
    // so 128 equal bytes of 128 count as a match whatever lies behind them.
    const auto Equal = std::size_t(std::ranges::mismatch(Wanted, Found).in1 - Wanted.begin());
    mVerifyFailed = Equal < Wanted.size();
    if (mVerifyFailed)
        ERR_TRACE("Expansion module program verify failed, address 0x%06x, aborting", unsigned(mFlashAddress + Equal));
    mFlashAddress += PAGE_SIZE_BYTES;
    return VERIFY;
}

cAEC16ModuleDriver::eState cAEC16ModuleDriver::WaitForBoot()
{
    // If the frame comes back as it was sent, its second byte is the fan speed. At 85 % that is
    // 216 or 0xD8, which has both status bits set and would pass for a finished boot.
    const tBytes Answer = mModule.Exchange(ControlFrame());
    // Nothing has answered: the fan's byte is no status.
    if (Answer == ControlFrame())
        return WAIT_FOR_BOOT;
    const bool InReset = Answer[STATUS_BYTE] & RESET_ASSERTED;
    // Traced once when the reset appears, not on each poll while it lasts.
    if (!std::exchange(mResetAsserted, InReset) && InReset)
        ERR_TRACE("Expansion module on-board reset asserted");
    return Answer[STATUS_BYTE] & BOOT_COMPLETE ? SETTLE : WAIT_FOR_BOOT;
}

void cAEC16ModuleDriver::CheckMemoryTests() const
{
    // A bit for each that has passed, and above them the mark of a working link.
    constexpr const char *TESTS[] = {"fabric DDR 0 calibration", "fabric DDR 1 calibration", "PS DDR test"};
    bool AllPassed = true;
    for (UBYTE FPGA = 0; FPGA < NUMBER_OF_AEC_FPGAS; ++FPGA) {
        const auto Status = UBYTE(cFPGASystemControl(mModule.mMaster, FPGA).ReadGPIO());
        // With 0xBF the upper five bits give 0x17 and all three tests have passed; 0xBB has the
        // same mark, but bit 2 is clear, so the PS DDR test is reported.
        if (const int Mark = Status >> std::size(TESTS); Mark != SPI_TEST_EXPECTED_BYTE) {
            ERR_TRACE("AEC FPGA %d SPI communication failed (expected 0x%02X. received 0x%02X)", FPGA,
                      SPI_TEST_EXPECTED_BYTE, Mark);
            // Without the mark the test bits tell nothing, so they are skipped.
            AllPassed = false;
            continue;
        }
        for (std::size_t Test = 0; Test < std::size(TESTS); ++Test) {
            if (Status >> Test & 1)
                continue;
            ERR_TRACE("AEC FPGA %d %s failed.", FPGA, TESTS[Test]);
            AllPassed = false;
        }
    }
    if (AllPassed)
        DIAGNOSTIC_TRACE("AEC12 card all DDR tests passed.");
}

void cAEC16ModuleDriver::RegulateFan()
{
    for (cMixFPGASensorsDriver &Sensor : mSensors)
        Sensor.TickEvent();
    // The speed stays as it is until both sensors have a reading, since the hotter FPGA decides.
    if (!std::ranges::all_of(mSensors, &cMixFPGASensorsDriver::mReadingTaken))
        return;
    mHighestCoreTemperature = std::max(GetDeviceCoreTemperature(0), GetDeviceCoreTemperature(1));
    if (mHighestCoreTemperature > HIGHEST_CORE_TEMPERATURE)
        ERR_TRACE("AEC12 card core temperature %.1f exceeds maximum!", double(mHighestCoreTemperature));
    // Each degree off the target moves the fan by one percent from where it stands: at 85 %, 70
    // degrees give 90 % and 60 degrees give 80 %.
    const float Excess = mHighestCoreTemperature - TARGET_CORE_TEMPERATURE_CELCIUS;
    mFanPercent = std::clamp(int(float(mFanPercent) + FAN_CONTROL_KP * Excess), LEAST_FAN_PERCENT, 100);
    SetFanSpeedPercent(UBYTE(mFanPercent));

    // This exchange also sends the speed just set. Below, only a change of the stalled state is
    // traced.
    const bool Stalled = mModule.Exchange(ControlFrame())[FAN_BYTE] == FAN_STALLED;
    if (std::exchange(mFanStalled, Stalled) == Stalled)
        return;
    if (Stalled)
        ERR_TRACE("AEC12 Expansion Module fan stalled");
    else
        NOTIF_TRACE("AEC12 Expansion Module fan no longer stalled");
}

void cAEC16ModuleDriver::SetFanSpeedPercent(UBYTE Percent)
{
    // Too low a request gives full speed rather than the minimum, so that a wrong value cools too
    // much and not too little.
    if (Percent < LEAST_FAN_PERCENT) {
        ERR_TRACE("Expansion module minimum fan speed is %d%%", LEAST_FAN_PERCENT);
        Percent = 100;
    }
    // Percent to a byte, rounded down: 30 gives 76, 85 gives 216, 100 gives 255.
    mFanSpeed = UBYTE(std::min<int>(Percent, 100) * 255 / 100);
}
