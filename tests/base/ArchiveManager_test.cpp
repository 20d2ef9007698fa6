/*
 * Packs and unpacks archives in a temporary folder and lets the system's tar do the opposite step,
 * so that the manager isn't checked just against itself. The later tests feed it archives that
 * reach outside the target, are damaged or meet a full disk. There it has to return false, leave
 * the target as it was and write an error trace, which a test announces with ExpectErrorTrace
 * before the call.
 */
#include "ErrorTraces.h"
#include "FullDisk.h"

#include "base/ArchiveManager.h"

#include <gmock/gmock.h>
#include <QDirIterator>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>

#include <sys/stat.h>

#include <clocale>
#include <map>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using tContent = std::map<std::string, std::string>;

void Write(const QString &Path, const QByteArray &Bytes)
{
    QDir().mkpath(QFileInfo(Path).path());
    QFile File(Path);
    // ASSERT_TRUE leaves this function alone; the test that called it goes on.
    ASSERT_TRUE(File.open(QIODevice::WriteOnly));
    File.write(Bytes);
}

QByteArray Read(const QString &Path)
{
    QFile File(Path);
    // Gives a text instead of an error, so that a comparison fails and shows the reason.
    return File.open(QIODevice::ReadOnly) ? File.readAll() : "missing";
}

/// Every file below the folder, also hidden ones.
tContent ContentOf(const QString &Folder)
{
    tContent Content;
    QDirIterator Files(Folder, QDir::Files | QDir::Hidden | QDir::System, QDirIterator::Subdirectories);
    while (Files.hasNext()) {
        const QString Path = Files.next();
        Content[QDir(Folder).relativeFilePath(Path).toStdString()] = Read(Path).toStdString();
    }
    return Content;
}

class Archives : public testing::Test {
protected:
    QString At(const QString &Path) const { return mFolder.filePath(Path); }

    /// Runs tar in the test's folder; gives what it prints.
    QStringList Tar(const QStringList &Arguments) const
    {
        QProcess Tar;
        Tar.setWorkingDirectory(mFolder.path());
        Tar.start("tar", Arguments);
        Tar.waitForFinished();
        EXPECT_EQ(Tar.exitCode(), 0) << Tar.readAllStandardError().toStdString();
        return QString::fromUtf8(Tar.readAllStandardOutput()).split('\n', Qt::SkipEmptyParts);
    }

    /// Of a size that no block of the archive has.
    const QByteArray mLarge = QByteArray("0123456789 abc").repeated(10000);
    // Each test has a fixture of its own and with it an empty folder, which is deleted at the end.
    const QTemporaryDir mFolder;
};

} // namespace

TEST_F(Archives, OpenWithTar)
{
    Write(At("Logs/a.log"), mLarge);
    Write(At("Logs/Old/b.log"), "b");
    Write(At("Logs/.hidden"), "h");
    QDir().mkpath(At("Logs/Empty"));

    struct {
        cArchiveManager::eCompressionType mCompression;
        QString mTarget;
        // A full suffix stays as it is, a missing one is added, and another one is replaced:
        // export.cfg becomes export.tar.gz. The folder called My.tar must not be taken for a
        // suffix.
        QString mWritten;
    } const Cases[] = {{cArchiveManager::eNoCompression, "My.tar/export.tar", "My.tar/export.tar"},
                       {cArchiveManager::eBzip2, "export", "export.tar.bz2"},
                       {cArchiveManager::eGzip, "Out/export.cfg", "Out/export.tar.gz"}};
    for (const auto &[Compression, Target, Written] : Cases) {
        SCOPED_TRACE(Written.toStdString());
        EXPECT_TRUE(cArchiveManager::ArchiveDirectory(At("Logs"), At(Target), Compression));
        QDir().mkpath(At("Tar/" + Written));
        Tar({"-xf", Written, "-C", "Tar/" + Written});
        // ContentOf would list a hidden file too, so its absence here shows that .hidden isn't
        // packed.
        EXPECT_EQ(ContentOf(At("Tar/" + Written)),
                  (tContent{{"Logs/a.log", mLarge.toStdString()}, {"Logs/Old/b.log", "b"}}));
        // Needs a check of its own, since ContentOf knows files but no empty folders.
        EXPECT_TRUE(QFileInfo(At("Tar/" + Written + "/Logs/Empty")).isDir());
        EXPECT_EQ(cArchiveManager::GetFileList(At(Written)).size(), 4);
    }

    // Without a target, the archive lies beside the file, and the entry in it has no folder.
    EXPECT_TRUE(cArchiveManager::ArchiveFile(At("Logs/a.log"), cArchiveManager::eGzip));
    EXPECT_THAT(Tar({"-tf", "Logs/a.tar.gz"}), ElementsAre("a.log"));
}

