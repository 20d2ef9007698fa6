#pragma once

#include "app/context/ConnectedUnit.h"
#include "app/hub/HubBackend.h"
#include "model/protocol/PSUStatus.h"

/// Whether the unit's power supplies work.
class cPSUStatusBackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, psu1Driver, nPSUStatus::WORKS[0])
    HUB_PARAMETER(mHub, psu2Driver, nPSUStatus::WORKS[1])

public:
    explicit cPSUStatusBackend(const sConnectedUnit &Unit)
        : cHubBackend("SM PSUStatus Hub", Unit.ConnectedUnitPath(nPSUStatus::OBJECT.mName),
                      nPSUStatus::OBJECT.mParameters)
    {
    }
};
