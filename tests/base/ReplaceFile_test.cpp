/*
 * Checks that a file is replaced as a whole or not at all. New content goes to a temporary file in
 * the same folder, which takes the place of the old one when Replace succeeds; ReplaceFile does
 * this in one call, cReplacementFile in the steps Create, write and Replace. cFullDisk and
 * cFailingDisk make single steps fail for as long as they live, and the tests then look at the old
 * content, the error text and the files left in the folder.
 */
#include "FailingDisk.h"
#include "FullDisk.h"

#include "base/FileLocations.h"
#include "base/ReplaceFile.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QTemporaryDir>

namespace {

// Qt reports the rights of the owner a second time as those of the current user, so a comparison
// needs both pairs.
constexpr auto PRIVATE = QFile::ReadOwner | QFile::WriteOwner | QFile::ReadUser | QFile::WriteUser;

class cReplaceFileTest : public testing::Test {
protected:
    cReplaceFileTest()
    {
        // Also puts the folders of the program itself, such as that of the user profiles, inside
        // the temporary folder.
        cFileLocations::SetRoot(mFolder.path());
        EXPECT_TRUE(ReplaceFile(mPath, "old"));
    }

    std::string Read() const
    {
        QFile File(mPath);
        return File.open(QIODevice::ReadOnly) ? File.readAll().toStdString() : "missing";
    }

    const QTemporaryDir mFolder;
    const QString mPath = mFolder.filePath("Hall 1.2.cfg");
};

TEST_F(cReplaceFileTest, WhateverFailsTheOldFileStaysAndNothingElse)
{
    // RLIM_INFINITY sets no limit, so that mFailure alone decides. In the first case it is the
    // other way round: 2000 bytes don't fit into 1000.
    struct {
        const char *mWhat;
        rlim_t mRoom;
        cFailingDisk::eFailure mFailure;
        const char *mReason;
    } const Cases[] = {{"a disk that fills up", 1000, cFailingDisk::eNone, "File too large"},
                       {"a full disk", RLIM_INFINITY, cFailingDisk::eWrite, "No space left on device"},
                       {"nothing reaches the disk", RLIM_INFINITY, cFailingDisk::eFlush, "Input/output error"},
                       {"the old file can't be replaced", RLIM_INFINITY, cFailingDisk::eReplace, "Input/output error"}};
    for (const auto &Case : Cases) {
        SCOPED_TRACE(Case.mWhat);
        const cFullDisk Full(Case.mRoom);
        const cFailingDisk Failing(Case.mFailure);
        EXPECT_FALSE(ReplaceFile(mPath, QByteArray(2000, 'x')));

        cReplacementFile File(mPath);
        ASSERT_TRUE(File.Create());
        File.write(QByteArray(2000, 'x'));
        // An error is not forgotten when there is room again.
        File.write("x");
        EXPECT_FALSE(File.Replace());
        EXPECT_THAT(File.ErrorText().toStdString(), testing::HasSubstr(Case.mReason));
        EXPECT_EQ(Read(), "old");
        // File still exists here, so it is the failed Replace that must have removed the temporary
        // file, not the destructor.
        EXPECT_EQ(QDir(mFolder.path()).entryList(QDir::Files | QDir::Hidden).size(), 1);
    }
    // The function writes a byte and then returns false: its result counts, even if writing went
    // well.
    EXPECT_FALSE(ReplaceFile(mPath, [](QIODevice &File) { return File.putChar('x') && false; }));
    EXPECT_TRUE(ReplaceFile(mPath, "new"));
    EXPECT_EQ(Read(), "new");
}

TEST_F(cReplaceFileTest, ALongFileDoesNotWaitForTheDiskOnlyAtItsEnd)
{
    cReplacementFile File(mPath);
    ASSERT_TRUE(File.Create());
    {
        const cFailingDisk Failing(cFailingDisk::eFlush);
        EXPECT_EQ(File.write("x"), 1);
        // 2 MiB are enough to make write flush on its way, so the failure shows here and not first
        // in Replace. It is remembered although the disk works again by then.
        EXPECT_EQ(File.write(QByteArray(2 << 20, 'x')), -1);
    }
    EXPECT_FALSE(File.Replace());
    EXPECT_EQ(Read(), "old");
}

TEST_F(cReplaceFileTest, WhatAPowerCutHasLeftGoesWithTheNextFile)
{
    const auto Names = [&] { return QDir(mFolder.path()).entryList(QDir::Files | QDir::Hidden); };
    cReplacementFile Unfinished(mPath);
    ASSERT_TRUE(Unfinished.Create());
    // The copy looks like a temporary file that nobody works on any more. Replacing another file
    // must remove it, but not the one that Unfinished still holds.
    const QString Copy = Unfinished.fileName().replace("cfg", "old");
    ASSERT_TRUE(Unfinished.write("half") == 4 && QFile::copy(Unfinished.fileName(), Copy));
    EXPECT_EQ(Names().size(), 3);

    EXPECT_TRUE(ReplaceFile(mFolder.filePath("Bar.cfg"), "new"));
    EXPECT_FALSE(QFile::exists(Copy));
    EXPECT_TRUE(Unfinished.Replace());
    EXPECT_EQ(Read(), "half");
    EXPECT_THAT(Names(), testing::ElementsAre("Bar.cfg", "Hall 1.2.cfg"));
}

TEST_F(cReplaceFileTest, KeepsWhoMayReadAFileButOthersOutOfTheProgramsOwn)
{
    const auto Shared = PRIVATE | QFile::ReadGroup | QFile::ReadOther;
    QFile::setPermissions(mPath, Shared);
    ASSERT_TRUE(QFile::link(mPath, mFolder.filePath("link")));
    // Through a link the file it points to is replaced, and that file keeps its permissions.
    EXPECT_TRUE(ReplaceFile(mFolder.filePath("link"), "new"));
    EXPECT_EQ(Read(), "new");
    EXPECT_EQ(QFile::permissions(mPath), Shared);

    const QString Profile = cFileLocations::UserProfilesDirectory() + "Admin.prof";
    for (const auto Waiting : {cReplacementFile::eWaitForDisk, cReplacementFile::eDontWait}) {
        EXPECT_TRUE(ReplaceFile(Profile, "secret", Waiting));
        EXPECT_EQ(QFile::permissions(Profile), PRIVATE);
        // Opens the profile to others, so that the second round has to take rights away from an
        // existing file and not just create a private one.
        QFile::setPermissions(Profile, Shared);
    }

    cReplacementFile Folder(mFolder.path());
    EXPECT_FALSE(Folder.Create());
    EXPECT_THAT(Folder.ErrorText().toStdString(), testing::HasSubstr(" " + mFolder.path().toStdString() + ": "));
    // Replacing a device would put a plain file in its place, so it is refused.
    EXPECT_FALSE(ReplaceFile("/dev/null", "a device"));
}

TEST_F(cReplaceFileTest, ANameIsCompleteOnlyWithItsOwnSuffix)
{
    // What follows the last dot isn't always a suffix: ".2" belongs to the name, so "cfg" is still
    // added.
    EXPECT_EQ(CompleteFileName("/a/Hall 1.2", "cfg"), "/a/Hall 1.2.cfg");
    EXPECT_EQ(CompleteFileName("/a/Hall 1.2.cfg", "cfg"), "/a/Hall 1.2.cfg");
    EXPECT_EQ(CompleteFileName("/a/Hall", ""), "/a/Hall");
}

} // namespace
