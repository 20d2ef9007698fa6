#pragma once

#include "AudioDriver.h"
#include "ControllerRange.h"

#include <atomic>

/// A control with a position within a range: a fader, a knob, a slider on the screen. Its net object is a
/// cContinuousController.
class cContinuousControllerDriver : public cAudioDriver {
public:
    /// With a name it makes the net object at once: build under a cPollLock.
    cContinuousControllerDriver(const std::string &Name, const sControllerRange &Range);
    ~cContinuousControllerDriver() override { DestroyAudioObject(); }

    /// Any thread.
    sControllerRange Range() const { return mRange; }
    bool IsFaderNULL() const { return mFaderNULL; }

    /// Let the value or the range follow a parameter of the object at Path; the reverse links let the parameter follow.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = true);
    void ReverseLink(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = true);
    void LinkRange(const std::string &Path, UWORD Parameter, bool Remove = false);
    void ReverseLinkRange(const std::string &Path, UWORD Parameter, bool Remove = false);

    /// Change the control through its net object, on the syscall thread. Call them under the poll lock.
    void PostContinuousControllerValue(UWORD Value);
    void PostContinuousControllerRangeAndValue(UWORD Minimum, UWORD Maximum, UWORD Value);

    /// Called by the net object.
    virtual bool ReadControllerTouched() = 0;
    virtual UWORD ReadControllerValue() = 0;
    virtual void WriteControllerValue(UWORD Value) = 0;
    virtual void WriteControllerRange(UWORD Minimum, UWORD Maximum, bool LevelType);
    virtual void WriteControllerFaderNULL(bool FaderNULL) { mFaderNULL = FaderNULL; }

private:
    std::atomic<sControllerRange> mRange;
    std::atomic<bool> mFaderNULL = false;
};
