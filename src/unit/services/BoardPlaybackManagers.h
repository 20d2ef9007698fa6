#pragma once

#include "PlaybackManager.h"

#include "unit/board/AudioPlayer.h"

/// The Zem-64's: three slots, whose players are on its board. Without it they stay idle.
class cVarrowPlaybackManager : public cPlaybackManager {
public:
    using cPlaybackManager::cPlaybackManager;
    ~cVarrowPlaybackManager() override { Unregister(); }

protected:
    void StartPlaying(UBYTE, UWORD, const QString &) override { }
    void RequestChangePlaybackState(UBYTE, UBYTE) override { }
    std::vector<nPlayback::sSlotState> SlotStates() const override { return {{0}, {1}, {2}}; }
};

/// The other units': one player, always in stereo.
class cTindlePlaybackManager : public cPlaybackManager {
public:
    cTindlePlaybackManager(cNonVolatileStorageManager &Storage, cAudioPlayer &Player);
    ~cTindlePlaybackManager() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;

protected:
    void StartPlaying(UBYTE Channel, UWORD Track, const QString &Path) override;
    void RequestChangePlaybackState(UBYTE Slot, UBYTE State) override;
    std::vector<nPlayback::sSlotState> SlotStates() const override { return {mSlot}; }

private:
    void InformPlaybackState();

    cAudioPlayer &mPlayer;
    /// As it was told last.
    nPlayback::sSlotState mSlot;
};
