#pragma once

#include "ui/lists/GridSelection.h"

/// Pickers that several pages open. The answer goes to the result object, with the grid type.

struct sSceneChoice {
    QString mLabel;
    bool mHasData = false;
};

struct sSceneSelection {
    QString mTitle;
    QObject *mResultObject = nullptr;
    int mGridType = 0;
    int mCurrentScene = -1;
    /// Offers "None" as well.
    bool mNoneChoice = false;
    bool mNoneChoiceActive = false;
    /// Offers also scenes without data.
    bool mAllScenes = false;
    bool mChooseSeveral = false;
    bool mMayNeedConfirm = false;
};

/// Of all scenes of the unit, in their order.
cGridSelectionTabsBackend *CreateSceneGridSelection(const sSceneSelection &Selection,
                                                    const QVector<sSceneChoice> &Scenes);

struct sTrackChoice {
    QString mName;
    int mUniqueIndex = 0;
};

/// What pickers show of a track.
sGridSelectionItem TrackItem(const sTrackChoice &Track, int CurrentUniqueIndex);
cGridSelectionTabsBackend *CreateTrackGridSelection(QObject *ResultObject, int GridType, int CurrentUniqueIndex,
                                                    const QVector<sTrackChoice> &Tracks);

/// EvenOnly offers every other number.
cGridSelectionTabsBackend *CreateGenericNumberedGridSelection(QObject *ResultObject, const QString &Title, int GridType,
                                                              int Min, int Max, int Columns, int CurrentValue,
                                                              bool EvenOnly, int MinWidth);
