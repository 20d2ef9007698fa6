#pragma once

#include "ConnectedUnit.h"
#include "GridSelections.h"

#include "app/hub/Coalescer.h"
#include "model/scenes/EnginebaySceneHeaderGetter.h"
#include "ui/QObjectCppOwned.h"
#include "zunet/objects/PollLocked.h"

/// The headers of the unit's scenes, for all pages that name or offer a preset. Scenes count from 0.
class cSceneNameBackend : public cQObjectCppOwned {
    Q_OBJECT

public:
    explicit cSceneNameBackend(const sConnectedUnit &Unit) : cSceneNameBackend("SM Scene Headers", Unit.mPathPrefix) { }
    /// For any unit. Name is that of a net object.
    cSceneNameBackend(const std::string &Name, const std::string &PathPrefix, bool Limited = false);

    /// "12: Evening" for scene 11.
    Q_INVOKABLE QString sceneLabelForIndex(int Index) const;
    /// "Evening"; empty for a scene without data.
    Q_INVOKABLE QString sceneNameForIndex(int Index) const;
    /// An empty one until the unit has told it, and for a number that no scene has.
    const cSceneHeader &Header(int Scene) const;

    cGridSelectionTabsBackend *CreateGridSelection(const sSceneSelection &Selection) const;

signals:
    /// The unit has told it, changed or not.
    void HeaderReceived(int Scene);
    /// What one of the two functions for names answers for this scene is different now.
    void NameChanged(int Scene);
    /// Comes once for all names that change within a moment.
    void NamesChanged();

private:
    void TakeHeader(UWORD Scene, const cSceneHeader &Header);

    std::vector<cSceneHeader> mHeaders;
    cCoalescer mNamesChanged;
    cPollLocked<cEnginebaySceneHeaderGetter> mGetter;
};
