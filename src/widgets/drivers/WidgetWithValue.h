/*
 * Pairs a component with a text that listens to a value interpreter, and lets callers reach that
 * text to restyle it.
 */
#pragma once

#include "TwinTextWidget.h"

#include "widgets/text/LabeledComponent.h"

/// A widget with its value and unit.
class cWidgetWithValue : public QWidget {
    Q_OBJECT

public:
    cWidgetWithValue(QWidget *Component, cValueInterpreterQObject *Interpreter, const sFontStyle &ValueStyle,
                     const sFontStyle &UnitsStyle, int Spacing, eLabelAlignment Alignment, QWidget *Parent = nullptr);

    cTwinTextWidget *GetTwinText() const { return mTwinText; }
    void SetTwinTextBackground(QColor Colour) { mTwinText->SetBackground(Colour); }

private:
    // A child of this widget, which deletes it.
    cTwinTextWidget *const mTwinText;
};
