#pragma once

#include "SeekObject.h"

#include <atomic>
#include <deque>
#include <functional>
#include <mutex>

/// One wish: let the object at mSourcePath tell the one at mDestinationPath
/// about every change of a parameter. A path is an object's name, or a unit's
/// name, "/" and an object's name there.
struct sParameterLinkingCommand {
    /// Methods: PARAMETER_BASE + parameter.
    UWORD mSourceParam = 0;
    UWORD mDestParam = 0;
    std::string mSourcePath = {};
    std::string mDestinationPath = {};
    bool mDataGram = false;
    /// The source sends its present value at once.
    bool mSync = false;
    /// Ends the link instead.
    bool mRemove = false;
    bool mBidirect = false;
    /// Called on the syscall thread when the link can't be made.
    std::function<void(const sParameterLinkingCommand &)> mLinkFailedCallback = {};
};

/// What becomes of waiting links when a connection ends: the first ones that
/// refer to that unit go, or all go.
enum eConnectionTerminatedBehaviour { eDropLinksToTerminatedUnit = 0, eAbortAllLinks = 1 };

class cConnectionTerminatedBehaviourDelegate {
public:
    virtual ~cConnectionTerminatedBehaviourDelegate() = default;
    virtual eConnectionTerminatedBehaviour GetConnectionTerminatedBehaviour(UWORD ConnectionId) = 0;
};

/// Makes the links that anybody asks for by path, one after another in the
/// order of asking. It finds the objects of other units in batches, so that a
/// connection's first thousand links cost a few exchanges with the unit.
/// Objects that are not there yet are sought again on every tick, for five
/// seconds in all.
class cSystemBuilder : public cSeekObject {
public:
    /// A delegate takes precedence over the behaviour.
    cSystemBuilder(const std::string &Name, UWORD CacheSize, eConnectionTerminatedBehaviour Behaviour,
                   cConnectionTerminatedBehaviourDelegate *Delegate = nullptr);
    ~cSystemBuilder() override;

    /// Any thread. Bidirectional links the two parameters both ways (or unlinks
    /// them).
    void AddLinkCommandToList(sParameterLinkingCommand Command, bool Bidirectional = false);
    /// True until every link that was asked for is made or given up.
    bool IsBusy() const { return mBusy; }
    /// Drops the waiting links that Unwanted picks, without calling their
    /// callbacks.
    void DropCommands(const std::function<bool(const sParameterLinkingCommand &)> &Unwanted);
    void AbortAllLinksAndExitbusy();

    /// The current link, or an empty one.
    sParameterLinkingCommand GetHead() const;
    void ReportCurrentLinkAsAnError() const;
    void ReportLinkPerformance() const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;
    void ClearObjectCache() override;
    bool TryCacheFind(const std::string &Path, UWORD &ConnectionId, UWORD &Handle) override;
    void AddObjectToCache(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    enum eState { eIdle, eFindingSource, eFindingDestination, ePrecaching, eWaitingForTick };

    struct sQueuedCommand {
        sParameterLinkingCommand mCommand;
        bool mPrecached = false;
    };

    struct sFoundObject {
        UWORD mConnectionId = INVALID_CONNECTION;
        UWORD mHandle = INVALID_HANDLE;
    };

    sQueuedCommand *Head();
    void PopHead();
    void StartHead();
    void RestartLater();
    void HeadHasGone();
    void GiveUpHead();
    void ObjectNotFound(const std::string &Path);
    bool IsRemoteCacheMiss(const std::string &Path) const;
    void BeginPrecache();
    void SendPrecacheRequests();
    void PrecacheAnswer(const cZuNetMessage &Message);
    void Link(const sFoundObject &Source, const sFoundObject &Destination, const sParameterLinkingCommand &Command);

    // The syscall thread's, under the poll lock.
    const eConnectionTerminatedBehaviour mBehaviour;
    cConnectionTerminatedBehaviourDelegate *const mDelegate;
    eState mState = eIdle;
    sFoundObject mSource;
    /// The link for which an object is being sought has gone: the answer only
    /// starts the next one.
    bool mAnswerUnwanted = false;
    cObjectHandleCache mRemoteCache;
    const std::size_t mRemoteCacheSize;
    std::vector<std::string> mPrecachePaths;
    std::size_t mPrecacheRequests = 0;
    std::size_t mPrecacheAnswers = 0;
    UWORD mPrecacheConnection = INVALID_CONNECTION;
    /// Since the first miss of this run of the queue; 0 before it.
    int mTicksSinceFirstMiss = 0;

    /// Guards the queue and its counters. Only the syscall thread takes commands
    /// off, so the head stays where it is.
    mutable std::mutex mQueueMutex;
    std::deque<sQueuedCommand> mQueue;
    ULONG mRequested = 0;
    ULONG mMade = 0;
    std::atomic<bool> mBusy = false;
};
