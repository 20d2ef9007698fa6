/*
 * Turns gains in steps of 1/256 dB into integer coefficients for the DSP, through three tables
 * that are computed once, and adds gains without wrapping round.
 */
#include "CoeffLookup.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr int GAIN_STEPS_PER_DB = 256;

} // namespace

// The tops keep each table's largest entry below 2^31: 24 dB is a factor of about 15.85, which
// times 2^27 gives about 2.13e9.
const cCoeffLookup COEFF_LOOKUP(10, -32768, 24 * GAIN_STEPS_PER_DB, 18 * GAIN_STEPS_PER_DB, 6 * GAIN_STEPS_PER_DB);

cCoeffLookup::cCoeffLookup(int EntriesPerdB, int LowestGain, int TopS4d27, int TopS3d24, int TopS1d23)
    : mS4d27(EntriesPerdB, LowestGain, TopS4d27, std::exp2(27)),
      mS3d24(EntriesPerdB, LowestGain, TopS3d24, std::exp2(28)),
      mS1d23(EntriesPerdB, LowestGain, TopS1d23, std::exp2(30))
{
}

cCoeffLookup::cTable::cTable(int EntriesPerdB, int LowestGain, int TopGain, double Unity)
    : mLowestGain(LowestGain), mTopGain(TopGain),
      mEntries(std::size_t((TopGain - LowestGain) * EntriesPerdB / GAIN_STEPS_PER_DB))
{
    for (std::size_t i = 0; i < mEntries.size(); ++i) {
        const double dB = double(TopGain) / GAIN_STEPS_PER_DB - double(i) / EntriesPerdB;
        mEntries[i] = ULONG(Unity * std::pow(10.0, dB / 20));
    }
}

ULONG cCoeffLookup::cTable::Get(GAIN Gain) const
{
    // Off is exact silence, not the smallest entry of the table.
    if (Gain == GAIN_OFF)
        return 0;
    const int Count = int(mEntries.size());
    // Entries run from the top gain down. In mS4d27, with 1520 entries, gain 0 gives -6144 * 1520
    // / -38912 = 240, which is 24 dB below the top and so holds unity. Gains above the top give a
    // negative index, which the clamp turns into 0.
    const int Index = (Gain - mTopGain) * Count / (mLowestGain - mTopGain);
    return mEntries[std::size_t(std::clamp(Index, 0, Count - 1))];
}

GAIN AddGains(GAIN One, int Other)
{
    // Off stays off whatever is added, and a sum that falls to GAIN_OFF or below becomes off. The
    // sum is an int, so it can be compared before it is narrowed.
    if (One == GAIN_OFF || Other <= GAIN_OFF || One + Other <= GAIN_OFF)
        return GAIN_OFF;
    return GAIN(std::min(One + Other, int(std::numeric_limits<GAIN>::max())));
}
