#include "SecondaryUnitAuthenticator.h"

#include "zunet/objects/ActionTickDriver.h"
#include "zunet/transport/NetworkConnection.h"

namespace CustomController {

namespace {

/// Another unit may take the connection and never say a word.
constexpr int MOST_TICKS = 30000 / cActionTickDriver::TICK_MILLISECONDS;

std::string GetNextNetObjectName()
{
    static unsigned Count = 0;
    return "Custom Controller 2ndaryAuth_" + std::to_string(Count++);
}

} // namespace

std::string AddressOfConnection(UWORD ConnectionId)
{
    const std::string Host = NetworkGetHostNameFromConnId(ConnectionId);
    if (Host.empty())
        return {};
    return cNetworkConnection::Instance()->GetRemoteAddressFromHostName(Host).toString().toStdString();
}

cSecondaryUnitAuthenticator::cSecondaryUnitAuthenticator(const sRequest &Request)
    : cSeekObject(GetNextNetObjectName(), 0, true, 0), mRequest(Request),
      mVersionClient(GetName(), std::bind_front(&cSecondaryUnitAuthenticator::VersionManagerCheckComplete, this)),
      mTicksLeft(MOST_TICKS)
{
    SeekManager();
}

cSecondaryUnitAuthenticator::~cSecondaryUnitAuthenticator()
{
    Unregister();
}

void cSecondaryUnitAuthenticator::SendRequestToRemoteUnit(UWORD Method, const auto &...Values)
{
    if (mFinished)
        return;
    mPendingRequest = Method;
    SendValues(mRemoteManager.mConnectionId, mRemoteManager.mHandle, Method, Values...);
}

void cSecondaryUnitAuthenticator::Finish(UWORD Method, const auto &Answer)
{
    if (std::exchange(mFinished, true))
        return;
    cZuNetMessage Message;
    PackRecord(Message, Answer);
    Message.mConnectionId = mRequest.mRunner.mConnectionId;
    Message.mDestination = mRequest.mRunner.mHandle;
    Message.mSource = mRequest.mManagerHandle;
    Message.mMethod = Method;
    SyscallSendMessage(Message);
}

void cSecondaryUnitAuthenticator::SendFailMessage(eReplyFailureCodes Code)
{
    Finish(M_REPLY_FAIL,
           sTokenFailure{Code, mRequest.mUnitKey, mRequest.mMayGetDigest ? mRequest.mPasswordDigest : ""});
}

void cSecondaryUnitAuthenticator::ActionTick()
{
    if (--mTicksLeft == 0)
        SendFailMessage(FAIL_UNIT_CONNECTION_LOST);
}

void cSecondaryUnitAuthenticator::SeekManager()
{
    // A wall controller that this unit is connected to may have the same name.
    mOpenedConnection = cTemporaryConnection::To(mRequest.mUnitAddress);
    SeekObject(mRequest.mUnitAddress + "/" + MANAGER.mName);
}

void cSecondaryUnitAuthenticator::FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    if (ConnectionId == INVALID_CONNECTION) {
        // The next one to that host is somebody else's.
        mOpenedConnection.reset();
        return SendFailMessage(FAIL_UNIT_UNREACHABLE);
    }
    mRemoteManager = {ConnectionId, Handle};
    mVersionClient.StartSeek(UnitPartOfPath(Path));
}

void cSecondaryUnitAuthenticator::VersionManagerCheckComplete(const sManagerVersion &Version)
{
    if (CLIENT_VERSION < Version.mLeastClient)
        SendFailMessage(FAIL_CLIENT_TOO_OLD);
    else if (Version.mManager < sManagerVersion::WITH_CHALLENGES)
        SendFailMessage(FAIL_UNIT_TOO_OLD);
    else
        SendRequestToRemoteUnit(M_AUTHENTICATE);
}

void cSecondaryUnitAuthenticator::EntrypointMessage(cZuNetMessage &Message)
{
    const bool IsReply = Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL;
    if (IsReply && mPendingRequest && Message.mConnectionId == mRemoteManager.mConnectionId)
        HandleRequestReply(*std::exchange(mPendingRequest, {}), Message);
    else
        cSeekObject::EntrypointMessage(Message);
}

void cSecondaryUnitAuthenticator::HandleRequestReply(UWORD Request, const cZuNetMessage &Reply)
{
    if (Reply.mMethod == M_REPLY_FAIL)
        return SendFailMessage(Request == M_SET_RUNNER_LOGIN_TOKEN ? FAIL_TOKEN_REJECTED : FAIL_UNIT_LOGIN_FAILED);

    if (Request == M_AUTHENTICATE) {
        sText Challenge;
        if (!UnpackRecord(Reply, Challenge))
            return SendFailMessage(FAIL_UNIT_LOGIN_FAILED);
        const sLoginDigests Administrator = {Hash("Admin"), FromBase64(mRequest.mPasswordDigest)};
        SendRequestToRemoteUnit(M_AUTHENTICATE_PART2, Administrator.ProofsFor(FromBase64(Challenge.mText)));
    } else if (Request == M_AUTHENTICATE_PART2) {
        const std::string RunnerAddress = AddressOfConnection(mRequest.mRunner.mConnectionId);
        if (RunnerAddress.empty())
            return SendFailMessage(FAIL_NO_CLIENT_ADDRESS);
        SendRequestToRemoteUnit(M_SET_RUNNER_LOGIN_TOKEN, sToken{mToken, RunnerAddress});
    } else {
        Finish(M_REPLY_OK, sToken{mToken, mRequest.mUnitKey});
    }
}

void cSecondaryUnitAuthenticator::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (ConnectionId == mRequest.mRunner.mConnectionId)
        mFinished = true;
    else if (ConnectionId == mRemoteManager.mConnectionId)
        SendFailMessage(FAIL_UNIT_CONNECTION_LOST);
}

} // namespace CustomController
