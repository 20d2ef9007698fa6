/*
 * Couples a table's value with its index and offers both as network parameters. A write to either
 * one updates the other through the lookup, and InternalValueChanged() then moves the control and
 * its text. The user's move takes a longer way: the control's signal only sets a flag, and the
 * next ActionTick() fetches the position through SyncControl() and reports what has changed. The
 * net object remembers the values it last reported, so each tick sends only differences.
 */
#include "NonLinearContCntrDriver.h"

namespace {

class cNonLinearContCntrNetObject : public cNetObject {
public:
    // The parameter count covers the numbers from PARAMETER_BASE to M_LINEAR_RANGE inclusive. The
    // driver's value is read here, so it must be set before the object is created.
    cNonLinearContCntrNetObject(const std::string &Name, cNonLinearContCntrDriver &Driver)
        : cNetObject(Name, M_LINEAR_RANGE - PARAMETER_BASE + 1, true), mDriver(Driver),
          mLastdBValue(Driver.GetdBValue())
    {
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        UWORD Value = 0;
        switch (Message.mMethod) {
        case M_CONTINUOUS_CONTROLLER_VALUE:
            if (!Message.GetValues(Value))
                return;
            mDriver.SetAndFlushNonLinearValueToLinearValue(Value);
            // Remembers the value as already reported, because the message itself goes on to the
            // other objects below. The linear value is left out, so the next tick reports it if it
            // has moved.
            mLastdBValue = mDriver.GetdBValue();
            break;
        case M_LINEAR_VALUE:
            if (!Message.GetValues(Value))
                return;
            mDriver.SetAndFlushLinearValueToNonLinearValue(Value);
            mLastLinearValue = mDriver.GetLinearValue();
            break;
        // These change nothing in the driver and are merely passed on.
        case M_CONTINUOUS_CONTROLLER_RANGE:
        case M_CONTINUOUS_CONTROLLER_FADER_NULL:
        case M_LINEAR_RANGE:
            break;
        case M_CONTINUOUS_CONTROLLER_TOUCHED:
            ERR_TRACE("M_CONTINUOUS_CONTROLLER_TOUCHED - is read only");
            return;
        default:
            cNetObject::EntrypointMessage(Message);
            return;
        }
        InformOtherObjects(Message);
    }

    void ActionTick() override
    {
        // Comes first so that a user's move is reported in the same tick.
        mDriver.SyncControl();
        Report(M_CONTINUOUS_CONTROLLER_VALUE, mLastdBValue, mDriver.GetdBValue());
        Report(M_LINEAR_VALUE, mLastLinearValue, mDriver.GetLinearValue());
    }

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override
    {
        const auto Send = [&](const auto &...Values) {
            SendValues(ConnectionId, Handle, DestinationMethod, Values...);
        };
        switch (SourceMethod) {
        case M_CONTINUOUS_CONTROLLER_VALUE:
            return Send(mLastdBValue);
        case M_CONTINUOUS_CONTROLLER_TOUCHED:
            return Send(false);
        case M_CONTINUOUS_CONTROLLER_RANGE:
            return Send(mDriver.Range().mMinimum, mDriver.Range().mMaximum, false);
        case M_LINEAR_VALUE:
            return Send(mLastLinearValue);
        case M_LINEAR_RANGE:
            return Send(mDriver.LinearRange().mMinimum, mDriver.LinearRange().mMaximum, false);
        default:
            cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
        }
    }

private:
    void Report(UWORD Method, UWORD &Last, UWORD Value)
    {
        if (std::exchange(Last, Value) != Value)
            InformEverybody(Method, Value);
    }

    cNonLinearContCntrDriver &mDriver;
    UWORD mLastdBValue;
    UWORD mLastLinearValue = 0;
};

using tNetObject = cEditedObject<cNonLinearContCntrNetObject>;

} // namespace

