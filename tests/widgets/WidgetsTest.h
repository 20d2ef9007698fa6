/*
 * Points the global settings, theme and image factory at members of the fixture, and offers
 * helpers that feed made-up mouse, wheel and touch input to widgets. Mouse and wheel events go
 * straight to the widget given, while touches pass through its window.
 */
#pragma once

#include "MessagingCoreTest.h"

#include "ui/images/SwitchImageFactory.h"
#include "ui/theme/FontManager.h"
#include "ui/theme/ThemeColours.h"
#include "ui/theme/UISettings.h"

#include <QApplication>
#include <QTest>
#include <QWidget>

/// What the program sets up for widgets, a window for them, and hands to use them.
class cWidgetsTest : public cMessagingCoreTest {
protected:
    cWidgetsTest()
    {
        cFontManager::Init(0.7F);
        gUISettings = &mSettings;
        gThemeColours = &mTheme;
        gProjectSwitchImageFactory = &mImages;
    }

    ~cWidgetsTest() override
    {
        // This body runs before the members are destroyed, so widgets placed on mWindow are
        // destroyed when these pointers are already null.
        gUISettings = nullptr;
        gThemeColours = nullptr;
        gProjectSwitchImageFactory = nullptr;
    }

    static const sFontStyle &White() { return cFontManager::Instance()->mWhiteTextStyle; }

    /// Until network and widgets agree.
    static void Settle()
    {
        for (int i = 0; i < 3; ++i) {
            Tick();
            QApplication::processEvents();
        }
    }

    static void Mouse(QWidget *Widget, QEvent::Type Type, QPoint Point)
    {
        // Qt wants the button that changed first and the buttons held after it second: a move
        // changes none but holds the left one, a release changes the left one and holds none.
        QMouseEvent Event(Type, Point, Type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                          Type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, {});
        QApplication::sendEvent(Widget, &Event);
    }

    static void Drag(QWidget *Widget, QPoint By = {})
    {
        Mouse(Widget, QEvent::MouseButtonPress, {});
        Mouse(Widget, QEvent::MouseMove, By);
        Mouse(Widget, QEvent::MouseButtonRelease, By);
    }

    static void Wheel(QWidget *Widget, int Notches)
    {
        // Qt counts wheel angles in eighths of a degree, and a usual notch of 15 degrees makes
        // 120.
        QWheelEvent Event({}, {}, {}, {0, 120 * Notches}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(Widget, &Event);
    }

    /// Goes through the window, as a touch screen does.
    static QTest::QTouchEventSequence Touch(QWidget *Widget)
    {
        static QTouchDevice *const Screen = QTest::createTouchDevice();
        // The sequence sends its event when it is destroyed, so in Tap the press goes out at the
        // end of its statement, before the release is made.
        return QTest::touchEvent(Widget->window(), Screen);
    }

    static void Tap(QWidget *Widget, QPoint Point = {5, 5})
    {
        Touch(Widget).press(0, Point, Widget);
        Touch(Widget).release(0, Point, Widget);
    }

    cUISettings mSettings;
    cThemeColours mTheme;
    cBasicSwitchImageFactory mImages;
    QWidget mWindow;
};
