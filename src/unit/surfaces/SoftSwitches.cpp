/*
 * Turns key edges into messages for the mixer, the players, IP receivers or another linked
 * parameter. Paging uses both edges, playback also times how long the key is held, and the others
 * act on the one edge that mActsOnPress chooses. Mute and playback decide from a state that
 * incoming messages keep current.
 */
#include "SoftSwitches.h"

namespace {

constexpr int TICKS_OF_TAP = 16;
enum ePagingSwitchParameter : UWORD { PAGING_BEGINS = PARAMETER_BASE + 1, PAGING_GONE };

constexpr int TICKS_UNTIL_STOP = 51;
enum ePlaybackSwitchParameter : UWORD { PLAYER_STATUS = PARAMETER_BASE, PLAY_REQUEST = 0x1002, STATE_REQUEST };

constexpr std::size_t MOST_IP_SENDERS = 5;

} // namespace

void cSendingSoftControl::SwitchStateChanged(bool Pressed)
{
    if (Pressed == mActsOnPress)
        InformOtherObjects(mData);
}

cMuteSoftControl::cMuteSoftControl(const sIdentity &Identity, const sMixTarget &Target, sMuteData::eMuteType Type)
    : cSoftSwitchControl(Identity, 1), mType(Type)
{
    // Linked both ways, so that a mute changed elsewhere also arrives here and the next toggle
    // starts from it.
    QueueLink({Target.Object(), Target.Mute().mId}, Own(VALUE), {.mSync = true, .mBothWays = true});
}

void cMuteSoftControl::SwitchStateChanged(bool Pressed)
{
    if (Pressed != mActsOnPress)
        return;
    // A toggle flips the last known state; otherwise eMute gives true and another type false,
    // whatever the state was.
    mMuted = mType == sMuteData::eToggle ? !mMuted : mType == sMuteData::eMute;
    InformEverybody(VALUE, mMuted);
}

void cMuteSoftControl::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == VALUE)
        Message.GetValues(mMuted);
    else
        cNetObject::EntrypointMessage(Message);
}

cPagingSoftControl::cPagingSoftControl(const sIdentity &Identity, const sPagingData &Paging, bool TapsCount)
    : cSoftSwitchControl(Identity, 3, true), mSends(Paging), mTapsCount(TapsCount)
{
    QueueLink(Own(PAGING_BEGINS), {nMixer::OBJECT.mName, nMixer::PAGING_BEGINS.mId});
    QueueLink(Own(PAGING_GONE), {nMixer::OBJECT.mName, nMixer::PAGING_GONE.mId});
    // Just the chosen zones are linked, all to the one VALUE, so a single send opens or closes
    // them together.
    for (int Zone = 0; Zone < nMixer::MOST_MIXES; ++Zone) {
        if (Paging.mZones[Zone])
            QueueLink(Own(VALUE), {nMixer::OBJECT.mName, nMixer::SENDS.mMute[Paging.mInput][Zone].mId},
                      {.mBothWays = true});
    }
}

cPagingSoftControl::~cPagingSoftControl()
{
    // A control that goes while paging reports it, since no release will reach it any more.
    if (mPaging)
        InformEverybody(PAGING_GONE, mSends);
}

void cPagingSoftControl::SwitchStateChanged(bool Pressed)
{
    // With taps counted, a press that opens starts 16 ticks. A release after 5 leaves 11 and keeps
    // the paging open, unless mShortestTap is above 5; a release after 16 or more closes it.
    // Without taps mTicksOfTap is 0 and each release closes.
    if (Pressed) {
        mShortestTap = 0;
        SetPaging(!mPaging);
    } else if (mTicksOfTap == 0 || TICKS_OF_TAP - mTicksOfTap < mShortestTap) {
        SetPaging(false);
    }
}

void cPagingSoftControl::SetPaging(bool On)
{
    if (std::exchange(mPaging, On) == On)
        return;
    mTicksOfTap = mTapsCount ? TICKS_OF_TAP : 0;
    SetSends();
}

void cPagingSoftControl::SetSends()
{
    // PAGING_BEGINS goes out before the mutes are lifted; closing sends only the mutes.
    if (mPaging)
        InformEverybody(PAGING_BEGINS, mSends);
    InformEverybody(VALUE, !mPaging);
}

