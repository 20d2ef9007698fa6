/*
 * Stores, recalls, edits and transfers the unit's scenes on request, and keeps a few values about
 * them in non-volatile storage. HandleRequest picks a method by the request, and most of these
 * work on mScene, which the next OpenScene or NewScene overwrites. Other objects are asked for
 * their states or sent new ones, and what needs the results goes into WhenHandled. A recall takes
 * the present states for the undo before it sends those of the scene. A change of the zones runs
 * between saving the current settings and deleting that file, so that they can be restored after
 * an interruption.
 */
#include "UnitSceneManager.h"

#include "SceneEdits.h"
#include "UnitSceneStorageManager.h"

#include "base/FormatText.h"
#include "base/Trace.h"
#include "model/mixer/MixerConfiguration.h"
#include "zunet/objects/RegistryRouter.h"

#include <QRandomGenerator>

#include <algorithm>
#include <functional>

using nEmbeddedRecall::sStep;

namespace {

constexpr UBYTE STATUS_VERSION = 2;

// The unit's own requests.
constexpr UWORD M_KEEP_SETTINGS = 283;
constexpr UWORD M_ADD_ZONES_TO_SCOPES = 284;

cSceneHeader HeaderOf(UWORD SceneNumber)
{
    cSceneHeader Header;
    // A scene that can't be read is not empty.
    if (!cUnitSceneStorageManager::LoadSceneHeader(SceneNumber, Header)) {
        ERR_TRACE("Preset %d is damaged", SceneNumber + 1);
        Header.mHasData = true;
    }
    return Header;
}

/// The object that has others follow from a scene.
UWORD Followers()
{
    return gRegistryRouter->GetObjectHandle(EMBEDDED_RECALL);
}

/// Other requests wait until nobody holds what this returns.
std::shared_ptr<cPeerWaits> LetEverybodyWait()
{
    return std::make_shared<cPeerWaits>(cPeerWaits::EVERY_PEER);
}

} // namespace

// The calls of Take share out each block, so their order belongs to the layout of what is stored.
// Defaults are written when mBlock holds no values yet; later code writes through the pointers
// without another Keep.
cUnitSceneManager::cUnitSceneManager(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                                     fSetRecall SetRecall)
    : cSceneUpdater(Configuration), mSetRecall(std::move(SetRecall)), mBlock(Storage, 0xA6A5, 0x46A7),
      mPowerUpScene(mBlock.Take<UWORD>()), mTrackEmbeddedRecalls(mBlock.Take<bool>()),
      mBlockOfRecalls(Storage, nScenes::OBJECT.mName),
      mRecalls(mBlockOfRecalls.Take<sStep>(NUMBER_OF_SCENES), NUMBER_OF_SCENES)
{
    if (!mBlockOfRecalls.HoldsValues())
        mBlockOfRecalls.Keep();
    if (mBlock.HoldsValues())
        return;
    *mPowerUpScene = NO_SCENE;
    *mTrackEmbeddedRecalls = true;
    mBlock.Keep();
}

void cUnitSceneManager::RescanAllScenes()
{
    for (UWORD SceneNumber = 0; SceneNumber < NUMBER_OF_SCENES; ++SceneNumber) {
        if (OpenScene(SceneNumber))
            SaveScene();
    }
}

// False means that nothing is recalled and Recalled is not called. Otherwise the recall is sent as
// a message to this object, and EndRecall calls Recalled once, for an empty scene too. As long as
// that call is outstanding, recalls don't glide.
bool cUnitSceneManager::RecallPowerupScene(std::function<void()> Recalled)
{
    if (*mPowerUpScene == NO_SCENE)
        return false;
    if (!OpenScene(*mPowerUpScene)) {
        ERR_TRACE("Preset %d is damaged and was not recalled", *mPowerUpScene + 1);
        return false;
    }
    mPowerUpSceneRecalled = std::move(Recalled);
    SendToMyself(P_SCENE_RECALL, *mPowerUpScene);
    return true;
}

