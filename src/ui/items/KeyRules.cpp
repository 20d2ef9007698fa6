#include "KeyRules.h"

#include <QGuiApplication>
#include <QInputMethodQueryEvent>
#include <QKeyEvent>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTimer>

namespace {

constexpr ulong PAUSE_IN_TYPING = 1000;

bool IsEnter(const QKeyEvent &Key)
{
    return Key.key() == Qt::Key_Return || Key.key() == Qt::Key_Enter;
}

bool IsModifier(const QKeyEvent &Key)
{
    return (Key.key() >= Qt::Key_Shift && Key.key() <= Qt::Key_ScrollLock) || Key.key() == Qt::Key_AltGr;
}

bool Moves(const QKeyEvent &Key)
{
    return (Key.key() >= Qt::Key_Home && Key.key() <= Qt::Key_PageDown) || Key.key() == Qt::Key_Tab ||
           Key.key() == Qt::Key_Backtab;
}

/// Letters, and what takes them back.
bool Writes(const QKeyEvent &Key)
{
    return Key.key() == Qt::Key_Backspace || Key.key() == Qt::Key_Delete ||
           (!Key.text().isEmpty() && Key.text()[0].isPrint() && !(Key.modifiers() & Qt::ControlModifier));
}

/// Of a page. The text of a file dialog only goes when it is answered.
bool IsInText()
{
    QInputMethodQueryEvent Query(Qt::ImEnabled);
    QObject *const Item = QGuiApplication::focusObject();
    return Item && !Item->isWidgetType() && QCoreApplication::sendEvent(Item, &Query) &&
           Query.value(Qt::ImEnabled).toBool();
}

bool IsInPopup(const QQuickItem *Item)
{
    while (Item && !Item->inherits("QQuickPopupItem"))
        Item = Item->parentItem();
    return Item;
}

/// It gets the keys that no control has taken.
bool IsRoot(const QObject *Receiver)
{
    const auto *Item = qobject_cast<const QQuickItem *>(Receiver);
    return Item && !Item->parentItem();
}

bool IsClosedList(const QObject &Item)
{
    return Item.inherits("QQuickComboBox") && !Item.property("down").toBool();
}

/// That Enter presses: rows of a list leave it to the list, and boxes in a pop-up to that.
bool IsButton(const QObject &Item)
{
    if (IsClosedList(Item))
        return true;
    if (!Item.inherits("QQuickAbstractButton") || Item.inherits("QQuickItemDelegate"))
        return false;
    const bool IsBox = Item.inherits("QQuickCheckBox") || Item.property("takesEnter") == false;
    return !IsBox || !IsInPopup(&static_cast<const QQuickItem &>(Item));
}

} // namespace

cKeyRules::cKeyRules(QObject *Application) : QObject(Application)
{
    if (QGuiApplication::platformName() == "xcb")
        mRepeatsOnX.emplace();
    Application->installEventFilter(this);
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, [this] {
        const bool WasInText = std::exchange(mIsInText, IsInText());
        if (WasInText && !mIsInText && !mHandlesInput)
            mSinceFieldWent.start();
    });
}

