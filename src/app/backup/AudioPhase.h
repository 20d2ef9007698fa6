#pragma once

#include "BackupPhase.h"
#include "ConfigAudioDownloader.h"

#include "app/context/SilenceWatch.h"
#include "zunet/objects/PollLocked.h"

class cAudioPlaybackBackend;
class cPageContext;

/// The unit's audio tracks. A restore that leaves out one of them does not count as complete.
class cAudioPhase : public cBackupPhase {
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
    void Upload();
    void Uploaded();

    cPageContext &mContext;
    cAudioPlaybackBackend &mPlayback;
    std::optional<cPollLocked<cConfigAudioDownloader>> mDownloader;
    /// Runs until the unit has told how much room it has: its tracks must not go for some that don't fit.
    cSilenceWatch mRoomWatch;
    sBackupJob mJob;
    /// How many files the last restore has sent.
    int mFiles = 0;
    /// Those that the unit can't play, or has not taken.
    QStringList mMissingFiles;
};
