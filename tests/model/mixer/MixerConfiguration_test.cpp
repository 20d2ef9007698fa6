/*
 * Checks the arithmetic that places crossover mixes behind the zones of a mixer with 64 mixes, and
 * how configurations are copied. A table of set-ups is applied to fresh configurations and
 * compared with the expected validity and mix numbers. The copy test then changes one object and
 * assigns between objects of different sizes.
 */
#include "model/mixer/MixerConfiguration.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

struct sZoneSetUp {
    const char *mCase;
    UBYTE mZones;
    // Pair n stands for the zones 2n and 2n + 1.
    std::vector<int> mStereoPairs;
    /// Of the zones from 0 on.
    std::vector<UBYTE> mWays;
    bool mValid;
    /// The mixes that carry way 0 of the zones from 0 on.
    std::vector<int> mFirstMixes;
};

std::vector<UBYTE> LastOf(std::size_t Zones, UBYTE Ways)
{
    // The other zones get 0 ways. There must be at least one zone, since back() needs an element.
    std::vector<UBYTE> OfZones(Zones);
    OfZones.back() = Ways;
    return OfZones;
}

// Crossover mixes start at the zone count and must end within 64. Two stereo zones of 3 ways
// behind 60 zones need 66, which is too many. With 2 and 4 ways the pair takes 2 + 2, because the
// left zone decides, and 64 just fits. The 57th zone is the left one of pair 28, so its 4 ways
// count twice and 57 + 8 = 65 fails, though its partner is no zone. 64 zones of 4 ways make 256,
// which eight bits would hold as 0.
const sZoneSetUp ZONE_SET_UPS[] = {
    {"no zones", 0, {}, {}, true, {}},
    {"every mix is a zone", 64, {}, {}, true, {}},
    {"more zones than mixes", 65, {}, {}, false, {}},
    {"mono zones one behind the other", 52, {}, {4, 3}, true, {52, 56}},
    {"a stereo pair takes its ways twice", 60, {0}, {3, 3}, false, {60, 63}},
    {"the left zone's mixes come first", 10, {1}, {0, 0, 2, 2}, true, {10, 10, 10, 12, 14}},
    {"a pair counts its left zone's ways", 60, {0}, {2, 4}, true, {60, 62, 64}},
    {"a last zone counts its partner, which is no zone", 57, {0, 1, 2, 28}, LastOf(57, 4), false, {}},
    {"more than 255 crossover mixes", 64, {}, std::vector<UBYTE>(64, 4), false, {}},
    {"a crossover of five ways", 4, {}, {5}, false, {}},
};

TEST(MixerConfiguration, NumbersTheCrossoverMixesBehindTheZones)
{
    for (const sZoneSetUp &SetUp : ZONE_SET_UPS) {
        SCOPED_TRACE(SetUp.mCase);
        cMixerConfiguration Configuration(64, 64);
        Configuration.SetNumberOfZones(SetUp.mZones);
        for (const int Pair : SetUp.mStereoPairs)
            Configuration.SetZonePairStereo(UBYTE(Pair), true);
        for (std::size_t i = 0; i < SetUp.mWays.size(); ++i)
            Configuration.SetXOverWays(UBYTE(i), SetUp.mWays[i]);

        EXPECT_EQ(Configuration.IsConfigValid(), SetUp.mValid);
        for (std::size_t i = 0; i < SetUp.mFirstMixes.size(); ++i) {
            // The numbers are also asked for when the set-up is invalid or the zone has no ways;
            // the result is then where its ways would start.
            EXPECT_EQ(Configuration.GetMixNumberForXOver(UBYTE(i), 0), SetUp.mFirstMixes[i]) << "zone " << i;
            EXPECT_EQ(Configuration.GetMixNumberForXOver(UBYTE(i), 1), SetUp.mFirstMixes[i] + 1) << "zone " << i;
        }
    }
}

TEST(MixerConfiguration, CopiesAreIndependentAndMayDifferInSize)
{
    cMixerConfiguration Large(64, 64);
    Large.SetNumberOfZones(8);
    Large.SetInputPairStereo(1, true);
    Large.SetInputPairStereo(31, true);
    Large.SetXOverWays(3, 2);
    const cMixerConfiguration Copy = Large;
    EXPECT_TRUE(Copy == Large);
    Large.SetXOverWays(3, 4);
    EXPECT_FALSE(Copy == Large);
    EXPECT_EQ(Copy.GetXOverWays(3), 2);

    cMixerConfiguration Small(16, 16);
    // The smaller one takes what it has room for: pair 1 arrives, while pair 31 is beyond its 8
    // pairs and reads as false.
    Small = Large;
    EXPECT_TRUE(Small.IsInputStereoLeft(2));
    EXPECT_TRUE(Small.IsInputStereoRight(3));
    EXPECT_FALSE(Small.IsInputPairStereo(31));
    EXPECT_EQ(Small.GetXOverWays(3), 4);
    // What the smaller one lacks is cleared in the larger one, so pair 31, which Large had set
    // until now, is gone.
    Large = Small;
    EXPECT_FALSE(Large.IsInputPairStereo(31));
}

} // namespace
