#include "SceneRequests.h"

#include "base/Trace.h"
#include "model/protocol/Scenes.h"

cSceneRequests::cSceneRequests(cPageContext &Context, const std::string &Name) : mContext(Context), mName(Name)
{
    // The unit may be busy with a whole backup of somebody else's.
    mSilence.setInterval(2 * cSilenceWatch::mLimit);
    mSilence.callOnTimeout([this] {
        ERR_TRACE("No answer from the scene manager, Method: %d", mWaiting.front().mQuestion->mMethod);
        OpenPost();
        End(eUnanswered, {});
    });
    OpenPost();
    // What is set after "Store" or "Undo" must not overtake it.
    mCommands->Find(Context.Path(nScenes::OBJECT.mName));
}

void cSceneRequests::Ask(cZuNetMessage Question, fEnded Ended, std::optional<sCommand> Before)
{
    AskAfter(Before ? [Before] { return *Before; } : std::function<sCommand()>(), std::move(Question),
             std::move(Ended));
}

void cSceneRequests::AskAfter(std::function<sCommand()> Before, cZuNetMessage Question, fEnded Ended)
{
    Enter({std::move(Before), std::move(Question), std::move(Ended)});
}

void cSceneRequests::Command(cZuNetMessage Message)
{
    // The question only keeps what follows from overtaking.
    Ask(SceneMessage(M_SCENE_GET_HEADER, UWORD(0)), [](eOutcome, const cZuNetMessage &) {},
        {{nScenes::OBJECT.mName, std::move(Message)}});
}

void cSceneRequests::Then(std::function<void()> Call)
{
    Enter({{}, {}, [Call = std::move(Call)](eOutcome, const cZuNetMessage &) { Call(); }});
}

bool cSceneRequests::IsChanging() const
{
    // A header is asked for when something is about to change.
    constexpr UWORD READING[] = {M_SCENE_GET_OBJECT, M_SCENE_GET_RECALL_FILTERS};
    return std::ranges::any_of(mWaiting, [&](const sRequest &Request) {
        return Request.mBefore ||
               (Request.mQuestion && std::ranges::find(READING, Request.mQuestion->mMethod) == std::end(READING));
    });
}

void cSceneRequests::Enter(sRequest Request)
{
    mWaiting.push_back(std::move(Request));
    StartNext();
}

void cSceneRequests::StartNext()
{
    if (mWaiting.empty() || mSilence.isActive())
        return;
    const sRequest &Request = mWaiting.front();
    if (!Request.mQuestion) {
        End(eDone, {});
        return;
    }
    mSilence.start();
    if (Request.mBefore) {
        const sCommand Command = Request.mBefore();
        mCommands->Send(mContext.Path(Command.mObject), Command.mMessage);
    }
    mCommands->Send(mContext.Path(nScenes::OBJECT.mName), *Request.mQuestion, (*mPost)->GetHandle());
}

/// A new one has another handle: an answer that was given up can't be taken for that of the next request.
void cSceneRequests::OpenPost()
{
    mPost = std::make_unique<cPollLocked<cParameterPost>>(
        mName + " Answers " + std::to_string(mPosts++), UWORD(0),
        [this] { QMetaObject::invokeMethod(this, &cSceneRequests::TakeAnswers, Qt::QueuedConnection); },
        cParameterPost::eAnswersToo);
}

void cSceneRequests::TakeAnswers()
{
    std::vector<UBYTE> Answers;
    (*mPost)->TakeValues(Answers);
    // Only the first can belong to the request that is under way.
    cParameterPost::ForEachValue(Answers, [this](UWORD Method, std::span<const UBYTE> Data) {
        if (mSilence.isActive())
            End(Method == M_REPLY_OK ? eDone : eRefused, SceneMessage(Method, Data));
        return false;
    });
}

void cSceneRequests::End(eOutcome Outcome, const cZuNetMessage &Answer)
{
    mSilence.stop();
    const fEnded Ended = std::move(mWaiting.front().mEnded);
    mWaiting.pop_front();
    std::deque<sRequest> Later = std::exchange(mWaiting, {});
    Ended(Outcome, Answer);
    std::ranges::move(Later, std::back_inserter(mWaiting));
    StartNext();
}
