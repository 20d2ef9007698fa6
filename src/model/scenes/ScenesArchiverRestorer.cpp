#include "ScenesArchiverRestorer.h"

#include "base/Trace.h"

namespace {

/// Hides most of a slow network's delay, while so many of the largest scenes still fit into a connection's queue.
constexpr std::size_t SCENES_AT_ONCE = 16;

/// Thirty seconds.
constexpr int MOST_SILENT_TICKS = 1500;

/// The unit works out the header's other flags anew.
bool HaveSameContent(const cUnitScene &One, const cUnitScene &Other)
{
    return One.mHeader.mName == Other.mHeader.mName && One.mHeader.mComment == Other.mHeader.mComment &&
           One.mHeader.mIsLocked == Other.mHeader.mIsLocked && One.mRecallFilters == Other.mRecallFilters &&
           One.mData.mBytes == Other.mData.mBytes;
}

} // namespace

cScenesArchiverRestorer::cScenesArchiverRestorer(const std::string &Name, const std::string &SceneManagerPath,
                                                 const QString &Folder, bool Restore)
    : cSeekObject(Name, 0, true, 0), mFolder(Folder), mRestore(Restore)
{
    for (UWORD SceneNumber = 0; SceneNumber < NUMBER_OF_SCENES; ++SceneNumber)
        mScenesLeft.push_back(SceneNumber);
    mScenesLeft.insert(Restore ? mScenesLeft.end() : mScenesLeft.begin(), CURRENT_SETTINGS_SCENE);
    SeekObject(SceneManagerPath);
}

void cScenesArchiverRestorer::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    mConnectionId = ConnectionId;
    mHandle = Handle;
    if (!mBusy || Handle == INVALID_HANDLE) {
        End(true);
    } else if (mRestore && !mFolder.isReadable()) {
        // It must not look like a folder without scenes: they would all be deleted.
        ERR_TRACE("Could not read folder %s", qPrintable(mFolder.absolutePath()));
        End(true);
    } else {
        GoOn();
    }
}

void cScenesArchiverRestorer::EntrypointMessage(cZuNetMessage &Message)
{
    const bool IsAnswer = Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL;
    if (IsAnswer && !mRequests.empty() && Message.mConnectionId == mConnectionId)
        TakeAnswer(Message);
    else
        cSeekObject::EntrypointMessage(Message);
}

void cScenesArchiverRestorer::ActionTick()
{
    if (mBusy && ++mSilentTicks >= MOST_SILENT_TICKS)
        End(true);
}

void cScenesArchiverRestorer::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (mBusy && ConnectionId == mConnectionId)
        End(true);
}

QString cScenesArchiverRestorer::SceneFilePath(UWORD SceneNumber) const
{
    return mFolder.absoluteFilePath(SceneNumber == CURRENT_SETTINGS_SCENE
                                        ? QStringLiteral("CurrentSettings.dat")
                                        : QStringLiteral("Scene%1.dat").arg(SceneNumber + 1));
}

void cScenesArchiverRestorer::GoOn()
{
    while (!mScenesLeft.empty() && mRequests.size() < SCENES_AT_ONCE) {
        const UWORD SceneNumber = mScenesLeft.front();
        if (!mRequests.empty() &&
            (SceneNumber == CURRENT_SETTINGS_SCENE || mRequests.front().mSceneNumber == CURRENT_SETTINGS_SCENE))
            return;
        mScenesLeft.pop_front();
        if (mRestore)
            RestoreScene(SceneNumber);
        else
            Ask({SceneNumber, M_SCENE_DOWNLOAD});
    }
    if (mRequests.empty())
        End(mFailed);
}

void cScenesArchiverRestorer::Ask(sRequest Request)
{
    SendValues(mConnectionId, mHandle, Request.mMethod, Request.mSceneNumber);
    mRequests.push_back(std::move(Request));
}

void cScenesArchiverRestorer::RestoreScene(UWORD SceneNumber)
{
    const bool IsStored = SceneNumber != CURRENT_SETTINGS_SCENE;
    QFile File(SceneFilePath(SceneNumber));
    if (!File.exists()) {
        if (IsStored)
            Ask({SceneNumber, M_SCENE_DELETE});
        return;
    }
    auto Scene = std::make_unique<cUnitScene>();
    if (!File.open(QIODevice::ReadOnly) || !(File >> *Scene)) {
        ERR_TRACE("Could not read file %s", qPrintable(File.fileName()));
        mFailed = true;
        return;
    }
    cSceneUploaderDownloader(*Scene).SendScene(mConnectionId, mHandle, SceneNumber);
    // An upload is not answered, so a question follows it. Only the whole scene tells a new one from an old one of the
    // same name. An empty one is known by its header, and the current settings leave nothing to read back.
    if (!IsStored)
        Ask({SceneNumber, M_SCENE_GET_HEADER});
    else
        Ask({SceneNumber, Scene->IsEmpty() ? M_SCENE_GET_HEADER : M_SCENE_DOWNLOAD, std::move(Scene)});
}

void cScenesArchiverRestorer::TakeAnswer(const cZuNetMessage &Answer)
{
    mSilentTicks = 0;
    const sRequest &Request = mRequests.front();
    const bool Ok = Answer.mMethod == M_REPLY_OK;
    if (Ok && Request.mMethod == M_SCENE_DOWNLOAD) {
        const auto Progress = mTransfer.SceneGotInfo(Answer);
        // After a bad part nobody knows where the next scene begins.
        if (Progress == cSceneUploaderDownloader::eSceneRefused)
            End(true);
        if (Progress != cSceneUploaderDownloader::eSceneComplete)
            return;
    }
    if (mRestore) {
        // The other scenes may still fit.
        if (!Ok || !WasCarriedOut(Request, Answer))
            mFailed = true;
    } else if (!Ok || !StoreSceneToFile(Request.mSceneNumber)) {
        mRefusedScene = Ok ? NO_SCENE : Request.mSceneNumber;
        End(true);
        return;
    }
    if (Request.mSceneNumber != CURRENT_SETTINGS_SCENE)
        mScenesCopied = UWORD(Request.mSceneNumber + 1);
    mRequests.pop_front();
    mTransfer.NewScene();
    GoOn();
}

bool cScenesArchiverRestorer::StoreSceneToFile(UWORD SceneNumber) const
{
    // Written in place: the folder counts only when the whole copy has succeeded.
    QFile File(SceneFilePath(SceneNumber));
    if (File.open(QIODevice::WriteOnly) && File << mScene && File.flush())
        return true;
    ERR_TRACE("Could not write file %s", qPrintable(File.fileName()));
    return false;
}

/// A unit that could not store a scene answers with what it still has.
bool cScenesArchiverRestorer::WasCarriedOut(const sRequest &Request, const cZuNetMessage &Answer) const
{
    if (!Request.mSent)
        return true;
    if (Request.mMethod == M_SCENE_DOWNLOAD)
        return HaveSameContent(mScene, *Request.mSent);
    cSceneHeader Held;
    return Held.UnpackZuNetMessage(Answer) && Held == Request.mSent->mHeader;
}

void cScenesArchiverRestorer::End(bool Failed)
{
    mRequests.clear();
    mFailed = Failed;
    mBusy = false;
}