// The index for the largest UWORD serves as the top of the linear range. Both values start at
// entry 0, so they agree from the beginning.
cNonLinearContCntrDriver::cNonLinearContCntrDriver(const std::string &Name, const cNonLinearLookup &Lookup)
    : mLookup(Lookup), mTopIndex(Lookup.GetIndex(std::numeric_limits<UWORD>::max())), mdBValue(Lookup.GetValue(0))
{
    CreateAudioObject<tNetObject>(Name, *this);
}

void cNonLinearContCntrDriver::Link(const std::string &Path, UWORD Parameter, bool Remove, bool Bidirectional)
{
    LinkParameter(M_CONTINUOUS_CONTROLLER_VALUE, Path, Parameter, {Remove, true, Bidirectional});
}

void cNonLinearContCntrDriver::ReverseLink(const std::string &Path, UWORD Parameter, bool Remove, bool Bidirectional)
{
    ReverseLinkParameter(M_CONTINUOUS_CONTROLLER_VALUE, Path, Parameter, {Remove, true, Bidirectional});
}

void cNonLinearContCntrDriver::SetAndFlushNonLinearValueToLinearValue(UWORD Value)
{
    WritedBControllerValue(Value);
    FlushdBValueToLinearValue();
}

void cNonLinearContCntrDriver::FlushdBValueToLinearValue()
{
    mLinearValue = mLookup.GetIndex(mdBValue);
    // Called even if the index is the same. In a table of 0, 10, 20 the values 12 and 14 both have
    // index 2, yet the text must follow from one to the other.
    InternalValueChanged();
}

void cNonLinearContCntrDriver::SetAndFlushLinearValueToNonLinearValue(UWORD Value)
{
    // Writing the present index keeps a value between two entries: in a table of 0, 10, 20 a 12
    // has index 2, and writing 2 does not turn it into 20.
    if (LinearRange().ClampValue(Value) == mLinearValue)
        return;
    // The table's value must be set first, because SetLinearValue() calls InternalValueChanged(),
    // which reads it for the text.
    FlushLinearValueTodBValue(Value);
    SetLinearValue(Value);
}

void cNonLinearContCntrDriver::SetLinearValue(UWORD Value)
{
    const UWORD Index = LinearRange().ClampValue(Value);
    if (std::exchange(mLinearValue, Index) != Index)
        InternalValueChanged();
}

void cNonLinearContCntrDriver::Edited()
{
    if (auto *Object = AudioObject<tNetObject>())
        Object->Edited();
}

cUserControlNonLinearCCDriverQObject::cUserControlNonLinearCCDriverQObject(const sUserControlBinding &Binding,
                                                                           const cNonLinearLookup &Lookup)
    : cZuCCValueInterpreterQObject(Lookup.GetValue(0), Binding.mFormat),
      cNonLinearContCntrDriver(Binding.mName, Lookup), mControl(*Binding.mControl)
{
    mControl.SetContinuousControlSettings(LinearRange());
    SetExternalControllerParams(&mControl, Binding.mName, Binding.mManager, M_LINEAR_VALUE, M_LINEAR_RANGE,
                                cExternalControllerManagerBase::CONTROL_ABSOLUTE);
    // Leaves the values alone, since they belong to the poll lock and this runs in the thread that
    // moves the control.
    connect(&mControl, &cUserControl::PositionChanged, this, [this] {
        mSyncPending = true;
        Edited();
    });
}

void cUserControlNonLinearCCDriverQObject::SyncControl()
{
    // Clears the flag before reading the position. A move that comes in between sets it again and
    // is fetched on the next tick; clearing it afterwards could lose that move.
    if (mSyncPending.exchange(false))
        SetAndFlushLinearValueToNonLinearValue(LinearRange().GetUWORDForFloat(mControl.GetPosition()));
}

void cUserControlNonLinearCCDriverQObject::InternalValueChanged()
{
    // UpdateToPos() emits no PositionChanged, so this does not count as another move by the user.
    mControl.UpdateToPos(LinearRange().GetFloatForUWORD(GetLinearValue()));
    EmitInterpretedValue(GetdBValue());
}
