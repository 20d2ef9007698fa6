#pragma once

#include "AudioDriver.h"

/// A one-byte value that somebody sets on a thing and others follow: a key, a toggle on the screen, a GPIO input. Its
/// net object is a cSwitchObject.
class cSwitchBaseDriver : public cAudioDriver {
public:
    cSwitchBaseDriver() = default;
    /// Makes the net object at once: build under a cPollLock. With Scan changes of ReadSwitch() are reported.
    cSwitchBaseDriver(const std::string &Name, bool Scan);
    ~cSwitchBaseDriver() override { DestroyAudioObject(); }

    /// Lets the value follow a parameter of the object at Path.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false, bool Sync = true,
              bool Bidirectional = true);
    /// Lets the parameter follow the value.
    void ReverseLink(const std::string &Path, UWORD Parameter, bool Remove = false, bool Sync = true,
                     bool Bidirectional = true);

    /// Called by the net object.
    virtual UBYTE ReadSwitch() = 0;
    virtual void WriteSwitch(UBYTE Value) = 0;
    virtual void WriteSwitchDelta(SWORD) { }
};
