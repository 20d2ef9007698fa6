/*
 * Tests cUnitSceneManager with small objects that hold one byte each and a client that records
 * what it is sent. The fixture keeps the scene files under a folder of its own, and Start builds
 * the manager anew over the same files, as a restart would. Request sends one message, delivers it
 * and returns the OK and FAIL answers, while Heard lists the changes of parameters that the client
 * follows through Listen. The tests then check the bytes in the objects, in the stored scene or in
 * the file. Uploads have their own fixture, which replays recorded messages under chosen
 * connections.
 */
#include "FullDisk.h"
#include "UnitTest.h"

#include "base/FileLocations.h"
#include "model/mixer/MixerConfiguration.h"
#include "unit/scenes/UnitSceneManager.h"
#include "zunet/objects/ConnectionTable.h"
#include "zunet/objects/RegistryRouter.h"

#include <QDir>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using tBytes = std::vector<int>;

/// An object of the unit with one value.
class cValueObject : public cUnitObject {
public:
    explicit cValueObject(const std::string &Name, UBYTE Value = 0) : cUnitObject(Name, 0), mValue(Value) { }
    // Leaves the registry while the overrides of this class can still be called; in the destructor
    // of the base class they no longer could.
    ~cValueObject() override { Unregister(); }

    // Plays the part of a real object and can be told to misbehave. A request for the status goes
    // to the base class, is refused or gets no answer, depending on mMood. Updates are caught only
    // while tracking is on; otherwise they take the usual way through the base class.
    void EntrypointMessage(cZuNetMessage &Message) override
    {
        mOthersWaited.push_back(cPeerWaits::Is(5));
        const bool IsUpdate = Message.mMethod == M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE ||
                              Message.mMethod == M_ALL_RELATIVE_UPDATE_CURRENT_STORE;
        if (Message.mMethod == M_CURRENT_STORE_TRACKING_CHANGES) {
            mTracks = Message.GetDataBufferUBYTE(0);
        } else if (IsUpdate && mTracks) {
            // An entry is the method followed by the data, so method 15 with the bytes 1 and 3
            // becomes {15, 1, 3}.
            mUpdates.push_back({Message.mMethod});
            mUpdates.back().insert(mUpdates.back().end(), Message.mData.get(), Message.mData.get() + Message.mLength);
            // The update itself is not applied. The answer is the object's present value, and that
            // is what the updated scene holds afterwards.
            SendStatus(Message.mConnectionId, Message.mSource);
        } else if (Message.mMethod != M_ALL_GET_CURRENT_STORE || mMood == eAnswers) {
            cUnitObject::EntrypointMessage(Message);
        } else if (mMood == eRefuses) {
            Reply(Message, false);
        }
    }

    void LoadDefaultsAndInform() override { mValue = 0; }

    UBYTE mValue;
    enum { eAnswers, eRefuses, eIsSilent } mMood = eAnswers;
    bool mTracks = false;
    bool mIsRecalled = false;
    std::vector<tBytes> mUpdates;
    /// With each message that came.
    std::vector<bool> mOthersWaited;

protected:
    // The status is two bytes, a fixed 1 and then the value. Hence SetStatus and ValueIn read the
    // byte at index 1, and stored records end in pairs such as 1, 3.
    void GetStatus(cFieldWriter &Status) const override { Status.Field(UBYTE(1), mValue); }
    void SetStatus(const cZuNetMessage &Status, bool Recall) override
    {
        mValue = Status.GetDataBufferUBYTE(1);
        mIsRecalled = Recall;
    }
};

class cUnitSceneManagerTest : public cUnitTest {
protected:
    // The folder and the unit type come first, because Start opens the storage. The two ways of
    // the first zone go with mWay, whose name is that of a crossover way.
    cUnitSceneManagerTest()
    {
        cFileLocations::SetRoot(mFolder.filePath("Unit %1"));
        cFileLocations::ConfigureForUnitType(nZemUnitType::ZEM_16_MOBBET);
        mConfiguration.SetNumberOfZones(2);
        mConfiguration.SetXOverWays(0, 2);
        Start();
    }

    void Start()
    {
        // The old manager was given the storage, so it must be gone before the storage is
        // reopened.
        mManager.reset();
        ReopenStorage();
        mManager.emplace(*mStorage, mConfiguration, [this](const sRecall &Recall) {
            mRecall = Recall;
            // The callback also comes when no recall is under way. mRecall takes every call, but
            // mRecalls keeps only those of a recall at work, so its last entry tells how the
            // latest one was done.
            if (Recall.mIsUnderWay)
                mRecalls.push_back(Recall);
        });
        // Of the three objects only the gate gets a flag here, the one for the gate of the first
        // input. Tests that leave something out of a recall therefore watch mGate and use mMixer
        // as the one that is always recalled.
        mGate.SetRecallFlag(mRecall.mFilter.mInputs[0][sInputSceneSafeRecallFilter::eGate]);
    }

    /// The methods of the answers.
    template <class... tValues>
    tBytes Request(UWORD Method, const tValues &...Values)
    {
        // From here on the client's messages belong to this request alone, and so do Heard and
        // DataOfAnswer after it.
        mClient.mMessages.clear();
        mClient.Send(*mManager, Method, Values...);
        Deliver();
        tBytes Answers;
        // Status messages and parameters are passed over. An empty result means that no answer
        // came, as with a recall, and a comparison with OK also proves that there was just one.
        for (const cZuNetMessage &Message : mClient.mMessages) {
            if (Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL)
                Answers.push_back(Message.mMethod);
        }
        return Answers;
    }

    /// One that follows from what somebody has recalled under that number, here or on another unit.
    void RecallAfter(ULONG Number, UWORD Scene)
    {
        using nEmbeddedRecall::sStep;
        // The first step is this recall under a fresh number, the second the one it follows from.
        // Calls with the same Number belong to one chain and are undone together.
        Request(P_SCENE_EMBEDDED_RECALL, sStep{Scene, ++mLastNumber}, sStep{400, Number});
    }

    tBytes DataOfAnswer() const { return mClient.Received(M_REPLY_OK).at(0); }

    cSceneHeader Header(UWORD Scene)
    {
        cSceneHeader Header;
        EXPECT_EQ(Request(M_SCENE_GET_HEADER, Scene), OK);
        EXPECT_TRUE(Header.UnpackZuNetMessage(mClient.mMessages.at(0)));
        return Header;
    }

