#pragma once

#include "ConfigurationFile.h"

#include "app/context/MainView.h"
#include "model/scenes/ScenesArchiverRestorer.h"
#include "zunet/objects/PollLocked.h"

#include <QTemporaryDir>
#include <QTimer>

class cMeteringRepeaterBase;
class cSystemManagerMixerConfigurationDiscovery;
struct sConnectedUnit;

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

/// Writes backups of the connected unit's configuration and restores them, one at a time. Whatever goes wrong is said
/// in a dialog; deleting it ends what is under way.
class cConfigurationBackups : public QObject {
    Q_OBJECT

public:
    cConfigurationBackups(const sConnectedUnit &Unit, cMainView &MainView,
                          cSystemManagerMixerConfigurationDiscovery &MixerConfiguration,
                          cMeteringRepeaterBase &MeteringRepeater);

    bool IsWriting() const { return mStep == eWriting; }
    bool IsRestoring() const { return mStep > eWriting; }
    int GetProgress() const;
    /// The eConfigOptions of the backup that is being restored.
    int GetOptions() const { return mOptions; }
    /// Backups that come with the program, for units of this type.
    const QStringList &GetTemplates() const { return mTemplates; }

    void writeConfig(QString File);

    /// Restores at once, or waits for the next two.
    void restoreConfig(const QString &File);
    void continueRestoreConfig(int Options);
    void cancelRestoreConfig();
    void restoreTemplateConfig(int Index);

signals:
    /// Writing or restoring has begun or ended.
    void Changed();
    void ProgressChanged();
    void ShowRestoreOptions();
    void Restored();

private:
    enum eStep { eIdle, eWriting, eUnpacking, eAskingUser, eChangingZones, eSendingScenes };

    bool Start(eStep Step, const char *WorkFolderName);
    /// Does the work in a thread of its own. Then is a member function that gets the result.
    template <class tWork, class tThen>
    void Run(tWork Work, tThen Then);

    // Both ways.
    void CopyScenes();
    void CheckScenes();
    // Writing.
    void PackScenes();
    void Written(bool Complete);
    // Restoring.
    void Unpacked(const sStoredConfiguration &Configuration);
    void ScenesRestored(bool Complete);

    void End(const QString &Error);

    const sConnectedUnit &mUnit;
    cMainView &mMainView;
    cSystemManagerMixerConfigurationDiscovery &mMixerConfiguration;
    cMeteringRepeaterBase &mMeteringRepeater;
    const QString mTemplateFolder;
    const QStringList mTemplates;

    cBusyHolder mBusy{mMainView};
    eStep mStep = eIdle;
    int mOptions = 0;
    QString mFile;
    /// Shared with work that is still under way when everything else has ended.
    std::shared_ptr<const QTemporaryDir> mWorkFolder;
    sStoredConfiguration mConfiguration;
    std::unique_ptr<cPollLocked<cScenesArchiverRestorer>> mScenes;
    QTimer mScenesTimer;
};
