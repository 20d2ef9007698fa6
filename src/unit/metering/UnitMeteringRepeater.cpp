/*
 * Ties the ballistics to a stored block: the constructor takes them from it and loads the defaults
 * only when it holds no values.
 */
#include "UnitMeteringRepeater.h"

cUnitMeteringRepeater::cUnitMeteringRepeater(const std::string &Name, cNonVolatileStorageManager &Storage,
                                             UBYTE NumberOfInputs, UBYTE NumberOfZones)
    : cMeteringRepeaterBase(Name, "", NumberOfInputs, NumberOfZones), mBlock(Storage, 0xB153, 0x16C1)
{
    mBallistics = mBlock.Take<sMeteringBallistics>();
    if (!mBlock.HoldsValues())
        LoadDefaults();
    mBlock.Keep();
}
