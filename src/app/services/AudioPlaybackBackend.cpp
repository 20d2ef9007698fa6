/*
 * Brings audio files onto the unit and shows what the unit tells of its slots, disk and split mono
 * setting. Files come in through uploadFiles, AddTracks or RestoreTrack, and these meet in Send,
 * which weighs them against the room last told before they join mUpload. What mUpload can't
 * deliver comes back through TellFailure. Starting, stopping and deleting go through
 * mCatchUp.IfStill, together with a value that the request depends on. mUploadIsTheUsers decides
 * whether a failure opens a dialog.
 */
#include "AudioPlaybackBackend.h"

#include "base/Trace.h"
#include "zunet/transport/ZuNetFileTransfer.h"

using namespace nPlayback;

namespace {

// Adds up bytes and rounds once at the end, so two files of 100 bytes count as 1 kB, not 2. A file
// that does not exist adds 0.
qint64 GetTotalKBytes(const QStringList &Files)
{
    qint64 Bytes = 0;
    for (const QString &File : Files)
        Bytes += QFileInfo(File).size();
    // Rounds up, so that a file is never taken for smaller than it is: 1025 bytes give 2048 / 1024
    // = 2, and no files give 0.
    return (Bytes + 1023) / 1024;
}

QString NoRoomText(qint64 NeededKBytes, int KBytesFree)
{
    // Divides as double to keep the one decimal: 1536 kB read "1.5".
    const auto Megabytes = [](qint64 KBytes) { return QString::number(double(KBytes) / 1024, 'f', 1); };
    return cAudioPlaybackBackend::tr("The unit has room for %1 MB, and %2 MB are needed.")
        .arg(Megabytes(KBytesFree), Megabytes(NeededKBytes));
}

} // namespace

cAudioPlaybackBackend::cAudioPlaybackBackend(cPageContext &Context)
    : mContext(Context), mMirror("SM Audio Playback", Context.Path(OBJECT.mName), OBJECT.mParameters),
      mUpload("SM Audio Playback Uploader", Context.Path(OBJECT.mName))
{
    // Tracks are appended in slot order, so the index in mSlots is the unit's slot number.
    // ShowSlot and the requests below rely on that.
    for (int Slot = 0; Slot < Context.mUnit.mNumberOfPlaybackSlots; ++Slot) {
        auto *Track = new cPlayingTrack;
        connect(Track, &cPlayingTrack::requestStateChange, this, [=, this](int State) {
            const auto Ask = [=, this] { mMirror.Send(REQUEST_STATE, sStateRequest{UBYTE(Slot), UBYTE(State)}); };
            // The request names only the slot. The track number goes along as the value to
            // compare, because another track may be in that slot by then.
            mContext.mCatchUp.IfStill([Track] { return Track->Number(); }, Ask);
        });
        mSlots.append(Track);
    }
    mMirror.Follow(SPLIT_MONO, [this](bool SplitMono) { ShowSplitMono(SplitMono); });
    mMirror.Follow(
        SLOT_STATE, [this](const sSlotState &State) { ShowSlot(State); }, cUnitMirror::eFromUnit);
    mMirror.Follow(
        DISK_USAGE, [this](const sDiskUsage &Usage) { ShowDiskUsage(Usage); }, cUnitMirror::eFromUnit);
    mMirror.LinkToUnit(START_PLAYING);
    mMirror.LinkToUnit(REQUEST_STATE);

    using tThis = cAudioPlaybackBackend;
    connect(&Context.mTracks, &cTrackNameBackend::Changed, this, &tThis::trackListStringsChanged);
    connect(&Context.mTracks, &cTrackNameBackend::Changed, this, &tThis::trackNamesChanged);
    connect(&mUpload, &cUnitUpload::FilesChanged, this, &tThis::filesRemainingChanged);
    connect(&mUpload, &cUnitUpload::ProgressChanged, this, &tThis::fileProgressChanged);
    connect(&mUpload, &cUnitUpload::Failed, this, &tThis::TellFailure);
    Context.mShown.audioPlaybackBackend = this;
}

QStringList cAudioPlaybackBackend::trackListStrings() const
{
    QStringList Names;
    for (const sTrackChoice &Track : mContext.mTracks.All())
        Names.append(Track.mName);
    return Names;
}

