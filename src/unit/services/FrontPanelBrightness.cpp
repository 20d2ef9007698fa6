#include "FrontPanelBrightness.h"

#include "model/protocol/FrontPanel.h"

using namespace nFrontPanelBrightness;

namespace {

constexpr sUnitSetting SETTINGS[] = {Setting(SCREEN), Setting(LEDS), Setting(KEYS)};
constexpr sSettingsTable TABLE = {.mSettings = SETTINGS,
                                  .mSentinelBegin = 0x3B20,
                                  .mSentinelEnd = 0x0B23,
                                  .mVersionTrace = "Version number mismatch, Version  = %d"};

} // namespace

cFrontPanelBrightness::cFrontPanelBrightness(cNonVolatileStorageManager &Storage, const sRecall &Recall)
    : cUnitSettings(OBJECT.mName, TABLE, Storage)
{
    Start();
    SetRecallFlag(Recall.mFilter.mOther[sOtherSceneSafeRecallFilter::eFrontPanelBrightness]);
}

cFrontPanelBrightness::~cFrontPanelBrightness()
{
    Unregister();
}
