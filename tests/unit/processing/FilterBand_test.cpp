/*
 * Designs filter bands from raw settings, turns them into the words of the signal processor and
 * compares the response of those words with that of the analogue filter. Working on the words
 * rather than on the design includes rounding and saturation in what is measured. Tables of cases
 * drive the tests of bands and cuts, while a sweep over settings, sensible or not, looks at
 * stability alone. The last tests feed coefficients and whole-filter shapes in directly, without a
 * band.
 */
#include "FilterResponse.h"

#include <cmath>
#include <numbers>

using namespace nPEQ;

namespace {

// The codes are logarithmic, with about 15309 steps to a factor of ten: 21398 + 15309 = 36707
// leads from 100 Hz to 1000 Hz.
constexpr UWORD HZ_100 = 21398;
constexpr UWORD HZ_1000 = 36707;
constexpr UWORD HZ_20000 = 56622;
/// 12.04 dB: a factor of 4, so that half of it is a factor of 2.
constexpr SLONG FACTOR_4 = 3082;

sBiquadWords Design(const sFilterRules &Rules, const sFilterBand &Band, bool Odd = false, bool Bypass = false)
{
    // An unknown type yields no section. The expectation does not end the test, so a default
    // section stands in for the missing one below.
    const auto Section = DesignBand(Rules, Band, Odd, Bypass);
    EXPECT_TRUE(Section) << "type " << Band[BAND_TYPE];
    return CoefficientWords(Section.value_or(sBiquad()));
}

struct sGainAt {
    double mFrequency;
    double mDecibels;
};

// The settings are, in order, gain in 1/256 dB, frequency code, width, type, a flag for constant Q
// in a side chain, and bypass. Settings left out of a row are 0.
struct sBandCase {
    const char *mName;
    const sFilterRules &mRules;
    std::array<SLONG, 6> mSettings;
    std::vector<sGainAt> mGains;
};

/// Far below, at the lower edge (where half of the gain is reached), at the centre, at the upper edge, far above.
const sBandCase BANDS[] = {
    {"ABellBoosts",
     EQUALISER_RULES,
     {FACTOR_4, HZ_1000, 677, PEQ_BELL},
     {{30, 0}, {618, 6.02}, {1000, 12.04}, {1618, 6.02}, {40000, 0}}},
    {"ABellCuts",
     EQUALISER_RULES,
     {-FACTOR_4, HZ_1000, 677, PEQ_BELL},
     {{30, 0}, {618, -6.02}, {1000, -12.04}, {1618, -6.02}, {40000, 0}}},
    {"ABellOfConstantQ",
     EQUALISER_RULES,
     {FACTOR_4, HZ_1000, 512, PEQ_BELL_CONSTANT_Q},
     {{30, 0}, {618, 6.02}, {1000, 12.04}, {1618, 6.02}, {40000, 0}}},
    {"ABellIsNeverWiderThanItsWidestSetting",
     EQUALISER_RULES,
     {FACTOR_4, HZ_1000, 0, PEQ_BELL},
     {{183.5, 6.02}, {1000, 12.04}, {5450, 6.02}}},
    {"ALowShelf", EQUALISER_RULES, {FACTOR_4, HZ_1000, 512, PEQ_LFSHELF}, {{20, 12.04}, {2500, 6.02}, {45000, 0}}},
    {"AHighShelf", EQUALISER_RULES, {FACTOR_4, HZ_1000, 512, PEQ_HFSHELF}, {{10, 0}, {397.5, 6.02}, {45000, 12.04}}},
    {"ALowPassOfAnEqualiserStaysAt40Hz",
     EQUALISER_RULES,
     {0, 10699, 512, PEQ_LPASS_BUTT_12},
     {{1, 0}, {40, -3.01}, {160, -24.1}}},
    {"ABypassedBellIsFlat",
     EQUALISER_RULES,
     {FACTOR_4, HZ_1000, 512, PEQ_BELL, 0, true},
     {{100, 0}, {1000, 0}, {10000, 0}}},
    {"ABypassedCutIsFlat",
     EQUALISER_RULES,
     {0, HZ_1000, 512, PEQ_HPASS_BUTT_24, 0, true},
     {{100, 0}, {1000, 0}, {10000, 0}}},
    {"TheWidthOfASideChainsBellIsAStep",
     SIDE_CHAIN_RULES,
     {FACTOR_4, HZ_1000, 512, PEQ_BELL},
     {{354.6, 6.02}, {1000, 12.04}, {2820, 6.02}}},
    {"ABellOfConstantQInASideChain",
     SIDE_CHAIN_RULES,
     {FACTOR_4, HZ_1000, 512, PEQ_BELL, 1},
     {{435, 6.02}, {1000, 12.04}, {2299, 6.02}}},
    {"ALowContour", SIDE_CHAIN_RULES, {0, HZ_1000, 0, PEQ_LOW_CONTOUR}, {{20, -9}, {2745, -4.5}, {45000, 0}}},
    {"AHighContour", SIDE_CHAIN_RULES, {0, HZ_1000, 0, PEQ_HIGH_CONTOUR}, {{10, 0}, {361.6, -4.5}, {45000, -9}}},
};

class cBandResponseTest : public testing::TestWithParam<sBandCase> { };

// The edges of a bell lie symmetrically on the logarithmic scale: 618 Hz times 1618 Hz is about
// 1000 Hz squared, and at both a boost of 12.04 dB has fallen to 6.02 dB.
TEST_P(cBandResponseTest, IsThatOfTheAnalogueFilter)
{
    const sBiquadWords Section = Design(GetParam().mRules, {GetParam().mSettings, {}});
    for (const auto &[Frequency, Gain] : GetParam().mGains)
        EXPECT_NEAR(Decibels(Response(Section, Frequency)), Gain, 0.15) << Frequency << " Hz";
}

// The names from the table become test names, so they must be unique and consist of letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(, cBandResponseTest, testing::ValuesIn(BANDS),
                         [](const auto &Info) { return std::string(Info.param.mName); });

