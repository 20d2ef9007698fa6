#pragma once

#include "SceneObjects.h"

#include "objects/UnitObject.h"

#include "Scene.h"
#include "SceneMethods.h"

#include <deque>
#include <functional>

/// Carries states between the unit's objects, a scene and the scene's file. It does one thing after the other: requests
/// that come meanwhile wait, so that nothing changes under a scene that is being stored or recalled.
class cSceneManager : public cUnitObject {
public:
    explicit cSceneManager(const cMixerConfigurationBase &Configuration);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    struct sQuestion {
        std::string mObject;
        UWORD mMethod = M_ALL_GET_CURRENT_STORE;
        std::vector<UBYTE> mData = {};
    };

    /// Derived classes handle their own requests and pass the rest on.
    virtual void HandleRequest(cZuNetMessage &Request) { cUnitObject::EntrypointMessage(Request); }
    /// These go to whoever sent the present request; the second with the data of mSendMessage.
    void Answer(bool Ok) { SendValues(mRequester.mConnectionId, mRequester.mHandle, Ok ? M_REPLY_OK : M_REPLY_FAIL); }
    void AnswerWithData() { SendTo(mRequester.mConnectionId, mRequester.mHandle, M_REPLY_OK); }

    // The present request works on mScene.
    void NewScene(UWORD SceneNumber);
    /// A number without a file is an empty scene. False when the file can't be read: the scene is empty then, too.
    bool OpenScene(UWORD SceneNumber);
    /// Both tell everybody when they have succeeded.
    bool SaveScene() { return SaveScene(mSceneNumber, mScene); }
    bool SaveScene(UWORD SceneNumber, cUnitScene &Scene);

    /// Puts the states of objects into the scene, in the place of those that it has. All are asked at once: no edit
    /// falls between their answers. Complete tells that the scene has got them all, but for updates that were refused.
    void Ask(const std::vector<sQuestion> &Questions, std::function<void(bool Complete)> Done);
    /// Those of a scene, or of the current settings, that the unit has.
    std::vector<sSceneObjectName> Objects(bool CurrentSettings = false) const;
    /// Adds the states of all of them to a scene without any.
    void AskAll(bool CurrentSettings, std::function<void(bool Complete)> Done);
    /// Gives states back to those objects that there still are, and calls Done when they have taken them.
    void Recall(const cSceneData &States, UWORD Method, std::function<void()> Done);
    /// INVALID_HANDLE when the unit has no such object.
    UWORD SendToObject(const std::string &Object, UWORD Method, std::span<const UBYTE> Data);

    const cMixerConfigurationBase &mConfiguration;
    struct {
        UWORD mConnectionId = INVALID_CONNECTION;
        UWORD mHandle = INVALID_HANDLE;
    } mRequester;
    UWORD mSceneNumber = NO_SCENE;
    cUnitScene mScene;

private:
    struct sAsked {
        UWORD mHandle;
        std::string mObject;
        UWORD mMethod;
    };

    void StartRequest(cZuNetMessage &Request);
    void TakeAnswer(const cZuNetMessage &Answer);
    bool TakeState(const std::string &Object, std::span<const UBYTE> State);
    void AllHaveAnswered();

    std::deque<cZuNetMessage> mWaitingRequests;
    /// Set while something is under way.
    std::function<void(bool)> mDone;
    std::deque<sAsked> mAsked;
    bool mIsNewScene = false;
    bool mComplete = true;
};
