/*
 * Links parameters of objects that are given by path, working through a queue in the order of the
 * requests. AddLinkCommandToList queues a link and, if the builder was idle, posts MAKE_NEXT_LINK,
 * so that the links are made in the message handler. MakeNextLinks then takes them from the head.
 * Where a remote handle is missing, AskUnitOf asks for a whole batch, and the last answer in
 * TakeAnswer resumes the work. A missing object is tried again on each tick until patience runs
 * out. mQueueMutex guards the queue against threads that add links meanwhile.
 */
#include "SystemBuilder.h"

#include "RegistryRouter.h"

#include "base/Trace.h"

#include <algorithm>

namespace {

/// The builder's message to itself.
constexpr UWORD MAKE_NEXT_LINK = NON_PARAMETER_BASE;

/// Five seconds.
constexpr int TICKS_UNTIL_GIVING_UP = 250;

/// Each batch costs a round trip, and the pages of a large unit link to two thousand objects.
constexpr std::size_t MAX_QUESTIONS = 1000;

/// Other messages need not wait for thousands of links.
constexpr int LINKS_AT_ONCE = 500;

const char *TrueOrFalse(bool Value)
{
    return Value ? "True" : "False";
}

// Such links can share one command: linking parameters 3 and 4 of the same two objects stores the
// paths once. Callbacks can't be compared, so a link that has one gets a command of its own.
bool DifferOnlyInParameters(const sParameterLinkingCommand &A, const sParameterLinkingCommand &B)
{
    const auto Rest = [](const sParameterLinkingCommand &Link) {
        return std::tie(Link.mDataGram, Link.mSync, Link.mRemove, Link.mBidirect, Link.mOnlyListens, Link.mSourcePath,
                        Link.mDestinationPath);
    };
    return !A.mLinkFailedCallback && !B.mLinkFailedCallback && Rest(A) == Rest(B);
}

} // namespace

// The shared command holds the parameters of the link that created it, so each link puts in its
// own.
sParameterLinkingCommand cSystemBuilder::sWaitingLink::Command() const
{
    sParameterLinkingCommand Command = *mShared;
    Command.mSourceParam = mSourceParam;
    Command.mDestParam = mDestParam;
    return Command;
}

cSystemBuilder::cSystemBuilder(const std::string &Name, eConnectionTerminatedBehaviour Behaviour,
                               cConnectionTerminatedBehaviourDelegate *Delegate)
    : cNetObject(Name, 0, true), mBehaviour(Behaviour), mDelegate(Delegate)
{
}

cSystemBuilder::~cSystemBuilder()
{
    Unregister();
}

void cSystemBuilder::AddLinkCommandToList(sParameterLinkingCommand Command, bool Bidirectional)
{
    Command.mBidirect = Bidirectional;
    {
        std::lock_guard Lock(mQueueMutex);
        // Numbers are given under the lock, so they rise from the front of the queue to its back.
        // mDue and mGoneObjects rely on that.
        sWaitingLink Link = {nullptr, Command.mSourceParam, Command.mDestParam, mRequested++};
        if (!mQueue.empty() && DifferOnlyInParameters(*mQueue.back().mShared, Command))
            Link.mShared = mQueue.back().mShared;
        else
            Link.mShared = std::make_shared<sParameterLinkingCommand>(std::move(Command));
        mQueue.push_back(std::move(Link));
        // Only the caller that finds the builder idle posts; otherwise the work under way reaches
        // the new link by itself.
        if (mBusy.exchange(true))
            return;
    }
    PostMakeNextLink();
}

void cSystemBuilder::AfterWaitingLinks(const std::string &Name, std::function<void()> Function)
{
    // A link without a source fails as soon as it is its turn.
    AddLinkCommandToList({.mDestinationPath = Name,
                          .mLinkFailedCallback = [Function = std::move(Function)](const auto &) { Function(); }});
}

