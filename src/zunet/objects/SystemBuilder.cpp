#include "SystemBuilder.h"

#include "Trace.h"

#include <algorithm>
#include <set>

namespace {

/// Starts the first link on the syscall thread.
constexpr UWORD START_LINKING = NON_PARAMETER_BASE;

/// Five seconds.
constexpr int TICKS_UNTIL_GIVING_UP = 250;

const char *TrueOrFalse(bool Value)
{
    return Value ? "True" : "False";
}

bool RefersToUnit(const sParameterLinkingCommand &Command, const std::string &Unit)
{
    return UnitPartOfPath(Command.mSourcePath) == Unit || UnitPartOfPath(Command.mDestinationPath) == Unit;
}

} // namespace

cSystemBuilder::cSystemBuilder(const std::string &Name, UWORD CacheSize, eConnectionTerminatedBehaviour Behaviour,
                               cConnectionTerminatedBehaviourDelegate *Delegate)
    : cSeekObject(Name, 0, true, CacheSize), mBehaviour(Behaviour), mDelegate(Delegate), mRemoteCache(CacheSize),
      mRemoteCacheSize(CacheSize)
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
        mQueue.push_back({std::move(Command)});
        ++mRequested;
        if (mBusy.exchange(true))
            return;
    }
    cZuNetMessage Start;
    Start.mConnectionId = LOCAL_CONNECTION;
    Start.mDestination = Start.mSource = GetHandle();
    Start.mMethod = START_LINKING;
    SyscallSendMessage(Start);
}

void cSystemBuilder::DropCommands(const std::function<bool(const sParameterLinkingCommand &)> &Unwanted)
{
    cPollLock PollLock;
    bool HeadDropped = false;
    {
        std::lock_guard Lock(mQueueMutex);
        HeadDropped = !mQueue.empty() && Unwanted(mQueue.front().mCommand);
        mMade += ULONG(std::erase_if(mQueue, [&](const sQueuedCommand &Queued) { return Unwanted(Queued.mCommand); }));
        mBusy = !mQueue.empty();
    }
    if (HeadDropped)
        HeadHasGone();
}

void cSystemBuilder::AbortAllLinksAndExitbusy()
{
    cPollLock PollLock;
    {
        std::lock_guard Lock(mQueueMutex);
        mQueue.clear();
        mBusy = false;
    }
    HeadHasGone();
}

sParameterLinkingCommand cSystemBuilder::GetHead() const
{
    std::lock_guard Lock(mQueueMutex);
    return mQueue.empty() ? sParameterLinkingCommand() : mQueue.front().mCommand;
}

void cSystemBuilder::ReportCurrentLinkAsAnError() const
{
    const sParameterLinkingCommand Command = GetHead();
    ERR_TRACE("mSourcePath = %s, mDestinationPath = %s", Command.mSourcePath.c_str(), Command.mDestinationPath.c_str());
    ERR_TRACE("SourceParam: %d,  DestParam: %d,  Remove: %s,  Sync: %s,  "
              "Bidirect: %s,  DataGram: %s,",
              Command.mSourceParam, Command.mDestParam, TrueOrFalse(Command.mRemove), TrueOrFalse(Command.mSync),
              TrueOrFalse(Command.mBidirect), TrueOrFalse(Command.mDataGram));
}

void cSystemBuilder::ReportLinkPerformance() const
{
    std::lock_guard Lock(mQueueMutex);
    ERR_TRACE("SysBuild LinkPerformance:-  Requested: %lu   Made: %lu   Queued: %lu",
              static_cast<unsigned long>(mRequested), static_cast<unsigned long>(mMade),
              static_cast<unsigned long>(mQueue.size()));
}

cSystemBuilder::sQueuedCommand *cSystemBuilder::Head()
{
    std::lock_guard Lock(mQueueMutex);
    return mQueue.empty() ? nullptr : &mQueue.front();
}

/// The last link ends the run.
void cSystemBuilder::PopHead()
{
    std::lock_guard Lock(mQueueMutex);
    mQueue.pop_front();
    ++mMade;
    mBusy = !mQueue.empty();
}

