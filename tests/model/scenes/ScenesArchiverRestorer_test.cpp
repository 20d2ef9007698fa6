/*
 * Runs the archiver and restorer of scenes against a simulated scene manager, and checks which
 * scenes arrive and what is reported of the rest. Copy in the fixture builds an archiver, lets
 * Deliver carry the messages and reads the result. The manager answers from mScenes, which the
 * tests fill beforehand, and its mood picks the way in which it fails. Archive and Restore share
 * one temporary folder, so a test can archive, change the unit and restore. Tests that look at
 * single scenes, end a connection or let time pass build their own archiver.
 */
#include "FullDisk.h"
#include "MessagingCoreTest.h"

#include "model/scenes/ScenesArchiverRestorer.h"

#include <QTemporaryDir>

#include <numeric>
#include <set>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;

namespace {

// Scenes count from 0 but their files from 1, so this one lies in Scene5.dat.
constexpr UWORD DAMAGED_SCENE = 4;

// The one cleared mute flag lets a receiver see that the recall filter came along with the scene.
// The data bytes count up from 1 and wrap after 255; a length of 0 gives a scene with a name but
// no data.
void Fill(cUnitScene &Scene, const std::string &Name, ULONG Length)
{
    Scene.Reset();
    Scene.mHeader.mName = Name;
    Scene.mRecallFilters.mInputs[3][sInputSceneSafeRecallFilter::eMute] = false;
    Scene.mData.SetLength(Length);
    std::iota(Scene.mData.mBytes.begin(), Scene.mData.mBytes.end(), UBYTE(1));
}

/// A unit's scene manager that holds scenes of a name and a data length.
class cSceneManager : public cNetObject {
public:
    cSceneManager() : cNetObject(nScenes::OBJECT.mName, nScenes::OBJECT.mParameters) { }
    ~cSceneManager() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        switch (Message.mMethod) {
        case M_SCENE_DELETE:
            // A refused deletion adds nothing to mDeleted, and the reply below is read off the
            // last entry there. The change is announced even after a refusal, and mScenes keeps
            // its entry either way.
            if (mMood != eRefuse && !mLocked.contains(Message.GetDataBufferUWORD(0)))
                mDeleted.push_back(Message.GetDataBufferUWORD(0));
            InformEverybody(P_SCENE_HEADER_CHANGED, Message.GetDataBufferUWORD(0));
            Reply(Message, !mDeleted.empty() && mDeleted.back() == Message.GetDataBufferUWORD(0));
            break;
        case M_SCENE_SET_LOCKED:
            // Byte 2 follows the scene number; 0 takes the lock away, after which the scene can be
            // deleted.
            EXPECT_EQ(Message.mData[2], 0);
            mLocked.erase(Message.GetDataBufferUWORD(0));
            break;
        case M_SCENE_GET_HEADER:
            SendHeader(Message);
            break;
        case M_SCENE_DOWNLOAD:
            Download(Message);
            break;
        case M_SCENE_UPLOAD_START:
            // The number comes with the start message, and the finished scene is stored under it,
            // so it has to outlast the parts in between.
            mUpload = Message.GetDataBufferUWORD(0);
            mTransfer.NewScene();
            break;
        case M_SCENE_UPLOAD:
            // SceneGotInfo stands first so that the parts are taken with eForget too. In that mood
            // the complete scene is neither stored nor announced, and no reply tells the sender.
            if (mTransfer.SceneGotInfo(Message) == cSceneUploaderDownloader::eSceneComplete && mMood != eForget) {
                mScenes[mUpload] = {mScene.mHeader.mName, mScene.mData.GetLength()};
                InformEverybody(P_SCENE_HEADER_CHANGED, mUpload);
                EXPECT_FALSE(mScene.mRecallFilters.mInputs[3][sInputSceneSafeRecallFilter::eMute]);
            }
            break;
        default:
            cNetObject::EntrypointMessage(Message);
        }
    }

