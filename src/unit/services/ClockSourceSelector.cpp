#include "ClockSourceSelector.h"

#include "base/Trace.h"

namespace {

constexpr sUnitSetting SETTINGS[] = {{0x1000, FORM_BYTE, 0}};
constexpr UBYTE INFORM_ORDER[] = {0};
constexpr sSettingsTable TABLE = {SETTINGS, INFORM_ORDER, 0x5C10, 0x2C0C, 1, "Version number mismatch, Version  = %d"};

} // namespace

cClockSourceSelector::cClockSourceSelector(cNonVolatileStorageManager &Storage)
    : cUnitSettings("Audio Clock Source", TABLE, Storage)
{
    Start();
}

cClockSourceSelector::~cClockSourceSelector()
{
    Unregister();
}

cPLLStatusDriver::cPLLStatusDriver(const cClockSourceSelectorDriver &Selector)
    : cSwitchBaseDriver("PLL Locked", true), mSelector(Selector)
{
}

UBYTE cPLLStatusDriver::ReadSwitch()
{
    return BoolToUBYTE(mSelector.GetPLLLocked());
}

void cPLLStatusDriver::WriteSwitch(UBYTE)
{
    ERR_TRACE("PLL Locked should be read only");
}
