#include "KeyRules.h"

#include <QGuiApplication>
#include <QInputMethodQueryEvent>
#include <QKeyEvent>
#include <QQuickItem>

namespace {

constexpr int PAUSE_IN_TYPING = 1000;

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

bool IsInText()
{
    QInputMethodQueryEvent Query(Qt::ImEnabled);
    return QGuiApplication::focusObject() && QCoreApplication::sendEvent(QGuiApplication::focusObject(), &Query) &&
           Query.value(Qt::ImEnabled).toBool();
}

bool IsInPopup(const QQuickItem *Item)
{
    while (Item && !Item->inherits("QQuickPopupItem"))
        Item = Item->parentItem();
    return Item;
}

/// That Enter presses: rows of a list leave it to the list, and boxes in a pop-up to that.
bool IsButton(const QObject &Item)
{
    if (!Item.inherits("QQuickAbstractButton") || Item.inherits("QQuickItemDelegate"))
        return false;
    const bool IsBox = Item.inherits("QQuickCheckBox") || Item.property("takesEnter") == false;
    return !IsBox || !IsInPopup(&static_cast<const QQuickItem &>(Item));
}

} // namespace

cKeyRules::cKeyRules(QObject *Application) : QObject(Application)
{
    Application->installEventFilter(this);
}

bool cKeyRules::eventFilter(QObject *Receiver, QEvent *Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::MouseButtonPress || Type == QEvent::TouchBegin)
        mSinceTyping.invalidate();
    if (Type != QEvent::KeyPress && Type != QEvent::KeyRelease && Type != QEvent::ShortcutOverride)
        return false;
    // File dialogs are no pages: what is typed there goes on while suggestions come up over the text.
    if (Receiver->inherits("QWidgetWindow"))
        return false;
    auto &Key = static_cast<QKeyEvent &>(*Event);
    if (!Receiver->isWindowType())
        return Type != QEvent::ShortcutOverride && IsEnter(Key) && IsButton(*Receiver) && PressByEnter(*Receiver, Key);

    // A key that does not count must not be a shortcut either.
    const bool IsRefused = !Counts(Key);
    if (IsRefused)
        Event->accept();
    if (Type == QEvent::KeyPress)
        Remember(Key);
    return IsRefused;
}

bool cKeyRules::Counts(const QKeyEvent &Key) const
{
    if (IsInText())
        return !Key.isAutoRepeat() || Writes(Key) || Moves(Key);
    const bool IsMeantForText = mSinceTyping.isValid() && mSinceTyping.elapsed() < PAUSE_IN_TYPING;
    return !IsMeantForText && (!Key.isAutoRepeat() || Moves(Key));
}

void cKeyRules::Remember(const QKeyEvent &Key)
{
    if (IsModifier(Key))
        return;
    // What else one does in a text may well lead out of it.
    const bool IsTyping = IsInText() ? Writes(Key) : !Counts(Key) && mSinceTyping.isValid();
    if (IsTyping)
        mSinceTyping.start();
    else
        mSinceTyping.invalidate();
}

bool cKeyRules::PressByEnter(QObject &Button, QKeyEvent &Key)
{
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
