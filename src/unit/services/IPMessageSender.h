#pragma once

#include "model/scenes/CustomIPMessageForPresets.h"

#include <atomic>
#include <memory>

/// Sends bytes to a host in the network, without waiting for it. That goes on when the sender is deleted. When too many
/// messages are on their way, the next one is given up at once.
class cIPMessageSender {
public:
    explicit cIPMessageSender(const sCustomIPMessageForPresets &Message);

    /// Whether the message has been sent or given up.
    bool GetFinished() const { return *mFinished; }
    /// Gives up all messages that are on their way.
    static void StopAll();

private:
    std::shared_ptr<const std::atomic<bool>> mFinished;
};