    /// The value that an object has in a scene; -1 when it has none.
    int ValueIn(UWORD Scene, const std::string &Object)
    {
        // The name travels behind a byte with its length.
        std::vector<UBYTE> Name(Object.begin(), Object.end());
        return Request(M_SCENE_GET_OBJECT, Scene, UBYTE(Name.size()), std::span(Name)) == OK ? DataOfAnswer().at(1)
                                                                                             : -1;
    }

    void Listen(std::initializer_list<UWORD> Parameters)
    {
        // Ties a parameter of the scene object to the same number at the client, so Heard can tell
        // parameters apart by their method.
        for (const UWORD Parameter : Parameters)
            Link({Parameter, Parameter, nScenes::OBJECT.mName, "Client"});
    }

    /// What the client has heard of parameters, as (parameter, word).
    std::vector<std::pair<int, int>> Heard() const
    {
        std::vector<std::pair<int, int>> Heard;
        for (const cZuNetMessage &Message : mClient.mMessages) {
            // Only parameters count. Answers and other messages with lower methods are left out,
            // as their data need not begin with the word that is read here.
            if (Message.mMethod >= PARAMETER_BASE)
                Heard.emplace_back(Message.mMethod, Message.GetDataBufferUWORD(0));
        }
        return Heard;
    }

    static QString FilePath(int Number)
    {
        // Files count from 1 and scenes from 0: scene 0 is in "Scene 1.dat" and scene 499 in
        // "Scene 500.dat". Tests pass the number of the file here.
        return cFileLocations::ScenesDirectory() + QString("Scene %1.dat").arg(Number);
    }

    static QByteArray ReadFile(int Number)
    {
        // A file that is not there reads as empty, which tests use to show that a scene has none.
        QFile File(FilePath(Number));
        return File.open(QFile::ReadOnly) ? File.readAll() : QByteArray();
    }

    static void WriteFile(int Number, const QByteArray &Content)
    {
        QDir().mkpath(cFileLocations::ScenesDirectory());
        QFile File(FilePath(Number));
        EXPECT_TRUE(File.open(QFile::WriteOnly) && File.write(Content) == Content.size());
    }

    inline static const tBytes OK = {M_REPLY_OK};
    inline static const tBytes FAIL = {M_REPLY_FAIL};

    cMixerConfiguration mConfiguration{16, 16};
    cRecordingObject mClient{"Client"};
    // The three start with different values, 1, 2 and 3, so a value that lands in the wrong object
    // is noticed.
    cValueObject mWay{"Limiter, XOver Zone 01 Way 02 - 02", 1};
    cValueObject mGate{"Gate Input Channel 01", 2};
    cValueObject mMixer{"Mixer", 3};
    sRecall mRecall;
    std::vector<sRecall> mRecalls;
    // Starts far above the numbers 76 to 78 and so on that tests give to chains, so a recall's own
    // number does not coincide with one of them.
    ULONG mLastNumber = 1000;
    // Stands last, so it is destroyed first, while the objects and the mRecall that its callback
    // writes to still exist.
    std::optional<cUnitSceneManager> mManager;
};

TEST_F(cUnitSceneManagerTest, StoresRecallsAndUndoes)
{
    Listen({P_SCENE_CURRENT, P_SCENE_HEADER_CHANGED, P_SCENE_RECALL_STARTED, P_SCENE_RECALL_COMPLETE});
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(7)), OK);
    EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_HEADER_CHANGED, 7)));
    EXPECT_EQ(Header(7).mName, "Preset 8");

    // Both leave their stored values, so the recall has something to bring back and the undo
    // something to return to.
    mMixer.mValue = mGate.mValue = 9;
    EXPECT_THAT(Request(P_SCENE_RECALL, UWORD(7)), IsEmpty());
    EXPECT_EQ(mMixer.mValue, 3);
    EXPECT_EQ(mGate.mValue, 2);
    EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_CURRENT, 7), std::pair(P_SCENE_RECALL_STARTED, 7),
                                     std::pair(P_SCENE_RECALL_COMPLETE, 7)));

    Request(M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mMixer.mValue, 9);
    EXPECT_EQ(mGate.mValue, 9);
    // No scene was current before the recall, so the undo returns to NO_SCENE. Neither the start
    // nor the completion of a recall is announced for an undo.
    EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_CURRENT, NO_SCENE)));
}

TEST_F(cUnitSceneManagerTest, WhatOthersSetDuringARecallComesAfterIt)
{
    Request(M_SCENE_STORE, UWORD(7));
    mMixer.mOthersWaited.clear();
    Request(P_SCENE_RECALL, UWORD(7));
    // The mixer gets two messages, a request for its status and then the stored one, and the peers
    // have to wait during both.
    EXPECT_THAT(mMixer.mOthersWaited, ElementsAre(true, true)) << "What is kept for the undo, and what is recalled";
}

TEST_F(cUnitSceneManagerTest, UndoesTheLastRecallOnceWithAllThatFollowedFromIt)
{
    for (const UWORD Scene : {0, 1})
        EXPECT_EQ(Request(M_SCENE_STORE, Scene), OK);
    // Gives back Value itself when there was nothing to undo, and otherwise the value from before
    // the undone recall.
    const auto ChangeAndUndo = [&](UBYTE Value) {
        mMixer.mValue = Value;
        Request(M_SCENE_UNDO_RECALL);
        return int(mMixer.mValue);
    };
    EXPECT_EQ(ChangeAndUndo(4), 4) << "nothing was recalled";
    mMixer.mValue = 5;
    Request(P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(ChangeAndUndo(6), 5);
    EXPECT_EQ(ChangeAndUndo(7), 7) << "the recall is undone already";

    // The mixer stands at 8 when chain 77 begins. The 9 set later and the empty scene of chain 76
    // don't break that chain, so undoing its second recall goes back to 8 and not to 9.
    Request(P_SCENE_RECALL, UWORD(1));
    mMixer.mValue = 8;
    // Another unit's preset, and what that leads to here.
    RecallAfter(77, 0);
    mMixer.mValue = 9;
    // An empty one that an earlier recall has led to comes between.
    RecallAfter(76, 2);
    RecallAfter(77, 1);
    EXPECT_EQ(ChangeAndUndo(10), 8);
}

TEST_F(cUnitSceneManagerTest, ARecallThatHasChangedNothingIsUndoneWithTheOneBefore)
{
    for (const UWORD Scene : {0, 1})
        EXPECT_EQ(Request(M_SCENE_STORE, Scene), OK);
    // Both scenes hold 3 for the mixer. In the first row the second press of scene 0 finds 3 and
    // changes nothing, so the undo reaches back to the 9 and to scene 1. In the second the edit to
    // 7 is what the press changes, so the undo returns to 7. In the third a different scene is
    // recalled, which counts even though no value changes.
    const struct {
        const char *mWhat;
        UWORD mSecond;
        UBYTE mBetween, mUndone;
        UWORD mPrevious;
    } ROWS[] = {{"pressed twice", 0, 3, 9, 1}, {"edited in between", 0, 7, 7, 0}, {"another preset", 1, 3, 3, 0}};
    Listen({P_SCENE_CURRENT});
    for (const auto &Row : ROWS) {
        SCOPED_TRACE(Row.mWhat);
        Request(P_SCENE_RECALL, UWORD(1));
        mMixer.mValue = 9;
        Request(P_SCENE_RECALL, UWORD(0));
        mMixer.mValue = Row.mBetween;
        for (int Press = 0; Press < 2; ++Press)
            Request(P_SCENE_RECALL, Row.mSecond);
        Request(M_SCENE_UNDO_RECALL);
        EXPECT_EQ(mMixer.mValue, Row.mUndone);
        EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_CURRENT, Row.mPrevious)));
    }
}

