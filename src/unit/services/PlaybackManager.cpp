#include "PlaybackManager.h"

#include "base/FileLocations.h"
#include "zunet/transport/ZuNetFileSender.h"

using namespace nPlayback;

cPlaybackManager::cPlaybackManager(cNonVolatileStorageManager &Storage)
    : cUnitObject(OBJECT.mName, OBJECT.mParameters, true), mBlock(Storage, 0x55F6, 0x45F4),
      mSplitMono(mBlock.Take<bool>()), mTracks(cFileLocations::AudioFileDirectory()),
      mUpload(mTracks.Path(), std::bind_front(&cTrackFolder::RoomFor, &mTracks))
{
    if (!mBlock.HoldsValues())
        mBlock.Keep();
}

cPlaybackManager::~cPlaybackManager()
{
    Unregister();
}

void cPlaybackManager::EntrypointMessage(cZuNetMessage &Message)
{
    switch (Message.mMethod) {
    case NEW_TRACK_HEADER.mId:
    case M_TRACK_PACKET:
    case RESTORED_TRACK_HEADER.mId:
    case RESTORED_TRACK_PACKET.mId:
        TakePacket(Message);
        break;
    case SEND_TRACK.mId:
        if (UWORD Track = 0; Message.GetValues(Track))
            SendTrack(Message, Track);
        break;
    case M_DELETE_TRACK:
        if (UWORD Track = 0; Message.GetValues(Track) && mTracks.Delete(Track))
            TracksChanged();
        break;
    case M_DELETE_ALL_TRACKS:
        mUpload.Cancel();
        mTracks.DeleteAllTracks();
        TracksChanged();
        break;
    case SPLIT_MONO.mId:
        if (bool SplitMono = false; Message.GetValues(SplitMono)) {
            ApplySplitMono(SplitMono);
            InformOtherObjects(Message);
        }
        break;
    case SCENE_TRACK.mId:
        if (Message.GetValues(mSceneTrack))
            mChosenTrack = mSceneTrack;
        break;
    case SOFT_CONTROLS.mId:
        InformOtherObjects(Message);
        break;
    case START_PLAYING.mId:
        if (sStartPlaying Request; Message.GetValues(Request)) {
            InformOtherObjects(Message);
            Play(Request.mChannel, Request.mTrack);
        }
        break;
    case REQUEST_STATE.mId:
        if (sStateRequest Request; Message.GetValues(Request))
            RequestChangePlaybackState(Request.mSlot, Request.mState);
        break;
    default:
        cUnitObject::EntrypointMessage(Message);
    }
}

void cPlaybackManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    switch (SourceMethod) {
    case TRACK_LIST.mId:
        if (PackTrackList())
            SendTo(ConnectionId, Handle, DestinationMethod);
        break;
    case SPLIT_MONO.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, *mSplitMono);
        break;
    case SLOT_STATE.mId:
        for (const sSlotState &State : SlotStates())
            SendValues(ConnectionId, Handle, DestinationMethod, State);
        break;
    case DISK_USAGE.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, mTracks.DiskUsage());
        break;
    case SCENE_TRACK.mId:
        SendValues(ConnectionId, Handle, DestinationMethod, mSceneTrack);
        break;
    default:
        cUnitObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    }
}

void cPlaybackManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cUnitObject::ConnectionTerminated(ConnectionId, LostComms);
    mUpload.ConnectionTerminated(ConnectionId);
    std::erase_if(mSendersOfHeaders, [&](const auto &Sender) { return Sender.first == ConnectionId; });
}

void cPlaybackManager::GetStatus(cFieldWriter &Status) const
{
    Status.Field(STATUS_VERSION, sStatus{mChosenTrack.value_or(mSceneTrack), *mSplitMono});
}

