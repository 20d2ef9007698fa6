#include "EmbeddedPatchRecall.h"

#include "base/FormatText.h"
#include "model/protocol/Identity.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/SeekObject.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/TemporaryConnection.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QNetworkInterface>

#include <cstring>

using namespace nEmbeddedRecall;

namespace {

constexpr int TICKS_PER_SECOND = 50;
/// Anybody can ask for recalls that wait for minutes. With each tick all are compared with each other. Each has a place
/// in stored memory, so the number stays.
constexpr std::size_t MOST_WORKERS = 100;
/// A connection is opened that long before it is needed.
constexpr int TICKS_AHEAD = 2 * TICKS_PER_SECOND;
constexpr int TICKS_BETWEEN_ATTEMPTS = TICKS_PER_SECOND;
/// By then each unit has announced the name that it had when the recall was due.
constexpr int TICKS_UNTIL_NAMES_ARE_KNOWN = 2 * TICKS_PER_SECOND;
/// After a power cut the other unit, or the news of it, may come later than the recall.
constexpr int TICKS_UNTIL_GIVING_UP = 30 * TICKS_PER_SECOND;
/// Odd and large: it makes other numbers of other numbers, far from each other.
constexpr ULONG SPREAD = 2654435761;

QString TextOf(const std::string &Target)
{
    return cMultiUnitFinder::NameOf(QByteArray::fromStdString(Target));
}

bool IsOwnAddress(const QHostAddress &Address)
{
    return Address == QHostAddress(QHostAddress::LocalHost) || QNetworkInterface::allAddresses().contains(Address);
}

/// Where units are that have the target's name, as far as is known here. More than one: nobody can tell which is meant.
QList<QHostAddress> AddressesOf(const std::string &Target, const std::string &UnitName)
{
    if (IsStringADottedIPAddress(Target))
        return {QHostAddress(QString::fromStdString(Target))};
    QList<QHostAddress> Addresses =
        gMultiUnitFinder ? gMultiUnitFinder->GetAddressesOf("Varrow Find", Target) : QList<QHostAddress>();
    // This unit knows its own name better than discovery.
    Addresses.erase(std::remove_if(Addresses.begin(), Addresses.end(), IsOwnAddress), Addresses.end());
    if (TextOf(Target) == TextOf(UnitName))
        Addresses.append(QHostAddress(QHostAddress::LocalHost));
    return Addresses;
}

bool IsThisUnit(const QList<QHostAddress> &Addresses)
{
    return Addresses.size() == 1 && IsOwnAddress(Addresses.first());
}

} // namespace

tSteps StepsIn(const cZuNetMessage &Message)
{
    tSteps Steps(Message.mLength / FieldsSize(sStep()));
    cFieldReader(Message.mData.get(), Message.mLength).Field(std::span(Steps));
    return Steps;
}

/// One recall on its way: seeks the target's scene manager, tells it the scene when the delay is over, and seeks it
/// once more. A unit answers in order, so the second answer is the receipt. Until that comes a recall that was cut off
/// is sent again to the same unit, which knows by its number what it has taken already.
///
/// A name means the unit that has it when the delay is over. Discovery hears of a new name some seconds late, so the
/// unit itself is asked for its name before it is told.
class cEmbeddedPatchRecallWorker : public cSeekObject {
public:
    /// The unit's name is this unit's own, and follows a rename. The first step is the recall itself.
    cEmbeddedPatchRecallWorker(const std::string &Name, const std::string &UnitName, const sOrder &Recall,
                               const tSteps &Steps)
        : cSeekObject(Name, 0, false, 0), mUnitName(UnitName), mRecall(Recall), mSteps(Steps),
          mTicksLeft(Recall.mDelay * TICKS_PER_SECOND / DELAY_STEPS_PER_SECOND)
    {
    }
    ~cEmbeddedPatchRecallWorker() override { Unregister(); }

