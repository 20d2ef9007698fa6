/*
 * Makes one parameter hub for each generator and lets the index pick the one whose drivers are
 * handed out. A change of the index or of a generator's type announces hasFrequency anew, since it
 * depends on both.
 */
#include "SignalGeneratorBackend.h"

#include "app/context/PageContext.h"

using namespace nSignalGenerator;

cSignalGeneratorBackend::cSignalGeneratorBackend(cPageContext &Context) : mContext(Context)
{
    // All are linked now: whichever the page turns to has its values.
    for (int Index = 0; Index < COUNT; ++Index) {
        const std::string Name = GENERATOR.Name(Index);
        cParamHub &Hub = mHubs.emplace_back("SM " + Name, Context.Path(Name), GENERATOR.mParameters);
        connect(Hub.Driver(TYPE), &cParamHubDriver::valueChanged, this, &cSignalGeneratorBackend::hasFrequencyChanged);
        Hub.Driver(MUTE);
        Hub.Driver(FREQUENCY);
        Hub.Driver(LEVEL);
    }
    connect(this, &cSignalGeneratorBackend::indexChanged, this, &cSignalGeneratorBackend::hasFrequencyChanged);
    Context.mShown.signalGeneratorBackend = this;
}

void cSignalGeneratorBackend::setIndex(int Index)
{
    // The index goes unchecked into mHubs, so one out of range must stop here.
    if (Index < 0 || Index >= COUNT || Index == mIndex)
        return;
    mIndex = Index;
    emit indexChanged();
}

cParamHubMeterDriver *cSignalGeneratorBackend::meterDriver()
{
    return mContext.mMeters.Driver(nMetering::SIGNAL_GENERATOR[mIndex]);
}

bool cSignalGeneratorBackend::hasFrequency()
{
    // Band-pass noise has a frequency too; every other type gives false.
    return signalTypeDriver()->value() == SINE || signalTypeDriver()->value() == BAND_PASS_NOISE;
}
