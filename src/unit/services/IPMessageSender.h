#pragma once

#include "model/scenes/CustomIPMessageForPresets.h"

#include <atomic>
#include <memory>

/// Sends bytes to a host in the network, on a thread of its own. That goes on when the sender is deleted.
class cIPMessageSender {
public:
    explicit cIPMessageSender(const sCustomIPMessageForPresets &Message);

    /// Whether the message has been sent or given up.
    bool GetFinished() const { return *mFinished; }
    /// Gives up all messages that are on their way, and waits until their threads have ended.
    static void StopAll();

private:
    std::shared_ptr<const std::atomic<bool>> mFinished;
};
