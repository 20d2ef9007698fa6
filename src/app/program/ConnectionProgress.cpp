/*
 * Turns counted values and completed channels into a percentage that only rises until Restart()
 * sets it back to 0.
 */
#include "ConnectionProgress.h"

#include <algorithm>

namespace {

constexpr int EXPECTED_UPDATES = 15000;
constexpr int UPDATES_PERCENT = 68;
constexpr int CHANNELS_PERCENT = 32;

} // namespace

void cConnectionProgress::Restart()
{
    mUpdates = 0;
    mPercent = 0;
    emit Changed();
}

void cConnectionProgress::Raise(int Percent)
{
    if (Percent <= mPercent)
        return;
    mPercent = Percent;
    emit Changed();
}

void cConnectionProgress::ParamHubUpdateCallback(int Values)
{
    mUpdates += Values;
    // 7500 values give 68 * 7500 / 15000 = 34. Beyond 15000 it stays at 68.
    Raise(std::min(UPDATES_PERCENT * mUpdates / EXPECTED_UPDATES, UPDATES_PERCENT));
}

void cConnectionProgress::InputChannelCompleted(int Channel, int NumberOfChannels)
{
    // With 8 channels, Channel 4 gives 68 + 16 = 84, and Channel 8 stops at 99: 100 is left to
    // Complete().
    const int Share = Channel * CHANNELS_PERCENT / NumberOfChannels;
    Raise(Share < CHANNELS_PERCENT ? UPDATES_PERCENT + Share : 99);
}
