/*
 * Runs the unit as a process of its own, talks to it over the network and reads its scene files
 * directly from the folder they share. StartUnit() has to come first: it points this process at
 * the same folder and finds the scene manager to which the messages go. One test kills the unit
 * again and again while it stores, one sends changes right behind a store or a recall, and one
 * carries a scene through an archive to a second unit.
 */
#include "MessagingCoreTest.h"
#include "Peer.h"

#include "base/FileLocations.h"
#include "model/protocol/Mixer.h"
#include "model/scenes/Scene.h"
#include "model/scenes/ScenesArchiverRestorer.h"
#include "unit/scenes/UnitSceneStorageManager.h"
#include "zunet/transport/NetworkConnection.h"

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>

#include <random>

namespace {

/// A unit in another process, with a folder of its own that this process can read.
class cScenesScenario : public cMessagingCoreTest {
protected:
    ~cScenesScenario() override { KillUnit(); }

    void StartUnit(const QString &Folder)
    {
        // This process now looks for scenes where the unit puts them. A later call with another
        // folder moves LoadScene() and ScenesDirectory() along.
        cFileLocations::SetRoot(mFolder.filePath(Folder));
        cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
        mUnit.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        mUnit.start(QCoreApplication::applicationDirPath() + "/unit_host", {"16", mFolder.filePath(Folder)});
        EXPECT_TRUE(WaitUntil([this] { return mUnit.readAllStandardOutput().contains("ready"); }));
        mPeer = std::make_unique<cPeer>();
        mPeer->Find(nScenes::OBJECT.mName);
        EXPECT_TRUE(WaitForAnswers(1));
        mSceneManager = UWORD(mPeer->mMessages.at(0).at(1) * 256 + mPeer->mMessages.at(0).at(2));
        // Tests count answers from zero, so the one to the search must go.
        mPeer->mMessages.clear();
    }

    void KillUnit()
    {
        mUnit.kill();
        // The files are read only after the process has ended, when it can no longer change them.
        mUnit.waitForFinished();
    }

    bool WaitForAnswers(std::size_t Count)
    {
        return WaitUntil([&] { return mPeer->mMessages.size() >= Count; });
    }

