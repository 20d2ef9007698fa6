#include "PSUStatusMonitor.h"

namespace {

constexpr int TICKS_BETWEEN_LOOKS = 25;

/// The supply whose state the parameter tells; that of another parameter is no supply.
std::size_t SupplyOf(UWORD Method)
{
    return std::size_t(Method) - PARAMETER_BASE;
}

} // namespace

cPSUStatusMonitor::cPSUStatusMonitor(const tPSUStates &States)
    : cNetObject("Unit PSU Status Monitor", UWORD(States.size()), true), mStates(States),
      mTicksLeft(TICKS_BETWEEN_LOOKS)
{
}

cPSUStatusMonitor::~cPSUStatusMonitor()
{
    Unregister();
}

void cPSUStatusMonitor::EntrypointMessage(cZuNetMessage &Message)
{
    const std::size_t Supply = SupplyOf(Message.mMethod);
    if (Supply >= mReported.size())
        cNetObject::EntrypointMessage(Message);
    else if (Message.GetValues(mReported[Supply]))
        InformOtherObjects(Message);
}

void cPSUStatusMonitor::ActionTick()
{
    if (mTicksLeft-- > 0)
        return;
    mTicksLeft = TICKS_BETWEEN_LOOKS;
    for (std::size_t Supply = 0; Supply < mStates.size(); ++Supply) {
        if (mReported[Supply] == mStates[Supply])
            continue;
        mReported[Supply] = mStates[Supply];
        InformEverybody(UWORD(PARAMETER_BASE + Supply), mReported[Supply]);
    }
}

void cPSUStatusMonitor::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const std::size_t Supply = SupplyOf(SourceMethod);
    if (Supply >= mReported.size())
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    else
        SendValues(ConnectionId, Handle, DestinationMethod, mReported[Supply]);
}

void cVarrowPSUStatusMonitorDriver::TickEvent()
{
    if (++mTicks < TICKS_BETWEEN_LOOKS)
        return;
    mTicks = 0;
    mStates = {mGPIODriver.GetGPIState(GPI_POWER_SUPPLY_1), mGPIODriver.GetGPIState(GPI_POWER_SUPPLY_2)};
}
