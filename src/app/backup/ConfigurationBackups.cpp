/*
 * Runs one backup or restore at a time, with mStep as its state. A backup copies the unit's data
 * into a temporary folder phase by phase and then packs that; a restore unpacks the file first,
 * asks the user what to take if there is a choice, and then runs the phases. StartPhases puts the
 * chosen phases into mPlan, whose front is the running one, and PhaseEnded moves on to the next.
 * Errors and the names of finished parts are gathered on the way for the final message. End brings
 * everything back to idle.
 */
#include "ConfigurationBackups.h"

#include "ScenesPhase.h"
#include "ZonesPhase.h"

#include "app/context/ConnectionEnd.h"
#include "app/context/PageContext.h"
#include "app/context/SilenceWatch.h"
#include "base/ArchiveManager.h"
#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Trace.h"
#include "model/protocol/Metering.h"

#include <QFutureWatcher>
#include <QStorageInfo>
#include <QtConcurrent>

using namespace nConfigOptionsNameSpace;
using namespace nZemUnitType;

namespace {

// Gives the bit of the backup's model, not of the unit's: a backup of a ZEM_64_VARROW on a
// ZEM_32_TINDLE gives 64. The same model, or one not listed, gives 0.
int OptionsFor(eZemUnitType BackupType, eZemUnitType UnitType)
{
    if (BackupType == UnitType)
        return 0;
    switch (BackupType) {
    case ZEM_64_VARROW:
        return CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM64;
    case ZEM_32_TINDLE:
        return CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM32;
    case ZEM_16_MOBBET:
        return CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM16;
    default:
        return 0;
    }
}

/// Beside the backup when the disk of temporary files is full or broken. An offline unit can't save its settings then:
/// a backup on another disk is the only way to keep them.
QDir PlaceForWork(const QString &Backup)
{
    constexpr qint64 ENOUGH = 100'000'000;

    // For a disk that can't be determined, bytesAvailable is negative, which also leads to the
    // folder of the backup.
    const QStorageInfo Disk(QDir::tempPath());
    return Disk.isReadOnly() || Disk.bytesAvailable() < ENOUGH ? QFileInfo(Backup).dir() : QDir::temp();
}

QString NoAnswer(const QString &File)
{
    return QObject::tr("%1 does not answer.").arg(QDir::toNativeSeparators(QFileInfo(File).path()));
}

/// Packs or unpacks in a thread of its own, and gives Then the result while the owner lives. A share that hangs never
/// lets go of the thread: when the archive stands still for too long, Then gets the other result.
template <class tWork, class tResult = std::invoke_result_t<tWork>>
void Run(QObject &Owner, tWork Work, const tResult &OfSilence, auto Then)
{
    // A child of Owner: when that is deleted, the watcher and its connections go, and Then is not
    // called. The work itself runs on in its thread.
    auto *const Watcher = new QFutureWatcher<tResult>(&Owner);
    const auto End = [=](const tResult &Result) {
        // Disconnected first, so that work which finishes after the silence was reported can't
        // call Then a second time. deleteLater, because this runs inside a signal of the watcher
        // or of its child.
        Watcher->disconnect();
        Watcher->deleteLater();
        Then(Result);
    };
    QObject::connect(Watcher, &QFutureWatcherBase::finished, Watcher, [=] { End(Watcher->result()); });
    auto *const Silence = new cSilenceWatch(Watcher);
    Silence->start();
    Silence->callOnTimeout([=, Pieces = cArchiveManager::mPieces.load()]() mutable {
        if (std::exchange(Pieces, cArchiveManager::mPieces) == Pieces)
            End(OfSilence);
        else
            Silence->start();
    });
    // Set after finished is connected, or a quick result could be missed.
    Watcher->setFuture(QtConcurrent::run(Work));
}

} // namespace

cConfigurationBackups::cConfigurationBackups(cPageContext &Context)
    : mContext(Context), mTemplateFolder(cFileLocations::TemplateShowPath(Context.mUnit.mType)),
      mTemplates(QDir(mTemplateFolder).entryList({"*.cfg"}, QDir::Files)), mBusy(Context.mMainView)
{
    AddPhase(std::make_unique<cZonesPhase>(Context.mConfiguration));
    AddPhase(std::make_unique<cScenesPhase>(Context));
}

