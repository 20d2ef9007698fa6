/*
 * Backs a QML list with QObject pointers and turns the properties of one item class into model
 * roles. The constructor reads that class once and fills two tables, role to property name and
 * notify signal to role. InsertItems and RemoveItems change the list; they watch or release the
 * items between the begin and end calls and bring the count up to date last. When a watched item
 * signals a change, onItemPropertyChanged uses the second table to announce the right row and
 * role.
 */
#include "QQmlObjectListModel.h"

#include <QDebug>
#include <QMetaProperty>
#include <QQmlEngine>

#include <algorithm>
#include <string_view>
#include <utility>

namespace {

constexpr int OBJECT_ROLE = Qt::UserRole;
// Property i has role FIRST_PROPERTY_ROLE + i, so property 0, the objectName that QObject brings,
// is Qt::UserRole + 1.
constexpr int FIRST_PROPERTY_ROLE = OBJECT_ROLE + 1;

/// Names that mean something else in a delegate.
constexpr std::string_view FORBIDDEN_ROLES[] = {"id", "index", "class", "model", "modelData"};

} // namespace

QQmlObjectListModelBase::QQmlObjectListModelBase(const QMetaObject &ItemClass, QObject *Parent,
                                                 const QByteArray &DisplayRole, const QByteArray &UidRole)
    : QAbstractListModel(Parent), mItemClass(ItemClass), mDisplayRole(DisplayRole), mUidRole(UidRole)
{
    if (!mDisplayRole.isEmpty())
        mRoleNames[Qt::DisplayRole] = "display";
    mRoleNames[OBJECT_ROLE] = "qtObject";
    for (int i = 0; i < ItemClass.propertyCount(); ++i) {
        const QMetaProperty Property = ItemClass.property(i);
        const QByteArray Name = Property.name();
        // Skipping leaves a hole in the role numbers: if property 3 is called index, property 4
        // still gets FIRST_PROPERTY_ROLE + 4.
        if (std::ranges::count(FORBIDDEN_ROLES, std::string_view(Property.name()))) {
            qWarning() << "Can't have" << Name << "as a role name in" << ClassName().data();
            continue;
        }
        mRoleNames[FIRST_PROPERTY_ROLE + i] = Name;
        if (Property.hasNotifySignal())
            mSignalToRole[Property.notifySignalIndex()] = FIRST_PROPERTY_ROLE + i;
    }
}

QByteArray QQmlObjectListModelBase::ClassName() const
{
    return QByteArray("QQmlObjectListModel<") + mItemClass.className() + '>';
}

int QQmlObjectListModelBase::rowCount(const QModelIndex &) const
{
    return mItems.size();
}

QByteArray QQmlObjectListModelBase::PropertyOf(int Role) const
{
    // The role table holds the word display for this role, so the property has to come from
    // mDisplayRole.
    return Role == Qt::DisplayRole ? mDisplayRole : mRoleNames.value(Role);
}

QVariant QQmlObjectListModelBase::data(const QModelIndex &Index, int Role) const
{
    QObject *Item = get(Index.row());
    if (!Item)
        return {};
    return Role == OBJECT_ROLE ? QVariant::fromValue(Item) : Item->property(PropertyOf(Role));
}

// No dataChanged here: the item's notify signal brings it through onItemPropertyChanged.
bool QQmlObjectListModelBase::setData(const QModelIndex &Index, const QVariant &Value, int Role)
{
    QObject *Item = get(Index.row());
    const QByteArray Property = PropertyOf(Role);
    // Any other name would become a dynamic property.
    return Item && mItemClass.indexOfProperty(Property) >= 0 && Item->setProperty(Property, Value);
}

int QQmlObjectListModelBase::indexOf(QObject *Item) const
{
    return Item ? mItems.indexOf(Item) : -1;
}

QObject *QQmlObjectListModelBase::get(const QString &Uid) const
{
    const auto HasUid = [&](const QObject *Item) { return Item && Item->property(mUidRole).toString() == Uid; };
    // Searched from the end, so the last of several items with the same Uid wins. An item without
    // the property reads as empty text, which is why an empty Uid has to be answered with null.
    const auto Item = std::find_if(mItems.rbegin(), mItems.rend(), HasUid);
    return Uid.isEmpty() || Item == mItems.rend() ? nullptr : *Item;
}

