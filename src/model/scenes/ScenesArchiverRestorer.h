#pragma once

#include "SceneUploaderDownloader.h"

#include "zunet/objects/SeekObject.h"

#include <QDir>

#include <atomic>
#include <deque>

/// Copies all scenes of a unit and its current settings into a folder, a scene file each, or back. It does so once,
/// from when it is built, and gives up on a unit that says nothing for 30 seconds. Its owner watches IsBusy(). Build it
/// under a cPollLock.
///
/// Several stored scenes are under way at once, and the unit answers in order. The current settings go alone. Empty
/// scenes, as most are, don't travel.
class cScenesArchiverRestorer : public cSeekObject {
public:
    /// Restoring deletes those scenes of the unit that have no file, also locked ones.
    cScenesArchiverRestorer(const std::string &Name, const std::string &SceneManagerPath, const QString &Folder,
                            bool Restore);
    ~cScenesArchiverRestorer() override { Unregister(); }

    /// Any thread.
    bool IsBusy() const { return mBusy; }
    /// Without the current settings.
    UWORD GetScenesCopied() const { return mScenesCopied; }

    // Valid when it is no longer busy.

    /// Something is missing in the copy.
    bool HasFailed() const { return mFailed; }
    /// Those that the unit would not give, or take. The first that it would not give ends the copy.
    const std::vector<UWORD> &GetRefusedScenes() const { return mRefusedScenes; }
    /// Why a file could not be written, which ended the copy.
    const QString &GetWriteError() const { return mWriteError; }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    struct sRequest {
        UWORD mSceneNumber;
        eSceneMethod mMethod;
        /// What the answer must match, after an upload.
        std::unique_ptr<cUnitScene> mSent = {};
        /// The scene was locked, and is not any more.
        bool mIsSecondTry = false;
    };

    QString SceneFilePath(UWORD SceneNumber) const;
    /// Keeps enough requests under way, and ends the copy after the last answer.
    void GoOn();
    void Ask(sRequest Request);
    void RestoreScene(UWORD SceneNumber);
    void TakeAnswer(const cZuNetMessage &Answer);
    /// Whether the answer leads to another question for the same scene.
    bool AsksAgain(const sRequest &Request, const cZuNetMessage &Answer);
    bool StoreSceneToFile(UWORD SceneNumber);
    void End(bool Failed);

    const QDir mFolder;
    const bool mRestore;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mHandle = INVALID_HANDLE;
    /// The scenes whose turn is still to come, and the requests that wait for their answers.
    std::deque<UWORD> mScenesLeft;
    std::deque<sRequest> mRequests;
    /// The scene that is arriving.
    cUnitScene mScene;
    cSceneUploaderDownloader mTransfer{mScene};
    int mSilentTicks = 0;

    std::atomic<UWORD> mScenesCopied = 0;
    std::vector<UWORD> mRefusedScenes;
    QString mWriteError;
    std::atomic<bool> mFailed = false;
    std::atomic<bool> mBusy = true;
};
