#pragma once

#include "NetObject.h"

#include <memory>
#include <unordered_map>

/// Resolved paths. When it is full, the next path empties it first.
class cObjectHandleCache {
public:
    explicit cObjectHandleCache(UWORD Capacity) : mCapacity(Capacity) { }

    /// A path that is cached already keeps its old handle.
    void AddObjectToCache(const std::string &Path, UWORD ConnectionId, UWORD Handle);
    bool TryCacheFind(const std::string &Path, UWORD &ConnectionId, UWORD &Handle) const;
    void ClearObjectCache() { mItems.clear(); }

private:
    struct sItem {
        UWORD mConnectionId;
        UWORD mHandle;
    };

    const UWORD mCapacity;
    std::unordered_map<std::string, sItem> mItems;
};

/// A net object that finds others by path: an object's name, or a unit's name,
/// "/" and an object's name there.
class cSeekObject : public cNetObject {
public:
    static constexpr std::size_t MAX_PATH_LENGTH = 127;

    /// A cache size of 0 is no cache.
    cSeekObject(const std::string &Name, UWORD NumberOfParameters, bool Scan, UWORD CacheSize);

    /// Ends in one FoundObject, later, on the syscall thread. True, and nothing
    /// else, while another seek is under way.
    bool SeekObject(const std::string &Path);

    void EntrypointMessage(cZuNetMessage &Message) override;
    /// A seek for an object behind the connection ends as not found.
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

protected:
    /// INVALID_CONNECTION and INVALID_HANDLE when there is no such object. May
    /// start the next seek.
    virtual void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) = 0;
    virtual void ClearObjectCache();
    virtual bool TryCacheFind(const std::string &Path, UWORD &ConnectionId, UWORD &Handle);
    virtual void AddObjectToCache(const std::string &Path, UWORD ConnectionId, UWORD Handle);

    /// Asks for an object without a seek: a subclass handles the answer.
    void FindObject(const std::string &Path) { AskForObject(LOCAL_CONNECTION, Path); }
    /// Answers carry no request id: only the process that was asked may answer.
    static bool MayAnswer(const cZuNetMessage &Reply, const std::string &Path);

    bool IsSeeking() const { return mSeeking; }

private:
    std::unique_ptr<cObjectHandleCache> mCache;
    std::string mPath;
    bool mSeeking = false;
};