    bool IsDone() const { return mDone; }
    bool IsDue() const { return mTicksLeft <= 0; }
    bool FollowsFrom(ULONG Number) const { return std::ranges::count(mSteps, Number, &sStep::mNumber) > 0; }
    bool Tells(const std::string &Target, const sStep &Step) const
    {
        return mRecall.mTarget == Target && mSteps.front() == Step;
    }
    /// Whether it was due first. That unit must be told in order.
    bool GoesBefore(const cEmbeddedPatchRecallWorker &Other) const
    {
        return mTicksLeft < Other.mTicksLeft && !mDone && mRecall.mTarget == Other.mRecall.mTarget;
    }

    /// One tick. MayRecall is false while an earlier recall is on its way to that unit.
    void GoOn(bool MayRecall)
    {
        --mTicksLeft;
        --mTicksUntilAttempt;
        if (mTicksLeft < -TICKS_UNTIL_GIVING_UP)
            GiveUp(mWhyNot);
        else if (mTicksLeft < 0 && MayRecall && IsReady())
            IsNameInDoubt() ? AskForName() : Send();
    }

    void GiveUp(const char *Reason)
    {
        if (!std::exchange(mDone, true))
            ERR_TRACE("Preset %d %s preset %d on %s: %s", Cause().mScene + 1,
                      mWasTold ? "may not have recalled" : "did not recall", mRecall.mScene + 1,
                      qUtf8Printable(TextOf(mRecall.mTarget)), Reason);
    }

    /// Begins to look for its unit if it is time to; false if not.
    bool SeekTarget()
    {
        const bool IsNeeded = !mDone && mTicksLeft < TICKS_AHEAD && mConnectionId == INVALID_CONNECTION;
        const bool IsHere = mRecall.mTarget == LOCAL_UNIT;
        if (!IsNeeded || mTicksUntilAttempt > 0 || IsSeeking() || !(IsHere || cTemporaryConnection::IsRoom()))
            return false;
        mTicksUntilAttempt = TICKS_BETWEEN_ATTEMPTS;
        mPath = nScenes::OBJECT.mName;
        if (!IsHere) {
            mAddress = FindAddress();
            if (mAddress.empty())
                return false;
            mWhyNot = "it can't be reached";
            mConnection = cTemporaryConnection::To(mAddress);
            mPath = mAddress + "/" + mPath;
        }
        SeekObject(IsNameInDoubt() ? mAddress + "/" + nIdentity::OBJECT.mName : mPath);
        return true;
    }

    void EntrypointMessage(cZuNetMessage &Message) override
    {
        const bool IsFromTarget = Message.mConnectionId == mConnectionId && Message.mSource == mSceneManager;
        if (mWasTold && IsFromTarget && Message.mMethod == M_REPLY_FAIL) {
            mWasTold = false;
            GiveUp("it is empty or damaged there");
            return;
        }
        if (!mIsAsked || Message.mMethod != M_REPLY_OK || Message.mConnectionId != mConnectionId) {
            cSeekObject::EntrypointMessage(Message);
            return;
        }
        mIsAsked = false;
        std::string Name;
        cFieldReader(Message.mData.get(), Message.mLength).Text(Name, Message.mLength);
        if (TextOf(Name) == TextOf(mRecall.mTarget)) {
            Send();
        } else {
            mWhyNot = "a unit of another name answers at its IP address";
            StartAgain(TICKS_BETWEEN_ATTEMPTS);
        }
    }

    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override
    {
        cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
        // A connection that was given up ends later, and is no reason to hurry.
        if (ConnectionId == mConnectionId)
            StartAgain(0);
    }

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override
    {
        if (ConnectionId == INVALID_CONNECTION) {
            StartAgain(TICKS_BETWEEN_ATTEMPTS);
        } else if (Path != mPath) {
            mIdentity = Handle;
            SeekObject(mPath);
        } else {
            // The second answer is the receipt.
            mDone = mConnectionId != INVALID_CONNECTION;
            mConnectionId = ConnectionId;
            mSceneManager = Handle;
            mWhyNot = "it does not answer";
        }
    }

private:
    const sStep &Cause() const { return mSteps[1]; }

    static constexpr char NOBODY_HAS_THAT_NAME[] = "no unit of that name is on the network";

