/*
 * Holds the list of presets and does what concerns more than one of them: recalling, undoing, the
 * power-up preset and recall scopes. Headers arrive through mContext.mPresets and are passed to
 * the rows, while mMirror carries the unit's parameters both ways. Changes queue in mRequests, and
 * its Then puts a step behind those already waiting. Storing, deleting and undoing pass IfAsSeen
 * first, which stops them if the unit no longer has what the user saw. A scope is fetched into
 * mScope, edited there, and written and checked by ApplyScope.
 */
#include "SceneManagerBackend.h"

#include "app/context/PickerKit.h"
#include "zunet/objects/SharedRecords.h"

using cSelf = cSceneManagerBackend;

cSceneManagerBackend::cSceneManagerBackend(cPageContext &Context)
    : cSceneExtrasBackend(Context),
      mMirror("SM Scene Manager", Context.Path(nScenes::OBJECT.mName), nScenes::OBJECT.mParameters)
{
    // Rows are appended in the order of their numbers, because Scene looks a preset up by its
    // place in the list.
    for (UWORD Number = 0; Number < NUMBER_OF_SCENES; ++Number) {
        auto *Item = new cSceneBackend(Context, mRequests, mLookUps, Number);
        // HeaderReceived tells only of headers still to come, so the one already known is put in
        // by hand.
        Item->Update(Context.mPresets.Header(Number));
        // A row passes its recall up, since mMirror and mLastRecall, which a recall needs, are
        // kept here.
        connect(Item, &cSceneBackend::RecallWanted, this, [this, Number] { Recall(Number); });
        connect(Item, &cSceneBackend::Stored, this, [this, Number] { emit sceneStored(Number); });
        mScenes.append(Item);
    }
    connect(&Context.mPresets, &cSceneNameBackend::HeaderReceived, this,
            [this](int Number) { Scene(Number)->Update(mContext.mPresets.Header(Number)); });
    // A track that appears or vanishes changes lacksTrack without any new header. Presets without
    // playback are left out, as theirs is false in any case.
    connect(&Context.mTracks, &cTrackNameBackend::Changed, this, [this] {
        for (int Number = 0; Number < NUMBER_OF_SCENES; ++Number) {
            if (Scene(Number)->hasTrackPlayback())
                emit Scene(Number)->lacksTrackChanged();
        }
    });
    connect(&Context.mPresets, &cSceneNameBackend::NameChanged, this, &cSelf::sceneNameChanged);
    connect(&Context.mPresets, &cSceneNameBackend::NamesChanged, this, &cSelf::sceneNamesChanged);

    // Whoever ticks boxes goes on while others pair channels.
    for (const auto Signal : {&cChannelDirectory::InputsChanged, &cChannelDirectory::ZonesChanged})
        connect(&Context.mChannels, Signal, this, [this] {
            // The grids are built anew for the channels of now, from the ticks made so far.
            // mScopeOf and mScopeOnUnit stay untouched, so a later merge still compares with what
            // the unit had and not with half-finished edits.
            if (mScope)
                ShowScope(new cCombinedSafesFiltersBackend(mContext, mScope->ApplyAllFilters()));
        });

    mMirror.Follow(P_SCENE_POWER_UP,
                   [this](UWORD Number) { Show(mPowerUpScene, Number, &cSelf::powerUpSceneNumberChanged); });
    // Makes the handler for one kind of news: it passes the number to the given member of
    // cLastRecall, then announces it.
    const auto Hear = [this](void (cLastRecall::*News)(UWORD)) {
        return [this, News](UWORD Number) {
            (mLastRecall.*News)(Number);
            emit lastRecalledSceneNumberSignal();
        };
    };
    mMirror.Follow(P_SCENE_CURRENT, Hear(&cLastRecall::PresetIsCurrent), cUnitMirror::eFromUnit);
    mMirror.Follow(P_SCENE_RECALL_STARTED, Hear(&cLastRecall::Starts), cUnitMirror::eNotice);
    mMirror.Follow(P_SCENE_TRACK_EMBEDDED_RECALLS, [this](bool Track) {
        Show(mTrackEmbeddedRecalls, Track, &cSelf::trackEmbeddedRecallsOptionChanged);
    });
    // A recall is answered only when it fails.
    mMirror.LinkToUnit(P_SCENE_RECALL);
    // This handler belongs to no single request, so the number in the text comes from
    // mLastAskedFor, which Recall sets just before sending.
    mMirror.OnAnswer(M_REPLY_FAIL, [this](const cZuNetMessage &) {
        emit mContext.mMainView.ShowDialog(
            tr("Preset %1 could not be recalled. It may be damaged: the event log tells more.").arg(mLastAskedFor + 1),
            false);
    });
    Context.mShown.sceneManager = this;
}

