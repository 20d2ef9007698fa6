/*
 * Checks the names and colours of a few channels, both by direct calls and by messages from a
 * recording object that stands for a page or the scenes. Messages are delivered only on Deliver,
 * so replies are looked at after it.
 */
#include "UnitTest.h"

#include "unit/channels/NameColourManager.h"

using testing::ElementsAre;

namespace {

using cNameColourManagerTest = cUnitTest;

TEST_F(cNameColourManagerTest, TellsWhatHasBecomeOfALongName)
{
    cNameColourManager Names(sNamesAndColours::Of("Names", 4, 2), "Input ", *mStorage, nullptr);
    cRecordingObject Page("Page");
    Link({.mSourceParam = 0x1001, .mDestParam = 0x1001, .mSourcePath = "Names", .mDestinationPath = "Page"});
    Page.Send(Names, 0x1001, "Choir lef");
    Page.Send(Names, 0x1001, "Choir left of the altar");
    Deliver();
    EXPECT_EQ(Names.GetChannelName(1), "Choir le");
    // Eight characters and a closing zero. The page sent a longer name and has to learn what
    // became of it. Each also holds for no messages at all, hence the next check.
    EXPECT_THAT(Page.Received(0x1001), testing::Each(ElementsAre('C', 'h', 'o', 'i', 'r', ' ', 'l', 'e', 0)));
    EXPECT_FALSE(Page.Received(0x1001).empty());
}

TEST_F(cNameColourManagerTest, AResetBringsBackTheFirstNamesAndColours)
{
    cNameColourManager Names(sNamesAndColours::Of("Names", 4, 2), "Input ", *mStorage, nullptr);
    Names.SetChannelName(3, "Lectern");
    Names.SetChannelColour(3, 5);
    Names.Reset();
    EXPECT_EQ(Names.GetChannelName(3), "Input 4");
    EXPECT_EQ(Names.GetChannelColour(3), 2);
}

TEST_F(cNameColourManagerTest, WithoutTrackingAnUpdateTakesTheChannelsOfTheFilter)
{
    cNameColourManager Names(sNamesAndColours::Of("Names", 2, 2), "Input ", *mStorage, nullptr);
    cRecordingObject Scenes("Scenes");
    const auto UpdatedColours = [&] {
        // One byte of version, then nine bytes of name and one of colour for each of two channels:
        // 1 + 2 * 10 = 21. The stored colours are 0 and the current ones 2, so a 2 in the reply
        // marks a channel that was updated.
        const UBYTE Stored[21] = {1};
        Scenes.Send(Names, M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE, Stored);
        Deliver();
        const auto Record = Scenes.Received(M_REPLY_OK).back();
        return std::vector(Record.end() - 2, Record.end());
    };
    Names.SetSceneUpdateFilter(1, true);
    ExpectErrorTrace("Invalid Channel Number 2");
    Names.SetSceneUpdateFilter(2, true);
    EXPECT_THAT(UpdatedColours(), ElementsAre(0, 2));
    Names.ResetUpdateFilters();
    EXPECT_THAT(UpdatedColours(), ElementsAre(0, 0));
}

} // namespace
