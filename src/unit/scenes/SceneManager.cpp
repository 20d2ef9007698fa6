/*
 * Runs scene requests one at a time although the objects answer by message. A request asks objects
 * for states or sends them some, and ends with WhenHandled, which sets mDone and posts a marker.
 * While mDone is set, further requests queue up and answers fill mScene. When the marker has come
 * round twice, AllHaveAnswered calls Done and starts waiting requests until one of them sets mDone
 * again. Ask and SendToObject must therefore come before WhenHandled.
 */
#include "SceneManager.h"

#include "SceneObjects.h"
#include "UnitSceneStorageManager.h"

#include "base/Trace.h"
#include "model/mixer/MixerConfiguration.h"
#include "model/protocol/AmbientCompensator.h"
#include "zunet/objects/RegistryRouter.h"

#include <algorithm>

namespace {

/// Follows the questions to the objects. It comes back before their answers, which stand behind it in the queue then:
/// sent once more it follows them, too.
constexpr UWORD M_ALL_ASKED = 275;

/// The most requests of one connection that wait: a question for every scene, and less than a second of recalls.
constexpr std::ptrdiff_t MOST_WAITING_REQUESTS = NUMBER_OF_SCENES + 100;

} // namespace

cSceneManager::cSceneManager(const cMixerConfigurationBase &Configuration)
    : cUnitObject(nScenes::OBJECT.mName, nScenes::OBJECT.mParameters, true), mConfiguration(Configuration)
{
}

void cSceneManager::EntrypointMessage(cZuNetMessage &Message)
{
    const bool IsLocal = Message.mConnectionId == LOCAL_CONNECTION;
    if (Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL) {
        if (IsLocal)
            TakeAnswer(Message);
    } else if (Message.mMethod < NON_PARAMETER_BASE) {
        // Parameter messages are handled at once, even while requests wait.
        cUnitObject::EntrypointMessage(Message);
    } else if (Message.mMethod == M_ALL_ASKED && IsLocal && Message.mSource == GetHandle()) {
        if (Message.GetDataBufferUBYTE(0) == 0)
            SendToMyself(M_ALL_ASKED, UBYTE(1));
        else
            AllHaveAnswered();
    } else if (mDone) {
        LetWait(Message);
    } else {
        StartRequest(Message);
    }
}

std::ptrdiff_t cSceneManager::WaitingRequestsOf(UWORD ConnectionId) const
{
    return std::ranges::count(mWaitingRequests, ConnectionId, &cZuNetMessage::mConnectionId);
}

void cSceneManager::LetWait(const cZuNetMessage &Request)
{
    const std::ptrdiff_t Waiting = WaitingRequestsOf(Request.mConnectionId);
    const bool IsOwn = Request.mConnectionId == LOCAL_CONNECTION && Request.mSource == GetHandle();
    if (Waiting < MOST_WAITING_REQUESTS || IsOwn) {
        mWaitingRequests.push_back(Request);
        return;
    }
    ++mRefusedRequests;
    // The parts of an upload have no sender.
    if (Request.mSource != ROUTER_HANDLE)
        Reply(Request, false);
    // The first refusal finds exactly the limit and queues a gap, which counts as a request
    // itself: the next refusal finds one more and adds none.
    if (Waiting == MOST_WAITING_REQUESTS) {
        cZuNetMessage &Gap = mWaitingRequests.emplace_back();
        Gap.mConnectionId = Request.mConnectionId;
        Gap.mMethod = M_REQUESTS_REFUSED;
    }
}

void cSceneManager::StartRequest(cZuNetMessage &Request)
{
    // Answer() and WhenHandled() read this, so it has to be set before the request is handled.
    mRequester = {Request.mConnectionId, Request.mSource};
    HandleRequest(Request);
}

void cSceneManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cUnitObject::ConnectionTerminated(ConnectionId, LostComms);
    // The id may soon be another peer's.
    if (mRequester.mConnectionId == ConnectionId)
        mRequester = {};
    // They keep their turn, only without a connection to answer.
    for (cZuNetMessage &Request : mWaitingRequests) {
        if (Request.mConnectionId == ConnectionId)
            Request.mConnectionId = INVALID_CONNECTION;
    }
    // Connections that have ended share one limit; their last wishes count.
    std::ptrdiff_t TooMany = WaitingRequestsOf(INVALID_CONNECTION) - MOST_WAITING_REQUESTS;
    // The oldest go first: with three too many, the first three. Requests of live connections
    // don't use up the count, and TooMany is captured by reference, so copies of the predicate
    // share it.
    mRefusedRequests += int(std::erase_if(mWaitingRequests, [&](const cZuNetMessage &Request) {
        return Request.mConnectionId == INVALID_CONNECTION && TooMany-- > 0;
    }));
}

void cSceneManager::NewScene(UWORD SceneNumber)
{
    mSceneNumber = SceneNumber;
    mScene.Reset();
}

bool cSceneManager::OpenScene(UWORD SceneNumber)
{
    mSceneNumber = SceneNumber;
    return cUnitSceneStorageManager::LoadScene(SceneNumber, mScene);
}

bool cSceneManager::SaveScene(UWORD SceneNumber, cUnitScene &Scene)
{
    Scene.Rescan(mConfiguration);
    if (!cUnitSceneStorageManager::SaveScene(SceneNumber, Scene))
        return false;
    InformEverybody(P_SCENE_HEADER_CHANGED, SceneNumber);
    return true;
}

