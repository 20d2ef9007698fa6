#include "Spoken.h"

#include <private/qaccessiblequickitem_p.h>
#include <private/qquickitem_p.h>
#include <QAccessible>
#include <QQmlEngine>

class cSpokenControl : public QAccessibleQuickItem {
public:
    using QAccessibleQuickItem::QAccessibleQuickItem;

    static QAccessibleInterface *Create(const QString &Class, QObject *Object)
    {
        if (Class != "QQuickControl" && Class != "QQuickTextField")
            return nullptr;
        if (!QQuickItemPrivate::get(static_cast<QQuickItem *>(Object))->isAccessible)
            return nullptr;
        return new cSpokenControl(static_cast<QQuickItem *>(Object));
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
        if (const cSpoken *Words = Spoken(); Words && Words->mIsCheckable) {
            State.checkable = true;
            State.checked = Words->mIsChecked;
        }
        return State;
    }
    QString text(QAccessible::Text Kind) const override
    {
        const cSpoken *Words = Kind == QAccessible::Name ? Spoken() : nullptr;
        return Words && !Words->mName.isEmpty() ? Words->mName : QAccessibleQuickItem::text(Kind);
    }

private:
    const cSpoken *Spoken() const
    {
        return static_cast<cSpoken *>(qmlAttachedPropertiesObject<cSpoken>(object(), false));
    }
};

void cSpoken::TellReaders()
{
    QAccessible::installFactory(cSpokenControl::Create);
}

void cSpoken::SetChecked(bool IsChecked)
{
    mIsCheckable = true;
    if (IsChecked == mIsChecked)
        return;
    mIsChecked = IsChecked;
    QAccessible::State Changed;
    Changed.checked = true;
    QAccessibleStateChangeEvent Event(parent(), Changed);
    QAccessible::updateAccessibility(&Event);
}
