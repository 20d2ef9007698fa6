#pragma once

#include <QPointer>
#include <QQuickItem>

/// A meter that listens to the unit only while somebody sees it. GUI thread.
class cWatchedMeter {
public:
    virtual ~cWatchedMeter() = default;
    /// So many more watch it.
    void AddWatches(int Watches);

protected:
    bool IsWatched() const { return mWatches > 0; }
    /// The first watch has come, or the last one has gone.
    virtual void WatchedChanged() = 0;

private:
    int mWatches = 0;
};

/// Shows a meter, or the two of a pair, and watches them while it can be seen: not in a hidden page, nor in a minimised
/// window. Other drivers need no watch.
class cMeterWatch : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(QObject *driver READ driver WRITE setDriver NOTIFY driverChanged)
    Q_PROPERTY(QObject *rhsDriver READ rhsDriver WRITE setRhsDriver NOTIFY rhsDriverChanged)
    Q_PROPERTY(bool isSeen READ isSeen NOTIFY isSeenChanged)

public:
    ~cMeterWatch() override;

    QObject *driver() const { return mDriver; }
    QObject *rhsDriver() const { return mRhsDriver; }
    bool isSeen() const { return mIsSeen; }
    void setDriver(QObject *Driver);
    void setRhsDriver(QObject *Driver);

signals:
    void driverChanged();
    void rhsDriverChanged();
    void isSeenChanged();

protected:
    void itemChange(ItemChange Change, const ItemChangeData &Data) override;

private:
    bool Replace(QPointer<QObject> &Driver, QObject *NewDriver) const;
    void Look();

    QPointer<QObject> mDriver;
    QPointer<QObject> mRhsDriver;
    bool mIsSeen = false;
    QMetaObject::Connection mWindowChanges;
};
