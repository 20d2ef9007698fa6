#include "DelaySettings.h"

#include "model/protocol/DelaySettings.h"

using namespace nDelaySettings;

namespace {

constexpr sUnitSetting SETTINGS[] = {Setting(INPUT_UNITS), Setting(ZONE_UNITS), Setting(XOVER_UNITS),
                                     Setting(TEMPERATURE)};
constexpr sSettingsTable TABLE = {SETTINGS, TABLE_ORDER<4>, 0xD66A, 0x76FE, 1, "Mismatched version numbers"};

} // namespace

cDelaySettings::cDelaySettings(cNonVolatileStorageManager &Storage) : cUnitSettings(OBJECT.mName, TABLE, Storage)
{
    Start();
    SetRecallSafe(true);
}

cDelaySettings::~cDelaySettings()
{
    Unregister();
}
