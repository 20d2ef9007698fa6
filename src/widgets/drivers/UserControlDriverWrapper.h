#pragma once

#include "NonLinearContCntrDriver.h"

/// Binds a user control to a continuous parameter, through the driver of its kind. It is a child of the control, and
/// deletes the driver as soon as the control begins to go.
class cUserControlDriverWrapper : public QObject {
    Q_OBJECT

public:
    /// Any type but NON_LINEAR, which needs its table.
    cUserControlDriverWrapper(const sUserControlBinding &Binding, const sControllerRange &Range,
                              cUserControl::eContinuousControllerType Type = cUserControl::ABSOLUTE);
    cUserControlDriverWrapper(const sUserControlBinding &Binding, const cNonLinearLookup &Lookup);
    ~cUserControlDriverWrapper() override { UserControlAboutToBeDeleted(); }

    void Link(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = true);
    void ReverseLink(const std::string &Path, UWORD Parameter, bool Remove = false, bool Bidirectional = true);
    /// A table has its own range: with one, these four only leave a trace.
    void LinkRange(const std::string &Path, UWORD Parameter, bool Remove = false);
    void ReverseLinkRange(const std::string &Path, UWORD Parameter, bool Remove = false);
    void PostContinuousControllerValue(UWORD Value);
    void PostContinuousControllerRangeAndValue(UWORD Lower, UWORD Upper, UWORD Value);

    UWORD GetControllerRangeLower() const { return Range().mMinimum; }
    UWORD GetControllerRangeUpper() const { return Range().mMaximum; }
    cZuCCValueInterpreterQObject *GetValueInterpreter() const { return mInterpreter.get(); }

public slots:
    void UserControlAboutToBeDeleted();

signals:
    void ValueChangedSignal();

private:
    void Init(const sUserControlBinding &Binding, cUserControl::eContinuousControllerType Type);
    sControllerRange Range() const;
    /// Null for the other kind.
    cNonLinearContCntrDriver *NonLinearDriver() const;
    cContinuousControllerDriver *LinearDriver() const;
    cContinuousControllerDriver *LinearDriverFor(const char *Operation) const;

    std::unique_ptr<cZuCCValueInterpreterQObject> mInterpreter;
};
