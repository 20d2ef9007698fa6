/*
 * Takes cConfigurationBackups through backups and restores, one step at a time, against a unit
 * that the test itself runs. Typically a test gives a cScriptedPhase to the backups, lets
 * RunsUntil tick until that phase has started, and then emits Ended to decide when and how the
 * part finishes. The reference to a phase is taken before its ownership moves, and holds as long
 * as the backups keep it. Texts meant for the user gather in mErrors, in the order they come.
 */
#include "Peer.h"
#include "RunningUnitTest.h"

#include "app/backup/ConfigurationBackups.h"
#include "app/backup/ZonesPhase.h"
#include "zunet/objects/RegistryRouter.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

namespace {

/// Its part of a backup is a file. It ends when the test says so.
class cScriptedPhase : public cBackupPhase {
public:
    cScriptedPhase(int Option, sShare Share) : cBackupPhase(Option, QString("part %1").arg(Option)), mShare(Share) { }

    int OptionsOfUnit() const override { return mOptions; }
    // A backup has this part when Start has left a file named after the option in its folder, such
    // as "4" for option 4.
    int OptionsOfBackup(const QDir &Folder) const override { return Folder.exists(Name()) ? mOptions : 0; }
    sShare GetShare(const sBackupJob &) const override { return mShare; }
    double GetProgress() const override { return 0.5; }
    void Start(const sBackupJob &Job) override
    {
        ++mStarts;
        mFolder = Job.mFolder;
        // The temporary QFile closes itself at the end of the statement and leaves an empty file,
        // which is enough for OptionsOfBackup.
        QFile(Job.mFolder.filePath(Name())).open(QIODevice::WriteOnly);
    }

    int mStarts = 0;
    QDir mFolder;

private:
    QString Name() const { return QString::number(mOptions); }

    const sShare mShare;
};

class cBackupPhasesTest : public cRunningUnitTest {
protected:
    cBackupPhasesTest()
    {
        Start();
        Context();
        Run();
    }

    // Ticks before each look at the condition, which WaitUntil does not do by itself. To catch a
    // restore midway, a test calls WaitUntil directly.
    static bool RunsUntil(const std::function<bool()> &Condition)
    {
        return WaitUntil([&] {
            Tick();
            return Condition();
        });
    }

