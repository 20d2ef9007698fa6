/*
 * Sends key and mouse events through Qt's window system queue and checks which presses count as
 * repeats and how long a key or button was held. The events are sent without the repeat flag, so a
 * repeat that a window records was recognised on the way. What is down is known across windows,
 * and the times held are differences between the events' own timestamps.
 */
#include "ui/items/HeldKeys.h"

#include <gmock/gmock.h>

#include <QKeyEvent>
#include <QWindow>

using testing::ElementsAre;

namespace {

/// Remembers of each press whether it was a repeat.
class cTestWindow : public QWindow {
public:
    // Sees them before the program's rules for keys, which another test may have installed, take the repeats away.
    cTestWindow() { QCoreApplication::instance()->installEventFilter(this); }

    void Tell(QEvent::Type Type, int Code, ulong Time = 0)
    {
        // The key is Space whatever the code, so the tests tell keys apart by the native scan code
        // alone. Sending the queued events at once lets a test check the result right after Tell.
        QWindowSystemInterface::handleExtendedKeyEvent(this, Time, Type, Qt::Key_Space, Qt::NoModifier, Code, 0, 0);
        QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
    }

    std::vector<bool> mRepeats;

private:
    bool eventFilter(QObject *Receiver, QEvent *Event) override
    {
        if (Receiver == this && Event->type() == QEvent::KeyPress)
            mRepeats.push_back(static_cast<QKeyEvent *>(Event)->isAutoRepeat());
        return false;
    }
};

TEST(HeldKeys, WhatPressesAKeyThatIsDownIsARepeat)
{
    constexpr int ONE = 65, OTHER = 36;
    cHeldKeys Keys;
    cTestWindow First, Second;
    First.Tell(QEvent::KeyPress, ONE);
    First.Tell(QEvent::KeyPress, OTHER);
    // ONE is still down although OTHER came in between, and it is also down for the second window
    // until the release arrives there.
    First.Tell(QEvent::KeyPress, ONE);
    Second.Tell(QEvent::KeyPress, ONE);
    Second.Tell(QEvent::KeyRelease, ONE);
    First.Tell(QEvent::KeyPress, ONE);
    EXPECT_THAT(First.mRepeats, ElementsAre(false, false, true, false));
    EXPECT_THAT(Second.mRepeats, ElementsAre(true));

    // Another program has got the release.
    QWindowSystemInterface::handleWindowActivated(&Second);
    // The activation was queued before this press and is handled first. It makes ONE, down since
    // the last press in First, count as new again.
    Second.Tell(QEvent::KeyPress, ONE);
    EXPECT_THAT(Second.mRepeats, ElementsAre(true, false));
}

TEST(HeldKeys, ATimeHeldIsThatOfTheHand)
{
    constexpr int ONE = 65, OTHER = 36;
    cHeldKeys Keys;
    cTestWindow Window;
    const auto Click = [&](QEvent::Type Type, ulong Time) {
        const bool IsPress = Type == QEvent::MouseButtonPress;
        QWindowSystemInterface::handleMouseEvent(&Window, Time, QPointF(), QPointF(),
                                                 IsPress ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton, Type);
        QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
    };
    Window.Tell(QEvent::KeyPress, ONE, 1000);
    // While nothing has been released, the time told is huge and not 0.
    EXPECT_GT(cHeldKeys::TimeHeld(), 1'000'000);
    Window.Tell(QEvent::KeyPress, ONE, 1500);
    Window.Tell(QEvent::KeyPress, OTHER, 1800);
    Window.Tell(QEvent::KeyRelease, ONE, 2000);
    // From the first press at 1000 to the release at 2000: the repeat at 1500 does not start the
    // time anew, nor does OTHER at 1800.
    EXPECT_EQ(cHeldKeys::TimeHeld(), 1000);
    Window.Tell(QEvent::KeyRelease, OTHER, 2100);
    EXPECT_EQ(cHeldKeys::TimeHeld(), 300);
    Click(QEvent::MouseButtonPress, 3000);
    Click(QEvent::MouseMove, 3050);
    Click(QEvent::MouseButtonRelease, 3070);
    EXPECT_EQ(cHeldKeys::TimeHeld(), 70);
}

} // namespace
