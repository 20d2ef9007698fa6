#include "KeyRules.h"

#include "Spoken.h"

#include <QAccessible>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QQuickItem>
#include <QQuickWindow>
#include <QStyleHints>

#include <limits>

#ifdef QT_X11EXTRAS_LIB
#include <QX11Info>

// The header of X has macros for the names of Qt's events.
extern "C" int XkbSetDetectableAutoRepeat(Display *, int IsWanted, int *IsSupported);
#endif

namespace {

bool IsEnter(const QKeyEvent &Key)
{
    return Key.key() == Qt::Key_Return || Key.key() == Qt::Key_Enter;
}

/// Letters, and what takes them back.
bool Writes(const QKeyEvent &Key)
{
    return Key.key() == Qt::Key_Backspace || Key.key() == Qt::Key_Delete ||
           (!Key.text().isEmpty() && Key.text()[0].isPrint() && !(Key.modifiers() & Qt::ControlModifier));
}

bool Repeats(const QKeyEvent &Key)
{
    const QObject *const Item = QGuiApplication::focusObject();
    const bool IsInText = Item && (Item->inherits("QQuickTextInput") || Item->inherits("QQuickTextEdit"));
    return (Key.key() >= Qt::Key_Home && Key.key() <= Qt::Key_PageDown) || Key.key() == Qt::Key_Tab ||
           Key.key() == Qt::Key_Backtab || (IsInText && Writes(Key));
}

bool IsClosedList(const QObject &Item)
{
    return Item.inherits("QQuickComboBox") && !Item.property("down").toBool();
}

bool IsSwitch(const QObject &Item)
{
    const QObject *const Spoken = qmlAttachedPropertiesObject<cSpoken>(&Item, false);
    return Item.inherits("QQuickCheckBox") || (Spoken && Spoken->property("role") == QAccessible::CheckBox);
}

/// What Enter presses. Rows of a list leave Enter to the list.
bool IsButton(const QObject &Item)
{
    return IsClosedList(Item) ||
           (Item.inherits("QQuickAbstractButton") && !Item.inherits("QQuickItemDelegate") && !IsSwitch(Item));
}

} // namespace

cKeyRules::cKeyRules(QObject *Application) : QObject(Application)
{
#ifdef QT_X11EXTRAS_LIB
    // X tells a release and a press with every repeat, and Qt takes many of them for the hand's. Asked to, X leaves out
    // those releases.
    if (QX11Info::isPlatformX11())
        XkbSetDetectableAutoRepeat(QX11Info::display(), true, nullptr);
#endif
    Application->installEventFilter(this);
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, [this] { mHasMoved = true; });
    // Nobody tells what is released while another program has the keyboard.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this] { mDown.clear(); });
}

bool cKeyRules::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Shortcut)
        return Receiver->inherits("QQuickAbstractButton");
    if (auto *Item = Type == QEvent::FocusIn ? qobject_cast<QQuickItem *>(Receiver) : nullptr; Item && Item->window())
        Item->window()->setProperty("focusReason", static_cast<const QFocusEvent &>(*Event).reason());
    auto *const Input = dynamic_cast<QInputEvent *>(Event);
    if (!Input)
        return false;
    const bool IsKey = Type == QEvent::KeyPress || Type == QEvent::KeyRelease;
    if (Receiver->isWindowType()) {
        // Keys that a screen reader has heard first come without their time, but what offered them as a shortcut had
        // it.
        if (IsKey && Input->timestamp() == 0)
            Input->setTimestamp(mNow);
        mNow = Input->timestamp();
        // File dialogs know themselves what counts there.
        const bool Counted = !IsKey || Counts(static_cast<QKeyEvent &>(*Event));
        if (!Counted && !Receiver->inherits("QWidgetWindow"))
            return true;
        const bool IsClick = Type == QEvent::MouseButtonPress || Type == QEvent::TouchBegin;
        if (IsClick)
            mEnteredAt.reset();
        if (IsClick || Type == QEvent::KeyPress) {
            mPressedAt = mNow;
            sTimeHeld = std::numeric_limits<ulong>::max();
        } else if (Type == QEvent::KeyRelease || Type == QEvent::MouseButtonRelease || Type == QEvent::TouchEnd) {
            sTimeHeld = mNow - mPressedAt;
        }
        return false;
    }
    if (!IsKey)
        return false;
    const auto &Key = static_cast<const QKeyEvent &>(*Event);
    const bool IsPress = Type == QEvent::KeyPress;
    if (IsEnter(Key) && (IsPress ? IsButton(*Receiver) : mPressedByEnter == Receiver)) {
        mPressedByEnter = IsPress ? Receiver : nullptr;
        QKeyEvent Space(Type, Qt::Key_Space, Key.modifiers(), " ");
        QCoreApplication::sendEvent(Receiver, &Space);
        return true;
    }
    if (!IsPress || !IsClosedList(*Receiver) || !Writes(Key) || Key.key() == Qt::Key_Space)
        return false;
    Event->ignore();
    return true;
}

bool cKeyRules::Counts(const QKeyEvent &Key)
{
    const int Code = Key.nativeScanCode() ? int(Key.nativeScanCode()) : -Key.key();
    if (Key.type() == QEvent::KeyRelease) {
        mDown.remove(Code);
        return !Key.isAutoRepeat();
    }
    const bool IsRepeat = Key.isAutoRepeat() || mDown.contains(Code);
    mDown.insert(Code);
    if (IsRepeat)
        return Repeats(Key);
    const bool IsSecond = IsEnter(Key) && mEnteredAt &&
                          mNow - *mEnteredAt < ulong(QGuiApplication::styleHints()->mouseDoubleClickInterval());
    if (IsSecond && mHasMoved)
        return false;
    mEnteredAt = IsEnter(Key) ? std::optional(mNow) : std::nullopt;
    mHasMoved = false;
    return true;
}
