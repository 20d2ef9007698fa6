#pragma once

#include "SwitchControlWidget.h"

#include "ui/theme/FontManager.h"

#include <QTimer>

class cSwitchImages;
class cTextDisplay;

/// A button, toggle or selector of up to 256 states. It shows the images of its style, and without one draws itself.
class cSwitchWidget : public cSwitchControlWidget {
    Q_OBJECT
    Q_PROPERTY(QString LabelText READ GetLabelText WRITE SetLabelText)
    Q_PROPERTY(uint State READ GetState WRITE SetStateProperty)
    Q_PROPERTY(bool OnOff READ GetIsOn)

public:
    explicit cSwitchWidget(QWidget *Parent = nullptr);
    ~cSwitchWidget() override { SignalDeletion(); }

    bool GetIsOn() const { return GetState() != 0; }
    void SetStateProperty(uint State) { SetState(UBYTE(State)); }
    UBYTE NextState() const { return UBYTE((GetState() + 1) % mNumberOfStates); }
    UWORD GetNumberOfStates() const { return mNumberOfStates; }
    /// 1 to 256.
    void SetNumberOfStates(UWORD NumberOfStates);
    /// Shows the state after the present one.
    void SetInverted(bool Inverted);

    /// On while it is held.
    void SetMomentary(bool Momentary) { mMomentary = Momentary; }
    /// Otherwise the release switches, if it is near the widget.
    void SetPressActivated(bool PressActivated) { mPressActivated = PressActivated; }
    /// A press does not switch it off.
    void SetRadioSwitch(bool RadioSwitch) { mRadioSwitch = RadioSwitch; }
    /// A press counts after a second.
    void SetPressAndHoldMode(bool PressAndHold) { mPressAndHold = PressAndHold; }
    /// Presses and releases are only signalled.
    void SetMouseControlSuspended(bool Suspended) { mMouseControlSuspended = Suspended; }

    /// A style of the switch image factory. "MOMENTARY_" in its name makes the switch momentary.
    void SetStyle(const QString &Style, bool LabelFollowsPress = false);
    /// The images outlive the widget.
    void SetSwitchImages(const cSwitchImages *Images);
    void SetManualOnColour(QColor Colour);
    void SetOffsets(int Horizontal, int Vertical) { SetOffsets(Vertical, Horizontal, Vertical, Horizontal); }
    void SetOffsets(int Top, int Right, int Bottom, int Left);
    void SetRotateVirticaly(bool Rotated);
    void SetTransparent(bool Transparent);

    /// Makes the label.
    void SetFonts(const sFontStyle &Off, const sFontStyle &On, const sFontStyle &Disabled);
    void SetFonts(const sFontStyle &Off, const sFontStyle &On) { SetFonts(Off, On, Off); }
    void SetLabelText(const QString &Off, const QString &On);
    QString GetLabelText() const { return DisplayState() != 0 ? mOnLabelText : mOffLabelText; }
    void SetAlignment(Qt::Alignment Alignment);
    void SetLabelXOffset(int X);

    QSize sizeHint() const override { return {40, 20}; }

public slots:
    /// Refuses a state that the switch does not have.
    void SetState(UBYTE State) override;
    void SetLabelText(const QString &Label) { SetLabelText(Label, Label); }
    void PressAndHoldTimeout();

signals:
    void StateChangedSignal(UBYTE NewState);
    void Pressed();
    void Released();

protected:
    void BeginGesture(QPoint Point) override;
    void UpdateGesture(QPoint Point) override;
    void EndGesture(QPoint Point) override;
    void paintEvent(QPaintEvent *Event) override;
    void resizeEvent(QResizeEvent *Event) override;
    void changeEvent(QEvent *Event) override;

private:
    UBYTE DisplayState() const { return mInverted ? NextState() : GetState(); }
    bool IsNear(QPoint Point) const;
    void SetPressed(bool Pressed);
    void UpdateLook();
    void CreateSwitchImages();
    void ManuallyPaintSwitch();
    QImage DrawBody(QSize Size) const;

    UWORD mNumberOfStates = 2;
    bool mInverted = false;
    bool mMomentary = false;
    bool mPressActivated = true;
    bool mRadioSwitch = false;
    bool mPressAndHold = false;
    bool mMouseControlSuspended = false;
    bool mPressed = false;
    /// The present gesture may switch by being held.
    bool mHoldCounts = false;
    QTimer mPressAndHoldTimer{this};

    QString mStyle;
    const cSwitchImages *mSwitchImages = nullptr;
    QColor mManualOnColour{0, 255, 0};
    QMargins mOffsets;
    bool mRotateVertically = false;
    bool mTransparent = false;

    cTextDisplay *mLabel = nullptr;
    int mLabelXOffset = 2;
    bool mLabelFollowsPress = false;
    QString mOffLabelText, mOnLabelText;
    sFontStyle mOffFontStyle{}, mOnFontStyle{}, mDisabledFontStyle{};
};