TEST(FilterBand, ANotchTakesOutItsFrequencyOnly)
{
    // The loop value lands in the place of the width, giving 0, 256, 512 and 768. The centre is
    // measured at the exact frequency of the code, because so deep a notch is very narrow at its
    // bottom.
    for (const SLONG Depth : {0, 1, 2, 3}) {
        const sBiquadWords Section = Design(EQUALISER_RULES, {{0, HZ_1000, Depth * 256, PEQ_NOTCH}, {}});
        EXPECT_LT(Decibels(Response(Section, UWORDToFreq(HZ_1000))), -60);
        EXPECT_NEAR(Decibels(Response(Section, 500)), 0, 0.2);
        EXPECT_NEAR(Decibels(Response(Section, 2000)), 0, 0.2);
    }
}

/// Both bands of a cut together. Poles as in the textbook: 10 log (1 + (f / f0)^2n) dB less.
struct sCutCase {
    const char *mName;
    eParametricEqType mLowPass;
    eParametricEqType mHighPass;
    // The order of one Butterworth filter. Multiplied by mTimes and 6 it gives the slope in dB per
    // octave: 2 * 2 * 6 = 24 for LinkwitzRiley24.
    int mOrder;
    /// A Linkwitz-Riley filter is a Butterworth filter twice.
    int mTimes;
};

constexpr sCutCase CUTS[] = {
    {"Butterworth12", PEQ_LPASS_BUTT_12, PEQ_HPASS_BUTT_12, 2, 1},
    {"Butterworth18", PEQ_LPASS_BUTT_18, PEQ_HPASS_BUTT_18, 3, 1},
    {"Butterworth24", PEQ_LPASS_BUTT_24, PEQ_HPASS_BUTT_24, 4, 1},
    {"LinkwitzRiley12", PEQ_LPASS_LWR_12, PEQ_HPASS_LWR_12, 1, 2},
    {"LinkwitzRiley24", PEQ_LPASS_LWR_24, PEQ_HPASS_LWR_24, 2, 2},
    {"FirstOrder", PEQ_LPASS_1ST_ORDER, PEQ_HPASS_1ST_ORDER, 1, 1},
};

