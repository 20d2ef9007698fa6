#pragma once

#include "SingleTouchWidget.h"

#include <atomic>

/// What a switch driver needs of its control.
class cSwitchControl {
public:
    /// Any thread.
    UBYTE GetState() const { return mCurrentState; }
    virtual void SetState(UBYTE State) = 0;
    virtual void SetName(const char *Name) = 0;

protected:
    virtual ~cSwitchControl() = default;

    std::atomic<UBYTE> mCurrentState = 0;
};

/// The base of switches that are widgets. A derived destructor begins with SignalDeletion().
class cSwitchControlWidget : public cSingleTouchWidget, public cSwitchControl {
    Q_OBJECT

public:
    using cSingleTouchWidget::cSingleTouchWidget;
    ~cSwitchControlWidget() override { SignalDeletion(); }
    void SignalDeletion() { emit AboutToBeDeleted(); }

    void SetName(const char *Name) override { setObjectName(Name); }

signals:
    /// May come twice.
    void AboutToBeDeleted();
};
