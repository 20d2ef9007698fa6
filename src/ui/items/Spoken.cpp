#include "Spoken.h"

#include <private/qaccessiblequickitem_p.h>
#include <private/qquickitem_p.h>
#include <private/qquickitemview_p.h>
#include <QAccessible>
#include <QAccessibleObject>
#include <QQmlEngine>

static void TellOfChange(QObject *Control, const QAccessible::State &Changed)
{
    QAccessibleStateChangeEvent Event(Control, Changed);
    QAccessible::updateAccessibility(&Event);
}

class cSpokenControl : public QAccessibleQuickItem {
public:
    explicit cSpokenControl(QQuickItem *Control) : QAccessibleQuickItem(Control)
    {
        // Readers remember what they have heard.
        QObject::connect(Control, &QQuickItem::enabledChanged, Control, [Control] {
            QAccessible::State Changed;
            Changed.disabled = true;
            TellOfChange(Control, Changed);
        });
    }

    /// What is deleted while it is hidden shows once more to Qt, which would ask it for a role that it no longer has.
    bool isValid() const override
    {
        return QAccessibleQuickItem::isValid() && !QQuickItemPrivate::get(item())->inDestructor;
    }
    QAccessible::Role role() const override
    {
        const cSpoken *Words = Spoken();
        return Words && Words->mRole != QAccessible::NoRole ? QAccessible::Role(Words->mRole)
                                                            : QAccessibleQuickItem::role();
    }
    QAccessible::State state() const override
    {
        QAccessible::State State = QAccessibleQuickItem::state();
        State.disabled = !item()->isEnabled();
        if (const cSpoken *Words = Spoken(); Words && Words->mIsCheckable) {
            State.checkable = true;
            State.checked = Words->mIsChecked;
        }
        return State;
    }
    QString text(QAccessible::Text Kind) const override
    {
        // Qt would tell a password letter by letter.
        if (Kind == QAccessible::Value && state().passwordEdit)
            return item()->property("displayText").toString();
        const cSpoken *Words = Kind == QAccessible::Name ? Spoken() : nullptr;
        return Words && !Words->mName.isEmpty() ? Words->mName : QAccessibleQuickItem::text(Kind);
    }
    QStringList actionNames() const override
    {
        QStringList Names = QAccessibleQuickItem::actionNames();
        if (item()->inherits("QQuickAbstractButton") && !Names.contains(pressAction()))
            Names.prepend(pressAction());
        return Names;
    }
    /// Qt would toggle only what a switch shows, not what it stands for.
    void doAction(const QString &Name) override
    {
        QAccessibleQuickItem::doAction(Name == toggleAction() ? pressAction() : Name);
    }

private:
    const cSpoken *Spoken() const
    {
        return static_cast<cSpoken *>(qmlAttachedPropertiesObject<cSpoken>(object(), false));
    }
};

namespace {

/// A list or grid has the keyboard for all its rows: it says which of them is the current one.
class cSpokenList : public QAccessibleQuickItem {
public:
    explicit cSpokenList(QQuickItemView *View) : QAccessibleQuickItem(View), mView(*View)
    {
        QObject::connect(View, &QQuickItemView::currentItemChanged, View, [View] {
            QAccessibleEvent Event(View, QAccessible::DescriptionChanged);
            QAccessible::updateAccessibility(&Event);
        });
        // Qt tells of the row that gets the keyboard, even if readers don't know rows of this list.
        QObject::connect(View, &QQuickItem::activeFocusChanged, View, [View] {
            QQuickItem *Row = View->currentItem();
            if (!Row || View->window()->activeFocusItem() != Row || QAccessible::queryAccessibleInterface(Row))
                return;
            QAccessibleEvent Event(View, QAccessible::Focus);
            QAccessible::updateAccessibility(&Event);
        });
    }

    QString text(QAccessible::Text Kind) const override
    {
        const QString Text = QAccessibleQuickItem::text(Kind);
        QAccessibleInterface *Row = Kind == QAccessible::Description && Text.isEmpty() && mView.currentItem()
                                        ? QAccessible::queryAccessibleInterface(mView.currentItem())
                                        : nullptr;
        return Row ? (Row->text(QAccessible::Name) + " " + Row->text(QAccessible::Description)).trimmed() : Text;
    }

private:
    const QQuickItemView &mView;
};

/// Tells nobody anything.
class cPlaceholder : public QAccessibleObject {
public:
    cPlaceholder() : QAccessibleObject(nullptr) { }
    QAccessibleInterface *parent() const override { return nullptr; }
    QAccessibleInterface *child(int) const override { return nullptr; }
    int childCount() const override { return 0; }
    int indexOfChild(const QAccessibleInterface *) const override { return -1; }
    QString text(QAccessible::Text) const override { return {}; }
    QAccessible::Role role() const override { return QAccessible::NoRole; }
    QAccessible::State state() const override { return {}; }
};

/// Qt gives the latest number again as soon as its control is gone. Readers know things by their number and remember
/// their role: the next text field was a "dialog" to them. A placeholder takes that number first.
void TakeLatestNumber()
{
    static QAccessible::Id Taken = 0;
    const QAccessible::Id Latest = QAccessible::registerAccessibleInterface(new cPlaceholder);
    if (QAccessible::accessibleInterface(Taken))
        QAccessible::deleteAccessibleInterface(Taken);
    Taken = Latest;
}

QAccessibleInterface *CreateSpoken(const QString &Class, QObject *Object)
{
    if (Class == QLatin1String(Object->metaObject()->className()))
        TakeLatestNumber();
    const bool IsControl = Class == "QQuickControl" || Class == "QQuickTextField", IsList = Class == "QQuickItemView";
    auto *Item = IsControl || IsList ? static_cast<QQuickItem *>(Object) : nullptr;
    if (!Item || !QQuickItemPrivate::get(Item)->isAccessible)
        return nullptr;
    if (IsList)
        return new cSpokenList(static_cast<QQuickItemView *>(Item));
    return new cSpokenControl(Item);
}

} // namespace

void cSpoken::TellReaders()
{
    QAccessible::installFactory(CreateSpoken);
}

void cSpoken::SetChecked(bool IsChecked)
{
    mIsCheckable = true;
    if (IsChecked == mIsChecked)
        return;
    mIsChecked = IsChecked;
    QAccessible::State Changed;
    Changed.checked = true;
    TellOfChange(parent(), Changed);
}
