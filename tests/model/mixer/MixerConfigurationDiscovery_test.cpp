/*
 * Checks how a mixer configuration is packed into messages and how a discovery object follows the
 * unit that sends them. Messages pass from the recorded unit through Deliver into the discovery,
 * which takes over valid values and calls a change method for what differs. The recording subclass
 * turns these calls into short texts, so the tests can compare their order as well. Values that
 * don't fit are refused as a whole and leave the configuration as it was.
 */
#include "MessagingCoreTest.h"

#include "model/mixer/MixerConfigurationDiscovery.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr UWORD ZONES = PARAMETER_BASE;
constexpr UWORD INPUT_PAIRS = PARAMETER_BASE + 1;

class cRecordingDiscovery : public cMixerConfigurationDiscovery {
public:
    // Four inputs and four mixes, so there are two pairs of either.
    cRecordingDiscovery() : cMixerConfigurationDiscovery("", "Discovery", 4, 4) { }
    // Unregisters while the overrides still exist, before the base class is destroyed.
    ~cRecordingDiscovery() override { Unregister(); }

    // Empties the list as it hands it over, so each check sees what has changed since the one
    // before.
    std::vector<std::string> TakeChanges() { return std::exchange(mChanges, {}); }

private:
    // Puts both counts into one number: from 0 to 2 zones gives 2, from 2 to 3 would give 23.
    void ZoneCountChanged(UBYTE Old, UBYTE New) override { Add("zones", Old * 10 + New); }
    void InputStereoPairChanged(UBYTE Pair) override { Add("input pair", Pair); }
    void ZoneStereoPairChanged(UBYTE Pair) override { Add("zone pair", Pair); }
    // The call doesn't say which mix has changed, so the ways of mix 1 are noted, the one that the
    // tests set.
    void XOverWaysChanged() override { Add("ways", GetXOverWays(1)); }
    void Add(const char *What, int Value) { mChanges.push_back(What + (" " + std::to_string(Value))); }

    std::vector<std::string> mChanges;
};

class cMixerConfigurationDiscoveryTest : public cMessagingCoreTest {
protected:
    cRecordingObject mUnit{"Mixer Configuration"};
    cRecordingDiscovery mDiscovery;
};

TEST_F(cMixerConfigurationDiscoveryTest, FollowsTheUnit)
{
    Deliver();
    EXPECT_EQ(mUnit.GetNumberOfInformListItems(ZONES), 1);
    EXPECT_EQ(mUnit.GetNumberOfInformListItems(INPUT_PAIRS), 1);

    // Zone count; a way count for each mix; a flag for each pair of mixes.
    mUnit.Send(mDiscovery, ZONES, UBYTE(2), UBYTE(0), UBYTE(2), UBYTE(0), UBYTE(0), false, true, false);
    Deliver();
    EXPECT_THAT(mDiscovery.TakeChanges(), ElementsAre("zones 2", "ways 2", "zone pair 1"));
    EXPECT_TRUE(mDiscovery.IsConfigValid());

    // The last byte may be left out. Count, ways and pair 1 are the same as before, so pair 0 is
    // the one zone change reported.
    mUnit.Send(mDiscovery, ZONES, UBYTE(2), UBYTE(0), UBYTE(2), UBYTE(0), UBYTE(0), true, true);
    mUnit.Send(mDiscovery, INPUT_PAIRS, false, true);
    Deliver();
    EXPECT_THAT(mDiscovery.TakeChanges(), ElementsAre("zone pair 0", "input pair 1"));
    // Pair 1 is made of channels 2 and 3, of which 2 is the left one.
    EXPECT_TRUE(mDiscovery.IsInputStereoLeft(2));
}

TEST_F(cMixerConfigurationDiscoveryTest, IgnoresValuesThatDoNotFitTheUnit)
{
    ExpectErrorTrace("Invalid zone configuration, Length: 6, Mixes: 4");
    ExpectErrorTrace("Invalid zone configuration, Length: 7, Mixes: 4");
    ExpectErrorTrace("Message read outside its data: Offset: 0, Size: 2, Length: 1");
    // With four mixes the shortest valid message is 1 + 4 + 2 = 7 bytes, and this one has 6. The
    // next has the right length but names 5 zones for 4 mixes. The last has one of two pair flags.
    mUnit.Send(mDiscovery, ZONES, UBYTE(2), UBYTE(1), UBYTE(1), UBYTE(1), UBYTE(1), true);
    mUnit.Send(mDiscovery, ZONES, UBYTE(5), UBYTE(1), UBYTE(1), UBYTE(1), UBYTE(1), true, true);
    mUnit.Send(mDiscovery, INPUT_PAIRS, true);
    Deliver();
    EXPECT_THAT(mDiscovery.TakeChanges(), IsEmpty());
    // Equal to a new configuration, so nothing of the refused messages was kept, not even the
    // parts that were in range.
    EXPECT_TRUE(mDiscovery == cMixerConfiguration(4, 4));
}

TEST(MixerConfiguration, TellsAUnitWhetherToApplyItAtOnce)
{
    cMixerConfiguration Sent(4, 4);
    Sent.SetNumberOfZones(3);
    Sent.SetXOverWays(0, 1);
    Sent.SetZonePairStereo(1, true);
    Sent.SetInputPairStereo(0, true);
    for (const bool AtOnce : {false, true}) {
        cZuNetMessage Message;
        Sent.PackZones(Message, AtOnce);
        EXPECT_THAT(std::vector<int>(Message.mData.get(), Message.mData.get() + Message.mLength),
                    ElementsAre(3, 1, 0, 0, 0, 0, 1, AtOnce));
        cMixerConfiguration Received(4, 4);
        // Starts as the opposite, so the check fails if UnpackZones leaves it untouched.
        bool ReceivedAtOnce = !AtOnce;
        EXPECT_TRUE(Received.UnpackZones(Message, &ReceivedAtOnce));
        EXPECT_EQ(ReceivedAtOnce, AtOnce);
        // Reuses the message: the two bytes expected below show that packing replaces the old
        // content instead of adding to it.
        Sent.PackInputPairs(Message);
        EXPECT_THAT(std::vector<int>(Message.mData.get(), Message.mData.get() + Message.mLength), ElementsAre(1, 0));
        EXPECT_TRUE(Received.UnpackInputPairs(Message));
        EXPECT_TRUE(Received == Sent);
    }
}

} // namespace
