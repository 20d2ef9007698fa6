/*
 * Opens one parameter hub on the unit's delay settings and hands four of its drivers to the
 * context's mShown. The hub is a plain member and ends with this object, so mShown's pointers need
 * this object to stay alive.
 */
#pragma once

#include "app/context/PageContext.h"
#include "model/protocol/DelaySettings.h"

/// How all pages, in all programs on the unit, show delays.
class cDelaySettingsBackend {
public:
    explicit cDelaySettingsBackend(cPageContext &Context)
        : mHub("SM Delay Settings", Context.Path(nDelaySettings::OBJECT.mName), nDelaySettings::OBJECT.mParameters)
    {
        Context.mShown.delaySettingsUnitInputDriver = mHub.Driver(nDelaySettings::INPUT_UNITS);
        Context.mShown.delaySettingsUnitZoneDriver = mHub.Driver(nDelaySettings::ZONE_UNITS);
        Context.mShown.delaySettingsUnitXOverDriver = mHub.Driver(nDelaySettings::XOVER_UNITS);
        Context.mShown.delaySettingsTemperatureDriver = mHub.Driver(nDelaySettings::TEMPERATURE);
    }

private:
    cParamHub mHub;
};
