#include "FrontPanelBrightness.h"

namespace {

constexpr SLONG BRIGHTEST = 0xFFFF;
constexpr sUnitSetting SETTINGS[] = {
    {0x1000, FORM_WORD, BRIGHTEST}, // screen
    {0x1001, FORM_WORD, BRIGHTEST}, // LEDs
    {0x1002, FORM_WORD, BRIGHTEST}, // keys
};
constexpr UBYTE INFORM_ORDER[] = {0, 1, 2};
constexpr sSettingsTable TABLE = {SETTINGS, INFORM_ORDER, 0x3B20, 0x0B23, 1, "Version number mismatch, Version  = %d"};

} // namespace

cFrontPanelBrightness::cFrontPanelBrightness(cNonVolatileStorageManager &Storage)
    : cUnitSettings("Unit Front Panel Brightness", TABLE, Storage)
{
    Start();
    SetRecallSafe(true);
}

cFrontPanelBrightness::~cFrontPanelBrightness()
{
    Unregister();
}
