/*
 * Stores, recalls, exports and imports library entries with real files in the user's library
 * folder. Storing and recalling go through the unit and last until Finish returns, whereas the
 * work on archives is done when the call returns. Failures reach the user as dialogs, which the
 * fixture collects, so a test checks both the texts and the bytes left on disk.
 */
#include "FullDisk.h"
#include "ToolsTest.h"

#include "app/tools/LibraryManager.h"

#include <QProcess>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

using namespace nLibraryEntryType;
using nLibraryArchive::ReadFile;
using nLibraryArchive::WriteFile;

/// Of a gate: one object with one byte.
const QByteArray ENTRY("\7\1\1\1\0\1A", 7);

// The manager holds on to the context it is given. A test that connects anew has to hand over the
// new one before it stores or recalls.
class cLibraryManagerTest : public cToolsTest {
protected:
    cLibraryManagerTest()
    {
        mManager.SetContext(&Context());
        QObject::connect(&mMainView, &cMainView::ShowDialog, &mManager,
                         [this](const QString &Text) { mDialogs.push_back(Text.toStdString()); });
    }

    void Finish()
    {
        while (mManager.busy())
            Run();
    }
    // Hands over the texts and leaves the list empty, so each check sees what has come since the
    // last one.
    std::vector<std::string> Dialogs() { return std::exchange(mDialogs, {}); }
    static QString File(const QString &Name) { return cFileLocations::UserLibraryPath() + Name + ".lbf"; }
    static std::vector<std::string> Names(const QList<QObject *> &Entries)
    {
        std::vector<std::string> Names;
        // The cast is unchecked: the lists must hold nothing but cLibraryEntry objects.
        for (const QObject *Entry : Entries)
            Names.push_back(static_cast<const cLibraryEntry *>(Entry)->File().toStdString());
        return Names;
    }
    void Import(const QString &Archive)
    {
        // A refused archive ends the import here; its dialog is already among the collected ones.
        if (!mManager.setImportArchive(QUrl::fromLocalFile(Archive)))
            return;
        mManager.selectAllArchiveLibraries();
        mManager.importArchiveLibraries();
    }
    void ExportAll()
    {
        // Tests write entries straight to disk, and the lists learn of them by this update.
        // Without it the selection would miss them.
        mManager.updateAll();
        mManager.selectAllUserLibraries();
        // The target has no suffix of its own: ".v2" belongs to the name, and ".lba" is added to
        // it, which gives mArchive.
        mManager.exportUserLibraries(QUrl::fromLocalFile(mFolder.filePath("All.v2")));
    }

    const QString mArchive = mFolder.filePath("All.v2.lba");
    std::vector<std::string> mDialogs;
    // Declared after mDialogs and so destroyed before it. The connection ends with the manager, so
    // no dialog is added to a list that is gone.
    cLibraryManager mManager{mMainView};
};

