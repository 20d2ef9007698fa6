/*
 * Keeps a local copy of scene headers by working through one queue of scene numbers. The
 * constructor queues all scenes, links to the change event and starts the search for the scene
 * object; once that is found, requests go out from the front of the queue. Answers are matched to
 * requests by order alone, so the front entry is the scene that an answer belongs to. A change
 * announcement appends its scene to the same queue.
 */
#include "EnginebaySceneHeaderGetter.h"

#include "base/Trace.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/SystemBuilder.h"

#include <numeric>

namespace {
constexpr UWORD P_HEADER_CHANGED = PARAMETER_BASE;
}

cEnginebaySceneHeaderGetter::cEnginebaySceneHeaderGetter(const std::string &Name,
                                                         std::function<void(UWORD)> SceneHeaderRxed,
                                                         const sOptions &Options)
    : cSeekObject(Name, 1, false, 0), mSceneHeaderRxed(std::move(SceneHeaderRxed)), mOptions(Options),
      mHeaders(NUMBER_OF_SCENES), mWanted(NUMBER_OF_SCENES)
{
    std::iota(mWanted.begin(), mWanted.end(), UWORD(0));
    const std::string Path = Options.mPrefix + nScenes::OBJECT.mName;
    // With a callback, a unit that is not there holds up no other links.
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = P_SCENE_HEADER_CHANGED,
                                          .mDestParam = P_HEADER_CHANGED,
                                          .mSourcePath = Path,
                                          .mDestinationPath = Name,
                                          .mLinkFailedCallback = [](const sParameterLinkingCommand &) {}});
    SeekObject(Path);
}

const cSceneHeader *cEnginebaySceneHeaderGetter::GetSceneHeader(UWORD Scene) const
{
    return Scene < NUMBER_OF_SCENES ? &mHeaders[Scene] : nullptr;
}

void cEnginebaySceneHeaderGetter::EntrypointMessage(cZuNetMessage &Message)
{
    // While the search runs, replies belong to the base class; only afterwards are they taken as
    // headers.
    if (Message.mMethod == P_HEADER_CHANGED)
        SceneHeaderChanged(Message);
    else if (!IsSeeking() && (Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL))
        StoreSceneHeader(Message);
    else
        cSeekObject::EntrypointMessage(Message);
}

void cEnginebaySceneHeaderGetter::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (ConnectionId == mConnectionId) {
        mConnectionId = INVALID_CONNECTION;
        // What was asked for but not answered is still in mWanted, so it is asked for again after
        // the next FoundObject.
        mRequested = 0;
    }
}

void cEnginebaySceneHeaderGetter::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    mConnectionId = ConnectionId;
    mSceneManager = Handle;
    RequestSceneHeaders();
}

void cEnginebaySceneHeaderGetter::SceneHeaderChanged(const cZuNetMessage &Message)
{
    UWORD Scene = 0;
    if (!Message.GetValues(Scene))
        return;
    // The unit also announces its clipboard.
    if (Scene >= NUMBER_OF_SCENES) {
        TRACE("SceneHeaderChanged invalid Scene: %d", Scene);
        return;
    }
    // A scene that is already queued is queued again, since its earlier request may be answered
    // with the old header.
    mWanted.push_back(Scene);
    RequestSceneHeaders();
}

void cEnginebaySceneHeaderGetter::StoreSceneHeader(const cZuNetMessage &Answer)
{
    // An answer that nobody asked for must not pop the queue, or all later headers would land in
    // the wrong scenes.
    if (mRequested == 0 || Answer.mConnectionId != mConnectionId)
        return;
    const UWORD Scene = mWanted.front();
    mWanted.pop_front();
    --mRequested;

    cSceneHeader &Header = mHeaders[Scene];
    // After a failed reply the header stays reset, and the callback is told all the same.
    Header.Reset();
    if (Answer.mMethod == M_REPLY_OK)
        mOptions.mLimited ? Header.UnpackZuNetMessageLimited(Answer) : Header.UnpackZuNetMessage(Answer);
    mSceneHeaderRxed(Scene);
    RequestSceneHeaders();
}

void cEnginebaySceneHeaderGetter::RequestSceneHeaders()
{
    // With 10 wanted and 4 at once, entries 0 to 3 are sent. An answer pops the front and leaves 3
    // under way, so mWanted[3] is then the first entry not yet asked for.
    while (mConnectionId != INVALID_CONNECTION && mRequested < std::min(mWanted.size(), mOptions.mRequestsAtOnce))
        SendValues(mConnectionId, mSceneManager, M_SCENE_GET_HEADER, mWanted[mRequested++]);
}
