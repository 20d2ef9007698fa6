#pragma once

#include "SceneUploaderDownloader.h"

#include "zunet/objects/SeekObject.h"

#include <QDir>

#include <atomic>

/// Copies all scenes of a unit and its current settings into a folder, a scene file each, or back. It does so once,
/// from when it is built. Its owner watches IsBusy(). Build it under a cPollLock.
class cScenesArchiverRestorer : public cSeekObject {
public:
    /// Restoring deletes those scenes of the unit that have no file.
    cScenesArchiverRestorer(const std::string &Name, const std::string &SceneManagerPath, const QString &Folder,
                            bool Restore);
    ~cScenesArchiverRestorer() override { Unregister(); }

    /// Any thread.
    bool IsBusy() const { return mBusy; }
    /// Something is missing in the copy. Valid when it is no longer busy.
    bool HasFailed() const { return mFailed; }
    /// The scene that is being copied, or CURRENT_SETTINGS_SCENE; NUMBER_OF_SCENES behind the last one.
    UWORD GetSceneNumber() const { return mSceneNumber; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    QString SceneFilePath() const;
    void RequestScene();
    bool StoreSceneToFile() const;
    void RestoreScenes();
    void RestoreScene();
    bool HoldsScene(const cZuNetMessage &Answer) const;
    void SceneRestored(bool Ok);
    void End(bool Failed);

    const QDir mFolder;
    const bool mRestore;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mHandle = INVALID_HANDLE;
    cUnitScene mScene;
    cSceneUploaderDownloader mTransfer{mScene};
    bool mAwaitingReply = false;
    /// The reply tells what the unit holds after an upload.
    bool mUploaded = false;
    std::atomic<UWORD> mSceneNumber = CURRENT_SETTINGS_SCENE;
    std::atomic<bool> mFailed = false;
    std::atomic<bool> mBusy = true;
};
