/*
 * Builds what pages share for one connected unit: hubs for its mixer, names and meters, and the
 * backends that use them.
 */
#include "PageBackends.h"

/// Of the unit's objects.
static constexpr UWORD MIXER_PARAMETERS = 33504;
static constexpr UWORD NAME_PARAMETERS = 128;

// Members are made in the order of their declaration, not of this list. mMeters asks
// mMeteringRepeater for its name and mInputs takes several other members, so these must be
// declared earlier.
cPageBackends::cPageBackends(const sConnectedUnit &Unit, cMainView &MainView)
    : mMixerConfiguration(Unit, MainView),
      mMeteringRepeater("SM Meter Repeater", Unit.mPathPrefix, UBYTE(Unit.mNumberOfInputs), UBYTE(Unit.mNumberOfMixes)),
      mChannelMapper(Unit, mMixerConfiguration),
      mMixer("SM Mixer Hub", Unit.ConnectedUnitPath("Mixer"), MIXER_PARAMETERS),
      mInputNames("SM Input Names and Colours", Unit.ConnectedUnitPath("Input Channel Name Colour Manager"),
                  NAME_PARAMETERS),
      mMeters("SM Meters", mMeteringRepeater.GetName(), cMeteringRepeaterBase::NUMBER_OF_PARAMETERS),
      mInputs({Unit, mMixerConfiguration, mChannelMapper, mCommands, mMixer, mInputNames, mMeters}),
      mConfigurationBackups(Unit, MainView, mMixerConfiguration, mMeteringRepeater), mOutputPolarity(Unit),
      mPSUStatus(Unit)
{
    mClockSourceSelector.Link(Unit.ConnectedUnitPath("Audio Clock Source"), PARAMETER_BASE, false, true, true);
    mAudioSyncLock.Link(Unit.ConnectedUnitPath("PLL Locked"), PARAMETER_BASE, false, true, true);
}
