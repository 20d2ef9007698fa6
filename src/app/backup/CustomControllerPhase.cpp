/*
 * Leaves the copying to a transfer client and translates its signals into those of a backup phase.
 * The constructor connects both directions once; Start chooses one of them, and the client's
 * success or error then ends the phase.
 */
#include "CustomControllerPhase.h"

#include "app/context/ConnectedUnit.h"
#include "base/FileLocations.h"

cCustomControllerPhase::cCustomControllerPhase(const sConnectedUnit &Unit)
    : cBackupPhase(nConfigOptionsNameSpace::CONFIG_OPTIONS_CUSTOM_CONTROLLER, tr("custom controllers")), mUnit(Unit),
      mTransfer(Unit.ConnectedUnitPath(CustomController::MANAGER.mName))
{
    using tTransfer = cCustomControllerConfigTransferClient;
    // The inner lambda copies the error text, as it runs long after the constructor has returned.
    // The client's own reason goes on a line behind it.
    const auto EndOn = [this](auto Signal, const QString &Error) {
        connect(&mTransfer, Signal, this, [=, this](const QString &Reason) { emit Ended(Error + '\n' + Reason); });
    };
    connect(&mTransfer, &tTransfer::progressChanged, this, &cBackupPhase::ProgressChanged);
    for (const auto Success : {&tTransfer::downloadComplete, &tTransfer::uploadComplete})
        connect(&mTransfer, Success, this, [this] { emit Ended(); });
    EndOn(&tTransfer::downloadError,
          tr("Error while downloading Custom Controller configuration...\nUnit Configuration not saved"));
    EndOn(&tTransfer::uploadError,
          tr("Error while uploading Custom Controller configuration...\nConfiguration not fully restored"));
}

// Without the file in the backup there is nothing to offer, so the option is left out of the
// result.
int cCustomControllerPhase::OptionsOfBackup(const QDir &Folder) const
{
    return Folder.exists(cFileLocations::CustomControllerConfigFilename()) ? mOptions : 0;
}

void cCustomControllerPhase::Start(const sBackupJob &Job)
{
    if (Job.mRestore)
        mTransfer.UploadConfig(Job.mFolder.path(), *mUnit.mUser);
    else
        mTransfer.DownloadConfig(Job.mFolder.path(), *mUnit.mUser);
}
