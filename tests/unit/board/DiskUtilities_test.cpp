/*
 * Works on real files in a temporary folder and checks what is left after a folder was removed or
 * a file replaced.
 */
#include "FullDisk.h"

#include "unit/board/DiskUtilities.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

namespace {

class cDiskUtilitiesTest : public testing::Test {
protected:
    QString Path(const char *Name) const { return mFolder.filePath(Name); }

    QTemporaryDir mFolder;
};

TEST_F(cDiskUtilitiesTest, RemovesAFolderButNotWhatItsLinksPointTo)
{
    for (const char *Name : {"other/kept", "a/b/c/.hidden", "a/b/c/nested/file", "a/b/c/file"})
        ASSERT_TRUE(ReplaceFile(Path(Name), "content"));
    // The removal has to delete the link itself and not go through it, or the kept file would be
    // lost.
    ASSERT_TRUE(QFile::link(Path("other"), Path("a/b/c/link")));
    RecursivelyRemoveDirectory(Path("a/b/c"));
    EXPECT_FALSE(QFile::exists(Path("a"))) << "empty parents go, too";
    EXPECT_TRUE(QFile::exists(Path("other/kept")));
    RecursivelyRemoveDirectory(Path("missing"));
}

TEST_F(cDiskUtilitiesTest, AFileIsReplacedWholeOrNotAtAll)
{
    ASSERT_TRUE(ReplaceFile(Path("file"), "old"));
    {
        // 2000 bytes do not fit on a disk limited to 1000. The limit ends with this block, before
        // the file is read back.
        cFullDisk FullDisk(1000);
        EXPECT_FALSE(ReplaceFile(Path("file"), QByteArray(2000, 'x')));
    }
    QFile File(Path("file"));
    ASSERT_TRUE(File.open(QIODevice::ReadOnly));
    EXPECT_EQ(File.readAll(), "old");
    EXPECT_GT(DetermineFreeDiskSpace(mFolder.path()), 0);
}

} // namespace