void cPlaybackManager::SetStatus(const cZuNetMessage &Status, bool Recall)
{
    sStatus New;
    if (!UnpackStatus(Status, STATUS_VERSION, "Version number mismatch, Version  = %d", New))
        return;
    if (std::exchange(mSceneTrack, New.mSceneTrack) != New.mSceneTrack)
        InformEverybody(SCENE_TRACK.mId, mSceneTrack);
    if (Recall) {
        if (mSceneTrack.mTrack != NO_TRACK)
            Play(mSceneTrack.mChannel, mSceneTrack.mTrack);
        return;
    }
    mChosenTrack.reset();
    SetSplitMono(New.mSplitMono);
}

void cPlaybackManager::Play(UBYTE Channel, UWORD Track)
{
    const QString Path = mTracks.GetFilePath(Track);
    if (Path.isEmpty())
        NOTIF_TRACE("Could not find filename for track %d", Track);
    else
        StartPlaying(Channel, Track, Path);
}

bool cPlaybackManager::ApplySplitMono(bool SplitMono)
{
    if (std::exchange(*mSplitMono, SplitMono) == SplitMono)
        return false;
    StopAllSlots();
    SetSplitMonoConfiguration();
    return true;
}

void cPlaybackManager::SetSplitMono(bool SplitMono)
{
    if (ApplySplitMono(SplitMono))
        InformEverybody(SPLIT_MONO.mId, SplitMono);
}

void cPlaybackManager::TakePacket(const cZuNetMessage &Packet)
{
    const bool IsHeader = Packet.mMethod == NEW_TRACK_HEADER.mId || Packet.mMethod == RESTORED_TRACK_HEADER.mId;
    const bool IsNew = Packet.mMethod == NEW_TRACK_HEADER.mId || Packet.mMethod == M_TRACK_PACKET;
    const std::pair Sender(Packet.mConnectionId, Packet.mSource);
    if (IsHeader)
        mSendersOfHeaders.insert(Sender);

    eFilePacket Outcome = ePacketRefused;
    if (IsHeader || mUpload.IsReceivingFrom(Packet) || (!mUpload.IsReceiving() && !mSendersOfHeaders.contains(Sender)))
        Outcome = mUpload.TakePacket(Packet, IsNew ? mTracks.PrefixOfNewTrack() : cTrackFolder::ARRIVING, IsHeader);
    if (Outcome == eFileReceived && !mTracks.Keep(mUpload.Path()))
        Outcome = eFileFailed;
    // Before the answer: a sender that is done finds its track listed, and one that is refused knows the room.
    if (Outcome == eFileReceived)
        TracksChanged();
    else if (Outcome == eFileFailed)
        InformEverybody(DISK_USAGE.mId, mTracks.DiskUsage());
    if (Packet.mLength > 0)
        Reply(Packet, cUploadReceiver::IsTaken(Outcome));
}

void cPlaybackManager::SendTrack(const cZuNetMessage &Request, UWORD Track)
{
    if (mDownload && mDownload->uploadingFiles())
        return;
    mDownload.reset();
    const QString Path = mTracks.GetFilePath(Track);
    if (!QFileInfo(Path).isReadable()) {
        SendValues(Request.mConnectionId, Request.mSource, M_TRACK_PACKET);
        return;
    }
    mDownload = std::make_unique<cZuNetFileSender>("Playback Manager File Sender", Request.mConnectionId,
                                                   Request.mSource, M_TRACK_PACKET);
    mDownload->SendFiles({Path});
}

void cPlaybackManager::TracksChanged()
{
    if (PackTrackList())
        InformEverybodyOf(TRACK_LIST.mId);
    InformEverybody(DISK_USAGE.mId, mTracks.DiskUsage());
}

bool cPlaybackManager::PackTrackList()
{
    const sTrackList &List = mTracks.List();
    if (FieldsSize(List) > cZuNetFileTransfer::MAX_PACKET_LENGTH) {
        ERR_TRACE("Message too long");
        return false;
    }
    PackRecord(mSendMessage, List);
    return true;
}
