#pragma once

#include "SceneHeader.h"

#include "zunet/objects/SeekObject.h"

#include <deque>
#include <functional>

/// A copy of the headers of a unit's scenes, for displays that show their names: fetches all once, and then each one
/// that changes. Built, used and deleted under the poll lock.
class cEnginebaySceneHeaderGetter : public cSeekObject {
public:
    struct sOptions {
        /// Another unit's name and a "/".
        std::string mPrefix = {};
        /// For other units: only the first three flags of a header are taken.
        bool mLimited = false;
        /// Answers come in order, so over a network several may be under way.
        std::size_t mRequestsAtOnce = 1;
    };

    /// SceneHeaderRxed is told of each header that has arrived, on the syscall thread.
    cEnginebaySceneHeaderGetter(const std::string &Name, std::function<void(UWORD Scene)> SceneHeaderRxed,
                                const sOptions &Options);
    ~cEnginebaySceneHeaderGetter() override { Unregister(); }

    /// Null for a scene that no unit has.
    const cSceneHeader *GetSceneHeader(UWORD Scene) const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    void SceneHeaderChanged(const cZuNetMessage &Message);
    void StoreSceneHeader(const cZuNetMessage &Answer);
    void RequestSceneHeaders();

    const std::function<void(UWORD)> mSceneHeaderRxed;
    const sOptions mOptions;
    std::vector<cSceneHeader> mHeaders;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mSceneManager = INVALID_HANDLE;
    /// The first mRequested of them have been asked for.
    std::deque<UWORD> mWanted;
    std::size_t mRequested = 0;
};