void cPagingSoftControl::ActionTick()
{
    mTicksOfTap = std::max(mTicksOfTap - 1, 0);
}

void cPagingSoftControl::EntrypointMessage(cZuNetMessage &Message)
{
    // A mute that arrives while paging is answered by opening the crosspoints again.
    if (Message.mMethod != VALUE)
        cNetObject::EntrypointMessage(Message);
    else if (bool Muted = false; Message.GetValues(Muted) && Muted && mPaging)
        SetSends();
}

void cPagingSoftControl::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD)
{
    SendValues(ConnectionId, Handle, DestinationMethod, !mPaging);
}

bool sPlayersOfTrack::Take(const cZuNetMessage &Message)
{
    nPlayback::sSlotState Status;
    if (!UnpackRecord(Message, Status) || Status.mSlot >= mStates.size())
        return false;
    const bool IsOwnTrack = Status.mTrack == mTrack.mTrack && Status.mChannel == mTrack.mChannel;
    if (IsOwnTrack && Status.mState > cPlayback::Idle) {
        ERR_TRACE("Unknown Playback State");
        return false;
    }
    // Another track in its slot has ended its own.
    const UBYTE State = IsOwnTrack ? Status.mState : UBYTE(cPlayback::Idle);
    // True for the own track even without a change. For another track it is true only when that
    // displaces the own one: a slot going from Playing to Idle reports it, a repeat does not.
    return std::exchange(mStates[Status.mSlot], State) != State || IsOwnTrack;
}

cPlaybackSoftControl::cPlaybackSoftControl(const sIdentity &Identity, const sAudioPlaybackData &Track)
    : cSoftSwitchControl(Identity, 4, true), mPlayers{{Track.mPlayMode, Track.mTrack}}
{
    const char *const Player = nPlayback::OBJECT.mName;
    QueueLink(Own(PLAY_REQUEST), {Player, nPlayback::START_PLAYING.mId});
    QueueLink(Own(STATE_REQUEST), {Player, nPlayback::REQUEST_STATE.mId});
    QueueLink({Player, nPlayback::SLOT_STATE.mId}, Own(PLAYER_STATUS), {.mSync = true});
}

void cPlaybackSoftControl::SwitchStateChanged(bool Pressed)
{
    // A new control holds no value, which equals neither edge, so its first edge counts; repeats
    // of an edge are dropped.
    if (std::exchange(mPressed, Pressed) == Pressed)
        return;
    mTicksHeld = 0;
    if (Pressed != mActsOnPress)
        return;
    const UBYTE State = mPlayers.State();
    mHoldStops = State != cPlayback::Idle;
    if (State == cPlayback::Idle)
        InformEverybody(PLAY_REQUEST, mPlayers.mTrack);
    else
        Request(State == cPlayback::Paused ? cPlayback::Playing : cPlayback::Paused);
}

void cPlaybackSoftControl::ActionTick()
{
    // The 51st tick of a hold sends the stop, and clearing mHoldStops keeps it from being sent
    // again.
    if (mPressed != true || !mHoldStops || ++mTicksHeld < TICKS_UNTIL_STOP)
        return;
    Request(cPlayback::Idle);
    mHoldStops = false;
}

void cPlaybackSoftControl::Request(cPlayback::ePlaybackState State)
{
    // Every slot that has the track gets the request, so with one playing and one paused both are
    // asked to pause.
    for (std::size_t Slot = 0; Slot < mPlayers.mStates.size(); ++Slot) {
        if (mPlayers.mStates[Slot] != cPlayback::Idle)
            InformEverybody(STATE_REQUEST, nPlayback::sStateRequest{UBYTE(Slot), State});
    }
}

void cPlaybackSoftControl::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == PLAYER_STATUS)
        mPlayers.Take(Message);
    else
        cNetObject::EntrypointMessage(Message);
}

void cCustomIPMessageSoftSwitch::SwitchStateChanged(bool Pressed)
{
    if (Pressed != mActsOnPress || mMessage.mLength == 0)
        return;
    // Finished senders make room first. With five still busy the press is dropped and traced.
    std::erase_if(mSenders, std::mem_fn(&cIPMessageSender::GetFinished));
    if (mSenders.size() < MOST_IP_SENDERS)
        mSenders.emplace_back(mMessage);
    else
        DIAGNOSTIC_TRACE("No room for IP Message Sender");
}
