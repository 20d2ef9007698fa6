/*
 * Drives rotaries, switches and labelled components with synthetic touch, mouse and timer events,
 * and checks their state, signals and geometry without any network object behind them. The gesture
 * tests press a widget first and then break off, move or release, since what a release does
 * depends on how the press went. The remaining tests compare layout, text, colour and vertex
 * calculations with worked values.
 */
#include "WidgetsTest.h"

#include "widgets/controls/RotaryWidget.h"
#include "widgets/controls/SwitchWidget.h"
#include "widgets/quick/MeterClipItem.h"
#include "widgets/text/LabeledComponent.h"
#include "widgets/text/UIUtility.h"

using cControlsTest = cWidgetsTest;

// A gesture can end without a release, through a cancelled touch, hiding or disabling. Whichever
// it is, the widget must drop its pressed state at once, and the release that arrives afterwards
// must not switch anything.
TEST_F(cControlsTest, EndAGestureThatIsBrokenOff)
{
    const std::function<void(QWidget &)> WAYS[] = {
        [](QWidget &Widget) {
            QTouchEvent Cancel(QEvent::TouchCancel);
            QApplication::sendEvent(&Widget, &Cancel);
        },
        &QWidget::hide,
        [](QWidget &Widget) { Widget.setEnabled(false); },
    };
    for (const auto &BreakOff : WAYS) {
        cRotaryWidget Rotary(cControlData::CONNECTED_LOOK_WHILE_DRAGGED);
        cSwitchWidget Momentary, OnRelease;
        Momentary.SetMomentary(true);
        OnRelease.SetPressActivated(false);
        for (QWidget *Widget : std::initializer_list<QWidget *>{&Rotary, &Momentary, &OnRelease}) {
            Widget->resize(40, 40);
            Widget->show();
            Touch(Widget).press(0, {5, 5}, Widget);
            // The press reaches one widget, and the other two must not react. OnRelease is still
            // off at this point because it switches at the release.
            EXPECT_EQ(Rotary.IsTouched(), Widget == &Rotary);
            EXPECT_EQ(Momentary.GetIsOn(), Widget == &Momentary);
            BreakOff(*Widget);
            EXPECT_FALSE(Rotary.IsTouched() || Rotary.IsDisplayedAsConnected() || Momentary.GetIsOn());
            Touch(Widget).release(0, {5, 5}, Widget);
            Widget->hide();
        }
        EXPECT_EQ(Rotary.cursor().shape(), Qt::ArrowCursor);
        EXPECT_FALSE(OnRelease.GetIsOn());
        // The last way leaves the switch disabled, so it is enabled again before the tap that
        // proves it still works.
        OnRelease.setEnabled(true);
        OnRelease.show();
        Tap(&OnRelease);
        EXPECT_TRUE(OnRelease.GetIsOn());
    }
}

// The second finger travels 60 pixels, partly after the first has lifted, and none of it counts.
// The rotary is already untouched when the first finger goes, and the expected 0.1 stems from that
// finger.
TEST_F(cControlsTest, FollowOnlyTheFirstFinger)
{
    cRotaryWidget Rotary;
    Rotary.resize(80, 80);
    Rotary.show();
    Touch(&Rotary).press(0, {10, 10}, &Rotary);
    Touch(&Rotary).move(0, {37, 10}, &Rotary).press(1, {10, 50}, &Rotary);
    Touch(&Rotary).release(0, {37, 10}, &Rotary).move(1, {30, 50}, &Rotary);
    EXPECT_FALSE(Rotary.IsTouched());
    Touch(&Rotary).move(1, {70, 50}, &Rotary);
    Touch(&Rotary).release(1, {70, 50}, &Rotary);
    EXPECT_FLOAT_EQ(Rotary.GetPosition(), 0.1F);
}

