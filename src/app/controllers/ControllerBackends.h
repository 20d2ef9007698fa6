#pragma once

#include "IPCSimulatorBackend.h"
#include "IPCStatusHub.h"

/// The backends of the unit's own controls and of its controllers, in the order of making.
struct sControllerBackends {
    explicit sControllerBackends(cPageContext &Context) : mContext(Context)
    {
        mContext.mShown.internalGPIOManager = &mOwnControls;
    }

    /// The front panel is mirrored only while its window is open.
    void MirrorFrontPanel(bool Wanted)
    {
        if (Wanted == bool(mFrontPanel) || nFrontPanel::NumberOfKeys(mContext.mUnit.mType) == 0)
            return;
        const auto Before =
            std::exchange(mFrontPanel, Wanted ? std::make_unique<cFrontPanelBackend>(mContext) : nullptr);
        mContext.mShown.frontPanelBackend = mFrontPanel.get();
        emit mContext.ShownChanged();
    }

    cPageContext &mContext;

    cIPCUnitManager mOwnControls{mContext, "SM Internal GPIO Manager", nSystemManagerControllers::INTERNAL_GPIO_TYPE};
    cIPCStatusHub mHub{mContext};
    cIPCPopoutManager mSimulators{mContext};
    std::unique_ptr<cFrontPanelBackend> mFrontPanel;
};
