#include "VelBoxTest.h"

#include "model/identity/EmailConnectionProfile.h"

using namespace testing;

namespace {

constexpr char MANAGER[] = "Email Notification Manager";

using EmailNotificationManager = cVelBoxTest;

TEST_F(EmailNotificationManager, ItsStatusHoldsNoPasswordAndLeavesTheStoredOne)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    sEmailSettings Settings = {.mTrigger = 2, .mRecipient = {"z", "Z"}};
    Settings.mProfile.mServer = "s";
    Settings.mProfile.mLogin = "l";
    Send(MANAGER, 0x1000, Settings);
    const std::vector<int> Saved = Status(MANAGER);
    EXPECT_THAT(Saved, ElementsAre(1, 's', 0, 0x01, 0xD1, 0, 0, 'l', 0, 0, 0, 2, 'z', 0, 'Z', 0, 2));

    sEmailSettings Later;
    Later.mProfile.SetPassword("sesame");
    Send(MANAGER, 0x1000, Later);
    cRecordingObject Page("Page");
    Link({0x1000, 0x1000, MANAGER, "Page"});
    const std::vector<UBYTE> Bytes(Saved.begin(), Saved.end());
    Send(MANAGER, 10, std::span(Bytes));

    ASSERT_THAT(Page.Received(0x1000), ElementsAre(SizeIs(271)));
    sEmailSettings Told;
    Page.mMessages.back().GetValues(Told);
    EXPECT_EQ(Told.mProfile.mServer, "s");
    EXPECT_EQ(Told.mProfile.GetPassword(), "sesame");
}

} // namespace
