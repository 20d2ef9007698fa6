/*
 * Builds what the pages share. Members are constructed in the order of the class, not of the list
 * below: the configuration has to stand before the mapper and the channels, and the repeater
 * before mMeters, which takes its name.
 */
#include "PageContext.h"

#include "model/protocol/Metering.h"
#include "model/protocol/PriorityDucker.h"

cPageContext::cPageContext(const sConnectedUnit &Unit, cMainView &MainView)
    : mUnit(Unit), mMainView(MainView), mConfiguration(Unit, MainView), mMeteringRepeater(Unit),
      mChannelMapper(Unit, mConfiguration), mChannels(Unit, mConfiguration),
      mMixer("SM Mixer Hub", Path(nMixer::OBJECT.mName), nMixer::OBJECT.mParameters),
      mPriorityDucker("SM Priority Ducker Hub", Path(nPriorityDucker::OBJECT.mName),
                      nPriorityDucker::OBJECT.mParameters),
      mMeters("SM Meters", mMeteringRepeater.GetName(), nMetering::OBJECT.mParameters, cParameterPost::eNewestReadings)
{
}