// Number and name together, like "12: Intro". deleteAllTracks also uses this list to notice a
// change, so a track that was merely renamed counts as one.
QStringList cAudioPlaybackBackend::trackListStringsWithID() const
{
    QStringList Labels;
    for (const sTrackChoice &Track : mContext.mTracks.All())
        Labels.append(QString("%1: %2").arg(Track.mUniqueIndex).arg(Track.mName));
    return Labels;
}

QStringList cAudioPlaybackBackend::filePatterns() const
{
    return supportsFLAC() ? QStringList{"*.wav", "*.mp3", "*.flac"} : QStringList{"*.wav", "*.mp3"};
}

// Sorts out empty files and names them in a dialog; the others still go. A path that does not
// exist is not called empty and stays among the others.
void cAudioPlaybackBackend::uploadFiles(const QList<QUrl> &Urls)
{
    QStringList Files, Empty;
    for (const QUrl &Url : Urls) {
        const QFileInfo File(Url.toLocalFile());
        // A memory stick that was pulled too early leaves empty files: nobody would hear the track.
        if (File.exists() && File.size() == 0)
            Empty.append(File.fileName());
        else
            Files.append(File.filePath());
    }
    if (!Empty.isEmpty())
        emit mContext.mMainView.ShowDialog(tr("Empty files are not uploaded: %1").arg(NamesText(Empty)), false,
                                           {tr("Upload failed")});
    if (Files.isEmpty())
        return;
    // The flag is set after AddTracks, because Send clears it when no upload was running.
    if (AddTracks(Files))
        mUploadIsTheUsers = true;
    else
        emit notEnoughSpace();
}

bool cAudioPlaybackBackend::AddTracks(const QStringList &Files)
{
    return Send(Files, {NEW_TRACK_HEADER.mId, M_TRACK_PACKET});
}

// False for either of two reasons: the name, without the number in front of it, no longer fits
// into the list, or the file does not fit on the disk.
bool cAudioPlaybackBackend::RestoreTrack(const QString &File)
{
    return ListHasRoomFor(QFileInfo(File).fileName().mid(NAME_POSITION)) &&
           Send({File}, {RESTORED_TRACK_HEADER.mId, RESTORED_TRACK_PACKET.mId});
}

bool cAudioPlaybackBackend::Send(const QStringList &Files, cUnitUpload::sMethods Methods)
{
    // Files that are still waiting have a claim on the room, too: with 5000 kB free and 3000 kB
    // waiting, 2500 kB more are refused. Nothing has changed by then, neither the queue nor the
    // flag.
    if (GetTotalKBytes(Files) + GetTotalKBytes(mUpload.Files()) > kBytesFree())
        return false;
    // An idle uploader starts a new batch, which is nobody's until uploadFiles claims it. Behind a
    // running upload the flag stays, so a restore that joins the user's files does not silence
    // their failure.
    mUploadIsTheUsers &= uploadingFiles();
    mUpload.Send(Files, Methods);
    return true;
}

// Builds the list as it would be with the new name and measures that. NO_TRACK holds the place of
// a number that is not known yet. A list of exactly MAX_PACKET_LENGTH still fits.
bool cAudioPlaybackBackend::ListHasRoomFor(const QString &Name) const
{
    sTrackList List{{{NO_TRACK, Name.toStdString()}}};
    for (const sTrackChoice &Track : mContext.mTracks.All())
        List.mTracks.push_back({UWORD(Track.mUniqueIndex), Track.mName.toStdString()});
    return FieldsSize(List) <= cZuNetFileTransfer::MAX_PACKET_LENGTH;
}

QString cAudioPlaybackBackend::NoRoomForBackup(const QStringList &Files, bool Replace) const
{
    const qint64 Needed = GetTotalKBytes(Files);
    int Room = kBytesFree();
    // Replaced tracks give their room back: 1000 kB free and 4000 kB used make 5000 kB. With
    // nothing free, RESERVE is taken off what is used, and the result is kept from going below 0.
    if (Replace)
        // A unit that has no room for tracks does not tell how much of its reserve is taken.
        Room = Room > 0 ? Room + kBytesUsed() : std::max(kBytesUsed() - sDiskUsage::RESERVE, 0);
    if (Needed <= Room)
        return {};
    ERR_TRACE("Unable to restore config audio, needed %lld kB but only %d available (Free: %d Used: %d)", Needed, Room,
              kBytesFree(), kBytesUsed());
    return NoRoomText(Needed, Room);
}

