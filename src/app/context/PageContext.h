#pragma once

#include "CatchUp.h"
#include "ChannelDirectory.h"
#include "ChannelMapperManager.h"
#include "ChannelStatusBackend.h"
#include "ConnectedUnit.h"
#include "MainView.h"
#include "OutputPolarityBackend.h"
#include "PageMeteringRepeater.h"
#include "SceneNameBackend.h"
#include "ShownBackends.h"
#include "SystemManagerMixerConfigurationDiscovery.h"
#include "TrackNameBackend.h"

#include "app/hub/ParamHub.h"
#include "app/hub/UnitCommands.h"
#include "model/protocol/Identity.h"

/// What all pages of one connection share. Every backend gets it, and it knows none of them; it is made before the
/// first and goes after the last, both under the poll lock. GUI thread.
///
/// What backends of two areas need of each other becomes a member here.
class cPageContext : public QObject {
    Q_OBJECT

public:
    cPageContext(const sConnectedUnit &Unit, cMainView &MainView);

    /// Where links and commands find an object of the unit.
    std::string Path(const std::string &ObjectName) const { return mUnit.ConnectedUnitPath(ObjectName); }

    const sConnectedUnit &mUnit;
    cMainView &mMainView;
    cSystemManagerMixerConfigurationDiscovery mConfiguration;
    cPageMeteringRepeater mMeteringRepeater;
    cUnitCommands mCommands;
    cCatchUp mCatchUp{mMainView, mUnit};
    cChannelMapperManager mChannelMapper;
    cChannelDirectory mChannels;
    cChannelStatusBackend mChannelStatus;
    cOutputPolarityBackend mOutputPolarity{mUnit, mChannelMapper};
    cTrackNameBackend mTracks{mUnit};
    cSceneNameBackend mPresets{mUnit};

    // Hubs whose drivers several pages use.
    cParamHub mMixer;
    cParamHub mPriorityDucker;
    cParamHub mMeters;

    sShownBackends mShown;

signals:
    /// By a backend that enters itself in mShown, or leaves it, while the connection stands.
    void ShownChanged();
};
