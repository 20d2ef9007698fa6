#include "ConfigAudioDownloader.h"

#include "app/hub/UnitCommands.h"
#include "model/protocol/Playback.h"

cConfigAudioDownloader::cConfigAudioDownloader(cUnitCommands &Commands, const std::string &PlaybackManagerPath,
                                               const QString &Folder, const std::vector<UWORD> &Tracks)
    : cZuNetFileReceiver("SM Audio Playback Downloader", Folder), mCommands(Commands), mPath(PlaybackManagerPath),
      mTracks(Tracks)
{
}

void cConfigAudioDownloader::EntrypointMessage(cZuNetMessage &Message)
{
    const bool HasNoSuchTrack = Message.mMethod == nPlayback::M_TRACK_PACKET && Message.mLength == 0;
    if (HasNoSuchTrack || Message.mMethod == M_REPLY_FAIL)
        End(false);
    else
        cZuNetFileReceiver::EntrypointMessage(Message);
}

void cConfigAudioDownloader::ActionTick()
{
    if (mState == eNew) {
        mState = eRunning;
        RequestNextTrack();
    }
    // A unit that sends a track to somebody else does not answer.
    if (++mSilentTicks == cZuNetFileTransfer::TIME_LIMIT)
        End(false);
}

void cConfigAudioDownloader::PacketReceived(eFilePacket Packet)
{
    if (mState != eRunning || Packet == ePacketRefused)
        return;
    if (Packet == eFileFailed) {
        End(false);
        return;
    }
    mSilentTicks = 0;
    mReceived += Packet == eFileReceived;
    mProgress = (double(mReceived) + Receiver().Progress()) / double(mTracks.size());
    emit progressChanged();
    if (Packet == eFileReceived)
        RequestNextTrack();
}

void cConfigAudioDownloader::RequestNextTrack()
{
    if (mReceived == mTracks.size()) {
        End(true);
        return;
    }
    cZuNetMessage Request;
    Request.mMethod = nPlayback::SEND_TRACK.mId;
    Request.SetValues(mTracks[mReceived]);
    mCommands.Send(mPath, Request, GetHandle());
}

void cConfigAudioDownloader::End(bool HasAllTracks)
{
    if (std::exchange(mState, eEnded) != eEnded)
        emit completed(HasAllTracks);
}