// The strings record the order of signals over two clicks: a digit for a new state, P for pressed,
// R for released. A toggle gives 1PR0PR, its state coming before the press signal. A release 20
// pixels outside still counts, while at 21 there is neither a state nor an R. A momentary switch
// goes off even then, as it must not stay on without a finger.
TEST_F(cControlsTest, SwitchByTheirMode)
{
    const struct {
        const char *mName;
        void (cSwitchWidget::*mMode)(bool);
        bool mOn;
        int mReleaseX;
        const char *mTwoClicks;
    } CASES[] = {
        {"a toggle", &cSwitchWidget::SetPressActivated, true, 0, "1PR0PR"},
        {"released nearby", &cSwitchWidget::SetPressActivated, false, -20, "P1RP0R"},
        {"released far away", &cSwitchWidget::SetPressActivated, false, -21, "PP"},
        {"momentary", &cSwitchWidget::SetMomentary, true, -21, "1P01P0"},
        {"radio", &cSwitchWidget::SetRadioSwitch, true, 0, "1PRPR"},
        {"not held for long", &cSwitchWidget::SetPressAndHoldMode, true, 0, "PRPR"},
        {"suspended", &cSwitchWidget::SetMouseControlSuspended, true, 0, "PRPR"},
    };
    for (const auto &Case : CASES) {
        cSwitchWidget Switch;
        (Switch.*Case.mMode)(Case.mOn);
        std::string Signals;
        QObject::connect(&Switch, &cSwitchWidget::StateChangedSignal,
                         [&](UBYTE State) { Signals += char('0' + State); });
        QObject::connect(&Switch, &cSwitchWidget::Pressed, [&] { Signals += 'P'; });
        QObject::connect(&Switch, &cSwitchWidget::Released, [&] { Signals += 'R'; });
        Drag(&Switch, {Case.mReleaseX, 0});
        Drag(&Switch, {Case.mReleaseX, 0});
        EXPECT_EQ(Signals, Case.mTwoClicks) << Case.mName;
    }
}

// Moving far away stops the hold timer and coming back starts it again.
TEST_F(cControlsTest, CountAHoldOnlyWhileThePointerIsNear)
{
    cSwitchWidget Switch;
    Switch.SetPressAndHoldMode(true);
    auto *Timer = Switch.findChild<QTimer *>();
    Mouse(&Switch, QEvent::MouseButtonPress, {});
    Mouse(&Switch, QEvent::MouseMove, {99, 0});
    EXPECT_FALSE(Timer->isActive());
    Mouse(&Switch, QEvent::MouseMove, {});
    EXPECT_TRUE(Timer->isActive());
    // Hands the timer its own event, so the hold completes without waiting in real time. The id
    // has to match, or QTimer ignores it.
    QTimerEvent Timeout(Timer->timerId());
    QApplication::sendEvent(Timer, &Timeout);
    EXPECT_TRUE(Switch.GetIsOn());
}

// After both refused counts the switch still has states 0 and 1, so 2 is out of range and leaves
// it off. The trace names the switch without the leading m.
TEST_F(cControlsTest, RefuseStatesThatTheyDoNotHave)
{
    cSwitchWidget Switch;
    Switch.SetName("mMute");
    for (const char *Trace : {"at least one state", "must be less that 256", "out of range (2)", "For: Mute"})
        ExpectErrorTrace(Trace);
    Switch.SetNumberOfStates(0);
    Switch.SetNumberOfStates(257);
    Switch.SetState(2);
    EXPECT_FALSE(Switch.GetIsOn());
}