void cSystemBuilder::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == START_LINKING) {
        if (mState == eIdle)
            StartHead();
    } else if (mState == ePrecaching && (Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL)) {
        PrecacheAnswer(Message);
    } else {
        cSeekObject::EntrypointMessage(Message);
    }
}

void cSystemBuilder::ActionTick()
{
    if (mTicksSinceFirstMiss > 0)
        ++mTicksSinceFirstMiss;
    if (mState == eWaitingForTick)
        StartHead();
}

void cSystemBuilder::StartHead()
{
    const sQueuedCommand *Current = Head();
    if (!Current) {
        mState = eIdle;
        mTicksSinceFirstMiss = 0;
        ClearObjectCache();
    } else if (!Current->mPrecached && (IsRemoteCacheMiss(Current->mCommand.mSourcePath) ||
                                        IsRemoteCacheMiss(Current->mCommand.mDestinationPath))) {
        BeginPrecache();
    } else {
        mState = eFindingSource;
        SeekObject(Current->mCommand.mSourcePath);
    }
}

/// For other threads: starting a link may open a connection, which is the
/// syscall thread's work.
void cSystemBuilder::RestartLater()
{
    mState = eIdle;
    SendToMyself(START_LINKING);
}

/// An answer that is still to come must not count for the next link.
void cSystemBuilder::HeadHasGone()
{
    if (IsSeeking())
        mAnswerUnwanted = true;
    else if (mState == eWaitingForTick)
        RestartLater();
}

void cSystemBuilder::FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    if (std::exchange(mAnswerUnwanted, false)) {
        StartHead();
        return;
    }
    if (Handle == INVALID_HANDLE) {
        ObjectNotFound(Path);
        return;
    }
    const sParameterLinkingCommand &Command = Head()->mCommand;
    if (mState == eFindingSource) {
        mSource = {ConnectionId, Handle};
        mState = eFindingDestination;
        SeekObject(Command.mDestinationPath);
        return;
    }
    const sFoundObject Destination = {ConnectionId, Handle};
    Link(mSource, Destination, Command);
    if (Command.mBidirect) {
        sParameterLinkingCommand Reverse = Command;
        std::swap(Reverse.mSourceParam, Reverse.mDestParam);
        Reverse.mSync = false;
        Link(Destination, mSource, Reverse);
    }
    PopHead();
    StartHead();
}

void cSystemBuilder::Link(const sFoundObject &Source, const sFoundObject &Destination,
                          const sParameterLinkingCommand &Command)
{
    SendValues(Source.mConnectionId, Source.mHandle,
               Command.mRemove ? M_OBJECT_REMOVE_FROM_INFORM_LIST : M_OBJECT_ADD_TO_INFORM_LIST,
               Destination.mConnectionId, Destination.mHandle, Command.mDestParam, Command.mSourceParam,
               Command.mDataGram, Command.mSync);
}

void cSystemBuilder::ObjectNotFound(const std::string &Path)
{
    if (!Head()->mCommand.mRemove && mTicksSinceFirstMiss < TICKS_UNTIL_GIVING_UP) {
        mTicksSinceFirstMiss = std::max(mTicksSinceFirstMiss, 1);
        mState = eWaitingForTick;
        return;
    }
    ERR_TRACE("Can't find = \"%s\"", Path.c_str());
    ReportCurrentLinkAsAnError();
    GiveUpHead();
    StartHead();
}

void cSystemBuilder::GiveUpHead()
{
    const sParameterLinkingCommand Command = Head()->mCommand;
    if (Command.mLinkFailedCallback)
        Command.mLinkFailedCallback(Command);
    PopHead();
}

