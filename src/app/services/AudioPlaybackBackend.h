#pragma once

#include "PlayingTrack.h"

#include "app/context/PageContext.h"
#include "app/hub/UnitUpload.h"

#include <QUrl>

/// The unit's audio tracks: uploads, deletes and starts them, and shows what is playing and how much room is left.
class cAudioPlaybackBackend : public cQObjectCppOwned {
    Q_OBJECT
    /// Announced with every change of the list, so that what a binding has asked of it is asked again.
    Q_PROPERTY(QObject *trackNameBackend READ trackNameBackend NOTIFY trackNamesChanged)
    Q_PROPERTY(QObject *trackList READ trackList CONSTANT)
    Q_PROPERTY(QStringList trackListStrings READ trackListStrings NOTIFY trackListStringsChanged)
    Q_PROPERTY(QStringList trackListStringsWithID READ trackListStringsWithID NOTIFY trackListStringsChanged)
    Q_PROPERTY(int kBytesUsed READ kBytesUsed NOTIFY kBytesUsedChanged)
    Q_PROPERTY(int kBytesFree READ kBytesFree NOTIFY kBytesFreeChanged)
    Q_PROPERTY(bool connectedToRemote READ connectedToRemote CONSTANT)
    Q_PROPERTY(bool supportsFLAC READ supportsFLAC CONSTANT)
    /// Like "*.wav", for what this unit can play.
    Q_PROPERTY(QStringList filePatterns READ filePatterns CONSTANT)

    Q_PROPERTY(bool uploadingFiles READ uploadingFiles NOTIFY filesRemainingChanged)
    Q_PROPERTY(QString uploadingFileName READ uploadingFileName NOTIFY filesRemainingChanged)
    Q_PROPERTY(float fileProgress READ fileProgress NOTIFY fileProgressChanged)
    /// The files behind the present one, up to 255.
    Q_PROPERTY(int filesRemaining READ filesRemaining NOTIFY filesRemainingChanged)

    Q_PROPERTY(bool supportsSplitMono READ supportsSplitMono CONSTANT)
    Q_PROPERTY(bool splitMono READ splitMono WRITE setSplitMono NOTIFY splitMonoChanged)
    /// All slots, idle ones too.
    Q_PROPERTY(QObject *currentlyPlaying READ currentlyPlaying CONSTANT)
    Q_PROPERTY(int currentlyPlayingCount READ currentlyPlayingCount NOTIFY currentlyPlayingCountChanged)
    Q_PROPERTY(bool currentlyPlayingMaximum READ currentlyPlayingMaximum NOTIFY currentlyPlayingCountChanged)

public:
    explicit cAudioPlaybackBackend(cPageContext &Context);

    QObject *trackNameBackend() const { return &mContext.mTracks; }
    QObject *trackList() const { return &mContext.mTracks.mList; }
    QStringList trackListStrings() const;
    QStringList trackListStringsWithID() const;
    Q_INVOKABLE int positionForUniqueIndex(int UniqueIndex) const { return mContext.mTracks.PositionOf(UniqueIndex); }
    int kBytesUsed() const { return mDiskUsage.mUsed; }
    int kBytesFree() const { return mDiskUsage.mAvailable; }
    bool connectedToRemote() const { return true; }
    bool supportsFLAC() const { return mContext.mUnit.mType == nZemUnitType::ZEM_64_VARROW; }
    QStringList filePatterns() const;

    Q_INVOKABLE void uploadFiles(const QList<QUrl> &Urls);
    /// Uploads tracks behind the files that wait. False, and nothing is sent, when they don't fit.
    bool AddTracks(const QStringList &Files);
    /// The same for a track of a backup, whose name carries its number. It takes the place of the one with that number
    /// when it has arrived.
    bool RestoreTrack(const QString &File);
    /// Before a restore: why the files of a backup fit neither beside the tracks nor, if they replace them, in their
    /// place. For the user; empty when they fit.
    QString NoRoomForBackup(const QStringList &Files, bool Replace) const;
    const cUnitUpload &Upload() const { return mUpload; }
    void CancelUpload() { mUpload.Cancel(); }
    /// Before it is deleted with the connection: says which of the user's files have not arrived.
    void UnitHasGone();
    /// Others write to the unit's disk, too. kBytesFreeChanged follows.
    void RefreshRoom() { mMirror.Refresh(nPlayback::DISK_USAGE); }
    bool uploadingFiles() const { return mUpload.IsUploading(); }
    QString uploadingFileName() const { return QFileInfo(mUpload.Files().value(0)).fileName(); }
    float fileProgress() const { return mUpload.Progress(); }
    int filesRemaining() const { return std::min(mUpload.FilesRemaining(), 255); }

    Q_INVOKABLE void deleteTrack(int TrackNumber);
    /// Also ends the uploads.
    Q_INVOKABLE void deleteAllTracks();

    bool supportsSplitMono() const { return mSlots.count() > 1; }
    bool splitMono() const { return mSplitMono; }
    void setSplitMono(bool SplitMono);
    QObject *currentlyPlaying() { return &mSlots; }
    int currentlyPlayingCount() const;
    bool currentlyPlayingMaximum() const { return currentlyPlayingCount() == mSlots.count(); }
    Q_INVOKABLE void startPlayingTrack(int Channel, int TrackNumber);

signals:
    void trackNamesChanged();
    void trackListStringsChanged();
    void kBytesUsedChanged();
    void kBytesFreeChanged();
    void fileProgressChanged();
    void filesRemainingChanged();
    /// The files of uploadFiles don't fit.
    void notEnoughSpace();
    /// The first file was not uploaded; the others waited behind it. Reason is for the user.
    void UploadFailed(const QStringList &Files, const QString &Reason);
    void splitMonoChanged();
    void currentlyPlayingCountChanged();

private:
    bool Send(const QStringList &Files, cUnitUpload::sMethods Methods);
    /// The unit tells the names of all its tracks at once, and refuses more than go into one message.
    bool ListHasRoomFor(const QString &Name) const;
    void ShowSplitMono(bool SplitMono);
    void ShowSlot(const nPlayback::sSlotState &State);
    void ShowDiskUsage(const nPlayback::sDiskUsage &Usage);
    void TellFailure(const QStringList &Files, const QString &Reason);

    cPageContext &mContext;
    QQmlObjectListModel<cPlayingTrack> mSlots{this};
    nPlayback::sDiskUsage mDiskUsage;
    bool mSplitMono = false;
    cUnitMirror mMirror;
    cUnitUpload mUpload;
    /// A restore tells of its own failures.
    bool mUploadIsTheUsers = false;
};
