/*
 * Gives a control with movements its net object and forwards delta requests to it.
 */
#include "ContinuousControllerWithDeltaDriver.h"

#include "ContinuousControllerWithDelta.h"

cContinuousControllerWithDeltaDriver::cContinuousControllerWithDeltaDriver(const std::string &Name,
                                                                           const sControllerRange &Range)
    : cContinuousControllerDriver("", Range)
{
    // The base got an empty name, because a driver takes only one net object. AudioObject() casts
    // unchecked, so the type made here must fit its use below.
    CreateAudioObject<cContinuousControllerWithDelta>(Name, *this);
}

void cContinuousControllerWithDeltaDriver::UseSlowDeltaGeneration()
{
    if (auto *Controller = AudioObject<cContinuousControllerWithDelta>())
        Controller->UseSlowDeltaGeneration();
    else
        ERR_TRACE("Audio object not created!");
}

void cContinuousControllerWithDeltaDriver::ReverseLinkDelta(const std::string &Path, UWORD Parameter, bool Remove,
                                                            bool Bidirectional)
{
    // No sync: a movement is over once reported, so a new follower has no present value to get.
    ReverseLinkParameter(M_CONTINUOUS_CONTROLLER_DELTA, Path, Parameter,
                         {.mRemove = Remove, .mBidirectional = Bidirectional});
}
