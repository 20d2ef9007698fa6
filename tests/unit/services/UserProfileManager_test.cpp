/*
 * Checks that a cUserProfileManager keeps 32 users in memory and on disk, one text file for each,
 * and tells linked clients of changes. Edits come as messages to PARAMETER_BASE plus the user's
 * id, or through the manager's own methods. Start() replaces the manager by one that reads the
 * files again, so what holds after it was really stored. User 0 is the administrator and has rules
 * of its own.
 */
#include "FullDisk.h"
#include "UnitTest.h"

#include "base/FileLocations.h"
#include "unit/board/DiskUtilities.h"
#include "unit/services/UserProfileManager.h"

#include <QDir>

using testing::SizeIs;

namespace {

const std::string BLANK = std::to_string(cEncryption::GetBlankPassword());

class cUserProfileManagerTest : public cMessagingCoreTest {
protected:
    cUserProfileManagerTest() { Start(); }
    ~cUserProfileManagerTest() override { QDir(cFileLocations::UserProfilesDirectory()).removeRecursively(); }

    void Start(bool ResetAdministrator = false)
    {
        // The old manager goes first, so that two never work on the same files.
        mManager.reset();
        mManager = std::make_unique<cUserProfileManager>(ResetAdministrator);
    }

    static std::string File(const char *Name)
    {
        QFile File(cFileLocations::UserProfilesDirectory() + Name);
        File.open(QIODevice::ReadOnly);
        return File.readAll().toStdString();
    }

    static void Write(const char *Name, const std::string &Text)
    {
        ASSERT_TRUE(ReplaceFile(cFileLocations::UserProfilesDirectory() + Name, QByteArray::fromStdString(Text)));
    }

    static void LinkUser(UWORD UserId)
    {
        const UWORD Parameter = UWORD(PARAMETER_BASE + UserId);
        Link({.mSourceParam = Parameter,
              .mDestParam = Parameter,
              .mSourcePath = "User Profile Manager",
              .mDestinationPath = "Page",
              .mSync = true});
    }

    void Send(int UserId, const cUserProfile &Profile)
    {
        mEditor.Send(*mManager, UWORD(PARAMETER_BASE + UserId), Profile);
        Deliver();
    }

