#pragma once

#include "Object.h"

/// Bit 0 is red, bit 1 green, bit 2 blue.
enum eRGBLEDColours : UBYTE { LED_OFF, LED_RED, LED_GREEN, LED_YELLOW, LED_BLUE, LED_MAGENTA, LED_CYAN, LED_WHITE };

/// Which of a surface's settings: what a key does when it is pressed or released, or what its LED shows.
struct sSoftControlPlace {
    enum eRole : UBYTE { PRESS, RELEASE, LED };
    static constexpr eRole ROLES[] = {PRESS, RELEASE, LED};

    eRole mRole = PRESS;
    int mKey = 0;
    int mLayer = 0;

    bool operator==(const sSoftControlPlace &) const = default;
};

/// The parameters of a surface with keys and as many LEDs. Each is the first of a run; 0 where the surface has none.
struct sSoftControlParameters {
    int mKeys = 0;
    int mLayers = 1;
    /// A byte for each key: 1 while it is down.
    UWORD mKeyStates = 0;
    /// An eRGBLEDColours for each LED.
    UWORD mLEDStates = 0;
    /// By role: a cSoftControlSetting for each key, layer after layer.
    UWORD mSettings[3] = {};

    constexpr sIndexed<sFlagParameter> KeyStates() const { return {{mKeyStates}, mKeyStates ? mKeys : 0}; }
    constexpr sIndexed<sByteParameter> LEDStates() const { return {{mLEDStates}, mLEDStates ? mKeys : 0}; }
    constexpr bool Has(sSoftControlPlace::eRole Role) const { return mSettings[Role] != 0; }

    constexpr sRecordParameter Setting(sSoftControlPlace Place) const
    {
        return SettingsOf(Place.mRole)[Place.mLayer][Place.mKey];
    }

    /// None when the number is not that of a setting.
    constexpr std::optional<sSoftControlPlace> PlaceOf(UWORD Id) const
    {
        for (const auto Role : sSoftControlPlace::ROLES) {
            if (const auto Cell = SettingsOf(Role).CellOf(Id))
                return sSoftControlPlace{Role, Cell->mColumn, Cell->mRow};
        }
        return {};
    }

private:
    constexpr sGrid<sRecordParameter> SettingsOf(sSoftControlPlace::eRole Role) const
    {
        return {{mSettings[Role]}, Has(Role) ? mLayers : 0, mKeys};
    }
};

namespace nSoftControls {

/// Of a surface that has several layers: the one that is in force.
inline constexpr sByteParameter LAYER{0x1005};

} // namespace nSoftControls

/// The unit's own two contacts and two outputs.
namespace nGPIO {

inline constexpr sObject OBJECT{"GPIO Manager", 10};
inline constexpr sSoftControlParameters KEYS{
    .mKeys = 2, .mKeyStates = 0x1000, .mLEDStates = 0x1002, .mSettings = {0x1004, 0x1006, 0x1008}};

inline constexpr sBlock INPUT{"GPI "};
inline constexpr sBlock OUTPUT{"GPO "};

} // namespace nGPIO

/// Keys that sound presses: each is down while its LED, which watches a meter, is lit.
namespace nLevelSensing {

inline constexpr sObject OBJECT{"level Sensing Soft Switch Manager", 40};
inline constexpr sSoftControlParameters KEYS{
    .mKeys = 10, .mKeyStates = 0x101E, .mLEDStates = 0x101E, .mSettings = {0x1000, 0x100A, 0x1014}};

} // namespace nLevelSensing
