#pragma once

#include "UserControlCCDrivers.h"

#include "base/NonLinearLookup.h"

/// Beside the four parameters of a continuous controller, which carry the table's value.
enum eNonLinearMethod : UWORD { M_LINEAR_VALUE = M_CONTINUOUS_CONTROLLER_FADER_NULL + 1, M_LINEAR_RANGE };

/// Keeps an index, the linear value, in step with a value of an ascending table, such as a fader's gain. Build and
/// delete it under the poll lock; its values belong to that lock.
class cNonLinearContCntrDriver : public cAudioDriver {
public:
    cNonLinearContCntrDriver(const std::string &Name, const cNonLinearLookup &Lookup);
    ~cNonLinearContCntrDriver() override { DestroyAudioObject(); }

    /// Let the table's value follow a parameter of the object at Path, or the reverse.
    void Link(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = true);
    void ReverseLink(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = true);

    sControllerRange Range() const { return {mLookup.GetValue(0), mLookup.GetValue(mTopIndex)}; }
    sControllerRange LinearRange() const { return {0, mTopIndex}; }
    UWORD GetdBValue() const { return mdBValue; }
    UWORD GetLinearValue() const { return mLinearValue; }

    /// Both limit the value to its range. A value between two entries is kept, and has the index of the higher one.
    void SetAndFlushNonLinearValueToLinearValue(UWORD Value);
    void SetAndFlushLinearValueToNonLinearValue(UWORD Value);
    /// Their halves, each of which leaves the other value as it is. Only those that set the index tell the control.
    void SetLinearValue(UWORD Value);
    void WritedBControllerValue(UWORD Value) { mdBValue = Range().ClampValue(Value); }
    void FlushLinearValueTodBValue(UWORD Index) { mdBValue = mLookup.GetValue(UBYTE(LinearRange().ClampValue(Index))); }
    void FlushdBValueToLinearValue();
    /// On every tick.
    virtual void SyncControl() { }

protected:
    virtual void InternalValueChanged() { }
    /// The user has changed the value. Any thread.
    void Edited();

private:
    const cNonLinearLookup mLookup;
    const UBYTE mTopIndex;
    UWORD mdBValue;
    UWORD mLinearValue = 0;
};

/// Lets a control move along a table, in equal steps.
class cUserControlNonLinearCCDriverQObject : public cZuCCValueInterpreterQObject, public cNonLinearContCntrDriver {
public:
    cUserControlNonLinearCCDriverQObject(const sUserControlBinding &Binding, const cNonLinearLookup &Lookup);

    void SyncControl() override;

private:
    void InternalValueChanged() override;

    cUserControl &mControl;
    std::atomic<bool> mSyncPending = false;
};
