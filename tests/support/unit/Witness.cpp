/*
 * Subscribes one net object to the parameters of the other objects in this process and keeps the
 * bytes they last reported. The constructor walks the handles, and Watch asks for one parameter
 * after another until the object stops accepting. Acceptance and values both arrive in
 * EntrypointMessage, which finds the slot through mByHandle. Its pointers lead into mState, so
 * entries of that map must not be erased while messages can still come.
 */
#include "Witness.h"

#include "ErrorTraces.h"

#include "zunet/objects/PollLocked.h"
#include "zunet/objects/RegistryRouter.h"

#include <fcntl.h>
#include <unistd.h>

namespace {

/// While it lives traces are not printed. Those that are not expected still fail the test.
class cQuiet {
public:
    cQuiet()
    {
        std::fflush(stdout);
        const int Nowhere = open("/dev/null", O_WRONLY);
        dup2(Nowhere, STDOUT_FILENO);
        close(Nowhere);
    }
    ~cQuiet()
    {
        dup2(mOutput, STDOUT_FILENO);
        close(mOutput);
        qInstallMessageHandler(mHandler);
    }

private:
    // Member initialisers run before the constructor's body, so this duplicates the real output
    // before dup2 replaces it.
    const int mOutput = dup(STDOUT_FILENO);
    const QtMessageHandler mHandler = qInstallMessageHandler([](auto, auto &, auto &) {});
};

} // namespace

cWitness::cWitness() : cNetObject("Witness", 0)
{
    // Objects have no other way to say how many parameters they have, and which of them have a value.
    for (const char *Trace :
         {"Add Parameter out of range", "DestinationMethod: ", "needs overloading to enable sync-up",
          "Destination Handle: ", "M_EQ_BAND_SET - ", "Don't sync to individual channel",
          "No one should sync to this parameter", "No matching method at this level"})
        AllowErrorTrace(Trace);
    const cQuiet Quiet;
    for (UWORD Handle = 1; Handle <= cRegistryRouter::MAX_HANDLE; ++Handle) {
        const std::string Name = gRegistryRouter->GetObjectName(Handle);
        const bool IsOfUnit =
            !Name.empty() && !Name.starts_with("SM ") && !Name.ends_with(" Hub") && Handle != GetHandle();
        // Where objects share a name, only the one that the look-up finds is watched; otherwise
        // two would write to the same slots.
        if (IsOfUnit && gRegistryRouter->GetObjectHandle(Name) == Handle)
            Watch(Handle, mState[Name]);
    }
}

cWitness::~cWitness()
{
    for (const auto &[Name, Values] : mState) {
        if (const UWORD Object = gRegistryRouter->GetObjectHandle(Name); Object != INVALID_HANDLE)
            SendValues(LOCAL_CONNECTION, Object, M_OBJECT_DELETED);
    }
    gRegistryRouter->SyscallPoll();
    Unregister();
}

void cWitness::Watch(UWORD Object, std::vector<std::string> &Values)
{
    mByHandle[Object] = &Values;
    for (UWORD Parameter = PARAMETER_BASE;; ++Parameter) {
        mAccepted = false;
        // The parameter number also serves as the method of the updates, so EntrypointMessage gets
        // the index by subtracting PARAMETER_BASE.
        mSendMessage.SetValues(LOCAL_CONNECTION, GetHandle(), Parameter, Parameter, false, true);
        {
            const cPollLock Lock;
            DeliverTo(LOCAL_CONNECTION, Object, M_OBJECT_ADD_TO_INFORM_LIST);
        }
        if (!mAccepted)
            return;
        // The slot must exist before the poll delivers the first value: at() in EntrypointMessage
        // throws beyond the end.
        Values.emplace_back();
        gRegistryRouter->SyscallPoll();
    }
}

void cWitness::Edit(const std::string &Object, UWORD Parameter, const std::string &Data)
{
    mState.at(Object).at(Parameter - PARAMETER_BASE) = Data;
    mSendMessage.SetSize(Data.size());
    std::ranges::copy(Data, mSendMessage.mData.get());
    SendTo(LOCAL_CONNECTION, gRegistryRouter->GetObjectHandle(Object), Parameter);
}

void cWitness::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == M_OBJECT_ADD_TO_DELETE_LIST)
        mAccepted = true;
    else if (Message.mMethod >= PARAMETER_BASE)
        mByHandle.at(Message.mSource)
            ->at(Message.mMethod - PARAMETER_BASE)
            .assign(reinterpret_cast<const char *>(Message.mData.get()), Message.mLength);
}
