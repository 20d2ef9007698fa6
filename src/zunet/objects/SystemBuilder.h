#pragma once

#include "NetObject.h"

#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <unordered_map>

/// One wish: let the object at mSourcePath tell the one at mDestinationPath about every change of a parameter. A path
/// is an object's name, or a unit's name, "/" and an object's name there.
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
    /// The destination passes nothing on of what it is told, so the next link need not wait for the synced value.
    bool mOnlyListens = false;
    /// Called under the poll lock when the link can't be made. With it, nobody waits for a missing object.
    std::function<void(const sParameterLinkingCommand &)> mLinkFailedCallback = {};
};

/// What becomes of waiting links when a connection ends: those that refer to that unit go, or all go.
enum eConnectionTerminatedBehaviour { eDropLinksToTerminatedUnit = 0, eAbortAllLinks = 1 };

class cConnectionTerminatedBehaviourDelegate {
public:
    virtual ~cConnectionTerminatedBehaviourDelegate() = default;
    virtual eConnectionTerminatedBehaviour GetConnectionTerminatedBehaviour(UWORD ConnectionId) = 0;
};

/// Makes the links that anybody asks for by path, one after another in the order of asking: what a link syncs arrives
/// before the next link is made. It asks other units for many objects at once, so that a connection's first thousand
/// links cost a few exchanges with the unit. Objects that are not there yet are sought again on every tick, for five
/// seconds in all.
class cSystemBuilder : public cNetObject {
public:
    using tCommands = std::vector<sParameterLinkingCommand>;

    /// A delegate takes precedence over the behaviour.
    explicit cSystemBuilder(const std::string &Name,
                            eConnectionTerminatedBehaviour Behaviour = eDropLinksToTerminatedUnit,
                            cConnectionTerminatedBehaviourDelegate *Delegate = nullptr);
    ~cSystemBuilder() override;

    /// Any thread. Bidirectional links the two parameters both ways (or unlinks them).
    void AddLinkCommandToList(sParameterLinkingCommand Command, bool Bidirectional = false);
    /// Any thread. The function is called under the poll lock once all links that wait now are made or given up. It
    /// waits like a link of the named object, and is withdrawn or dropped like one.
    void AfterWaitingLinks(const std::string &Name, std::function<void()> Function);
    /// True until every link that was asked for is made or given up.
    bool IsBusy() const { return mBusy; }
    /// Takes the waiting links that Unwanted picks out of the queue, without calling their callbacks.
    tCommands DropCommands(const std::function<bool(const sParameterLinkingCommand &)> &Unwanted);
    void AbortAllLinksAndExitbusy();
    /// Under the poll lock, by an object that goes: the waiting links that name it are never made, nor are their
    /// callbacks called. They would end with it anyway, and a later object of the same name must not inherit them.
    void WithdrawLinksOf(const std::string &Name);

    /// The current link, or an empty one.
    sParameterLinkingCommand GetHead() const;
    void ReportCurrentLinkAsAnError() const;
    void ReportLinkPerformance() const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

private:
    struct sFoundObject {
        UWORD mConnectionId = LOCAL_CONNECTION;
        UWORD mHandle = INVALID_HANDLE;
    };

    /// Small, because a connection asks for tens of thousands.
    struct sWaitingLink {
        /// Links in a row that differ only in their parameters share it.
        std::shared_ptr<const sParameterLinkingCommand> mShared;
        UWORD mSourceParam = 0;
        UWORD mDestParam = 0;
        /// How many links had been asked for before it.
        ULONG mNumber = 0;

        sParameterLinkingCommand Command() const;
    };

    bool IsWithdrawn(const sWaitingLink &Link) const;
    /// Any thread: lets the syscall thread go on with the queue.
    void PostMakeNextLink();
    void MakeNextLinks();
    bool MakeNextLink();
    void MakeRow(const sFoundObject &Source, const sFoundObject &Destination);
    /// False when the object's unit must be asked first.
    bool Find(const std::string &Path, sFoundObject &Object) const;
    void Link(const sFoundObject &Source, const sFoundObject &Destination, const sWaitingLink &Link);
    /// An object of this process gets the message at once.
    void Instruct(const sFoundObject &Object, UWORD Method, const auto &...Values);
    void ObjectNotFound(const std::string &Path, const sParameterLinkingCommand &Link);
    sWaitingLink PopHead();
    void GiveUpHead();
    /// Whether the path leads to a unit that is not connected.
    static bool IsLeft(const std::string &Path);
    void GiveUpLinksToUnit(const std::string &Unit);
    void AskUnitOf(const std::string &Path);
    void TakeAnswer(const cZuNetMessage &Answer);

    const eConnectionTerminatedBehaviour mBehaviour;
    cConnectionTerminatedBehaviourDelegate *const mDelegate;

    // Under the poll lock.
    bool mWaitingForTick = false;
    /// Links with a lower number may be made: what was sent before they were asked for has been delivered.
    ULONG mDue = 0;
    /// How many more may be made before other messages have their turn.
    int mLinksOfTurn = 0;
    /// Since the first miss of this run of the queue; below 0 before it.
    int mTicksSinceFirstMiss = -1;
    /// What other units have answered, and for how many of the first links it counts. Who asks for a link later may
    /// mean an object that has been built anew since.
    std::unordered_map<std::string, sFoundObject> mRemoteObjects;
    std::size_t mLinksOfRound = 0;
    /// The paths for which the asked unit still owes answers. No link is made until all have come.
    std::deque<std::string> mQuestions;
    UWORD mAskedConnection = INVALID_CONNECTION;
    /// Objects that went during this run of the queue, and how many links had been asked for by then. A unit's
    /// thousands of objects can go without a search through the queue for each.
    std::unordered_map<std::string, ULONG> mGoneObjects;

    /// Guards the queue. Links leave it only under the poll lock, too, so under that the first one stays where it is.
    mutable std::mutex mQueueMutex;
    std::deque<sWaitingLink> mQueue;
    std::atomic<ULONG> mRequested = 0;
    std::atomic<ULONG> mRequestedWhenPosted = 0;
    std::atomic<bool> mBusy = false;
    std::atomic<bool> mMakeNextLinkPosted = false;
};