// The change runs later, when the settings have been collected and saved. A second call before
// that replaces the first change.
void cUnitSceneManager::KeepSettingsAcross(std::function<void()> Change)
{
    mChange = std::move(Change);
    SendToMyself(M_KEEP_SETTINGS);
}

// Brings the recall filters of one scene per call up to the present number of zones. Without new
// zones the loop runs straight to the end; scenes with all filters set are passed over by their
// header, which spares opening them.
void cUnitSceneManager::AddZonesToNextScope()
{
    const int Zones = mConfiguration.GetNumberOfZones();
    while (mNextScope < NUMBER_OF_SCENES && (Zones <= mZonesInScopes || HeaderOf(mNextScope).mAreAllFiltersSet))
        ++mNextScope;
    if (mNextScope == NUMBER_OF_SCENES)
        return;
    if (OpenScene(mNextScope)) {
        // A zone that the scene knows has come back, with the flags that somebody gave it.
        const int Known = mScene.mData.GetLength() > 0 ? int(WaysOf(mScene.mData).size()) : 0;
        // If the filters were made for 4 zones, the scene knows 6 and the unit has 8, First is 6
        // and zones are added from there. A scene that knows all 8 is not written.
        if (const int First = std::max(mZonesInScopes, Known); First < Zones) {
            mScene.mRecallFilters.AddZones(First, Zones);
            SaveScene();
        }
    }
    ++mNextScope;
    // One at a time: others need not wait until all files are written.
    SendToMyself(M_ADD_ZONES_TO_SCOPES);
}

// The file is there when a change did not get as far as deleting it. It goes after the settings
// are restored, so that a further interruption loses nothing. It also goes when it can't be
// opened, so that it is not tried again.
void cUnitSceneManager::FinishInterruptedChange()
{
    if (!cUnitSceneStorageManager::HasScene(KEPT_SETTINGS_SCENE))
        return;
    if (OpenScene(KEPT_SETTINGS_SCENE))
        RestoreCurrentSettings();
    cUnitSceneStorageManager::DeleteScene(KEPT_SETTINGS_SCENE);
}

// Expects the settings in mScene. The crossover ways are passed on first, then the states are
// delivered in stored order, without Recall and WhenHandled. Objects that the unit lacks are
// skipped.
void cUnitSceneManager::RestoreCurrentSettings()
{
    mSetRecall({.mWays = WaysOf(mScene.mData)});
    cZuNetMessage Status;
    for (auto Object = mScene.mData.GetObject(0); Object; Object = mScene.mData.GetObject(Object->mEnd)) {
        Status.mConnectionId = LOCAL_CONNECTION;
        Status.mSource = GetHandle();
        Status.mDestination = gRegistryRouter->GetObjectHandle(Object->mName);
        Status.mMethod = M_ALL_SET_CURRENT_STORE;
        Status.SetLength(UWORD(Object->mStatus.size()));
        std::ranges::copy(Object->mStatus, Status.mData.get());
        if (Status.mDestination != INVALID_HANDLE)
            gRegistryRouter->Deliver(Status);
    }
    mSetRecall({});
}

void cUnitSceneManager::EntrypointMessage(cZuNetMessage &Message)
{
    const UWORD Method = Message.mMethod;
    // These two touch no scene, and wait for none: who asks for the value behind his edit is answered at once, too.
    if (Method != P_SCENE_POWER_UP && Method != P_SCENE_TRACK_EMBEDDED_RECALLS)
        cSceneUpdater::EntrypointMessage(Message);
    else if (Method == P_SCENE_POWER_UP ? Message.GetValues(*mPowerUpScene) : Message.GetValues(*mTrackEmbeddedRecalls))
        InformOtherObjects(Message);
}

