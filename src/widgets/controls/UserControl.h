#pragma once

#include "SingleTouchWidget.h"

#include "widgets/external/DeltaLaw.h"
#include "widgets/external/ExternalControlState.h"

#include <QGraphicsEffect>

#include <atomic>

class cTextDisplay;

/// The base of faders and rotaries: a position from 0 to 1 that the user, a driver or an external controller moves.
/// A derived destructor begins with SignalDeletion(), so that no driver meets half a control.
class cUserControl : public cSingleTouchWidget, public cExternalControlState {
    Q_OBJECT
    /// 0 to 255.
    Q_PROPERTY(int Position READ CurrentPos WRITE SetCurrentIntPosSquish)
    Q_PROPERTY(bool ControlConnected READ IsControlConnected)

public:
    enum eContinuousControllerType { DELTA, ABSOLUTE, NON_LINEAR, DELAYED_DELTA };

    explicit cUserControl(QFlags<cControlData::ControlFlags> Flags, QWidget *Parent = nullptr);
    ~cUserControl() override { SignalDeletion(); }
    void SignalDeletion() { emit AboutToBeDeleted(); }

    /// What drivers call, on any thread. UpdateToPos announces nothing.
    float GetPosition() const { return mPosition; }
    bool IsTouched() const { return mTouched; }
    virtual void UpdateToPos(float Position);
    void SetContinuousControlSettings(const sControllerRange &Range);
    void ThreadSafeShow() { emit RequestShow(); }
    void ThreadSafeHide() { emit RequestHide(); }

    /// The user's move.
    virtual void SetCurrentPos(float Position);
    int CurrentPos() const;
    void SetCurrentIntPosSquish(int Position);
    /// Where a drag by that many pixels to the right and up leads. The divisor makes it finer.
    float GetNewFloatForDelta(int Right, int Up, float Divisor = 1);

    void SetContinuousControllerType(eContinuousControllerType Type) { mContinuousControllerType = Type; }
    void SetMouseControlSuspended(bool Suspended) { mMouseControlSuspended = Suspended; }
    /// The user can drag even while that is suspended.
    void SetMouseControlForced(bool Forced) { mMouseControlForced = Forced; }
    bool IsBypassed() const { return mBypassed; }
    virtual void SetBypassed(bool Bypassed);
    /// A glow around the control, or its labelled component, while it looks connected.
    void EnableExternalControlEffect(bool Enable);
    void SetOpaque();
    virtual cTextDisplay *GetTextDisplay();

public slots:
    void ConnectedToExternalControl() { SetConnected(true); }
    void DisconnectedFromExternalControl() { SetConnected(false); }
    void SetDisplayAsConnectedToExternalControl(bool Connected) { SetDisplayed(Connected); }
    void DisplayAsConnectedToExternalControl() { SetDisplayed(true); }
    void DisplayAsDisconnectedFromExternalControl() { SetDisplayed(false); }
    void PublicToggleConnection() { AskToToggle(); }
    void PublicRequestConnection() { AskToConnect(); }
    void PublicRequestDisconnection() { AskToDisconnect(); }
    void Repaint();

signals:
    void ToggleConnection() override;
    void ConnectionRequested() override;
    void DisconnectionRequested() override;
    void DisplayAsConnected(bool Active);
    void ConnectionChanged(bool ConnectedToExternalControl) override;
    void PositionChanged(float Position);
    void RequestShow();
    void RequestHide();
    /// May come twice.
    void AboutToBeDeleted();
    void DraggingChanged(bool Dragging);

protected:
    virtual void VisualUpdate();
    bool HasContinuousControlSettings() const { return mHasSettings; }
    /// Whether the hand may move the control.
    bool IsMovable() const { return mMouseControlForced || !mMouseControlSuspended; }
    void SetTouched(bool Touched);
    void wheelEvent(QWheelEvent *Event) override;

    static constexpr int FINE_DIVISOR = 8;

private:
    bool MayDisplayAsConnected() const override;
    void LookChanged(bool Displayed) override;

    std::atomic<float> mPosition = 0;
    std::atomic<bool> mTouched = false;
    std::atomic<sControllerRange> mRange = sControllerRange();
    std::atomic<bool> mHasSettings = false;

    eContinuousControllerType mContinuousControllerType = ABSOLUTE;
    cDeltaLaw mDeltaLaw;
    int mWheelAngle = 0;
    bool mMouseControlSuspended = false;
    bool mMouseControlForced = false;
    bool mBypassed = false;
    bool mEffectEnabled = false;
    QPointer<QGraphicsDropShadowEffect> mEffect;
};
