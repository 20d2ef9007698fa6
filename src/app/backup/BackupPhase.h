#pragma once

#include "ConfigurationFile.h"

#include <QDir>
#include <QObject>

/// What pages know of the parts of a backup, as bits.
namespace nConfigOptionsNameSpace {
Q_NAMESPACE

enum eConfigOptions {
    CONFIG_OPTIONS_AUDIO = 1,
    CONFIG_OPTIONS_USERS = 2,
    CONFIG_OPTIONS_CUSTOM_CONTROLLER = 4,
    /// The unit's own audio goes.
    CONFIG_OPTIONS_CLEAR_AUDIO_ON_RESTORE = 8,
    /// The backup is one of another model, namely of this one.
    CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM16 = 16,
    CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM32 = 32,
    CONFIG_OPTIONS_DIFFERENT_UNIT_TYPE_ZEM64 = 64
};
Q_ENUM_NS(eConfigOptions)

} // namespace nConfigOptionsNameSpace

inline constexpr char BACKUP_NOT_SAVED[] =
    QT_TRANSLATE_NOOP("QObject", "Error while saving configuration...\nConfiguration not saved");
inline constexpr char BACKUP_NOT_RESTORED[] =
    QT_TRANSLATE_NOOP("QObject", "Error while restoring configuration...\nConfiguration not fully restored");

/// The writing or restoring that is under way.
struct sBackupJob {
    bool mRestore = false;
    /// The eConfigOptions that the user has chosen.
    int mOptions = 0;
    /// What the backup holds, or will hold.
    QDir mFolder = {};
    /// Of the backup that is restored.
    sStoredConfiguration mConfiguration = {};
};

/// Carries one part of a configuration between the unit and a backup's folder. The phases run one after the other.
/// One that fails ends the job, unless it restores what the user has ticked: the others do without it. A phase lives as
/// long as the connection; deleting it ends its work.
class cBackupPhase : public QObject {
    Q_OBJECT

public:
    /// A phase's part of the progress bar: a fixed percentage, or work, which shares the rest. A scene is 1 of work.
    struct sShare {
        int mWork = 0;
        int mPercent = 0;
    };

    /// The eConfigOptions with which the user asks for the phase, none for one that always runs, and what he calls its
    /// part.
    explicit cBackupPhase(int Options = 0, const QString &Part = {}) : mOptions(Options), mPart(Part) { }

    /// The options to offer: for what the unit has to save, and for what a backup holds.
    virtual int OptionsOfUnit() const { return 0; }
    virtual int OptionsOfBackup(const QDir & /*Folder*/) const { return 0; }

    /// Asked once, before the first phase starts.
    virtual sShare GetShare(const sBackupJob &) const { return {}; }
    /// Ends in Ended, at once or later; also when the unit falls silent.
    virtual void Start(const sBackupJob &Job) = 0;
    /// From 0 to 1.
    virtual double GetProgress() const { return 0; }
    /// Of a restore that has failed in this phase, or is cut off: what of it is on the unit and what is not, for the
    /// user.
    virtual QString StateOfUnit() const { return mPart.isEmpty() ? QString() : tr("Not complete: %1").arg(mPart); }

    /// When a restore is through: what somebody else has changed meanwhile of this phase's part, for the user. Else
    /// empty.
    virtual QString ChangesByOthers() const { return {}; }

    const int mOptions;
    const QString mPart;

signals:
    /// Both are heard only while the phase runs, so they can be tied to a backend's signals for good.
    void ProgressChanged();
    /// What the user is to read of a failure; empty for success.
    void Ended(const QString &Error = {});
};
