#pragma once

#include "SceneManager.h"

/// Carries changes that are made on the unit into scenes that are stored. From when a client asks for it, objects track
/// their changes. Applied to a scene, each object brings its state there up to date; those that can't are left out.
class cSceneUpdater : public cSceneManager {
public:
    using cSceneManager::cSceneManager;

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    /// An update ends with the connection of whoever asked for it.
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void HandleRequest(cZuNetMessage &Request) override;

private:
    enum eMode { eRelative, eAbsolute, eNone };

    void SetScope(eSceneUpdateScope Scope);
    void End();
    void Apply(const cZuNetMessage &Request);
    void UpdateNextScene();
    void AskForUpdates();

    eMode mMode = eNone;
    eSceneUpdateScope mScope = SCENE_UPDATE_SCOPE_NONE;
    UWORD mOwner = INVALID_CONNECTION;
    /// The unit when the changes began.
    cSceneData mBase;
    std::deque<UWORD> mScenes;
    bool mComplete = true;
};
