/*
 * Tells a meter when its first watcher comes and when its last one goes. cMeterWatch keeps one
 * rule: while it is seen it holds one watch for each driver it has, otherwise none. Replace keeps
 * to it when a driver changes, Look when the item's visibility or its window does.
 */
#include "MeterWatch.h"

#include <QQuickWindow>

#include <utility>

namespace {

void AddWatches(QObject *Driver, int Watches)
{
    if (auto *Meter = dynamic_cast<cWatchedMeter *>(Driver))
        Meter->AddWatches(Watches);
}

} // namespace

void cWatchedMeter::AddWatches(int Watches)
{
    // Only a step across zero is told: 0 to 1 and 1 to 0 are, 1 to 2 is not.
    const bool WasWatched = IsWatched();
    mWatches += Watches;
    if (WasWatched != IsWatched())
        WatchedChanged();
}

cMeterWatch::~cMeterWatch()
{
    disconnect(mWindowChanges);
    // Gives back the watches of a seen item, which the meters would otherwise go on counting.
    Replace(mDriver, nullptr);
    Replace(mRhsDriver, nullptr);
}

bool cMeterWatch::Replace(QPointer<QObject> &Driver, QObject *NewDriver) const
{
    // A driver that has been deleted meanwhile reads as null here and gets no call.
    const QPointer<QObject> Before = std::exchange(Driver, NewDriver);
    if (Before == NewDriver)
        return false;
    if (mIsSeen) {
        AddWatches(NewDriver, 1);
        AddWatches(Before, -1);
    }
    return true;
}

void cMeterWatch::setDriver(QObject *Driver)
{
    if (Replace(mDriver, Driver))
        emit driverChanged();
}

void cMeterWatch::setRhsDriver(QObject *Driver)
{
    if (Replace(mRhsDriver, Driver))
        emit rhsDriverChanged();
}

void cMeterWatch::Look()
{
    const bool IsSeen = isVisible() && window() && window()->visibility() != QWindow::Minimized;
    if (std::exchange(mIsSeen, IsSeen) == IsSeen)
        return;
    for (QObject *Driver : {driver(), rhsDriver()})
        AddWatches(Driver, IsSeen ? 1 : -1);
    emit isSeenChanged();
}

void cMeterWatch::itemChange(ItemChange Change, const ItemChangeData &Data)
{
    if (Change == ItemSceneChange) {
        disconnect(mWindowChanges);
        if (Data.window)
            mWindowChanges = connect(Data.window, &QWindow::visibilityChanged, this, &cMeterWatch::Look);
    }
    if (Change == ItemSceneChange || Change == ItemVisibleHasChanged)
        Look();
    QQuickItem::itemChange(Change, Data);
}
