#pragma once

#include "AudioDriver.h"

/// A one-byte state that others show on a thing: a lamp, a GPIO output. Its net object is a cLEDObject.
class cLEDBaseDriver : public cAudioDriver {
public:
    /// Makes the net object at once: build under a cPollLock.
    explicit cLEDBaseDriver(const std::string &Name);
    ~cLEDBaseDriver() override { DestroyAudioObject(); }

    /// Called by the net object, also for a state that it has already.
    virtual void WriteLed(UBYTE State) = 0;
};