    /// The address is what tells units apart. Empty when it isn't known. One that may have taken the recall stays the
    /// one that is meant, whoever has its name now.
    std::string FindAddress()
    {
        if (mWasTold)
            return mAddress;
        const QList<QHostAddress> Addresses = AddressesOf(mRecall.mTarget, mUnitName);
        if (Addresses.empty()) {
            mWhyNot = NOBODY_HAS_THAT_NAME;
        } else if (Addresses.size() > 1) {
            // That may pass: a renamed unit is known by both names for a while.
            mWhyNot =
                "several units have had that name in the last ten minutes. Choose one by its address, or rename them";
        } else if (!IsThisUnit(Addresses)) {
            return Addresses.first().toString().toStdString();
        } else if (mTicksLeft < -TICKS_UNTIL_NAMES_ARE_KNOWN) {
            // A scene for all units of a site names this one, too, on which it has just been recalled.
            if (mRecall.mScene != Cause().mScene)
                GiveUp("that is this unit. Choose \"This Zem\" for it");
            mDone = true;
        }
        return {};
    }

    bool IsReady() const { return mConnectionId != INVALID_CONNECTION && !IsSeeking() && !mIsAsked && !mDone; }

    bool IsNameInDoubt() const
    {
        return !mWasTold && mRecall.mTarget != LOCAL_UNIT && !IsStringADottedIPAddress(mRecall.mTarget);
    }

    void AskForName()
    {
        mIsAsked = FindAddress() == mAddress;
        if (mIsAsked)
            SendValues(mConnectionId, mIdentity, M_GET_UNIT_NAME);
        else
            StartAgain(0);
    }

    void Send()
    {
        mWasTold = true;
        SendValues(mConnectionId, mSceneManager, P_SCENE_EMBEDDED_RECALL, std::span(mSteps));
        SeekObject(mPath);
    }

    void StartAgain(int TicksUntilAttempt)
    {
        mTicksUntilAttempt = TicksUntilAttempt;
        mConnectionId = INVALID_CONNECTION;
        mIsAsked = false;
        mConnection.reset();
    }

    const std::string &mUnitName;
    const sOrder mRecall;
    const tSteps mSteps;
    /// Until the recall is due; below 0 it is late.
    int mTicksLeft;
    int mTicksUntilAttempt = 0;
    std::shared_ptr<cTemporaryConnection> mConnection;
    std::string mAddress;
    /// The path of the scene manager there.
    std::string mPath;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mIdentity = INVALID_HANDLE;
    UWORD mSceneManager = INVALID_HANDLE;
    bool mIsAsked = false;
    bool mWasTold = false;
    bool mDone = false;
    const char *mWhyNot = NOBODY_HAS_THAT_NAME;
};

/// A worker's recall, as stored memory keeps it until that is done.
struct cEmbeddedPatchRecall::sUnfinished {
    UWORD mCause;
    UWORD mScene;
    char mTarget[MAX_TARGET_LENGTH + 1];
};

cEmbeddedPatchRecall::cEmbeddedPatchRecall(cNonVolatileStorageManager &Storage, const std::string &UnitName,
                                           bool IsInRack)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters, true), mUnitName(UnitName), mIsInRack(IsInRack),
      mBlock(Storage, OBJECT.mName), mUnfinished(mBlock.Take<sUnfinished>(MOST_WORKERS), MOST_WORKERS)
{
    if (!mBlock.HoldsValues())
        mBlock.Keep();
    // What the last run has left unfinished would come at the wrong time now. A scene for all units of a site named
    // this one, too, and was recalled here.
    for (sUnfinished &Recall : mUnfinished) {
        const std::string Target(Recall.mTarget, strnlen(Recall.mTarget, MAX_TARGET_LENGTH));
        const bool IsRecalled = Recall.mScene == Recall.mCause && IsThisUnit(AddressesOf(Target, mUnitName));
        if (!Target.empty() && !IsRecalled)
            ERR_TRACE("Preset %d may not have recalled preset %d on %s: this unit was switched off meanwhile",
                      Recall.mCause + 1, Recall.mScene + 1, qUtf8Printable(TextOf(Target)));
        Recall = {};
    }
}

cEmbeddedPatchRecall::~cEmbeddedPatchRecall()
{
    Unregister();
}

