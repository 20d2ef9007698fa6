// The program updates a unit in another process.

#include "ErrorTraces.h"
#include "UnitProcessTest.h"
#include "UnpackingRunner.h"

#include "base/FileLocations.h"
#include "base/ReplaceFile.h"

#include <QDirIterator>
#include <QRandomGenerator>

#include <sys/resource.h>

using namespace testing;

namespace {

// Plays both sides of an update: mUpdater uploads and judges, while the test stops and starts unit
// processes in place of a device's reboot. The usual order is SwitchOn(), Upload(), Confirm(). The
// programs never really change, so the outcome depends on which version the test packs and which
// program it starts afterwards.
class cFirmwareUpdateScenario : public cUnitProcessTest {
protected:
    // Every start uses the same folder, so that a restarted unit finds what the update left there.
    void SwitchOn() { StartUnit("UpdatableUnit", {"16", mFolder.filePath("Unit")}); }
    // Each call overwrites the same file, so a path returned earlier then leads to the newer
    // package. The image is random because that hardly compresses: 500000 words make a package of
    // about 2,000,000 bytes. The default seed yields the same image every time.
    QString Package(const QByteArray &Version, std::size_t Words = 0) const
    {
        std::vector<quint32> Image(Words);
        QRandomGenerator().fillRange(Image.data(), qsizetype(Words));
        return WriteFirmwarePackage(mFolder.filePath("Package.tar.xz"),
                                    {{"VarrowUnitVersion", Version + '\n'},
                                     {"VarrowM4Version", "1.5\n"},
                                     {"Image", QByteArray(reinterpret_cast<char *>(Image.data()), int(4 * Words))}});
    }
    // Returns when the upload has ended either way; a failure shows only in the status.
    std::string Upload(const QString &Path, const QString &Password = "")
    {
        mUpdater.uploadFirmware("127.0.0.1", QUrl::fromLocalFile(Path), Password);
        EXPECT_TRUE(WaitUntil([this] { return mUpdater.finishedUpload(); }));
        return Status();
    }
    // Empty if there is no mark, as next() yields an empty string at the end. The name starts with
    // a dot, so QDir::Hidden is needed to find it.
    QString RestartMark() const
    {
        return QDirIterator(mFolder.path(), {".reboot_required"}, QDir::Files | QDir::Hidden,
                            QDirIterator::Subdirectories)
            .next();
    }
    /// A unit's start takes the marks away.
    std::string Confirm(bool Restart = true)
    {
        // The mark shows that the unit has accepted the update and asks for a restart. Stopping it
        // earlier would break off its work.
        mUpdater.confirmUpdate();
        EXPECT_TRUE(WaitUntil([this] { return !RestartMark().isEmpty(); }));
        if (Restart) {
            StopUnit();
            QFile::remove(RestartMark());
            SwitchOn();
        }
        // Thirty ticks in a row move the updater's count on without thirty seconds of waiting.
        for (int Second = 0; Second < 30; ++Second)
            mUpdater.ProgressTick();
        EXPECT_TRUE(WaitUntil([this] { return mUpdater.updateSuccessful() || mUpdater.updateFailed(); }));
        return Status();
    }
    std::string Status() const { return mUpdater.updateStatus().toStdString(); }

