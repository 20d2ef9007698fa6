#pragma once

#include "ContinuousControllerDriver.h"

/// A control that also takes or gives movements, as encoders do. Its net object is a cContinuousControllerWithDelta.
class cContinuousControllerWithDeltaDriver : public cContinuousControllerDriver {
public:
    /// With a name it makes the net object at once: build under a cPollLock.
    cContinuousControllerWithDeltaDriver(const std::string &Name, const sControllerRange &Range);
    ~cContinuousControllerWithDeltaDriver() override { DestroyAudioObject(); }

    /// Reports at most every second tick.
    void UseSlowDeltaGeneration();
    /// Lets a parameter of the object at Path follow the movements.
    void ReverseLinkDelta(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = false);

    /// Called by the net object. Gives the movement since the last call.
    virtual SWORD ReadControllerDelta() = 0;
    virtual void WriteControllerDelta(SWORD Delta) = 0;
};