void cUnitSceneManager::HandleRequest(cZuNetMessage &Request)
{
    constexpr struct {
        UWORD mMethod;
        void (cUnitSceneManager::*mHandle)(UWORD SceneNumber, const cZuNetMessage &Request);
    } OF_ONE_SCENE[] = {
        {M_SCENE_ADD_OBJECT, &cUnitSceneManager::AddObject},
        {M_SCENE_STORE, &cUnitSceneManager::StoreScene},
        {M_SCENE_DELETE, &cUnitSceneManager::DeleteScene},
        {M_SCENE_GET_HEADER, &cUnitSceneManager::SendHeader},
        {M_SCENE_DOWNLOAD, &cUnitSceneManager::SendScene},
        {M_SCENE_GET_OBJECT, &cUnitSceneManager::SendObject},
        {M_SCENE_UPLOAD_START, &cUnitSceneManager::StartUpload},
        {M_SCENE_COPY, &cUnitSceneManager::CopyScene},
        {M_SCENE_GET_RECALL_FILTERS, &cUnitSceneManager::SendRecallFilters},
        {P_SCENE_RECALL, &cUnitSceneManager::RecallWithUndo},
        {P_SCENE_EMBEDDED_RECALL, &cUnitSceneManager::RecallWithUndo},
    };
    // Scene edits have a table of their own, which goes first if both know the method. Requests of
    // either kind begin with a scene number; one too short for it is answered with false.
    const auto OfOneScene = std::ranges::find(OF_ONE_SCENE, Request.mMethod, [](auto &Row) { return Row.mMethod; });
    const sSceneEdit *const Edit = FindSceneEdit(Request.mMethod);
    if (Edit || OfOneScene != std::end(OF_ONE_SCENE)) {
        UWORD SceneNumber = 0;
        if (!Request.GetValues(SceneNumber))
            Answer(false);
        else if (Edit)
            EditScene(SceneNumber, *Edit, Request);
        else
            (this->*OfOneScene->mHandle)(SceneNumber, Request);
        return;
    }
    switch (Request.mMethod) {
    case M_SCENE_REMOVE_OBJECTS:
        Answer(RemoveObjects(Request));
        break;
    case M_SCENE_UPLOAD:
        TakeUpload(Request);
        break;
    case M_REQUESTS_REFUSED:
        // Later parts would fill the gap.
        mUploads.erase(Request.mConnectionId);
        break;
    case M_SCENE_UNDO_RECALL:
        UndoRecall();
        break;
    case M_SCENE_FORGET_PREVIOUS:
        mUndo.ForgetPreviousScene();
        break;
    case M_SCENE_LOOPBACK_TEST:
        if (OpenScene(0))
            cSceneUploaderDownloader(mScene).SendScene(LOCAL_CONNECTION, GetHandle(), LOOPBACK_TEST_SCENE);
        break;
    case M_KEEP_SETTINGS:
        if (mChange) {
            ShowScene(NO_SCENE);
            // The undo knows nothing of the zones that come.
            mUndo = {};
            // What no scene holds, such as the schedule, goes on by itself.
            NewScene(CURRENT_SETTINGS_SCENE);
            AskAll();
            // What anybody sets from now on comes after the change: restoring the settings would undo it.
            WhenHandled([this, Wait = LetEverybodyWait()](bool) {
                // The file has to be there before the change starts, because
                // FinishInterruptedChange restores from it. mScene still holds the same settings
                // when the change is called.
                cUnitSceneStorageManager::SaveScene(KEPT_SETTINGS_SCENE, mScene);
                const int Zones = mConfiguration.GetNumberOfZones();
                // While a pass through the scenes is unfinished, the lower count stays: if 4 zones
                // became 6 and now become 8, scenes not yet reached still need zones from 4 on.
                // After a finished pass, 6 is the count to start from.
                mZonesInScopes = mNextScope < NUMBER_OF_SCENES ? std::min(mZonesInScopes, Zones) : Zones;
                std::exchange(mChange, nullptr)();
                cUnitSceneStorageManager::DeleteScene(KEPT_SETTINGS_SCENE);
                mNextScope = 0;
                SendToMyself(M_ADD_ZONES_TO_SCOPES);
            });
        }
        break;
    case M_ADD_ZONES_TO_SCOPES:
        AddZonesToNextScope();
        break;
    case P_SCENE_RECALL_COMPLETE:
        InformOtherObjects(Request);
        break;
    default:
        cSceneUpdater::HandleRequest(Request);
    }
}

void cUnitSceneManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    switch (SourceMethod) {
    case P_SCENE_RECALL:
    case P_SCENE_CURRENT:
        SendValues(ConnectionId, Handle, DestinationMethod, mCurrentScene);
        break;
    case P_SCENE_POWER_UP:
        SendValues(ConnectionId, Handle, DestinationMethod, *mPowerUpScene);
        break;
    case P_SCENE_LAST_EMBEDDED_RECALL:
        SendValues(ConnectionId, Handle, DestinationMethod, mLastEmbeddedRecall);
        break;
    case P_SCENE_CONSTANT:
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(2));
        break;
    case P_SCENE_TRACK_EMBEDDED_RECALLS:
        SendValues(ConnectionId, Handle, DestinationMethod, *mTrackEmbeddedRecalls);
        break;
    default:
        cSceneUpdater::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}

void cUnitSceneManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSceneUpdater::ConnectionTerminated(ConnectionId, LostComms);
    mUploads.erase(ConnectionId);
}

void cUnitSceneManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION, *mPowerUpScene, *mTrackEmbeddedRecalls);
}

// Everything is read and checked before a value changes, so a refused status leaves the old ones
// in place. Version 1 ends behind the scene number and turns tracking off; versions 0 and 3 are
// refused. The others hear of a value when it differs from the old one.
void cUnitSceneManager::SetStatus(const cZuNetMessage &Status, bool)
{
    UBYTE Version = 0;
    UWORD PowerUpScene = 0;
    // The first version knew no tracking.
    bool Track = false;
    cFieldReader Reader(Status.mData.get(), Status.mLength);
    Reader.Field(Version, PowerUpScene);
    if (Version == STATUS_VERSION)
        Reader.Field(Track);
    if (Version < 1 || Version > STATUS_VERSION) {
        ERR_TRACE("Version number mismatch, Version  = %d", Version);
        return;
    }
    if (!Reader.Complete()) {
        TraceShortMessage(Status);
        return;
    }
    if (std::exchange(*mPowerUpScene, PowerUpScene) != PowerUpScene)
        InformEverybody(P_SCENE_POWER_UP, PowerUpScene);
    if (std::exchange(*mTrackEmbeddedRecalls, Track) != Track)
        InformEverybody(P_SCENE_TRACK_EMBEDDED_RECALLS, Track);
}

void cUnitSceneManager::StoreScene(UWORD SceneNumber, const cZuNetMessage &)
{
    // A damaged scene can't be unlocked.
    if (OpenScene(SceneNumber) && mScene.mHeader.mIsLocked) {
        Answer(false);
        return;
    }
    // The states of other objects go, to be collected anew, while the name, the filters and what
    // was added by hand stay. The file is written when the collecting is complete; otherwise it
    // stays as it was and the answer is false.
    mScene.mData.RemoveObjects([](const sSceneObject &Object) {
        return std::ranges::find(ADDED_BY_HAND, Object.mName) == std::end(ADDED_BY_HAND);
    });
    mUndo.EndRepeats();
    AskAll();
    WhenHandled([this](bool Complete) { Answer(Complete && SaveStates()); });
}

void cUnitSceneManager::AddObject(UWORD SceneNumber, const cZuNetMessage &Request)
{
    if (OpenScene(SceneNumber) && !mScene.mHeader.mIsLocked && Ask(Request.GetDataBufferString(sizeof SceneNumber)))
        WhenHandled([this](bool Complete) { Answer(Complete && SaveStates()); });
    else
        Answer(false);
}

