#pragma once

#include "base/NonVolatileStorageManager.h"

/// The values of one unit object that survive a power cycle. They lie between two sentinel words in the unit's stored
/// memory and are used in place:
///
///     mBlock(Storage, BEGIN, END), mLevels(mBlock.Take<GAIN>(64)) { if (!mBlock.HoldsValues()) { defaults;
///     mBlock.Keep(); } }
class cStoredBlock {
public:
    cStoredBlock(cNonVolatileStorageManager &Storage, UWORD Begin, UWORD End);

    /// Plain values, in the order of the calls.
    template <class tValue>
    tValue *Take(std::size_t Count = 1)
    {
        static_assert(std::is_trivially_copyable_v<tValue>);
        return reinterpret_cast<tValue *>(mStorage.AllocateBBSRAM(unsigned(sizeof(tValue) * Count)));
    }

    /// Ends the block. False when it held something else: everything taken is 0 then, defaults must be loaded and kept.
    bool HoldsValues();
    void Keep();

private:
    cNonVolatileStorageManager &mStorage;
    const UWORD mBegin;
    const UWORD mEnd;
    UWORD *mBeginWord;
    UWORD *mEndWord = nullptr;
};
