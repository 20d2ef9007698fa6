/*
 * Connects a control's driver with its cContinuousController. Links become commands for the system
 * builder, and posts go to the net object, which calls the driver's write methods when the message
 * arrives. Without a net object, links and posts do nothing.
 */
#include "ContinuousControllerDriver.h"

#include "ContinuousController.h"

cContinuousControllerDriver::cContinuousControllerDriver(const std::string &Name, const sControllerRange &Range)
    : mRange(Range)
{
    // An empty name makes nothing here, which leaves a derived class free to make its own kind of
    // net object.
    CreateAudioObject<cContinuousController>(Name, *this);
}

void cContinuousControllerDriver::Link(const std::string &Path, UWORD Parameter, bool Remove, bool Bidirectional)
{
    LinkParameter(M_CONTINUOUS_CONTROLLER_VALUE, Path, Parameter, {Remove, true, Bidirectional});
}

void cContinuousControllerDriver::ReverseLink(const std::string &Path, UWORD Parameter, bool Remove, bool Bidirectional)
{
    ReverseLinkParameter(M_CONTINUOUS_CONTROLLER_VALUE, Path, Parameter, {Remove, true, Bidirectional});
}

void cContinuousControllerDriver::LinkRange(const std::string &Path, UWORD Parameter, bool Remove)
{
    // Not bidirectional, unlike Link() by default: the range follows Path, but does not change it.
    LinkParameter(M_CONTINUOUS_CONTROLLER_RANGE, Path, Parameter, {Remove, true});
}

void cContinuousControllerDriver::ReverseLinkRange(const std::string &Path, UWORD Parameter, bool Remove)
{
    ReverseLinkParameter(M_CONTINUOUS_CONTROLLER_RANGE, Path, Parameter, {Remove, true});
}

void cContinuousControllerDriver::PostContinuousControllerValue(UWORD Value)
{
    if (auto *Controller = AudioObject<cContinuousController>())
        Controller->PostContinuousControllerValue(Value);
}

void cContinuousControllerDriver::PostContinuousControllerRangeAndValue(UWORD Minimum, UWORD Maximum, UWORD Value)
{
    if (auto *Controller = AudioObject<cContinuousController>())
        Controller->PostContinuousControllerRangeAndValue(Minimum, Maximum, Value);
}

void cContinuousControllerDriver::WriteControllerRange(UWORD Minimum, UWORD Maximum, bool LevelType)
{
    // Stored as one atomic whole, so that another thread never reads a new minimum with an old
    // maximum.
    mRange = sControllerRange{Minimum, Maximum, LevelType};
}
