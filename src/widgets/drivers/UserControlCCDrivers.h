#pragma once

#include "ValueInterpreterQObject.h"

#include "widgets/controls/UserControl.h"
#include "zunet/controls/ContinuousControllerWithDelta.h"
#include "zunet/objects/CrossingEdits.h"

/// What a driver of a user control is made of. The manager may be null.
struct sUserControlBinding {
    const cZuCCFormat *mFormat;
    cUserControl *mControl;
    std::string mName;
    cExternalControllerManagerBase *mManager = nullptr;
};

/// Lets a control and a continuous controller follow each other, and gives the texts of their value. These drivers are
/// built and deleted under the poll lock, by cUserControlDriverWrapper.
template <class tDriver>
class cUserControlCCDriver : public cZuCCValueInterpreterQObject, public tDriver {
public:
    bool ReadControllerTouched() override { return mControl.IsTouched(); }

    UWORD ReadControllerValue() override
    {
        const UWORD Value = this->Range().GetUWORDForFloat(mControl.GetPosition());
        EmitInterpretedValue(Value);
        return Value;
    }

    void WriteControllerValue(UWORD Value) override { mControl.UpdateToPos(this->Range().GetFloatForUWORD(Value)); }

    void WriteControllerRange(UWORD Minimum, UWORD Maximum, bool LevelType) override
    {
        tDriver::WriteControllerRange(Minimum, Maximum, LevelType);
        mControl.SetContinuousControlSettings(this->Range());
    }

protected:
    cUserControlCCDriver(const sUserControlBinding &Binding, const sControllerRange &Range)
        : cZuCCValueInterpreterQObject(Range.GetUWORDForFloat(Binding.mControl->GetPosition()), Binding.mFormat),
          tDriver("", Range), mControl(*Binding.mControl)
    {
        mControl.SetContinuousControlSettings(Range);
    }

    template <class tObject, class tSelf>
    void CreateObject(const std::string &Name, tSelf &Self)
    {
        if (auto *Object = this->template CreateAudioObject<cEditedObject<tObject>>(Name, Self))
            connect(&mControl, &cUserControl::PositionChanged, this, [Object] { Object->Edited(); });
    }

    cUserControl &mControl;
};

/// An external controller gives it positions.
class cUserControlCCDriverQObject : public cUserControlCCDriver<cContinuousControllerDriver> {
public:
    cUserControlCCDriverQObject(const sUserControlBinding &Binding, const sControllerRange &Range);
};

/// The base of the two drivers to which an external controller gives movements.
class cUserControlCCDeltaDriver : public cUserControlCCDriver<cContinuousControllerWithDeltaDriver> {
public:
    SWORD ReadControllerDelta() override { return 0; }
    void WriteControllerDelta(SWORD Delta) override;

protected:
    cUserControlCCDeltaDriver(const sUserControlBinding &Binding, const sControllerRange &Range);

private:
    cDeltaLaw mDeltaLaw;
};

class cUserControlCCDeltaDriverQObject : public cUserControlCCDeltaDriver {
public:
    cUserControlCCDeltaDriverQObject(const sUserControlBinding &Binding, const sControllerRange &Range);
};

/// Tells the network of a change only once the control has rested for a second. The texts follow at once.
class cUserControlDelayedCCDeltaDriverQObject : public cUserControlCCDeltaDriver {
public:
    cUserControlDelayedCCDeltaDriverQObject(const sUserControlBinding &Binding, const sControllerRange &Range);

    UWORD ReadControllerValue() override { return mRestedValue; }
    void WriteControllerValue(UWORD Value) override;
    /// On every tick.
    void WatchControl();

private:
    UWORD mLastValue;
    UWORD mRestedValue;
    int mTicksToHold = 0;
};
