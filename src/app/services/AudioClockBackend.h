#pragma once

#include "app/context/PageContext.h"
#include "ui/drivers/SwitchDrivers.h"

/// Where the unit takes its audio clock from, and whether it has locked to it.
class cAudioClockBackend {
public:
    explicit cAudioClockBackend(cPageContext &Context)
    {
        mSource.Link(Context.Path("Audio Clock Source"), PARAMETER_BASE, false, true, true);
        mLock.Link(Context.Path("PLL Locked"), PARAMETER_BASE, false, true, true);
        Context.mShown.clockSourceSelectorDriver = &mSource;
        Context.mShown.audioSyncLockDriver = &mLock;
    }

private:
    cQtIntegerSwitchDriver mSource{"SM Clock Source Selector"};
    cQtBooleanSwitchDriver mLock{"SM Audio Sync Lock"};
};