TEST_F(cUnitSceneManagerTest, ARecallThatComesAgainLaterOrAfterAStoreIsUndoneByItself)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    // The same scene twice would be undone in one go to 9. A store in between, or 3000 ticks,
    // separates the two, so the undo only takes back the second recall and leaves 3.
    const std::pair<const char *, std::function<void()>> BETWEEN[] = {
        {"stored", [&] { Request(M_SCENE_STORE, UWORD(0)); }},
        {"a minute later",
         [&] {
             for (int Tick = 0; Tick < 3000; ++Tick)
                 mManager->ActionTick();
         }},
    };
    for (const auto &[What, Happen] : BETWEEN) {
        mMixer.mValue = 9;
        Request(P_SCENE_RECALL, UWORD(0));
        Happen();
        Request(P_SCENE_RECALL, UWORD(0));
        Request(M_SCENE_UNDO_RECALL);
        EXPECT_EQ(mMixer.mValue, 3) << What;
    }
}

TEST_F(cUnitSceneManagerTest, AnUndoLeavesAloneWhatThePresetDoesNotHold)
{
    // The scene holds the gate alone. The mixer's edits to 7 and 8 lie outside it, so the second
    // recall counts as a repetition: the undo brings the gate back to the 9 from before the first
    // one and leaves the mixer at 8.
    EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "Gate Input Channel 01"), OK);
    mGate.mValue = 9;
    for (const UBYTE Edit : {7, 8}) {
        Request(P_SCENE_RECALL, UWORD(0));
        EXPECT_EQ(mGate.mValue, 2);
        mMixer.mValue = Edit;
    }
    Request(M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mGate.mValue, 9);
    EXPECT_EQ(mMixer.mValue, 8);
}

/// A scene file up to the length of its data.
QByteArray BeginOfFile(const QByteArray &Name, const QByteArray &Flags)
{
    // The name is filled up with zeros to 320 bytes, so whatever follows has a fixed place: the
    // flags begin at byte 322 and the length of the data at byte 33472.
    return "\1\2" + Name + QByteArray(320 - Name.size(), 0) + Flags + ";\3" + QByteArray(33139, 1) + "\xBA\1";
}

TEST_F(cUnitSceneManagerTest, RecallsTheScenesThatAreOnlyInMemory)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    mMixer.mValue = 9;
    // This takes the mixer from 9 to 3. It stays at 3 with 0xFFFE, while 0xFFFD brings back the 9
    // from before the recall.
    Request(P_SCENE_RECALL, UWORD(0));
    Request(P_SCENE_RECALL, UWORD(0xFFFE));
    EXPECT_EQ(mMixer.mValue, 3);
    Request(P_SCENE_RECALL, UWORD(0xFFFD));
    EXPECT_EQ(mMixer.mValue, 9);
}

TEST_F(cUnitSceneManagerTest, KeepsEachSceneInAFileOfAFixedForm)
{
    // Each record has its length in two bytes, then the name, a zero and the status. For the mixer
    // that is 5 + 1 + 2 = 8, for the gate 21 + 1 + 2 = 24, or 0x18. With the length bytes the
    // three records take 39 + 26 + 10 = 75 bytes, which is the 0x4B in front of them. The size is
    // given because the text contains zeros.
    const QByteArray Records("\0\x25Limiter, XOver Zone 01 Way 02 - 02\0\1\1"
                             "\0\x18Gate Input Channel 01\0\1\2"
                             "\0\x08Mixer\0\1\3",
                             75);
    const QByteArray File =
        BeginOfFile("Preset 500", QByteArray("\0\1\1\1\0\0\0", 7)) + QByteArray("\0\0\0\x4B", 4) + Records + 'I';
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(499)), OK);
    EXPECT_EQ(ReadFile(500), File);

    QByteArray Other = File;
    // The byte before the closing 'I' is the value of the mixer, the last record. Written as the
    // file of scene 0, it shows that files are also read in this form.
    Other[File.size() - 2] = 77;
    WriteFile(1, Other);
    Request(P_SCENE_RECALL, UWORD(0));
    EXPECT_EQ(mMixer.mValue, 77);
}

TEST_F(cUnitSceneManagerTest, WorksOffRequestsOneAfterTheOther)
{
    cRecordingObject Other("Other client");
    // Nothing is delivered until all six requests are waiting. Each relies on those before it: the
    // name and the recall need the stored scene 0, and the deletion must come after the store of
    // scene 1.
    mClient.Send(*mManager, M_SCENE_STORE, UWORD(0));
    Other.Send(*mManager, M_SCENE_STORE, UWORD(1));
    mClient.Send(*mManager, M_SCENE_SET_NAME, UWORD(0), "Hall");
    Other.Send(*mManager, P_SCENE_RECALL, UWORD(0));
    Other.Send(*mManager, M_SCENE_ADD_OBJECT, UWORD(2), "Mixer");
    mClient.Send(*mManager, M_SCENE_DELETE, UWORD(1));
    Deliver();
    // Three are the store, the name and the deletion. The other client gets two for its store and
    // the added object, since a recall has no answer.
    EXPECT_THAT(mClient.Received(M_REPLY_OK), testing::SizeIs(3));
    EXPECT_THAT(Other.Received(M_REPLY_OK), testing::SizeIs(2));
    EXPECT_EQ(Header(0).mName, "Hall");
    EXPECT_EQ(ValueIn(0, "Mixer"), 3);
    EXPECT_EQ(ValueIn(1, "Mixer"), -1);
    EXPECT_EQ(ValueIn(2, "Mixer"), 3);
    EXPECT_EQ(ValueIn(2, "Gate Input Channel 01"), -1);
}

