/*
 * Drives the mail settings through messages and checks which password, if any, a linked page is
 * told. Settings go in with 0x1000 and are told under the same number; Status fetches the form
 * kept in a backup, and message 10 restores it. A placeholder is told instead of the stored
 * password, and sending it back keeps that password only for the account it belongs to.
 */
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

    Settings.mProfile.SetPassword("sesame");
    // The backup in Saved still has trigger 2, so the 2 told at the end can only come from
    // restoring it.
    Settings.mTrigger = 0;
    Send(MANAGER, 0x1000, Settings);
    cRecordingObject Page("Page");
    Link({0x1000, 0x1000, MANAGER, "Page"});
    std::vector<UBYTE> Bytes(Saved.begin(), Saved.end());
    sEmailSettings Told;
    // The backup of another site has another server, and gets no password. Its own one has it again.
    for (const char Server : {'t', 's'}) {
        // Byte 1 is the one-letter server name, so swapping the letter leaves the position of all
        // other bytes unchanged.
        Bytes[1] = Server;
        Send(MANAGER, 10, std::span(Bytes));
        Page.mMessages.back().GetValues(Told);
        EXPECT_EQ(Told.mProfile.GetPassword(), Server == 's' ? cEmailConnectionProfile::SAME_PASSWORD : "");
        // Somebody changes whom it tells.
        Settings = Told;
        Settings.mRecipient.mAddress = "y";
        Send(MANAGER, 0x1000, Settings);
    }
    // Two rounds of two messages, the restore and the change, make four. Their length is the same
    // with an empty password as with the placeholder.
    EXPECT_THAT(Page.Received(0x1000), ElementsAre(SizeIs(271), SizeIs(271), SizeIs(271), SizeIs(271)));
    EXPECT_EQ(Told.mTrigger, 2);
}

/// What is told is worth nothing: it stands for the stored password, and that stays with its account.
TEST_F(EmailNotificationManager, ItTellsNobodyThePasswordAndSendsItToNoOtherAccount)
{
    const auto With = [](const std::string &Password, auto Change) {
        sEmailSettings Settings;
        Settings.mProfile.mServer = "mail";
        Settings.mProfile.mLogin = "hall";
        Settings.mProfile.mConnectionType = cEmailConnectionProfile::eSSL;
        Settings.mProfile.SetPassword(Password);
        // Change runs last, so it alters the account around a password that is already set.
        Change(Settings.mProfile);
        return Settings;
    };
    const std::string SAME = cEmailConnectionProfile::SAME_PASSWORD;
    const struct {
        const char *mWhat;
        std::function<void(cEmailConnectionProfile &)> mChange;
        bool mIsKept;
    } CASES[] = {
        {"another sender",
         [](auto &Profile) {
             Profile.mSender = {"a", "b"};
         },
         true},
        {"another server", [](auto &Profile) { Profile.mServer = "evil"; }, false},
        {"another port", [](auto &Profile) { Profile.mPort = 1; }, false},
        {"another login", [](auto &Profile) { Profile.mLogin = "x"; }, false},
        {"in the clear", [](auto &Profile) { Profile.mConnectionType = cEmailConnectionProfile::eTCP; }, false},
    };
    Start(nZemUnitType::ZEM_16_MOBBET);
    cRecordingObject Page("Page"), Other("Other");
    for (const char *Name : {"Page", "Other"})
        Link({0x1000, 0x1000, MANAGER, Name});
    const auto Told = [](const cRecordingObject &Client) {
        sEmailSettings Settings;
        Client.mMessages.back().GetValues(Settings);
        return Settings.mProfile.GetPassword();
    };
    for (const auto &Case : CASES) {
        // Stores the real password for the first account again, so that no case depends on what
        // the one before left.
        Send(MANAGER, 0x1000, With("sesame", [](auto &) {}));
        EXPECT_EQ(Told(Other), SAME) << Case.mWhat;
        Send(MANAGER, 0x1000, With(SAME, Case.mChange));
        // With "another port", for example, the placeholder arrives with port 1, which is not the
        // stored account, so the password told is empty.
        EXPECT_EQ(Told(Other), Case.mIsKept ? SAME : "") << Case.mWhat;
    }
}

TEST_F(EmailNotificationManager, AUnitThatSendsNoMailAnswersATest)
{
    Start(nZemUnitType::ZEM_16_MOBBET);
    cRecordingObject Page("Page");
    // The answer comes as 0x1002, so the page must be linked to that before the request is sent.
    Link({0x1002, 0x1002, MANAGER, "Page"});
    const sEmailSettings Settings;
    Send(MANAGER, 0x1001, sTestEmail{Settings.mProfile, Settings.mRecipient});
    EXPECT_THAT(Page.Received(0x1002), ElementsAre(SizeIs(25)));
}

} // namespace
