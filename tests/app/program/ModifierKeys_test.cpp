/*
 * Sends key events to a window and counts the signals of cModifierKeys, which must come when a
 * modifier changes and not with every key.
 */
#include "app/program/ModifierKeys.h"

#include <gtest/gtest.h>
#include <QCoreApplication>
#include <qpa/qwindowsysteminterface.h>
#include <QWindow>

TEST(cModifierKeysTest, TellOnceThatShiftIsHeldAndOnceThatItIsNot)
{
    cModifierKeys Keys;
    int ShiftChanges = 0;
    int ControlChanges = 0;
    QObject::connect(&Keys, &cModifierKeys::ShiftChanged, [&] { ++ShiftChanges; });
    QObject::connect(&Keys, &cModifierKeys::ControlChanged, [&] { ++ControlChanges; });

    QWindow Window;
    const auto Key = [&](QEvent::Type Type, int Key, Qt::KeyboardModifiers Modifiers) {
        // Synchronous delivery has the event handled before the call returns, so the counters are
        // up to date for the checks.
        QWindowSystemInterface::handleKeyEvent<QWindowSystemInterface::SynchronousDelivery>(&Window, Type, Key,
                                                                                            Modifiers);
        QCoreApplication::processEvents();
    };
    Key(QEvent::KeyPress, Qt::Key_Shift, Qt::ShiftModifier);
    // Shift is still held while A goes down, so this press must not count as another change.
    Key(QEvent::KeyPress, Qt::Key_A, Qt::ShiftModifier);
    EXPECT_TRUE(Keys.IsShiftDown());
    EXPECT_EQ(ShiftChanges, 1);
    Key(QEvent::KeyRelease, Qt::Key_Shift, Qt::NoModifier);
    EXPECT_FALSE(Keys.IsShiftDown());
    EXPECT_EQ(ShiftChanges, 2);
    EXPECT_EQ(ControlChanges, 0);
}