// In a window of 100 by 100 the label, 40 wide, is centred at x = 30, and the component starts at
// 10 + 2 = 12. An expanding component takes the remaining 88 pixels. The minimum is the wider of
// the two by 10 + 2 + 30 = 42.
TEST_F(cControlsTest, PlaceLabelAndComponent)
{
    const struct {
        eLabelAlignment mAlignment;
        QSizePolicy::Policy mPolicy;
        QRect mLabel, mComponent;
    } CASES[] = {
        {LABEL_ALIGNMENT_TOP, QSizePolicy::Preferred, {30, 0, 40, 10}, {20, 12, 60, 30}},
        {LABEL_ALIGNMENT_BOTTOM, QSizePolicy::Preferred, {30, 90, 40, 10}, {20, 0, 60, 30}},
        {LABEL_ALIGNMENT_TOP, QSizePolicy::Expanding, {30, 0, 40, 10}, {0, 12, 100, 88}},
    };
    for (const auto &Case : CASES) {
        cLabeledComponent Labeled;
        auto *Label = new QWidget, *Component = new QWidget;
        Label->setMinimumSize(40, 10);
        Component->setMinimumSize(60, 30);
        Component->setSizePolicy(Case.mPolicy, Case.mPolicy);
        Labeled.Init(Label, Component, 2, Case.mAlignment);
        Labeled.resize(100, 100);
        Labeled.show();
        EXPECT_EQ(Label->geometry(), Case.mLabel);
        EXPECT_EQ(Component->geometry(), Case.mComponent);
        EXPECT_EQ(Labeled.layout()->minimumSize(), QSize(60, 42));
        delete Label;
        delete Component;
        EXPECT_EQ(Labeled.layout()->count(), 0);
    }
}

// Padding and cutting concern the digits before the first point, so 12345 becomes 123, and a sign
// stays in front.
TEST(UIUtility, PadsAndMeasures)
{
    for (const auto &[Number, Padded] :
         {std::pair{"-3.5", "-003.5"}, {"12345", "123"}, {"1.2.3", "001.2.3"}, {"", "000"}}) {
        EXPECT_EQ(cUIUtility::PadNumberString(Number, 3, true).toStdString(), Padded);
    }
    // A delta is the distance outside the rectangle, then the offsets within it, held to 0 to 9.
    // The point (0, 0) is 10 away both ways, and the root of 200 gives 14.
    const std::pair<QPoint, sLocationDelta> POINTS[] = {{{12, 15}, {0, 2, 5}},
                                                        {{12, 5}, {5, 2, 0}},
                                                        {{12, 22}, {2, 2, 9}},
                                                        {{20, 12}, {0, 9, 2}},
                                                        {{0, 0}, {14, 0, 0}}};
    for (const auto &[Point, Delta] : POINTS) {
        EXPECT_EQ(cUIUtility::GetLocationDelta(Point, {10, 10, 10, 10}), Delta);
    }
    // Red would reach 260 and is capped at 255.
    EXPECT_EQ(cUIUtility::GetPastel({250, 100, 0}, 10), QColor(255, 110, 10));
}

// With y inverted, a clip height of 30 covers y from 70 to 100, hence 85 plus or minus 15.
// Transparent vertices form the soft edge and may lie up to 0.76 outside. Even a radius of 99, far
// more than the item is wide, must not push a vertex beyond that.
TEST(MeterClipItem, StaysWithinItsBand)
{
    for (const auto &[Radius, Count] : {std::pair{-1.0F, 4}, {0.05F, 4}, {0.1F, 30}, {4.0F, 54}, {99.0F, 66}}) {
        cMeterClipItem Item;
        Item.setSize({20, 100});
        Item.setRadius(Radius);
        Item.setProperty("invertY", true);
        Item.setProperty("clipHeight", 30);
        QSGGeometry Geometry(QSGGeometry::defaultAttributes_ColoredPoint2D(), 0);
        Item.RecalculateGeometry(&Geometry);
        // Has to stop the test on a mismatch, because the span below reads Count vertices.
        ASSERT_EQ(Geometry.vertexCount(), Count) << Radius;
        for (const auto &Vertex : std::span(Geometry.vertexDataAsColoredPoint2D(), Count)) {
            const float Fringe = Vertex.a == 0 ? 0.76F : 0.01F;
            EXPECT_NEAR(Vertex.x, 10, 10 + Fringe);
            EXPECT_NEAR(Vertex.y, 85, 15 + Fringe);
        }
    }
}
