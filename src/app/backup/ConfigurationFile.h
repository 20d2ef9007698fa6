#pragma once

#include "base/ZemUnitType.h"

#include <QList>

#include <optional>

/// The zones and stereo pairs of a unit that need not be the connected one.
struct sStoredMixerConfiguration {
    QList<bool> mInputPairs;
    QList<bool> mZonePairs;
    int mNumberOfZones = 0;
    QList<int> mXOverWays;
};

/// What a backup holds beside the scenes.
struct sStoredConfiguration {
    nZemUnitType::eZemUnitType mUnitType = nZemUnitType::NUMBER_OF_ZEM_UNIT_TYPES;
    /// None when the file lacks it.
    std::optional<sStoredMixerConfiguration> mMixer;
    /// Why the file can't be restored; nothing of it counts then.
    QString mRefusal = {};
};

/// The folder in a backup, and in the work folder of whoever makes or restores one.
inline constexpr char BACKUP_FOLDER[] = "archive";

/// These two work for seconds.

/// Makes a backup of the scenes that lie in the work folder. When that fails, the file is as it was, and the user can
/// be told why; empty for success.
QString PackConfiguration(const QString &WorkFolder, const sStoredConfiguration &Configuration, const QString &File);
/// Puts the scenes of a backup there, and makes sure that each of them can be read.
sStoredConfiguration UnpackConfiguration(const QString &File, const QString &WorkFolder);
