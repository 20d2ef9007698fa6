/*
 * Holds one object pointer for each backend that can be shown. It is plain data without methods:
 * it neither deletes the objects nor notices when one of them goes, so an entry is good only as
 * long as its object lives. Readers must expect null.
 */
#pragma once

// A declaration is enough, since only pointers are kept here; no Qt header comes in with this one.
class QObject;

/// What the system manager shows of a connection's backends, by the names of its properties. A backend enters itself;
/// what this unit does not have stays null.
struct sShownBackends {
    // The members have the base type, so the place that enters a backend must know its full class
    // for the conversion to QObject.
    QObject *aecBackend = nullptr;
    QObject *ammManagerBackend = nullptr;
    QObject *assignGrid = nullptr;
    QObject *audioPlaybackBackend = nullptr;
    QObject *audioSyncLockDriver = nullptr;
    QObject *chromaticMeterBackend = nullptr;
    QObject *clockSourceSelectorDriver = nullptr;
    QObject *coilStatusBackendUnit = nullptr;
    QObject *copyResetBackend = nullptr;
    QObject *dateTimeManager = nullptr;
    QObject *delaySettingsTemperatureDriver = nullptr;
    QObject *delaySettingsUnitInputDriver = nullptr;
    QObject *delaySettingsUnitXOverDriver = nullptr;
    QObject *delaySettingsUnitZoneDriver = nullptr;
    QObject *directOutFormBackend = nullptr;
    QObject *emailNotificationBackend = nullptr;
    QObject *frontPanelBackend = nullptr;
    QObject *groupBackends = nullptr;
    QObject *inputChannelBackends = nullptr;
    QObject *internalGPIOManager = nullptr;
    QObject *ioGrid = nullptr;
    QObject *ipcHub = nullptr;
    QObject *ipcPopoutManager = nullptr;
    QObject *meteringBallisticsBackend = nullptr;
    QObject *mixerConfigDraft = nullptr;
    QObject *portBBackend = nullptr;
    QObject *rtaBackend = nullptr;
    QObject *sceneCrossfadeBackend = nullptr;
    QObject *sceneManager = nullptr;
    QObject *scheduledEventsManager = nullptr;
    QObject *signalGeneratorBackend = nullptr;
    QObject *sslMIDIBackend = nullptr;
    QObject *xoverGraphBackend = nullptr;
    QObject *zoneChannelBackends = nullptr;
};