    // Name and data length by scene number. The contents are not kept: Download makes them anew
    // with Fill.
    std::map<UWORD, std::pair<std::string, ULONG>> mScenes;
    std::vector<UWORD> mDeleted;
    std::set<UWORD> mLocked;
    /// What it does with the request for a scene.
    enum { eAnswer, eRefuse, eStaySilent, eSendShortPart, eForget } mMood = eAnswer;
    /// Somebody else stores each scene that has been restored.
    bool mOthersStore = false;

private:
    void SendHeader(const cZuNetMessage &Message)
    {
        const auto Scene = mScenes.find(Message.GetDataBufferUWORD(0));
        // A scene that is not in mScenes gets an untouched header, still with M_REPLY_OK.
        cSceneHeader Header;
        if (Scene != mScenes.end()) {
            Header.mName = Scene->second.first;
            Header.mHasData = Scene->second.second > 0;
        }
        SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK, Header);
    }

    void Download(const cZuNetMessage &Message)
    {
        const UWORD Number = Message.GetDataBufferUWORD(0);
        // With eSendShortPart the request is granted but no part of a scene follows, and with
        // eStaySilent there is no answer at all. eForget downloads as usual, since it concerns
        // uploads only.
        if (mMood == eRefuse)
            Reply(Message, false);
        else if (mMood == eSendShortPart)
            Reply(Message, true);
        if (mMood != eAnswer && mMood != eForget)
            return;
        Fill(mScene, mScenes[Number].first, mScenes[Number].second);
        mTransfer.SendParts(Message.mConnectionId, Message.mSource, M_REPLY_OK, GetHandle());
        // Sent after the parts, so that the scene changes just when it has been read. A restore
        // meets this as well, when it reads scenes back.
        if (mOthersStore)
            InformEverybody(P_SCENE_HEADER_CHANGED, Number);
    }

    // One buffer for both directions: Download fills it for SendParts, and SceneGotInfo fills it
    // from an upload. It must be declared before mTransfer, which is constructed from it.
    cUnitScene mScene;
    cSceneUploaderDownloader mTransfer{mScene};
    UWORD mUpload = 0;
};

class cScenesArchiverRestorerTest : public cMessagingCoreTest {
protected:
    struct sResult {
        bool mBusy;
        bool mFailed;
        UWORD mScenesCopied;
        bool operator==(const sResult &) const = default;
    };

    // The archiver lives only during this call, so each copy starts afresh. mBusy is false if a
    // single Deliver was enough to finish.
    sResult Copy(bool Restore, const QString &Folder)
    {
        cScenesArchiverRestorer Archiver("SM Scenes Archiver", "Unit Scene Manager", Folder, Restore);
        Deliver();
        return {Archiver.IsBusy(), Archiver.HasFailed(), Archiver.GetScenesCopied()};
    }
    sResult Archive() { return Copy(false, mFolder.path()); }
    sResult Restore() { return Copy(true, mFolder.path()); }

    const QTemporaryDir mFolder;
};

TEST_F(cScenesArchiverRestorerTest, AnotherUnitGetsWhatWasArchived)
{
    using tScenes = decltype(cSceneManager::mScenes);
    // 70001 bytes need three data parts, 0 bytes none, and MAX_LENGTH is the limit. Scene 499 has
    // nothing but a name and must still be restored.
    const tScenes Scenes = {
        {0, {"First", 70001}}, {499, {"Last", 0}}, {CURRENT_SETTINGS_SCENE, {"Now", cSceneData::MAX_LENGTH}}};
    {
        // The block ends this manager, which unregisters itself, before the other one takes the
        // same name.
        cSceneManager Unit;
        Unit.mScenes = Scenes;
        EXPECT_EQ(Archive(), (sResult{false, false, NUMBER_OF_SCENES}));
    }
    const QDir Folder(mFolder.path());
    EXPECT_EQ(Folder.entryList(QDir::Files).size(), 501);
    EXPECT_TRUE(Folder.exists("Scene500.dat"));
    // Most scenes are empty, and go no other way than those that the folder lacks.
    for (int Scene = 3; Scene < 500; ++Scene)
        QFile::remove(Folder.filePath(QString("Scene%1.dat").arg(Scene)));

    cSceneManager Other;
    // Scene 1 still has its file, which holds an empty scene, while the file of scene 7 was
    // removed above. So the lock must be lifted on both ways to a deletion.
    Other.mLocked = {1, 7};
    EXPECT_EQ(Restore(), (sResult{false, false, NUMBER_OF_SCENES}));
    EXPECT_EQ(Other.mScenes, Scenes);
    // Of the 500 numbered scenes, all but 0 and 499.
    EXPECT_THAT(Other.mDeleted, SizeIs(498));
}

