#pragma once

#include <QAbstractListModel>
#include <QJSValue>

/// What QML sees of every QQmlObjectListModel.
class QQmlObjectListModelBase : public QAbstractListModel {
    Q_OBJECT
    Q_PROPERTY(int count READ count NOTIFY countChanged)

public:
    int rowCount(const QModelIndex &Parent = {}) const override;
    QVariant data(const QModelIndex &Index, int Role) const override;
    bool setData(const QModelIndex &Index, const QVariant &Value, int Role) override;
    QHash<int, QByteArray> roleNames() const override { return mRoleNames; }

public slots:
    int size() const { return mCount; }
    int count() const { return mCount; }
    bool isEmpty() const { return mItems.isEmpty(); }
    bool contains(QObject *Item) const { return indexOf(Item) >= 0; }
    int indexOf(QObject *Item) const;
    int roleForName(const QByteArray &Name) const { return mRoleNames.key(Name, -1); }
    void clear() { RemoveItems(0, mItems.size()); }
    void append(QObject *Item) { insert(mItems.size(), Item); }
    void prepend(QObject *Item) { insert(0, Item); }
    void insert(int Row, QObject *Item);
    /// Row Position is the one before which the row lands, counted before the move.
    void move(int Row, int Position);
    void remove(QObject *Item) { remove(indexOf(Item)); }
    void remove(int Row) { RemoveItems(Row, 1); }
    QObject *get(int Row) const { return mItems.value(Row); }
    QObject *get(const QString &Uid) const;
    QObject *getFirst() const { return mItems.value(0); }
    QObject *getLast() const { return mItems.value(mItems.size() - 1); }
    QVariantList toVarArray() const;
    void map(QJSValue Function) const;

signals:
    /// Follows the rows' own signals: while they are announced, count is still the old one.
    void countChanged();

protected:
    QQmlObjectListModelBase(const QMetaObject &ItemClass, QObject *Parent, const QByteArray &DisplayRole,
                            const QByteArray &UidRole);

    QByteArray ClassName() const;
    const QList<QObject *> &Items() const { return mItems; }
    void InsertItems(int Row, const QList<QObject *> &Items);
    void RemoveItems(int Row, int Count);

protected slots:
    void onItemPropertyChanged();

private:
    void Watch(QObject *Item);
    void Unwatch(QObject *Item);
    void RefreshCount();
    QByteArray PropertyOf(int Role) const;

    const QMetaObject &mItemClass;
    const QByteArray mDisplayRole;
    const QByteArray mUidRole;
    QHash<int, QByteArray> mRoleNames;
    QHash<int, int> mSignalToRole;
    QList<QObject *> mItems;
    int mCount = 0;
};

/// A list of objects for QML views. Each property of the items is a role, the item itself is the role "qtObject", and
/// what an item signals as changed is announced for its row.
///
/// An item without a parent becomes the model's child, and is deleted after it has left the list. GUI thread only.
template <class tItem>
class QQmlObjectListModel : public QQmlObjectListModelBase {
public:
    /// DisplayRole names the property that Qt's own display role shows, UidRole the one by which get finds items.
    explicit QQmlObjectListModel(QObject *Parent = nullptr, const QByteArray &DisplayRole = {},
                                 const QByteArray &UidRole = {})
        : QQmlObjectListModelBase(tItem::staticMetaObject, Parent, DisplayRole, UidRole)
    {
        // QML asks for the type of its owner's property by name, and Qt does not know those of templates by itself.
        static const int Type = qRegisterMetaType<QQmlObjectListModel *>(ClassName() + '*');
        Q_UNUSED(Type)
    }

    /// Null outside the list.
    tItem *itemAt(int Row) const { return static_cast<tItem *>(get(Row)); }
    QList<tItem *> items() const
    {
        QList<tItem *> All;
        for (QObject *Item : Items())
            All.append(static_cast<tItem *>(Item));
        return All;
    }

    void append(tItem *Item) { QQmlObjectListModelBase::append(Item); }
    /// One announcement for all.
    void append(const QList<tItem *> &Items) { InsertItems(rowCount(), {Items.begin(), Items.end()}); }
    void prepend(tItem *Item) { QQmlObjectListModelBase::prepend(Item); }
    void insert(int Row, tItem *Item) { QQmlObjectListModelBase::insert(Row, Item); }
};
