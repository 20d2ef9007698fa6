#pragma once

#include "ConnectedUnit.h"
#include "MeteringRepeaterBase.h"

#include "drivers/SwitchDrivers.h"

#include <QHash>

/// What pages work with while a unit is connected. Made after the login and released with the connection, both under
/// the poll lock.
///
/// The members are the table: they are made in this order and released in reverse. What a later one needs of an
/// earlier one it gets here.
class cPageBackends {
public:
    explicit cPageBackends(const sConnectedUnit &Unit);

    /// What a property of the system manager shows; null when this unit, or this version of the program, has no such
    /// thing.
    QObject *ForProperty(const char *Name) const { return mProperties.value(Name); }

    cMeteringRepeaterBase mMeteringRepeater;
    cQtIntegerSwitchDriver mClockSourceSelector{"SM Clock Source Selector"};
    cQtBooleanSwitchDriver mAudioSyncLock{"SM Audio Sync Lock"};

private:
    const QHash<QByteArray, QObject *> mProperties = {
        {"clockSourceSelectorDriver", &mClockSourceSelector},
        {"audioSyncLockDriver", &mAudioSyncLock},
    };
};
