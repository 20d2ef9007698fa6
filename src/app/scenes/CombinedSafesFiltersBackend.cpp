/*
 * Makes a check box grid for each recall category out of a filter, and a new filter out of the
 * grids. mGrids and mFlags are filled side by side, so that one index fits both. The overall
 * status is drawn from the grids' root cells, and a click on it sets those cells.
 */
#include "CombinedSafesFiltersBackend.h"

#include "app/context/PageContext.h"

cCombinedSafesFiltersBackend::cCombinedSafesFiltersBackend(cPageContext &Context,
                                                           const cUnitSceneSafesOrRecallFilter &Filter)
    : mUnit(Context.mUnit), mZones(Context.mConfiguration.Get().GetNumberOfZones()),
      mMixesInUse(Context.mConfiguration.Get().GetMixNumberForXOver(UBYTE(mZones), 0))
{
    // A copy, because the categories' mFlag is also used to write, and Filter is const.
    cUnitSceneSafesOrRecallFilter Flags = Filter;
    for (const sRecallCategory &Category : sRecallCategory::AllOf(Context)) {
        auto *Grid = new cSafesFilterBackend(Category.mLabel, Category.mColumns, Category.mRows,
                                             [&](int Column, int Row) { return Category.mFlag(Flags, Column, Row); });
        Grid->mNote = Category.mNote;
        connect(Grid, &cSafesFilterBackend::rootCellStatusChanged, this,
                &cCombinedSafesFiltersBackend::statusAllChanged);
        mGrids.append(Grid);
        mFlags.push_back(Category.mFlag);
    }
}

cUnitSceneSafesOrRecallFilter cCombinedSafesFiltersBackend::ApplyAllFilters() const
{
    cUnitSceneSafesOrRecallFilter Filter;
    for (int Grid = 0; Grid < mGrids.count(); ++Grid) {
        mGrids.itemAt(Grid)->ForEachState(
            [&](int Column, int Row, bool Checked) { mFlags[std::size_t(Grid)](Filter, Column, Row) = Checked; });
    }
    // Follows the loop, since these flags are derived from those that the grids have just set.
    DeriveFlagsOfCrossovers(Filter, mUnit, mZones);
    // What becomes a zone later, or again, is recalled only where all others are.
    Filter.AddZones(mMixesInUse, mUnit.mNumberOfMixes);
    return Filter;
}

int cCombinedSafesFiltersBackend::statusAll() const
{
    // Needs at least one grid.
    const int First = mGrids.itemAt(0)->rootCellStatus();
    for (int Grid = 1; Grid < mGrids.count(); ++Grid) {
        if (mGrids.itemAt(Grid)->rootCellStatus() != First)
            return CELL_PARTIAL;
    }
    return First;
}

void cCombinedSafesFiltersBackend::statusAllClick()
{
    // Settled before the loop, which changes the status. A partial state becomes checked, and only
    // a fully checked one is cleared.
    const bool Checked = statusAll() != CELL_CHECKED;
    for (int Grid = 0; Grid < mGrids.count(); ++Grid)
        mGrids.itemAt(Grid)->setStatusAt(0, 0, Checked);
}
