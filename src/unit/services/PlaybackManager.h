#pragma once

#include "TrackFolder.h"

#include "unit/objects/StoredBlock.h"
#include "unit/objects/UnitObject.h"
#include "zunet/transport/UploadReceiver.h"

#include <optional>
#include <set>

class cZuNetFileSender;

/// "Playback Manager": lists, takes, gives away and deletes the unit's tracks, and knows which one a scene starts. How
/// they are played is a matter of the board.
class cPlaybackManager : public cUnitObject {
public:
    explicit cPlaybackManager(cNonVolatileStorageManager &Storage);
    ~cPlaybackManager() override;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override { mUpload.ActionTick(); }
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    virtual void StartPlaying(UBYTE Channel, UWORD Track, const QString &Path) = 0;
    virtual void RequestChangePlaybackState(UBYTE Slot, UBYTE State) = 0;
    /// Called when split mono changes. Neither board has anything to do then.
    virtual void StopAllSlots() { }
    virtual void SetSplitMonoConfiguration() { }
    virtual std::vector<nPlayback::sSlotState> SlotStates() const = 0;

    void GetStatus(cFieldWriter &Status) const override;
    void SetStatus(const cZuNetMessage &Status, bool Recall) override;

    /// Tells everybody when it changes.
    void SetSplitMono(bool SplitMono);
    const cTrackFolder &Tracks() const { return mTracks; }

private:
    /// The event log tells of a track that there is not.
    void Play(UBYTE Channel, UWORD Track);
    /// False when it is as before.
    bool ApplySplitMono(bool SplitMono);
    void TakePacket(const cZuNetMessage &Packet);
    void SendTrack(const cZuNetMessage &Request, UWORD Track);
    void TracksChanged();
    /// False for a list that no message holds.
    bool PackTrackList();

    cStoredBlock mBlock;
    bool *const mSplitMono;
    nPlayback::sSceneTrack mSceneTrack;
    /// What somebody last chose for a scene, which is about to take it: a recall meanwhile leaves it alone.
    std::optional<nPlayback::sSceneTrack> mChosenTrack;

    cTrackFolder mTracks;
    cUploadReceiver mUpload;
    /// By connection and handle. What they send after their upload was dropped is never the beginning of a file.
    std::set<std::pair<UWORD, UWORD>> mSendersOfHeaders;
    std::unique_ptr<cZuNetFileSender> mDownload;
};