// Scene numbers count from 0 and names from 1: scene 4 without a name becomes "Preset 5". A name
// that is there stays.
bool cUnitSceneManager::SaveStates()
{
    if (mScene.mHeader.mName.empty())
        mScene.mHeader.mName = FormatText("Preset %d", mSceneNumber + 1);
    return SaveScene();
}

void cUnitSceneManager::EditScene(UWORD SceneNumber, const sSceneEdit &Edit, const cZuNetMessage &Request)
{
    // The lock stops edits that are answered; the others get through to a locked scene. The chain
    // ends at the first failure, so nothing is saved when the change itself returns false.
    const bool Done = OpenScene(SceneNumber) && !(Edit.mIsAnswered && mScene.mHeader.mIsLocked) &&
                      Edit.mChange(mScene, Request) && SaveScene();
    if (Edit.mIsAnswered)
        Answer(Done);
}

void cUnitSceneManager::CopyScene(UWORD SceneNumber, const cZuNetMessage &)
{
    if (OpenScene(SceneNumber))
        SaveScene(CLIPBOARD_SCENE, mScene);
}

void cUnitSceneManager::DeleteScene(UWORD SceneNumber, const cZuNetMessage &)
{
    Answer(!HeaderOf(SceneNumber).mIsLocked && RemoveScene(SceneNumber));
}

bool cUnitSceneManager::RemoveScene(UWORD SceneNumber)
{
    if (!cUnitSceneStorageManager::DeleteScene(SceneNumber))
        return false;
    InformEverybody(P_SCENE_HEADER_CHANGED, SceneNumber);
    return true;
}

// The request is a row of scene numbers, each followed by a terminated name. The first pair that
// fails ends it with false, but scenes saved before that stay changed. A name that the scene lacks
// is no failure, and an empty request gives true.
bool cUnitSceneManager::RemoveObjects(const cZuNetMessage &Request)
{
    cFieldReader Reader(Request.mData.get(), Request.mLength);
    while (Reader.BytesLeft() > 0) {
        UWORD SceneNumber = 0;
        std::string Name;
        Reader.Field(SceneNumber);
        Reader.TerminatedText(Name, cRegistryRouter::MAX_NAME_LENGTH);
        if (!Reader.Complete() || !OpenScene(SceneNumber) || mScene.mHeader.mIsLocked)
            return false;
        // Once Found is set, nothing more matches, so a pair removes one object: of two with the
        // same name, the second needs another pair.
        bool Found = false;
        mScene.mData.RemoveObjects(
            [&](const sSceneObject &Object) { return !Found && (Found = Object.mName == Name); });
        // The scene stays even when nothing is left but what people have written about it.
        if (Found && !SaveScene())
            return false;
    }
    return true;
}

void cUnitSceneManager::SendHeader(UWORD SceneNumber, const cZuNetMessage &)
{
    PackRecord(mSendMessage, HeaderOf(SceneNumber));
    AnswerWithData();
}

void cUnitSceneManager::SendRecallFilters(UWORD SceneNumber, const cZuNetMessage &)
{
    if (!OpenScene(SceneNumber)) {
        Answer(false);
        return;
    }
    PackRecord(mSendMessage, mScene.mRecallFilters);
    AnswerWithData();
}

void cUnitSceneManager::SendObject(UWORD SceneNumber, const cZuNetMessage &Request)
{
    UBYTE Length = 0;
    std::string Name;
    cFieldReader Reader(Request.mData.get(), Request.mLength, sizeof SceneNumber);
    Reader.Field(Length);
    Reader.Text(Name, Length);
    OpenScene(SceneNumber);
    ULONG Offset = 0;
    if (!Reader.Complete() || !mScene.FindObjectInScene(Name, Offset)) {
        Answer(false);
        return;
    }
    mSendMessage.SetValues(mScene.mData.GetObject(Offset)->mStatus);
    AnswerWithData();
}