TEST_F(cUnitSceneManagerTest, KeepsTheOldSceneWhenObjectsRefuseOrSayNothing)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    mWay.mValue = 9;
    ExpectErrorTrace("M_REPLY_FAIL in ADD_OBJECT_TO_SCENE_ACTION for Mixer");
    ExpectErrorTrace("No answer from Gate Input Channel 01");
    mMixer.mMood = cValueObject::eRefuses;
    mGate.mMood = cValueObject::eIsSilent;
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), FAIL);
    // The way did answer with 9, but a store counts only when all objects have answered, so the
    // old 1 is still there.
    EXPECT_EQ(ValueIn(0, "Limiter, XOver Zone 01 Way 02 - 02"), 1);
    EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "Mixer"), FAIL);
    EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "No such object"), FAIL);

    // A failed store must not block the manager: once the objects answer again, the same request
    // succeeds.
    mMixer.mMood = mGate.mMood = cValueObject::eAnswers;
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    EXPECT_EQ(ValueIn(0, "Limiter, XOver Zone 01 Way 02 - 02"), 9);
}

TEST_F(cUnitSceneManagerTest, ARescanGivesEverySceneAFileAndSparesDamagedOnes)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    const QByteArray Stored = ReadFile(1);
    // Scene 1 gets a file that can't be read as a scene. The rescan must leave its bytes alone,
    // although it makes files for scenes that have none.
    WriteFile(2, "damaged");
    ExpectErrorTrace("");
    mManager->RescanAllScenes();
    EXPECT_EQ(ReadFile(1), Stored);
    EXPECT_EQ(ReadFile(2), "damaged");
    EXPECT_FALSE(ReadFile(500).isEmpty());
}

TEST_F(cUnitSceneManagerTest, KeepsTheOldSceneWhenTheDiskIsFull)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    Listen({P_SCENE_HEADER_CHANGED});
    mMixer.mValue = 9;
    ExpectErrorTrace("Could not write file");
    {
        // The disk is full only inside these braces. The checks behind them read the old scene
        // with room on the disk again.
        const cFullDisk Full(1000);
        EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), FAIL);
        EXPECT_EQ(Request(M_SCENE_SET_NAME, UWORD(0), "Hall"), FAIL);
        EXPECT_EQ(Request(M_SCENE_STORE, UWORD(1)), FAIL);
        EXPECT_THAT(Heard(), IsEmpty());
    }
    EXPECT_EQ(ValueIn(0, "Mixer"), 3);
    EXPECT_EQ(Header(0).mName, "Preset 1");
    EXPECT_FALSE(Header(1).mHasData);
}

TEST_F(cUnitSceneManagerTest, LeavesAFileAloneThatItCantRead)
{
    const QByteArray Begin = BeginOfFile("Hall", QByteArray("\0\1\1\1\0\0\0", 7));
    // The length says 12 bytes: a good record of 10 for the mixer and two of rubbish. Read as the
    // length of a next record, 0x7777 would reach far behind the end. The other damaged file
    // breaks off within the four bytes of the length.
    const QByteArray RecordThenRubbish("\0\0\0\xC\0\x08Mixer\0\1\5\x77\x77I", 17);
    ExpectErrorTrace("Damaged record in scene data");
    ExpectErrorTrace("Scene");
    ExpectErrorTrace("Preset 1 is damaged and was not recalled");
    Listen({P_SCENE_CURRENT, P_SCENE_RECALL_STARTED, P_SCENE_RECALL_COMPLETE});
    for (const QByteArray &Damaged : {Begin + "...", Begin + RecordThenRubbish}) {
        WriteFile(1, Damaged);
        EXPECT_EQ(Request(M_SCENE_SET_NAME, UWORD(0), "Ball"), FAIL);
        EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "Mixer"), FAIL);
        // This request has no answer to check. That it leaves the file alone shows in the
        // comparison at the end of the loop.
        Request(M_SCENE_SET_LOCKED, UWORD(0), true);
        for (const UWORD Method : {0x1000, 0x1002, 261, 271}) {
            EXPECT_EQ(Request(Method, UWORD(0)), FAIL) << Method;
            EXPECT_THAT(Heard(), IsEmpty()) << Method;
        }
        Request(P_SCENE_POWER_UP, UWORD(0));
        // A damaged scene gives false, whereas an empty one counts as recalled, as
        // AnEmptySceneLeavesTheLastOneAndItsUndo shows.
        EXPECT_FALSE(mManager->RecallPowerupScene());
        EXPECT_EQ(ReadFile(1), Damaged);
    }
    // A store may replace damaged data. The name "Hall" survives because the head of the file, in
    // front of the data, is still good.
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    EXPECT_EQ(ValueIn(0, "Mixer"), 3);
    EXPECT_EQ(Header(0).mName, "Hall");
}

TEST_F(cUnitSceneManagerTest, EditsStoredScenes)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    EXPECT_EQ(Request(M_SCENE_SET_NAME, UWORD(0), "A name of more than 20 letters"), OK);
    EXPECT_EQ(Request(M_SCENE_SET_DESCRIPTION, UWORD(0), "For the morning"), OK);
    EXPECT_THAT(Request(M_SCENE_SET_LOCKED, UWORD(0), true), IsEmpty());
    cSceneHeader Expected;
    // The name is cut after 20 characters, the last of which is the space behind "than".
    Expected.mName = "A name of more than ";
    Expected.mComment = "For the morning";
    Expected.mIsLocked = Expected.mHasData = true;
    EXPECT_TRUE(Header(0) == Expected);

    // What is locked stays as it is.
    for (const UWORD Method : {M_SCENE_SET_NAME, M_SCENE_SET_DESCRIPTION, M_SCENE_ADD_OBJECT, M_SCENE_REMOVE_OBJECTS})
        EXPECT_EQ(Request(Method, UWORD(0), "Mixer"), FAIL);
    for (const UWORD Method : {M_SCENE_STORE, M_SCENE_DELETE})
        EXPECT_EQ(Request(Method, UWORD(0)), FAIL);
    EXPECT_TRUE(Header(0) == Expected);

    Request(M_SCENE_SET_LOCKED, UWORD(0), false);
    EXPECT_EQ(Request(M_SCENE_DELETE, UWORD(0)), OK);
    EXPECT_TRUE(Header(0) == cSceneHeader());
    EXPECT_EQ(ReadFile(1), QByteArray());
}

