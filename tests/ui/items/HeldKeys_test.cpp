#include "ui/items/HeldKeys.h"

#include <gmock/gmock.h>

#include <QKeyEvent>
#include <QWindow>

using testing::ElementsAre;

namespace {

/// Remembers of each press whether it was a repeat.
class cTestWindow : public QWindow {
public:
    void Tell(QEvent::Type Type, int Code)
    {
        QWindowSystemInterface::handleExtendedKeyEvent(this, Type, Qt::Key_Space, Qt::NoModifier, Code, 0, 0);
        QWindowSystemInterface::sendWindowSystemEvents(QEventLoop::AllEvents);
    }

    std::vector<bool> mRepeats;

private:
    void keyPressEvent(QKeyEvent *Key) override { mRepeats.push_back(Key->isAutoRepeat()); }
};

TEST(HeldKeys, WhatPressesAKeyThatIsDownIsARepeat)
{
    constexpr int ONE = 65, OTHER = 36;
    cHeldKeys Keys;
    cTestWindow First, Second;
    First.Tell(QEvent::KeyPress, ONE);
    First.Tell(QEvent::KeyPress, OTHER);
    First.Tell(QEvent::KeyPress, ONE);
    Second.Tell(QEvent::KeyPress, ONE);
    Second.Tell(QEvent::KeyRelease, ONE);
    First.Tell(QEvent::KeyPress, ONE);
    EXPECT_THAT(First.mRepeats, ElementsAre(false, false, true, false));
    EXPECT_THAT(Second.mRepeats, ElementsAre(true));

    // Another program has got the release.
    QWindowSystemInterface::handleWindowActivated(&Second);
    Second.Tell(QEvent::KeyPress, ONE);
    EXPECT_THAT(Second.mRepeats, ElementsAre(true, false));
}

} // namespace
