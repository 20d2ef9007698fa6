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
    mWaiting.push_back({Path, std::move(Command), AnswerTo});
    if (mWaiting.size() == 1)
        SeekObject(Path);
}

void cUnitCommands::FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    cZuNetMessage &Command = mWaiting.front().mMessage;
    const UWORD AnswerTo = mWaiting.front().mAnswerTo;
    if (Handle != INVALID_HANDLE) {
        Command.mConnectionId = ConnectionId;
        Command.mDestination = Handle;
        Command.mSource = AnswerTo == INVALID_HANDLE ? GetHandle() : AnswerTo;
        SyscallSendMessage(Command);
    } else {
        ERR_TRACE("Can't find = \"%s\"", Path.c_str());
        if (AnswerTo != INVALID_HANDLE)
            SendValues(LOCAL_CONNECTION, AnswerTo, M_REPLY_FAIL);
    }
    mWaiting.pop_front();
    if (!mWaiting.empty())
        SeekObject(mWaiting.front().mPath);
}