// The order of the calls is the order in which the phases run. The connections stay for good, so
// both check that the phase is the running one: a backend may signal at any time.
void cConfigurationBackups::AddPhase(std::unique_ptr<cBackupPhase> Phase)
{
    const cBackupPhase *const Added = mPhases.emplace_back(std::move(Phase)).get();
    connect(Added, &cBackupPhase::ProgressChanged, this, [=, this] {
        if (IsRunning(Added))
            emit ProgressChanged();
    });
    connect(Added, &cBackupPhase::Ended, this, [=, this](const QString &Error) {
        if (IsRunning(Added))
            PhaseEnded(Error);
    });
}

int cConfigurationBackups::GetProgress() const
{
    // Shares that make a whole percent together must not be cut to the one below.
    constexpr double ROUNDING_ERROR = 1e-6;

    // With 40 percent done and a phase of 20 percent at its half, the result is 40 + 20 * 0.5 =
    // 50.
    const double OfPhase = mPlan.empty() ? 0 : mPlan.front().mPercent * mPlan.front().mPhase->GetProgress();
    return int(mPercentDone + OfPhase + ROUNDING_ERROR);
}

int cConfigurationBackups::GetAvailableWriteOptions() const
{
    int Options = 0;
    for (const auto &Phase : mPhases)
        Options |= Phase->OptionsOfUnit();
    return Options;
}

// Prepares the job and its temporary folder. The step and the job are set even if the folder
// fails, so a caller that gets false has to call End, which takes them back and needs mJob for the
// title of its message.
bool cConfigurationBackups::Start(eStep Step, const sBackupJob &Job)
{
    mStep = Step;
    mJob = Job;
    mBusy.Set(true);
    emit Changed();
    emit ProgressChanged();
    // Shared with the threads that pack and unpack: the folder is deleted when the last holder
    // lets go, not under the hands of a thread that still works in it.
    mWorkFolder =
        std::make_shared<const QTemporaryDir>(Job.mRestore ? QDir::temp().filePath("systemmanagerrestore-XXXXXX")
                                                           : PlaceForWork(mFile).filePath("systemmanagerwork-XXXXXX"));
    if (!mWorkFolder->isValid() || !QDir(mWorkFolder->path()).mkdir(BACKUP_FOLDER)) {
        ERR_TRACE("Unable to create temporary path for config save");
        return false;
    }
    mJob.mFolder = QDir(mWorkFolder->filePath(BACKUP_FOLDER));
    return true;
}

void cConfigurationBackups::writeConfig(const QString &File, int Options)
{
    if (mStep != eIdle)
        return;
    // Needed before Start, which may place the work folder beside this file.
    mFile = CompleteFileName(File, "cfg");
    // The zones and pairs of now: the current settings, for which the unit is asked first, belong to them.
    const auto &Mixer = mContext.mConfiguration;
    const sStoredConfiguration Configuration{
        .mUnitType = mContext.mUnit.mType,
        .mMixer = sStoredMixerConfiguration{Mixer.GetInputsStereoConfig(), Mixer.GetZonesStereoConfig(),
                                            Mixer.Get().GetNumberOfZones(), Mixer.GetZonesXOverConfig()}};
    // A location elsewhere has no path.
    if (Start(eCopying, {.mOptions = Options, .mConfiguration = Configuration}) && !File.isEmpty())
        StartPhases();
    else
        End(QObject::tr(BACKUP_NOT_SAVED));
}

void cConfigurationBackups::restoreConfig(const QString &File)
{
    if (mStep != eIdle)
        return;
    // The work holds its own reference to the folder, as End may drop mWorkFolder while a hanging
    // thread is still unpacking.
    if (Start(eUnpacking, {.mRestore = true}))
        Run(
            *this, [File, Folder = mWorkFolder] { return UnpackConfiguration(File, Folder->path()); },
            {.mRefusal = NoAnswer(File)}, [this](const auto &Configuration) { Unpacked(Configuration); });
    else
        End(tr("Unable to restore configuration - No space for temporary files"));
}

void cConfigurationBackups::restoreTemplateConfig(int Index)
{
    if (Index >= 0 && Index < mTemplates.size())
        restoreConfig(mTemplateFolder + mTemplates[Index]);
}

