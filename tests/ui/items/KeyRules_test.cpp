/*
 * Checks that a held key reaches the windows as one press, whichever of them gets the repeats, and
 * that the time held runs from the first press to the release. The window sends itself native key
 * events, told apart by scan code, and counts the presses that get through.
 */
#include "ui/items/KeyRules.h"

#include <gtest/gtest.h>

#include <QGuiApplication>
#include <qpa/qwindowsysteminterface.h>
#include <QWindow>

namespace {

class cTestWindow : public QWindow {
public:
    void Tell(QEvent::Type Type, int Code, ulong Time)
    {
        QWindowSystemInterface::handleExtendedKeyEvent(this, Time, Type, Qt::Key_Space, Qt::NoModifier, Code, 0, 0);
        QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
    }

    int mPresses = 0;

private:
    void keyPressEvent(QKeyEvent *) override { ++mPresses; }
};

TEST(KeyRules, AKeyThatIsHeldCountsOnceAndForAsLongAsTheHandHasHeldIt)
{
    constexpr int ONE = 65, OTHER = 36;
    const cKeyRules Rules(qApp);
    cTestWindow First, Second;
    First.Tell(QEvent::KeyPress, ONE, 1000);
    EXPECT_GT(cKeyRules::TimeHeld(), 1'000'000);
    First.Tell(QEvent::KeyPress, ONE, 1500);
    Second.Tell(QEvent::KeyPress, ONE, 1530);
    EXPECT_EQ(First.mPresses + Second.mPresses, 1);
    Second.Tell(QEvent::KeyRelease, ONE, 2000);
    EXPECT_EQ(cKeyRules::TimeHeld(), 1000);
    First.Tell(QEvent::KeyPress, OTHER, 2100);
    First.Tell(QEvent::KeyPress, ONE, 2200);
    // The release has let ONE count again: one press before it, then OTHER and ONE.
    EXPECT_EQ(First.mPresses, 3);
}

} // namespace