void cSystemBuilder::PostMakeNextLink()
{
    if (mMakeNextLinkPosted.exchange(true))
        return;
    // Links requested up to here may be made when the message arrives. With 5 requested, those are
    // numbers 0 to 4; number 5 has to wait for another message.
    mRequestedWhenPosted = mRequested.load();
    cZuNetMessage Message;
    Message.mConnectionId = LOCAL_CONNECTION;
    Message.mDestination = GetHandle();
    Message.mMethod = MAKE_NEXT_LINK;
    SyscallSendMessage(Message);
}

cSystemBuilder::tCommands
cSystemBuilder::DropCommands(const std::function<bool(const sParameterLinkingCommand &)> &Unwanted)
{
    // Comes before the queue's mutex. It keeps out the handler, which uses the head of the queue
    // without that mutex.
    cPollLock PollLock;
    std::lock_guard Lock(mQueueMutex);
    tCommands Dropped;
    std::deque<sWaitingLink> Kept;
    for (sWaitingLink &Link : mQueue) {
        // Withdrawn links vanish without being reported, so no link is left that needs
        // mGoneObjects, and it can be cleared below.
        if (IsWithdrawn(Link))
            continue;
        if (sParameterLinkingCommand Command = Link.Command(); Unwanted(Command))
            Dropped.push_back(std::move(Command));
        else
            Kept.push_back(std::move(Link));
    }
    mQueue.swap(Kept);
    mGoneObjects.clear();
    // The next MakeNextLink starts a new round and asks for remote objects again.
    mLinksOfRound = 0;
    mBusy = !mQueue.empty();
    return Dropped;
}

void cSystemBuilder::AbortAllLinksAndExitbusy()
{
    // The failure callbacks of these links are not called, unlike in GiveUpLinksToUnit.
    DropCommands([](const sParameterLinkingCommand &) { return true; });
}

void cSystemBuilder::WithdrawLinksOf(const std::string &Name)
{
    std::lock_guard Lock(mQueueMutex);
    // Only notes how far requests had got; the links go when their turn comes. With 8 requested,
    // numbers 0 to 7 that name the object are withdrawn, while number 8, perhaps for a new object
    // of that name, is made.
    if (!mQueue.empty() && !Name.empty())
        mGoneObjects[Name] = mRequested;
}

bool cSystemBuilder::IsWithdrawn(const sWaitingLink &Link) const
{
    const auto WentSince = [&](const std::string &Path) {
        const auto Gone = mGoneObjects.find(Path);
        return Gone != mGoneObjects.end() && Link.mNumber < Gone->second;
    };
    return WentSince(Link.mShared->mSourcePath) || WentSince(Link.mShared->mDestinationPath);
}

sParameterLinkingCommand cSystemBuilder::GetHead() const
{
    std::lock_guard Lock(mQueueMutex);
    return mQueue.empty() ? sParameterLinkingCommand() : mQueue.front().Command();
}

void cSystemBuilder::ReportCurrentLinkAsAnError() const
{
    const sParameterLinkingCommand Command = GetHead();
    ERR_TRACE("mSourcePath = %s, mDestinationPath = %s", Command.mSourcePath.c_str(), Command.mDestinationPath.c_str());
    ERR_TRACE("SourceParam: %d,  DestParam: %d,  Remove: %s,  Sync: %s,  Bidirect: %s,  DataGram: %s,",
              Command.mSourceParam, Command.mDestParam, TrueOrFalse(Command.mRemove), TrueOrFalse(Command.mSync),
              TrueOrFalse(Command.mBidirect), TrueOrFalse(Command.mDataGram));
}

void cSystemBuilder::ReportLinkPerformance() const
{
    std::lock_guard Lock(mQueueMutex);
    const unsigned long Requested = mRequested, Queued = mQueue.size();
    // Whatever has left the queue counts as made, also links that were given up: 10 requested and
    // 3 queued show 7.
    ERR_TRACE("SysBuild LinkPerformance:-  Requested: %lu   Made: %lu   Queued: %lu", Requested, Requested - Queued,
              Queued);
}