TEST_F(cLibraryManagerTest, AZoneOfALargeUnitIsRecalledOnBothHalvesOfAPairOfASmallOne)
{
    Connect(nZemUnitType::ZEM_64_VARROW, 64);
    mManager.SetContext(&Context());
    FirstGain(Zone(3).bandDriverInterface()).setNetworkValue(0x8600);
    // 60 is more than the 16 channels of the unit that the entry is recalled on later. The recall
    // has to cope with it without a dialog.
    Zone(3).ambientCompensatorBackend()->ambientPointIndexDriver->setValue(60);
    Zone(3).limiterBackend()->thresholdDriver->setNetworkValue(0x7800);
    Run();
    // The first number picks an input and the second a zone; -1 leaves a place out.
    mManager.storeLibraryEntry(-1, 3, -1, false, LIBRARY_ENTRY_ZONE, "Warm");
    Finish();
    const QByteArray Warm = *ReadFile(File("Zone/Warm"));
    EXPECT_EQ(Warm.left(2), "\1\1");
    EXPECT_GE(Warm[2], 8) << "the blocks of the first version";

    Connect();
    mManager.SetContext(&Context());
    // An empty answer means that the recall has begun. Nothing runs before the next call, so that
    // one meets a manager still at work and is refused, which leaves zone 3 alone.
    EXPECT_EQ(mManager.recallLibraryEntry(-1, 0, -1, false, LIBRARY_ENTRY_ZONE, "Warm", true), "");
    EXPECT_THAT(mManager.recallLibraryEntry(-1, 2, -1, false, LIBRARY_ENTRY_ZONE, "Warm", true).toStdString(),
                HasSubstr("still ongoing"));
    Finish();
    EXPECT_EQ(FirstGain(Zone(0).bandDriverInterface()).networkValue(), 0x8600);
    EXPECT_EQ(Zone(0).limiterBackend()->thresholdDriver->networkValue(), 0x7800);
    EXPECT_EQ(StoreOf("Limiter, Zone 02"), StoreOf("Limiter, Zone 01"));
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cLibraryManagerTest, EachWayOfACrossoverGetsItsOwnSettings)
{
    Zone(2).crossover()->Frequency(0)->setNetworkValue(40000);
    // Just the second way gets a delay. If the ways were mixed up, or both got the same settings,
    // the 0 and 96 checked at the end would not come out.
    Zone(2).crossover()->Way(1).mDelay.valueDriver->setNetworkValue(96);
    Zone(0).crossover()->Frequency(0);
    Run();
    mManager.storeLibraryEntry(-1, 2, -1, false, LIBRARY_ENTRY_XOVER_2WAY, "Top");
    Finish();
    EXPECT_EQ(mManager.recallLibraryEntry(-1, 0, -1, false, LIBRARY_ENTRY_XOVER_2WAY, "Top", true), "");
    Finish();
    EXPECT_EQ(Zone(0).crossover()->Frequency(0)->networkValue(), 40000);
    EXPECT_EQ(Zone(0).crossover()->Way(0).mDelay.valueDriver->networkValue(), 0);
    EXPECT_EQ(Zone(0).crossover()->Way(1).mDelay.valueDriver->networkValue(), 96);
}

TEST_F(cLibraryManagerTest, NamesAndFilesThatCannotBeUsedAreRefused)
{
    // The first has another version than ENTRY, the second lacks its last byte, the third begins
    // with a type that isn't accepted, the fourth has no objects and the last is empty.
    const std::pair<QByteArray, const char *> FILES[] = {
        {QByteArray("\7\2\0", 3), "Library file version is not supported"},
        {ENTRY.chopped(1), "Error while reading library file"},
        {"\377" + ENTRY.mid(1), "Error while reading library file"},
        {QByteArray("\7\1\0", 3), "Error while reading library file"},
        {{}, "Error while reading library file"},
    };
    for (const auto &[Bytes, Refusal] : FILES) {
        WriteFile(File("Gate/Warm"), Bytes);
        // The refusal is the return value itself, so there is nothing to wait for.
        EXPECT_EQ(mManager.recallLibraryEntry(0, -1, -1, false, LIBRARY_ENTRY_GATE, "Warm", true), Refusal);
    }
    EXPECT_EQ(mManager.recallLibraryEntry(0, -1, -1, false, LIBRARY_ENTRY_GATE, "Cold", true), "Unable to locate file");

    // The lists don't have it yet, as when another program has stored it.
    const std::pair<const char *, const char *> NAMES[] = {
        {"wARM", "Name already in use"},
        {"a:b", "Invalid file name"},
        {"a\tb", "Invalid file name"},
        {"   ", " "},
        {"Warm 2", ""},
    };
    // Warm still lies on disk from the loop above, and names are compared without regard to
    // capitals. Empty text accepts a name; the single blank refuses one without giving a reason to
    // read.
    for (const auto &[Name, Refusal] : NAMES)
        EXPECT_EQ(mManager.newNameValid(LIBRARY_ENTRY_GATE, Name), Refusal) << Name;
}