void cSceneManagerBackend::UnitHasGone()
{
    // Only mRequests is asked: look-ups change nothing, so none of the user's work is in doubt
    // when they are cut off.
    if (mRequests.IsChanging())
        emit mContext.mMainView.ShowDialog(
            tr("The unit has not confirmed the last changes of its presets. Check them, and make them again."), false,
            {tr("Presets may be unchanged")});
}

void cSceneManagerBackend::setPowerUpSceneNumber(int Number)
{
    // Any negative number stands for none: -1 becomes NO_SCENE. The unit gets the value only if
    // Show returns true.
    if (Show(mPowerUpScene, Number < 0 ? NO_SCENE : UWORD(Number), &cSelf::powerUpSceneNumberChanged))
        mMirror.Edit(P_SCENE_POWER_UP, mPowerUpScene);
}

void cSceneManagerBackend::setTrackEmbeddedRecallsOption(bool Track)
{
    if (Show(mTrackEmbeddedRecalls, Track, &cSelf::trackEmbeddedRecallsOptionChanged))
        mMirror.Edit(P_SCENE_TRACK_EMBEDDED_RECALLS, Track);
}

void cSceneManagerBackend::IfAsSeen(int Number, std::function<void()> Call)
{
    // The two captures are taken at different times. Recalls is read when the user acts, Seen only
    // when Ask runs, behind the requests that were already waiting. What those have changed in the
    // row is thus part of Seen and does not count as somebody else's doing.
    const auto Ask = [=, this, Recalls = recalls()] {
        const auto Check = [=, this, Seen = Scene(Number)->Contents()](cSceneRequests::eOutcome Outcome,
                                                                       const cZuNetMessage &Answer) {
            cSceneHeader Header;
            // The row takes the fresh header first, so that Contents below speaks for the unit.
            // Say the preset was free, and Seen is empty: if somebody has stored "Evening" there,
            // Contents is now "Evening", Call is not made, and the user is told that his view was
            // outdated.
            if (Outcome == cSceneRequests::eDone && Header.UnpackZuNetMessage(Answer))
                Scene(Number)->Update(Header);
            if (Outcome == cSceneRequests::eDone && Scene(Number)->Contents() == Seen && recalls() == Recalls)
                Call();
            else
                mContext.mCatchUp.TellOutdated();
        };
        mRequests.Ask(SceneMessage(M_SCENE_GET_HEADER, UWORD(Number)), Check);
    };
    // There are two checks: IfStill compares what the row shows, and Ask then reads the header
    // from the unit itself.
    mContext.mCatchUp.IfStill([=, this] { return Scene(Number)->Contents(); }, [=, this] { mRequests.Then(Ask); });
}

void cSceneManagerBackend::storeScene(int Number)
{
    // Two who store may both take the first free one.
    IfAsSeen(Number, [=, this] { Scene(Number)->store(); });
}

void cSceneManagerBackend::deleteScene(int Number)
{
    // Without the check, a preset that somebody has just stored could be deleted under the old
    // name which the user still sees.
    IfAsSeen(Number, [=, this] { Scene(Number)->deleteScene(); });
}

void cSceneManagerBackend::undoRecall()
{
    // Undoing concerns no particular preset. Number 0 gives IfAsSeen a header to ask for; the
    // comparison of recalls() is what matters here.
    IfAsSeen(0, [this] {
        mLastRecall.UserUndoes();
        emit lastRecalledSceneNumberSignal();
        mRequests.Command(SceneMessage(M_SCENE_UNDO_RECALL));
        // This waits behind the command, so mLastRecall hears of the end only when the queue has
        // come this far.
        mRequests.Then([this] { mLastRecall.UnitHasDoneIt(); });
    });
}

void cSceneManagerBackend::Recall(UWORD Number)
{
    // The recall waits for changes asked for earlier, so a preset that was stored a moment ago is
    // recalled with its new contents.
    mRequests.Then([this, Number] {
        // Set here and not when the user clicks: while one recall waits, another may be asked for,
        // and a failure should name the one that was sent.
        mLastAskedFor = Number;
        mMirror.Send(P_SCENE_RECALL, Number);
        // The header asked for next is not looked at, its answer is only a mark. It goes through
        // mLookUps, so changes in mRequests need not wait for it.
        mLastRecall.UserRecalls();
        // The answer comes when the unit has done it.
        mLookUps.Ask(SceneMessage(M_SCENE_GET_HEADER, UWORD(0)),
                     [this](cSceneRequests::eOutcome, const cZuNetMessage &) { mLastRecall.UnitHasDoneIt(); });
    });
}

