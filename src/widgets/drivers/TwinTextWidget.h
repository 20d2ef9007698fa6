#pragma once

#include "widgets/text/TextDisplay.h"
#include "widgets/text/TwoItemLayout.h"
#include "widgets/text/UIUtility.h"

class cUserControl;
class cValueInterpreterQObject;

/// Two texts side by side on one baseline.
class cTwinTextLayout : public cTwoItemLayout {
    Q_OBJECT

public:
    explicit cTwinTextLayout(QWidget *Parent = nullptr) : cTwoItemLayout(Parent) { }

    void SetTextDisplays(cTextDisplay *First, cTextDisplay *Second, cUIUtility::eAlignment Alignment);
    /// Takes nothing: the displays come through SetTextDisplays.
    void addItem(QLayoutItem *Item) override { delete Item; }
    QSize minimumSize() const override;
    void setGeometry(const QRect &Rect) override;

public slots:
    void FontSizeAdjusterChanged() { setGeometry(geometry()); }

private:
    cUIUtility::eAlignment mAlignment = cUIUtility::ALIGNMENT_CENTRE;
};

/// A value and its unit.
class cTwinTextWidget : public QWidget {
    Q_OBJECT

public:
    cTwinTextWidget(const sFontStyle &ValueStyle, const sFontStyle &UnitsStyle, QWidget *Parent = nullptr);

    void ConnectToValueInterpreter(cValueInterpreterQObject *Interpreter);
    /// The texts are active while the control looks connected.
    void ConnectToExternalControlState(cUserControl *Control);
    void SetBackground(QColor Colour);

signals:
    void MousePressed();

protected:
    void mousePressEvent(QMouseEvent *Event) override;

private:
    cTextDisplay *const mValueDisplay;
    cTextDisplay *const mUnitsDisplay;
};