    QTemporaryDir mFolder;
    cUpdaterBackend &mUpdater = *static_cast<cUpdaterBackend *>(mManager.updaterBackend());
};

TEST_F(cFirmwareUpdateScenario, TheOutcomeIsWhatRunsAfterTheRestart)
{
    SwitchOn();
    std::set<std::string> Told;
    // Collects every status on the way. Upload() sees only the last, and polling could miss one as
    // brief as the extraction.
    const auto Listener = QObject::connect(&mUpdater, &cUpdaterBackend::changed, [&] { Told.insert(Status()); });
    EXPECT_EQ(Upload(Package("V1.31 - Rev. 80000")), "Press OK to proceed with update");
    EXPECT_THAT(Told, Contains("Extracting firmware...")) << "also of a package that is one packet";
    QObject::disconnect(Listener);
    EXPECT_EQ(mUpdater.unitTypeString(), "Zem-16");
    EXPECT_EQ(mUpdater.property("currentUnitFirmwareVersion"), "V1.30 - Rev. 75914");
    EXPECT_EQ(mUpdater.property("uploadedUnitFirmwareVersion"), "V1.31 - Rev. 80000");
    EXPECT_FALSE(mUpdater.isDowngrade());
    // The program started again still reports V1.30, not the V1.31 of the package, so the update
    // counts as failed.
    EXPECT_EQ(Confirm(), "Failed to update (0)");

    // This package names exactly the version that runs, so the same restart now counts as a
    // success.
    Upload(Package("V1.30 - Rev. 75914"));
    EXPECT_EQ(Confirm(), "");
    EXPECT_TRUE(mUpdater.updateSuccessful());

    EXPECT_EQ(Upload(Package("V1.29 - Rev. 70000")), "");
    EXPECT_TRUE(mUpdater.isDowngrade());
    // Without a restart the mark stays and the unit keeps running, until the ticks have used up
    // the updater's patience.
    EXPECT_EQ(Confirm(false), "Unit did not reboot - manual reboot required (0)");
}

TEST_F(cFirmwareUpdateScenario, AUnitThatTellsNoStatusIsJudgedByItsVersion)
{
    // Each unit that comes back is compared with the uploaded V1.31 - Rev. 80000. V1.30 fails;
    // V1.31 passes although it reports Rev. 1, so the revision does not decide here.
    for (const auto &[Version, Outcome] : {std::pair("V1.30", "Failed to update"), {"V1.31", ""}}) {
        SwitchOn();
        Upload(Package("V1.31 - Rev. 80000"));
        mUpdater.confirmUpdate();
        StopUnit();
        StartUnit("OtherUnit", {QString("Zem-16-Unit %1 - Rev. 1").arg(Version), "0"});
        // Ticks on every poll, so the updater's count advances for as long as no verdict is
        // reached.
        EXPECT_TRUE(WaitUntil([this] {
            mUpdater.ProgressTick();
            return mUpdater.updateSuccessful() || mUpdater.updateFailed();
        }));
        EXPECT_EQ(Status(), Outcome);
        StopUnit();
    }
}

TEST_F(cFirmwareUpdateScenario, AnotherUnitAtTheSameAddressDoesNotAnswerForTheUpdatedOne)
{
    SwitchOn();
    Upload(Package("V1.31 - Rev. 80000"));
    mUpdater.confirmUpdate();
    StopUnit();
    // The version is the uploaded one and would pass on its own. Only the third argument sets this
    // unit apart from the one that was updated.
    StartUnit("OtherUnit", {"Zem-16-Unit V1.31 - Rev. 80000", "0", "02:00:00:00:00:01"});
    EXPECT_TRUE(WaitUntil([this] {
        mUpdater.ProgressTick();
        return mUpdater.updateSuccessful() || mUpdater.updateFailed();
    }));
    EXPECT_THAT(Status(), StartsWith("Another unit answered"));
}

TEST_F(cFirmwareUpdateScenario, EveryFailureEndsInASentenceAndTheNextAttemptWorks)
{
    // Its time limit passes meanwhile. No connection can be made to a group's address.
    mUpdater.checkDottedAddress("224.0.0.1");
    SwitchOn();
    const QString Good = Package("V1.31 - Rev. 80000", 500000);
    EXPECT_EQ(Upload(Good, "wrong"), "Unable to update (Incorrect Admin password)");
    EXPECT_TRUE(mUpdater.updateFailed());

    ReplaceFile(mFolder.filePath("Letter"), "Dear unit");
    EXPECT_THAT(Upload(mFolder.filePath("Letter")),
                StartsWith("Unable to update (Error: Could not extract firmware 2 "));

    // Has to be announced before the upload that causes the trace.
    ExpectErrorTrace("Could not open file");
    EXPECT_EQ(Upload(mFolder.filePath("Nothing")),
              "Unable to update (Upload failed)\nIt can't be read: No such file or directory.");

    // Nothing can be written where the unit keeps what arrives.
    const QString Incoming =
        QDirIterator(mFolder.path(), {"FirmwareUpdate"}, QDir::Dirs, QDirIterator::Subdirectories).next() + "/Incoming";
    // An empty file takes the directory's place, so nothing can be created beneath it. It is
    // removed after the check, as the later uploads need the path.
    QDir(Incoming).removeRecursively();
    ReplaceFile(Incoming, "");
    ExpectErrorTrace("Failure during file transfer");
    EXPECT_THAT(Upload(Good), HasSubstr("Is its disk full"));
    QFile::remove(Incoming);

    // Good has about 2,000,000 bytes, and the kernel lets no file of the unit grow beyond
    // 1,000,000. The upload can't complete before StopUnit(), however fast it runs.
    const rlimit HalfOfIt = {1000000, 1000000};
    ASSERT_EQ(prlimit(pid_t(mUnit.processId()), RLIMIT_FSIZE, &HalfOfIt, nullptr), 0);
    mUpdater.uploadFirmware("127.0.0.1", QUrl::fromLocalFile(Good), "");
    EXPECT_TRUE(WaitUntil([this] { return mUpdater.uploadProgress() > 0.4F; }));
    // Progress has just passed 0.4, and the pattern leaves room up to 59% for what arrives between
    // two polls.
    EXPECT_THAT(Status(), MatchesRegex("Uploading... [45][0-9]%"));
    StopUnit();
    EXPECT_TRUE(WaitUntil([this] { return mUpdater.updateFailed(); }));
    EXPECT_THAT(Status(), StartsWith("Unable to update (Upload failed)\nThe "));

    SwitchOn();
    std::vector<std::string> Told;
    // The answer to the address check at the start of the test. Dialogs() hands each dialog out
    // once, so the condition itself has to keep what it gets.
    WaitUntil([&] { return !(Told = Dialogs()).empty(); });
    EXPECT_THAT(Told, ElementsAre("Unable to contact unit"));

    // The same updater succeeds after all these failures. Cancelling then must leave no restart
    // mark behind.
    EXPECT_EQ(Upload(Good), "Press OK to proceed with update");
    mUpdater.cancelUpdate();
    EXPECT_EQ(RestartMark(), "");
}

TEST_F(cFirmwareUpdateScenario, AUnitGetsThePackagedFirmwareOfItsType)
{
    QDir(mFolder.path()).mkpath("Program/Resources/PackagedFirmware32");
    // A rename needs an existing target folder, hence mkpath() before it. Package() writes outside
    // of Program, so the file has to be moved.
    QFile::rename(Package("V1.32"), mFolder.filePath("Program/Resources/PackagedFirmware32/Firmware.tar.xz"));
    cFileLocations::SetRoot(mFolder.filePath("Program"));
    const auto UploadPackaged = [this] {
        mUpdater.uploadPackagedFirmware("127.0.0.1", "");
        EXPECT_TRUE(WaitUntil([this] { return mUpdater.finishedUpload(); }));
    };
    // No packaged firmware belongs to this type, so the attempt must end in a sentence instead of
    // an upload.
    StartUnit("OtherUnit", {"Zem-128-Unit V1.30 - Rev. 1", "0"});
    UploadPackaged();
    EXPECT_EQ(Status(), "Unable to update (Unknown unit type)");

    StopUnit();
    SwitchOn();
    UploadPackaged();
    // The unit was started with 16, yet its package comes from PackagedFirmware32: the folder's
    // number is not the unit's own.
    EXPECT_EQ(mUpdater.property("uploadedUnitFirmwareVersion"), "V1.32");
}

} // namespace
