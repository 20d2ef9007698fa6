/*
 * Fetches one scene from a unit and picks out the embedded recalls in it. The constructor asks at
 * once or first tests whether the unit can be connected; Ask starts the time limit and sends the
 * request, TakePart gathers the answers, and End passes the outcome on. A failure at any of these
 * steps goes to End without a result, and the first call of End settles the outcome.
 */
#include "EmbeddedRecallReader.h"

#include "base/Trace.h"
#include "zunet/objects/Syscall.h"
#include "zunet/transport/ClientConnectionThread.h"

using namespace nEmbeddedRecall;

namespace {

// Gives none for another version or for fields that don't read completely. The caller keeps that
// none in its list, so a recall's place there is its place in the scene.
std::optional<sOrder> RecallOf(std::span<const UBYTE> Status)
{
    UBYTE Version = 0;
    sOrder Recall;
    cFieldReader Reader(Status.data(), Status.size());
    Reader.Field(Version, Recall);
    if (Version == STATUS_VERSION && Reader.Complete())
        return Recall;
    ERR_TRACE("Unknown Embedded Patch Recall Version %d", Version);
    return {};
}

} // namespace

cEmbeddedRecallReader::cEmbeddedRecallReader(const std::string &Unit, UWORD Scene, fDone Done)
    : mUnit(Unit), mSceneNumber(Scene), mDone(std::move(Done))
{
    mTimeLimit.setSingleShot(true);
    mTimeLimit.callOnTimeout([this] { End({}); });
    if (Unit.empty() || DoesNetworkConnectionExist(Unit)) {
        Ask();
        return;
    }
    const QHostAddress Address = cClientConnectionThreadWorker::ResolveHostName(Unit);
    if (Address.isNull()) {
        End({});
        return;
    }
    // The time limit is for the answers. A unit that announces itself may be out of reach, too: in another subnet, or
    // switched off just now.
    cDottedIPAddressConnectionCheck &Check = mAddressCheck.emplace(Address.toString());
    connect(&Check, &cDottedIPAddressConnectionCheck::ConnectedSuccessSignal, this, [this] { Ask(); });
    connect(&Check, &cDottedIPAddressConnectionCheck::ConnectionFailureSignal, this, [this] { End({}); });
    Check.RunTest();
}

void cEmbeddedRecallReader::Ask()
{
    static int Readers = 0;
    mTimeLimit.start(mLimit);
    mSceneManager.emplace("SM Embedded Recalls " + std::to_string(Readers++),
                          (mUnit.empty() ? "" : mUnit + "/") + nScenes::OBJECT.mName, 0);
    mSceneManager->OnAnswer(M_REPLY_OK, [this](const cZuNetMessage &Part) { TakePart(Part); });
    mSceneManager->OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) { End({}); });
    mSceneManager->Request(M_SCENE_DOWNLOAD, mSceneNumber);
}

void cEmbeddedRecallReader::TakePart(const cZuNetMessage &Part)
{
    // A slow link needs longer for the whole.
    mTimeLimit.start();
    const auto Progress = mTransfer.SceneGotInfo(Part);
    if (Progress == cSceneUploaderDownloader::eSceneRefused)
        End({});
    if (Progress != cSceneUploaderDownloader::eSceneComplete)
        return;
    sResult Result;
    for (auto Object = mScene.mData.GetObject(0); Object; Object = mScene.mData.GetObject(Object->mEnd)) {
        if (Object->mName == OBJECT.mName)
            Result.mRecalls.push_back(RecallOf(Object->mStatus));
    }
    End(Result);
}

void cEmbeddedRecallReader::End(std::optional<sResult> Result)
{
    // The exchange below empties mDone, so a time-out or a refusal that follows the outcome
    // changes nothing.
    if (!mDone)
        return;
    // Queued, so that Done doesn't run inside the constructor when a name can't be resolved. The
    // call owns Done by then, which lets Done delete the reader.
    QMetaObject::invokeMethod(
        this, [Done = std::exchange(mDone, nullptr), Result] { Done(Result); }, Qt::QueuedConnection);
}