class cCutTest : public testing::TestWithParam<sCutCase> { };

TEST_P(cCutTest, FallsAsItsOrderSays)
{
    const auto &[Name, LowPass, HighPass, Order, Times] = GetParam();
    // A digital filter made by the bilinear transform squeezes the frequency axis towards half the
    // sample rate. Comparing tangents instead of frequencies lets the analogue formula hold near
    // the top as well.
    const auto Warped = [](double Frequency) {
        return std::tan(std::numbers::pi * Frequency / cBiquadFunctions::SAMPLE_RATE);
    };
    for (const UWORD Code : {HZ_100, HZ_1000, HZ_20000}) {
        const double Corner = UWORDToFreq(Code);
        // Below, at and above the corner. For 20 kHz the upper point would be 60 kHz, so it is
        // held at 40 kHz.
        for (const double Frequency : {Corner / 3, Corner, std::min(3 * Corner, 40000.0)}) {
            for (const eParametricEqType Type : {LowPass, HighPass}) {
                const sFilterBand Band = {{0, Code, 512, Type}, {}};
                // A cut is spread over two bands, told apart by the odd flag. They run in series,
                // so their responses multiply.
                const auto Both = Response(Design(XOVER_RULES, Band, false), Frequency) *
                                  Response(Design(XOVER_RULES, Band, true), Frequency);
                const double Ratio = Warped(Frequency) / Warped(Corner);
                // A high-pass is the mirror image, hence the inverted ratio. At the corner the
                // power is 1, which gives -3.01 dB, or -6.02 dB where the filter is applied twice.
                // With order 2 applied twice, a ratio of 3 gives 3^4 = 81 and so -38.3 dB.
                const double Power = std::pow(Type == LowPass ? Ratio : 1 / Ratio, 2 * Order);
                EXPECT_NEAR(Decibels(Both), -10 * Times * std::log10(1 + Power), 0.25)
                    << "type " << int(Type) << ", corner " << Corner << " Hz, at " << Frequency << " Hz";
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, cCutTest, testing::ValuesIn(CUTS),
                         [](const auto &Info) { return std::string(Info.param.mName); });

TEST(FilterBand, IsStableWhateverArrives)
{
    for (const sFilterRules *Rules : {&EQUALISER_RULES, &SIDE_CHAIN_RULES, &XOVER_RULES}) {
        // Takes the types 0 to 20 one by one and then 79, 138 and 197, so that numbers without a
        // filter occur too.
        for (SLONG Type = 0; Type < 256; Type += Type < 20 ? 1 : 59) {
            // 85 steps of 771 end exactly at 0xFFFF, so both ends are tried. The step is odd,
            // which makes the odd flag below alternate from code to code.
            for (SLONG Code = 0; Code <= 0xFFFF; Code += 771) {
                for (const SLONG Width : {0, 1, 512, 0xFFFF}) {
                    for (const SLONG Gain : {-0x7FFF, -3840, 0, 3840, 0x7FFF}) {
                        const sFilterBand Band = {{Gain, Code, Width, Type}, {}};
                        const auto Section = DesignBand(*Rules, Band, Code % 2, false);
                        const sBiquadWords Words = CoefficientWords(Section.value_or(sBiquad()));
                        // The low four bits are not part of the coefficient. The feedback is added
                        // here, so the poles lie inside the unit circle when |a2| < 1 and |a1| < 1
                        // - a2. 64 bits are needed because the magnitude of the lowest 32-bit
                        // value does not fit into 32.
                        const std::int64_t A1 = SLONG(Words.mA1 & ~0xFu);
                        const std::int64_t A2 = SLONG(Words.mA2 & ~0xFu);
                        const std::int64_t One = cFPGAAudioProc::UNITY;
                        ASSERT_TRUE(std::abs(A2) < One && std::abs(A1) < One - A2)
                            << "type " << Type << ", code " << Code << ", width " << Width << ", gain " << Gain;
                    }
                }
            }
        }
    }
}

TEST(FilterBand, KnowsTheTypesOfItsFilterOnly)
{
    const auto Knows = [](const sFilterRules &Rules, SLONG Type) {
        // Asked with the bypass on: even a band that is to be flat must have a type its filter
        // knows.
        return DesignBand(Rules, {{0, HZ_1000, 512, Type}, {}}, false, true).has_value();
    };
    EXPECT_TRUE(Knows(EQUALISER_RULES, PEQ_NOTCH));
    EXPECT_FALSE(Knows(EQUALISER_RULES, PEQ_LOW_CONTOUR));
    EXPECT_FALSE(Knows(SIDE_CHAIN_RULES, PEQ_LFSHELF));
    EXPECT_FALSE(Knows(XOVER_RULES, PEQ_BELL));
    EXPECT_FALSE(Knows(EQUALISER_RULES, 255));
}

TEST(CoefficientWords, SaturateAndNeverHoldWhatIsNoNumber)
{
    // One is 0x10000000, so 100 and -100 do not fit into 32 bits and stop at the ends of the
    // range, while 0.5 becomes 0x08000000 plus the low bits.
    const sBiquadWords Large = CoefficientWords({100, -100, 1, 0.5, 0});
    EXPECT_EQ(Large.mB0, 0x7FFFFFF8u);
    EXPECT_EQ(Large.mB1, 0x80000018u);
    EXPECT_EQ(Large.mA1, 0x08000008u);

    const sBiquadWords Flat = {0x10000008, 8, 8, 8, 8};
    // One bad coefficient makes the whole section flat, not just its own word.
    EXPECT_EQ(CoefficientWords({std::nan(""), 0, 0, 0, 0}), Flat);
    EXPECT_EQ(CoefficientWords({1, 0, 0, 0, -1.5}), Flat) << "would oscillate";
}

/// The shapes that no band has.
TEST(BiquadFunctions, ShapesOfWholeFilters)
{
    const auto Gain = [](const sBiquad &Section, double Frequency) {
        return Decibels(Response(CoefficientWords(Section), Frequency));
    };
    // The first argument is the Q: the edges lie 1187.2 - 842.3 = 344.9 Hz apart, which is about
    // 1000 / 2.9.
    const sBiquad BandPass = cBiquadFunctions::BandPass(2.9, 1000);
    EXPECT_NEAR(Gain(BandPass, 1000), 0, 0.02);
    EXPECT_NEAR(Gain(BandPass, 842.3), -3.01, 0.05) << "lower edge";
    EXPECT_NEAR(Gain(BandPass, 1187.2), -3.01, 0.05) << "upper edge";

    // An allpass changes the phase and leaves the level alone, so the gain is 0 dB far from the
    // centre as well as on it.
    for (const sBiquad &Allpass : {cBiquadFunctions::AllpassBPF(1, 1000), cBiquadFunctions::AllpassLPF(1000),
                                   cBiquadFunctions::AllpassHPF(1000)}) {
        for (const double Frequency : {10.0, 1000.0, 20000.0})
            EXPECT_NEAR(Gain(Allpass, Frequency), 0, 0.01);
    }

    const sBiquad LowShelf = cBiquadFunctions::LFShelf2nd(12, 1000, 1);
    EXPECT_NEAR(Gain(LowShelf, 10), 12, 0.05);
    EXPECT_NEAR(Gain(LowShelf, 47000), 0, 0.05);
    const sBiquad HighShelf = cBiquadFunctions::HFShelf2nd(12, 1000, 1);
    EXPECT_NEAR(Gain(HighShelf, 1), 0, 0.05);
    EXPECT_NEAR(Gain(HighShelf, 47000), 12, 0.05);
}

} // namespace