void QQmlObjectListModelBase::insert(int Row, QObject *Item)
{
    // The cast gives null for a null item or one of another class, so neither gets in this way.
    if (mItemClass.cast(Item))
        InsertItems(Row, {Item});
}

void QQmlObjectListModelBase::InsertItems(int Row, const QList<QObject *> &Items)
{
    if (Items.isEmpty() || Row < 0 || Row > mItems.size())
        return;
    beginInsertRows({}, Row, Row + Items.size() - 1);
    for (QObject *Item : Items) {
        mItems.insert(Row++, Item);
        Watch(Item);
    }
    endInsertRows();
    RefreshCount();
}

void QQmlObjectListModelBase::move(int Row, int Position)
{
    const bool Inside = Row >= 0 && Row < mItems.size() && Position >= 0 && Position <= mItems.size();
    // beginMoveRows refuses a Position of Row or Row + 1, which would change nothing.
    if (!Inside || !beginMoveRows({}, Row, Row, {}, Position))
        return;
    // Position counts the row that is about to leave, QList::move does not. Moving row 1 to
    // Position 3 in A B C D is move(1, 2) and gives A C B D.
    mItems.move(Row, Position > Row ? Position - 1 : Position);
    endMoveRows();
}

void QQmlObjectListModelBase::RemoveItems(int Row, int Count)
{
    if (Row < 0 || Count <= 0 || Row + Count > mItems.size())
        return;
    beginRemoveRows({}, Row, Row + Count - 1);
    const QList<QObject *> Removed = mItems.mid(Row, Count);
    mItems.erase(mItems.begin() + Row, mItems.begin() + Row + Count);
    for (QObject *Item : Removed)
        Unwatch(Item);
    endRemoveRows();
    RefreshCount();
}

QVariantList QQmlObjectListModelBase::toVarArray() const
{
    QVariantList Values;
    for (QObject *Item : mItems)
        Values.append(QVariant::fromValue(Item));
    return Values;
}

void QQmlObjectListModelBase::map(QJSValue Function) const
{
    for (QObject *Item : mItems)
        Function.call({qjsEngine(this)->newQObject(Item)});
}

void QQmlObjectListModelBase::Watch(QObject *Item)
{
    if (!Item)
        return;
    if (!Item->parent())
        Item->setParent(this);
    // The signals are known only by index, so the slot is looked up by its text, which must follow
    // any renaming. It takes no arguments and therefore fits every notify signal.
    const QMetaMethod Handler = staticMetaObject.method(staticMetaObject.indexOfSlot("onItemPropertyChanged()"));
    for (auto Signal = mSignalToRole.keyBegin(); Signal != mSignalToRole.keyEnd(); ++Signal)
        connect(Item, mItemClass.method(*Signal), this, Handler, Qt::UniqueConnection);
}

void QQmlObjectListModelBase::Unwatch(QObject *Item)
{
    if (!Item)
        return;
    Item->disconnect(this);
    disconnect(Item);
    // Deleted later, since delegates may still use the item until the removal has been announced.
    if (Item->parent() == this)
        Item->deleteLater();
}

void QQmlObjectListModelBase::onItemPropertyChanged()
{
    const int Row = indexOf(sender());
    const int Role = mSignalToRole.value(senderSignalIndex(), -1);
    if (Row < 0 || Role < 0)
        return;
    QVector<int> Roles = {Role};
    // The same value is also shown under the display role, so views of that role have to hear of
    // it.
    if (mRoleNames.value(Role) == mDisplayRole)
        Roles.append(Qt::DisplayRole);
    emit dataChanged(index(Row), index(Row), Roles);
}

void QQmlObjectListModelBase::RefreshCount()
{
    // A handler of the row signals may have changed the list again and refreshed the count
    // already.
    if (mCount == mItems.size())
        return;
    mCount = mItems.size();
    emit countChanged();
}
