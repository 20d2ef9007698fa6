/*
 * Compares the keyboard's modifiers with those last seen whenever the application handles an
 * event, and signals when Shift or Control differs.
 */
#include "ModifierKeys.h"

#include <QGuiApplication>

cModifierKeys::cModifierKeys()
{
    qApp->installEventFilter(this);
}

bool cModifierKeys::eventFilter(QObject *, QEvent *)
{
    const Qt::KeyboardModifiers Modifiers = QGuiApplication::keyboardModifiers();
    // Stores the new state before any signal, so slots that ask IsShiftDown() get the current
    // answer.
    const Qt::KeyboardModifiers Changed = Modifiers ^ std::exchange(mModifiers, Modifiers);
    if (Changed & Qt::ShiftModifier)
        emit ShiftChanged();
    if (Changed & Qt::ControlModifier)
        emit ControlChanged();
    return false;
}