TEST_F(cScenesArchiverRestorerTest, ADamagedFileIsNeitherSentNorTakenForADeletedScene)
{
    cUnitScene Scene;
    Fill(Scene, "Good", 10);
    for (const UWORD Number : {UWORD(2), DAMAGED_SCENE, UWORD(5)}) {
        QFile File(QDir(mFolder.path()).filePath(QString("Scene%1.dat").arg(Number + 1)));
        File.open(QIODevice::WriteOnly);
        File << Scene;
        // 1000 bytes end inside the recall filter, hence the second trace below.
        if (Number == DAMAGED_SCENE)
            File.resize(1000);
    }
    cSceneManager Unit;
    ExpectErrorTrace("Scene5.dat");
    ExpectErrorTrace("Truncated SceneSafesOrRecallFilter");
    // The count includes the damaged scene, so it is the failure that tells of it.
    EXPECT_EQ(Restore(), (sResult{false, true, NUMBER_OF_SCENES}));
    EXPECT_THAT(Unit.mScenes, ElementsAre(Pair(2, Pair("Good", 10)), Pair(5, Pair("Good", 10))));
    // 500 numbered scenes without 2, 4 and 5. The current settings have no file either, but are
    // not deleted.
    EXPECT_THAT(Unit.mDeleted, SizeIs(497));
    EXPECT_THAT(Unit.mDeleted, testing::Not(testing::Contains(DAMAGED_SCENE)));
}

TEST_F(cScenesArchiverRestorerTest, AUnitThatStoresNothingHasNotRestoredIt)
{
    cSceneManager Unit;
    Unit.mScenes = {{7, {"Hall", 10}}};
    EXPECT_FALSE(Archive().mFailed);
    Unit.mMood = cSceneManager::eForget;
    EXPECT_FALSE(Restore().mFailed) << "it has them all";
    // What counts is what the unit holds in the end: with the archived 10 bytes the restore
    // succeeded though nothing was stored, and with 11 bytes the equal name does not help.
    Unit.mScenes[7] = {"Hall", 11};
    EXPECT_TRUE(Restore().mFailed) << "an old scene of the same name";
    Unit.mScenes.clear();
    EXPECT_EQ(Restore(), (sResult{false, true, NUMBER_OF_SCENES}));
}

TEST_F(cScenesArchiverRestorerTest, WhatOthersStoreMeanwhileIsNeitherSavedNorCalledRestored)
{
    cSceneManager Unit;
    Unit.mScenes = {{7, {"Hall", 10}}, {9, {"Bar", 10}}};
    EXPECT_FALSE(Archive().mFailed);
    Unit.mOthersStore = true;
    // Pages may be waiting for their links.
    gSystemBuilder->AddLinkCommandToList({.mSourcePath = "Late", .mDestinationPath = "Unit Scene Manager"});
    cScenesArchiverRestorer Archiver("Archiver", "Unit Scene Manager", mFolder.path(), true);
    Deliver();
    EXPECT_TRUE(Archiver.HasFailed());
    EXPECT_THAT(Archiver.GetScenes({cScenesArchiverRestorer::eChangedByOthers}), ElementsAre(7, 9));
    EXPECT_TRUE(Archive().mFailed);
}

TEST_F(cScenesArchiverRestorerTest, AFolderThatIsNotThereDeletesNothing)
{
    cSceneManager Unit;
    ExpectErrorTrace("Could not read folder");
    // A missing file stands for a scene to delete, so a missing folder must not pass for an empty
    // one, or the unit would lose its scenes.
    EXPECT_TRUE(Copy(true, mFolder.filePath("missing")).mFailed);
    EXPECT_THAT(Unit.mDeleted, IsEmpty());
}

TEST_F(cScenesArchiverRestorerTest, AnIncompleteCopySaysSo)
{
    const sResult Failed = {false, true, 0};
    EXPECT_EQ(Archive(), Failed) << "no scene manager";
    cSceneManager Unit;
    Unit.mMood = cSceneManager::eRefuse;
    EXPECT_EQ(Archive(), Failed) << "refused";
    // The failed archives left the folder empty, so this restore has only deletions to make, and
    // the mood refuses those too.
    EXPECT_TRUE(Restore().mFailed) << "its scenes are locked";
    Unit.mMood = cSceneManager::eSendShortPart;
    ExpectErrorTrace("Bad part of a scene, Step: 0, Length: 0");
    EXPECT_EQ(Archive(), Failed) << "a short part";
    EXPECT_TRUE(QDir(mFolder.path()).isEmpty());

    // Without an answer the copy is still under way after Deliver, so that a connection can end in
    // the middle of it. The end of another connection must not disturb it.
    Unit.mMood = cSceneManager::eStaySilent;
    cScenesArchiverRestorer Archiver("Archiver", "Unit Scene Manager", mFolder.path(), false);
    Deliver();
    Archiver.ConnectionTerminated(LOCAL_CONNECTION + 1, true);
    EXPECT_TRUE(Archiver.IsBusy());
    Archiver.ConnectionTerminated(LOCAL_CONNECTION, true);
    EXPECT_FALSE(Archiver.IsBusy());
    EXPECT_TRUE(Archiver.HasFailed());

    Unit.mMood = cSceneManager::eAnswer;
    ExpectErrorTrace("Could not write file");
    const cFullDisk Disk(1000);
    EXPECT_EQ(Archive(), Failed) << "disk full";
}