TEST_F(cUnitSceneManagerTest, AnUndoLeavesAloneWhatTheRecallHasLeftOut)
{
    const cUnitSceneSafesOrRecallFilter All;
    cUnitSceneSafesOrRecallFilter AllButTheGate;
    AllButTheGate.mInputs[0][sInputSceneSafeRecallFilter::eGate] = false;
    const struct {
        cUnitSceneSafesOrRecallFilter mFilter;
        std::optional<cUnitSceneSafesOrRecallFilter> mFollower;
        int mGate;
    } ROWS[] = {{AllButTheGate, {}, 6}, {AllButTheGate, AllButTheGate, 6}, {AllButTheGate, All, 4}, {All, {}, 4}};
    for (const UWORD Scene : {0, 1})
        EXPECT_EQ(Request(M_SCENE_STORE, Scene), OK);
    cValueObject Player("Playback Manager");
    EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "Playback Manager"), OK);
    ULONG Chain = 77;
    // Each row takes a new number for its chain, otherwise its recall would join that of the row
    // before and the undo would go too far back.
    for (const auto &Row : ROWS) {
        mMixer.mValue = 9;
        mGate.mValue = 4;
        Request(M_SCENE_SET_RECALL_FILTERS, UWORD(0), Row.mFilter);
        RecallAfter(++Chain, 0);
        if (Row.mFollower) {
            // Somebody is at work while it waits.
            mGate.mValue = 5;
            Request(M_SCENE_SET_RECALL_FILTERS, UWORD(1), *Row.mFollower);
            RecallAfter(Chain, 1);
        }
        EXPECT_EQ(mMixer.mValue, 3);
        mGate.mValue = 6;
        // Cleared after the recall, so only the undo could set it again.
        Player.mIsRecalled = false;
        Request(M_SCENE_UNDO_RECALL);
        EXPECT_FALSE(Player.mIsRecalled) << "no track starts";
        EXPECT_EQ(mMixer.mValue, 9);
        EXPECT_FALSE(mRecalls.back().mGlides);
        EXPECT_EQ(mGate.mValue, Row.mGate);
    }
}

TEST_F(cUnitSceneManagerTest, ARepeatedRecallIsUndoneAlsoWhenOthersAreAtWorkOutsideItsScope)
{
    cUnitSceneSafesOrRecallFilter AllButTheGate;
    AllButTheGate.mInputs[0][sInputSceneSafeRecallFilter::eGate] = false;
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    Request(M_SCENE_SET_RECALL_FILTERS, UWORD(0), AllButTheGate);
    mMixer.mValue = 9;
    // The first pass takes the mixer from 9 to 3, and the others find it there. The changed gate
    // is outside the scope and doesn't make them recalls of their own, so one undo reaches the 9
    // and leaves the gate at 6.
    for (const UBYTE Gate : {4, 5, 6}) {
        Request(P_SCENE_RECALL, UWORD(0));
        mGate.mValue = Gate;
    }
    Request(M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mMixer.mValue, 9);
    EXPECT_EQ(mGate.mValue, 6);
}

TEST_F(cUnitSceneManagerTest, ARepeatedRecallIsUndoneAlsoWhenAnotherOneFollowsEachTime)
{
    for (const UWORD Scene : {0, 1}) {
        EXPECT_EQ(Request(M_SCENE_STORE, Scene), OK);
        // Scene 0 is stored with 3 for the mixer and scene 1 with 4, so the two recalls of a chain
        // do change something each time.
        ++mMixer.mValue;
    }
    mMixer.mValue = 9;
    for (const ULONG Chain : {77, 78}) {
        RecallAfter(Chain, 0);
        RecallAfter(Chain, 1);
        EXPECT_EQ(mMixer.mValue, 4);
    }
    // The second chain starts and ends at 4. Taken as a whole it has changed nothing, so the undo
    // goes back past it to the 9 from before the first chain.
    Request(M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mMixer.mValue, 9);
}

TEST_F(cUnitSceneManagerTest, RecallsWithTheFiltersOfTheScene)
{
    cUnitSceneSafesOrRecallFilter Filter;
    Filter.mInputs[3][sInputSceneSafeRecallFilter::eMute] = false;
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    EXPECT_THAT(Request(M_SCENE_SET_RECALL_FILTERS, UWORD(0), Filter), IsEmpty());
    EXPECT_FALSE(Header(0).mAreAllFiltersSet);

    EXPECT_EQ(Request(M_SCENE_GET_RECALL_FILTERS, UWORD(0)), OK);
    // The expected bytes come from packing the same filter, so the answer must be the whole record
    // and not just the flag that was changed.
    cZuNetMessage Expected;
    PackRecord(Expected, Filter);
    EXPECT_TRUE(std::ranges::equal(DataOfAnswer(), std::span(Expected.mData.get(), Expected.mLength)));

    Request(P_SCENE_RECALL, UWORD(0));
    ASSERT_EQ(mRecalls.size(), 1u);
    EXPECT_TRUE(mRecalls[0].mGlides);
    // The scene knows only one zone.
    Filter.SetZone(1, false);
    EXPECT_TRUE(std::ranges::equal(mRecalls[0].mFilter.Entries(), Filter.Entries()));
}

TEST_F(cUnitSceneManagerTest, APresetThatLosesTheLastThingItDoesKeepsItsName)
{
    EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "Mixer"), OK);
    EXPECT_EQ(Request(M_SCENE_SET_NAME, UWORD(0), "Closing time"), OK);
    EXPECT_EQ(Request(M_SCENE_REMOVE_OBJECTS, UWORD(0), "Mixer"), OK);
    EXPECT_FALSE(Header(0).mHasData);
    EXPECT_EQ(Header(0).mName, "Closing time");
}

