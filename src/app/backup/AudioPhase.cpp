#include "AudioPhase.h"

#include "app/services/AudioPlaybackBackend.h"

using namespace nConfigOptionsNameSpace;

namespace {

constexpr char AUDIO_FOLDER[] = "Audio";
constexpr int WORK_OF_A_TRACK = 50;

constexpr char NOT_SAVED[] = "Error while downloading audio from unit...\nConfiguration not saved";
constexpr char NOT_UPLOADED[] = "Error while uploading audio to unit...\nConfiguration not fully restored";
constexpr char NO_SPACE[] = "Not enough space for the audio files...\nConfiguration not fully restored";
constexpr char UNPLAYABLE[] = "This unit can't play some of the audio files...\nConfiguration not fully restored";

/// "00003 - Intro.wav" becomes "Intro.wav", unless there is one: the unit gives it a new number.
void RemoveNumber(QString &Path)
{
    const QLatin1String Separator(" - ");
    const QFileInfo File(Path);
    const int End = File.fileName().indexOf(Separator);
    const QString Renamed = File.dir().filePath(File.fileName().mid(End + Separator.size()));
    if (End > 0 && QFile::rename(Path, Renamed))
        Path = Renamed;
}

} // namespace

cAudioPhase::cAudioPhase(cPageContext &Context, cAudioPlaybackBackend &Playback)
    : cBackupPhase(CONFIG_OPTIONS_AUDIO | CONFIG_OPTIONS_CLEAR_AUDIO_ON_RESTORE, tr("audio files")), mContext(Context),
      mPlayback(Playback)
{
    connect(&mRoomWatch, &QTimer::timeout, this,
            [this] { emit Ended(NOT_UPLOADED + tr("\nThe unit has stopped answering.")); });
    connect(&Playback, &cAudioPlaybackBackend::kBytesFreeChanged, this, [this] {
        if (!mRoomWatch.isActive())
            return;
        mRoomWatch.stop();
        Upload();
    });
    // The user's own uploads may go on until then.
    const auto IsUploading = [this] { return !mDownloader && !mRoomWatch.isActive(); };
    const cUnitUpload &Uploads = Playback.Upload();
    connect(&Uploads, &cUnitUpload::ProgressChanged, this, &cBackupPhase::ProgressChanged);
    connect(&Uploads, &cUnitUpload::Finished, this, [=, this] {
        if (IsUploading())
            Uploaded();
    });
    connect(&Playback, &cAudioPlaybackBackend::UploadFailed, this,
            [=, this](const QStringList &Files, const QString &Reason) {
                if (!IsUploading())
                    return;
                mMissingFiles += Files;
                emit Ended(NOT_UPLOADED + ('\n' + Reason));
            });
}

cAudioPhase::~cAudioPhase()
{
    // Who listens may be going, too.
    blockSignals(true);
    mPlayback.CancelUpload();
}

int cAudioPhase::OptionsOfUnit() const
{
    return mContext.mTracks.mList.isEmpty() ? 0 : CONFIG_OPTIONS_AUDIO;
}

int cAudioPhase::OptionsOfBackup(const QDir &Folder) const
{
    return FilesOf(Folder).isEmpty() ? 0 : CONFIG_OPTIONS_AUDIO;
}

cBackupPhase::sShare cAudioPhase::GetShare(const sBackupJob &Job) const
{
    return {.mWork = WORK_OF_A_TRACK * (Job.mRestore ? FilesOf(Job.mFolder).size() : mContext.mTracks.mList.count())};
}

void cAudioPhase::Start(const sBackupJob &Job)
{
    mJob = Job;
    if (Job.mRestore) {
        const bool Wanted = Job.mOptions & CONFIG_OPTIONS_AUDIO;
        mMissingFiles = Wanted ? QDir(Job.mFolder.filePath(AUDIO_FOLDER)).entryList(QDir::Files) : QStringList();
        mRoomWatch.start();
        mPlayback.RefreshRoom();
    } else if (Job.mOptions & CONFIG_OPTIONS_AUDIO) {
        Download(Job.mFolder);
    } else {
        emit Ended();
    }
}

double cAudioPhase::GetProgress() const
{
    if (mDownloader)
        return (*mDownloader)->Progress();
    const cUnitUpload &Uploads = mPlayback.Upload();
    return std::max(mFiles - Uploads.Files().size() + double(Uploads.Progress()), 0.0) / std::max(mFiles, 1);
}

QString cAudioPhase::StateOfUnit() const
{
    QStringList Names;
    for (const QString &File : mMissingFiles + mPlayback.Upload().Files())
        Names += QFileInfo(File).fileName();
    return Names.isEmpty() ? QString() : tr("Audio files that the unit has not got: %1").arg(NamesText(Names));
}

QStringList cAudioPhase::FilesOf(const QDir &Backup) const
{
    QStringList Paths;
    for (const QFileInfo &File :
         QDir(Backup.filePath(AUDIO_FOLDER)).entryInfoList(mPlayback.filePatterns(), QDir::Files))
        Paths.append(File.filePath());
    return Paths;
}

void cAudioPhase::Download(const QDir &Backup)
{
    std::vector<UWORD> Tracks;
    for (const sTrackChoice &Track : mContext.mTracks.All())
        Tracks.push_back(UWORD(Track.mUniqueIndex));
    Backup.mkdir(AUDIO_FOLDER);

    const cPollLock Lock;
    mDownloader.emplace(mContext.mCommands, mContext.Path(nPlayback::OBJECT.mName), Backup.filePath(AUDIO_FOLDER),
                        Tracks);
    const auto Completed = [this](const QString &Error) {
        mDownloader.reset();
        emit Ended(Error.isEmpty() ? "" : NOT_SAVED + ('\n' + Error));
    };
    connect(&**mDownloader, &cConfigAudioDownloader::progressChanged, this, &cBackupPhase::ProgressChanged);
    connect(&**mDownloader, &cConfigAudioDownloader::completed, this, Completed, Qt::QueuedConnection);
}

void cAudioPhase::Upload()
{
    const bool Wanted = mJob.mOptions & CONFIG_OPTIONS_AUDIO;
    const bool Replace = mJob.mOptions & CONFIG_OPTIONS_CLEAR_AUDIO_ON_RESTORE;
    QStringList Files = Wanted ? FilesOf(mJob.mFolder) : QStringList();
    mFiles = Files.size();
    for (const QString &File : std::as_const(Files))
        mMissingFiles.removeOne(QFileInfo(File).fileName());
    if (!Replace)
        std::ranges::for_each(Files, RemoveNumber);

    if (Replace ? mPlayback.ReplaceAllTracks(Files) : mPlayback.AddTracks(Files)) {
        if (!mPlayback.uploadingFiles())
            Uploaded();
    } else {
        mMissingFiles += Files;
        emit Ended(NO_SPACE + ('\n' + mPlayback.NoRoomText(Files, Replace)));
    }
}

void cAudioPhase::Uploaded()
{
    // The unit lists a track before it says that it has it.
    if (const int Tracks = mContext.mTracks.mList.count(); Tracks < mFiles)
        emit Ended(
            NOT_UPLOADED +
            tr("\nThe unit has only %1 of %2. It keeps one of those with the same number.").arg(Tracks).arg(mFiles));
    else
        emit Ended(mMissingFiles.isEmpty() ? "" : UNPLAYABLE);
}
