#include "EmbeddedPatchRecall.h"

#include "base/FormatText.h"
#include "model/protocol/Scenes.h"
#include "zunet/objects/SeekObject.h"
#include "zunet/transport/MultiUnitFinder.h"
#include "zunet/transport/TemporaryConnection.h"
#include "zunet/transport/TestDottedIPAddress.h"

using namespace nEmbeddedRecall;

namespace {

constexpr int TICKS_PER_SECOND = 50;
/// Anybody can ask for recalls that wait for minutes, and each is an object.
constexpr std::size_t MOST_WORKERS = 1000;

/// An address that nothing is connected to yet is tried first, which may take seconds.
bool IsOtherUnit(const std::string &Target)
{
    if (IsStringADottedIPAddress(Target)) {
        if (DoesNetworkConnectionExist(Target))
            return true;
        cTestDottedIPAddress Test(nullptr, Target);
        Test.Start();
        Test.WaitUntilFinished();
        return Test.GetState() == cTestDottedIPAddress::eConnected;
    }
    return gMultiUnitFinder && std::ranges::any_of(gMultiUnitFinder->GetFoundUnitsOfFindString("Varrow Find"),
                                                   [&](const sUnit &Unit) { return Unit.HasName(Target); });
}

} // namespace

/// One recall on its way: seeks the target's scene manager while the delay runs. When the connection ends meanwhile, it
/// seeks once more after the delay: the other unit may only have closed one that it had opened.
class cEmbeddedPatchRecallWorker : public cSeekObject {
public:
    cEmbeddedPatchRecallWorker(const std::string &Name, const sRecall &Recall)
        : cSeekObject(Name, 0, true, 0), mRecall(Recall),
          mTicksLeft(Recall.mDelay * TICKS_PER_SECOND / DELAY_STEPS_PER_SECOND)
    {
        SeekTarget();
    }
    ~cEmbeddedPatchRecallWorker() override { Unregister(); }

    bool IsDone() const { return mDone; }

    void ActionTick() override
    {
        if (mTicksLeft > 0) {
            --mTicksLeft;
        } else if (mDone || IsSeeking()) {
            return;
        } else if (mConnectionId != INVALID_CONNECTION) {
            SendValues(mConnectionId, mSceneManager, P_SCENE_EMBEDDED_RECALL, mRecall.mScene);
            mDone = true;
        } else if (mWasCut && !std::exchange(mHasSoughtAgain, true) && IsOtherUnit(mRecall.mTarget)) {
            SeekTarget();
        } else {
            mDone = true;
        }
    }

    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override
    {
        cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
        if (NetworkGetHostNameFromConnId(ConnectionId) != mRecall.mTarget)
            return;
        // The id may soon be another unit's.
        mConnectionId = INVALID_CONNECTION;
        mWasCut = true;
    }

protected:
    void FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle) override
    {
        mConnectionId = ConnectionId;
        mSceneManager = Handle;
        mDone = ConnectionId == INVALID_CONNECTION && !mWasCut;
    }

private:
    void SeekTarget()
    {
        cTemporaryConnection::Keep(mRecall.mTarget);
        SeekObject((mRecall.mTarget == LOCAL_UNIT ? "" : mRecall.mTarget + "/") + nScenes::OBJECT.mName);
    }

    const sRecall mRecall;
    int mTicksLeft;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mSceneManager = INVALID_HANDLE;
    bool mWasCut = false;
    bool mHasSoughtAgain = false;
    bool mDone = false;
};

cEmbeddedPatchRecall::cEmbeddedPatchRecall(const std::string &UnitName)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters, true), mUnitName(UnitName)
{
}

cEmbeddedPatchRecall::~cEmbeddedPatchRecall()
{
    Unregister();
}

void cEmbeddedPatchRecall::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != M_SET)
        cUnitObject::EntrypointMessage(Message);
    else if (!UnpackRecord(Message, mSettings))
        TraceShortMessage(Message);
}

void cEmbeddedPatchRecall::ActionTick()
{
    for (auto &Worker : mWorkers) {
        if (Worker && Worker->IsDone())
            Worker.reset();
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
    sRecall Recall;
    if (!UnpackStatus(Status, STATUS_VERSION, "Mismatched version numbers", Recall) || Recall.mTarget == mUnitName)
        return;
    if (mWorkers.size() >= MOST_WORKERS) {
        ERR_TRACE("Too many embedded recalls wait");
    } else if (Recall.mTarget == LOCAL_UNIT || IsOtherUnit(Recall.mTarget)) {
        const std::string Name = FormatText("Embedded Scene Recall Worker %02zu", mWorkers.size() + 1);
        mWorkers.push_back(std::make_unique<cEmbeddedPatchRecallWorker>(Name, Recall));
    }
}
