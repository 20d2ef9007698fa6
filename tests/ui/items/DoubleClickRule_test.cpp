/*
 * Plays clicks and taps into windows and counts what reaches their controls, to pin down when the
 * second click of a quick pair is held back. Click and Tap feed Qt's window system interface with
 * timestamps that the tests choose, so no test has to wait. Here 120 ms makes a pair, and a gap of
 * 880 ms starts afresh. The rule object is made before the first click, and the page and the
 * dialog share one place on the screen, so that the second click lands where the first one did.
 */
#include "ui/items/DoubleClickRule.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <qpa/qwindowsysteminterface.h>
#include <QPushButton>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTouchDevice>

namespace {

void Click(QWindow &Window, ulong Time, QPointF ReleasedAt = {20, 20}, QPointF PressedAt = {20, 20})
{
    using cSystem = QWindowSystemInterface;
    const auto Send = [&](QPointF Place, Qt::MouseButtons Buttons, Qt::MouseButton Button, QEvent::Type Type) {
        // Delivery is synchronous, so the counts can be checked as soon as Click returns. The
        // global place is the window's own plus the local one: (100, 100) + (20, 20) gives (120,
        // 120).
        cSystem::handleMouseEvent<cSystem::SynchronousDelivery>(&Window, Time, Place, Window.position() + Place,
                                                                Buttons, Button, Type);
    };
    Send(PressedAt, Qt::LeftButton, Qt::LeftButton, QEvent::MouseButtonPress);
    Send(ReleasedAt, Qt::LeftButton, Qt::NoButton, QEvent::MouseMove);
    Send(ReleasedAt, Qt::NoButton, Qt::LeftButton, QEvent::MouseButtonRelease);
}

void Tap(QWindow &Window, ulong Time)
{
    using cSystem = QWindowSystemInterface;
    // Static, so that the device is registered with Qt once, however often a test taps.
    static QTouchDevice *const Screen = [] {
        auto *Device = new QTouchDevice;
        cSystem::registerTouchDevice(Device);
        return Device;
    }();
    for (const Qt::TouchPointState State : {Qt::TouchPointPressed, Qt::TouchPointReleased}) {
        cSystem::TouchPoint Point;
        Point.area = QRectF(Window.position() + QPoint(20, 20), QSizeF(1, 1));
        Point.state = State;
        cSystem::handleTouchEvent<cSystem::SynchronousDelivery>(&Window, Time, Screen, {Point});
    }
}

TEST(DoubleClickRule, TheSecondPressesNothingInADialogThatTheFirstHasOpened)
{
    const cDoubleClickRule Rule(qApp);
    QQuickWindow Page;
    QPushButton Dialog;
    int Clicks = 0;
    QObject::connect(&Dialog, &QPushButton::clicked, [&] { ++Clicks; });
    Page.setGeometry(100, 100, 200, 200);
    Page.create();
    Click(Page, 10000);
    Dialog.setGeometry(100, 100, 200, 200);
    Dialog.show();
    Click(*Dialog.windowHandle(), 10120);
    EXPECT_EQ(Clicks, 0);
    Click(*Dialog.windowHandle(), 11000);
    Click(*Dialog.windowHandle(), 11120);
    EXPECT_EQ(Clicks, 2);

    // Released 100 pixels below its press, this is a drag and no first click, so the dialog gets
    // the click that follows 120 ms later.
    Click(Page, 12000, {20, 120});
    Click(*Dialog.windowHandle(), 12120);
    EXPECT_EQ(Clicks, 3) << "after a drag, such as one that scrolls a list";
}

TEST(DoubleClickRule, TheSecondPressesANeighbourThatLayThereButNothingThatHasMovedThere)
{
    struct cButton : QQuickItem {
        explicit cButton(QQuickWindow &Window, int Place) : QQuickItem(Window.contentItem())
        {
            setAcceptedMouseButtons(Qt::LeftButton);
            setPosition(QPointF(Place, 0));
            setSize(QSizeF(24, 50));
        }
        void mousePressEvent(QMouseEvent *) override { ++mPresses; }
        int mPresses = 0;
    };
    const cDoubleClickRule Rule(qApp);
    QQuickWindow Page;
    Page.setGeometry(100, 100, 200, 200);
    cButton Left(Page, 0), Right(Page, 24);
    Page.create();
    Click(Page, 30000);
    // Left covers x from 0 to 24 and Right from 24 to 48, so x = 26 hits Right, which lay there at
    // the first click too.
    Click(Page, 30120, {26, 20}, {26, 20});
    EXPECT_EQ(std::pair(Left.mPresses, Right.mPresses), std::pair(1, 1));
    Click(Page, 31000);
    Left.setX(-24);
    Right.setX(0);
    // Right now covers 0 to 24 and would get this press at x = 20, but it came there after the
    // first click, so its count stays 1.
    Click(Page, 31120);
    EXPECT_EQ(std::pair(Left.mPresses, Right.mPresses), std::pair(2, 1));
}

/// Qt makes mouse events of touches that widgets don't take.
TEST(DoubleClickRule, TheSecondTapPressesNothingInThePageThatTheFirstHasUncovered)
{
    struct cPage : QQuickWindow {
        bool event(QEvent *Event) override
        {
            mTaps += Event->type() == QEvent::TouchBegin;
            return QQuickWindow::event(Event);
        }
        int mTaps = 0;
    };
    const cDoubleClickRule Rule(qApp);
    cPage Page;
    QPushButton Dialog;
    int Clicks = 0;
    QObject::connect(&Dialog, &QPushButton::clicked, [&] {
        ++Clicks;
        Dialog.hide();
    });
    Page.setGeometry(100, 100, 200, 200);
    Page.create();
    Dialog.setGeometry(100, 100, 200, 200);
    Dialog.show();
    Tap(*Dialog.windowHandle(), 20000);
    EXPECT_EQ(Clicks, 1);
    Tap(Page, 20120);
    EXPECT_EQ(Page.mTaps, 0);
    Tap(Page, 21000);
    EXPECT_EQ(Page.mTaps, 1);
}

} // namespace