void cSceneManagerBackend::setSafesFiltersFromScene(int ChosenScene)
{
    if (!Scene(ChosenScene))
        return;
    // The old scope goes at once, so that nobody edits it while that of another preset is on its
    // way.
    ShowScope(nullptr);
    const auto Fetched = [=, this](cSceneRequests::eOutcome Outcome, const cZuNetMessage &Answer) {
        cUnitSceneSafesOrRecallFilter Filter;
        if (Outcome == cSceneRequests::eDone && UnpackRecord(Answer, Filter)) {
            // These two are set together with the grid: ApplyScope needs to know whose scope is
            // shown and how the unit had it.
            mScopeOf = ChosenScene;
            mScopeOnUnit = Filter;
            ShowScope(new cCombinedSafesFiltersBackend(mContext, Filter));
        } else
            FetchFailed(ChosenScene);
    };
    // If the user picks one preset and quickly another, only the scope of the second is shown.
    mRequests.Ask(SceneMessage(M_SCENE_GET_RECALL_FILTERS, UWORD(ChosenScene)), OnlyLatest(mScopeFetches, Fetched));
}

void cSceneManagerBackend::ShowScope(cCombinedSafesFiltersBackend *Scope)
{
    // The manager becomes the owner. Null is allowed and means that no scope is shown.
    if (Scope)
        Scope->setParent(this);
    // The old scope is deleted later, not here, because the view may hold it until the signal
    // below has made it read the property again.
    if (QObject *Old = std::exchange(mScope, Scope))
        Old->deleteLater();
    emit combinedSafesFiltersBackendChanged();
}

void cSceneManagerBackend::applySafesFiltersToScene(int ChosenScene)
{
    // The order matters: ApplyScope copies the ticks out of mScope and does nothing without it, so
    // the scope may go only afterwards.
    ApplyScope({ChosenScene});
    ShowScope(nullptr);
}

void cSceneManagerBackend::ApplyScope(const QList<int> &Scenes, std::function<void()> Done)
{
    if (!mScope || Scenes.isEmpty())
        return;
    // Setting a scope is not answered: reading it back tells whether the unit has kept it.
    const cUnitSceneSafesOrRecallFilter Edited = mScope->ApplyAllFilters();
    // The checks below run long after this method has returned, so they share this list with the
    // closing step.
    const auto Failed = std::make_shared<QStringList>();
    for (const int Number : Scenes) {
        // Every preset gets a copy of its own, because the merge below may change the one for
        // mScopeOf while the others take the scope just as edited.
        const auto Filter = std::make_shared<cUnitSceneSafesOrRecallFilter>(Edited);
        // Only the preset that the scope came from is merged. The exchange hands the state that
        // was shown to Merge and keeps the edited one, so applying once more compares with this
        // edit. If the reading fails, the edit goes out unmerged.
        if (Number == mScopeOf) {
            // What somebody else has changed there since it was shown stays so.
            const auto Merge = [Filter, Shown = std::exchange(mScopeOnUnit, Edited)](cSceneRequests::eOutcome Outcome,
                                                                                     const cZuNetMessage &Answer) {
                cUnitSceneSafesOrRecallFilter Present;
                if (Outcome == cSceneRequests::eDone && UnpackRecord(Answer, Present))
                    TakeOver(Filter->Entries(), Shown.Entries(), Present.Entries());
            };
            mRequests.Ask(SceneMessage(M_SCENE_GET_RECALL_FILTERS, UWORD(Number)), Merge);
        }
        // The comparison is with *Filter as it was sent, after any merging, and not with Edited. A
        // failed reading counts as not saved.
        const auto Check = [=](cSceneRequests::eOutcome Outcome, const cZuNetMessage &Answer) {
            cUnitSceneSafesOrRecallFilter Kept;
            if (Outcome != cSceneRequests::eDone || !UnpackRecord(Answer, Kept) || Kept != *Filter)
                Failed->append(QString::number(Number + 1));
        };
        // The command is built when its turn has come, which is after Merge. Built at once, it
        // would carry the scope without the changes of others.
        const auto Set = [=]() -> cSceneRequests::sCommand {
            return {nScenes::OBJECT.mName, SceneMessage(M_SCENE_SET_RECALL_FILTERS, UWORD(Number), *Filter)};
        };
        mRequests.AskAfter(Set, SceneMessage(M_SCENE_GET_RECALL_FILTERS, UWORD(Number)), Check);
    }
    // This runs behind all the checks, so one dialog covers them: if scenes 1 and 4 failed, it
    // names presets "2, 5". Done is called only when none has failed.
    mRequests.Then([=, this] {
        if (!Failed->isEmpty())
            emit mContext.mMainView.ShowDialog(
                tr("The recall scope could not be saved in preset %1. The event log tells more.")
                    .arg(Failed->join(", ")),
                false);
        else if (Done)
            Done();
    });
}

