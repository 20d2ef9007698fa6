/*
 * Runs the unit's user profiles and the user interface's side in one process and checks edits,
 * logins and refusals. An edit is first judged and shown by the interface's side, then sent;
 * Exchange() brings it to the unit and the unit's answer back. A true result therefore only means
 * that the edit was sent, and the unit may still undo it. Edits need somebody to be logged in.
 */
#include "FullDisk.h"
#include "MessagingCoreTest.h"

#include "app/services/UIUserProfileManager.h"
#include "base/FileLocations.h"
#include "unit/services/UserProfileManager.h"
#include "zunet/objects/PollLocked.h"

#include <QCoreApplication>
#include <QTemporaryDir>

using namespace nZemUnitType;

namespace {

class cUserProfilesTest : public cMessagingCoreTest {
protected:
    // Points the file locations at a temporary folder before any manager is made.
    cUserProfilesTest() { cFileLocations::SetRoot(mFolder.path()); }

    static ULONG Digest(const QString &Password) { return cEncryption::EncryptPassword(Password); }

    /// Everything has reached the other side.
    static void Exchange()
    {
        Tick();
        QCoreApplication::processEvents();
    }

    const QTemporaryDir mFolder;
    cMainView mMainView;
    // A type with four users, so the valid numbers are 0 to 3; 0 is the administrator.
    sConnectedUnit mUnit{.mType = ZEM_16_MOBBET};
};

TEST_F(cUserProfilesTest, TheAdministratorEditsUsersWhoThenLogIn)
{
    cPollLocked<cUserProfileManager> Unit(false);
    {
        cPollLocked<cUIUserProfileManager> Users(mUnit, mMainView);
        Exchange();
        EXPECT_FALSE(Users->changeUserName(3, "", "Ann")) << "Nobody has logged in";
        ASSERT_TRUE(Users->VerifyCredentialsAndSetCurrentUser("Admin", Digest("")));

        EXPECT_TRUE(Users->verifyNewUserName(3, "Ann"));
        // Number 3 is called "User 4" from the start. Keeping one's own name is no clash, whereas
        // "User 3" belongs to number 2.
        EXPECT_TRUE(Users->verifyNewUserName(3, "User 4")) << "Her own";
        EXPECT_FALSE(Users->verifyNewUserName(3, "User 3"));
        EXPECT_FALSE(Users->verifyNewUserName(3, ""));
        EXPECT_TRUE(Users->changeUserName(3, "", "Ann"));
        EXPECT_TRUE(Users->changeUserPassword(3, "", "stage"));
        EXPECT_TRUE(Users->setUserActive(3, "", true));
        Users->changeComment(3, "Front of house");
        Users->setPermissions(3, {false});
        // The second argument is the password of whoever is logged in, not of the user being
        // edited. That is why "" still worked for user 3 after her password had become "stage",
        // and why it is refused from here on.
        EXPECT_TRUE(Users->changeUserPassword(0, "", "secret"));

        // What is refused changes nothing.
        EXPECT_FALSE(Users->changeUserPassword(3, "", "other")) << "The old password";
        EXPECT_FALSE(Users->changeUserPassword(4, "secret", "other")) << "This unit has four users";
        EXPECT_FALSE(Users->changeUserPassword(-1, "secret", "other"));
        Users->setPermissions(0, {false});

        // The unit has the last word on its administrator.
        EXPECT_TRUE(Users->changeUserName(0, "secret", "Boss"));
        EXPECT_TRUE(Users->setUserActive(0, "secret", false));
        Exchange();
        EXPECT_EQ(Users->currentUserProfile()->userName(), "Admin");
        EXPECT_TRUE(Users->currentUserProfile()->isActive());
    }
    cUserProfile Ann("Ann", "Front of house", Digest("stage"), {false}, true);
    EXPECT_EQ(Unit->GetUserProfile(3), Ann);
    // The refused edit of number 4 must not have reached the unit's entry either.
    EXPECT_EQ(Unit->GetUserProfile(4).mPassword, Digest(""));
    EXPECT_EQ(Unit->GetUserProfile(0), cUserProfile("Admin", "", Digest("secret"), {true}, true));

    // A new interface side that knows only what the unit tells it, so the logins below test the
    // stored passwords.
    cPollLocked<cUIUserProfileManager> Users(mUnit, mMainView);
    Exchange();
    EXPECT_FALSE(Users->VerifyCredentialsAndSetCurrentUser("Admin", Digest("")));
    ASSERT_TRUE(Users->VerifyCredentialsAndSetCurrentUser("Ann", Digest("stage")));
    EXPECT_EQ(Users->currentUserProfile()->permissions(), QList<bool>{false});
    EXPECT_FALSE(Users->changeUserPassword(3, "stage", "other")) << "She is no administrator";
    // Returns nothing, so the refusal shows only in the unit's unchanged profile.
    Users->changeComment(3, "Boss");
    Exchange();
    EXPECT_EQ(Unit->GetUserProfile(3), Ann);
}

TEST_F(cUserProfilesTest, NamesThatLookTheSameAreTheSame)
{
    cPollLocked<cUserProfileManager> Unit(false);
    {
        cPollLocked<cUIUserProfileManager> Users(mUnit, mMainView);
        Exchange();
        ASSERT_TRUE(Users->VerifyCredentialsAndSetCurrentUser("Admin", Digest("")));
        EXPECT_TRUE(Users->changeUserName(3, "", QString::fromUtf8("Rene\u0301 ")));
        EXPECT_TRUE(Users->setUserActive(3, "", true));
        Exchange();
        EXPECT_EQ(Unit->GetUserProfile(3).mName, "Ren\u00e9");
        EXPECT_FALSE(Users->verifyNewUserName(2, QString::fromUtf8(" Ren\u00e9")));
        // Nothing is left of this name without its spaces, so it counts as empty.
        EXPECT_FALSE(Users->verifyNewUserName(2, " "));
    }

    // As another program may have given it.
    cUserProfile Kai = Unit->GetUserProfile(2);
    Kai.mName = "Kai ";
    Kai.mActive = true;
    {
        // Writes to the unit directly, past the tidying that the interface's side does, so "Kai "
        // keeps its space. The call needs the lock because it doesn't go through cPollLocked.
        const cPollLock Lock;
        Unit->SetUserProfile(Kai, 2);
    }
    cPollLocked<cUIUserProfileManager> Users(mUnit, mMainView);
    Exchange();
    for (const char *Name : {"Kai", "Kai ", "Rene\u0301", "Ren\u00e9"})
        EXPECT_TRUE(Users->VerifyCredentialsAndSetCurrentUser(QString::fromUtf8(Name), Digest(""))) << Name;
    // Upper and lower case remain different.
    EXPECT_FALSE(Users->VerifyCredentialsAndSetCurrentUser("kai", Digest("")));
}

TEST_F(cUserProfilesTest, AnEditThatTheUnitCouldNotSaveIsTakenBackAndTold)
{
    cPollLocked<cUserProfileManager> Unit(false);
    cPollLocked<cUIUserProfileManager> Users(mUnit, mMainView);
    Exchange();
    ASSERT_TRUE(Users->VerifyCredentialsAndSetCurrentUser("Admin", Digest("")));
    QStringList Refused;
    QObject::connect(&*Users, &cUIUserProfileManager::EditRefused, [&](const QString &Name) { Refused += Name; });

    // Saved before the disk is full, so this edit must not turn up among the refused ones.
    Users->changeComment(3, "Front of house");
    Exchange();
    ExpectErrorTrace("Could not open file");
    const cFullDisk Disk(5);
    // Both calls return true because the failure to save comes to light only in the exchange.
    EXPECT_TRUE(Users->changeUserPassword(3, "", "stage"));
    EXPECT_TRUE(Users->changeUserPassword(0, "", "secret"));
    Exchange();
    EXPECT_EQ(Refused, QStringList({"User 4", "Admin"}));
    // The administrator's new password was taken back as well, so the empty one is valid again.
    EXPECT_TRUE(Users->VerifyCredentialsAndSetCurrentUser("Admin", Digest("")));
}

} // namespace