bool cKeyRules::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    const bool IsClick = Type == QEvent::MouseButtonPress || Type == QEvent::TouchBegin;
    if (Receiver->isWindowType() && dynamic_cast<QInputEvent *>(Event) && !std::exchange(mHandlesInput, true))
        QTimer::singleShot(0, this, [this] { mHandlesInput = false; });
    if (auto *Item = Type == QEvent::FocusIn ? qobject_cast<QQuickItem *>(Receiver) : nullptr; Item && Item->window())
        Item->window()->setProperty("focusReason", static_cast<const QFocusEvent &>(*Event).reason());
    if (Receiver->isWindowType() && (IsClick || Type == QEvent::KeyPress || Type == QEvent::ShortcutOverride))
        Receiver->setProperty("isPointed", IsClick);
    if (IsClick) {
        mWrittenAt.reset();
        mSinceFieldWent.invalidate();
    }
    if (Type == QEvent::Shortcut)
        return Receiver->inherits("QQuickAbstractButton");
    if (Type != QEvent::KeyPress && Type != QEvent::KeyRelease && Type != QEvent::ShortcutOverride)
        return false;
    // File dialogs are no pages: what is typed there goes on while suggestions come up over the text.
    if (Receiver->inherits("QWidgetWindow"))
        return false;
    auto &Key = static_cast<QKeyEvent &>(*Event);
    // Keys that a screen reader has heard first come without their time, but what offered them as a shortcut had it.
    if (Key.timestamp() == 0)
        Key.setTimestamp(mNow);
    mNow = Key.timestamp();
    if (Type == QEvent::KeyPress && Receiver->inherits("QQuickComboBox") && Writes(Key) && Key.key() != Qt::Key_Space) {
        const bool IsOpen = Receiver->property("down").toBool();
        if (IsOpen)
            Receiver->event(&Key);
        Key.setAccepted(IsOpen);
        return true;
    }
    if (Type == QEvent::KeyPress && IsRoot(Receiver) && !Key.text().isEmpty() && Key.text()[0].isLetter()) {
        // One letter may be a slip beside a shortcut, which must work at once all the same.
        if (mStrayBefore != 0 && mStrayBefore != Key.key() && Key.timestamp() - mStrayAt < PAUSE_IN_TYPING)
            mWrittenAt = Key.timestamp();
        mStray = Key.key();
        mStrayAt = Key.timestamp();
    }
    if (!Receiver->isWindowType())
        return Type != QEvent::ShortcutOverride && IsEnter(Key) &&
               (IsButton(*Receiver) || mPressedByEnter == Receiver) && PressByEnter(*Receiver, Key);

    // Who was about to write does not notice at once either.
    if (Type != QEvent::KeyRelease && mSinceFieldWent.isValid()) {
        const bool IsForText = !mIsInText && (Writes(Key) || IsEnter(Key));
        if (IsForText && mSinceFieldWent.elapsed() < qint64(PAUSE_IN_TYPING))
            mWrittenAt = Key.timestamp();
        mSinceFieldWent.invalidate();
    }
    // Nobody types a shortcut by accident.
    if (Key.modifiers() & Qt::ControlModifier && !IsModifier(Key))
        mWrittenAt.reset();
    // A key that does not count must not be a shortcut either.
    const bool IsRefused = !Counts(Key);
    if (IsRefused)
        Event->accept();
    if (Type != QEvent::ShortcutOverride)
        Remember(Key);
    return IsRefused;
}

bool cKeyRules::Counts(const QKeyEvent &Key) const
{
    if (Key.type() == QEvent::KeyRelease && !mHeldKeys.contains(Key.key()))
        return false;
    if (IsInText())
        return !Key.isAutoRepeat() || Writes(Key) || Moves(Key);
    const bool IsMeantForText = mWrittenAt && Key.timestamp() - *mWrittenAt < PAUSE_IN_TYPING;
    return !IsMeantForText && (!Key.isAutoRepeat() || Moves(Key));
}

void cKeyRules::Remember(const QKeyEvent &Key)
{
    const bool HasCounted = Counts(Key);
    if (Key.type() == QEvent::KeyRelease) {
        if (HasCounted)
            mHeldKeys.remove(Key.key());
        return;
    }
    if (HasCounted)
        mHeldKeys.insert(Key.key());
    if (IsModifier(Key))
        return;
    mStrayBefore = std::exchange(mStray, 0);
    // What else one does in a text may well lead out of it.
    const bool IsTyping = IsInText() ? Writes(Key) : !HasCounted && mWrittenAt;
    if (!IsTyping)
        mWrittenAt.reset();
    // Pressed again and again, Enter answers what has come instead of the text.
    else if (!IsEnter(Key))
        mWrittenAt = Key.timestamp();
}

bool cKeyRules::PressByEnter(QObject &Button, QKeyEvent &Key)
{
    // A drop-down list would take it and do nothing.
    if (Button.inherits("QQuickComboBox"))
        Key.ignore();
    else
        Button.event(&Key);
    const bool IsPress = Key.type() == QEvent::KeyPress;
    // Where the press went to another control, such as a dialog's that is closed now, the release presses nothing.
    if (Key.isAccepted() || (!IsPress && mPressedByEnter != &Button))
        return true;
    mPressedByEnter = IsPress ? &Button : nullptr;
    QKeyEvent Space(Key.type(), Qt::Key_Space, Key.modifiers(), " ");
    Button.event(&Space);
    Key.setAccepted(Space.isAccepted());
    return true;
}
