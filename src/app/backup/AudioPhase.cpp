/*
 * Saves the unit's audio tracks into a backup's folder, or sends those of a backup to the unit.
 * Saving hands the track numbers to a downloader and waits until it completes. Restoring is a
 * chain of steps driven by signals: ask for the free room, check it in Begin, then let RestoreNext
 * send one file or delete one old track until neither is left. mStep decides which signals count
 * at the moment, and the silence timer runs while an answer about the room is due. Success and
 * failure both leave through Ended.
 */
#include "AudioPhase.h"

#include "app/services/AudioPlaybackBackend.h"

using namespace nConfigOptionsNameSpace;

namespace {

constexpr char AUDIO_FOLDER[] = "Audio";
constexpr int WORK_OF_A_TRACK = 50;

constexpr char NOT_SAVED[] =
    QT_TRANSLATE_NOOP("cAudioPhase", "Error while downloading audio from unit...\nConfiguration not saved");
constexpr char NOT_UPLOADED[] =
    QT_TRANSLATE_NOOP("cAudioPhase", "Error while uploading audio to unit...\nConfiguration not fully restored");
constexpr char NO_SPACE[] =
    QT_TRANSLATE_NOOP("cAudioPhase", "Not enough space for the audio files...\nConfiguration not fully restored");
constexpr char UNPLAYABLE[] = QT_TRANSLATE_NOOP(
    "cAudioPhase", "This unit can't play some of the audio files...\nConfiguration not fully restored");

/// "00003 - Intro.wav" becomes "Intro.wav", unless there is one: the unit gives it a new number.
void RemoveNumber(QString &Path)
{
    const QLatin1String Separator(" - ");
    const QFileInfo File(Path);
    // In "00003 - Intro.wav" the separator is at 5, so the new name starts at 5 + 3 = 8. Without a
    // separator End is -1 and nothing is renamed. QFile::rename does not overwrite: if "Intro.wav"
    // exists, it fails and Path keeps the number.
    const int End = File.fileName().indexOf(Separator);
    const QString Renamed = File.dir().filePath(File.fileName().mid(End + Separator.size()));
    if (End > 0 && QFile::rename(Path, Renamed))
        Path = Renamed;
}

/// Of a track in a backup.
int NumberOf(const QString &Path)
{
    // toInt gives 0 when these characters are not a number.
    return QFileInfo(Path).fileName().leftRef(nPlayback::NUMBER_DIGITS).toInt();
}

} // namespace

