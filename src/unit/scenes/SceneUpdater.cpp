/*
 * Carries changes made on the unit into stored scenes. Once a client sets the automatic scope,
 * objects track their changes, and their states are taken at once as the base to compare with. An
 * apply request then queues scene numbers; the scenes are opened, updated by the objects and saved
 * one after the other, because all of them pass through the same mScene. When the queue is empty,
 * scope, mode and owner are reset before the client gets its answer.
 */
#include "SceneUpdater.h"

#include "SceneObjects.h"

#include "base/Trace.h"

namespace {

/// Appends the state that the object has there; false when it has none.
bool AddState(const cSceneData &States, const std::string &Object, std::vector<UBYTE> &Data)
{
    ULONG Offset = 0;
    if (!States.FindObjectInScene(Object, Offset))
        return false;
    const auto State = States.GetObject(Offset)->mStatus;
    Data.insert(Data.end(), State.begin(), State.end());
    return true;
}

} // namespace

void cSceneUpdater::HandleRequest(cZuNetMessage &Request)
{
    // Nobody would end a scope whose owner has gone already.
    const bool SenderIsThere = Request.mConnectionId != INVALID_CONNECTION;
    bool On = false;
    switch (Request.mMethod) {
    case M_SCENE_UPDATE_RELATIVE:
        if (Request.GetValues(On))
            mMode = On ? eRelative : eNone;
        break;
    case M_SCENE_UPDATE_ABSOLUTE:
        if (Request.GetValues(On))
            mMode = On ? eAbsolute : eNone;
        break;
    case M_SCENE_UPDATE_MANUAL:
        if (SenderIsThere && Request.GetValues(On))
            SetScope(On ? SCENE_UPDATE_SCOPE_MANUAL : SCENE_UPDATE_SCOPE_NONE);
        break;
    case M_SCENE_UPDATE_AUTOMATIC:
        if (SenderIsThere && Request.GetValues(On))
            SetScope(On ? SCENE_UPDATE_SCOPE_AUTOMATIC : SCENE_UPDATE_SCOPE_NONE);
        break;
    case M_SCENE_UPDATE_APPLY:
        Apply(Request);
        break;
    case M_SCENE_UPDATE_CANCEL:
        End();
        break;
    default:
        cSceneManager::HandleRequest(Request);
    }
}

// The requester becomes the owner, so that the end of its connection ends the update. Objects are
// told of tracking when it starts, starts again or stops; going from none to manual sends them
// nothing.
void cSceneUpdater::SetScope(eSceneUpdateScope Scope)
{
    const bool WasTracking = mScope == SCENE_UPDATE_SCOPE_AUTOMATIC;
    const bool Track = Scope == SCENE_UPDATE_SCOPE_AUTOMATIC;
    mScope = Scope;
    mOwner = mRequester.mConnectionId;
    for (const UWORD Parameter : {P_SCENE_UPDATE_SCOPE, P_SCENE_UPDATE_SCOPE_TOO})
        InformEverybody(Parameter, UBYTE(mScope));
    if (!Track && !WasTracking)
        return;
    for (const auto &[Object, Update] : ObjectsOfScenes(mConfiguration, false))
        SendToObject(Object, M_CURRENT_STORE_TRACKING_CHANGES, {{UBYTE(Track)}});
    if (!Track)
        return;
    NewScene(UPDATE_BASE_SCENE);
    AskAll();
    WhenHandled([this](bool) { mBase = mScene.mData; });
}

void cSceneUpdater::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == P_SCENE_UPDATE_SCOPE || SourceMethod == P_SCENE_UPDATE_SCOPE_TOO)
        SendValues(ConnectionId, Handle, DestinationMethod, UBYTE(mScope));
    else
        cSceneManager::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
}

void cSceneUpdater::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSceneManager::ConnectionTerminated(ConnectionId, LostComms);
    // Behind what is under way.
    if (mOwner == ConnectionId)
        SendToMyself(M_SCENE_UPDATE_CANCEL);
}

void cSceneUpdater::End()
{
    // SetScope makes the requester the owner, so the owner has to be cleared behind it.
    SetScope(SCENE_UPDATE_SCOPE_NONE);
    mMode = eNone;
    mOwner = INVALID_CONNECTION;
}

// The request holds a count and then that many scene numbers: 2, 7, 9 queues scenes 7 and 9. A
// refused request is answered with false.
void cSceneUpdater::Apply(const cZuNetMessage &Request)
{
    cFieldReader Reader(Request.mData.get(), Request.mLength);
    UWORD Count = 0;
    Reader.Field(Count);
    std::vector<UWORD> Scenes(Count);
    Reader.Field(std::span(Scenes));
    if (!Reader.Complete()) {
        TraceShortMessage(Request);
    } else if (mScope != SCENE_UPDATE_SCOPE_AUTOMATIC) {
        ERR_TRACE("ApplySceneUpdate with no Scope");
    } else if (mMode == eNone) {
        ERR_TRACE("Incorrect eSceneUpdateMode in Auto Scope Update Stop");
        End();
    } else {
        mScenes.assign(Scenes.begin(), Scenes.end());
        mComplete = true;
        UpdateNextScene();
        return;
    }
    Answer(false);
}

// Takes one scene at a time and goes on from WhenHandled. Scenes that can't be opened, are locked
// or hold no data are skipped without making the answer false.
void cSceneUpdater::UpdateNextScene()
{
    while (!mScenes.empty()) {
        const UWORD SceneNumber = mScenes.front();
        mScenes.pop_front();
        if (!OpenScene(SceneNumber) || mScene.mHeader.mIsLocked || mScene.mData.GetLength() == 0)
            continue;
        AskForUpdates();
        WhenHandled([this](bool Complete) {
            // SaveScene stands first, so that the scene is saved even when its updates are
            // incomplete.
            mComplete &= SaveScene() && Complete;
            UpdateNextScene();
        });
        return;
    }
    End();
    Answer(mComplete);
}

// In relative mode, an object marked UPDATE_RELATIVE gets its base state followed by its state in
// the scene: 10 bytes and 10 bytes make 20. If either is missing, the object is not asked.
void cSceneUpdater::AskForUpdates()
{
    for (const auto &[Object, Update] : ObjectsOfScenes(mConfiguration, false)) {
        const bool Relative = Update == UPDATE_RELATIVE && mMode == eRelative;
        std::vector<UBYTE> States;
        if (Relative && !AddState(mBase, Object, States))
            continue;
        if ((Relative || Update == UPDATE_ABSOLUTE) && !AddState(mScene.mData, Object, States))
            continue;
        Ask(Object, Relative ? M_ALL_RELATIVE_UPDATE_CURRENT_STORE : M_ALL_ABSOLUTE_UPDATE_CURRENT_STORE, States);
    }
}
