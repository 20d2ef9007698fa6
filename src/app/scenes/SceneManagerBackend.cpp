#include "SceneManagerBackend.h"

using cSelf = cSceneManagerBackend;

cSceneManagerBackend::cSceneManagerBackend(cPageContext &Context)
    : mContext(Context), mMirror("SM Scene Manager", Context.Path(nScenes::OBJECT.mName), nScenes::OBJECT.mParameters)
{
    for (UWORD Number = 0; Number < NUMBER_OF_SCENES; ++Number) {
        auto *Item = new cSceneBackend(Context, mRequests, Number);
        Item->Update(Context.mPresets.Header(Number));
        connect(Item, &cSceneBackend::RecallWanted, this, [this, Number] { Recall(Number); });
        connect(Item, &cSceneBackend::Stored, this, [this, Number] { emit sceneStored(Number); });
        mScenes.append(Item);
    }
    connect(&Context.mPresets, &cSceneNameBackend::HeaderReceived, this,
            [this](int Number) { Scene(Number)->Update(mContext.mPresets.Header(Number)); });
    connect(&Context.mPresets, &cSceneNameBackend::NameChanged, this, &cSelf::sceneNameChanged);
    connect(&Context.mPresets, &cSceneNameBackend::NamesChanged, this, &cSelf::sceneNamesChanged);

    mMirror.Follow(P_SCENE_POWER_UP,
                   [this](UWORD Number) { Show(mPowerUpScene, Number, &cSelf::powerUpSceneNumberChanged); });
    mMirror.Follow(
        P_SCENE_CURRENT, [this](UWORD Number) { Show(mLastRecalled, Number, &cSelf::lastRecalledSceneNumberSignal); },
        cUnitMirror::eFromUnit);
    mMirror.Follow(P_SCENE_TRACK_EMBEDDED_RECALLS, [this](bool Track) {
        Show(mTrackEmbeddedRecalls, Track, &cSelf::trackEmbeddedRecallsOptionChanged);
    });
    // A recall is answered only when it fails.
    mMirror.LinkToUnit(P_SCENE_RECALL);
    mMirror.OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) {
        emit mContext.mMainView.ShowDialog(
            tr("Preset %1 could not be recalled. It may be damaged: the event log tells more.").arg(mLastAskedFor + 1),
            false);
    });
    Context.mShown.sceneManager = this;
}

void cSceneManagerBackend::setPowerUpSceneNumber(int Number)
{
    if (Show(mPowerUpScene, Number < 0 ? NO_SCENE : UWORD(Number), &cSelf::powerUpSceneNumberChanged))
        mMirror.Edit(P_SCENE_POWER_UP, mPowerUpScene);
}

void cSceneManagerBackend::setTrackEmbeddedRecallsOption(bool Track)
{
    if (Show(mTrackEmbeddedRecalls, Track, &cSelf::trackEmbeddedRecallsOptionChanged))
        mMirror.Edit(P_SCENE_TRACK_EMBEDDED_RECALLS, Track);
}

void cSceneManagerBackend::Recall(UWORD Number)
{
    mRequests.Then([this, Number] {
        mLastAskedFor = Number;
        mMirror.Send(P_SCENE_RECALL, Number);
    });
}

void cSceneManagerBackend::undoRecall()
{
    // The question only keeps the next recall from overtaking.
    mRequests.Ask(SceneMessage(M_SCENE_GET_HEADER, UWORD(0)), [](cSceneRequests::eOutcome, const cZuNetMessage &) {},
                  {{nScenes::OBJECT.mName, SceneMessage(M_SCENE_UNDO_RECALL)}});
}

QObject *cSceneManagerBackend::createUnitStartupSceneGridSelection()
{
    return mContext.mPresets.CreateGridSelection({.mTitle = "Select Preset",
                                                  .mResultObject = this,
                                                  .mGridType = eStartupScene,
                                                  .mCurrentScene = powerUpSceneNumber(),
                                                  .mNoneChoice = true,
                                                  .mNoneChoiceActive = mPowerUpScene == NO_SCENE});
}

void cSceneManagerBackend::gridItemChosen(int GridType, int Param1, int)
{
    if (GridType == eStartupScene)
        setPowerUpSceneNumber(Param1);
}