void cUnitSceneManager::SendScene(UWORD SceneNumber, const cZuNetMessage &)
{
    // mScene is read when the parts are sent, not when the lambda is made, so this serves an
    // opened scene as well as settings that are collected later.
    const auto SendParts = [this] {
        const cSceneUploaderDownloader Transfer(mScene);
        Transfer.SendParts(mRequester.mConnectionId, mRequester.mHandle, M_REPLY_OK, GetHandle());
    };
    if (SceneNumber < NUMBER_OF_SCENES) {
        if (OpenScene(SceneNumber))
            SendParts();
        else
            Answer(false);
    } else if (SceneNumber == CURRENT_SETTINGS_SCENE) {
        AskForCurrentSettings([this, SendParts](bool Complete) {
            mScene.Rescan(mConfiguration);
            if (Complete)
                SendParts();
            else
                Answer(false);
        });
    }
}

void cUnitSceneManager::StartUpload(UWORD SceneNumber, const cZuNetMessage &Request)
{
    mUploads.erase(Request.mConnectionId);
    // Senders that have gone can't be told apart.
    if (Request.mConnectionId == INVALID_CONNECTION)
        return;
    sUpload &Upload = mUploads[Request.mConnectionId];
    Upload.mHandle = Request.mSource;
    Upload.mSceneNumber = SceneNumber;
}

void cUnitSceneManager::TakeUpload(const cZuNetMessage &Part)
{
    const auto Found = mUploads.find(Part.mConnectionId);
    if (Found == mUploads.end() || Found->second.mHandle != Part.mSource)
        return;
    const auto Progress = Found->second.mTransfer.SceneGotInfo(Part);
    if (Progress == cSceneUploaderDownloader::eMoreToCome)
        return;
    // The upload leaves the map before its scene is used, so later parts find nothing to add to.
    // The extracted node owns the scene and keeps the reference valid until the method returns.
    const auto Upload = mUploads.extract(Found);
    const UWORD SceneNumber = Upload.mapped().mSceneNumber;
    cUnitScene &Scene = Upload.mapped().mScene;
    if (Progress == cSceneUploaderDownloader::eSceneRefused || !Scene.mData.IsWhole())
        return;
    if (SceneNumber == CURRENT_SETTINGS_SCENE) {
        SendValues(LOCAL_CONNECTION, Followers(), nEmbeddedRecall::M_ENDED);
        ShowScene(NO_SCENE);
        // No undo brings the last site back.
        mUndo = {};
        // The unit has the zones of the backup, as far as it can.
        mSetRecall({.mIsUnderWay = true});
        Recall(Scene.mData, M_ALL_SET_CURRENT_STORE);
        WhenHandled([this](bool) { mSetRecall({}); });
        ResetOthers(Scene.mData);
    } else if (Scene.IsEmpty()) {
        // Most scenes of an archive are, and writing a file takes its time.
        RemoveScene(SceneNumber);
    } else {
        SaveScene(SceneNumber, Scene);
    }
}

void cUnitSceneManager::SetCurrentScene(UWORD SceneNumber)
{
    mCurrentScene = SceneNumber;
    InformEverybody(P_SCENE_CURRENT, SceneNumber);
}

void cUnitSceneManager::ShowScene(UWORD SceneNumber)
{
    SetCurrentScene(SceneNumber);
    InformEverybody(P_SCENE_RECALL, SceneNumber);
}

