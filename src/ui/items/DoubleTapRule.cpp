/*
 * Touches pass through here twice: first on their way to the window, then on to a button. At the
 * window, Begin compares a new touch with the last one and may withhold it. What gets through to a
 * button reaches HandleButton, which relies on the mIsSecond that Begin has just set.
 */
#include "DoubleTapRule.h"

#include <QGuiApplication>
#include <QMetaMethod>
#include <QStyleHints>
#include <QTouchEvent>

namespace {

/// The foremost one that a finger can press.
QQuickItem *ItemAt(QQuickItem &Item, QPointF Place)
{
    const bool IsInside = Item.contains(Item.mapFromScene(Place));
    if (!Item.isVisible() || (Item.clip() && !IsInside))
        return nullptr;
    QList<QQuickItem *> Children = Item.childItems();
    // A stable sort keeps siblings of equal z in their order, and the loop runs backwards, so the
    // one painted last is asked first.
    std::stable_sort(Children.begin(), Children.end(),
                     [](const QQuickItem *One, const QQuickItem *Other) { return One->z() < Other->z(); });
    for (auto Child = Children.rbegin(); Child != Children.rend(); ++Child) {
        if (QQuickItem *Found = ItemAt(**Child, Place))
            return Found;
    }
    return IsInside && Item.isEnabled() && Item.acceptedMouseButtons() & Qt::LeftButton ? &Item : nullptr;
}

int Reach()
{
    return 2 * QGuiApplication::styleHints()->startDragDistance();
}

// isSignalConnected() is protected: the using declaration allows a pointer to it, which then works
// on a plain QObject.
struct cSignals : QObject {
    using QObject::isSignalConnected;
};

/// Whether somebody acts on the button's double clicks. On other buttons each tap counts.
bool WantsDoubleClicks(const QObject &Button)
{
    const QMetaObject &Class = *Button.metaObject();
    const QMetaMethod Signal = Class.method(Class.indexOfSignal("doubleClicked()"));
    return (Button.*&cSignals::isSignalConnected)(Signal);
}

} // namespace

cDoubleTapRule::cDoubleTapRule(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cDoubleTapRule::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    const bool IsTouch = Type == QEvent::TouchBegin || Type == QEvent::TouchUpdate || Type == QEvent::TouchEnd;
    if (IsTouch && Receiver->inherits("QQuickAbstractButton"))
        return HandleButton(*Receiver, *Event);
    auto *Window = IsTouch ? qobject_cast<QQuickWindow *>(Receiver) : nullptr;
    if (!Window)
        return false;
    const QPointF Place = static_cast<const QTouchEvent &>(*Event).touchPoints().first().pos();
    // The answer given at the beginning holds for later updates and the end. A touch that strays
    // too far makes the next one a first tap.
    if (Type == QEvent::TouchBegin)
        mIsRefused = Begin(*Window, Place);
    else if ((Place - mPlace).manhattanLength() > Reach())
        mSince.invalidate();
    return mIsRefused;
}

bool cDoubleTapRule::HandleButton(QObject &Button, QEvent &Event)
{
    if (Event.type() == QEvent::TouchEnd)
        mClicked = Button.property("pressed").toBool() ? &Button : nullptr;
    if (Event.type() != QEvent::TouchBegin || !mIsSecond || mClicked != &Button || !WantsDoubleClicks(Button))
        return false;
    // Calling event() directly bypasses event filters, so this one isn't entered again. Returning
    // true then keeps the press from being delivered twice.
    Button.event(&Event);
    const QPointF Place = static_cast<const QTouchEvent &>(Event).touchPoints().first().pos();
    QMouseEvent DoubleClick(QEvent::MouseButtonDblClick, Place, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    Button.event(&DoubleClick);
    return true;
}

bool cDoubleTapRule::Begin(QQuickWindow &Window, QPointF Place)
{
    QQuickItem *Item = ItemAt(*Window.contentItem(), Place);
    // This must come before the members take the new tap. With a drag distance of 10, a tap 12
    // across and 8 down from the last is still near enough.
    mIsSecond = mWindow == &Window && mSince.isValid() && (Place - mPlace).manhattanLength() <= Reach() &&
                mSince.elapsed() < QGuiApplication::styleHints()->mouseDoubleClickInterval();
    const bool IsOnAnother = Item != mItem;
    mWindow = &Window;
    mItem = Item;
    mPlace = Place;
    mSince.start();
    return mIsSecond && IsOnAnother;
}
