/*
 * Merges two sources into one rising percentage: counted parameter updates give the first part,
 * completed input channels the rest.
 */
#include "ConnectionProgress.h"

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

void cConnectionProgress::ParamHubUpdateCallback()
{
    const int Updates = ++mUpdates;
    // Integer division makes steps: update 220 still gives 0, update 221 gives 1 and is sent on.
    const int Percent = UPDATES_PERCENT * Updates / EXPECTED_UPDATES;
    // Only whole percents go to the GUI thread.
    if (Percent <= UPDATES_PERCENT && Percent != UPDATES_PERCENT * (Updates - 1) / EXPECTED_UPDATES)
        QMetaObject::invokeMethod(
            this, [this, Percent] { Raise(Percent); }, Qt::QueuedConnection);
}

void cConnectionProgress::InputChannelCompleted(int Channel, int NumberOfChannels)
{
    const int Share = Channel * CHANNELS_PERCENT / NumberOfChannels;
    // The last channel stops at 99, because 100 is left to Complete().
    Raise(Share < CHANNELS_PERCENT ? UPDATES_PERCENT + Share : 99);
}
