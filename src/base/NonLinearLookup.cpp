/*
 * Searches an ascending table by bisection and can check its order.
 */
#include "NonLinearLookup.h"

#include "Trace.h"

#include <algorithm>

UBYTE cNonLinearLookup::GetIndex(UWORD Value) const
{
    // The last entry is left out of the search, so larger values yield mTopIndex.
    return UBYTE(std::lower_bound(mTable, mTable + mTopIndex, Value) - mTable);
}

void cNonLinearLookup::Diagnose() const
{
    for (int i = 0; i < mTopIndex; ++i) {
        if (mTable[i] >= mTable[i + 1])
            ERR_TRACE("Index: %d >= %d  --  Value: %d >= %d", i, i + 1, mTable[i], mTable[i + 1]);
    }
}
