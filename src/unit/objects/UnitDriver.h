#pragma once

#include "zunet/controls/AudioDriver.h"

/// The driver of a unit object: owns the object and turns its values into DSP words. A derived class makes the object
/// at the end of its constructor, since the object applies its stored values at once.
template <class tObject>
class cUnitDriver : public cAudioDriver {
public:
    ~cUnitDriver() override { DestroyAudioObject(); }

    tObject &Object() const { return *AudioObject<tObject>(); }
    void Reset() { Object().Reset(); }
};
