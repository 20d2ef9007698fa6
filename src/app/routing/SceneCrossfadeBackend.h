#pragma once

#include "CrossfadeGridBackend.h"

#include "app/channels/AssignsHub.h"
#include "ui/lists/GridSelection.h"

/// How long each level takes to reach what a recalled preset holds. One grid is up at a time; what the user has
/// selected in the others is kept.
class cSceneCrossfadeBackend : public cQObjectCppOwned {
    Q_OBJECT

public:
    cSceneCrossfadeBackend(cPageContext &Context, cAssignsHub &Assigns);

    /// Each a cGridSelectionBackend, whose items have their channel as first parameter. It lasts until the next grid.
    Q_INVOKABLE QObject *createInputGrid() { return Open(mInputs); }
    Q_INVOKABLE QObject *createZoneGrid() { return Open(mZones); }
    Q_INVOKABLE QObject *createGroupGrid() { return Open(mGroups); }
    Q_INVOKABLE void setCrossFadeTimeForItem(int TimeInFrames, int Index);

    Q_INVOKABLE QObject *createInputZoneGrid() { return Open(mFromInputs); }
    Q_INVOKABLE QObject *createZoneZoneGrid() { return Open(mFromZones); }
    Q_INVOKABLE QObject *createExpanderZoneGrid() { return Open(mFromReturns); }

    Q_INVOKABLE void clearGrids();
    /// Also forgets all that is selected.
    Q_INVOKABLE void clearAllGrids();

private:
    struct sFaders {
        cKnownChannels &mChannels;
        sIndexed<sWordParameter> mFadeTimes;
        QSet<int> mSelected = {};
    };

    cParamHubCCDriver *Time(const sFaders &Faders, int Channel) const;
    QObject *Open(sFaders &Faders);
    QObject *Open(cCrossfadeGridBackend &Grid);
    void Follow(cGridSelectionBackendItem &Item, sFaders &Faders);

    cPageContext &mContext;
    sFaders mInputs{mContext.mChannels.mInputs, nMixer::INPUT_FADE_TIME};
    sFaders mZones{mContext.mChannels.mZones, nMixer::ZONE_FADE_TIME};
    sFaders mGroups{mContext.mChannels.mGroups, nMixer::GROUP_FADE_TIME};
    cCrossfadeGridBackend mFromInputs;
    cCrossfadeGridBackend mFromZones;
    cCrossfadeGridBackend mFromReturns;
    /// Both null unless a grid of faders is up.
    sFaders *mOpenFaders = nullptr;
    cGridSelectionBackend *mOpenGrid = nullptr;
};