TEST_F(cScenesArchiverRestorerTest, ARestoreThatIsCutOffKnowsWhatTheUnitHas)
{
    cRecordingObject Unit("Unit Scene Manager");
    cScenesArchiverRestorer Archiver("Archiver", "Unit Scene Manager", mFolder.path(), true);
    Deliver();
    // The empty folder makes each numbered scene a deletion. The two successes finish scenes 0 and
    // 1, while the two refusals finish none. With 16 under way, those are 2 to 17, and 18 would be
    // next.
    for (const UWORD Answer : {M_REPLY_OK, M_REPLY_OK, M_REPLY_FAIL, M_REPLY_FAIL}) {
        Unit.Send(Archiver, Answer);
        Deliver();
    }
    Archiver.ConnectionTerminated(LOCAL_CONNECTION, true);
    EXPECT_EQ(Archiver.GetError(), "The connection to the unit has ended.");
    using tArchiver = cScenesArchiverRestorer;
    EXPECT_THAT(Archiver.GetScenes({tArchiver::eCopied}), ElementsAre(0, 1));
    EXPECT_THAT(Archiver.GetScenes({tArchiver::eUnderWay}), SizeIs(16));
    EXPECT_EQ(Archiver.GetScenes({tArchiver::eNotBegun}).front(), 18);
    EXPECT_EQ(Archiver.GetScenes({tArchiver::eNotBegun}).back(), CURRENT_SETTINGS_SCENE);
}

TEST_F(cScenesArchiverRestorerTest, AUnitThatSaysNothingIsGivenUpAfterThirtySeconds)
{
    const cRecordingObject Silent("Unit Scene Manager");
    for (const bool Restore : {false, true}) {
        cScenesArchiverRestorer Archiver("Archiver", "Unit Scene Manager", mFolder.path(), Restore);
        // Thirty seconds are 1500 ticks of 20 ms, so one tick less must leave the copy busy.
        Tick(1499);
        EXPECT_TRUE(Archiver.IsBusy());
        Tick();
        EXPECT_FALSE(Archiver.IsBusy());
        EXPECT_TRUE(Archiver.HasFailed());
    }
}

TEST_F(cScenesArchiverRestorerTest, AnUploadedSceneTravelsInItsParts)
{
    cUnitScene Scene;
    Fill(Scene, "Hall", 70001);
    cRecordingObject Unit("Unit");
    // The sender is a temporary that is gone before Deliver runs, so its messages must not depend
    // on it.
    cSceneUploaderDownloader(Scene).SendScene(LOCAL_CONNECTION, Unit.GetHandle(), 300);
    Deliver();
    std::vector<std::pair<int, int>> Messages;
    for (const cZuNetMessage &Message : Unit.mMessages)
        Messages.emplace_back(Message.mMethod, Message.mLength);
    // After the start come 329 bytes, the recall filter with a byte for each of its 33139 flags,
    // the data length in 4 bytes, and the data in parts of at most 35000: 70001 = 35000 + 35000 +
    // 1.
    EXPECT_THAT(Messages, ElementsAre(Pair(263, 2), Pair(264, 329), Pair(264, 33139), Pair(264, 4), Pair(264, 35000),
                                      Pair(264, 35000), Pair(264, 1)));
    // Numbers travel with the high byte first: 300 = 1 * 256 + 44, and below 70001 = 0x00011171.
    EXPECT_THAT(Unit.Received(263), ElementsAre(ElementsAre(1, 44)));
    EXPECT_THAT(Unit.Received(264).at(2), ElementsAre(0, 1, 0x11, 0x71));
}

} // namespace