TEST_F(cUnitSceneManagerTest, CopiesWithoutNameAndEmbeddedRecalls)
{
    cValueObject Embedded(EMBEDDED_RECALL, 1);
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    // Adds three embedded recalls with the values 1, 2 and 3. Unlike other objects they pile up in
    // a scene instead of replacing each other.
    for (Embedded.mValue = 1; Embedded.mValue < 4; ++Embedded.mValue)
        EXPECT_EQ(Request(M_SCENE_ADD_OBJECT, UWORD(0), "Embedded Scene Recall"), OK);
    EXPECT_TRUE(Header(0).mHasEmbeddedRecall);

    // Nothing was copied yet.
    Request(M_SCENE_PASTE, UWORD(0));
    EXPECT_EQ(ValueIn(0, "Mixer"), 3);
    Request(M_SCENE_COPY, UWORD(0));
    Request(M_SCENE_PASTE, UWORD(12));
    EXPECT_EQ(Header(12).mName, "Scene 13");
    EXPECT_FALSE(Header(12).mHasEmbeddedRecall);
    EXPECT_EQ(ValueIn(12, "Mixer"), 3);

    ExpectErrorTrace("Ask to remove embedded recall that doesn't exist - EmbeddedRecallNumber = 3");
    // The indexes count from 0, so 3 is behind the last and only leaves a trace. Removing 0 leaves
    // the values 2 and 3, and removing 1 then takes the 3 away, which leaves the 2.
    for (const UWORD Index : {3, 0, 1})
        Request(M_SCENE_REMOVE_EMBEDDED_RECALL, UWORD(0), Index);
    EXPECT_EQ(ValueIn(0, EMBEDDED_RECALL), 2);

    // Storing again keeps what was added by hand, and so does removing something else.
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    // The request takes pairs of scene and name. Scene 5 is empty, and the answer is still OK. The
    // embedded object stands at 4 by now, so the 2 below shows that the store has not read it
    // anew.
    EXPECT_EQ(Request(M_SCENE_REMOVE_OBJECTS, UWORD(0), "Mixer", UWORD(5), "Mixer"), OK);
    EXPECT_EQ(ValueIn(0, EMBEDDED_RECALL), 2);
    EXPECT_EQ(ValueIn(0, "Mixer"), -1);
    EXPECT_EQ(Request(M_SCENE_REMOVE_OBJECTS, UWORD(0), "Embedded Scene Recall"), OK);
    EXPECT_FALSE(Header(0).mHasEmbeddedRecall);
}

/// Uploads by clients behind connections.
class cSceneUploadTest : public cUnitSceneManagerTest {
protected:
    /// The messages of an upload in which "Mixer" has that value.
    std::vector<cZuNetMessage> Upload(UWORD SceneNumber, UBYTE Value)
    {
        // Has the scene sent to the recording client and returns the messages, which tests then
        // replay to the manager whole, cut or changed. This clears what the client had recorded
        // before.
        cUnitScene Scene;
        Scene.mHeader.mName = "Upload " + std::to_string(Value);
        // Several pieces.
        Scene.mData.AddObject("Unknown object", std::vector<UBYTE>(60000, Value));
        Scene.mData.AddObject("Mixer", {{1, Value}});
        mClient.mMessages.clear();
        cSceneUploaderDownloader(Scene).SendScene(LOCAL_CONNECTION, mClient.GetHandle(), SceneNumber);
        Deliver();
        return mClient.mMessages;
    }

    // Sends a piece as if from that object behind that connection. The two numbers together tell
    // one uploading client from another.
    void Send(cZuNetMessage Message, UWORD ConnectionId, UWORD Handle = 0)
    {
        Message.mConnectionId = ConnectionId;
        Message.mSource = Handle;
        Message.mDestination = mManager->GetHandle();
        gRegistryRouter->PostLocalMessage(Message);
        Deliver();
    }
};

TEST_F(cSceneUploadTest, ClientsAtTheSameTimeDontMeet)
{
    const auto First = Upload(0, 11);
    const auto Second = Upload(1, 22);
    // The pieces of both uploads alternate. The third sender shares the connection of the first
    // but has another handle, and it leaves out the first piece, so its pieces must neither join
    // the first upload nor make one of their own.
    for (std::size_t i = 0; i < First.size(); ++i) {
        Send(First[i], 1);
        Send(Second[i], 2);
        // Another object of the first client.
        if (i > 0)
            Send(Second[i], 1, 55);
    }
    EXPECT_EQ(ValueIn(0, "Mixer"), 11);
    EXPECT_EQ(ValueIn(1, "Mixer"), 22);
    EXPECT_EQ(Header(0).mName, "Upload 11");
}

TEST_F(cSceneUploadTest, AFloodOfRequestsIsRefusedAndHoldsUpNobodyForLong)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    Listen({P_SCENE_RECALL_COMPLETE});
    const auto Parts = Upload(1, 11);
    cZuNetMessage Recall;
    Recall.SetValues(UWORD(0));
    Recall.mMethod = P_SCENE_RECALL;
    Recall.mSource = 0;
    // Only queues the message. Everything piles up until the Request further down delivers it.
    const auto Post = [this](cZuNetMessage Message, UWORD ConnectionId) {
        Message.mConnectionId = ConnectionId;
        Message.mDestination = mManager->GetHandle();
        gRegistryRouter->SendLocalMessage(Message);
    };

    // Two clients that have left, and one whose upload loses a piece of its data.
    for (const UWORD ConnectionId : {1, 2}) {
        for (int i = 0; i < 2000; ++i)
            Post(Recall, ConnectionId);
        mManager->ConnectionTerminated(ConnectionId, false);
    }
    // These take up most of what one client may have waiting, so the pieces that follow don't all
    // get in.
    for (int i = 0; i < 595; ++i)
        Post(Recall, 3);
    for (const cZuNetMessage &Part : Parts)
        Post(Part, 3);
    ExpectErrorTrace("Too many requests for scenes");
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(2)), OK);
    // Of the 4000 recalls of the two that have left 600 are carried out, and all 595 of the third
    // client. The store of another client succeeds in spite of them.
    EXPECT_NEAR(int(Heard().size()), 600 + 595, 1) << "recalls";
    // A later piece must not complete the broken upload, so scene 1 still has no file.
    Send(Parts[4], 3);
    EXPECT_EQ(ReadFile(2), QByteArray());
}

TEST_F(cSceneUploadTest, ACutOrBadUploadChangesNothing)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    const QByteArray Before = ReadFile(1);
    auto Parts = Upload(0, 11);
    // All but the last piece arrive before the connection ends. A new connection with the same
    // number then sends that last piece, which must not complete the old upload.
    for (const cZuNetMessage &Part : std::span(Parts).first(Parts.size() - 1))
        Send(Part, 1);
    mManager->ConnectionTerminated(1, true);
    Send(Parts.back(), 1);
    EXPECT_EQ(ReadFile(1), Before);

    ExpectErrorTrace("Scene data too long: 400001");
    ExpectErrorTrace("Bad part of a scene");
    // The index of the message that carries the length of the data. It is overwritten with a
    // length above the limit, so this piece is refused and those behind it have no upload to
    // belong to.
    constexpr std::size_t LENGTH_PART = 3;
    Parts[LENGTH_PART].SetValues(ULONG(400001));
    for (const cZuNetMessage &Part : Parts)
        Send(Part, 1);
    EXPECT_EQ(ReadFile(1), Before);
}