    cRecordingObject mEditor{"Editor"};
    cRecordingObject mPage{"Page"};
    std::unique_ptr<cUserProfileManager> mManager;
};

TEST_F(cUserProfileManagerTest, ANewUnitHasAnAdministratorAnd31Users)
{
    EXPECT_THAT(QDir(cFileLocations::UserProfilesDirectory()).entryList(QDir::Files), SizeIs(32));
    // A file has one value to a line. Ids count from 0 but names from 1: id 31 is "User 32" in
    // "User 032.prof".
    EXPECT_EQ(File("Admin.prof"), "1\nAdmin\n" + BLANK + "\n1\n\n65535\n1\n");
    EXPECT_EQ(File("User 032.prof"), "1\nUser 32\n" + BLANK + "\n0\n\n65535\n1\n");
    LinkUser(31);
    EXPECT_THAT(mPage.Received(0x101F), SizeIs(1));
    ExpectErrorTrace("Invalid User ID 32");
    // 32 is the first id out of range and gives a default-constructed profile.
    EXPECT_EQ(mManager->GetUserProfile(32), cUserProfile());
}

TEST_F(cUserProfileManagerTest, KeepsAChangedUser)
{
    LinkUser(5);
    const cUserProfile Profile("Zoë", "Two\nlines", 1234, {false}, true);
    Send(5, Profile);
    EXPECT_EQ(mManager->GetUserProfile(5), Profile);
    // One value from the link itself and one for the change.
    EXPECT_THAT(mPage.Received(0x1005), SizeIs(2));

    Start();
    // A line break would split the comment over two lines of the file, so it is stored as a space.
    // Until the restart the memory keeps it as sent.
    EXPECT_EQ(mManager->GetUserProfile(5), cUserProfile("Zoë", "Two lines", 1234, {false}, true));
}

TEST_F(cUserProfileManagerTest, OfTheAdministratorOnlyPasswordAndCommentChange)
{
    // The name and the flags are sent, too, but have no effect. Start(true) later brings back the
    // blank password and also empties the comment.
    Send(0, cUserProfile("Intruder", "Night shift", 1234, {false}, false));
    const cUserProfile Expected("Admin", "Night shift", 1234, {true}, true);
    EXPECT_EQ(mManager->GetUserProfile(0), Expected);
    Start();
    EXPECT_EQ(mManager->GetUserProfile(0), Expected);
    Start(true);
    EXPECT_EQ(mManager->GetUserProfile(0), cUserProfile("Admin", "", cEncryption::GetBlankPassword(), {true}, true));
}

TEST_F(cUserProfileManagerTest, AnEditThatTheDiskRefusesIsTakenBack)
{
    LinkUser(5);
    const cUserProfile Old = mManager->GetUserProfile(5);
    ExpectErrorTrace("Could not open file");
    const cFullDisk Disk(5);
    mPage.Send(*mManager, 0x1005, cUserProfile("Ann", "", 1234, {false}, true));
    Deliver();
    EXPECT_EQ(mManager->GetUserProfile(5), Old);
    const auto Told = mPage.Received(0x1005);
    ASSERT_THAT(Told, SizeIs(2));
    // The page sent the edit itself and is told the old profile again, the same bytes as at the
    // link.
    EXPECT_EQ(Told[1], Told[0]);
}

TEST_F(cUserProfileManagerTest, AMessageOfAnotherVersionChangesNobody)
{
    ExpectErrorTrace("Profile of user 1 not taken");
    ExpectErrorTrace("Version mismatch 2");
    // The first byte is the version. Id 1 keeps its default name, "User 2".
    mEditor.Send(*mManager, 0x1001, UBYTE(2), UBYTE(0));
    Deliver();
    EXPECT_EQ(mManager->GetUserProfile(1).mName, "User 2");
}

TEST_F(cUserProfileManagerTest, ReadsShortFilesAndReplacesDamagedOnes)
{
    // The file ends with its third line. What is there is taken; the missing lines leave the
    // comment empty and mSpare 0.
    Write("User 002.prof", "1\nEve\n77");
    Write("User 003.prof", "9\nMallory\n77\n1\n\n1\n0\n");
    Write("User 004.prof", "");
    ExpectErrorTrace("User profile file is cut short");
    ExpectErrorTrace("Bad version number 9. User profile file is corrupt");
    Start();
    cUserProfile Eve("Eve", "", 77, {true}, false);
    Eve.mSpare = 0;
    EXPECT_EQ(mManager->GetUserProfile(1), Eve);
    EXPECT_EQ(mManager->GetUserProfile(2).mName, "User 3");
    // The file of a bad version and the empty one are replaced on the disk, too, not just in
    // memory.
    EXPECT_EQ(File("User 003.prof").substr(0, 9), "1\nUser 3\n");
    EXPECT_EQ(File("User 004.prof").substr(0, 9), "1\nUser 4\n");
}

TEST_F(cUserProfileManagerTest, TheUnitsOwnCodeSetsUsersAndForgetsThem)
{
    cUserProfile Porter;
    Porter.mName = "Porter";
    mManager->SetUserProfile(Porter, 3);
    EXPECT_EQ(mManager->GetUserProfile(3).mName, "Porter");
    mManager->SetDefaultUserProfile(3);
    EXPECT_EQ(mManager->GetUserProfile(3).mName, "User 4");
    ExpectErrorTrace("Invalid User ID 32");
    mManager->SetUserProfile(Porter, 32);

    Send(3, Porter);
    // This static method and RemoveAllUserProfilesFiles() change only the files. The running
    // manager goes on with Porter until Start() reads them.
    cUserProfileManager::WriteDefaultUserProfile(3);
    EXPECT_EQ(mManager->GetUserProfile(3).mName, "Porter");
    Start();
    EXPECT_EQ(mManager->GetUserProfile(3).mName, "User 4");

    Send(3, Porter);
    cUserProfileManager::RemoveAllUserProfilesFiles();
    Start();
    EXPECT_EQ(mManager->GetUserProfile(3).mName, "User 4");
}

} // namespace