cAudioPhase::cAudioPhase(cPageContext &Context, cAudioPlaybackBackend &Playback)
    : cBackupPhase(CONFIG_OPTIONS_AUDIO | CONFIG_OPTIONS_CLEAR_AUDIO_ON_RESTORE, tr("audio files")), mContext(Context),
      mPlayback(Playback)
{
    connect(&mSilence, &QTimer::timeout, this,
            [this] { End(tr(NOT_UPLOADED) + tr("\nThe unit has stopped answering.")); });
    connect(&Playback, &cAudioPlaybackBackend::kBytesFreeChanged, this, [this] {
        mKnowsRoom = true;
        UnitTold();
    });
    connect(&Context.mTracks, &cTrackNameBackend::Changed, this, &cAudioPhase::UnitTold);

    const cUnitUpload &Uploads = Playback.Upload();
    connect(&Uploads, &cUnitUpload::ProgressChanged, this, &cBackupPhase::ProgressChanged);
    // The connection lasts as long as the phase, so a Finished that comes in another step must not
    // set off the next file.
    connect(&Uploads, &cUnitUpload::Finished, this, [this] {
        if (mStep == eSending)
            RestoreNext();
    });
    connect(&Playback, &cAudioPlaybackBackend::UploadFailed, this,
            [this](const QStringList &Files, const QString &Reason) {
                if (mStep != eSending)
                    return;
                mMissingFiles += Files;
                End(tr(NOT_UPLOADED) + ('\n' + Reason));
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
    // A track weighs as much as 50 scenes: four of them make 200 of work.
    return {.mWork = WORK_OF_A_TRACK * (Job.mRestore ? FilesOf(Job.mFolder).size() : mContext.mTracks.mList.count())};
}

void cAudioPhase::Start(const sBackupJob &Job)
{
    if (Job.mRestore) {
        const bool Wanted = Job.mOptions & CONFIG_OPTIONS_AUDIO;
        mReplace = Job.mOptions & CONFIG_OPTIONS_CLEAR_AUDIO_ON_RESTORE;
        mWaitingFiles = Wanted ? FilesOf(Job.mFolder) : QStringList();
        // Begins with the names of all files in the folder. The loop takes out the playable ones,
        // and what is left keeps the restore from counting as complete.
        mMissingFiles = Wanted ? QDir(Job.mFolder.filePath(AUDIO_FOLDER)).entryList(QDir::Files) : QStringList();
        for (const QString &File : std::as_const(mWaitingFiles))
            mMissingFiles.removeOne(QFileInfo(File).fileName());
        mFiles = mWaitingFiles.size();
        // Must come before the question: AwaitRoom forgets what was known, and so would drop an
        // answer that came during RefreshRoom.
        AwaitRoom(eAskingForRoom);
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
    // With 4 files, of which 2 wait and 1 is half sent, 2.5 are left, and the progress is 1.5 / 4
    // = 0.375. The limits below prevent a negative result, and a division by 0 when there are only
    // old tracks to delete.
    const double Left = mWaitingFiles.size() + Uploads.Files().size() - double(Uploads.Progress());
    return std::max(mFiles - Left, 0.0) / std::max(mFiles, 1);
}

QString cAudioPhase::StateOfUnit() const
{
    QStringList Names;
    for (const QString &File : mMissingFiles + mPlayback.Upload().Files() + mWaitingFiles)
        Names += QFileInfo(File).fileName();
    return Names.isEmpty() ? QString() : tr("Audio files that are not restored: %1").arg(NamesText(Names));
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

    // Held until both signals are connected, as the downloader starts to work with its first tick
    // and signals from the syscall thread.
    const cPollLock Lock;
    mDownloader.emplace(mContext.mCommands, mContext.Path(nPlayback::OBJECT.mName), Backup.filePath(AUDIO_FOLDER),
                        Tracks);
    const auto Completed = [this](const QString &Error) {
        mDownloader.reset();
        emit Ended(Error.isEmpty() ? "" : tr(NOT_SAVED) + ('\n' + Error));
    };
    connect(&**mDownloader, &cConfigAudioDownloader::progressChanged, this, &cBackupPhase::ProgressChanged);
    // Queued, because Completed deletes the downloader, which must not happen inside its own
    // signal.
    connect(&**mDownloader, &cConfigAudioDownloader::completed, this, Completed, Qt::QueuedConnection);
}

void cAudioPhase::AwaitRoom(eStep Step)
{
    mStep = Step;
    mKnowsRoom = false;
    mSilence.start();
}

// Called for news of the room and of the track list, which may come in either order. After a
// deletion both are needed: the track must be off the list and the room told anew, or the next
// file would be judged by the old room. While the timer runs in eDeleting, mOldTracks is not
// empty, so front() is valid.
void cAudioPhase::UnitTold()
{
    if (!mKnowsRoom || !mSilence.isActive())
        return;
    if (mStep == eAskingForRoom) {
        Begin();
    } else if (!mContext.mTracks.has(mOldTracks.front())) {
        mOldTracks.pop_front();
        RestoreNext();
    }
}

void cAudioPhase::Begin()
{
    mOldTracks.clear();
    // Checked before anything is deleted, so that a backup that does not fit costs the unit no
    // track.
    if (const QString NoRoom = mPlayback.NoRoomForBackup(mWaitingFiles, mReplace); !NoRoom.isEmpty()) {
        End(tr(NO_SPACE) + ('\n' + NoRoom) + tr("\nIt keeps the audio files that it has."));
        return;
    }
    if (mReplace) {
        mPlayback.CancelUpload();
        for (const sTrackChoice &Track : mContext.mTracks.All())
            mOldTracks.push_back(Track.mUniqueIndex);
        // With tracks 1, 2 and 3 on the unit and a file for number 2, the order becomes 1, 3, 2.
        std::stable_partition(mOldTracks.begin(), mOldTracks.end(), [this](int Track) {
            return std::ranges::find(mWaitingFiles, Track, NumberOf) == mWaitingFiles.end();
        });
    } else {
        std::ranges::for_each(mWaitingFiles, RemoveNumber);
    }
    RestoreNext();
}

void cAudioPhase::RestoreNext()
{
    mSilence.stop();
    mStep = eSending;
    const auto Send = [this](const QString &File) {
        return mReplace ? mPlayback.RestoreTrack(File) : mPlayback.AddTracks({File});
    };
    if (!mWaitingFiles.isEmpty()) {
        // Taken off the list before it is sent, so that a file in the upload is not counted or
        // named twice. A refused one goes back to the front and is tried again after the next
        // deletion.
        const QString File = mWaitingFiles.takeFirst();
        if (Send(File)) {
            // This number now belongs to the restored track, which must not be deleted with the
            // old ones.
            std::erase(mOldTracks, NumberOf(File));
            return;
        }
        mWaitingFiles.prepend(File);
    }
    // Tracks that have left the list in the meantime need no deletion.
    while (!mOldTracks.empty() && !mContext.mTracks.has(mOldTracks.front()))
        mOldTracks.pop_front();
    if (!mOldTracks.empty()) {
        AwaitRoom(eDeleting);
        mPlayback.deleteTrack(mOldTracks.front());
    } else if (!mWaitingFiles.isEmpty()) {
        End(tr(NO_SPACE) + ('\n' + mPlayback.NoRoomForBackup(mWaitingFiles, false)));
    } else if (const int Tracks = mContext.mTracks.mList.count(); Tracks < mFiles) {
        End(tr(NOT_UPLOADED) +
            tr("\nThe unit has only %1 of %2. It keeps one of those with the same number.").arg(Tracks).arg(mFiles));
    } else {
        End(mMissingFiles.isEmpty() ? "" : tr(UNPLAYABLE));
    }
}

// Leaves the lists of files alone, because StateOfUnit is asked for them after Ended. The step is
// reset first, since Ended can start the next phase at once.
void cAudioPhase::End(const QString &Error)
{
    mSilence.stop();
    mStep = eIdle;
    emit Ended(Error);
}
