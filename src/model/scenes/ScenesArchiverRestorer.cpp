#include "ScenesArchiverRestorer.h"

#include "base/ReplaceFile.h"
#include "base/Trace.h"

namespace {

/// Hides most of a slow network's delay, while so many of the largest scenes still fit into a connection's queue.
constexpr std::size_t SCENES_AT_ONCE = 16;

constexpr UWORD P_SCENE_CHANGED = PARAMETER_BASE;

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
                                                 const QString &Folder, bool Restore,
                                                 std::optional<nZemUnitType::eZemUnitType> Model)
    : cSeekObject(Name, 1, true, 0), mFolder(Folder), mRestore(Restore), mModel(Model)
{
    for (UWORD SceneNumber = 0; SceneNumber < NUMBER_OF_SCENES; ++SceneNumber)
        mScenesLeft.push_back(SceneNumber);
    mScenesLeft.insert(Restore ? mScenesLeft.end() : mScenesLeft.begin(), CURRENT_SETTINGS_SCENE);
    for (const UWORD SceneNumber : mScenesLeft)
        mStates[SceneNumber] = eNotBegun;
    SeekObject(SceneManagerPath);
}

std::vector<UWORD> cScenesArchiverRestorer::GetScenes(const std::set<eSceneState> &States) const
{
    std::vector<UWORD> Scenes;
    for (const auto &[SceneNumber, State] : mStates) {
        if (States.contains(State))
            Scenes.push_back(SceneNumber);
    }
    return Scenes;
}

void cScenesArchiverRestorer::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    if (!mBusy)
        return;
    mConnectionId = ConnectionId;
    mHandle = Handle;
    if (Handle == INVALID_HANDLE) {
        End(QObject::tr("The unit can't be reached."));
    } else if (mRestore && !mFolder.isReadable()) {
        // A folder that can't be read must not look like one without scenes: they would all be deleted.
        ERR_TRACE("Could not read folder %s", qPrintable(mFolder.absolutePath()));
        End(QObject::tr("%1 can't be read.").arg(QDir::toNativeSeparators(mFolder.absolutePath())));
    } else {
        // A link by path would be made when all that wait are, and reach the unit behind the first scenes.
        SendValues(ConnectionId, Handle, M_OBJECT_ADD_TO_INFORM_LIST, LOCAL_CONNECTION, GetHandle(), P_SCENE_CHANGED,
                   UWORD(P_SCENE_HEADER_CHANGED), false, false);
        GoOn();
    }
}

void cScenesArchiverRestorer::EntrypointMessage(cZuNetMessage &Message)
{
    const bool IsAnswer = Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL;
    if (IsAnswer && !mRequests.empty() && Message.mConnectionId == mConnectionId)
        TakeAnswer(Message);
    else if (Message.mMethod == P_SCENE_CHANGED)
        SceneChanged(Message);
    else
        cSeekObject::EntrypointMessage(Message);
}

void cScenesArchiverRestorer::SceneChanged(const cZuNetMessage &Notice)
{
    UWORD SceneNumber = NO_SCENE;
    if (!mBusy || !Notice.GetValues(SceneNumber) || !mStates.contains(SceneNumber))
        return;
    // Somebody may be restoring another site, of which this copy would have a part.
    if (!mRestore) {
        End(QObject::tr(
            "Presets were changed or restored meanwhile. See what the unit holds, and write the backup again."));
        return;
    }
    // The unit tells of a change before it answers, so what comes behind the answer is not this restore's own.
    if (mStates[SceneNumber] != eCopied)
        return;
    mStates[SceneNumber] = eChangedByOthers;
    mFailed = true;
}

void cScenesArchiverRestorer::ActionTick()
{
    if (mBusy && ++mSilentTicks >= MOST_SILENT_TICKS)
        End(QObject::tr("The unit has stopped answering."));
}

void cScenesArchiverRestorer::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (mBusy && ConnectionId == mConnectionId)
        End(QObject::tr("The connection to the unit has ended."));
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
        const bool IsStored = SceneNumber != CURRENT_SETTINGS_SCENE;
        if (!mRequests.empty() && (!IsStored || mRequests.front().mSceneNumber == CURRENT_SETTINGS_SCENE))
            return;
        mScenesLeft.pop_front();
        if (mRestore)
            RestoreScene(SceneNumber);
        else
            Ask({SceneNumber, IsStored ? M_SCENE_GET_HEADER : M_SCENE_DOWNLOAD});
    }
    if (mRequests.empty())
        End();
}

