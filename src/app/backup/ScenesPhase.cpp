#include "ScenesPhase.h"

#include "app/context/PageContext.h"
#include "base/ReplaceFile.h"

namespace {

/// That a message names.
constexpr int MOST_NUMBERS = 10;

} // namespace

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
    const QString Error = mRestore ? BACKUP_NOT_RESTORED : BACKUP_NOT_SAVED;
    if (!(*mArchiver)->GetWriteError().isEmpty())
        return Error + '\n' + WriteErrorText(QDir::tempPath(), (*mArchiver)->GetWriteError());
    const std::vector<UWORD> &Refused = (*mArchiver)->GetRefusedScenes();
    if (Refused.empty() || Refused.front() >= NUMBER_OF_SCENES)
        return Error;
    if (!mRestore)
        return QString("%1\nPreset %2 is damaged on the unit. Store it again or delete it, then save again.")
            .arg(Error)
            .arg(Refused.front() + 1);
    QStringList Numbers;
    for (const UWORD SceneNumber : Refused)
        Numbers +=
            SceneNumber == CURRENT_SETTINGS_SCENE ? tr("the current settings") : QString::number(SceneNumber + 1);
    if (Numbers.size() > MOST_NUMBERS)
        Numbers = Numbers.mid(0, MOST_NUMBERS) << "...";
    return Error + '\n' + tr("Presets that the unit has not stored: %1. Is its disk full?").arg(Numbers.join(", "));
}
