/*
 * Drives the stored mixer configuration the way a page does, with raw messages, and watches it
 * from two sides. A follower notes the order of the callbacks, and a recording page collects the
 * parameters that are sent back over links. A new zone count is held until CommitNewConfiguration
 * is called, whereas stereo pairs take effect with the message itself. The restart tests destroy
 * the configuration, reopen the storage and build it again.
 */
#include "UnitTest.h"

#include "unit/mixer/MixerConfigurationNonVolatile.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Notes what the configuration asks of the unit.
class cFollower : public cMixerConfigurationFollower {
public:
    void InputStereoChanged(UBYTE Pair) override { mCalls.push_back("input pair " + std::to_string(Pair)); }
    void ZoneStereoChanged(UBYTE Pair) override { mCalls.push_back("zone pair " + std::to_string(Pair)); }
    void StereosChanged() override { mCalls.push_back("stereos"); }
    void MixerConfigAboutToChange() override { mCalls.push_back("about to change"); }
    void CurrentSettingsStored(bool AtOnce) override { mCalls.push_back(AtOnce ? "at once" : "stored"); }
    void MixerConfigChanged(bool) override { mCalls.push_back("changed"); }

    // Empties the list as it hands it over, so each expectation sees only the calls since the last
    // Take.
    std::vector<std::string> Take() { return std::exchange(mCalls, {}); }

private:
    std::vector<std::string> mCalls;
};

class cMixerConfigurationTest : public cUnitTest {
protected:
    cMixerConfigurationTest()
    {
        Link({.mSourceParam = 0x1000,
              .mDestParam = 0x1000,
              .mSourcePath = "Mixer Configuration",
              .mDestinationPath = "Page"});
        Link({.mSourceParam = 0x1001,
              .mDestParam = 0x1001,
              .mSourcePath = "Mixer Configuration",
              .mDestinationPath = "Page"});
    }

    // Builds the 26 bytes of parameter 0x1000: the zone count in byte 0, 16 crossover ways in 1 to
    // 16, 8 stereo pairs in 17 to 24 and the at-once flag in 25. Short lists are filled up with
    // zeros, so {0, 1} makes only pair 1 stereo.
    void SendZones(UBYTE Zones, std::vector<UBYTE> Ways, std::vector<UBYTE> Pairs, bool AtOnce = false)
    {
        Ways.resize(16);
        Pairs.resize(8);
        cZuNetMessage Message(26);
        std::copy(Ways.begin(), Ways.end(), &Message.mData[1]);
        std::copy(Pairs.begin(), Pairs.end(), &Message.mData[17]);
        Message.mData[0] = Zones;
        Message.mData[25] = AtOnce;
        Message.mConnectionId = LOCAL_CONNECTION;
        Message.mDestination = mConfiguration->GetHandle();
        Message.mSource = mPage.GetHandle();
        Message.mMethod = 0x1000;
        SyscallSendMessage(Message);
        Tick();
    }

    // Has to stand before mConfiguration, which is built with it: members are destroyed in reverse
    // order, so the follower goes last.
    cFollower mFollower;
    cRecordingObject mPage{"Page"};
    std::unique_ptr<cMixerConfigurationNonVolatile> mConfiguration =
        std::make_unique<cMixerConfigurationNonVolatile>(*mStorage, 16, 16, mFollower);
};

TEST_F(cMixerConfigurationTest, ANewZoneCountWaitsUntilTheSettingsAreKept)
{
    SendZones(12, {3}, {});
    EXPECT_THAT(mFollower.Take(), ElementsAre("about to change"));
    EXPECT_THAT(mPage.Received(0x1000), IsEmpty());
    // Until the commit the old count stays in force and the page is told nothing.
    EXPECT_EQ(mConfiguration->GetNumberOfZones(), 16);
    mConfiguration->CommitNewConfiguration(false);
    Tick();
    EXPECT_THAT(mFollower.Take(), ElementsAre("changed"));
    ASSERT_EQ(mPage.Received(0x1000).size(), 1u);
    EXPECT_THAT(mPage.Received(0x1000)[0], testing::SizeIs(26));
    EXPECT_EQ(mPage.Received(0x1000)[0][0], 12);

    // With the flag set the follower hears "at once" in place of "about to change".
    SendZones(10, {}, {}, true);
    EXPECT_THAT(mFollower.Take(), ElementsAre("at once"));
}

TEST_F(cMixerConfigurationTest, StereoPairsChangeAtOnce)
{
    // The count stays at 16, so no commit is needed: index 3 of the pairs is reported by number,
    // then one call closes the whole change.
    SendZones(16, {}, {0, 0, 0, 1});
    EXPECT_THAT(mFollower.Take(), ElementsAre("zone pair 3", "stereos"));
    EXPECT_EQ(mPage.Received(0x1000).size(), 1u);
    mPage.Send(*mConfiguration, 0x1001, true, false, true, false, false, false, false, false);
    Tick();
    EXPECT_THAT(mFollower.Take(), ElementsAre("input pair 0", "input pair 2", "stereos"));
    EXPECT_THAT(mPage.Received(0x1001), ElementsAre(ElementsAre(1, 0, 1, 0, 0, 0, 0, 0)));
}

TEST_F(cMixerConfigurationTest, WhatCannotBeIsRefusedAndTheSenderSeesWhatHolds)
{
    ExpectErrorTrace("Invalid mixer configuration");
    SendZones(14, {3}, {1});
    EXPECT_THAT(mFollower.Take(), IsEmpty());
    // A refused message is answered too, with the count of 16 that still holds, so the page can
    // correct what it shows.
    ASSERT_EQ(mPage.Received(0x1000).size(), 1u);
    EXPECT_EQ(mPage.Received(0x1000)[0][0], 16);
}

TEST_F(cMixerConfigurationTest, ValuesSurviveARestart)
{
    SendZones(12, {2}, {0, 1});
    mConfiguration->CommitNewConfiguration(true);
    mConfiguration.reset();
    ReopenStorage();
    mConfiguration = std::make_unique<cMixerConfigurationNonVolatile>(*mStorage, 16, 16, mFollower);
    EXPECT_EQ(mConfiguration->GetNumberOfZones(), 12);
    EXPECT_EQ(mConfiguration->GetXOverWays(0), 2);
    EXPECT_TRUE(mConfiguration->IsZonePairStereo(1));
}

TEST_F(cMixerConfigurationTest, DamagedValuesGiveWayToTheDefaults)
{
    mConfiguration->SetXOverWays(0, 2);
    // The setter takes 200 without the check that messages go through. After the restart the valid
    // two ways are gone as well, so one bad value drops the whole set.
    mConfiguration->SetNumberOfZones(200);
    mConfiguration.reset();
    ReopenStorage();
    mConfiguration = std::make_unique<cMixerConfigurationNonVolatile>(*mStorage, 16, 16, mFollower);
    EXPECT_EQ(mConfiguration->GetNumberOfZones(), 16);
    EXPECT_EQ(mConfiguration->GetXOverWays(0), 0);
}

} // namespace
