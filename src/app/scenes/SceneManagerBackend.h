#pragma once

#include "SceneBackend.h"

#include "app/hub/UnitMirror.h"
#include "model/protocol/Scenes.h"

/// The unit's presets: their list, which one was recalled last and which one it starts with.
class cSceneManagerBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *sceneBackends READ sceneBackends CONSTANT)
    /// Announced when names change, so that what a binding has asked of it is asked again.
    Q_PROPERTY(QObject *sceneNameBackend READ sceneNameBackend NOTIFY sceneNamesChanged)
    /// -1 for none.
    Q_PROPERTY(
        int powerUpSceneNumber READ powerUpSceneNumber WRITE setPowerUpSceneNumber NOTIFY powerUpSceneNumberChanged)
    /// 0xFFFF for none.
    Q_PROPERTY(int lastSceneNumberRecalled READ lastSceneNumberRecalled NOTIFY lastRecalledSceneNumberSignal)
    Q_PROPERTY(bool trackEmbeddedRecallsOption READ trackEmbeddedRecallsOption WRITE setTrackEmbeddedRecallsOption
                   NOTIFY trackEmbeddedRecallsOptionChanged)

public:
    explicit cSceneManagerBackend(cPageContext &Context);

    QObject *sceneBackends() { return &mScenes; }
    QObject *sceneNameBackend() const { return &mContext.mPresets; }
    /// Null for a number that no scene has.
    cSceneBackend *Scene(int Number) const { return mScenes.itemAt(Number); }
    Q_INVOKABLE bool sceneHasData(int Index) const { return mContext.mPresets.Header(Index).mHasData; }

    int powerUpSceneNumber() const { return mPowerUpScene == NO_SCENE ? -1 : mPowerUpScene; }
    void setPowerUpSceneNumber(int Number);
    int lastSceneNumberRecalled() const { return mLastRecalled; }
    bool trackEmbeddedRecallsOption() const { return mTrackEmbeddedRecalls; }
    void setTrackEmbeddedRecallsOption(bool Track);
    Q_INVOKABLE void undoRecall();

    Q_INVOKABLE QObject *createUnitStartupSceneGridSelection();
    Q_INVOKABLE void gridItemChosen(int GridType, int Param1, int Param2);

signals:
    void sceneNameChanged(int scene);
    void sceneNamesChanged();
    void powerUpSceneNumberChanged();
    void lastRecalledSceneNumberSignal();
    void trackEmbeddedRecallsOptionChanged();
    /// The unit has stored what this program asked for.
    void sceneStored(int scene);

private:
    enum eGridType { eStartupScene };

    void Recall(UWORD Number);
    /// False when that is shown already.
    template <class tValue>
    bool Show(tValue &Shown, tValue Value, void (cSceneManagerBackend::*Changed)())
    {
        if (std::exchange(Shown, Value) == Value)
            return false;
        (this->*Changed)();
        return true;
    }

    cPageContext &mContext;
    cSceneRequests mRequests{mContext};
    QQmlObjectListModel<cSceneBackend> mScenes{this};
    UWORD mPowerUpScene = NO_SCENE;
    UWORD mLastRecalled = NO_SCENE;
    UWORD mLastAskedFor = NO_SCENE;
    bool mTrackEmbeddedRecalls = false;
    cUnitMirror mMirror;
};
