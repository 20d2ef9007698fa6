#pragma once

#include "RecallUndo.h"
#include "SceneUpdater.h"

#include "model/scenes/SceneUploaderDownloader.h"
#include "unit/objects/Recall.h"
#include "unit/objects/StoredBlock.h"

#include <map>

struct sSceneEdit;

/// "Unit Scene Manager": stores what the unit plays under a number, recalls it, and edits, takes and gives away what is
/// stored. Scenes are kept in their files and nowhere else: a change is there before it is answered.
class cUnitSceneManager : public cSceneUpdater {
public:
    /// Lets the unit's objects look up a recall before it changes them, and one that is as new when it has ended.
    using fSetRecall = std::function<void(const sRecall &)>;

    cUnitSceneManager(cNonVolatileStorageManager &Storage, const cMixerConfigurationBase &Configuration,
                      fSetRecall SetRecall);
    ~cUnitSceneManager() override { Unregister(); }

    /// While nothing else is under way: saves every scene anew with a header that tells what it holds, empty ones too.
    /// A file that can't be read stays as it is.
    void RescanAllScenes();
    /// False when the unit is to start as it was. Otherwise Recalled is called when the objects have the scene.
    bool RecallPowerupScene(std::function<void()> Recalled = {});
    /// Gathers the current settings, then makes a change that may delete and build objects.
    void KeepSettingsAcross(std::function<void()> Change);
    /// For that change to call: gives all objects back the state that they had. It is done when the call returns, since
    /// until then the settings of rebuilt objects are in no stored memory.
    void RestoreCurrentSettings();
    /// At the start, when all objects exist: restores the settings if the last run has ended within such a change.
    void FinishInterruptedChange();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    void ActionTick() override { mUndo.ActionTick(); }

protected:
    void HandleRequest(cZuNetMessage &Request) override;
    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

private:
    struct sUpload {
        UWORD mHandle = INVALID_HANDLE;
        UWORD mSceneNumber = NO_SCENE;
        cUnitScene mScene;
        cSceneUploaderDownloader mTransfer{mScene};
    };

    // Requests that begin with a scene's number.
    void StoreScene(UWORD SceneNumber, const cZuNetMessage &);
    void AddObject(UWORD SceneNumber, const cZuNetMessage &Request);
    void CopyScene(UWORD SceneNumber, const cZuNetMessage &);
    void DeleteScene(UWORD SceneNumber, const cZuNetMessage &);
    void SendHeader(UWORD SceneNumber, const cZuNetMessage &);
    void SendRecallFilters(UWORD SceneNumber, const cZuNetMessage &);
    void SendObject(UWORD SceneNumber, const cZuNetMessage &Request);
    void SendScene(UWORD SceneNumber, const cZuNetMessage &);
    void StartUpload(UWORD SceneNumber, const cZuNetMessage &Request);
    void RecallWithUndo(UWORD SceneNumber, const cZuNetMessage &Request);

    void EditScene(UWORD SceneNumber, const sSceneEdit &Edit, const cZuNetMessage &Request);
    bool RemoveObjects(const cZuNetMessage &Request);
    void TakeUpload(const cZuNetMessage &Part);

    /// The flags of mixes that were no zones say what is recalled of crossover ways.
    void AddZonesToNextScope();
    bool SaveStates();
    bool RemoveScene(UWORD SceneNumber);
    void SetCurrentScene(UWORD SceneNumber);
    /// Tells the current scene when nobody has written P_SCENE_RECALL: LEDs, outputs and panels follow that.
    void ShowScene(UWORD SceneNumber);
    void RememberRecall(const tSteps &Steps);
    /// Recalls the open scene.
    void RecallScene(UWORD SceneNumber, const tSteps &Steps);
    void EndRecall(UWORD SceneNumber);
    void UndoRecall();
    /// What a backup does not know, most of all another model's, is as new: nothing of the last site stays.
    void ResetOthers(const cSceneData &States);
    void AskForCurrentSettings(std::function<void(bool Complete)> Done);

    const fSetRecall mSetRecall;
    std::function<void()> mChange;
    /// The first scene whose recall scope does not know new zones yet, and how many zones there were before.
    UWORD mNextScope = NUMBER_OF_SCENES;
    int mZonesInScopes = 0;
    std::function<void()> mPowerUpSceneRecalled;

    cStoredBlock mBlock;
    UWORD *const mPowerUpScene;
    bool *const mTrackEmbeddedRecalls;
    cStoredBlock mBlockOfRecalls;
    /// The last recalls, the latest first. Stored, as others may repeat them to a unit that was switched off.
    const std::span<nEmbeddedRecall::sStep> mRecalls;

    UWORD mCurrentScene = NO_SCENE;
    UWORD mLastEmbeddedRecall = NO_SCENE;
    cRecallUndo mUndo;

    /// One for each connection: clients that upload at the same time don't meet.
    std::map<UWORD, sUpload> mUploads;
};
