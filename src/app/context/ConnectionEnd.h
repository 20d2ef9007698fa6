#pragma once

#include "ConnectedUnit.h"

#include "zunet/objects/Syscall.h"

/// True also while the pages do not know it yet.
inline bool HasConnectionEnded(const sConnectedUnit &Unit)
{
    // Who takes a connection down holds the lock until it is gone.
    const cPollLock Lock;
    return !Unit.mPathPrefix.empty() && !DoesNetworkConnectionExist(Unit.NameInPaths());
}
