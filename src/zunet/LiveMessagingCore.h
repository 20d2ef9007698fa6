#pragma once

#include "MessagingCore.h"

#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/SyscallThread.h"

#include <optional>

/// The messaging core of a program, with its threads, for as long as it lives. Main thread.
class cLiveMessagingCore {
public:
    cLiveMessagingCore();
    /// Every net object has gone by then.
    ~cLiveMessagingCore();
    cLiveMessagingCore(const cLiveMessagingCore &) = delete;
    cLiveMessagingCore &operator=(const cLiveMessagingCore &) = delete;

    /// Messages are delivered from here on. What expects them from the start exists already.
    void Start();

    cNetworkConnection &GetNetwork() { return *mNetwork; }

private:
    cNetworkConnection *const mNetwork;
    std::optional<cSyscallThread> mSyscallThread;
    std::optional<cActionTickDriver> mTickDriver;
};
