#pragma once

#include "unit/board/HWGPIODriver.h"
#include "zunet/objects/NetObject.h"

#include <array>

/// Whether each of the unit's two power supplies works.
using tPSUStates = std::array<bool, 2>;

/// "Unit PSU Status Monitor": tells the states of the power supplies, a parameter each.
class cPSUStatusMonitor : public cNetObject {
public:
    explicit cPSUStatusMonitor(const tPSUStates &States);
    ~cPSUStatusMonitor() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    const tPSUStates &mStates;
    tPSUStates mReported{};
    int mTicksLeft;
};

/// Watches the power supplies. Owns "Unit PSU Status Monitor".
class cPSUStatusMonitorDriver {
public:
    virtual ~cPSUStatusMonitorDriver() = default;
    virtual void TickEvent() { }

protected:
    tPSUStates mStates{};

private:
    cPSUStatusMonitor mMonitor{mStates};
};

/// The Zem-64's supplies are inputs of the board.
class cVarrowPSUStatusMonitorDriver : public cPSUStatusMonitorDriver {
public:
    explicit cVarrowPSUStatusMonitorDriver(cHWGPIODriverBase &GPIODriver) : mGPIODriver(GPIODriver) { }
    void TickEvent() override;

private:
    cHWGPIODriverBase &mGPIODriver;
    int mTicks = 0;
};

/// The other units have one supply, which works as long as anything does.
class cTindlePSUStatusMonitorDriver : public cPSUStatusMonitorDriver {
public:
    cTindlePSUStatusMonitorDriver() { mStates[0] = true; }
};