QObject *cSceneManagerBackend::createUnitStartupSceneGridSelection()
{
    return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Preset"),
                                                  .mResultObject = this,
                                                  .mGridType = eStartupScene,
                                                  .mCurrentScene = powerUpSceneNumber(),
                                                  .mNoneChoice = true,
                                                  .mNoneChoiceActive = mPowerUpScene == NO_SCENE});
}

QObject *cSceneManagerBackend::createTrackGridSelection()
{
    constexpr int TRACKS_PER_PAGE = 32;

    const int Current = playbackTrackForScene();
    // The picker opens at the page of the current track: position 40 gives 40 / 32 = 1, the second
    // tab. A negative position counts as 0 and opens the first.
    auto *Picker = NewPicker({.mGridType = eTrack,
                              .mTitle = tr("Select track"),
                              .mResultObject = this,
                              .mInitialTab = std::max(mContext.mTracks.PositionOf(Current), 0) / TRACKS_PER_PAGE,
                              .mTopLevelChoice = tr("Select None"),
                              .mTopLevelChoiceActive = true});
    QVector<sGridSelectionItem> Items;
    for (const sTrackChoice &Track : mContext.mTracks.All())
        Items.append(TrackItem(Track, Current));
    // With 70 tracks, First is 0, 32 and 64, which makes pages 1 to 3, the last with 6 tracks.
    // Without tracks no page is added.
    for (int First = 0; First < Items.size(); First += TRACKS_PER_PAGE) {
        Picker->AddPage({.mTitle = tr("Page %1").arg(First / TRACKS_PER_PAGE + 1),
                         .mColumns = 4,
                         .mItemWidth = 200,
                         .mItemHeight = 30,
                         .mElideLabels = true},
                        Items.mid(First, TRACKS_PER_PAGE));
    }
    return Picker;
}

QObject *cSceneManagerBackend::createFilterCopyFromGridSelection()
{
    return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Preset to copy Recall Scope from"),
                                                  .mResultObject = this,
                                                  .mGridType = eScope,
                                                  .mAllScenes = true});
}

QObject *cSceneManagerBackend::createFilterCopyToGridSelection()
{
    return mContext.mPresets.CreateGridSelection({.mTitle = tr("Select Presets to apply current Recall Scope to"),
                                                  .mResultObject = this,
                                                  .mGridType = eScope,
                                                  .mAllScenes = true,
                                                  .mChooseSeveral = true,
                                                  .mMayNeedConfirm = true});
}

QString cSceneManagerBackend::shouldConfirmGridItemsChosen(int, const QList<int> &Scenes) const
{
    QStringList Limited;
    for (const int Scene : Scenes) {
        const cSceneHeader &Header = mContext.mPresets.Header(Scene);
        // Three kinds of presets need no question: the one the scope came from, free ones, and
        // those whose header has mAreAllFiltersSet.
        if (Scene != mScopeOf && Header.mHasData && !Header.mAreAllFiltersSet)
            Limited.append(mContext.mPresets.sceneLabelForIndex(Scene));
    }
    // An empty text means that there is nothing to ask. gridItemsChosen also uses the text to see
    // whether the question would still be the same.
    return Limited.isEmpty() ? "" : tr("Replace the recall scope of preset %1?").arg(Limited.join(", "));
}

void cSceneManagerBackend::gridItemChosen(int GridType, int Param1, int)
{
    // GridType tells which picker the choice comes from. A track is only passed on here;
    // setPlaybackInfoForScene is what stores it.
    if (GridType == eStartupScene)
        setPowerUpSceneNumber(Param1);
    else if (GridType == eTrack)
        emit trackPopupSelectedItem(Param1);
    else if (GridType == eScope)
        setSafesFiltersFromScene(Param1);
}

void cSceneManagerBackend::gridItemsChosen(int GridType, const QList<int> &Scenes)
{
    // The user was asked only about the scopes that he could see.
    mContext.mCatchUp.IfStill([=, this] { return shouldConfirmGridItemsChosen(GridType, Scenes); },
                              [=, this] {
                                  // On a slow line this takes seconds, and others recall these presets as soon as it
                                  // looks done.
                                  const auto Busy = std::make_shared<cBusyHolder>(mContext.mMainView);
                                  Busy->Set(true);
                                  // The callback holds Busy too, which keeps it alive after this
                                  // function has returned. As ApplyScope calls it only when no
                                  // preset has failed, scopeCopied means that the unit has kept
                                  // the scope in all of them.
                                  ApplyScope(Scenes, [this, Busy] {
                                      Busy->Set(false);
                                      emit scopeCopied();
                                  });
                              });
}
