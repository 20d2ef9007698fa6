#pragma once

#include "CoilStatusManager.h"
#include "ExpanderPort.h"

/// The unit's own Tether port.
class cGableDriver : public cExpanderPort {
public:
    explicit cGableDriver(const sParts &Parts) : cExpanderPort(cLinkFPGA::ON_MAIN_BOARD, Parts)
    {
        Link().FPGA().SetEthernetHeaders({});
        Link().FPGA().EnableOmniPort();
    }

    /// After each round of the slots one tick belongs to the PHY.
    void TickEvent()
    {
        if (std::exchange(mLinkCheckIsDue, false))
            Link().CheckLink();
        else
            mLinkCheckIsDue = Link().TickEvent();
    }

private:
    cCoilStatusManager mStatusManager;
    bool mLinkCheckIsDue = false;
};
