/*
 * Watches left presses and touches in the whole application and swallows a quick second one when
 * something else now lies where the first was. The window gets the event first, and there Begin
 * compares the press with the last one. If it passes, Qt Quick sends it on to an item, and for a
 * button HandleButton then settles double clicks with what Begin has stored. That state carries
 * over from one press to the next, so the order of these steps matters.
 */
#include "DoubleClickRule.h"

#include <QGuiApplication>
#include <QMetaMethod>
#include <QQuickWindow>
#include <QStyleHints>
#include <QTouchEvent>

namespace {

/// The layer of pop-ups lies over the whole window as soon as there is one, but a tool tip takes no press.
bool HasOnlyToolTips(const QQuickItem &Item)
{
    // An empty layer gives true as well, so one without pop-ups is passed over.
    return Item.inherits("QQuickOverlay") && std::ranges::all_of(Item.childItems(), [](const QQuickItem *PopUp) {
               return PopUp->parent() && PopUp->parent()->inherits("QQuickToolTip");
           });
}

/// The foremost one that can be pressed.
QQuickItem *ItemAt(QQuickItem &Item, QPointF Place)
{
    const bool IsInside = Item.contains(Item.mapFromScene(Place));
    if (!Item.isVisible() || (Item.clip() && !IsInside) || HasOnlyToolTips(Item))
        return nullptr;
    QList<QQuickItem *> Children = Item.childItems();
    // The sort is stable so that among equals the later sibling stays in front: children with z 0,
    // 1, 0 are tried as second, third, first.
    std::stable_sort(Children.begin(), Children.end(),
                     [](const QQuickItem *One, const QQuickItem *Other) { return One->z() < Other->z(); });
    for (auto Child = Children.rbegin(); Child != Children.rend(); ++Child) {
        if (QQuickItem *Found = ItemAt(**Child, Place))
            return Found;
    }
    return IsInside && Item.isEnabled() && Item.acceptedMouseButtons() & Qt::LeftButton ? &Item : nullptr;
}

// The using declaration makes a protected member of QObject reachable. A pointer to it still
// belongs to QObject and so fits any button.
struct cSignals : QObject {
    using QObject::isSignalConnected;
};

bool HandlesDoubleClicks(const QObject &Button)
{
    const QMetaObject &Class = *Button.metaObject();
    const QMetaMethod Signal = Class.method(Class.indexOfSignal("doubleClicked()"));
    return (Button.*&cSignals::isSignalConnected)(Signal);
}

} // namespace

cDoubleClickRule::cDoubleClickRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cDoubleClickRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    const bool IsTouch = Type == QEvent::TouchBegin || Type == QEvent::TouchUpdate || Type == QEvent::TouchEnd;
    const bool IsMove = Type == QEvent::MouseMove || Type == QEvent::TouchUpdate;
    const bool IsClick = (Type == QEvent::MouseButtonPress || Type == QEvent::MouseButtonDblClick) &&
                         static_cast<const QMouseEvent &>(*Event).button() == Qt::LeftButton;
    if (!IsTouch && !IsMove && !IsClick)
        return false;
    if (Receiver->inherits("QQuickAbstractButton"))
        return HandleButton(*Receiver, *Event);
    auto *Window = qobject_cast<QWindow *>(Receiver);
    // Where nobody takes a touch, Qt makes a mouse event of it, too.
    if (!Window || (!IsTouch && static_cast<const QMouseEvent &>(*Event).source() == Qt::MouseEventSynthesizedByQt))
        return false;
    const QStyleHints &Hints = *QGuiApplication::styleHints();
    const int Reach = 2 * (IsTouch ? Hints.startDragDistance() : Hints.mouseDoubleClickDistance());
    const QPointF Place = IsTouch ? static_cast<const QTouchEvent &>(*Event).touchPoints().first().screenPos()
                                  : static_cast<const QMouseEvent &>(*Event).screenPos();
    if (Type == QEvent::MouseButtonPress || Type == QEvent::TouchBegin)
        mIsRefused = Begin(*Window, Place, Reach, static_cast<const QInputEvent &>(*Event).timestamp());
    else if (IsMove && (Place - mPlace).manhattanLength() > Reach)
        mFirstAt.reset();
    // Mouse moves pass even after a refusal, but a refused touch is swallowed up to its end.
    return mIsRefused && (IsTouch || IsClick);
}

bool cDoubleClickRule::HandleButton(QObject &Button, QEvent &Event)
{
    if (Event.type() == QEvent::MouseButtonPress || Event.type() == QEvent::TouchBegin)
        mTaker = &Button;
    // Qt sends a press before it, whose click it would only cancel.
    if (Event.type() == QEvent::MouseButtonDblClick)
        return !HandlesDoubleClicks(Button);
    // The filter runs before the button sees the release, so "pressed" still tells whether the
    // finger was holding it.
    if (Event.type() == QEvent::TouchEnd)
        mTapped = Button.property("pressed").toBool() ? &Button : nullptr;
    if (Event.type() != QEvent::TouchBegin || !mIsSecond || mTapped != &Button || !HandlesDoubleClicks(Button))
        return false;
    // Calling event() directly avoids this filter, which sendEvent would enter again. The button
    // has then had its touch, so the filter returns true to stop a second delivery.
    Button.event(&Event);
    const QPointF Place = static_cast<const QTouchEvent &>(Event).touchPoints().first().pos();
    QMouseEvent DoubleClick(QEvent::MouseButtonDblClick, Place, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    Button.event(&DoubleClick);
    return true;
}

bool cDoubleClickRule::Begin(QWindow &Window, QPointF Place, int Reach, ulong Time)
{
    // With an interval of 400 ms, nearby presses at 1000 and 1300 make a pair. One at 1500 starts
    // anew, as mFirstAt is empty by then.
    mIsSecond = mFirstAt && (Place - mPlace).manhattanLength() <= Reach &&
                Time - *mFirstAt < ulong(QGuiApplication::styleHints()->mouseDoubleClickInterval());
    const auto *Page = qobject_cast<const QQuickWindow *>(&Window);
    QObject *Pressed = &Window;
    // A second press is refused for what has come where the first one was. A neighbour that lay beside that is meant.
    if (Page)
        Pressed = ItemAt(*Page->contentItem(), (mIsSecond ? mPlace : Place) - Window.mapToGlobal({}));
    // This has to come before the new values are stored below. A press that closes a pop-up may go
    // on to the button beneath it, so finding that button now is no change.
    const bool HasChanged = Pressed != mPressed && Pressed != mTaker;
    mFirstAt = mIsSecond ? std::nullopt : std::optional(Time);
    mPlace = Place;
    mPressed = mTaker = Pressed;
    return mIsSecond && HasChanged;
}
