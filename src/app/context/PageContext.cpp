#include "PageContext.h"

/// Of the unit's objects.
static constexpr UWORD MIXER_PARAMETERS = 33504;
static constexpr UWORD NAME_PARAMETERS = 128;

cPageContext::cPageContext(const sConnectedUnit &Unit, cMainView &MainView)
    : mUnit(Unit), mMainView(MainView), mConfiguration(Unit, MainView),
      mMeteringRepeater("SM Meter Repeater", Unit.mPathPrefix, UBYTE(Unit.mNumberOfInputs), UBYTE(Unit.mNumberOfMixes)),
      mChannelMapper(Unit, mConfiguration), mMixer("SM Mixer Hub", Path("Mixer"), MIXER_PARAMETERS),
      mInputNames("SM Input Names and Colours", Path("Input Channel Name Colour Manager"), NAME_PARAMETERS),
      mMeters("SM Meters", mMeteringRepeater.GetName(), cMeteringRepeaterBase::NUMBER_OF_PARAMETERS)
{
}
