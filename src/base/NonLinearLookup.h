#pragma once

#include "Types.h"

/// Finds values in a table of UWORDs that ascends strictly.
class cNonLinearLookup {
public:
    /// The table has TopIndex + 1 entries and outlives the lookup.
    constexpr cNonLinearLookup(const UWORD *Table, UBYTE TopIndex) : mTable(Table), mTopIndex(TopIndex) { }

    /// The first position whose entry is at least that value, and the last one for anything above.
    UBYTE GetIndex(UWORD Value) const;
    UWORD GetValue(UBYTE Index) const { return mTable[Index]; }

    /// An error trace for each entry that is not below the next one.
    void Diagnose() const;

private:
    const UWORD *mTable;
    UBYTE mTopIndex;
};
