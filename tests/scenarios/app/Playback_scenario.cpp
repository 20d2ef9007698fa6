/*
 * Drives the application against a real unit process to check an upload that is cut off and the
 * question about a clock that is wrong. The unit keeps its data below a temporary folder, so a
 * test can compare the application's track list with what lies on disk. The unit's environment has
 * to be set before it starts.
 */
#include "UnitProcessTest.h"

#include "app/services/AudioPlaybackBackend.h"

#include <QDirIterator>
#include <QTemporaryDir>

using namespace testing;

namespace {

class cPlaybackScenario : public cUnitProcessTest {
protected:
    // The unit goes first: mFolder, where it keeps its data, is removed right after this body.
    ~cPlaybackScenario() override { StopUnit(); }

    void StartAndConnect()
    {
        StartUnit("unit_host", {"32", mFolder.filePath("Unit")});
        Connect("127.0.0.1");
    }

    cAudioPlaybackBackend &Playback() { return *static_cast<cAudioPlaybackBackend *>(mManager.audioPlaybackBackend()); }

    QUrl File(const QString &Name, qint64 Size) const
    {
        QFile File(mFolder.filePath(Name));
        EXPECT_TRUE(File.open(QIODevice::WriteOnly) && File.resize(Size));
        return QUrl::fromLocalFile(File.fileName());
    }

    QStringList AudioOnTheUnit() const
    {
        QStringList Names;
        // The pattern ends in a star to find names with something behind ".wav" too, so that a
        // remnant with a longer ending would count.
        for (QDirIterator Files(mFolder.filePath("Unit"), {"*.wav*"}, QDir::Files, QDirIterator::Subdirectories);
             Files.hasNext();)
            Names.append(QFileInfo(Files.next()).fileName());
        return Names;
    }

    const QTemporaryDir mFolder;
};

TEST_F(cPlaybackScenario, DisconnectingDuringAnUploadAsksAndLeavesNoHalfTrack)
{
    StartAndConnect();
    EXPECT_EQ(mManager.disconnectFromUnitConfirm(), "");
    // So long that it is not over before the connection is.
    Playback().uploadFiles({File("Gong.wav", 100000), File("Concert.wav", 1000 << 20)});
    // The gong is done and the concert, 1000 << 20 = 1048576000 bytes, has begun: no file waits,
    // but one is under way.
    EXPECT_TRUE(WaitUntil([this] { return Playback().filesRemaining() == 0 && Playback().fileProgress() > 0; }));
    EXPECT_THAT(mManager.disconnectFromUnitConfirm().toStdString(),
                StartsWith("There are audio files being uploaded!"));
    EXPECT_TRUE(Disconnects());
    EXPECT_TRUE(WaitUntil([this] { return AudioOnTheUnit() == QStringList{"00001 - Gong.wav"}; }));

    Connect("127.0.0.1");
    Playback().uploadFiles({File("Welcome.wav", 100000)});
    EXPECT_TRUE(WaitUntil([this] { return !Playback().uploadingFiles(); }));
    EXPECT_THAT(Playback().trackListStrings(), ElementsAre("Gong.wav", "Welcome.wav"));

    Dialogs();
    mManager.writeConfig(QUrl::fromLocalFile(mFolder.filePath("Hall.cfg")), 1);
    EXPECT_TRUE(WaitUntil([this] { return !mManager.writingConfig(); }));
    EXPECT_THAT(Dialogs(), IsEmpty());
}

TEST_F(cPlaybackScenario, AClockThatIsThreeMinutesOffAsksToBeSet)
{
    QProcessEnvironment Environment = QProcessEnvironment::systemEnvironment();
    // In POSIX notation a negative offset lies ahead of UTC, so the unit's local time is three
    // minutes ahead without a change to the machine's clock.
    Environment.insert("TZ", "OFF-0:03");
    mUnit.setProcessEnvironment(Environment);
    bool Asks = false;
    const QObject Listener;
    QObject::connect(&mManager, &cSystemManager::unitTimeSyncNeededSignal, &Listener, [&] { Asks = true; });
    StartAndConnect();
    EXPECT_TRUE(WaitUntil([&] { return Asks; }));
}

} // namespace
