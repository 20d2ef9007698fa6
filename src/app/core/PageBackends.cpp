#include "PageBackends.h"

cPageBackends::cPageBackends(const sConnectedUnit &Unit)
    : mMeteringRepeater("SM Meter Repeater", Unit.mPathPrefix, UBYTE(Unit.mNumberOfInputs), UBYTE(Unit.mNumberOfMixes))
{
    mClockSourceSelector.Link(Unit.ConnectedUnitPath("Audio Clock Source"), PARAMETER_BASE, false, true, true);
    mAudioSyncLock.Link(Unit.ConnectedUnitPath("PLL Locked"), PARAMETER_BASE, false, true, true);
}
