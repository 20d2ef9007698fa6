/*
 * Shows a value and its unit as two text displays side by side. The widget creates both displays
 * and hands them to its layout, which places them through cUIUtility. Texts arrive by signal from
 * a value interpreter, and the active look by signal from a control, so the widget keeps no copy
 * of either.
 */
#include "TwinTextWidget.h"

#include "ValueInterpreterQObject.h"

#include "widgets/controls/UserControl.h"

void cTwinTextLayout::SetTextDisplays(cTextDisplay *First, cTextDisplay *Second, cUIUtility::eAlignment Alignment)
{
    // A QWidgetItem does not own its widget. Calling this again frees the old items but leaves the
    // old displays to their parent.
    mFirstItem = std::make_unique<QWidgetItem>(First);
    mSecondItem = std::make_unique<QWidgetItem>(Second);
    mAlignment = Alignment;
    invalidate();
}

QSize cTwinTextLayout::minimumSize() const
{
    QSize Size(0, 0);
    for (int i = 0; i < count(); ++i) {
        // Widths add up and the greater height counts: 30 by 12 beside 20 by 10 needs 50 by 12,
        // before the margins.
        const QSize Item = itemAt(i)->minimumSize();
        Size = {Size.width() + Item.width(), std::max(Size.height(), Item.height())};
    }
    return Size.grownBy(contentsMargins());
}

void cTwinTextLayout::setGeometry(const QRect &Rect)
{
    QLayout::setGeometry(Rect);
    // The cast relies on the items coming from SetTextDisplays(). Before that call there are none,
    // and null is passed on.
    const auto Display = [](const auto &Item) { return Item ? static_cast<cTextDisplay *>(Item->widget()) : nullptr; };
    cUIUtility::LayoutTwinTextDisplays(Rect, Display(mFirstItem), Display(mSecondItem), mAlignment);
}

cTwinTextWidget::cTwinTextWidget(const sFontStyle &ValueStyle, const sFontStyle &UnitsStyle, QWidget *Parent)
    : QWidget(Parent), mValueDisplay(new cTextDisplay({}, ValueStyle, this)),
      mUnitsDisplay(new cTextDisplay({}, UnitsStyle, this))
{
    (new cTwinTextLayout(this))->SetTextDisplays(mValueDisplay, mUnitsDisplay, cUIUtility::ALIGNMENT_CENTRE);
    cUIUtility::SetTransparent(this);
}

void cTwinTextWidget::ConnectToValueInterpreter(cValueInterpreterQObject *Interpreter)
{
    connect(Interpreter, &cValueInterpreterQObject::ValueTextChanged, mValueDisplay, &cTextDisplay::TextChanged);
    connect(Interpreter, &cValueInterpreterQObject::UnitsTextChanged, mUnitsDisplay, &cTextDisplay::TextChanged);
    // Has to follow both connections, since a signal sent earlier would reach neither display.
    Interpreter->Broadcast();
}

void cTwinTextWidget::ConnectToExternalControlState(cUserControl *Control)
{
    // A repeated call for the same control adds no second connection. The present look is not
    // sent, so the texts change at the next signal.
    for (cTextDisplay *Display : {mValueDisplay, mUnitsDisplay})
        connect(Control, &cUserControl::DisplayAsConnected, Display, &cTextDisplay::SetActive, Qt::UniqueConnection);
}

void cTwinTextWidget::SetBackground(QColor Colour)
{
    mValueDisplay->SetBackground(Colour);
    mUnitsDisplay->SetBackground(Colour);
}

void cTwinTextWidget::mousePressEvent(QMouseEvent *Event)
{
    if (Event->button() == Qt::LeftButton)
        emit MousePressed();
}
