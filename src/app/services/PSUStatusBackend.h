#pragma once

#include "app/context/ConnectedUnit.h"
#include "app/hub/HubBackend.h"

/// Whether the unit's power supplies work.
class cPSUStatusBackend : public cHubBackend {
    Q_OBJECT
    HUB_DRIVER(mHub, Bool, psu1Driver, 0x1000)
    HUB_DRIVER(mHub, Bool, psu2Driver, 0x1001)

public:
    explicit cPSUStatusBackend(const sConnectedUnit &Unit)
        : cHubBackend("SM PSUStatus Hub", Unit.ConnectedUnitPath("Unit PSU Status Monitor"), 2)
    {
    }
};
