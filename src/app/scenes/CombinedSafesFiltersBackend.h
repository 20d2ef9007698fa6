#pragma once

#include "RecallCategories.h"
#include "SafesFilterBackend.h"

#include "ui/lists/QQmlObjectListModel.h"
#include "ui/QObjectCppOwned.h"

/// A recall scope while it is edited: a grid for each category, with the channels, pairs and names of the moment at
/// which it was made.
class cCombinedSafesFiltersBackend : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *safesFiltersBackends READ safesFiltersBackends CONSTANT)
    /// A CheckBoxGridCellStatus.
    Q_PROPERTY(int statusAll READ statusAll NOTIFY statusAllChanged)

public:
    cCombinedSafesFiltersBackend(cPageContext &Context, const cUnitSceneSafesOrRecallFilter &Filter);

    /// What no grid shows is recalled.
    cUnitSceneSafesOrRecallFilter ApplyAllFilters() const;

    QQmlObjectListModel<cSafesFilterBackend> *safesFiltersBackends() { return &mGrids; }
    int statusAll() const;
    Q_INVOKABLE void statusAllClick();

signals:
    void statusAllChanged();

private:
    const sConnectedUnit &mUnit;
    const int mZones;
    const int mMixesInUse;
    QQmlObjectListModel<cSafesFilterBackend> mGrids{this};
    /// What each grid shows, in their order.
    std::vector<sRecallCategory::fFlag> mFlags;
};
