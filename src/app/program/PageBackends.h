#pragma once

#include "app/backup/ConfigurationBackups.h"
#include "app/channels/InputChannels.h"
#include "app/context/ChannelMapperManager.h"
#include "app/context/ConnectedUnit.h"
#include "app/context/SystemManagerMixerConfigurationDiscovery.h"
#include "app/hub/UnitCommands.h"
#include "app/routing/OutputPolarityBackend.h"
#include "app/services/PSUStatusBackend.h"
#include "model/mixer/MeteringRepeaterBase.h"
#include "ui/drivers/SwitchDrivers.h"

#include <QHash>

/// What pages work with while a unit is connected. Made after the login and released with the connection, both under
/// the poll lock.
///
/// The members are the table: they are made in this order and released in reverse. What a later one needs of an
/// earlier one it gets here.
class cPageBackends {
public:
    cPageBackends(const sConnectedUnit &Unit, cMainView &MainView);

    /// What a property of the system manager shows; null when this unit, or this version of the program, has no such
    /// thing.
    QObject *ForProperty(const char *Name) const { return mProperties.value(Name); }

    cSystemManagerMixerConfigurationDiscovery mMixerConfiguration;
    cMeteringRepeaterBase mMeteringRepeater;
    cUnitCommands mCommands;
    cChannelMapperManager mChannelMapper;
    cParamHub mMixer;
    cParamHub mInputNames;
    cParamHub mMeters;
    cInputChannels mInputs;
    cConfigurationBackups mConfigurationBackups;
    cOutputPolarityBackend mOutputPolarity;
    cQtIntegerSwitchDriver mClockSourceSelector{"SM Clock Source Selector"};
    cQtBooleanSwitchDriver mAudioSyncLock{"SM Audio Sync Lock"};
    cPSUStatusBackend mPSUStatus;

private:
    const QHash<QByteArray, QObject *> mProperties = {
        {"clockSourceSelectorDriver", &mClockSourceSelector},
        {"audioSyncLockDriver", &mAudioSyncLock},
        {"inputChannelBackends", &mInputs.mBackends},
    };
};
