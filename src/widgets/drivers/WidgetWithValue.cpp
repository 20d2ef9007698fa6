/*
 * Puts a component and a twin text into one labelled layout, with the text as the label, and
 * connects that text to the interpreter whose value it shows.
 */
#include "WidgetWithValue.h"

cWidgetWithValue::cWidgetWithValue(QWidget *Component, cValueInterpreterQObject *Interpreter,
                                   const sFontStyle &ValueStyle, const sFontStyle &UnitsStyle, int Spacing,
                                   eLabelAlignment Alignment, QWidget *Parent)
    : QWidget(Parent), mTwinText(new cTwinTextWidget(ValueStyle, UnitsStyle, this))
{
    auto *Layout = new cLabeledComponentLayout(Spacing, Alignment, this);
    Layout->SetLabel(mTwinText);
    Layout->SetComponent(Component);
    mTwinText->ConnectToValueInterpreter(Interpreter);
}
