/*
 * Builds the pickers for scenes, tracks and plain numbers. Each function sets the options, cuts
 * its choices into items and pages, and hands the new picker to the caller as a raw pointer. An
 * item carries its scene index, unique track index or number as first parameter, and that
 * identifies the choice, not its place on a page.
 */
#include "GridSelections.h"

#include <algorithm>

// Shows fifty scenes a page. Without mAllScenes, scenes that have no data cannot be selected, and
// a page that has none with data is left out.
cGridSelectionTabsBackend *CreateSceneGridSelection(const sSceneSelection &Selection,
                                                    const QVector<sSceneChoice> &Scenes)
{
    constexpr int SCENES_PER_PAGE = 50;

    // The parameters of "None" are -1, which no scene has, as scenes count from 0.
    auto *Picker =
        new cGridSelectionTabsBackend({.mGridType = Selection.mGridType,
                                       .mSelectionMode = Selection.mChooseSeveral ? eChooseSeveral : eChooseOne,
                                       .mTitle = Selection.mTitle,
                                       .mResultObject = Selection.mResultObject,
                                       .mTopLevelChoice = Selection.mNoneChoice ? QObject::tr("None") : "",
                                       .mTopLevelChoiceActive = Selection.mNoneChoiceActive,
                                       .mTopLevelChoiceParam1 = -1,
                                       .mTopLevelChoiceParam2 = -1,
                                       .mMinimumWidth = 200,
                                       .mMinimumHeight = 100,
                                       .mMayNeedConfirm = Selection.mMayNeedConfirm});
    int Pages = 0;
    // Counts the pages that were added, not the blocks of fifty, since pages may be left out.
    int InitialTab = 0;
    for (int First = 0; First < Scenes.size(); First += SCENES_PER_PAGE) {
        // The last page may be short: of 120 scenes it holds 100 to 119, under the title
        // "101-120".
        const int End = std::min(First + SCENES_PER_PAGE, Scenes.size());
        QVector<sGridSelectionItem> Items;
        bool HasData = false;
        for (int Scene = First; Scene < End; ++Scene) {
            HasData |= Scenes[Scene].mHasData;
            // When several can be chosen, nothing is highlighted as current.
            Items.append({.mText = Scenes[Scene].mLabel,
                          .mParam1 = Scene,
                          .mSelectable = Selection.mAllScenes || Scenes[Scene].mHasData,
                          .mHighlighted = !Selection.mChooseSeveral && Scene == Selection.mCurrentScene});
        }
        // Must come before the page may be skipped. Pages is the tab that this page gets, or else
        // the next one that is added: with scene 70 current and 51-100 left out, tab 1 is 101-150.
        // If no page follows, the limit at the end falls back to the last one.
        if (Selection.mCurrentScene >= First && Selection.mCurrentScene < End)
            InitialTab = Pages;
        if (!HasData && !Selection.mAllScenes)
            continue;
        Picker->AddPage({.mTitle = QString("%1-%2").arg(First + 1).arg(End),
                         .mColumns = 5,
                         .mItemWidth = 150,
                         .mItemHeight = 30,
                         .mElideLabels = true},
                        Items);
        ++Pages;
    }
    // Also the case when there are no scenes at all. The picker then has one page that says so.
    if (Pages == 0)
        Picker->AddPage({.mEmptyInfo = QObject::tr("No presets yet")}, {});
    // The page of a scene without data may be missing at the end.
    Picker->SetInitialTab(std::min(InitialTab, std::max(Pages - 1, 0)));
    return Picker;
}

sGridSelectionItem TrackItem(const sTrackChoice &Track, int CurrentUniqueIndex)
{
    const auto &[Name, UniqueIndex] = Track;
    // The number shown and returned is the track's unique index, not its position in the list.
    return {.mText = QString("%1: %2").arg(UniqueIndex).arg(Name),
            .mParam1 = UniqueIndex,
            .mHighlighted = UniqueIndex == CurrentUniqueIndex,
            // A button may cut the middle of a name, and that alone may tell the pieces of one ceremony apart.
            .mHoveredInfo = Name};
}

cGridSelectionTabsBackend *CreateTrackGridSelection(QObject *ResultObject, int GridType, int CurrentUniqueIndex,
                                                    const QVector<sTrackChoice> &Tracks)
{
    constexpr int TRACKS_PER_PAGE = 32;

    // The unique index is looked up to find the position, which decides the tab: position 40 gives
    // 40 / 32 = 1, the second page. A track that is not in the list opens the first.
    const auto Current = std::ranges::find(Tracks, CurrentUniqueIndex, &sTrackChoice::mUniqueIndex);
    auto *Picker = new cGridSelectionTabsBackend(
        {.mGridType = GridType,
         .mTitle = QObject::tr("Select track"),
         .mResultObject = ResultObject,
         .mInitialTab = Current == Tracks.end() ? 0 : int(Current - Tracks.begin()) / TRACKS_PER_PAGE,
         .mTopLevelChoiceParam1 = -1,
         .mTopLevelChoiceParam2 = -1,
         .mMinimumWidth = 250,
         .mMinimumHeight = 150});
    // One or two tracks make one column, three or four make two, more make four. The total counts,
    // so a short last page has the same columns as the others.
    const int Columns = Tracks.size() < 3 ? 1 : Tracks.size() < 5 ? 2 : 4;
    int Track = 0;
    // The first page is made even without tracks, to show that there are none.
    for (int Page = 1; Page == 1 || Track < Tracks.size(); ++Page) {
        QVector<sGridSelectionItem> Items;
        // Track runs on from page to page: of 40 tracks the first page takes 0 to 31 and the
        // second 32 to 39.
        for (; Track < std::min(Page * TRACKS_PER_PAGE, Tracks.size()); ++Track)
            Items.append(TrackItem(Tracks[Track], CurrentUniqueIndex));
        Picker->AddPage({.mTitle = QObject::tr("Page %1").arg(Page),
                         .mColumns = Columns,
                         .mItemWidth = 200,
                         .mItemHeight = 30,
                         .mEmptyInfo = Tracks.isEmpty() ? QObject::tr("No tracks available") : "",
                         .mElideLabels = true},
                        Items);
    }
    return Picker;
}

cGridSelectionTabsBackend *CreateGenericNumberedGridSelection(QObject *ResultObject, const QString &Title, int GridType,
                                                              int Min, int Max, int Columns, int CurrentValue,
                                                              bool EvenOnly, int MinWidth)
{
    QVector<sGridSelectionItem> Items;
    // Max is included. Steps of two start at Min, so 2 to 7 offers 2, 4 and 6, while an odd Min
    // would offer odd numbers.
    for (int Value = Min; Value <= Max; Value += EvenOnly ? 2 : 1)
        Items.append({.mText = QString::number(Value),
                      .mParam1 = Value,
                      .mParam2 = Value,
                      .mHighlighted = Value == CurrentValue});
    auto *Picker = new cGridSelectionTabsBackend({.mGridType = GridType,
                                                  .mTitle = Title,
                                                  .mResultObject = ResultObject,
                                                  .mTopLevelChoiceParam1 = -1,
                                                  .mTopLevelChoiceParam2 = -1,
                                                  .mMinimumWidth = MinWidth,
                                                  .mMinimumHeight = 100});
    Picker->AddPage({.mColumns = Columns, .mItemWidth = 60, .mItemHeight = 35, .mElideLabels = true}, Items);
    return Picker;
}