TEST_F(Archives, OfTarExtractHere)
{
    Write(At("archive/a"), mLarge);
    Write(At("archive/Read only/b"), "b");
    // The file b has to be put into a folder that the archive describes as read-only. If that
    // permission were set before b is written, writing it would fail for an ordinary user.
    QFile::setPermissions(At("archive/Read only"), QFile::ReadOwner | QFile::ExeOwner);
    for (const char *Compression : {"--no-auto-compress", "--gzip", "--bzip2"}) {
        SCOPED_TRACE(Compression);
        // The name is the same for all three, so the compression must be found from the content
        // and not from the suffix.
        Tar({Compression, "-cf", "archive.cfg", "archive"});
        const QString Target = At(QString("New/") + Compression);
        // Extracting merges: a is replaced by the one in the archive, and c, which the archive
        // lacks, stays.
        Write(Target + "/archive/a", "older");
        Write(Target + "/archive/c", "c");
        EXPECT_TRUE(cArchiveManager::Extract(At("archive.cfg"), Target));
        EXPECT_EQ(ContentOf(Target),
                  (tContent{{"archive/a", mLarge.toStdString()}, {"archive/Read only/b", "b"}, {"archive/c", "c"}}));
    }
    // An archive without entries is sound and extracts to nothing, which isn't a failure.
    Tar({"-cf", "empty.tar", "-T", "/dev/null"});
    EXPECT_TRUE(cArchiveManager::Extract(At("empty.tar"), At("Nothing")));
    EXPECT_THAT(ContentOf(At("Nothing")), IsEmpty());
    // Without the right to write in it, the folder's content could not be deleted with the
    // temporary folder.
    QFile::setPermissions(At("archive/Read only"), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

TEST_F(Archives, HaveRoomForEveryName)
{
    // The letter takes two bytes in UTF-8, so the name has 254, and one more letter would exceed
    // the 255 that Linux file systems usually allow. It is also longer than the 100 bytes for a
    // name in a plain tar header.
    const QString Longest = QString("Ж").repeated(127);
    Write(At("Logs/" + Longest), "a");
    for (const auto Compression : {cArchiveManager::eNoCompression, cArchiveManager::eGzip}) {
        const QString Archive = At("export." + cArchiveManager::GetCompleteSuffix(Compression));
        EXPECT_TRUE(cArchiveManager::ArchiveDirectory(At("Logs"), Archive, Compression));
        EXPECT_TRUE(cArchiveManager::Extract(Archive, At("Target")));
        EXPECT_EQ(ContentOf(At("Target")), (tContent{{"Logs/" + Longest.toStdString(), "a"}}));
    }
}

TEST_F(Archives, KeepNamesThatTheComputersLanguageCannotSpell)
{
    Write(At("Logs/Зал"), "a");
    EXPECT_TRUE(cArchiveManager::ArchiveDirectory(At("Logs"), At("export.tar.gz"), cArchiveManager::eGzip));
    // Copied into a string because the next call of setlocale may overwrite the text that it
    // points to.
    const std::string Letters = std::setlocale(LC_CTYPE, nullptr);
    std::setlocale(LC_CTYPE, "C");
    EXPECT_TRUE(cArchiveManager::Extract(At("export.tar.gz"), At("Target")));
    // Set back before the check, as the locale belongs to the whole process and would affect later
    // tests.
    std::setlocale(LC_CTYPE, Letters.c_str());
    EXPECT_EQ(ContentOf(At("Target")), (tContent{{"Logs/Зал", "a"}}));
}

TEST_F(Archives, CannotWriteOutsideTheFolder)
{
    Write(At("secret"), "secret");
    Write(At("x"), "x");
    QFile::link(mFolder.path(), At("link"));
    // With two names for one file, tar packs x as a file and y as a hard link to it.
    ASSERT_EQ(::link(QFile::encodeName(At("x")), QFile::encodeName(At("y"))), 0);
    ASSERT_EQ(mkfifo(QFile::encodeName(At("pipe")), 0600), 0);

    // The transforms rename x on its way into the archive. A line break separates their parts
    // where the path of the folder is inserted. The flags RSh confine the change to the targets of
    // hard links. In the third case the link comes before x, so that it would already be there
    // when x is written through it.
    struct {
        const char *mName;
        QStringList mArguments;
    } const Cases[] = {
        {"climbing out", {"--transform", "s,^x$,good/../../secret,", "x"}},
        {"a place of its own", {"--transform", "s\n^x$\n" + At("secret") + "\n", "x"}},
        {"through a link that the archive brings", {"--transform", "s,^x$,link/secret,", "link", "x"}},
        {"a hard link to a file outside", {"--transform", "s\n^x$\n" + At("secret") + "\nRSh", "x", "y"}},
        {"a hard link that climbs out", {"--transform", "s,^x$,../secret,RSh", "x", "y"}},
        {"a link", {"link"}},
        {"a pipe", {"pipe"}},
    };
    ExpectErrorTrace("Fatal error: could not extract ");
    ExpectErrorTrace("has more than files and folders");
    for (const auto &[Name, Arguments] : Cases) {
        SCOPED_TRACE(Name);
        // P keeps leading slashes and climbing names, which tar would otherwise strip. The
        // harmless entry comes first, so the empty target shows that nothing is kept from an
        // archive that is refused later on.
        Tar(QStringList{"-cPf", "evil.tar", "secret"} + Arguments);
        EXPECT_FALSE(cArchiveManager::Extract(At("evil.tar"), At("Target")));
        EXPECT_THAT(ContentOf(At("Target")), IsEmpty());
        EXPECT_EQ(Read(At("secret")), "secret");
    }
}

TEST_F(Archives, ThatAreDamagedChangeNothing)
{
    Write(At("archive/a"), mLarge);
    Write(At("archive/b"), "b");
    Write(At("Target/archive/a"), "older");
    ExpectErrorTrace("");
    // The same bytes on every run: in a few archives a bit can turn without changing what they hold.
    const auto Pack = [this](const char *Compression) {
        Tar({Compression, "--mtime=@0", "--sort=name", "--owner=0", "--group=0", "--numeric-owner", "--mode=755", "-cf",
             "sound.cfg", "archive"});
        return Read(At("sound.cfg"));
    };
    for (const char *Compression : {"--gzip", "--bzip2"}) {
        SCOPED_TRACE(Compression);
        const QByteArray Sound = Pack(Compression);
        // Starts with a file of no bytes at all, which must be refused although an archive without
        // entries is accepted. Steps of 23 bytes keep the number of runs low.
        for (int i = 0; i < Sound.size(); i += 23) {
            Write(At("archive.cfg"), Sound.left(i));
            EXPECT_FALSE(cArchiveManager::Extract(At("archive.cfg"), At("Target"))) << "cut at " << i;
        }
    }

    const QByteArray Sound = Pack("--gzip");
    // Before its content, a gzip file has little more than a date.
    for (int i = 10; i < Sound.size(); i += 23) {
        // A fresh copy each time, so that exactly one bit is wrong.
        QByteArray Damaged = Sound;
        Damaged[i] = char(Damaged[i] ^ 4);
        Write(At("archive.cfg"), Damaged);
        EXPECT_FALSE(cArchiveManager::Extract(At("archive.cfg"), At("Target"))) << "wrong at " << i;
    }
    // One check covers all the attempts, as none may change the target. Comparing inside
    // EXPECT_TRUE keeps a failure from printing the 140000 bytes of the large file.
    EXPECT_TRUE(ContentOf(At("Target")) == (tContent{{"archive/a", "older"}}));
}

TEST_F(Archives, AreAllOrNothingOnAFullDisk)
{
    Write(At("archive/a"), mLarge);
    Write(At("Target/archive/a"), "older");
    // Uncompressed on purpose: the repeated text would shrink to far less than the limit below,
    // and the disk would not fill up.
    ASSERT_TRUE(cArchiveManager::ArchiveDirectory(At("archive"), At("archive.tar"), cArchiveManager::eNoCompression));
    const QByteArray Sound = Read(At("archive.tar"));

    ExpectErrorTrace("Could not write archive ");
    ExpectErrorTrace("Fatal error");
    {
        // Half of the file's 140000 bytes, so writing stops in the middle, in the archive as well
        // as in the extracted file. The limit ends with the scope.
        const cFullDisk FullDisk(mLarge.size() / 2);
        EXPECT_FALSE(
            cArchiveManager::ArchiveDirectory(At("archive"), At("archive.tar"), cArchiveManager::eNoCompression));
        EXPECT_FALSE(cArchiveManager::Extract(At("archive.tar"), At("Target")));
    }
    // Packing wrote to the same path as the sound archive, which has to survive until a new one is
    // complete.
    EXPECT_TRUE(Read(At("archive.tar")) == Sound);
    EXPECT_TRUE(ContentOf(At("Target")) == (tContent{{"archive/a", "older"}}));
}

TEST_F(Archives, TellWhatTheyLack)
{
    Write(At("a"), "a");
    ExpectErrorTrace("Could not open file " + At("missing").toStdString());
    // A file that can't be read makes the result false, but the others are still packed.
    EXPECT_FALSE(cArchiveManager::Archive({At("missing"), At("a")}, {"missing", "a"}, At("some.tar"),
                                          cArchiveManager::eNoCompression));
    EXPECT_THAT(Tar({"-tf", "some.tar"}), ElementsAre("a"));

    ExpectErrorTrace("InputFilePathList count 2 does not match ArchiveFilePathList count 1");
    // Lists of different lengths leave open which name belongs to which file, so not even an empty
    // archive is made.
    EXPECT_FALSE(cArchiveManager::Archive({At("a"), At("a")}, {"a"}, At("none.tar"), cArchiveManager::eNoCompression));
    EXPECT_FALSE(QFileInfo::exists(At("none.tar")));

    ExpectErrorTrace("Input directory " + At("missing").toStdString() + " does not exist");
    EXPECT_FALSE(cArchiveManager::ArchiveDirectory(At("missing"), At("none"), cArchiveManager::eNoCompression));
    ExpectErrorTrace("Could not open tar file " + At("none.tar").toStdString());
    // The refused call above has left no such archive, so there is nothing to open.
    EXPECT_FALSE(cArchiveManager::Extract(At("none.tar"), At("Target")));
}
