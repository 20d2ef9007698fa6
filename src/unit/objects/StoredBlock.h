#pragma once

#include "base/NonVolatileStorageManager.h"

#include <span>

/// Stored memory can hold any byte, and a bool that is neither 0 nor 1 must not be read. Makes true of such bytes.
template <class... tFlags>
requires(std::is_same_v<std::remove_all_extents_t<tFlags>, bool> &&...) void MendFlags(tFlags &...Flags)
{
    for (const std::span<UBYTE> Bytes : {std::span(reinterpret_cast<UBYTE *>(&Flags), sizeof Flags)...}) {
        for (UBYTE &Byte : Bytes) {
            if (Byte > 1)
                Byte = 1;
        }
    }
}

/// The values of one unit object that survive a power cycle. They lie between two sentinel words in the unit's stored
/// memory and are used in place:
///
///     mBlock(Storage, BEGIN, END), mLevels(mBlock.Take<GAIN>(64))
///     {
///         if (!mBlock.HoldsValues()) {
///             LoadDefaults();
///             mBlock.Keep();
class cStoredBlock {
public:
    /// For new blocks: they are found by their name, which outlives this object, and get their values with one Take.
    cStoredBlock(cNonVolatileStorageManager &Storage, const char *Name);
    /// For the blocks of the first version, which are found by their order. A new one among them would take the place
    /// of the next, and all settings behind it would be lost.
    cStoredBlock(cNonVolatileStorageManager &Storage, UWORD Begin, UWORD End);

    /// Plain values, in the order of the calls. Flags are mended; those within records need MendFlags.
    template <class tValue>
    tValue *Take(std::size_t Count = 1)
    {
        static_assert(std::is_trivially_copyable_v<tValue>);
        auto *const Values = reinterpret_cast<tValue *>(Allocate(sizeof(tValue) * Count));
        if constexpr (std::is_same_v<tValue, bool>) {
            for (std::size_t i = 0; i < Count; ++i)
                MendFlags(Values[i]);
        }
        return Values;
    }

    /// Ends the block. False when it held something else: everything taken is 0 then, defaults must be loaded and kept.
    bool HoldsValues();
    void Keep();

private:
    UBYTE *Allocate(std::size_t Size);

    cNonVolatileStorageManager &mStorage;
    const char *const mName = nullptr;
    const UWORD mBegin;
    const UWORD mEnd;
    UWORD *mBeginWord = nullptr;
    UWORD *mEndWord = nullptr;
};
