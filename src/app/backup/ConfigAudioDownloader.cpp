/*
 * Requests the tracks one by one and lets the base class write the packets to files. The first
 * tick sends the first request, and each file received sends the next. A refusal, a failed file or
 * too many silent ticks end the download early, all through End.
 */
#include "ConfigAudioDownloader.h"

#include "app/hub/UnitCommands.h"
#include "model/protocol/Playback.h"

cConfigAudioDownloader::cConfigAudioDownloader(cUnitCommands &Commands, const std::string &PlaybackManagerPath,
                                               const QString &Folder, const std::vector<UWORD> &Tracks)
    : cZuNetFileReceiver("SM Audio Playback Downloader", Folder), mCommands(Commands), mPath(PlaybackManagerPath),
      mFolder(Folder), mTracks(Tracks)
{
}

void cConfigAudioDownloader::EntrypointMessage(cZuNetMessage &Message)
{
    const bool HasNoSuchTrack = Message.mMethod == nPlayback::M_TRACK_PACKET && Message.mLength == 0;
    // While eRunning, mReceived is below the number of tracks, so the index is valid:
    // RequestNextTrack ends the download when they are equal.
    if (mState == eRunning && (HasNoSuchTrack || Message.mMethod == M_REPLY_FAIL))
        End(tr("The unit can't send track %1.").arg(mTracks[mReceived]));
    else
        cZuNetFileReceiver::EntrypointMessage(Message);
}

void cConfigAudioDownloader::ActionTick()
{
    if (mState == eNew) {
        mState = eRunning;
        RequestNextTrack();
    }
    // Counts ticks since the last accepted packet, which sets it back to 0.
    if (++mSilentTicks == cZuNetFileTransfer::TIME_LIMIT)
        End(tr("The unit does not answer, or is sending a track to somebody else."));
}

void cConfigAudioDownloader::PacketReceived(eFilePacket Packet)
{
    if (mState != eRunning || Packet == ePacketRefused)
        return;
    if (Packet == eFileFailed) {
        End(tr("Is there room for the tracks in %1?").arg(mFolder));
        return;
    }
    mSilentTicks = 0;
    mReceived += Packet == eFileReceived;
    // With 1 of 4 tracks received and half of the next, this is 1.5 / 4 = 0.375.
    mProgress = (double(mReceived) + Receiver().Progress()) / double(mTracks.size());
    emit progressChanged();
    if (Packet == eFileReceived)
        RequestNextTrack();
}

void cConfigAudioDownloader::RequestNextTrack()
{
    // Also ends at once when there are no tracks.
    if (mReceived == mTracks.size()) {
        End();
        return;
    }
    cZuNetMessage Request;
    Request.mMethod = nPlayback::SEND_TRACK.mId;
    Request.SetValues(mTracks[mReceived]);
    mCommands.Send(mPath, Request, GetHandle());
}

void cConfigAudioDownloader::End(const QString &Error)
{
    // Later calls find eEnded and stay silent, so completed comes once.
    if (std::exchange(mState, eEnded) != eEnded)
        emit completed(Error);
}
