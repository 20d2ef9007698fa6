/*
 * Copies presets with a cScenesArchiverRestorer and watches it with a timer. Start makes the
 * archiver and starts the timer; each tick reports progress and, once the archiver is no longer
 * busy, ends the phase. After success the archiver is dropped, while after a failure it stays so
 * that StateOfUnit can still ask it.
 */
#include "ScenesPhase.h"

#include "app/context/PageContext.h"

namespace {

using tArchiver = cScenesArchiverRestorer;

/// Presets as the user counts them, like "1 to 97, 99, the current settings". They are in order.
QString ScenesText(const std::vector<UWORD> &Scenes)
{
    // Joins neighbours into runs: the scenes 0, 1, 2 and 4 give "1 to 3" and "5", as scenes count
    // from 0 and users from 1.
    QStringList Texts;
    for (auto First = Scenes.begin(); First != Scenes.end();) {
        auto Last = First;
        while (Last + 1 != Scenes.end() && *(Last + 1) == *Last + 1)
            ++Last;
        Texts += *First == CURRENT_SETTINGS_SCENE ? QObject::tr("the current settings")
                 : First == Last                  ? QString::number(*First + 1)
                                                  : QObject::tr("%1 to %2").arg(*First + 1).arg(*Last + 1);
        First = Last + 1;
    }
    return NamesText(Texts);
}

} // namespace

cScenesPhase::cScenesPhase(cPageContext &Context) : cBackupPhase(0, tr("presets")), mContext(Context)
{
    constexpr int CHECK_MILLISECONDS = 20;

    mTimer.setInterval(CHECK_MILLISECONDS);
    connect(&mTimer, &QTimer::timeout, this, &cScenesPhase::Check);
}

void cScenesPhase::Start(const sBackupJob &Job)
{
    mRestore = Job.mRestore;
    const auto Model = Job.mConfiguration.mUnitType;
    // The unit type is passed on only when it differs from that of the connected unit. An archiver
    // left by an earlier failure is destroyed here.
    mArchiver.emplace("SM Scenes Archiver", mContext.Path(nScenes::OBJECT.mName), Job.mFolder.path(), mRestore,
                      Model == mContext.mUnit.mType ? std::nullopt : std::optional(Model));
    mTimer.start();
}

double cScenesPhase::GetProgress() const
{
    // A share from 0 to 1, and 0 again after success, when Check has dropped the archiver.
    return mArchiver ? double((*mArchiver)->GetScenesCopied()) / NUMBER_OF_SCENES : 0;
}

void cScenesPhase::Check()
{
    emit ProgressChanged();
    if ((*mArchiver)->IsBusy())
        return;
    // The text has to be fetched before the reset, since it comes from the archiver. Ended is
    // emitted last, when the timer has stopped, so that no further tick can end the phase twice.
    const QString Error = ErrorText();
    mTimer.stop();
    if (Error.isEmpty())
        mArchiver.reset();
    emit Ended(Error);
}

// Needs an archiver, so it must not be called before Start or after success.
QString cScenesPhase::StateOfUnit() const
{
    // Held across all three queries, so that the lists fit together.
    const cPollLock Lock;
    const tArchiver &Archiver = **mArchiver;
    // Refused and damaged scenes count as old, because the unit has not taken them over. Those
    // changed by others are in none of the lists; ErrorText names them.
    const auto Copied = Archiver.GetScenes({tArchiver::eCopied}), Sent = Archiver.GetScenes({tArchiver::eUnderWay}),
               Old = Archiver.GetScenes({tArchiver::eNotBegun, tArchiver::eRefused, tArchiver::eDamaged});
    QStringList Lines;
    if (!Copied.empty())
        Lines += tr("Presets out of the backup: %1").arg(ScenesText(Copied));
    if (!Sent.empty())
        Lines += tr("Presets that may be either: %1").arg(ScenesText(Sent));
    if (!Old.empty())
        Lines += tr("Presets as they were: %1").arg(ScenesText(Old));
    return Lines.join('\n');
}

// Empty means success, and Check relies on that. Needs the archiver, like StateOfUnit.
QString cScenesPhase::ErrorText() const
{
    const tArchiver &Archiver = **mArchiver;
    if (!Archiver.HasFailed())
        return {};
    QStringList Lines(mRestore ? QObject::tr(BACKUP_NOT_RESTORED) : QObject::tr(BACKUP_NOT_SAVED));
    if (!Archiver.GetError().isEmpty())
        Lines += Archiver.GetError();
    const auto Refused = Archiver.GetScenes({tArchiver::eRefused}), Damaged = Archiver.GetScenes({tArchiver::eDamaged});
    // The same state has another meaning in each direction: in a restore the unit has not stored
    // the scenes, in a backup it has not given them. For a backup only the first refused scene is
    // named.
    if (!Refused.empty() && mRestore)
        Lines += tr("Presets that the unit has not stored: %1. Is its disk full?").arg(ScenesText(Refused));
    else if (!Refused.empty() && Refused.front() == CURRENT_SETTINGS_SCENE)
        Lines += tr("The unit does not give its current settings. Very many keys of controllers make them too large.");
    else if (!Refused.empty())
        Lines += tr("Preset %1 is damaged on the unit. Store it again or delete it, then save again.")
                     .arg(Refused.front() + 1);
    if (const auto Changed = Archiver.GetScenes({tArchiver::eChangedByOthers}); !Changed.empty())
        Lines += tr("Presets that somebody else has changed since they were restored: %1").arg(ScenesText(Changed));
    if (!Damaged.empty())
        Lines += tr("Presets that are damaged in the backup, and have not been restored: %1").arg(ScenesText(Damaged));
    return Lines.join('\n');
}
