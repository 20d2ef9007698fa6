/*
 * Builds the driver that ties one user control to a continuous controller, picks its class from
 * the controller type, and forwards links, ranges and values to it. The driver is held through its
 * interpreter base, so a forwarded call first casts it to the linear or the non-linear interface
 * and is dropped where the cast gives null. The driver goes when the control announces its
 * deletion or when the wrapper is destroyed, whichever comes first, and later calls find nothing
 * to act on.
 */
#include "UserControlDriverWrapper.h"

cUserControlDriverWrapper::cUserControlDriverWrapper(const sUserControlBinding &Binding, const sControllerRange &Range,
                                                     cUserControl::eContinuousControllerType Type)
    : QObject(Binding.mControl)
{
    // Held until the constructor ends, so that the driver is built and connected under one lock.
    const cPollLock Lock;
    switch (Type) {
    case cUserControl::ABSOLUTE:
        mInterpreter = std::make_unique<cUserControlCCDriverQObject>(Binding, Range);
        break;
    case cUserControl::DELTA:
        mInterpreter = std::make_unique<cUserControlCCDeltaDriverQObject>(Binding, Range);
        break;
    case cUserControl::DELAYED_DELTA:
        mInterpreter = std::make_unique<cUserControlDelayedCCDeltaDriverQObject>(Binding, Range);
        break;
    // Leaves without a driver and without Init(): the control keeps its type and name, links do
    // nothing, and both range limits read 0.
    case cUserControl::NON_LINEAR:
        ERR_TRACE("NON_LINEAR needs a lookup");
        return;
    }
    Init(Binding, Type);
}

cUserControlDriverWrapper::cUserControlDriverWrapper(const sUserControlBinding &Binding, const cNonLinearLookup &Lookup)
    : QObject(Binding.mControl)
{
    const cPollLock Lock;
    mInterpreter = std::make_unique<cUserControlNonLinearCCDriverQObject>(Binding, Lookup);
    Init(Binding, cUserControl::NON_LINEAR);
}

// Runs once mInterpreter is set, because the driver is the sender of the signal passed on here.
void cUserControlDriverWrapper::Init(const sUserControlBinding &Binding, cUserControl::eContinuousControllerType Type)
{
    Binding.mControl->SetContinuousControllerType(Type);
    Binding.mControl->setObjectName(QString::fromStdString(Binding.mName));
    connect(mInterpreter.get(), &cValueInterpreterQObject::ValueChanged, this,
            &cUserControlDriverWrapper::ValueChangedSignal);
    // The driver keeps a reference to the control and must go while the control is still whole.
    // Waiting for the wrapper's own deletion would be too late: Qt deletes children in a base
    // class destructor, when the cUserControl part is already gone.
    connect(Binding.mControl, &cUserControl::AboutToBeDeleted, this,
            &cUserControlDriverWrapper::UserControlAboutToBeDeleted);
}

void cUserControlDriverWrapper::UserControlAboutToBeDeleted()
{
    // When the control goes first, this runs for its signal and again from the destructor; the
    // second call ends here.
    if (!mInterpreter)
        return;
    const cPollLock Lock;
    mInterpreter.reset();
}

cNonLinearContCntrDriver *cUserControlDriverWrapper::NonLinearDriver() const
{
    // A cast across to the driver base beside the interpreter base. It also gives null once the
    // driver is deleted.
    return dynamic_cast<cNonLinearContCntrDriver *>(mInterpreter.get());
}

cContinuousControllerDriver *cUserControlDriverWrapper::LinearDriver() const
{
    return dynamic_cast<cContinuousControllerDriver *>(mInterpreter.get());
}

cContinuousControllerDriver *cUserControlDriverWrapper::LinearDriverFor(const char *Operation) const
{
    // This only leaves the trace. What stops the caller is the null that LinearDriver() returns
    // for a table.
    if (NonLinearDriver())
        ERR_TRACE("%s called for NON_LINEAR", Operation);
    return LinearDriver();
}

sControllerRange cUserControlDriverWrapper::Range() const
{
    if (const auto *Driver = LinearDriver())
        return Driver->Range();
    return NonLinearDriver() ? NonLinearDriver()->Range() : sControllerRange{0, 0};
}

void cUserControlDriverWrapper::Link(const std::string &Path, UWORD Parameter, bool Remove, bool Bidirectional)
{
    // At most one of the two casts succeeds, so a link is requested once.
    if (auto *Driver = LinearDriver())
        Driver->Link(Path, Parameter, Remove, Bidirectional);
    if (auto *Driver = NonLinearDriver())
        Driver->Link(Path, Parameter, Remove, Bidirectional);
}

void cUserControlDriverWrapper::ReverseLink(const std::string &Path, UWORD Parameter, bool Remove, bool Bidirectional)
{
    if (auto *Driver = LinearDriver())
        Driver->ReverseLink(Path, Parameter, Remove, Bidirectional);
    if (auto *Driver = NonLinearDriver())
        Driver->ReverseLink(Path, Parameter, Remove, Bidirectional);
}

void cUserControlDriverWrapper::LinkRange(const std::string &Path, UWORD Parameter, bool Remove)
{
    if (auto *Driver = LinearDriverFor("LinkRange"))
        Driver->LinkRange(Path, Parameter, Remove);
}

void cUserControlDriverWrapper::ReverseLinkRange(const std::string &Path, UWORD Parameter, bool Remove)
{
    if (auto *Driver = LinearDriverFor("LinkRange"))
        Driver->ReverseLinkRange(Path, Parameter, Remove);
}

void cUserControlDriverWrapper::PostContinuousControllerValue(UWORD Value)
{
    // Taken before the driver is looked up, since its deletion takes the same lock.
    const cPollLock Lock;
    if (auto *Driver = LinearDriverFor("PostContinuousControllerValue"))
        Driver->PostContinuousControllerValue(Value);
}

void cUserControlDriverWrapper::PostContinuousControllerRangeAndValue(UWORD Lower, UWORD Upper, UWORD Value)
{
    const cPollLock Lock;
    if (auto *Driver = LinearDriverFor("PostContinuousControllerRangeAndValue"))
        Driver->PostContinuousControllerRangeAndValue(Lower, Upper, Value);
}
