#include "StoredBlock.h"

cStoredBlock::cStoredBlock(cNonVolatileStorageManager &Storage, UWORD Begin, UWORD End)
    : mStorage(Storage), mBegin(Begin), mEnd(End), mBeginWord(Take<UWORD>())
{
}

bool cStoredBlock::HoldsValues()
{
    mEndWord = Take<UWORD>();
    return mStorage.AreSentinelsCorrect(mBeginWord, mBegin, mEndWord, mEnd);
}

void cStoredBlock::Keep()
{
    *mBeginWord = mBegin;
    *mEndWord = mEnd;
}