void cSystemBuilder::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case MAKE_NEXT_LINK:
        // Read before the flag is cleared: from then on another thread may post and overwrite the
        // number.
        mDue = mRequestedWhenPosted;
        mMakeNextLinkPosted = false;
        // While questions are out, their last answer resumes the work.
        if (mQuestions.empty())
            MakeNextLinks();
        break;
    case M_REPLY_OK:
    case M_REPLY_FAIL:
        TakeAnswer(Message);
        break;
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cSystemBuilder::ActionTick()
{
    // -1 means that nothing has been missed since the queue was last empty.
    if (mTicksSinceFirstMiss >= 0)
        ++mTicksSinceFirstMiss;
    if (mWaitingForTick)
        MakeNextLinks();
}

void cSystemBuilder::MakeNextLinks()
{
    // PopHead counts mLinksOfTurn down. When the turn is used up, or another thread wants the poll
    // lock, a new message continues the work, and others get in between. When MakeNextLink returns
    // false, it has already seen to what comes next: a message, an answer, a tick, or nothing for
    // an empty queue.
    for (mLinksOfTurn = LINKS_AT_ONCE; mLinksOfTurn > 0 && !gRegistryRouter->IsPollLockWanted();) {
        if (!MakeNextLink())
            return;
    }
    PostMakeNextLink();
}

/// False when the next one cannot follow at once.
bool cSystemBuilder::MakeNextLink()
{
    mWaitingForTick = false;
    const sWaitingLink *Head = nullptr;
    {
        std::lock_guard Lock(mQueueMutex);
        mBusy = !mQueue.empty();
        // The pointer is used after the mutex is released. Adding at the back of a deque leaves
        // references to its elements valid, and DropCommands, which removes some, needs the poll
        // lock.
        if (mBusy)
            Head = &mQueue.front();
        // A round is as many links as are queued now. Handles of remote objects are kept for one
        // round only, so an object that has been replaced is found anew in the next.
        if (mLinksOfRound == 0) {
            mLinksOfRound = mQueue.size();
            mRemoteObjects.clear();
        }
    }
    if (!Head) {
        mTicksSinceFirstMiss = -1;
        mGoneObjects.clear();
        return false;
    }
    if (IsWithdrawn(*Head)) {
        PopHead();
        return true;
    }
    const sParameterLinkingCommand &Command = *Head->mShared;
    // With a connection its links have ended: nobody opens it again to remove one.
    if (Command.mRemove && (IsLeft(Command.mSourcePath) || IsLeft(Command.mDestinationPath))) {
        GiveUpHead();
        return true;
    }
    sFoundObject Source, Destination;
    // Requested after the current message was posted, so it waits for one that is posted later.
    if (Head->mNumber >= mDue) {
        PostMakeNextLink();
    } else if (!Find(Command.mSourcePath, Source)) {
        AskUnitOf(Command.mSourcePath);
    } else if (!Find(Command.mDestinationPath, Destination)) {
        AskUnitOf(Command.mDestinationPath);
    } else if (Source.mHandle == INVALID_HANDLE) {
        ObjectNotFound(Command.mSourcePath, Command);
    } else if (Destination.mHandle == INVALID_HANDLE) {
        ObjectNotFound(Command.mDestinationPath, Command);
    } else if (Command.mOnlyListens || (Source.mConnectionId != LOCAL_CONNECTION && !Command.mBidirect)) {
        // These need not wait for a value of this process, so the links behind them can follow in
        // the same turn.
        MakeRow(Source, Destination);
        return true;
    } else {
        // A value of this process must arrive before the next link is made.
        Link(Source, Destination, PopHead());
        PostMakeNextLink();
    }
    return false;
}

// An object of this process has no unit part and never counts as left.
bool cSystemBuilder::IsLeft(const std::string &Path)
{
    const std::string Unit = UnitPartOfPath(Path);
    return !Unit.empty() && NetworkFindConnection(Unit) == INVALID_CONNECTION;
}

/// The first link, and those behind it that join the same objects.
void cSystemBuilder::MakeRow(const sFoundObject &Source, const sFoundObject &Destination)
{
    for (;;) {
        const sWaitingLink Made = PopHead();
        Link(Source, Destination, Made);
        std::lock_guard Lock(mQueueMutex);
        // The round never counts more links than are queued, so the check for 0 must come before
        // front(), which needs a link. Made keeps its command alive, so an equal pointer really is
        // the same command.
        if (mLinksOfTurn <= 0 || mLinksOfRound == 0 || mQueue.front().mShared != Made.mShared ||
            mQueue.front().mNumber >= mDue)
            return;
    }
}

