/*
 * Lays a unit object's values between two sentinel words in stored memory, in a block found by its
 * name or by the order of allocation. Values are taken first, then HoldsValues compares the
 * sentinels, and Keep writes them.
 */
#include "StoredBlock.h"

namespace {
constexpr UWORD SENTINEL_OF_NAMED_BLOCKS = 0x4E42;
/// So that values are aligned.
constexpr std::size_t SPACE_OF_SENTINEL = 8;
} // namespace

cStoredBlock::cStoredBlock(cNonVolatileStorageManager &Storage, const char *Name)
    : mStorage(Storage), mName(Name), mBegin(SENTINEL_OF_NAMED_BLOCKS), mEnd(SENTINEL_OF_NAMED_BLOCKS)
{
}

cStoredBlock::cStoredBlock(cNonVolatileStorageManager &Storage, UWORD Begin, UWORD End)
    : mStorage(Storage), mBegin(Begin), mEnd(End), mBeginWord(Take<UWORD>())
{
}

UBYTE *cStoredBlock::Allocate(std::size_t Size)
{
    if (!mName)
        return mStorage.AllocateBBSRAM(Size);
    // Rounded up to a multiple of 8: 10 bytes of values take 16, so the end word lies at 24 of 32.
    const std::size_t Behind =
        SPACE_OF_SENTINEL + (Size + SPACE_OF_SENTINEL - 1) / SPACE_OF_SENTINEL * SPACE_OF_SENTINEL;
    UBYTE *const Begin = mStorage.AllocateByName(mName, Behind + SPACE_OF_SENTINEL);
    mBeginWord = reinterpret_cast<UWORD *>(Begin);
    mEndWord = reinterpret_cast<UWORD *>(Begin + Behind);
    return Begin + SPACE_OF_SENTINEL;
}

bool cStoredBlock::HoldsValues()
{
    // A block without a name gets its end word only here, so this is called once, after the last
    // Take.
    if (!mName)
        mEndWord = Take<UWORD>();
    return mStorage.AreSentinelsCorrect(mBeginWord, mBegin, mEndWord, mEnd);
}

void cStoredBlock::Keep()
{
    *mBeginWord = mBegin;
    *mEndWord = mEnd;
}