bool cSceneManager::Ask(std::string_view Object, UWORD Method, std::span<const UBYTE> Data)
{
    const UWORD Handle = SendToObject(Object, Method, Data);
    if (Handle == INVALID_HANDLE)
        return false;
    mAsked.push_back({Handle, Method});
    return true;
}

void cSceneManager::AskAll(bool CurrentSettings)
{
    for (const sSceneObjectName &Object : ObjectsOfScenes(mConfiguration, CurrentSettings))
        Ask(Object.mName);
    // From here on TakeState adds without a search, so mScene must hold no states yet: they would
    // be in it twice.
    mIsNewScene = true;
}

// A scene with 2 zones leaves the compensators at indexes 2 and 3 of a unit with 4 zones as they
// are.
void cSceneManager::Recall(const cSceneData &States, UWORD Method)
{
    // A scene from before a pair began would give its right half a sound of its own, which no page shows.
    auto LeftAlone = FollowersInPairs(mConfiguration);
    // Scenes hold the compensators of all zones, also of those that they have not.
    for (int Zone = int(WaysOf(States).size()); Zone < mConfiguration.GetNumberOfZones(); ++Zone)
        LeftAlone.insert(nAmbientCompensator::OF_ZONE.Name(Zone));
    for (auto Object = States.GetObject(0); Object; Object = States.GetObject(Object->mEnd)) {
        if (!LeftAlone.contains(Object->mName))
            SendToObject(Object->mName, Method, Object->mStatus);
    }
}

UWORD cSceneManager::SendToObject(std::string_view Object, UWORD Method, std::span<const UBYTE> Data)
{
    const UWORD Handle = gRegistryRouter->GetObjectHandle(Object);
    if (Handle != INVALID_HANDLE) {
        // AnswerWithData() sends this same message: data for an answer must be put in after the
        // last call of this method.
        mSendMessage.SetLength(UWORD(Data.size()));
        std::ranges::copy(Data, mSendMessage.mData.get());
        SendTo(LOCAL_CONNECTION, Handle, Method);
    }
    return Handle;
}

void cSceneManager::WhenHandled(std::function<void(bool)> Done)
{
    // From here on new requests wait. Done must not be empty: requests would go on starting, and
    // the call in AllHaveAnswered would throw.
    mDone = std::move(Done);
    mRequesterWaits.emplace(mRequester.mConnectionId);
    mComplete = true;
    InformEverybody(P_SCENE_OBJECTS_LEFT, ULONG(mAsked.size()));
    SendToMyself(M_ALL_ASKED, UBYTE(0));
}

void cSceneManager::TakeAnswer(const cZuNetMessage &Answer)
{
    // An object that was asked twice is found at its older entry first, the one it handles first.
    // An answer that nobody waits for ends here.
    const auto Asked = std::ranges::find(mAsked, Answer.mSource, &sAsked::mHandle);
    if (Asked == mAsked.end())
        return;
    const char *Object = gRegistryRouter->GetObjectName(Asked->mHandle);
    if (Answer.mMethod == M_REPLY_OK) {
        // The &= calls TakeState even when mComplete is already false, so later states still get
        // in.
        mComplete &= TakeState(Object, {Answer.mData.get(), Answer.mLength});
    } else if (Asked->mMethod == M_ALL_GET_CURRENT_STORE) {
        ERR_TRACE("M_REPLY_FAIL in ADD_OBJECT_TO_SCENE_ACTION for %s", Object);
        // Only a refused store counts: after a refused update the scene keeps the state it has.
        mComplete = false;
    }
    mAsked.erase(Asked);
}

bool cSceneManager::TakeState(std::string_view Object, std::span<const UBYTE> State)
{
    // Looking for an old one each time would cost more than all the rest.
    const bool Add = mIsNewScene || Object == EMBEDDED_RECALL;
    // A scene may hold several embedded recalls under one name: PutObject would replace one where
    // another is to be added.
    if (Add ? mScene.mData.AddObject(Object, State) : mScene.mData.PutObject(Object, State))
        return true;
    ERR_TRACE("Scene exceeds maximum size, mSceneSceneNumber = %d, Size: %d", mSceneNumber,
              int(mScene.mData.GetLength() + Object.size() + State.size() + 3));
    return false;
}

void cSceneManager::AllHaveAnswered()
{
    // Whoever is still listed when the marker is back for the second time has sent nothing.
    for (const sAsked &Asked : mAsked) {
        ERR_TRACE("No answer from %s", gRegistryRouter->GetObjectName(Asked.mHandle));
        mComplete = false;
    }
    mAsked.clear();
    mIsNewScene = false;
    InformEverybody(P_SCENE_OBJECTS_LEFT, ULONG(0));
    mRequesterWaits.reset();
    // mDone is emptied before the call, so that Done may itself call WhenHandled; mAsked is
    // cleared above for the same reason.
    std::exchange(mDone, nullptr)(mComplete);
    while (!mDone && !mWaitingRequests.empty()) {
        cZuNetMessage Request = mWaitingRequests.front();
        mWaitingRequests.pop_front();
        StartRequest(Request);
    }
    if (mWaitingRequests.empty() && mRefusedRequests > 0)
        ERR_TRACE("Too many requests for scenes, %d refused", std::exchange(mRefusedRequests, 0));
}
