#include "UnitCommands.h"

#include "base/Trace.h"

void cUnitCommands::Send(const std::string &Path, UWORD Method)
{
    const cPollLock Lock;
    mWaiting.push_back({Path, Method});
    if (mWaiting.size() == 1)
        SeekObject(Path);
}

void cUnitCommands::FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    if (Handle == INVALID_HANDLE)
        ERR_TRACE("Can't find = \"%s\"", Path.c_str());
    else
        SendValues(ConnectionId, Handle, mWaiting.front().mMethod);
    mWaiting.pop_front();
    if (!mWaiting.empty())
        SeekObject(mWaiting.front().mPath);
}
