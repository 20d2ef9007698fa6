#include "ui/items/DoubleClickRule.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <qpa/qwindowsysteminterface.h>
#include <QPushButton>
#include <QQuickWindow>

namespace {

void Click(QWindow &Window, ulong Time)
{
    using cSystem = QWindowSystemInterface;
    const QPointF Place(20, 20);
    for (const bool IsPress : {true, false}) {
        cSystem::handleMouseEvent<cSystem::SynchronousDelivery>(
            &Window, Time, Place, Window.position() + Place, IsPress ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton,
            IsPress ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease);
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
}

} // namespace
