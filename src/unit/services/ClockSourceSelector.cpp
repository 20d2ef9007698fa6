#include "ClockSourceSelector.h"

#include "base/Trace.h"
#include "model/protocol/Clock.h"

namespace {

constexpr sUnitSetting SETTINGS[] = {Setting(nClockSource::SOURCE)};
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 0x5C10,
                                  .mSentinelEnd = 0x2C0C,
                                  .mVersionTrace = "Version number mismatch, Version  = %d"};

} // namespace

cClockSourceSelector::cClockSourceSelector(cNonVolatileStorageManager &Storage)
    : cUnitSettings(nClockSource::OBJECT.mName, TABLE, Storage)
{
    Start();
}

cClockSourceSelector::~cClockSourceSelector()
{
    Unregister();
}

cPLLStatusDriver::cPLLStatusDriver(cHWGPIODriverBase &Board)
    : cSwitchBaseDriver(nClockLock::OBJECT.mName, true), mBoard(Board)
{
}

UBYTE cPLLStatusDriver::ReadSwitch()
{
    return BoolToUBYTE(mBoard.IsClockLocked());
}

void cPLLStatusDriver::WriteSwitch(UBYTE)
{
    ERR_TRACE("PLL Locked should be read only");
}