TEST_F(cLibraryManagerTest, AnOverwriteThatFailsLeavesTheOldEntry)
{
    WriteFile(File("Input/Mic"), ENTRY);
    // Runs three times, and each time something else stops it: the disk, the loss of the context
    // and the end of the unit. Each attempt adds one dialog, in this order.
    const auto Overwrite = [&] { mManager.storeLibraryEntry(0, -1, -1, false, LIBRARY_ENTRY_INPUT, "Mic"); };
    {
        // The limit of 20 bytes is too small for what an input's settings need. It ends with the
        // scope, so the later attempts fail for their own reasons.
        const cFullDisk Disk(20);
        ExpectErrorTrace("Could not write");
        Overwrite();
        Finish();
    }
    Overwrite();
    Run();
    // Taking the context away in the middle of a store must end it at once, without a further Run.
    mManager.SetContext(nullptr);
    EXPECT_FALSE(mManager.busy());

    // It dies after its first answer, before the application has noticed.
    mManager.SetContext(&Context());
    ExpectErrorTrace("Can't find");
    Overwrite();
    Tick();
    {
        const cPollLock Lock;
        mUnit.reset();
    }
    Finish();
    EXPECT_THAT(Dialogs(),
                ElementsAre(HasSubstr("File too large"), HasSubstr("has not told"), HasSubstr("has not told")));
    EXPECT_EQ(ReadFile(File("Input/Mic")), ENTRY);
}

TEST_F(cLibraryManagerTest, ExportDeleteAllAndImportGiveTheSameEntries)
{
    // Work on files needs no unit, so the rest of the test goes without a context.
    mManager.SetContext(nullptr);
    for (const char *Name : {"Gate/alto", "Gate/Bass 1.5", "Input/.Grüße"})
        WriteFile(File(Name), ENTRY);
    ExportAll();
    const std::vector<std::string> Before = Names(mManager.userLibraryEntries());
    // Entries are sorted by type first, inputs before gates, then by name with capitals ahead of
    // small letters: Bass before alto. The leading dot doesn't hide an entry, and the dot in 1.5
    // doesn't cut its name.
    EXPECT_THAT(Before, ElementsAre("Input/.Grüße.lbf", "Gate/Bass 1.5.lbf", "Gate/alto.lbf"));

    QProcess Tar;
    Tar.start("tar", {"-tzf", mArchive});
    Tar.waitForFinished();
    EXPECT_EQ(Tar.exitCode(), 0);
    // The line breaks on both sides make sure that this is the whole path and not a part of a
    // longer one.
    EXPECT_THAT(Tar.readAll().toStdString(), HasSubstr("\nLibraries/Gate/alto.lbf\n"));

    // Has no library suffix, so clearing the library must leave it alone.
    const QString Note = cFileLocations::UserLibraryPath() + "Whose is what.txt";
    WriteFile(Note, "");
    mManager.clearUserLibraries();
    EXPECT_THAT(mManager.userLibraryEntries(), IsEmpty());
    EXPECT_TRUE(QFile::exists(Note));
    Import(mArchive);
    EXPECT_EQ(Names(mManager.userLibraryEntries()), Before);
    EXPECT_EQ(ReadFile(File("Gate/alto")), ENTRY);
    EXPECT_THAT(Dialogs(), ElementsAre("Export complete", "Library import complete"));

    mManager.renameLibraryEntry(LIBRARY_ENTRY_GATE, "alto", "Alto");
    // The file differs from the archived one in its last byte and in the capital of its name. The
    // import takes both for the same entry, so three entries remain and the old byte comes back.
    WriteFile(File("Gate/Alto"), ENTRY.chopped(1) + "B");
    Import(mArchive);
    EXPECT_EQ(mManager.userLibraryEntries().size(), 3) << "capitals make no other entry";
    EXPECT_EQ(ReadFile(File("Gate/Alto")), ENTRY);

    // Alto and ALTO now lie side by side and go into one archive. With Bass and the input that
    // makes four, and the import must bring back all of them. This needs a file system that tells
    // capitals apart.
    WriteFile(File("Gate/ALTO"), ENTRY);
    ExportAll();
    mManager.clearUserLibraries();
    Import(mArchive);
    EXPECT_EQ(mManager.userLibraryEntries().size(), 4) << "those of one archive don't replace each other";
}