void cScenesArchiverRestorer::Ask(sRequest Request)
{
    SendValues(mConnectionId, mHandle, Request.mMethod, Request.mSceneNumber);
    mStates[Request.mSceneNumber] = eUnderWay;
    mRequests.push_back(std::move(Request));
}

void cScenesArchiverRestorer::RestoreScene(UWORD SceneNumber)
{
    const bool IsStored = SceneNumber != CURRENT_SETTINGS_SCENE;
    QFile File(SceneFilePath(SceneNumber));
    const bool Exists = File.exists();
    auto Scene = std::make_unique<cUnitScene>();
    if (Exists && (!File.open(QIODevice::ReadOnly) || !(File >> *Scene))) {
        ERR_TRACE("Could not read file %s", qPrintable(File.fileName()));
        mStates[SceneNumber] = eDamaged;
        mFailed = true;
        mScenesCopied += IsStored;
        return;
    }
    if (mModel)
        Scene->mRecallFilters.AddWhatIsMissingOn(*mModel);
    if (IsStored && Scene->IsEmpty()) {
        Ask({SceneNumber, M_SCENE_DELETE});
    } else if (Exists) {
        cSceneUploaderDownloader(*Scene).SendScene(mConnectionId, mHandle, SceneNumber);
        // An upload is not answered, so a question follows it. Only the whole scene tells a new one from an old one of
        // the same name. The current settings leave nothing to read back.
        if (IsStored)
            Ask({SceneNumber, M_SCENE_DOWNLOAD, std::move(Scene)});
        else
            Ask({SceneNumber, M_SCENE_GET_HEADER});
    }
}

void cScenesArchiverRestorer::TakeAnswer(const cZuNetMessage &Answer)
{
    mSilentTicks = 0;
    bool Ok = Answer.mMethod == M_REPLY_OK;
    if (Ok && mRequests.front().mMethod == M_SCENE_DOWNLOAD) {
        const auto Progress = mTransfer.SceneGotInfo(Answer);
        // After a bad part nobody knows where the next scene begins.
        if (Progress == cSceneUploaderDownloader::eSceneRefused)
            End(QObject::tr("The unit has sent a damaged preset."));
        if (Progress != cSceneUploaderDownloader::eSceneComplete)
            return;
    }
    const sRequest Request = std::move(mRequests.front());
    mRequests.pop_front();
    if (Ok && Request.mSent)
        Ok = HaveSameContent(mScene, *Request.mSent);
    if (AsksAgain(Request, Answer)) {
        GoOn();
        return;
    }
    mStates[Request.mSceneNumber] = Ok ? eCopied : eRefused;
    // When a backup lacks a scene, it is none. Of a restore, the other scenes may still fit.
    mFailed = mFailed || !Ok;
    if (!mRestore && (!Ok || !StoreSceneToFile(Request.mSceneNumber))) {
        End(mError);
        return;
    }
    mScenesCopied += Request.mSceneNumber != CURRENT_SETTINGS_SCENE;
    mTransfer.NewScene();
    GoOn();
}

bool cScenesArchiverRestorer::AsksAgain(const sRequest &Request, const cZuNetMessage &Answer)
{
    const UWORD SceneNumber = Request.mSceneNumber;
    cSceneHeader Header;
    if (!mRestore && Request.mMethod == M_SCENE_GET_HEADER && Header.UnpackZuNetMessage(Answer) &&
        Header != cSceneHeader()) {
        Ask({SceneNumber, M_SCENE_DOWNLOAD});
        return true;
    }
    // The scene may be locked. The lock of one that is replaced by another scene is not asked either.
    if (Request.mMethod == M_SCENE_DELETE && Answer.mMethod == M_REPLY_FAIL && !Request.mIsSecondTry) {
        SendValues(mConnectionId, mHandle, M_SCENE_SET_LOCKED, SceneNumber, false);
        Ask({.mSceneNumber = SceneNumber, .mMethod = M_SCENE_DELETE, .mIsSecondTry = true});
        return true;
    }
    return false;
}

bool cScenesArchiverRestorer::StoreSceneToFile(UWORD SceneNumber)
{
    cReplacementFile File(SceneFilePath(SceneNumber), cReplacementFile::eDontWait);
    // The folder counts only when the whole copy has succeeded, and is gone after a power cut.
    if (File.Create() && File << mScene && File.Replace())
        return true;
    ERR_TRACE("Could not write file %s", qPrintable(File.Path()));
    mError = File.ErrorText();
    return false;
}

void cScenesArchiverRestorer::End(const QString &Error)
{
    mRequests.clear();
    mError = Error;
    mFailed = mFailed || !Error.isEmpty();
    mBusy = false;
}
