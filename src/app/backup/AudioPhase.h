#pragma once

#include "BackupPhase.h"
#include "ConfigAudioDownloader.h"

#include "app/context/SilenceWatch.h"
#include "zunet/objects/PollLocked.h"

class cAudioPlaybackBackend;
class cPageContext;

/// The unit's audio tracks. A restore that leaves out one of them does not count as complete.
class cAudioPhase : public cBackupPhase {
    Q_OBJECT

public:
    cAudioPhase(cPageContext &Context, cAudioPlaybackBackend &Playback);
    ~cAudioPhase() override;

    int OptionsOfUnit() const override;
    int OptionsOfBackup(const QDir &Folder) const override;
    sShare GetShare(const sBackupJob &Job) const override;
    void Start(const sBackupJob &Job) override;
    double GetProgress() const override;
    QString StateOfUnit() const override;

private:
    /// Those that this unit can play.
    QStringList FilesOf(const QDir &Backup) const;
    void Download(const QDir &Backup);

    enum eStep { eIdle, eAskingForRoom, eSending, eDeleting };
    void AwaitRoom(eStep Step);
    void UnitTold();
    void Begin();
    /// A track of the unit goes only when its room is needed, or when all files have come: whatever cuts the restore
    /// off, as many as possible can be played.
    void RestoreNext();
    void End(const QString &Error);

    cPageContext &mContext;
    cAudioPlaybackBackend &mPlayback;
    std::optional<cPollLocked<cConfigAudioDownloader>> mDownloader;

    /// Of a restore.
    eStep mStep = eIdle;
    /// Runs until the unit has told how much room it has.
    cSilenceWatch mSilence;
    bool mKnowsRoom = false;
    bool mReplace = false;
    int mFiles = 0;
    QStringList mWaitingFiles;
    /// Those that the unit can't play, or has not taken.
    QStringList mMissingFiles;
    /// The numbers of the unit's own that have to go, in this order: first those that no file replaces.
    std::deque<int> mOldTracks;
};
