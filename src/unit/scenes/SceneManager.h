#pragma once

#include "SceneObjects.h"

#include "model/protocol/Scenes.h"
#include "model/scenes/Scene.h"
#include "unit/objects/UnitObject.h"
#include "zunet/objects/ConnectionTable.h"

#include <deque>
#include <functional>
#include <optional>

/// Carries states between the unit's objects, a scene and the scene's file. It does one thing after the other: requests
/// that come meanwhile wait, so that nothing changes under a scene that is being stored or recalled. Beyond a limit
/// for each connection they are refused. All else that the requester sends waits, too: after a gap in the network a
/// recall and the mute behind it arrive together.
class cSceneManager : public cUnitObject {
public:
    explicit cSceneManager(const cMixerConfigurationBase &Configuration);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    /// Takes its turn in the place of a connection's requests that were refused.
    static constexpr UWORD M_REQUESTS_REFUSED = 290;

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

    /// Asks an object for its state, which takes the place of the one in the scene; false when the unit has no such
    /// object. Ask all that you need at once: then no edit falls between their answers.
    bool Ask(std::string_view Object, UWORD Method = M_ALL_GET_CURRENT_STORE, std::span<const UBYTE> Data = {});
    /// Asks all objects that the unit has, for a scene without their states.
    void AskAll(bool CurrentSettings = false);
    /// Gives states back to those objects that there still are. Of a stereo pair the left half speaks for both.
    void Recall(const cSceneData &States, UWORD Method);
    /// INVALID_HANDLE when the unit has no such object.
    UWORD SendToObject(std::string_view Object, UWORD Method, std::span<const UBYTE> Data);
    /// Ends what a request sends to objects. Done is called when they have handled it. Complete tells that the scene
    /// has the state of everybody who was asked and did not refuse an update.
    void WhenHandled(std::function<void(bool Complete)> Done);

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
        UWORD mMethod;
    };

    std::ptrdiff_t WaitingRequestsOf(UWORD ConnectionId) const;
    void LetWait(const cZuNetMessage &Request);
    void StartRequest(cZuNetMessage &Request);
    void TakeAnswer(const cZuNetMessage &Answer);
    bool TakeState(std::string_view Object, std::span<const UBYTE> State);
    void AllHaveAnswered();

    std::deque<cZuNetMessage> mWaitingRequests;
    /// Since the last time that none waited.
    int mRefusedRequests = 0;
    /// Set while something is under way.
    std::function<void(bool)> mDone;
    std::optional<cPeerWaits> mRequesterWaits;
    /// Who has not answered yet, in the order of asking.
    std::deque<sAsked> mAsked;
    bool mIsNewScene = false;
    bool mComplete = true;
};