void cEmbeddedPatchRecall::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == M_CAUSE && Message.mConnectionId == LOCAL_CONNECTION) {
        mSteps = StepsIn(Message);
    } else if (Message.mMethod == M_ENDED && Message.mConnectionId == LOCAL_CONNECTION) {
        for (const auto &Worker : mWorkers) {
            if (Worker && Message.mLength == 0)
                Worker->GiveUp("a backup was restored meanwhile");
        }
        EndWorkers(
            [&](const auto &Worker) { return Worker.IsDone() || Worker.FollowsFrom(Message.GetDataBufferULONG(0)); });
    } else if (Message.mMethod != M_SET) {
        cUnitObject::EntrypointMessage(Message);
    } else if (!UnpackRecord(Message, mSettings)) {
        TraceShortMessage(Message);
    }
}

void cEmbeddedPatchRecall::ActionTick()
{
    // Of recalls that are due together the first ones have been counted down already.
    const auto MayRecall = [this](const cEmbeddedPatchRecallWorker &Worker) {
        return Worker.IsDue() &&
               std::ranges::none_of(mWorkers, [&](const auto &Other) { return Other && Other->GoesBefore(Worker); });
    };
    for (const auto &Worker : mWorkers) {
        if (Worker)
            Worker->GoOn(MayRecall(*Worker));
    }
    // The recalls take turns: units that are off must not keep the others waiting.
    for (std::size_t i = 0, First = mFirstToSeek; i < mWorkers.size(); ++i) {
        const std::size_t Place = (First + i) % mWorkers.size();
        if (mWorkers[Place] && mWorkers[Place]->SeekTarget())
            mFirstToSeek = Place + 1;
    }
    EndWorkers([](const auto &Worker) { return Worker.IsDone(); });
}

void cEmbeddedPatchRecall::EndWorkers(const std::function<bool(const cEmbeddedPatchRecallWorker &)> &IsOver)
{
    for (std::size_t Place = 0; Place < mWorkers.size(); ++Place) {
        if (mWorkers[Place] && IsOver(*mWorkers[Place])) {
            mWorkers[Place].reset();
            mUnfinished[Place] = {};
        }
    }
    while (!mWorkers.empty() && !mWorkers.back())
        mWorkers.pop_back();
}

void cEmbeddedPatchRecall::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION, mSettings);
}

void cEmbeddedPatchRecall::SetStatus(const cZuNetMessage &Status, bool)
{
    sOrder Recall;
    if (!UnpackStatus(Status, STATUS_VERSION, "Mismatched version numbers", Recall))
        return;
    if (!mIsInRack && Recall.mTarget != LOCAL_UNIT) {
        NOTIF_TRACE("Preset %d did not recall preset %d on %s: an offline unit changes no others",
                    mSteps.front().mScene + 1, Recall.mScene + 1, qUtf8Printable(TextOf(Recall.mTarget)));
        return;
    }
    const auto Place = std::size_t(std::find(mWorkers.begin(), mWorkers.end(), nullptr) - mWorkers.begin());
    if (Place == MOST_WORKERS) {
        ERR_TRACE("Too many embedded recalls wait");
        return;
    }
    tSteps Steps = mSteps;
    Steps.insert(Steps.begin(), {Recall.mScene, (mSteps.front().mNumber ^ Recall.mScene) * SPREAD});
    // A recall that the scene holds several times is made as often.
    while (std::ranges::any_of(mWorkers,
                               [&](const auto &Worker) { return Worker && Worker->Tells(Recall.mTarget, Steps[0]); }))
        ++Steps[0].mNumber;
    mWorkers.resize(std::max(mWorkers.size(), Place + 1));
    mUnfinished[Place] = {mSteps.front().mScene, Recall.mScene, {}};
    Recall.mTarget.copy(mUnfinished[Place].mTarget, MAX_TARGET_LENGTH);
    const std::string Name = FormatText("Embedded Scene Recall Worker %02zu", Place + 1);
    mWorkers[Place] = std::make_unique<cEmbeddedPatchRecallWorker>(Name, mUnitName, Recall, Steps);
}
