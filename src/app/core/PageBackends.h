#pragma once

#include "ConfigurationBackups.h"
#include "ConnectedUnit.h"
#include "MeteringRepeaterBase.h"
#include "OutputPolarityBackend.h"
#include "PSUStatusBackend.h"
#include "SystemManagerMixerConfigurationDiscovery.h"
#include "UnitCommands.h"

#include "channels/ChannelMapperManager.h"
#include "channels/InputChannels.h"
#include "drivers/SwitchDrivers.h"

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
