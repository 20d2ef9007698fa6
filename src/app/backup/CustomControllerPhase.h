#pragma once

#include "BackupPhase.h"

#include "model/layouts/CustomControllerConfigTransferClient.h"

struct sConnectedUnit;

/// The layouts of the unit's custom controllers, byte for byte as the unit keeps them.
class cCustomControllerPhase : public cBackupPhase {
    Q_OBJECT

public:
    explicit cCustomControllerPhase(const sConnectedUnit &Unit);

    int OptionsOfUnit() const override { return mTransfer.UnitHasConfig() ? mOptions : 0; }
    int OptionsOfBackup(const QDir &Folder) const override;
    sShare GetShare(const sBackupJob &) const override { return {.mPercent = 5}; }
    void Start(const sBackupJob &Job) override;
    double GetProgress() const override { return mTransfer.Progress(); }

private:
    const sConnectedUnit &mUnit;
    cCustomControllerConfigTransferClient mTransfer;
};
