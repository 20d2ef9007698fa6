#pragma once

#include "SoftControls.h"

#include "base/ZemUnitType.h"

/// The keys and the screen of a Zem-32 or Zem-16.
namespace nFrontPanel {

inline constexpr sObject OBJECT{"Unit Front Panel", 45};

/// Of the eight keys that parameters are numbered for.
constexpr int NumberOfKeys(nZemUnitType::eZemUnitType Type)
{
    return Type == nZemUnitType::ZEM_32_TINDLE ? 8 : Type == nZemUnitType::ZEM_16_MOBBET ? 4 : 0;
}
inline constexpr sSoftControlParameters KEYS{
    .mKeys = 8, .mKeyStates = 0x1003, .mLEDStates = 0x100B, .mSettings = {0x1015, 0x101D, 0x1025}};

enum eScreenKey { UP, DOWN, SELECT };
inline constexpr sIndexed<sFlagParameter> SCREEN_KEY{{0x1000}, 3};

/// These keys and the LEDs are objects of their own, with one parameter.
inline constexpr const char *SCREEN_KEY_OBJECTS[] = {"Unit Front Panel Up Switch", "Unit Front Panel Down Switch",
                                                     "Unit Front Panel Select Switch"};
inline constexpr sBlock LED{"Unit Front Panel LED ", 1};
inline constexpr sByteParameter STATE{0x1000};

inline constexpr int WIDTH = 160;
inline constexpr int HEIGHT = 128;
/// What has changed on the screen: an sPart, then red, green and blue of its pixels, column after column. Only a large
/// change has a first part. A new subscriber of the last part gets the whole screen.
inline constexpr sRecordParameter FIRST_PART{0x1013};
inline constexpr sRecordParameter LAST_PART{0x1014};

struct sPart {
    UBYTE mX = 0;
    UBYTE mY = 0;
    UBYTE mWidth = 0;
    UBYTE mHeight = 0;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mX, Record.mY, Record.mWidth, Record.mHeight);
    }
};

} // namespace nFrontPanel

/// The brightness of a front panel; units without one do not have it.
namespace nFrontPanelBrightness {

inline constexpr sObject OBJECT{"Unit Front Panel Brightness", 3};

inline constexpr sWordParameter SCREEN{.mId = 0x1000, .mDefault = 0xFFFF};
inline constexpr sWordParameter LEDS{.mId = 0x1001, .mDefault = 0xFFFF};
inline constexpr sWordParameter KEYS{.mId = 0x1002, .mDefault = 0xFFFF};

} // namespace nFrontPanelBrightness

/// The coloured light on the unit's front.
namespace nRGBLED {

inline constexpr sObject OBJECT{"Front Panel RGB LED", 4};

/// Red, green and blue.
inline constexpr sIndexed<sWordParameter> COLOUR{{.mId = 0x1000, .mMax = 255}, 3};
/// Only set: the colours can't be read together.
inline constexpr sListParameter<UBYTE> ALL_COLOURS{0x1003, 3};

} // namespace nRGBLED
