/*
 * A control on a shared rotary holds only its own number. Reading it goes through the parent,
 * which first applies waiting steps by calling Turn and then returns Value, the number encoded for
 * the control's range.
 */
#pragma once

#include "MultiContinuousControllerDriverBase.h"

/// One of the controls that share a rotary.
class cMultiCCDriverChild : public cContinuousControllerDriver {
public:
    cMultiCCDriverChild(cMultiContinuousControllerDriverBase &Parent, UBYTE Index, const std::string &Name);
    ~cMultiCCDriverChild() override { DestroyAudioObject(); }

    /// A full sweep takes about 85 steps.
    void Turn(SBYTE Steps);
    UWORD Value() const { return Range().EncodeLevelTypeValue(mValue); }

    bool ReadControllerTouched() override { return false; }
    UWORD ReadControllerValue() override { return mParent.ReadControllerValue(mIndex); }
    // Keeps mValue within the range in force at the moment of writing.
    void WriteControllerValue(UWORD Value) override { mValue = Range().ClampValue(Value); }

private:
    cMultiContinuousControllerDriverBase &mParent;
    const UBYTE mIndex;
    UWORD mValue = 0;
};
