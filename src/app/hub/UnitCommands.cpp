/*
 * Sends commands to objects known by their paths, one after another in the order given. The front
 * of mWaiting is the one being sought: Send starts the search when nothing else waits, and
 * FoundObject sends or fails that command and goes on to the next. Commands behind it whose unit
 * loses its connection fail in their turn without a search.
 */
#include "UnitCommands.h"

#include "base/Trace.h"

void cUnitCommands::Send(const std::string &Path, UWORD Method)
{
    cZuNetMessage Command;
    Command.mMethod = Method;
    Send(Path, Command);
}

void cUnitCommands::Send(const std::string &Path, cZuNetMessage Command, UWORD AnswerTo)
{
    const cPollLock Lock;
    const std::string Unit = UnitPartOfPath(Path);
    // Only the unit lost last is remembered, and it counts as gone only until it has a connection
    // again.
    const bool UnitHasGone = !Unit.empty() && Unit == mLostUnit && !DoesNetworkConnectionExist(Unit);
    mWaiting.push_back({Path, std::move(Command), AnswerTo, UnitHasGone});
    if (mWaiting.size() > 1)
        return;
    if (UnitHasGone)
        Fail();
    else
        SeekObject(Path);
}

void cUnitCommands::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    const std::string Unit = NetworkGetHostNameFromConnId(ConnectionId);
    if (Unit.empty())
        return;
    mLostUnit = Unit;
    for (sCommand &Command : mWaiting)
        Command.mUnitHasGone |= UnitPartOfPath(Command.mPath) == Unit;
}

void cUnitCommands::Fail()
{
    if (const UWORD AnswerTo = mWaiting.front().mAnswerTo; AnswerTo != INVALID_HANDLE)
        SendValues(LOCAL_CONNECTION, AnswerTo, M_REPLY_FAIL);
    mWaiting.pop_front();
}

void cUnitCommands::FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    auto &[_, Command, AnswerTo, UnitHasGone] = mWaiting.front();
    if (Handle != INVALID_HANDLE) {
        Command.mConnectionId = ConnectionId;
        Command.mDestination = Handle;
        Command.mSource = AnswerTo == INVALID_HANDLE ? GetHandle() : AnswerTo;
        // A command with M_INVALID_MESSAGE is only sought: its asker hears M_REPLY_FAIL when the
        // object is not found, and nothing from here otherwise.
        if (Command.mMethod != M_INVALID_MESSAGE)
            SyscallSendMessage(Command);
        mWaiting.pop_front();
    } else {
        if (!UnitHasGone)
            ERR_TRACE("Can't find = \"%s\"", Path.c_str());
        Fail();
    }
    while (!mWaiting.empty() && mWaiting.front().mUnitHasGone)
        Fail();
    if (!mWaiting.empty())
        SeekObject(mWaiting.front().mPath);
}
