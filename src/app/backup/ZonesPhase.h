#pragma once

#include "BackupPhase.h"

#include "app/context/SilenceWatch.h"
#include "model/mixer/MixerConfiguration.h"

class cSystemManagerMixerConfigurationDiscovery;

/// Gives the unit the zones and stereo pairs of a backup, as far as they fit, and waits until it has them: the settings
/// that follow are for those channels. A backup that is written takes them from the pages' mirror.
class cZonesPhase : public cBackupPhase {
    Q_OBJECT

public:
    explicit cZonesPhase(cSystemManagerMixerConfigurationDiscovery &Configuration);

    void Start(const sBackupJob &Job) override;
    QString ChangesByOthers() const override;

private:
    bool HasZones() const;
    bool HasInputs() const;
    void End(const QString &Error);

    cSystemManagerMixerConfigurationDiscovery &mConfiguration;
    sStoredMixerConfiguration mWanted;
    /// The zones and pairs as a restore has left them.
    std::optional<cMixerConfiguration> mRestored;
    bool mAwaitsZones = false;
    /// Runs as long as the phase does.
    cSilenceWatch mSilence;
};
