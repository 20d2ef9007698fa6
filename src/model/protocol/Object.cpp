/*
 * Puts object names together from a block's prefix and a place; inputs and zones share the plain
 * numbered form, ways add their own number.
 */
#include "Object.h"

#include "base/FormatText.h"

std::string sBlock::Name(int Number) const
{
    return FormatText("%s%02d", mPrefix, Number + 1);
}

std::string sBlock::Name(sPlace Place) const
{
    if (Place.mKind != sPlace::WAY)
        return Name(Place.mChannel);
    // The place needs its mWays here: left at 0, the name would end in "- 00".
    return FormatText("%s%02d Way %02d - %02d", mPrefix, Place.mChannel + 1, Place.mWay + 1, Place.mWays);
}

std::string sBlock::Intermediate(int Number) const
{
    return FormatText("%s%02d - Intermediate", mIntermediatePrefix, Number + 1);
}

std::string sBlock::Intermediate(sPlace Place) const
{
    if (Place.mKind != sPlace::WAY)
        return Intermediate(Place.mChannel);
    // Needs an intermediate prefix, which nInsert::OF_WAY does not have.
    return FormatText("%s%02d Way %02d - Intermediate", mIntermediatePrefix, Place.mChannel + 1, Place.mWay + 1);
}
