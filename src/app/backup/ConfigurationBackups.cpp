#include "ConfigurationBackups.h"

#include "app/context/ConnectedUnit.h"
#include "app/context/MainView.h"
#include "app/context/SystemManagerMixerConfigurationDiscovery.h"
#include "base/FileLocations.h"
#include "base/Trace.h"
#include "model/mixer/MeteringRepeaterBase.h"

#include <QFutureWatcher>
#include <QtConcurrent>

using namespace nConfigOptionsNameSpace;
using namespace nZemUnitType;

namespace {

constexpr int CHECK_SCENES_MILLISECONDS = 100;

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

} // namespace

cConfigurationBackups::cConfigurationBackups(const sConnectedUnit &Unit, cMainView &MainView,
                                             cSystemManagerMixerConfigurationDiscovery &MixerConfiguration,
                                             cMeteringRepeaterBase &MeteringRepeater)
    : mUnit(Unit), mMainView(MainView), mMixerConfiguration(MixerConfiguration), mMeteringRepeater(MeteringRepeater),
      mTemplateFolder(cFileLocations::TemplateShowPath(Unit.mType)),
      mTemplates(QDir(mTemplateFolder).entryList({"*.cfg"}, QDir::Files))
{
    mScenesTimer.setInterval(CHECK_SCENES_MILLISECONDS);
    connect(&mScenesTimer, &QTimer::timeout, this, &cConfigurationBackups::CheckScenes);
    connect(&MixerConfiguration, &cSystemManagerMixerConfigurationDiscovery::ZonesTold, this, [this] {
        if (mStep == eChangingZones)
            CopyScenes();
    });
}

int cConfigurationBackups::GetProgress() const
{
    constexpr int PACKING_PERCENT = 5;

    const int OfScenes = IsWriting() ? 100 - PACKING_PERCENT : 100;
    if (!mScenes)
        return IsWriting() ? OfScenes : 0;
    const UWORD SceneNumber = (*mScenes)->GetSceneNumber();
    if (SceneNumber <= NUMBER_OF_SCENES)
        return SceneNumber * OfScenes / NUMBER_OF_SCENES;
    // The current settings come first from the unit, and go last to it.
    return IsWriting() ? 0 : OfScenes;
}

bool cConfigurationBackups::Start(eStep Step, const char *WorkFolderName)
{
    mStep = Step;
    mOptions = 0;
    mBusy.Set(true);
    emit Changed();
    emit ProgressChanged();
    mWorkFolder = std::make_shared<const QTemporaryDir>(QDir::tempPath() + '/' + WorkFolderName + "-XXXXXX");
    if (mWorkFolder->isValid() && QDir(mWorkFolder->path()).mkdir(BACKUP_FOLDER))
        return true;
    ERR_TRACE("Unable to create temporary path for config save");
    return false;
}

template <class tWork, class tThen>
void cConfigurationBackups::Run(tWork Work, tThen Then)
{
    auto *Watcher = new QFutureWatcher<std::invoke_result_t<tWork>>(this);
    connect(Watcher, &QFutureWatcherBase::finished, this, [=, this] {
        Watcher->deleteLater();
        std::invoke(Then, this, Watcher->result());
    });
    Watcher->setFuture(QtConcurrent::run(Work));
}

void cConfigurationBackups::writeConfig(QString File)
{
    if (mStep != eIdle)
        return;
    // A location elsewhere has no path.
    const bool IsLocal = !File.isEmpty();
    if (!File.endsWith(".cfg"))
        File += ".cfg";
    mFile = File;
    if (Start(eWriting, "systemmanagerwork") && IsLocal)
        CopyScenes();
    else
        Written(false);
}

void cConfigurationBackups::PackScenes()
{
    const sStoredConfiguration Configuration{
        .mUnitType = mUnit.mType,
        .mMixer = sStoredMixerConfiguration{
            mMixerConfiguration.GetInputsStereoConfig(), mMixerConfiguration.GetZonesStereoConfig(),
            mMixerConfiguration.Get().GetNumberOfZones(), mMixerConfiguration.GetZonesXOverConfig()}};
    Run([Configuration, Folder = mWorkFolder,
         File = mFile] { return PackConfiguration(Folder->path(), Configuration, File); },
        &cConfigurationBackups::Written);
}

void cConfigurationBackups::Written(bool Complete)
{
    End(Complete ? "" : "Error while saving configuration...\nConfiguration not saved");
}

void cConfigurationBackups::restoreConfig(const QString &File)
{
    if (mStep != eIdle)
        return;
    if (Start(eUnpacking, "systemmanagerrestore"))
        Run([File, Folder = mWorkFolder] { return UnpackConfiguration(File, Folder->path()); },
            &cConfigurationBackups::Unpacked);
    else
        End("Unable to restore configuration - No space for temporary files");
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
    mConfiguration = Configuration;
    mOptions = OptionsFor(Configuration.mUnitType, mUnit.mType);
    mStep = eAskingUser;
    if (mOptions == 0) {
        continueRestoreConfig(0);
        return;
    }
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
    if (mStep != eAskingUser)
        return;
    mOptions = Options;
    mBusy.Set(true);
    // Meters would only be in the way.
    mMeteringRepeater.CreateAssignments(mUnit.ConnectedUnitPath(nMeteringSources::OBJECT.mName), true, true);

    mStep = eChangingZones;
    if (auto Mixer = mConfiguration.mMixer) {
        mMixerConfiguration.SetInputsStereoConfig(Mixer->mInputPairs);
        mMixerConfiguration.SanitizeZonesConfig(Mixer->mNumberOfZones, Mixer->mZonePairs, Mixer->mXOverWays);
        // The scenes follow when the unit has other zones.
        if (mMixerConfiguration.SetZonesConfig(Mixer->mNumberOfZones, Mixer->mZonePairs, Mixer->mXOverWays, true))
            return;
    }
    CopyScenes();
}

void cConfigurationBackups::CopyScenes()
{
    if (IsRestoring())
        mStep = eSendingScenes;
    mScenes = std::make_unique<cPollLocked<cScenesArchiverRestorer>>(
        "SM Scenes Archiver", mUnit.ConnectedUnitPath(nScenes::OBJECT.mName), mWorkFolder->filePath(BACKUP_FOLDER),
        IsRestoring());
    mScenesTimer.start();
}

void cConfigurationBackups::CheckScenes()
{
    emit ProgressChanged();
    if ((*mScenes)->IsBusy())
        return;
    const bool Complete = !(*mScenes)->HasFailed();
    mScenesTimer.stop();
    mScenes.reset();
    if (IsRestoring())
        ScenesRestored(Complete);
    else if (Complete)
        PackScenes();
    else
        Written(false);
}

void cConfigurationBackups::ScenesRestored(bool Complete)
{
    End(Complete ? "" : "Error while restoring configuration...\nConfiguration not fully restored");
    if (Complete)
        emit Restored();
}

void cConfigurationBackups::End(const QString &Error)
{
    if (mStep >= eChangingZones)
        mMeteringRepeater.CreateAssignments(mUnit.ConnectedUnitPath(nMeteringSources::OBJECT.mName), false, true);
    mStep = eIdle;
    mWorkFolder.reset();
    mBusy.Set(false);
    emit Changed();
    if (!Error.isEmpty())
        emit mMainView.ShowDialog(Error, false);
}
