#pragma once

#include "ConfigRecords.h"

#include "zunet/objects/SeekObject.h"

#include <functional>

namespace CustomController {

/// Asks a unit which protocol its configuration manager speaks, and which clients it accepts.
class cConfigManagerVersionClient : private cSeekObject {
public:
    /// Complete is called on the syscall thread. A unit that has no answer counts as an old one: its version is
    /// unknown. When the connection ends meanwhile, the owner hears of that by itself.
    cConfigManagerVersionClient(const std::string &OwnerName, std::function<void(const sManagerVersion &)> Complete);
    ~cConfigManagerVersionClient() override { Unregister(); }

    /// The unit's name or address; empty for the unit in this process.
    void StartSeek(const std::string &Unit);

private:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;
    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

    const std::function<void(const sManagerVersion &)> mComplete;
    /// Where the answer is awaited from.
    std::optional<UWORD> mAskedConnection;
};

} // namespace CustomController
