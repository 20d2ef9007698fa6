#pragma once

#include "AvailableUnit.h"

#include "ui/lists/QQmlObjectListModel.h"

class cMultiUnitFinder;
class cRecentUnits;

using cAvailableUnitList = QQmlObjectListModel<cAvailableUnit>;

/// The units that a user can choose from: those on the network, and of them the recent ones and the others.
class cUnitLists : public QObject {
    Q_OBJECT

public:
    cUnitLists(const cMultiUnitFinder &Finder, const cRecentUnits &RecentUnits);

    cAvailableUnitList mAvailable;
    cAvailableUnitList mRecent;
    cAvailableUnitList mOthers;
    /// Names of recent units that don't announce themselves.
    QStringList mUnavailableRecent;

signals:
    void Changed();

private:
    void Refresh();

    const cMultiUnitFinder &mFinder;
    const cRecentUnits &mRecentUnits;
};
