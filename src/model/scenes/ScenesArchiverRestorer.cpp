#include "ScenesArchiverRestorer.h"

#include "base/Trace.h"

cScenesArchiverRestorer::cScenesArchiverRestorer(const std::string &Name, const std::string &SceneManagerPath,
                                                 const QString &Folder, bool Restore)
    : cSeekObject(Name, 0, false, 0), mFolder(Folder), mRestore(Restore)
{
    SeekObject(SceneManagerPath);
}

void cScenesArchiverRestorer::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    mConnectionId = ConnectionId;
    mHandle = Handle;
    if (Handle == INVALID_HANDLE)
        End(true);
    else if (mRestore)
        RestoreScenes();
    else
        RequestScene();
}

void cScenesArchiverRestorer::EntrypointMessage(cZuNetMessage &Message)
{
    const bool Ok = Message.mMethod == M_REPLY_OK;
    if (!mAwaitingReply || Message.mConnectionId != mConnectionId || (!Ok && Message.mMethod != M_REPLY_FAIL)) {
        cSeekObject::EntrypointMessage(Message);
        return;
    }
    if (mRestore) {
        SceneRestored(Ok && (!mUploaded || HoldsScene(Message)));
        return;
    }
    const auto Progress = Ok ? mTransfer.SceneGotInfo(Message) : cSceneUploaderDownloader::eSceneRefused;
    if (Progress == cSceneUploaderDownloader::eMoreToCome)
        return;
    mAwaitingReply = false;
    if (Progress == cSceneUploaderDownloader::eSceneRefused || !StoreSceneToFile()) {
        End(true);
        return;
    }
    mSceneNumber = mSceneNumber == CURRENT_SETTINGS_SCENE ? 0 : UWORD(mSceneNumber + 1);
    if (mSceneNumber == NUMBER_OF_SCENES)
        End(false);
    else
        RequestScene();
}

void cScenesArchiverRestorer::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (mAwaitingReply && ConnectionId == mConnectionId)
        End(true);
}

QString cScenesArchiverRestorer::SceneFilePath() const
{
    return mFolder.absoluteFilePath(mSceneNumber == CURRENT_SETTINGS_SCENE
                                        ? QStringLiteral("CurrentSettings.dat")
                                        : QStringLiteral("Scene%1.dat").arg(mSceneNumber + 1));
}

void cScenesArchiverRestorer::RequestScene()
{
    mTransfer.NewScene();
    mAwaitingReply = true;
    SendValues(mConnectionId, mHandle, M_SCENE_DOWNLOAD, mSceneNumber.load());
}

bool cScenesArchiverRestorer::StoreSceneToFile() const
{
    // Written in place: the folder counts only when the whole copy has succeeded.
    QFile File(SceneFilePath());
    if (File.open(QIODevice::WriteOnly) && File << mScene && File.flush())
        return true;
    ERR_TRACE("Could not write file %s", qPrintable(File.fileName()));
    return false;
}

void cScenesArchiverRestorer::RestoreScenes()
{
    // A folder that can't be read must not look like one without scenes: they would all be deleted.
    if (!mFolder.isReadable()) {
        ERR_TRACE("Could not read folder %s", qPrintable(mFolder.absolutePath()));
        End(true);
        return;
    }
    mSceneNumber = 0;
    RestoreScene();
}

void cScenesArchiverRestorer::RestoreScene()
{
    QFile File(SceneFilePath());
    const bool Exists = File.exists();
    if (!Exists && mSceneNumber == CURRENT_SETTINGS_SCENE) {
        End(mFailed);
        return;
    }
    mUploaded = false;
    if (Exists) {
        mScene.Reset();
        if (File.open(QIODevice::ReadOnly) && File >> mScene) {
            // Nothing is stored under the number of the current settings.
            mUploaded = mSceneNumber != CURRENT_SETTINGS_SCENE;
            mTransfer.SendScene(mConnectionId, mHandle, mSceneNumber);
        } else {
            ERR_TRACE("Could not read file %s", qPrintable(File.fileName()));
            mFailed = true;
        }
    }
    // An upload is not answered; a question that follows it is, when the unit has taken it. So no more than one scene
    // is on its way, however slow the network is.
    mAwaitingReply = true;
    SendValues(mConnectionId, mHandle, Exists ? M_SCENE_GET_HEADER : M_SCENE_DELETE, mSceneNumber.load());
}

/// A unit that could not store the scene answers with the header of what it still has.
bool cScenesArchiverRestorer::HoldsScene(const cZuNetMessage &Answer) const
{
    cSceneHeader Held;
    return Held.UnpackZuNetMessageLimited(Answer) && Held.mName == mScene.mHeader.mName &&
           Held.mComment == mScene.mHeader.mComment && Held.mHasData == (mScene.mData.GetLength() > 0);
}

void cScenesArchiverRestorer::SceneRestored(bool Ok)
{
    if (!Ok)
        mFailed = true;
    mAwaitingReply = false;
    if (mSceneNumber == CURRENT_SETTINGS_SCENE) {
        End(mFailed);
        return;
    }
    mSceneNumber = mSceneNumber + 1 < NUMBER_OF_SCENES ? UWORD(mSceneNumber + 1) : CURRENT_SETTINGS_SCENE;
    RestoreScene();
}

void cScenesArchiverRestorer::End(bool Failed)
{
    mAwaitingReply = false;
    mFailed = Failed;
    mBusy = false;
}
