/*
 * Routes the steps of one rotary to whichever control is selected. The selection arrives as a
 * message on parameter 0, through the link made in the constructor. The steps are fetched when the
 * selected control is read: they change that control, and its new value is returned. A read of
 * another control returns its value and leaves the rotary alone.
 */
#include "MultiContinuousControllerDriverBase.h"

#include "MultiCCDriverChild.h"

cMultiContinuousControllerDriverBase::cMultiContinuousControllerDriverBase(const std::string &Name,
                                                                           UBYTE NumberOfControls,
                                                                           const std::string &AssignmentPath)
    : cNetObject(Name, 1), mControls(NumberOfControls)
{
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = PARAMETER_BASE,
                                          .mDestParam = PARAMETER_BASE,
                                          .mSourcePath = AssignmentPath,
                                          .mDestinationPath = GetName(),
                                          .mSync = true});
}

cMultiContinuousControllerDriverBase::~cMultiContinuousControllerDriverBase()
{
    // Messages must stop before mControls and the drivers in it are destroyed.
    Unregister();
}

void cMultiContinuousControllerDriverBase::CreateControl(UBYTE Index, const std::string &Name)
{
    if (Index < mControls.size())
        mControls[Index].mDriver = std::make_unique<cMultiCCDriverChild>(*this, Index, Name);
}

void cMultiContinuousControllerDriverBase::SetRange(UBYTE Index, UWORD Minimum, UWORD Maximum, bool LevelType)
{
    if (Index < mControls.size() && mControls[Index].mDriver)
        mControls[Index].mDriver->WriteControllerRange(Minimum, Maximum, LevelType);
}

void cMultiContinuousControllerDriverBase::SetEnabled(UBYTE Index, bool Enabled)
{
    if (Index < mControls.size())
        mControls[Index].mEnabled = Enabled;
}

UWORD cMultiContinuousControllerDriverBase::ReadControllerValue(UBYTE Index)
{
    if (Index >= mControls.size() || !mControls[Index].mDriver)
        return 0;
    const sControl &Control = mControls[Index];
    // Fetching uses the steps up, so a read of another control must not do it.
    if (Index == mSelected) {
        // Fetched even while the control is disabled: steps made then are discarded and cannot
        // move it once it is enabled.
        const SBYTE Steps = ReadSelectedControllerDelta(Index);
        if (Steps != 0 && Control.mEnabled)
            Control.mDriver->Turn(Steps);
    }
    return Control.mDriver->Value();
}

void cMultiContinuousControllerDriverBase::EntrypointMessage(cZuNetMessage &Message)
{
    // An index beyond the controls matches none of them in ReadControllerValue, and the rotary
    // then moves nothing.
    if (Message.mMethod == PARAMETER_BASE)
        Message.GetValues(mSelected);
    else
        cNetObject::EntrypointMessage(Message);
}
