#include "BoardPlaybackManagers.h"

cTindlePlaybackManager::cTindlePlaybackManager(cNonVolatileStorageManager &Storage, cAudioPlayer &Player)
    : cPlaybackManager(Storage), mPlayer(Player)
{
}

void cTindlePlaybackManager::EntrypointMessage(cZuNetMessage &Message)
{
    cPlaybackManager::EntrypointMessage(Message);
    SetSplitMono(false);
    // A deleted track would play on from its open file, and keep its room on the disk.
    const bool Deletes =
        Message.mMethod == nPlayback::M_DELETE_TRACK || Message.mMethod == nPlayback::M_DELETE_ALL_TRACKS;
    if (Deletes && mSlot.mState != cAudioPlayer::eIdle && Tracks().GetFilePath(mSlot.mTrack).isEmpty())
        mPlayer.Stop();
}

void cTindlePlaybackManager::ActionTick()
{
    cPlaybackManager::ActionTick();
    if (mPlayer.GetState() != mSlot.mState)
        InformPlaybackState();
}

void cTindlePlaybackManager::StartPlaying(UBYTE Channel, UWORD Track, const QString &Path)
{
    if (mPlayer.GetState() != cAudioPlayer::eIdle) {
        mPlayer.Stop();
        InformPlaybackState();
    }
    mPlayer.Play(Path);
    mSlot = {.mTrack = Track, .mChannel = Channel, .mName = Tracks().NameOf(Track)};
    InformPlaybackState();
}

void cTindlePlaybackManager::RequestChangePlaybackState(UBYTE, UBYTE State)
{
    if (State == cPlayback::Playing)
        mPlayer.Resume();
    else if (State == cPlayback::Paused)
        mPlayer.Pause();
    else if (State == cPlayback::Idle)
        mPlayer.Stop();
}

void cTindlePlaybackManager::InformPlaybackState()
{
    mSlot.mState = UBYTE(mPlayer.GetState());
    InformEverybody(nPlayback::SLOT_STATE.mId, mSlot);
}
