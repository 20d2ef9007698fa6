#include "PSUStatusMonitor.h"

#include "model/protocol/PSUStatus.h"

namespace {

constexpr int TICKS_BETWEEN_LOOKS = 25;

} // namespace

cPSUStatusMonitor::cPSUStatusMonitor(const tPSUStates &States)
    : cNetObject(nPSUStatus::OBJECT.mName, nPSUStatus::OBJECT.mParameters, true), mStates(States),
      mTicksLeft(TICKS_BETWEEN_LOOKS)
{
}

cPSUStatusMonitor::~cPSUStatusMonitor()
{
    Unregister();
}

void cPSUStatusMonitor::EntrypointMessage(cZuNetMessage &Message)
{
    const auto Supply = nPSUStatus::WORKS.IndexOf(Message.mMethod);
    if (!Supply)
        cNetObject::EntrypointMessage(Message);
    else if (Message.GetValues(mReported[std::size_t(*Supply)]))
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
        InformEverybody(nPSUStatus::WORKS[int(Supply)].mId, mReported[Supply]);
    }
}

void cPSUStatusMonitor::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    const auto Supply = nPSUStatus::WORKS.IndexOf(SourceMethod);
    if (!Supply)
        cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    else
        SendValues(ConnectionId, Handle, DestinationMethod, mReported[std::size_t(*Supply)]);
}

void cVarrowPSUStatusMonitorDriver::TickEvent()
{
    if (++mTicks < TICKS_BETWEEN_LOOKS)
        return;
    mTicks = 0;
    mStates = {mGPIODriver.GetGPIState(GPI_POWER_SUPPLY_1), mGPIODriver.GetGPIState(GPI_POWER_SUPPLY_2)};
}
