/*
 * Fills a table of 16384 levels once, while the global gMeterTodBLookup is constructed. Entries 0
 * to 62 are copied from a list, the polynomials in PIECES give those up to 16382, and the last
 * entry is set on its own. Reading a meter word is then a division and an index, with no
 * logarithm.
 */
#include "MeterLevelTodBConvertLookup.h"

#include <algorithm>
#include <iterator>

const cMeterLevelTodBConvertLookup gMeterTodBLookup;

namespace {

/// Levels near silence, where the curve is too steep for a polynomial.
constexpr GAIN LOWEST_LEVELS[] = {
    GAIN_OFF, -21551, -20038, -19109, -18497, -18025, -17602, -17174, -16927, -16695, -16476, -16271, -16078,
    -15896,   -15726, -15565, -15414, -15272, -15139, -15014, -14895, -14784, -14678, -14579, -14485, -14395,
    -14310,   -14230, -14152, -14078, -14007, -13939, -13873, -13809, -13747, -13686, -13627, -13569, -13512,
    -13456,   -13401, -13346, -13292, -13239, -13186, -13133, -13081, -13029, -12978, -12928, -12878, -12829,
    -12781,   -12734, -12688, -12644, -12602, -12561, -12523, -12487, -12454, -12424, -12397};

/// The curve above them, piece by piece, in powers of the meter fraction from the highest.
struct sPiece {
    // The first entry that no longer belongs to the piece. Pieces must stand in rising order,
    // because Entry runs on from one to the next.
    int mEnd;
    float mCoefficients[5];
};

constexpr sPiece PIECES[] = {
    {511, {-15669583872.0f, 1354736384.0f, -44888940.0f, 782648.9375f, -14753.2236328125f}},
    {4095, {-3825582.25f, 2645969.5f, -701389.6875f, 97831.1171875f, -10129.40234375f}},
    {16383, {0.0f, 4465.51708984375f, -11887.314453125f, 13108.21484375f, -5671.6298828125f}},
};

constexpr GAIN FULL_SCALE = 14;

} // namespace

cMeterLevelTodBConvertLookup::cMeterLevelTodBConvertLookup()
{
    int Entry = int(std::copy(std::begin(LOWEST_LEVELS), std::end(LOWEST_LEVELS), mLevels.begin()) - mLevels.begin());
    for (const sPiece &Piece : PIECES) {
        for (; Entry < Piece.mEnd; ++Entry) {
            const float Fraction = float(Entry) / NUMBER_OF_ENTRIES;
            // Horner's scheme: entry 8192 has the fraction 0.5 and falls in the last piece, which
            // gives about -1531.2, cut to -1531.
            float Level = 0;
            for (const float Coefficient : Piece.mCoefficients)
                Level = Level * Fraction + Coefficient;
            mLevels[std::size_t(Entry)] = GAIN(std::clamp(int(Level), -32768, 32767));
        }
    }
    mLevels.back() = FULL_SCALE;
}
