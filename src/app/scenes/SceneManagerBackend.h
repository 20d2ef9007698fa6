#pragma once

#include "CombinedSafesFiltersBackend.h"
#include "EmbeddedRecallFormBackend.h"
#include "LastRecall.h"
#include "SceneExtrasBackend.h"

#include "app/hub/UnitMirror.h"

/// The unit's presets: their list, which one was recalled last, which one it starts with, and their recall scopes.
class cSceneManagerBackend : public cSceneExtrasBackend {
    Q_OBJECT
    Q_PROPERTY(QObject *sceneBackends READ sceneBackends CONSTANT)
    /// Announced when names change, so that what a binding has asked of it is asked again.
    Q_PROPERTY(QObject *sceneNameBackend READ sceneNameBackend NOTIFY sceneNamesChanged)
    /// -1 for none.
    Q_PROPERTY(
        int powerUpSceneNumber READ powerUpSceneNumber WRITE setPowerUpSceneNumber NOTIFY powerUpSceneNumberChanged)
    /// 0xFFFF for none.
    Q_PROPERTY(int lastSceneNumberRecalled READ lastSceneNumberRecalled NOTIFY lastRecalledSceneNumberSignal)
    Q_PROPERTY(bool canUndoRecall READ canUndoRecall NOTIFY lastRecalledSceneNumberSignal)
    Q_PROPERTY(bool trackEmbeddedRecallsOption READ trackEmbeddedRecallsOption WRITE setTrackEmbeddedRecallsOption
                   NOTIFY trackEmbeddedRecallsOptionChanged)
    /// Null until the scope that was asked for has come.
    Q_PROPERTY(
        QObject *combinedSafesFiltersBackend READ combinedSafesFiltersBackend NOTIFY combinedSafesFiltersBackendChanged)
    Q_PROPERTY(QObject *embeddedRecallBackend READ embeddedRecallBackend CONSTANT)

public:
    explicit cSceneManagerBackend(cPageContext &Context);

    QObject *sceneBackends() { return &mScenes; }
    QObject *sceneNameBackend() const { return &mContext.mPresets; }
    /// Something that the user has asked for is not done yet.
    bool IsBusy() const { return mRequests.IsBusy(); }
    void UnitHasGone();

    int powerUpSceneNumber() const { return mPowerUpScene == NO_SCENE ? -1 : mPowerUpScene; }
    void setPowerUpSceneNumber(int Number);
    int lastSceneNumberRecalled() const { return mLastRecall.Current(); }
    bool trackEmbeddedRecallsOption() const { return mTrackEmbeddedRecalls; }
    void setTrackEmbeddedRecallsOption(bool Track);
    Q_INVOKABLE void storeScene(int Number);
    Q_INVOKABLE void deleteScene(int Number);
    bool canUndoRecall() const { return mLastRecall.ToUndo() != NO_SCENE; }
    /// Then an undo needs no question.
    Q_INVOKABLE bool isRecallFresh() const { return mLastRecall.IsFresh(); }
    Q_INVOKABLE int sceneToUndo() const { return mLastRecall.ToUndo(); }
    Q_INVOKABLE void undoRecall();
    /// Another number after each undo and recall by somebody else: the present settings are no longer those that
    /// the user has seen or asked for.
    Q_INVOKABLE int recalls() const { return mLastRecall.ByOthers(); }

    cCombinedSafesFiltersBackend *combinedSafesFiltersBackend() const { return mScope; }
    Q_INVOKABLE void setSafesFiltersFromScene(int ChosenScene);
    /// Ends the editing.
    Q_INVOKABLE void applySafesFiltersToScene(int ChosenScene);
    cEmbeddedRecallFormBackend *embeddedRecallBackend() { return &mEmbeddedRecalls; }

    Q_INVOKABLE QObject *createUnitStartupSceneGridSelection();
    Q_INVOKABLE QObject *createTrackGridSelection();
    Q_INVOKABLE QObject *createFilterCopyFromGridSelection();
    Q_INVOKABLE QObject *createFilterCopyToGridSelection();
    /// A scope that leaves something out is lost when another one is copied over it.
    Q_INVOKABLE QString shouldConfirmGridItemsChosen(int GridType, const QList<int> &Scenes) const;
    Q_INVOKABLE void gridItemsChosen(int GridType, const QList<int> &Scenes);
    Q_INVOKABLE void gridItemChosen(int GridType, int Param1, int Param2);

signals:
    void sceneNameChanged(int scene);
    void sceneNamesChanged();
    void powerUpSceneNumberChanged();
    void lastRecalledSceneNumberSignal();
    void trackEmbeddedRecallsOptionChanged();
    /// The unit has stored what this program asked for.
    void sceneStored(int scene);
    void combinedSafesFiltersBackendChanged();
    void trackPopupSelectedItem(int selected);
    /// The unit holds the scope in all scenes that were chosen to copy it to.
    void scopeCopied();

private:
    enum eGridType { eStartupScene, eTrack, eScope };

    void Recall(UWORD Number);
    /// What somebody has stored a moment ago must not be lost, however slow the line is. So the unit says in the
    /// request's turn what it holds in that preset; the call comes unless that is news, or somebody else has recalled
    /// something.
    void IfAsSeen(int Number, std::function<void()> Call);
    void ShowScope(cCombinedSafesFiltersBackend *Scope);
    void ApplyScope(const QList<int> &Scenes, std::function<void()> Done = {});
    /// False when that is shown already.
    template <class tValue>
    bool Show(tValue &Shown, tValue Value, void (cSceneManagerBackend::*Changed)())
    {
        if (std::exchange(Shown, Value) == Value)
            return false;
        (this->*Changed)();
        return true;
    }

    cEmbeddedRecallFormBackend mEmbeddedRecalls{mContext, mRequests, mScenes};
    cCombinedSafesFiltersBackend *mScope = nullptr;
    /// The scene that it came from, and what the unit had there.
    int mScopeOf = -1;
    cUnitSceneSafesOrRecallFilter mScopeOnUnit;
    int mScopeFetches = 0;
    UWORD mPowerUpScene = NO_SCENE;
    cLastRecall mLastRecall;
    UWORD mLastAskedFor = NO_SCENE;
    bool mTrackEmbeddedRecalls = false;
    cUnitMirror mMirror;
};
