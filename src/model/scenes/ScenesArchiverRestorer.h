#pragma once

#include "SceneUploaderDownloader.h"

#include "zunet/objects/SeekObject.h"

#include <QDir>

#include <atomic>
#include <deque>
#include <map>
#include <set>

/// Copies all scenes of a unit and its current settings into a folder among the temporary ones, a scene file each, or
/// back. It does so once, from when it is built, and gives up on a unit that says nothing for 30 seconds. Its owner
/// watches IsBusy(). Build it under a cPollLock.
///
/// Several stored scenes are under way at once, and the unit answers in order. The current settings go alone. Empty
/// scenes, as most are, don't travel.
class cScenesArchiverRestorer : public cSeekObject {
public:
    /// Restoring deletes those scenes of the unit that have no file, also locked ones. Model is the one that has stored
    /// them, if it is another.
    cScenesArchiverRestorer(const std::string &Name, const std::string &SceneManagerPath, const QString &Folder,
                            bool Restore, std::optional<nZemUnitType::eZemUnitType> Model = {});
    ~cScenesArchiverRestorer() override { Unregister(); }

    /// Any thread.
    bool IsBusy() const { return mBusy; }
    /// Without the current settings.
    UWORD GetScenesCopied() const { return mScenesCopied; }

    enum eSceneState {
        eNotBegun,
        /// Sent or asked for, but not yet confirmed.
        eUnderWay,
        eCopied,
        /// The unit would not give it, which ends the copy, or not take it.
        eRefused,
        /// The scene's file can't be read.
        eDamaged,
        /// The scene was restored, and then somebody else has stored or deleted it.
        eChangedByOthers,
    };
    /// In the order of their numbers. Under the poll lock while it is busy.
    std::vector<UWORD> GetScenes(const std::set<eSceneState> &States) const;

    // Valid when it is no longer busy.

    /// Something is missing in the copy.
    bool HasFailed() const { return mFailed; }
    /// For the user: what has ended the copy too early. Empty when all scenes had their turn, or the unit refused one.
    const QString &GetError() const { return mError; }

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
    void SceneChanged(const cZuNetMessage &Notice);
    void Ask(sRequest Request);
    void RestoreScene(UWORD SceneNumber);
    void TakeAnswer(const cZuNetMessage &Answer);
    /// Whether the answer leads to another question for the same scene.
    bool AsksAgain(const sRequest &Request, const cZuNetMessage &Answer);
    bool StoreSceneToFile(UWORD SceneNumber);
    void End(const QString &Error = {});

    const QDir mFolder;
    const bool mRestore;
    const std::optional<nZemUnitType::eZemUnitType> mModel;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mHandle = INVALID_HANDLE;
    std::map<UWORD, eSceneState> mStates;
    /// The scenes whose turn is still to come, and the requests that wait for their answers.
    std::deque<UWORD> mScenesLeft;
    std::deque<sRequest> mRequests;
    /// The scene that is arriving.
    cUnitScene mScene;
    cSceneUploaderDownloader mTransfer{mScene};
    int mSilentTicks = 0;

    std::atomic<UWORD> mScenesCopied = 0;
    QString mError;
    std::atomic<bool> mFailed = false;
    std::atomic<bool> mBusy = true;
};
