#pragma once

#include "app/context/PageContext.h"
#include "model/protocol/Clock.h"
#include "ui/drivers/SwitchDrivers.h"

/// Where the unit takes its audio clock from, and whether it has locked to it.
class cAudioClockBackend {
public:
    explicit cAudioClockBackend(cPageContext &Context)
    {
        mSource.Link(Context.Path(nClockSource::OBJECT.mName), nClockSource::SOURCE.mId, false, true, true);
        mLock.Link(Context.Path(nClockLock::OBJECT.mName), nClockLock::LOCKED.mId, false, true, true);
        Context.mShown.clockSourceSelectorDriver = &mSource;
        Context.mShown.audioSyncLockDriver = &mLock;
    }

private:
    cQtIntegerSwitchDriver mSource{"SM Clock Source Selector"};
    cQtBooleanSwitchDriver mLock{"SM Audio Sync Lock"};
};
