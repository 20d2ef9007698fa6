#pragma once

#include "model/protocol/Object.h"
#include "unit/board/EthernetSwitchSetup.h"
#include "unit/objects/UnitSettings.h"

/// The object of a network card, as far as it opens and closes the card's port on the unit's Ethernet switch. That is
/// stored, but no matter of scenes.
template <const sFlagParameter &tParameter>
class cBridgingSwitch : public cUnitSettings {
public:
    cBridgingSwitch(const sObject &Object, cNonVolatileStorageManager &Storage, cEthernetSwitchSetup &Switch)
        : cUnitSettings(Object.mName, TABLE, Storage, UWORD(Object.mParameters - 1)), mSwitch(Switch)
    {
        Start();
    }
    ~cBridgingSwitch() override { Unregister(); }

private:
    static constexpr sUnitSetting SETTINGS[] = {Setting(tParameter)};
    static constexpr sSettingsTable TABLE = {
        .mSettings = SETTINGS, .mSentinelBegin = 0xF1EF, .mSentinelEnd = 0xA1F3, .mVersionTrace = ""};

    void Apply(int Setting) override { mSwitch.SetPortEnabledState(Value(Setting)); }
    void SetStatus(const cZuNetMessage &, bool) override { }

    cEthernetSwitchSetup &mSwitch;
};