// Checks whether there is anything to recall, tells the others, takes the states for the undo if
// needed and hands over to RecallScene. A repeated, damaged or empty scene ends this before the
// current scene, the undo or mRecalls are touched.
void cUnitSceneManager::RecallWithUndo(UWORD SceneNumber, const cZuNetMessage &Request)
{
    if (SceneNumber == UNDO_SCENE) {
        UndoRecall();
        return;
    }
    // A request without steps gets one with a random number. Say scene 3 is recalled with number
    // 17: if what follows leads back to it, the steps hold scene 3 with 17, which mRecalls knows,
    // and the recall is dropped. A new request without steps draws another number and passes.
    tSteps Steps = StepsIn(Request);
    if (Steps.empty())
        Steps = {{SceneNumber, QRandomGenerator::global()->generate()}};
    // The recall leads back to itself, or other units, which have the same scenes or no receipt, tell it once more.
    if (std::ranges::any_of(Steps, [&](const sStep &Step) {
            return Step.mScene == SceneNumber && std::ranges::count(mRecalls, Step) > 0;
        })) {
        HISTORY_TRACE("Preset %d is not recalled once more by the same recall", SceneNumber + 1);
        return;
    }
    const bool IsEmbedded = Request.mMethod == P_SCENE_EMBEDDED_RECALL;
    if (!OpenScene(SceneNumber)) {
        ERR_TRACE("Preset %d is damaged and was not recalled", SceneNumber + 1);
        Answer(false);
        return;
    }
    if (mScene.mData.GetLength() == 0) {
        // Nothing changes, so the last preset and its undo stay. Who recalls it from another unit does not see this
        // one's log.
        NOTIF_TRACE("Preset %d is empty and was not recalled", SceneNumber + 1);
        if (IsEmbedded)
            Answer(false);
        EndRecall(SceneNumber);
        return;
    }
    // Zones that have come since it was stored are left alone.
    for (int Zone = int(WaysOf(mScene.mData).size()); Zone < mConfiguration.GetNumberOfZones(); ++Zone)
        mScene.mRecallFilters.SetZone(Zone, false);
    // Who hears of the recall knows already whether it is left alone.
    mSetRecall({.mIsUnderWay = true,
                // Before the unit is heard there is nothing to glide from.
                .mGlides = !mPowerUpSceneRecalled,
                .mFilter = mScene.mRecallFilters,
                .mWays = WaysOf(mScene.mData)});

    RememberRecall(Steps);
    // Has to be read before the current scene changes, because the undo goes back to it.
    const UWORD PreviousScene = mCurrentScene;
    // A plain recall is passed on below as P_SCENE_RECALL, so setting the current scene is enough.
    // An embedded one is passed on under its own method, so ShowScene has to send P_SCENE_RECALL
    // when it is tracked.
    if (IsEmbedded) {
        mLastEmbeddedRecall = SceneNumber;
        InformEverybody(P_SCENE_LAST_EMBEDDED_RECALL, SceneNumber);
        if (*mTrackEmbeddedRecalls)
            ShowScene(SceneNumber);
    } else {
        SetCurrentScene(SceneNumber);
    }
    cZuNetMessage Recalled(Request);
    Recalled.SetLength(sizeof SceneNumber);
    InformOtherObjects(Recalled);

    // An undo that covers these steps keeps the states it has, so none are taken between the
    // recalls of one chain.
    if (mUndo.Covers(Steps)) {
        RecallScene(SceneNumber, Steps);
        return;
    }
    // NewScene reuses mScene, so the scene to recall is put aside and brought back once the states
    // for the undo are there.
    const cUnitScene Scene = mScene;
    NewScene(UNDO_SCENE);
    AskAll();
    // What others set from now on comes after the recall: that would overwrite it, and no undo bring it back.
    WhenHandled([=, this, Wait = LetEverybodyWait()](bool) {
        mUndo.Begin(mScene.mData, SceneNumber, PreviousScene);
        mScene = Scene;
        RecallScene(SceneNumber, Steps);
    });
}

// mRecalls has the newest recall in front, and the oldest drops out at the end. The search for an
// earlier recall of the scene comes before the shift, or it would find the new entry. A recall
// with several steps was caused by another one and ends nothing.
void cUnitSceneManager::RememberRecall(const tSteps &Steps)
{
    // When somebody recalls a scene again, what follows from that waits anew.
    if (const auto Last = std::ranges::find(mRecalls, Steps[0].mScene, &sStep::mScene);
        Steps.size() == 1 && Last != mRecalls.end())
        SendValues(LOCAL_CONNECTION, Followers(), nEmbeddedRecall::M_ENDED, Last->mNumber);
    SendValues(LOCAL_CONNECTION, Followers(), nEmbeddedRecall::M_CAUSE, std::span(Steps));
    std::shift_right(mRecalls.begin(), mRecalls.end(), 1);
    mRecalls.front() = Steps.front();
}

