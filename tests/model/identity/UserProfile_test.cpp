/*
 * Pins down the digests and bytes that profiles share with stored data and other programs, so a
 * failure here means that existing passwords or peers would no longer match. The digest tests
 * compare passwords with fixed numbers. The profile tests pack profiles through DataOf or build
 * raw messages with MessageOf and read them back, which covers the layout, the cutting of long
 * texts and the fall back to a default profile.
 */
#include "ErrorTraces.h"

#include "model/identity/UserProfile.h"
#include "zunet/objects/ZuNetMessage.h"

#include <gtest/gtest.h>

namespace {

TEST(PasswordDigest, StaysWhatStoredProfilesAndOtherProgramsHold)
{
    const struct {
        const char *mPassword;
        ULONG mDigest;
    } CASES[] = {
        {"", 0x1C408E9A},
        {"                ", 0x1C408E9A},
        {"secret", 0x29B02050},
        {"secret   ", 0x29B02050},
        {"Zem!", 0x6B98CF10},
        {"0123456789abcdef", 0x9B6052C2},
        {"0123456789abcdefghi", 0x9B6052C2},
        {"\u00E9t\u00E9", 0x5F8E61DE},
        {"\u0100x", 0xE0F1BDE3},
        {"\u20ACx", 0xE0F1BDE3},
    };
    for (const auto &[Password, Digest] : CASES)
        EXPECT_EQ(cEncryption::EncryptPassword(QString(Password)), Digest) << Password;
    EXPECT_EQ(cEncryption::GetBlankPassword(), 0x1C408E9Au);
}

TEST(PasswordDigest, ScramblesWithoutLosingAnything)
{
    for (const UWORD Word : {0, 1, 0x2020, 0x7A61, 0xFFFF}) {
        const ULONG Residues = cEncryption::Encryption({{Word, UWORD(Word ^ 0x55), 0}});
        EXPECT_EQ(cEncryption::Disentangle(cEncryption::Entangle(Residues)), Residues);
    }
}

std::vector<UBYTE> DataOf(const cUserProfile &Profile)
{
    cZuNetMessage Message;
    cUserProfile::PackZuNetMessage(Profile, Message);
    return {Message.mData.get(), Message.mData.get() + Message.mLength};
}

cZuNetMessage MessageOf(const std::vector<UBYTE> &Bytes)
{
    cZuNetMessage Message(UWORD(Bytes.size()));
    std::copy(Bytes.begin(), Bytes.end(), Message.mData.get());
    return Message;
}

TEST(UserProfile, TravelsWithTextsAsLongAsTheyAre)
{
    const cUserProfile Ann("Ann", "FOH", 0x01020304, {}, true);
    // Version 1, the name with its zero, the digest with its high byte first, a flag, the comment
    // with its zero, two bytes 0xFF, and the permission, which is 0 because Ann was given none.
    const std::vector<UBYTE> Bytes = {1, 'A', 'n', 'n', 0, 1, 2, 3, 4, 1, 'F', 'O', 'H', 0, 0xFF, 0xFF, 0};
    EXPECT_EQ(DataOf(Ann), Bytes);
    cUserProfile Read;
    EXPECT_TRUE(Read.UnpackZuNetMessage(MessageOf(Bytes)));
    EXPECT_TRUE(Read == Ann);

    EXPECT_EQ(DataOf(cUserProfile()), std::vector<UBYTE>({1, 0, 0x1C, 0x40, 0x8E, 0x9A, 0, 0, 0xFF, 0xFF, 1}));
    cUserProfile Admin = Ann;
    Admin.CreateAdminProfile();
    EXPECT_EQ(DataOf(Admin),
              std::vector<UBYTE>({1, 'A', 'd', 'm', 'i', 'n', 0, 0x1C, 0x40, 0x8E, 0x9A, 1, 0, 0xFF, 0xFF, 1}));
}

TEST(UserProfile, CutsLongTexts)
{
    // The last letter takes two bytes in UTF-8 and would be bytes 16 and 17 of a name that holds
    // 16, so it is left out whole instead of being split.
    const cUserProfile Long("123456789012345\u00E9", QString(200, 'c'), 0, {true}, true);
    EXPECT_EQ(Long.mName, "123456789012345");
    EXPECT_EQ(Long.mComment, std::string(154, 'c'));

    // One that a peer has sent.
    std::vector<UBYTE> Bytes(20, 'n');
    Bytes.front() = 1;
    // The name has 19 letters, of which 16 are kept, but reading goes on behind its zero, so the
    // comment and the 7 are still found.
    Bytes.insert(Bytes.end(), {0, 1, 2, 3, 4, 1, 'c', 0, 0, 7, 1});
    cUserProfile Read;
    EXPECT_TRUE(Read.UnpackZuNetMessage(MessageOf(Bytes)));
    EXPECT_EQ(Read.mName, std::string(16, 'n'));
    EXPECT_EQ(Read.mComment, "c");
    EXPECT_EQ(Read.mSpare, 7);
}

TEST(UserProfile, IsTheDefaultOneWhenItCantBeRead)
{
    std::vector<UBYTE> Bytes = DataOf(cUserProfile("Ann", "", 1, {}, true));
    cUserProfile Read = cUserProfile("Bob", "", 1, {}, true);
    EXPECT_FALSE(Read.UnpackZuNetMessage(MessageOf({Bytes.begin(), Bytes.end() - 1})));
    EXPECT_TRUE(Read == cUserProfile());

    Bytes.front() = 2;
    // Gives Read values that differ from the default ones again; otherwise the comparison after
    // the refusal would prove nothing.
    Read.CreateAdminProfile();
    ExpectErrorTrace("Version mismatch 2");
    EXPECT_FALSE(Read.UnpackZuNetMessage(MessageOf(Bytes)));
    EXPECT_TRUE(Read == cUserProfile());
}

TEST(UserProfile, HasOnlyPermissionsThatThereAre)
{
    cUserProfile Profile;
    EXPECT_TRUE(Profile.HasPermission(cUserProfile::CONFIG_PERMISSION));
    Profile.SetPermission(false, cUserProfile::CONFIG_PERMISSION);
    EXPECT_FALSE(Profile.HasPermission(cUserProfile::CONFIG_PERMISSION));
    ExpectErrorTrace("Unknown permission 1");
    Profile.SetPermission(true, cUserProfile::NUMBER_OF_PERMISSIONS);
    EXPECT_FALSE(Profile.HasPermission(cUserProfile::NUMBER_OF_PERMISSIONS));
}

} // namespace
