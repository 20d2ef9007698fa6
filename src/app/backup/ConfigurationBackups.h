#pragma once

#include "BackupPhase.h"

#include "app/context/MainView.h"

#include <QTemporaryDir>

#include <deque>

class cPageContext;

/// Writes backups of the connected unit's configuration and restores them, one at a time. Whatever goes wrong is said
/// in a dialog; deleting it ends what is under way.
class cConfigurationBackups : public QObject {
    Q_OBJECT

public:
    /// The first phases are those of zones and scenes; others are added.
    explicit cConfigurationBackups(cPageContext &Context);

    /// The phase runs after those that are there.
    void AddPhase(std::unique_ptr<cBackupPhase> Phase);

    bool IsWriting() const { return mStep != eIdle && !mJob.mRestore; }
    bool IsRestoring() const { return mStep != eIdle && mJob.mRestore; }
    /// Before it changes the unit, a restore can end without a trace.
    bool IsChangingUnit() const { return mStep == eCopying && mJob.mRestore; }
    int GetProgress() const;
    /// The eConfigOptions that the user has chosen; while a restore asks for them, those that its backup offers.
    int GetOptions() const { return mJob.mOptions; }
    /// The options that a backup of the unit can have.
    int GetAvailableWriteOptions() const;
    /// Backups that come with the program, for units of this type.
    const QStringList &GetTemplates() const { return mTemplates; }

    void writeConfig(const QString &File, int Options);

    /// Restores at once, or waits for the next two.
    void restoreConfig(const QString &File);
    void continueRestoreConfig(int Options);
    void cancelRestoreConfig();
    void restoreTemplateConfig(int Index);

    /// Call it before the end of the connection deletes this: says what becomes of the backup or restore that is under
    /// way.
    void UnitHasGone();
    /// Call it only when the program is about to end: returns what UnitHasGone would say of a restore, or nothing.
    QString StopRestoring();

signals:
    /// Writing or restoring has begun or ended.
    void Changed();
    void ProgressChanged();
    void ShowRestoreOptions();
    /// From now on the unit is changed.
    void RestoreBegins();
    void Restored();
    void Written(const QString &FileName, const QString &Folder);

private:
    enum eStep { eIdle, eUnpacking, eAskingUser, eCopying, ePacking };

    struct sPlannedPhase {
        cBackupPhase *mPhase;
        double mPercent;
    };

    bool Start(eStep Step, const sBackupJob &Job);
    void Unpacked(const sStoredConfiguration &Configuration);
    void StartPhases();
    void StartNextPhase();
    bool IsRunning(const cBackupPhase *Phase) const { return !mPlan.empty() && mPlan.front().mPhase == Phase; }
    void PhaseEnded(const QString &Error);
    /// Of a restore that ends too early: what the unit has of the backup, as lines behind the message.
    QString StateOfUnit() const;
    void Pack();
    void Packed(const QString &Error);
    void End(const QString &Error);
    void Tell(const QString &Error);

    cPageContext &mContext;
    const QString mTemplateFolder;
    const QStringList mTemplates;

    cBusyHolder mBusy;
    eStep mStep = eIdle;
    sBackupJob mJob;
    QString mFile;
    /// Shared with work that is still under way when everything else has ended.
    std::shared_ptr<const QTemporaryDir> mWorkFolder;

    std::vector<std::unique_ptr<cBackupPhase>> mPhases;
    /// The phase that runs and those that follow it, and what the others have brought.
    std::deque<sPlannedPhase> mPlan;
    double mPercentDone = 0;
    QStringList mCompleteParts;
    /// Of a restore, which goes on without a part that the user has ticked: why, and what the unit has of it.
    QStringList mErrors;
    QStringList mFailedParts;
};
