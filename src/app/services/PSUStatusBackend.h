/*
 * Connects to the unit's power supply object through a hub of its own and offers the working state
 * of two supplies as properties for pages.
 */
#pragma once

#include "app/context/PageContext.h"
#include "app/hub/HubBackend.h"
#include "model/protocol/PSUStatus.h"

/// Whether the unit's power supplies work.
class cPSUStatusBackend : public cHubBackend {
    Q_OBJECT
    HUB_PARAMETER(mHub, psu1Driver, nPSUStatus::WORKS[0])
    HUB_PARAMETER(mHub, psu2Driver, nPSUStatus::WORKS[1])

public:
    explicit cPSUStatusBackend(cPageContext &Context)
        : cHubBackend("SM PSUStatus Hub", Context.Path(nPSUStatus::OBJECT.mName), nPSUStatus::OBJECT.mParameters)
    {
    }
};