void cAudioPlaybackBackend::deleteTrack(int TrackNumber)
{
    // The next upload gets the number of the last track when that has gone.
    mContext.mCatchUp.IfStill([=, this] { return mContext.mTracks.labelForUniqueIndex(TrackNumber); },
                              [=, this] { mMirror.Request(M_DELETE_TRACK, UWORD(TrackNumber)); });
}

void cAudioPlaybackBackend::deleteAllTracks()
{
    mContext.mCatchUp.IfStill([this] { return trackListStringsWithID(); },
                              [this] {
                                  // Cancelled before the request, so that no waiting file follows
                                  // the deletion. Both steps belong to the action: if it is not
                                  // run, the uploads go on.
                                  mUpload.Cancel();
                                  mMirror.Request(M_DELETE_ALL_TRACKS);
                              });
}

void cAudioPlaybackBackend::setSplitMono(bool SplitMono)
{
    // Compared before ShowSplitMono overwrites the old value. The page shows the new one at once,
    // without waiting for the unit.
    if (SplitMono != mSplitMono)
        mMirror.Edit(SPLIT_MONO, SplitMono);
    ShowSplitMono(SplitMono);
}

int cAudioPlaybackBackend::currentlyPlayingCount() const
{
    int Count = 0;
    for (int Slot = 0; Slot < mSlots.count(); ++Slot)
        Count += !mSlots.itemAt(Slot)->IsIdle();
    return Count;
}

void cAudioPlaybackBackend::startPlayingTrack(int Channel, int TrackNumber)
{
    const auto Ask = [=, this] { mMirror.Send(START_PLAYING, sStartPlaying{UBYTE(Channel), UWORD(TrackNumber)}); };
    // Somebody else may have started it meanwhile: it would begin anew.
    mContext.mCatchUp.IfStill([this] { return currentlyPlayingCount(); }, Ask);
}

void cAudioPlaybackBackend::ShowSplitMono(bool SplitMono)
{
    if (std::exchange(mSplitMono, SplitMono) != SplitMono)
        emit splitMonoChanged();
}

void cAudioPlaybackBackend::ShowSlot(const sSlotState &State)
{
    // A state for a slot that has no track object here is dropped.
    if (cPlayingTrack *Track = mSlots.itemAt(State.mSlot)) {
        Track->Show(State);
        emit currentlyPlayingCountChanged();
    }
}

void cAudioPlaybackBackend::ShowDiskUsage(const sDiskUsage &Usage)
{
    mDiskUsage = Usage;
    emit kBytesUsedChanged();
    emit kBytesFreeChanged();
}

void cAudioPlaybackBackend::UnitHasGone()
{
    if (mUploadIsTheUsers && uploadingFiles())
        TellFailure(mUpload.Files(), tr("The connection to the unit has ended."));
}

// Files must not be empty: the first is the one that failed. Lack of disk room is looked for
// first, then a full list, and only if neither applies is the given Reason kept.
void cAudioPlaybackBackend::TellFailure(const QStringList &Files, const QString &Reason)
{
    // A unit tells how much room there is before it refuses a file.
    const qint64 Needed = GetTotalKBytes({Files.first()});
    QString Why = Reason;
    if (Needed > kBytesFree())
        Why = NoRoomText(Needed, kBytesFree());
    else if (!ListHasRoomFor(QFileInfo(Files.first()).fileName()))
        Why = tr("The unit's list of tracks is full. Delete some, or give the files shorter names.");
    // Sent whoever started the upload, so a restore hears of it as well; the dialog below is for
    // the user's files only.
    emit UploadFailed(Files, Why);
    if (!mUploadIsTheUsers)
        return;
    QString Text = tr("\"%1\" is not on the unit").arg(QFileInfo(Files.first()).fileName());
    // With three files, Others is 2 and the text goes on with "nor are the 2 files after it"; a
    // single file gets no addition.
    if (const int Others = Files.size() - 1; Others > 0)
        Text += Others == 1 ? tr(", nor is the file after it") : tr(", nor are the %1 files after it").arg(Others);
    emit mContext.mMainView.ShowDialog(Text + ".\n" + Why, false, {tr("Upload failed")});
}
