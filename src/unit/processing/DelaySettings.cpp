/*
 * Keeps the display units for delays and the air temperature as plain stored settings; the base
 * class does the work, and the constructor only starts it and then sets the recall flag to NEVER.
 */
#include "DelaySettings.h"

#include "model/protocol/DelaySettings.h"

using namespace nDelaySettings;

namespace {

constexpr sUnitSetting SETTINGS[] = {Setting(INPUT_UNITS), Setting(ZONE_UNITS), Setting(XOVER_UNITS),
                                     Setting(TEMPERATURE)};
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 0xD66A,
                                  .mSentinelEnd = 0x76FE,
                                  .mVersionTrace = "Mismatched version numbers"};

} // namespace

cDelaySettings::cDelaySettings(cNonVolatileStorageManager &Storage) : cUnitSettings(OBJECT.mName, TABLE, Storage)
{
    Start();
    SetRecallFlag(NEVER);
}

cDelaySettings::~cDelaySettings()
{
    Unregister();
}