void cConfigurationBackups::Unpacked(const sStoredConfiguration &Configuration)
{
    if (!Configuration.mRefusal.isEmpty()) {
        End(Configuration.mRefusal);
        return;
    }
    mJob.mConfiguration = Configuration;
    // The bits serve as a question to the user: audio in a backup of a ZEM_64_VARROW, opened on
    // another model, gives 64 + 1 = 65.
    mJob.mOptions = OptionsFor(Configuration.mUnitType, mContext.mUnit.mType);
    for (const auto &Phase : mPhases)
        mJob.mOptions |= Phase->OptionsOfBackup(mJob.mFolder);
    mStep = eAskingUser;
    // Without a choice there is nothing to ask. Options of 0 run just the phases that have no
    // option of their own.
    if (mJob.mOptions == 0) {
        continueRestoreConfig(0);
        return;
    }
    // The user has to be able to answer. continueRestoreConfig sets it again.
    mBusy.Set(false);
    emit ShowRestoreOptions();
}

void cConfigurationBackups::cancelRestoreConfig()
{
    if (mStep == eAskingUser)
        End({});
}

void cConfigurationBackups::continueRestoreConfig(int Options)
{
    // An answer counts once, and only while the question is open; otherwise the phases could be
    // planned twice.
    if (mStep != eAskingUser)
        return;
    mStep = eCopying;
    mJob.mOptions = Options;
    emit RestoreBegins();
    mBusy.Set(true);
    // Meters would only be in the way.
    mContext.mMeteringRepeater.Switch(false);
    StartPhases();
}

// Divides the progress bar among the phases that will run. Fixed percentages come off first, and
// the rest is split by work, so the total has to be known before the plan is made. In a restore
// with one phase of 10 percent and two of 100 and 300 work, 90 percent remain, and these two get
// 22.5 and 67.5.
void cConfigurationBackups::StartPhases()
{
    constexpr int PACKING_PERCENT = 5;

    std::vector<std::pair<cBackupPhase *, cBackupPhase::sShare>> Chosen;
    int Work = 0;
    double PercentOfWork = mJob.mRestore ? 100 : 100 - PACKING_PERCENT;
    for (const auto &Phase : mPhases) {
        if (Phase->mOptions != 0 && (Phase->mOptions & mJob.mOptions) == 0)
            continue;
        const cBackupPhase::sShare Share = Phase->GetShare(mJob);
        Chosen.emplace_back(Phase.get(), Share);
        Work += Share.mWork;
        PercentOfWork -= Share.mPercent;
    }
    for (const auto &[Phase, Share] : Chosen)
        mPlan.push_back({Phase, Share.mPercent + Share.mWork * PercentOfWork / Work});
    StartNextPhase();
}

void cConfigurationBackups::StartNextPhase()
{
    if (!mPlan.empty()) {
        // A phase may end within Start, which leads through PhaseEnded back to here with a changed
        // plan. So nothing may follow but the return.
        mPlan.front().mPhase->Start(mJob);
        return;
    }
    // Asked when the plan is empty, because others can change an early phase's part while a later
    // one is running. Such a part moves from the complete ones to the failed.
    for (const auto &Phase : mPhases) {
        if (const QString Error = Phase->ChangesByOthers(); !Error.isEmpty()) {
            mErrors += Error;
            mCompleteParts.removeOne(Phase->mPart);
            mFailedParts += Phase->StateOfUnit();
        }
    }
    if (!mErrors.isEmpty()) {
        End(mErrors.join('\n') + StateOfUnit());
    } else if (mJob.mRestore) {
        End({});
        emit Restored();
    } else {
        Pack();
    }
}

void cConfigurationBackups::PhaseEnded(const QString &Error)
{
    // Belongs to mPhases, not to the plan, so it outlives the pop_front below.
    const cBackupPhase &Phase = *mPlan.front().mPhase;
    if (!Error.isEmpty()) {
        // The end of the connection closes all dialogs, and is followed by UnitHasGone.
        if (HasConnectionEnded(mContext.mUnit))
            return;
        // A failed backup is of no use in part, and neither is a restore without a phase that
        // always runs. Here the failed phase is still at the front of the plan, where StateOfUnit
        // finds it; one that is passed over has to leave its state in mFailedParts before it is
        // popped.
        if (!mJob.mRestore || Phase.mOptions == 0) {
            End(Error + StateOfUnit());
            return;
        }
        mErrors += Error;
        mFailedParts += Phase.StateOfUnit();
    } else if (!Phase.mPart.isEmpty()) {
        mCompleteParts += Phase.mPart;
    }
    mPercentDone += mPlan.front().mPercent;
    mPlan.pop_front();
    StartNextPhase();
    emit ProgressChanged();
}