// True means that the answer is known, even if it is INVALID_HANDLE; false means that the unit has
// to be asked. Objects of this process are looked up afresh each time.
bool cSystemBuilder::Find(const std::string &Path, sFoundObject &Object) const
{
    if (UnitPartOfPath(Path).empty()) {
        Object.mHandle = gRegistryRouter->GetObjectHandle(Path);
        return true;
    }
    const auto Found = mRemoteObjects.find(Path);
    if (Found == mRemoteObjects.end())
        return false;
    Object = Found->second;
    return true;
}

void cSystemBuilder::Instruct(const sFoundObject &Object, UWORD Method, const auto &...Values)
{
    mSendMessage.SetValues(Values...);
    DeliverTo(Object.mConnectionId, Object.mHandle, Method);
}

// Each side gets the partner's parameter first, then its own. For source parameter 3 and
// destination parameter 7 the source is told 7, 3 and, if the link is bidirectional, the
// destination 3, 7. The way back is always told false for sync.
void cSystemBuilder::Link(const sFoundObject &Source, const sFoundObject &Destination, const sWaitingLink &Link)
{
    const sParameterLinkingCommand &Command = *Link.mShared;
    const UWORD Method = Command.mRemove ? M_OBJECT_REMOVE_FROM_INFORM_LIST : M_OBJECT_ADD_TO_INFORM_LIST;
    Instruct(Source, Method, Destination.mConnectionId, Destination.mHandle, Link.mDestParam, Link.mSourceParam,
             Command.mDataGram, Command.mSync);
    if (Command.mBidirect)
        Instruct(Destination, Method, Source.mConnectionId, Source.mHandle, Link.mSourceParam, Link.mDestParam,
                 Command.mDataGram, false);
}

void cSystemBuilder::ObjectNotFound(const std::string &Path, const sParameterLinkingCommand &Link)
{
    const bool MayComeYet = !Link.mRemove && !Link.mLinkFailedCallback;
    // The patience is shared: the count starts at the first miss and goes back to -1 only when the
    // queue is empty. After 250 ticks, further links to missing objects are given up at once
    // instead of waiting 250 ticks each.
    if (MayComeYet && mTicksSinceFirstMiss < TICKS_UNTIL_GIVING_UP) {
        mTicksSinceFirstMiss = std::max(mTicksSinceFirstMiss, 0);
        // Forgets only the misses, so the next try asks for those again and keeps the handles
        // already found.
        std::erase_if(mRemoteObjects, [](const auto &Item) { return Item.second.mHandle == INVALID_HANDLE; });
        mWaitingForTick = true;
        return;
    }
    // Must precede GiveUpHead: Path and Link belong to the head's command, which may be gone once
    // it is popped.
    if (!Link.mLinkFailedCallback)
        ERR_TRACE("Can't find = \"%s\"", Path.c_str());
    GiveUpHead();
    PostMakeNextLink();
}

void cSystemBuilder::GiveUpHead()
{
    // Popped and copied first, so the callback runs without the mutex and may queue new links.
    const sParameterLinkingCommand Command = PopHead().Command();
    if (Command.mLinkFailedCallback)
        Command.mLinkFailedCallback(Command);
}

/// The builder stays busy: MakeNextLink finds out whether this was the last link.
cSystemBuilder::sWaitingLink cSystemBuilder::PopHead()
{
    std::lock_guard Lock(mQueueMutex);
    // The queue must not be empty here.
    sWaitingLink Link = std::move(mQueue.front());
    mQueue.pop_front();
    --mLinksOfRound;
    --mLinksOfTurn;
    return Link;
}

