#pragma once

#include "base/Types.h"

#include <vector>

/// Gains as DSP factors, in steps of a tenth of a dB. Gains beyond a table give its first or last entry, off gives 0.
class cCoeffLookup {
public:
    cCoeffLookup(int EntriesPerdB, int LowestGain, int TopS4d27, int TopS3d24, int TopS1d23);

    /// 2^27 is 0 dB, the top +24 dB.
    ULONG GetCoeffS4d27(GAIN Gain) const { return mS4d27.Get(Gain); }
    /// 2^28 is 0 dB, the top +18 dB. Invert turns the polarity.
    ULONG GetCoeffS3d24(GAIN Gain, bool Invert = false) const
    {
        const ULONG Word = mS3d24.Get(Gain);
        return Invert ? 0 - Word : Word;
    }
    /// 2^30 is 0 dB, the top +6 dB.
    ULONG GetCoeffS1d23(GAIN Gain) const { return mS1d23.Get(Gain); }

private:
    class cTable {
    public:
        cTable(int EntriesPerdB, int LowestGain, int TopGain, double Unity);
        ULONG Get(GAIN Gain) const;

    private:
        const int mLowestGain;
        const int mTopGain;
        std::vector<ULONG> mEntries;
    };

    const cTable mS4d27;
    const cTable mS3d24;
    const cTable mS1d23;
};

extern const cCoeffLookup COEFF_LOOKUP;

/// A sum of gains: off when a term is off or the sum lies below what a gain can say.
GAIN AddGains(GAIN One, int Other);