// Needs the plan as it was at the failure, so it is called before End clears it. If A is complete,
// B at the front and C behind it, the text has A under "Complete", then B's own account, then C
// under "Not begun".
QString cConfigurationBackups::StateOfUnit() const
{
    if (!mJob.mRestore)
        return {};
    QStringList States = mFailedParts, NotBegun;
    for (const sPlannedPhase &Planned : mPlan) {
        if (&Planned == &mPlan.front())
            States += Planned.mPhase->StateOfUnit();
        else
            NotBegun += Planned.mPhase->mPart;
    }
    QString Lines;
    if (!mCompleteParts.isEmpty())
        Lines += tr("\nComplete: %1").arg(mCompleteParts.join(", "));
    for (const QString &State : std::as_const(States)) {
        if (!State.isEmpty())
            Lines += '\n' + State;
    }
    if (!NotBegun.isEmpty())
        Lines += tr("\nNot begun: %1").arg(NotBegun.join(", "));
    return Lines;
}

void cConfigurationBackups::Pack()
{
    mStep = ePacking;
    // Copies everything it needs and holds the folder, since the thread may outlive this object.
    const auto Work = [Configuration = mJob.mConfiguration, Folder = mWorkFolder, File = mFile] {
        return PackConfiguration(Folder->path(), Configuration, File);
    };
    // Packing needs no unit, and goes on when that has gone.
    const auto Packed = [This = QPointer(this), &MainView = mContext.mMainView](const QString &Reason) {
        const QString Error = Reason.isEmpty() ? QString() : QObject::tr(BACKUP_NOT_SAVED) + '\n' + Reason;
        if (This)
            This->Packed(Error);
        else if (Error.isEmpty())
            emit MainView.ShowDialog(tr("The backup was complete, and is written."), false, {tr("Backup"), false});
        else
            emit MainView.ShowDialog(Error, false, {tr("Backup failed")});
    };
    // The main view is the owner, not this object: the result still arrives when the connection
    // and its backups are gone, and Packed then shows it by itself.
    Run(mContext.mMainView, Work, NoAnswer(mFile), Packed);
}

void cConfigurationBackups::Packed(const QString &Error)
{
    // End leaves mFile alone, so its name can still be given to the listeners.
    End(Error);
    if (Error.isEmpty())
        emit Written(QFileInfo(mFile).fileName(), QDir::toNativeSeparators(QFileInfo(mFile).path()));
}

void cConfigurationBackups::End(const QString &Error)
{
    // Has to look at the step before it is reset. The meters were switched off when copying began,
    // so a restore that is refused or cancelled earlier leaves them as they are.
    if (mJob.mRestore && mStep == eCopying)
        mContext.mMeteringRepeater.Switch(true);
    mStep = eIdle;
    mPlan.clear();
    mCompleteParts.clear();
    mFailedParts.clear();
    mErrors.clear();
    mPercentDone = 0;
    mWorkFolder.reset();
    mBusy.Set(false);
    emit Changed();
    // Comes last, when the state is idle again. mJob is kept, as Tell takes the title from it.
    if (!Error.isEmpty())
        Tell(Error);
}

// Reports a copy that the lost connection has cut off; PhaseEnded has left the plan and the errors
// untouched for this. Packing is not reported, as it goes on without the unit.
void cConfigurationBackups::UnitHasGone()
{
    if (mStep == eCopying)
        Tell(mJob.mRestore ? (mErrors + QStringList(QObject::tr(BACKUP_NOT_RESTORED))).join('\n') + StateOfUnit()
                           : QObject::tr(BACKUP_NOT_SAVED));
}

// Gives the message to the caller instead of showing it, and is empty when no restore is changing
// the unit.
QString cConfigurationBackups::StopRestoring()
{
    if (!IsChangingUnit())
        return {};
    QString Text = (mErrors + QStringList(QObject::tr(BACKUP_NOT_RESTORED))).join('\n');
    {
        // The restore ends with the text, and before its folder goes: it deletes the unit's presets that have no file
        // there.
        const cPollLock Lock;
        // The text comes first, as it asks the phases. The plan goes before them because it points
        // to them.
        Text += StateOfUnit();
        mPlan.clear();
        mPhases.clear();
    }
    End({});
    return Text;
}

void cConfigurationBackups::Tell(const QString &Error)
{
    emit mContext.mMainView.ShowDialog(Error, false, {mJob.mRestore ? tr("Restore failed") : tr("Backup failed")});
}