// Works like a recall with the states from before: the followers hear that the undone recall has
// ended, the previous scene is shown, and then the states go out. No new undo is begun here.
void cUnitSceneManager::UndoRecall()
{
    if (!mUndo.Exists())
        return;
    cRecallUndo::sUndo Undo = mUndo.Take();
    HISTORY_TRACE("Preset Recall undone: %d", Undo.mScene + 1);
    SendValues(LOCAL_CONNECTION, Followers(), nEmbeddedRecall::M_ENDED, Undo.mRecall);
    ShowScene(Undo.mPreviousScene);
    // What the recall has left out stays as others have set it since: it may be on the air.
    std::vector<int> Ways = WaysOf(Undo.mStates);
    // The list can get shorter but not longer: 8 zones in the states and an mZones of 6 leave 6,
    // while 4 and 6 leave 4.
    Ways.resize(std::min(Ways.size(), Undo.mZones));
    mSetRecall({.mIsUnderWay = true, .mFilter = Undo.mFilters, .mWays = Ways});
    Undo.mStates.RemoveObjects([&](const sSceneObject &Object) { return !Undo.mObjects.contains(Object.mName); });
    Recall(Undo.mStates, M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED);
    WhenHandled([this](bool) { mSetRecall({}); });
}

// The undo is told of the scene before its states go out. For a repeated undo, the inner lambda
// takes over Wait, so that others stay held back without a gap until the states have been taken
// once more.
void cUnitSceneManager::RecallScene(UWORD SceneNumber, const tSteps &Steps)
{
    mUndo.Add(Steps, mScene);
    HISTORY_TRACE("Preset Recall: %d", SceneNumber + 1);
    InformEverybody(P_SCENE_RECALL_STARTED, SceneNumber);
    Recall(mScene.mData, M_ALL_SET_CURRENT_STORE_IF_NOT_SAFED);
    WhenHandled([this, SceneNumber, Wait = LetEverybodyWait()](bool) {
        mSetRecall({});
        EndRecall(SceneNumber);
        if (!mUndo.IsRepeated())
            return;
        NewScene(UNDO_SCENE);
        AskAll();
        // What others set meanwhile would pass for a change that the recall has made.
        WhenHandled([this, Wait](bool) { mUndo.Settle(mScene.mData); });
    });
}

void cUnitSceneManager::EndRecall(UWORD SceneNumber)
{
    InformEverybody(P_SCENE_RECALL_COMPLETE, SceneNumber);
    // The callback is taken out before it runs, so it runs once, and recalls after it can glide.
    if (mPowerUpSceneRecalled)
        std::exchange(mPowerUpSceneRecalled, nullptr)();
}

// Objects that the data names are left alone. Those that scenes may lack get their defaults, as
// they would otherwise keep settings from before the backup. Data without objects resets nothing.
void cUnitSceneManager::ResetOthers(const cSceneData &States)
{
    std::set<std::string_view> Known;
    for (auto Object = States.GetObject(0); Object; Object = States.GetObject(Object->mEnd))
        Known.insert(Object->mName);
    if (Known.empty())
        return;
    for (const std::string &Object : ObjectsThatScenesMayLack(mConfiguration)) {
        if (!Known.contains(Object))
            SendToObject(Object, M_ALL_COPY_DEFAULT_TO_CURRENT_STORE, {});
    }
}

// The settings are in mScene when Done runs, and have to be used before another scene is opened or
// begun.
void cUnitSceneManager::AskForCurrentSettings(std::function<void(bool)> Done)
{
    NewScene(CURRENT_SETTINGS_SCENE);
    AskAll(true);
    WhenHandled(std::move(Done));
}