TEST_F(cSceneUploadTest, CurrentSettingsComeAndGoLikeAScene)
{
    const cValueObject Card("Port B MADI Mk2", 4);
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    // There must be a recall to undo. The upload then replaces the settings kept for that undo,
    // which is how its 11 gets into the mixer.
    Request(P_SCENE_RECALL, UWORD(0));
    for (const cZuNetMessage &Part : Upload(CURRENT_SETTINGS_SCENE, 11))
        Send(Part, 1);
    Request(M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mMixer.mValue, 11);
    // The upload has no gate, so the undo sets its default of 0 and not the 2 it had.
    EXPECT_EQ(mGate.mValue, 0) << "what they lack is as new";
    EXPECT_EQ(Card.mValue, 4) << "an offline unit has none, and no say in its settings";

    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(3)), OK);
    Listen({P_SCENE_CURRENT});
    Request(P_SCENE_RECALL, UWORD(3));
    Request(P_SCENE_POWER_UP, UWORD(5));
    mClient.mMessages.clear();
    mClient.Send(*mManager, M_SCENE_DOWNLOAD, CURRENT_SETTINGS_SCENE);
    Deliver();
    EXPECT_THAT(Heard(), IsEmpty()) << "a backup changes nothing";
    cUnitScene Scene;
    cSceneUploaderDownloader Transfer(Scene);
    auto Progress = cSceneUploaderDownloader::eMoreToCome;
    // Feeds the download to the receiving side of the transfer. It must report completion with the
    // very last message.
    for (const cZuNetMessage &Part : mClient.mMessages)
        Progress = Transfer.SceneGotInfo(Part);
    EXPECT_EQ(Progress, cSceneUploaderDownloader::eSceneComplete);
    ULONG Offset = 0;
    ASSERT_TRUE(Scene.FindObjectInScene(nScenes::OBJECT.mName, Offset));
    // The settings contain the state of the scene object too. The bytes 0 and 5 are the power-up
    // scene set above, high byte first.
    EXPECT_TRUE(std::ranges::equal(Scene.mData.GetObject(Offset)->mStatus, tBytes{2, 0, 5, 1}));
}

TEST_F(cSceneUploadTest, TheLoopbackTestCopiesTheFirstScene)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(0)), OK);
    Request(M_SCENE_LOOPBACK_TEST);
    // The copy goes to file 502, behind the 500 files of the ordinary scenes.
    EXPECT_EQ(ReadFile(502), ReadFile(1));
}

TEST_F(cUnitSceneManagerTest, RecallsThePowerUpSceneAtStart)
{
    EXPECT_FALSE(mManager->RecallPowerupScene());
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(4)), OK);
    Request(P_SCENE_POWER_UP, UWORD(4));
    mMixer.mValue = 9;
    // The new manager knows the scene only from the storage. The call below merely begins the
    // recall, so the value is checked after the delivery.
    Start();
    EXPECT_TRUE(mManager->RecallPowerupScene());
    Deliver();
    EXPECT_EQ(mMixer.mValue, 3);
}

TEST_F(cUnitSceneManagerTest, WhoSetsThePowerUpSceneWhileAnotherIsStoredIsToldWhatHeHasSet)
{
    constexpr UWORD ANSWER = 0x1100;
    // None of the three is delivered at once, so the client asks for the parameter while the store
    // is still to be done. It must hear the 4 and not the setting from before.
    mClient.Send(*mManager, M_SCENE_STORE, UWORD(4));
    mClient.Send(*mManager, P_SCENE_POWER_UP, UWORD(4));
    mClient.Send(*mManager, M_OBJECT_ADD_TO_INFORM_LIST, LOCAL_CONNECTION, mClient.GetHandle(), ANSWER,
                 UWORD(P_SCENE_POWER_UP), false, true);
    Deliver();
    EXPECT_THAT(Heard(), ElementsAre(std::pair(ANSWER, 4)));
}

TEST_F(cUnitSceneManagerTest, AnEmptySceneLeavesTheLastOneAndItsUndo)
{
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(7)), OK);
    mMixer.mValue = 9;
    Request(P_SCENE_RECALL, UWORD(7));
    Listen({P_SCENE_CURRENT, P_SCENE_LAST_EMBEDDED_RECALL, P_SCENE_RECALL_STARTED, P_SCENE_RECALL_COMPLETE});
    for (const UWORD Method : {P_SCENE_RECALL, P_SCENE_EMBEDDED_RECALL}) {
        // MIDI asks for one behind the last, too.
        for (const UWORD Scene : {8, 500}) {
            Request(Method, Scene);
            EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_RECALL_COMPLETE, Scene)));
        }
    }
    Request(M_SCENE_UNDO_RECALL);
    EXPECT_EQ(mMixer.mValue, 9);

    Request(P_SCENE_POWER_UP, UWORD(8));
    bool Recalled = false;
    // An empty power-up scene is no failure: the call gives true and the function it was given
    // still runs.
    EXPECT_TRUE(mManager->RecallPowerupScene([&] { Recalled = true; }));
    Deliver();
    EXPECT_TRUE(Recalled);
}

TEST_F(cUnitSceneManagerTest, EmbeddedRecallsBecomeCurrentOnlyWhenTracked)
{
    for (const UWORD Scene : {6, 7})
        EXPECT_EQ(Request(M_SCENE_STORE, Scene), OK);
    Listen({P_SCENE_CURRENT, P_SCENE_LAST_EMBEDDED_RECALL});
    Request(P_SCENE_TRACK_EMBEDDED_RECALLS, false);
    Request(P_SCENE_EMBEDDED_RECALL, UWORD(6));
    // Without tracking only the parameter for embedded recalls changes. With tracking the current
    // scene follows right after it.
    EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_LAST_EMBEDDED_RECALL, 6)));
    Request(P_SCENE_TRACK_EMBEDDED_RECALLS, true);
    Request(P_SCENE_EMBEDDED_RECALL, UWORD(7));
    EXPECT_THAT(Heard(), ElementsAre(std::pair(P_SCENE_LAST_EMBEDDED_RECALL, 7), std::pair(P_SCENE_CURRENT, 7)));
}

TEST_F(cUnitSceneManagerTest, RebuiltObjectsGetTheirStatesBack)
{
    auto Ducker = std::make_unique<cValueObject>("Multi Priority Ducker", 5);
    cValueObject Schedule("Scheduled Events Manager", 5);
    // The settings are kept before the function runs and come back to the objects rebuilt in it.
    // The ducker is made anew with 0 and gets its 5 back, while the schedule keeps the 6 it was
    // given meanwhile.
    mManager->KeepSettingsAcross([&] {
        EXPECT_TRUE(cPeerWaits::Is(5)) << "What anybody has set meanwhile would be undone";
        Schedule.mValue = 6;
        // The old one must leave the registry before the new one takes the same name. A plain
        // assignment would make the new one first.
        Ducker.reset();
        Ducker = std::make_unique<cValueObject>("Multi Priority Ducker");
        mManager->RestoreCurrentSettings();
    });
    Deliver();
    EXPECT_EQ(Ducker->mValue, 5);
    EXPECT_EQ(Schedule.mValue, 6) << "An event for once would come again";
    EXPECT_FALSE(cPeerWaits::Is(5));
}

