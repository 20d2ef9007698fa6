#pragma once

#include "SoftSwitchControl.h"

#include "model/controllers/MixTarget.h"
#include "model/protocol/Playback.h"
#include "unit/services/IPMessageSender.h"

#include <algorithm>
#include <array>

/// Always sends the same data to one parameter: a scene to recall, a layer, MIDI bytes.
class cSendingSoftControl : public cSoftSwitchControl {
public:
    template <class tValue>
    cSendingSoftControl(const sIdentity &Identity, const sLinkEnd &Receiver, const tValue &Value)
        : cSoftSwitchControl(Identity, 1)
    {
        mData.SetValues(Value);
        mData.mMethod = VALUE;
        QueueLink(Own(VALUE), Receiver);
    }

    void SwitchStateChanged(bool Pressed) override;

private:
    cZuNetMessage mData;
};

class cMuteSoftControl : public cSoftSwitchControl {
public:
    cMuteSoftControl(const sIdentity &Identity, const sMixTarget &Target, sMuteData::eMuteType Type);

    void SwitchStateChanged(bool Pressed) override;
    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    const sMuteData::eMuteType mType;
    bool mMuted = false;
};

/// Opens the crosspoints of an input into some zones: while its key is held, or from a tap to the next press if taps
/// count. They are closed when it goes, and the mixer never stores them open. Its first parameter is their mute.
class cPagingSoftControl : public cSoftSwitchControl {
public:
    cPagingSoftControl(const sIdentity &Identity, const sPagingData &Paging, bool TapsCount);
    ~cPagingSoftControl() override;

    void SwitchStateChanged(bool Pressed) override;
    void SetShortestTap(int Ticks) override { mShortestTap = Ticks; }
    void ActionTick() override;
    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void SetPaging(bool On);
    void SetSends();

    const sPagingData mSends;
    const bool mTapsCount;
    bool mPaging = false;
    /// Until a release no longer counts as a tap.
    int mTicksOfTap = 0;
    int mShortestTap = 0;
};

/// What the unit's players do with one track on one channel. Several may play it at once.
struct sPlayersOfTrack {
    /// Takes an sSlotState. False when it does not concern the track.
    bool Take(const cZuNetMessage &Message);
    /// Playing while any of them plays it, else paused while any holds it.
    UBYTE State() const { return std::ranges::min(mStates); }

    nPlayback::sStartPlaying mTrack;
    /// By slot.
    std::array<UBYTE, 3> mStates = {cPlayback::Idle, cPlayback::Idle, cPlayback::Idle};
};

/// Starts, pauses and resumes a track; held for a second it stops it.
class cPlaybackSoftControl : public cSoftSwitchControl {
public:
    cPlaybackSoftControl(const sIdentity &Identity, const sAudioPlaybackData &Track);

    void SwitchStateChanged(bool Pressed) override;
    void ActionTick() override;
    void EntrypointMessage(cZuNetMessage &Message) override;

private:
    void Request(cPlayback::ePlaybackState State);

    sPlayersOfTrack mPlayers;
    /// Unknown to a new one: a contact may have been closed before.
    std::optional<bool> mPressed;
    /// The press that starts a track never stops it.
    bool mHoldStops = false;
    int mTicksHeld = 0;
};

class cCustomIPMessageSoftSwitch : public cSoftSwitchControl {
public:
    cCustomIPMessageSoftSwitch(const sIdentity &Identity, const sCustomIPMessage &Message)
        : cSoftSwitchControl(Identity, 0), mMessage(Message)
    {
    }

    void SwitchStateChanged(bool Pressed) override;

private:
    const sCustomIPMessageForPresets mMessage;
    std::vector<cIPMessageSender> mSenders;
};
