/*
 * Turns a path into a connection and a handle, one seek at a time. A seek is answered by the
 * cache, by a failure the object sends itself, or by the process that was asked. All three come
 * back as a reply message to EntrypointMessage, which matches it with the path in mPath, closes
 * the seek and calls FoundObject. Only answers that did not come from the cache are stored there.
 */
#include "SeekObject.h"

#include "RegistryRouter.h"

#include "base/Trace.h"

#include <utility>

void cObjectHandleCache::AddObjectToCache(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    // A full cache is emptied before the key is looked at, so even a path it holds already loses
    // its old handle and gets the new one.
    if (mItems.size() >= mCapacity)
        mItems.clear();
    mItems.emplace(Path, sItem{ConnectionId, Handle});
}

bool cObjectHandleCache::TryCacheFind(const std::string &Path, UWORD &ConnectionId, UWORD &Handle) const
{
    const auto Found = mItems.find(Path);
    if (Found == mItems.end())
        return false;
    ConnectionId = Found->second.mConnectionId;
    Handle = Found->second.mHandle;
    return true;
}

cSeekObject::cSeekObject(const std::string &Name, UWORD NumberOfParameters, bool Scan, UWORD CacheSize)
    : cNetObject(Name, NumberOfParameters, Scan)
{
    if (CacheSize != 0)
        mCache = std::make_unique<cObjectHandleCache>(CacheSize);
}

bool cSeekObject::SeekObject(const std::string &Path)
{
    if (mSeeking)
        return true;
    // Set before any message leaves, because EntrypointMessage drops replies while no seek is
    // open.
    mSeeking = true;
    mPath = Path;
    UWORD ConnectionId = INVALID_CONNECTION;
    UWORD Handle = INVALID_HANDLE;
    // 127 characters still pass, 128 fail.
    if (Path.size() > MAX_PATH_LENGTH) {
        ERR_TRACE("Path too long: \"%s\"", Path.c_str());
        SendToMyself(M_REPLY_FAIL);
    } else if (TryCacheFind(Path, ConnectionId, Handle)) {
        // The answer goes through the queue like a real one. Its third byte tells
        // that it comes from the cache.
        cZuNetMessage Answer;
        Answer.SetValues(Handle, UBYTE(0));
        Answer.mConnectionId = ConnectionId;
        Answer.mDestination = GetHandle();
        Answer.mMethod = M_REPLY_OK;
        gRegistryRouter->PostLocalMessage(Answer);
    } else {
        FindObject(Path);
    }
    return false;
}

// For "Unit1/Lamp" a local M_REPLY_OK is refused, a local M_REPLY_FAIL counts, and another
// connection may answer only if its host name is "Unit1". For "Lamp" only this process may answer.
bool cSeekObject::MayAnswer(const cZuNetMessage &Reply, const std::string &Path)
{
    if (Reply.mConnectionId == LOCAL_CONNECTION)
        return Path.find('/') == std::string::npos || Reply.mMethod == M_REPLY_FAIL;
    const std::string Unit = UnitPartOfPath(Path);
    return !Unit.empty() && NetworkGetHostNameFromConnId(Reply.mConnectionId) == Unit;
}

void cSeekObject::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != M_REPLY_OK && Message.mMethod != M_REPLY_FAIL) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    if (!mSeeking || !MayAnswer(Message, mPath))
        return;
    // The seek is closed and its path moved out first, since FoundObject may start the next one,
    // which fills both members again.
    mSeeking = false;
    const std::string Path = std::exchange(mPath, {});
    const UWORD Handle = FoundHandle(Message);
    if (Handle == INVALID_HANDLE) {
        FoundObject(Path, INVALID_CONNECTION, INVALID_HANDLE);
        return;
    }
    // An answer from the cache has three bytes and is not stored: the cache may have been cleared
    // while it was queued.
    if (Message.mLength == 2)
        AddObjectToCache(Path, Message.mConnectionId, Handle);
    FoundObject(Path, Message.mConnectionId, Handle);
}

void cSeekObject::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    // Entries of all connections go, not just those of the ended one.
    ClearObjectCache();
    const std::string Unit = mSeeking ? UnitPartOfPath(mPath) : std::string();
    // A request that still waits in this process gets its answer yet.
    if (!Unit.empty() && Unit == NetworkGetHostNameFromConnId(ConnectionId) &&
        !gRegistryRouter->IsLookUpWaiting(GetHandle()))
        SendToMyself(M_REPLY_FAIL);
}

void cSeekObject::ClearObjectCache()
{
    if (mCache)
        mCache->ClearObjectCache();
}

bool cSeekObject::TryCacheFind(const std::string &Path, UWORD &ConnectionId, UWORD &Handle)
{
    return mCache && mCache->TryCacheFind(Path, ConnectionId, Handle);
}

void cSeekObject::AddObjectToCache(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    if (mCache)
        mCache->AddObjectToCache(Path, ConnectionId, Handle);
}
