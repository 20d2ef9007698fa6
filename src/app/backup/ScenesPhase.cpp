#include "ScenesPhase.h"

#include "app/context/PageContext.h"

cScenesPhase::cScenesPhase(cPageContext &Context) : mContext(Context)
{
    constexpr int CHECK_MILLISECONDS = 20;

    mTimer.setInterval(CHECK_MILLISECONDS);
    connect(&mTimer, &QTimer::timeout, this, &cScenesPhase::Check);
}

void cScenesPhase::Start(const sBackupJob &Job)
{
    mRestore = Job.mRestore;
    mArchiver.emplace("SM Scenes Archiver", mContext.Path(nScenes::OBJECT.mName), Job.mFolder.path(), mRestore);
    mTimer.start();
}

double cScenesPhase::GetProgress() const
{
    return mArchiver ? double((*mArchiver)->GetScenesCopied()) / NUMBER_OF_SCENES : 0;
}

void cScenesPhase::Check()
{
    emit ProgressChanged();
    if ((*mArchiver)->IsBusy())
        return;
    const QString Error = ErrorText();
    mTimer.stop();
    mArchiver.reset();
    emit Ended(Error);
}

QString cScenesPhase::ErrorText() const
{
    if (!(*mArchiver)->HasFailed())
        return {};
    if (mRestore)
        return BACKUP_NOT_RESTORED;
    const UWORD Refused = (*mArchiver)->GetRefusedScene();
    if (Refused >= NUMBER_OF_SCENES)
        return BACKUP_NOT_SAVED;
    return QString("%1\nPreset %2 is damaged on the unit. Store it again or delete it, then save again.")
        .arg(BACKUP_NOT_SAVED)
        .arg(Refused + 1);
}
