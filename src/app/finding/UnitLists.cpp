/*
 * Rebuilds the lists of announced units, and the names of recent ones that are silent, whenever
 * the finder or the recent names change. Each refresh makes new unit objects; each stands in
 * mAvailable and in one of the other two lists.
 */
#include "UnitLists.h"

#include "RecentUnits.h"

#include "zunet/transport/MultiUnitFinder.h"

cUnitLists::cUnitLists(const cMultiUnitFinder &Finder, const cRecentUnits &RecentUnits)
    : mFinder(Finder), mRecentUnits(RecentUnits)
{
    connect(&Finder, &cMultiUnitFinder::UnitFound, this, &cUnitLists::Refresh);
    connect(&Finder, &cMultiUnitFinder::UnitLost, this, &cUnitLists::Refresh);
    connect(&RecentUnits, &cRecentUnits::Changed, this, &cUnitLists::Refresh);
    Refresh();
}

void cUnitLists::Refresh()
{
    QList<cAvailableUnit *> Recent;
    QList<cAvailableUnit *> Others;
    QList<cAvailableUnit *> All;
    mUnavailableRecent = mRecentUnits.GetNames();
    for (const sUnit &Found : mFinder.GetFoundUnitsOfFindString("Varrow Find")) {
        auto *Unit = new cAvailableUnit(Found.mUnitName, Found.mDetails, Found.mAddress.toString(),
                                        mFinder.IsNameAmbiguous(Found));
        All.append(Unit);
        (mRecentUnits.GetNames().contains(Found.mUnitName) ? Recent : Others).append(Unit);
        // What is left after the loop are recent names that no found unit has.
        mUnavailableRecent.removeAll(Found.mUnitName);
    }
    // The owning list is emptied last, so that the others no longer hold its units by then.
    for (cAvailableUnitList *List : {&mRecent, &mOthers, &mAvailable})
        List->clear();
    // The first list owns the units.
    mAvailable.append(All);
    mRecent.append(Recent);
    mOthers.append(Others);
    emit Changed();
}