TEST_F(cLibraryManagerTest, AFullDiskOrACutArchiveCostsNeitherArchiveNorEntry)
{
    WriteFile(File("Gate/Old"), ENTRY);
    ExportAll();
    const QByteArray Archive = *ReadFile(mArchive);
    const QByteArray Newer = ENTRY.chopped(1) + "B";
    WriteFile(File("Gate/Old"), Newer);
    // Drops the message of the first export, so that the list at the end holds the four failures
    // alone.
    Dialogs();

    ExpectErrorTrace("");
    // The archive is opened and its entries are chosen while there is still room, so the full disk
    // meets the writing itself.
    mManager.setImportArchive(QUrl::fromLocalFile(mArchive));
    mManager.selectAllArchiveLibraries();
    EXPECT_TRUE(mManager.importArchiveLibrariesCollide());
    {
        // Three bytes are fewer than the seven of an entry, so neither the import nor the export
        // can write its files.
        const cFullDisk Disk(3);
        mManager.importArchiveLibraries();
        ExportAll();
    }
    EXPECT_EQ(ReadFile(mArchive), Archive);
    // An archive without its last 12 bytes is damaged, and one that is gone can't be read; the
    // messages differ.
    WriteFile(mArchive, Archive.chopped(12));
    Import(mArchive);
    QFile::remove(mArchive);
    Import(mArchive);
    EXPECT_THAT(Dialogs(), ElementsAre(StartsWith("Library import failed\n"), StartsWith("Library export failed"),
                                       HasSubstr("is damaged"), HasSubstr("can't be read: No such file")));
    EXPECT_EQ(ReadFile(File("Gate/Old")), Newer);
}

TEST_F(cLibraryManagerTest, AnEntryThatAnotherProgramHasDeletedHoldsUpOnlyOneExport)
{
    for (const char *Name : {"Gate/Old", "Gate/New"})
        WriteFile(File(Name), ENTRY);
    mManager.updateAll();
    // Deleted after the update, so the list still names it.
    QFile::remove(File("Gate/Old"));

    ExpectErrorTrace("Could not read");
    // The loop doesn't update the list. The first export fails on the missing file, and the second
    // can succeed only because the failure has made the manager forget that entry.
    for (int Try = 0; Try < 2; ++Try) {
        mManager.selectAllUserLibraries();
        mManager.exportUserLibraries(QUrl::fromLocalFile(mArchive));
    }
    EXPECT_THAT(Dialogs(), ElementsAre(HasSubstr("Gate/Old.lbf can't be read"), "Export complete"));
}

TEST_F(cLibraryManagerTest, LinksAndRubbishOfAnArchiveAreLeftOut)
{
    WriteFile(mFolder.filePath("Private/Secret.lbf"), ENTRY);
    const QDir Hostile(mFolder.filePath("Libraries"));
    WriteFile(Hostile.filePath("Gate/Good.lbf"), ENTRY);
    WriteFile(Hostile.filePath("Gate/Rubbish.lbf"), "rubbish");
    // tar stores links as links unless told otherwise, so the archive brings one to a file and one
    // to a whole folder.
    QFile::link(mFolder.filePath("Private/Secret.lbf"), Hostile.filePath("Gate/Link.lbf"));
    QFile::link(mFolder.filePath("Private"), Hostile.filePath("Comp"));
    ASSERT_EQ(QProcess::execute("tar", {"-czf", mArchive, "-C", mFolder.path(), "Libraries"}), 0);

    Import(mArchive);
    EXPECT_THAT(Names(mManager.userLibraryEntries()), ElementsAre("Gate/Good.lbf"));
    // The three are the rubbish, the link to a file and the linked folder Comp. The good entry
    // comes in all the same.
    EXPECT_THAT(Dialogs(), ElementsAre(HasSubstr("left out: 3"), "Library import complete"));
}

} // namespace