TEST_F(cUnitSceneManagerTest, ANewZoneIsInTheScopesThatHoldAllOthers)
{
    cUnitSceneSafesOrRecallFilter AllButAKey, AllButZone2;
    AllButAKey.mIPControllers[0] = false;
    AllButZone2.SetZone(1, false);
    const struct {
        const char *mCase;
        const cUnitSceneSafesOrRecallFilter &mFilter;
        bool mHasZone3;
    } CASES[] = {
        {"all zones", AllButAKey, true},
        {"one of two zones", AllButZone2, false},
        {"one of two zones, and the third, which comes back", AllButZone2, true},
    };
    // Gives zone 3 an object, so that scene 2, stored while there are three zones, has something
    // of it. Scenes 0 and 1 know nothing of that zone.
    const cValueObject OfZone3("XOver Levels 03");
    mConfiguration.SetNumberOfZones(3);
    EXPECT_EQ(Request(M_SCENE_STORE, UWORD(2)), OK);
    mConfiguration.SetNumberOfZones(2);
    for (UWORD Scene = 0; Scene < std::size(CASES); ++Scene)
        Request(M_SCENE_SET_RECALL_FILTERS, Scene, CASES[Scene].mFilter);

    mManager->KeepSettingsAcross([this] {
        mConfiguration.SetNumberOfZones(3);
        // The next change comes before the scopes know the zone.
        mManager->KeepSettingsAcross([] {});
    });
    Deliver();
    for (UWORD Scene = 0; Scene < std::size(CASES); ++Scene) {
        SCOPED_TRACE(CASES[Scene].mCase);
        cUnitSceneSafesOrRecallFilter Expected = CASES[Scene].mFilter, Filter;
        // Index 2 is zone 3. The filters were built with it switched on, so it has to be taken out
        // where the scope held only one of the two zones.
        if (!CASES[Scene].mHasZone3)
            Expected.SetZone(2, false);
        EXPECT_EQ(Request(M_SCENE_GET_RECALL_FILTERS, Scene), OK);
        EXPECT_TRUE(UnpackRecord(mClient.mMessages.at(0), Filter));
        EXPECT_TRUE(Filter == Expected);
    }
}

TEST_F(cUnitSceneManagerTest, CarriesChangesIntoStoredScenes)
{
    cValueObject Preamp("Unit Tether Analogue Input, Number 01", 4);
    for (const UWORD Scene : {0, 1, 2})
        EXPECT_EQ(Request(M_SCENE_STORE, Scene), OK);
    Request(M_SCENE_SET_LOCKED, UWORD(1), true);

    // The updates that each object should get, as method and data. There are two for each, from
    // scenes 0 and 2, because scene 1 is locked and scene 3 is empty. In the absolute round the
    // mixer is sent its stored 1, 3; by the relative round the scenes hold 10, so it is sent 1,
    // 10.
    const struct {
        UWORD mMode;
        std::vector<tBytes> mPreamp, mMixer, mGate;
    } CASES[] = {
        {M_SCENE_UPDATE_ABSOLUTE, {{15}, {15}}, {{15, 1, 3}, {15, 1, 3}}, {{15}, {15}}},
        {M_SCENE_UPDATE_RELATIVE, {{19, 1, 10, 1, 10}, {19, 1, 10, 1, 10}}, {{15, 1, 10}, {15, 1, 10}}, {{15}, {15}}},
    };
    for (const auto &[Mode, OfPreamp, OfMixer, OfGate] : CASES) {
        SCOPED_TRACE(Mode);
        Request(Mode, true);
        Request(M_SCENE_UPDATE_AUTOMATIC, true);
        EXPECT_TRUE(mGate.mTracks);
        mMixer.mValue = Preamp.mValue = 10;
        // The first word is the number of scenes, and their numbers follow.
        EXPECT_EQ(Request(M_SCENE_UPDATE_APPLY, UWORD(4), UWORD(0), UWORD(1), UWORD(2), UWORD(3)), OK);
        // Takes the updates out, so the next round starts with an empty list.
        EXPECT_EQ(std::exchange(Preamp.mUpdates, {}), OfPreamp);
        EXPECT_EQ(std::exchange(mMixer.mUpdates, {}), OfMixer);
        EXPECT_EQ(std::exchange(mGate.mUpdates, {}), OfGate);
        EXPECT_FALSE(mGate.mTracks);
        EXPECT_EQ(ValueIn(0, "Mixer"), 10);
        EXPECT_EQ(ValueIn(1, "Mixer"), 3);
        EXPECT_EQ(ValueIn(2, "Mixer"), 10);
        EXPECT_FALSE(Header(3).mHasData);
    }

    ExpectErrorTrace("ApplySceneUpdate with no Scope");
    // The round above has ended the tracking, so there is nothing to say what should be updated.
    EXPECT_EQ(Request(M_SCENE_UPDATE_APPLY, UWORD(1), UWORD(0)), FAIL);
    Request(M_SCENE_UPDATE_AUTOMATIC, true);
    ExpectErrorTrace("Incorrect eSceneUpdateMode in Auto Scope Update Stop");
    // Tracking is on this time but no mode was chosen. The request fails and must still switch the
    // tracking off.
    EXPECT_EQ(Request(M_SCENE_UPDATE_APPLY, UWORD(1), UWORD(0)), FAIL);
    EXPECT_FALSE(mGate.mTracks);
    // Tracking ends with the client.
    Request(M_SCENE_UPDATE_AUTOMATIC, true);
    mManager->ConnectionTerminated(LOCAL_CONNECTION, false);
    Deliver();
    EXPECT_FALSE(mGate.mTracks);
    cZuNetMessage Late;
    Late.SetValues(true);
    Late.mMethod = M_SCENE_UPDATE_AUTOMATIC;
    Late.mConnectionId = INVALID_CONNECTION;
    // Handed over directly, as if it had waited until its connection was gone. Tracking begun now
    // would have no client whose end could stop it.
    mManager->EntrypointMessage(Late);
    Deliver();
    EXPECT_FALSE(mGate.mTracks) << "a request that has outlived its connection";
}

} // namespace