void cSystemBuilder::GiveUpLinksToUnit(const std::string &Unit)
{
    const tCommands Dropped = DropCommands([&](const sParameterLinkingCommand &Command) {
        return UnitPartOfPath(Command.mSourcePath) == Unit || UnitPartOfPath(Command.mDestinationPath) == Unit;
    });
    // The mutex is free again by now, so a callback may add links.
    for (const sParameterLinkingCommand &Command : Dropped) {
        if (Command.mLinkFailedCallback)
            Command.mLinkFailedCallback(Command);
    }
}

void cSystemBuilder::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    std::erase_if(mRemoteObjects, [=](const auto &Item) { return Item.second.mConnectionId == ConnectionId; });
    // A delegate, if there is one, decides in place of mBehaviour.
    if ((mDelegate ? mDelegate->GetConnectionTerminatedBehaviour(ConnectionId) : mBehaviour) == eAbortAllLinks)
        AbortAllLinksAndExitbusy();
    else if (const std::string Unit = NetworkGetHostNameFromConnId(ConnectionId); !Unit.empty())
        GiveUpLinksToUnit(Unit);
    // The remaining answers won't come any more. The handles noted for them went with the
    // connection above, so the posted message starts over with what is left.
    if (!mQuestions.empty() && mAskedConnection == ConnectionId) {
        mQuestions.clear();
        PostMakeNextLink();
    }
}

/// Asks at once for all that the waiting links need of the unit. If that is not connected yet, the router comes first.
void cSystemBuilder::AskUnitOf(const std::string &Path)
{
    const std::string Unit = UnitPartOfPath(Path);
    mAskedConnection = NetworkFindConnection(Unit);
    if (mAskedConnection == INVALID_CONNECTION) {
        mAskedConnection = LOCAL_CONNECTION;
        mQuestions.push_back(Path);
        // Asks with an empty object name, just to learn whether the unit can be reached.
        // mQuestions holds the full path meanwhile, for TakeAnswer to report.
        AskForObject(LOCAL_CONNECTION, Unit + "/");
        return;
    }
    {
        const std::string Beginning = Unit + "/";
        std::lock_guard Lock(mQueueMutex);
        // The path that led here is needed by the head and not yet in mRemoteObjects, so at least
        // one question is always found.
        for (std::size_t i = 0; i < mLinksOfRound && mQuestions.size() < MAX_QUESTIONS; ++i) {
            for (const std::string *Needed : {&mQueue[i].mShared->mSourcePath, &mQueue[i].mShared->mDestinationPath}) {
                // An object's links mostly come in a row.
                const bool IsAsked = !mQuestions.empty() && mQuestions.back() == *Needed;
                // try_emplace notes the path at once and succeeds only the first time, so no
                // object is asked for twice in a batch. TakeAnswer fills in the handle.
                if (!IsAsked && Needed->starts_with(Beginning) &&
                    mRemoteObjects.try_emplace(*Needed, sFoundObject{mAskedConnection}).second)
                    mQuestions.push_back(*Needed);
            }
        }
    }
    for (const std::string &Question : mQuestions)
        AskForObject(mAskedConnection, Question.substr(Unit.size() + 1));
}

/// A unit answers in the order of the questions.
void cSystemBuilder::TakeAnswer(const cZuNetMessage &Answer)
{
    // Late answers, or those from another connection, would otherwise be taken for the front
    // question.
    if (mQuestions.empty() || Answer.mConnectionId != mAskedConnection)
        return;
    if (mAskedConnection == LOCAL_CONNECTION) {
        const std::string Path = mQuestions.front();
        // Cleared before anything else, so that the posted message finds no open question and goes
        // on with the queue.
        mQuestions.clear();
        if (Answer.mMethod == M_REPLY_FAIL) {
            ERR_TRACE("Can't find = \"%s\"", Path.c_str());
            GiveUpLinksToUnit(UnitPartOfPath(Path));
        }
        PostMakeNextLink();
        return;
    }
    // Answers carry no path. The front question is the one answered, so questions must stay in the
    // order they were sent.
    mRemoteObjects[mQuestions.front()] = {mAskedConnection, FoundHandle(Answer)};
    mQuestions.pop_front();
    if (mQuestions.empty())
        MakeNextLinks();
}
