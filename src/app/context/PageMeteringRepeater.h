#pragma once

#include "ConnectedUnit.h"

#include "model/mixer/MeteringRepeaterBase.h"

#include <array>
#include <atomic>

/// Tells the pages' meters. A unit's meters would fill a slow network, so it takes a block of them only while somebody
/// listens to one of that block's meters, and a little longer: the next page may show it again.
class cPageMeteringRepeater : public cMeteringRepeaterBase {
public:
    static constexpr int LINGERING_TICKS = 50;

    explicit cPageMeteringRepeater(const sConnectedUnit &Unit);
    ~cPageMeteringRepeater() override { Unregister(); }

    /// While it is off nothing comes, whoever listens. It is off at first. Any thread.
    void Switch(bool On);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    void ActionTick() override;

private:
    const std::string mSourcesPath;
    std::atomic<bool> mIsOn = false;
    /// For each block the ticks until it is let go; 0 when it is not linked.
    std::array<int, 5> mTicksLeft = {};
};