    std::vector<std::string> mErrors;
    const std::function<void(const QString &)> mKeepError = [this](const QString &Error) {
        mErrors.push_back(Error.toStdString());
    };
};

TEST_F(cBackupPhasesTest, ChosenPhasesRunInTurnAndShareTheProgress)
{
    QObject::connect(&mMainView, &cMainView::ShowDialog, mKeepError);
    cConfigurationBackups Backups(Context());
    const auto Add = [&](int Option, cBackupPhase::sShare Share) -> cScriptedPhase & {
        auto Phase = std::make_unique<cScriptedPhase>(Option, Share);
        cScriptedPhase &Added = *Phase;
        Backups.AddPhase(std::move(Phase));
        return Added;
    };
    cScriptedPhase &Audio = Add(1, {.mWork = 500});
    cScriptedPhase &Layouts = Add(4, {.mPercent = 5});
    EXPECT_EQ(Backups.GetAvailableWriteOptions(), 5);

    const QString File = mFolder.filePath("Hall.cfg");
    Backups.writeConfig(File, 5);
    // Layouts has not started yet, so this end must not count: its error would turn up in mErrors
    // below.
    emit Layouts.Ended("Not its turn");
    ASSERT_TRUE(RunsUntil([&] { return Audio.mStarts == 1; }));
    // A phase that has started counts as half done, by its GetProgress of 0.5. Layouts has 5
    // percent and ends at 95, so it begins at 90, and its half gives 92.5, shown as 92. Audio's 67
    // fits a share from 45 to 90, with its middle at 67.5.
    EXPECT_EQ(Backups.GetProgress(), 67);
    emit Audio.Ended();
    EXPECT_EQ(Backups.GetProgress(), 92);
    emit Layouts.Ended();
    EXPECT_EQ(Backups.GetProgress(), 95);
    ASSERT_TRUE(RunsUntil([&] { return !Backups.IsWriting(); }));
    EXPECT_THAT(mErrors, IsEmpty());

    Backups.restoreConfig(File);
    // Once the backup has been read, the restore pauses and is not busy. It goes on when
    // continueRestoreConfig brings the chosen options.
    ASSERT_TRUE(RunsUntil([&] { return !mMainView.IsBusy(); }));
    EXPECT_EQ(Backups.GetOptions(), 5);
    Backups.continueRestoreConfig(4);
    ASSERT_TRUE(RunsUntil([&] { return Layouts.mStarts == 2; }));
    EXPECT_EQ(Audio.mStarts, 1);
    EXPECT_EQ(Backups.GetProgress(), 97);
    emit Layouts.Ended("No layouts");
    EXPECT_FALSE(Backups.IsRestoring() || mMainView.IsBusy());

    Backups.restoreConfig(File);
    ASSERT_TRUE(RunsUntil([&] { return !mMainView.IsBusy(); }));
    Backups.continueRestoreConfig(5);
    ASSERT_TRUE(RunsUntil([&] { return Audio.mStarts == 2; }));
    emit Audio.Ended("No audio");
    // An end with an error starts the next phase within the same call, so no tick is needed before
    // this check.
    EXPECT_EQ(Layouts.mStarts, 3) << "one part does without the other";
    emit Layouts.Ended();
    EXPECT_FALSE(Backups.IsRestoring());
    EXPECT_THAT(mErrors,
                ElementsAre("No layouts\nComplete: zones and stereo pairs, presets\nNot complete: part 4",
                            "No audio\nComplete: zones and stereo pairs, presets, part 4\nNot complete: part 1"));
}

TEST_F(cBackupPhasesTest, AUnitThatGoesLeavesAWholeBackupOrAMessage)
{
    QObject::connect(&mMainView, &cMainView::ShowDialog, mKeepError);
    const QString File = mFolder.filePath("Hall.cfg");
    for (const bool IsCopied : {false, true}) {
        cConfigurationBackups Backups(Context());
        auto Last = std::make_unique<cScriptedPhase>(1, cBackupPhase::sShare{});
        cScriptedPhase &Phase = *Last;
        Backups.AddPhase(std::move(Last));
        Backups.writeConfig(File, 1);
        ASSERT_TRUE(RunsUntil([&] { return Phase.mStarts == 1; }));
        if (IsCopied)
            emit Phase.Ended();
        Backups.UnitHasGone();
    }
    // Backups is destroyed at the end of each round, but a message may still come after that.
    ASSERT_TRUE(WaitUntil([this] { return mErrors.size() == 2; }));
    EXPECT_THAT(mErrors, ElementsAre(BACKUP_NOT_SAVED, "The backup was complete, and is written."));
    EXPECT_TRUE(QFile::exists(File));
}

TEST_F(cBackupPhasesTest, ARestoreThatIsCutOffTellsOldPresetsFromNewOnes)
{
    QObject::connect(&mMainView, &cMainView::ShowDialog, mKeepError);
    cConfigurationBackups Backups(Context());
    const QString File = mFolder.filePath("Hall.cfg");
    Backups.writeConfig(File, 0);
    ASSERT_TRUE(RunsUntil([&] { return !Backups.IsWriting(); }));

    Backups.restoreConfig(File);
    // No ticks while waiting: the restore has to be caught when it changes the unit and the
    // presets are still the old ones.
    ASSERT_TRUE(WaitUntil([&] { return Backups.IsChangingUnit(); }));
    Backups.UnitHasGone();
    // This tick separates the two accounts: the dialog has the presets as they were, while
    // StopRestoring, asked afterwards, has them out of the backup.
    Tick();
    const std::string Error = BACKUP_NOT_RESTORED + std::string("\nComplete: zones and stereo pairs");
    EXPECT_EQ(Backups.StopRestoring().toStdString(),
              Error + "\nPresets out of the backup: 1 to 500, the current settings");
    EXPECT_THAT(mErrors, ElementsAre(Error + "\nPresets as they were: 1 to 500, the current settings"));
}

TEST_F(cBackupPhasesTest, ARestoreThatIsCutOffHasItsFilesToTheEnd)
{
    cConfigurationBackups Backups(Context());
    auto Last = std::make_unique<cScriptedPhase>(1, cBackupPhase::sShare{});
    cScriptedPhase &Phase = *Last;
    Backups.AddPhase(std::move(Last));
    const QString File = mFolder.filePath("Hall.cfg");
    Backups.writeConfig(File, 1);
    ASSERT_TRUE(RunsUntil([&] { return Phase.mStarts == 1; }));
    emit Phase.Ended();
    ASSERT_TRUE(RunsUntil([&] { return !Backups.IsWriting(); }));
    Backups.restoreConfig(File);
    ASSERT_TRUE(RunsUntil([&] { return !mMainView.IsBusy(); }));
    Backups.continueRestoreConfig(1);
    ASSERT_TRUE(RunsUntil([&] { return Phase.mStarts == 2; }));

    bool HadFiles = false;
    // Folder is a copy, because destroyed is emitted by the destructor of QObject, when the
    // members of cScriptedPhase are already gone. HadFiles is checked right after StopRestoring,
    // so the phase has to be destroyed within that call, and before its folder is.
    QObject::connect(&Phase, &QObject::destroyed, [&, Folder = Phase.mFolder] { HadFiles = Folder.exists(); });
    Backups.StopRestoring();
    EXPECT_TRUE(HadFiles) << "a preset without a file is deleted on the unit";
}

TEST_F(cBackupPhasesTest, ZonesThatSomebodyElseChangesMeanwhileAreNeitherSavedNorCalledRestored)
{
    constexpr int ZONES = 12;

    QObject::connect(&mMainView, &cMainView::ShowDialog, mKeepError);
    cConfigurationBackups Backups(Context());
    auto Last = std::make_unique<cScriptedPhase>(1, cBackupPhase::sShare{});
    cScriptedPhase &Phase = *Last;
    Backups.AddPhase(std::move(Last));
    auto &Configuration = Context().mConfiguration;
    // Returns when the new number has arrived, so the change lies between two known steps. The
    // ASSERT leaves this lambda, not the test.
    const auto SetZones = [&](int Zones) {
        Configuration.SetZonesConfig(Zones, {}, {});
        Run();
        ASSERT_EQ(Configuration.Get().GetNumberOfZones(), Zones);
    };

    SetZones(ZONES);
    Backups.writeConfig(mFolder.filePath("Hall.cfg"), 1);
    ASSERT_TRUE(RunsUntil([&] { return Phase.mStarts == 1; }));
    SetZones(ZONES - 1);
    emit Phase.Ended();
    ASSERT_TRUE(RunsUntil([&] { return !Backups.IsWriting(); }));

    Backups.restoreConfig(mFolder.filePath("Hall.cfg"));
    ASSERT_TRUE(RunsUntil([&] { return !mMainView.IsBusy(); }));
    Backups.continueRestoreConfig(1);
    ASSERT_TRUE(RunsUntil([&] { return Phase.mStarts == 2; }));
    EXPECT_EQ(Configuration.Get().GetNumberOfZones(), ZONES);
    // 13 zones replace the 12 that were just restored, before the last phase ends. The final
    // account must then call the zones not complete.
    SetZones(ZONES + 1);
    emit Phase.Ended();
    EXPECT_THAT(
        mErrors,
        ElementsAre(
            BACKUP_NOT_RESTORED +
            std::string("\nSomebody else has changed the zones or stereo pairs meanwhile. Restore the backup again."
                        "\nComplete: presets, part 1\nNot complete: zones and stereo pairs")));
}

TEST_F(cBackupPhasesTest, ZonesThatTheUnitRefusesOrNeverTellsAreNotRestored)
{
    const sBackupJob Job{.mRestore = true, .mConfiguration = {.mMixer = sStoredMixerConfiguration{{}, {}, 10, {}}}};
    // Impatient is built while the limit is 0, and Phase after the old limit is back, so just one
    // of them gives up at once.
    const auto Limit = std::exchange(cSilenceWatch::mLimit, std::chrono::milliseconds(0));
    cZonesPhase Impatient(Context().mConfiguration);
    cSilenceWatch::mLimit = Limit;
    cZonesPhase Phase(Context().mConfiguration);
    for (const cZonesPhase *Either : {&Phase, &Impatient})
        QObject::connect(Either, &cBackupPhase::Ended, mKeepError);

    // An impossible wish behind the phase's own makes the unit keep its zones.
    ExpectErrorTrace("Invalid");
    Phase.Start(Job);
    cZuNetMessage Impossible;
    Impossible.mConnectionId = LOCAL_CONNECTION;
    Impossible.mDestination = gRegistryRouter->GetObjectHandle("Mixer Configuration");
    Impossible.mSource = INVALID_HANDLE;
    Impossible.mMethod = 0x1000;
    // Sent before Run, so both messages are waiting when the unit gets its turn. With a Run in
    // between it would have answered the first already.
    SyscallSendMessage(Impossible);
    Run();
    EXPECT_THAT(mErrors, ElementsAre(EndsWith("\nThe unit keeps its zones, and refuses those of the backup.")));

    Impatient.Start(Job);
    EXPECT_TRUE(WaitUntil([this] { return mErrors.size() == 2; }));
    EXPECT_THAT(mErrors.back(), EndsWith("\nThe unit has not answered when it was given its zones and stereo pairs."));
}

} // namespace
