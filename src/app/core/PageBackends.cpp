/*
 * Builds the backends for a connected unit, handing earlier members to later ones, and links the
 * clock source and sync lock drivers to the unit's own parameters.
 */
#include "PageBackends.h"

cPageBackends::cPageBackends(const sConnectedUnit &Unit, cMainView &MainView)
    : mMixerConfiguration(Unit, MainView),
      mMeteringRepeater("SM Meter Repeater", Unit.mPathPrefix, UBYTE(Unit.mNumberOfInputs), UBYTE(Unit.mNumberOfMixes)),
      mConfigurationBackups(Unit, MainView, mMixerConfiguration, mMeteringRepeater), mOutputPolarity(Unit),
      mPSUStatus(Unit)
{
    mClockSourceSelector.Link(Unit.ConnectedUnitPath("Audio Clock Source"), PARAMETER_BASE, false, true, true);
    mAudioSyncLock.Link(Unit.ConnectedUnitPath("PLL Locked"), PARAMETER_BASE, false, true, true);
}