    const QTemporaryDir mFolder;
    QProcess mUnit;
    std::unique_ptr<cPeer> mPeer;
    UWORD mSceneManager = 0;
};

TEST_F(cScenesScenario, AUnitThatIsKilledWhileItStoresLosesNoScene)
{
    constexpr UWORD SCENES = 8;
    constexpr int KILLS = 15;

    // A fixed seed draws the same numbers in each run, though the timing of the processes still
    // varies.
    std::mt19937 Random(1);
    std::string Names[SCENES];
    ULONG Length = 0;
    for (int Round = 0; Round <= KILLS; ++Round) {
        SCOPED_TRACE(Round);
        const std::string Name = "Round " + std::to_string(Round);
        StartUnit("Unit");
        for (UWORD Scene = 0; Scene < SCENES; ++Scene) {
            mPeer->Send(mSceneManager, M_SCENE_STORE, Scene);
            mPeer->Send(mSceneManager, M_SCENE_SET_NAME, Scene, std::span(Name.c_str(), Name.size() + 1));
        }
        // The first round lays down what the others must not lose.
        EXPECT_TRUE(WaitForAnswers(Round == 0 ? 2 * SCENES : Random() % (2 * SCENES)));
        QElapsedTimer Since;
        Since.start();
        // Up to 19 ms more, so that the kill also falls in the middle of work and not just behind
        // an answer.
        const qint64 Moment = Random() % 20;
        EXPECT_TRUE(WaitUntil([&] { return Since.elapsed() >= Moment; }));
        KillUnit();

        const std::size_t Answers = mPeer->mMessages.size();
        for (const auto &Answer : mPeer->mMessages)
            EXPECT_EQ(Answer.at(0), M_REPLY_OK);
        // Each scene takes two messages, so scene 3 is finished for certain once 8 answers have
        // come. With fewer, the unit may have done the work without its answer arriving: then the
        // new name is accepted too, and later rounds must find it. Otherwise the name from before
        // has to be there still.
        for (UWORD Number = 0; Number < SCENES; ++Number) {
            SCOPED_TRACE(Number);
            cUnitScene Scene;
            EXPECT_TRUE(cUnitSceneStorageManager::LoadScene(Number, Scene));
            if (Answers >= 2 * Number + 2u || Scene.mHeader.mName == Name)
                Names[Number] = Name;
            EXPECT_EQ(Scene.mHeader.mName, Names[Number]);
            // The first scene loaded sets the length for all others, so a file that was cut short
            // shows up.
            Length = Length ? Length : Scene.mData.GetLength();
            EXPECT_EQ(Scene.mData.GetLength(), Length);
        }
    }
    EXPECT_GT(Length, 10000u);
}

/// After a gap in the network all of it arrives at once.
TEST_F(cScenesScenario, WhatIsSetRightBehindAStoreOrARecallIsNoPartOfIt)
{
    constexpr UWORD SCENE = 3, ANY_CONNECTION = 9, STORED = 0x7000, BEHIND_STORE = 0x7400, BEHIND_RECALL = 0x7800;
    constexpr UWORD LEVEL = nMixer::INPUT_LEVEL[0].mId;

    StartUnit("Unit");
    mPeer->Find(nMixer::OBJECT.mName);
    ASSERT_TRUE(WaitForAnswers(1));
    const UWORD Mixer = UWORD(mPeer->mMessages.at(0).at(1) * 256 + mPeer->mMessages.at(0).at(2));
    // Counts up with each question, so that a late message to an earlier one is not taken for the
    // answer.
    UWORD Told = PARAMETER_BASE;
    const auto LevelBecomes = [&](UWORD Level) {
        const auto IsTold = [&](UWORD Method) {
            return WaitUntil([&] { return !mPeer->mMessages.empty() && mPeer->mMessages.back()[0] == Method; });
        };
        // The unit answers a question about scenes when it has done what was asked before.
        mPeer->mMessages.clear();
        mPeer->Send(mSceneManager, M_SCENE_GET_HEADER, SCENE);
        EXPECT_TRUE(IsTold(M_REPLY_OK));
        // Asks to be told the level under the method number Told. The value comes as two bytes, so
        // 0x7400 is expected as 0x74 and 0.
        mPeer->Send(Mixer, M_OBJECT_ADD_TO_INFORM_LIST, ANY_CONNECTION, cPeer::HANDLE, ++Told, LEVEL, false, true);
        EXPECT_TRUE(IsTold(Told));
        EXPECT_THAT(mPeer->mMessages.back(), testing::ElementsAre(Told, Level >> 8, Level & 0xFF));
    };

    // All three go out without waiting for an answer, so the last may arrive while the unit is
    // still busy with the store.
    mPeer->Send(Mixer, LEVEL, STORED);
    mPeer->Send(mSceneManager, M_SCENE_STORE, SCENE);
    mPeer->Send(Mixer, LEVEL, BEHIND_STORE);
    LevelBecomes(BEHIND_STORE);
    mPeer->Send(mSceneManager, P_SCENE_RECALL, SCENE);
    // Had the store picked up the later level, the recall would bring back BEHIND_STORE.
    LevelBecomes(STORED);
    mPeer->Send(mSceneManager, P_SCENE_RECALL, SCENE);
    mPeer->Send(Mixer, LEVEL, BEHIND_RECALL);
    LevelBecomes(BEHIND_RECALL);
}

TEST_F(cScenesScenario, AnotherUnitGetsTheScenesOfAnArchive)
{
    const auto Copy = [this](bool Restore) {
        cScenesArchiverRestorer Archiver("SM Scenes Archiver", "127.0.0.1/Unit Scene Manager",
                                         mFolder.filePath("Archive"), Restore);
        // The archiver works in this process and gets on only while Tick() is called.
        EXPECT_TRUE(WaitUntil([&] {
            Tick();
            return !Archiver.IsBusy();
        }));
        EXPECT_FALSE(Archiver.HasFailed());
    };
    // Scene numbers count from 0 and file names from 1, so this is scene 499. A file that cannot
    // be opened gives an empty array.
    const auto SceneFile = [] {
        QFile File(cFileLocations::ScenesDirectory() + "Scene 500.dat");
        return File.open(QFile::ReadOnly) ? File.readAll() : QByteArray();
    };

    QDir(mFolder.path()).mkpath("Archive");
    StartUnit("Unit");
    mPeer->Send(mSceneManager, M_SCENE_STORE, UWORD(499));
    EXPECT_TRUE(WaitForAnswers(1));
    Copy(false);
    const QByteArray Archived = SceneFile();
    KillUnit();

    StartUnit("Other unit");
    Copy(true);
    // The other unit writes in its own process, perhaps after the archiver is done, hence the
    // wait.
    EXPECT_TRUE(WaitUntil([&] { return SceneFile() == Archived; }));
}

} // namespace