void cSystemBuilder::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    // A seek for an object behind the connection gets its answer from here.
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if ((mDelegate ? mDelegate->GetConnectionTerminatedBehaviour(ConnectionId) : mBehaviour) == eAbortAllLinks) {
        AbortAllLinksAndExitbusy();
    } else {
        const std::string Unit = NetworkGetHostNameFromConnId(ConnectionId);
        bool HeadDropped = false;
        while (!Unit.empty() && Head() && RefersToUnit(Head()->mCommand, Unit)) {
            GiveUpHead();
            HeadDropped = true;
        }
        if (HeadDropped)
            HeadHasGone();
    }
    if (mState == ePrecaching && mPrecacheConnection == ConnectionId) {
        std::lock_guard Lock(mQueueMutex);
        for (sQueuedCommand &Queued : mQueue)
            Queued.mPrecached = false;
        RestartLater();
    }
}

void cSystemBuilder::ClearObjectCache()
{
    cSeekObject::ClearObjectCache();
    mRemoteCache.ClearObjectCache();
}

bool cSystemBuilder::TryCacheFind(const std::string &Path, UWORD &ConnectionId, UWORD &Handle)
{
    if (UnitPartOfPath(Path).empty())
        return cSeekObject::TryCacheFind(Path, ConnectionId, Handle);
    return mRemoteCache.TryCacheFind(Path, ConnectionId, Handle);
}

void cSystemBuilder::AddObjectToCache(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    if (ConnectionId == LOCAL_CONNECTION)
        cSeekObject::AddObjectToCache(Path, ConnectionId, Handle);
    else
        mRemoteCache.AddObjectToCache(Path, ConnectionId, Handle);
}

bool cSystemBuilder::IsRemoteCacheMiss(const std::string &Path) const
{
    UWORD ConnectionId, Handle;
    return mRemoteCacheSize != 0 && !UnitPartOfPath(Path).empty() &&
           !mRemoteCache.TryCacheFind(Path, ConnectionId, Handle);
}

/// Collects the remote paths of the next links, as many as the cache holds.
/// Sorted, those of one unit lie together.
void cSystemBuilder::BeginPrecache()
{
    mState = ePrecaching;
    mRemoteCache.ClearObjectCache();
    std::set<std::string> Paths;
    {
        std::lock_guard Lock(mQueueMutex);
        for (sQueuedCommand &Queued : mQueue) {
            if (Paths.size() + 2 > mRemoteCacheSize)
                break;
            for (const std::string &Path : {Queued.mCommand.mSourcePath, Queued.mCommand.mDestinationPath}) {
                if (!UnitPartOfPath(Path).empty())
                    Paths.insert(Path);
            }
            Queued.mPrecached = true;
        }
    }
    mPrecachePaths.assign(Paths.begin(), Paths.end());
    mPrecacheRequests = mPrecacheAnswers = 0;
    SendPrecacheRequests();
}

/// Asks for all paths of the next unit at once: its answers come back in the
/// order of the requests.
void cSystemBuilder::SendPrecacheRequests()
{
    while (mPrecacheRequests < mPrecachePaths.size()) {
        const std::string Unit = UnitPartOfPath(mPrecachePaths[mPrecacheRequests]);
        mPrecacheConnection = NetworkFindConnection(Unit);
        for (; mPrecacheRequests < mPrecachePaths.size(); ++mPrecacheRequests) {
            const std::string &Path = mPrecachePaths[mPrecacheRequests];
            if (UnitPartOfPath(Path) != Unit)
                break;
            if (mPrecacheConnection != INVALID_CONNECTION)
                AskRouter(mPrecacheConnection, Path.substr(Unit.size() + 1));
        }
        if (mPrecacheConnection != INVALID_CONNECTION)
            return;
        mPrecacheAnswers = mPrecacheRequests;
    }
    StartHead();
}

void cSystemBuilder::PrecacheAnswer(const cZuNetMessage &Message)
{
    if (Message.mConnectionId != mPrecacheConnection)
        return;
    const UWORD Handle = FoundHandle(Message);
    if (Handle != INVALID_HANDLE)
        AddObjectToCache(mPrecachePaths[mPrecacheAnswers], Message.mConnectionId, Handle);
    if (++mPrecacheAnswers == mPrecacheRequests)
        SendPrecacheRequests();
}
