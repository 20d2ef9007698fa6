/*
 * Finds a configuration manager, checks versions, logs in and moves configurations in numbered
 * parts. A plain OK or FAIL does not say what it answers, so SendRequest keeps the one open method
 * in mRequest and EntrypointMessage routes replies by it. Uploads, path queries and notices have
 * methods of their own and run beside it. Results leave as queued signals. Public calls take the
 * poll lock and then call others that take it again, so it has to be recursive.
 */
#include "CustomControllerConfigClient.h"

#include "base/Trace.h"

using namespace CustomController;

namespace {

/// An upload runs so far ahead of what the manager has written: a connection does not queue any amount.
constexpr int PARTS_AHEAD = 128;

// Parts count from 0, hence the added ones: part 1 with last part 3 gives 2 / 4 = 0.5, and a
// single part gives 1 instead of dividing by zero.
float FractionOf(UWORD Part, UWORD Last)
{
    return float(Part + 1) / float(Last + 1);
}

} // namespace

cCustomControllerConfigClient::cCustomControllerConfigClient(const std::string &Name, tVersion Version)
    : cSeekObject(Name, 0, false, 0), mVersion(Version),
      mVersionClient(Name, std::bind_front(&tClient::VersionManagerCheckComplete, this))
{
}

void cCustomControllerConfigClient::Send(UWORD Method, const auto &...Values)
{
    const cPollLock Lock;
    SendValues(mManager.mConnectionId, mManager.mHandle, Method, Values...);
}

void cCustomControllerConfigClient::SendRequest(UWORD Method, const auto &...Values)
{
    const cPollLock Lock;
    if (mRequest)
        ERR_TRACE("Overwriting existing request method %d with %d", *mRequest, Method);
    // Set before the message goes out, so that the reply finds the method it answers.
    mRequest = Method;
    mNextDownloadPart = 0;
    Send(Method, Values...);
}

// The closure holds copies of the arguments, because the signal is emitted later from the object's
// event loop, when the caller's locals are gone.
void cCustomControllerConfigClient::Post(auto Signal, auto... Arguments)
{
    const auto Emit = [=, this] { emit(this->*Signal)(Arguments...); };
    QMetaObject::invokeMethod(this, Emit, Qt::QueuedConnection);
}

void cCustomControllerConfigClient::Fail(eFailureReason Reason, void (tClient::*Signal)())
{
    mFailureReason = Reason;
    Post(Signal);
}

void cCustomControllerConfigClient::SeekManager(const std::string &Path)
{
    const cPollLock Lock;
    SeekObject(Path);
}

void cCustomControllerConfigClient::FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle)
{
    if (ConnectionId == INVALID_CONNECTION)
        return Fail(MANAGER_NOT_FOUND, &tClient::SeekFailed);
    mManager = {ConnectionId, Handle};
    mVersionClient.StartSeek(UnitPartOfPath(Path));
}

void cCustomControllerConfigClient::VersionManagerCheckComplete(const sManagerVersion &Version)
{
    // ConnectionTerminated clears mManager, so a version that arrives after the connection has
    // ended is caught here.
    if (mManager.mConnectionId == INVALID_CONNECTION)
        return Fail(CONNECTION_LOST, &tClient::SeekFailed);
    mManagerVersion = Version.mManager;
    // A manager that gave no version leaves mLeastClient at 1.3.0, so a client that calls itself
    // 1.2.9 is refused there too.
    if (mVersion < Version.mLeastClient)
        return Fail(CLIENT_TOO_OLD, &tClient::SeekFailed);
    Post(&tClient::SeekSuccessful);
}

void cCustomControllerConfigClient::Authenticate(const std::string &NameDigest, const std::string &PasswordDigest)
{
    const cPollLock Lock;
    // An unknown version is -1 and counts as old: both digests go out at once. Otherwise the first
    // request is empty, and mDigests waits until HandleRequestReply has a challenge to answer.
    if (mManagerVersion < sManagerVersion::WITH_CHALLENGES)
        return SendRequest(M_AUTHENTICATE, sTwoTexts{NameDigest, PasswordDigest});
    mDigests = {FromBase64(NameDigest), FromBase64(PasswordDigest)};
    SendRequest(M_AUTHENTICATE);
}

void cCustomControllerConfigClient::AuthenticateByToken(const QByteArray &Token)
{
    SendRequest(M_AUTHENTICATE_BY_TOKEN, std::span(Token.constData(), std::size_t(Token.size())));
}

void cCustomControllerConfigClient::RequestLoginToken(const std::string &UnitKey, const std::string &UnitAddress)
{
    SendRequest(M_GET_RUNNER_LOGIN_TOKEN, sTwoTexts{UnitKey, UnitAddress});
}

void cCustomControllerConfigClient::DownloadConfig()
{
    const cPollLock Lock;
    ClearDownloadedConfigDataStorage();
    SendRequest(M_GET_FULL_CONFIG);
}

// The front of the queue is the download being fetched or processed. Later ones start from
// SetDownloadHasBeenProcessed, which must therefore be called after a failed download as well, or
// the queue stands still.
void cCustomControllerConfigClient::DownloadRunnerConfig(UBYTE DeviceType, const std::set<int> &HeldResourceIds)
{
    const cPollLock Lock;
    mRunnerDownloads.push_back({DeviceType, {HeldResourceIds.begin(), HeldResourceIds.end()}});
    if (mRunnerDownloads.size() > 1)
        return;
    ClearDownloadedConfigDataStorage();
    SendRequest(M_GET_RUNNER_CONFIG, mRunnerDownloads.front());
}

void cCustomControllerConfigClient::SetDownloadHasBeenProcessed()
{
    const cPollLock Lock;
    ClearDownloadedConfigDataStorage();
    // DownloadConfig queues nothing, so the call that follows it may find the queue empty.
    if (!mRunnerDownloads.empty())
        mRunnerDownloads.pop_front();
    if (!mRunnerDownloads.empty())
        SendRequest(M_GET_RUNNER_CONFIG, mRunnerDownloads.front());
}

void cCustomControllerConfigClient::UploadConfig(const QByteArray &Data)
{
    const cPollLock Lock;
    mUpload = Data;
    mNextUploadPart = 0;
    SendUploadParts(PARTS_AHEAD);
}

// Sends what has not gone out yet, up to and including UpToPart; mUpload must hold a value. An
// upload starts with parts 0 to 128. Progress for part 0 then adds nothing, and progress for part
// 1 adds part 129.
void cCustomControllerConfigClient::SendUploadParts(int UpToPart)
{
    // 70000 bytes give 69999 / 32000 = 2, so parts 0 and 1 are full and part 2 carries 6000 bytes.
    const UWORD Last = sEnvelope::LastPartOf(mUpload->size());
    for (int &Part = mNextUploadPart; Part <= std::min<int>(UpToPart, Last); ++Part)
        Send(M_UPLOAD_CONFIG_DATA, sEnvelope{UWORD(Part), Last, mUpload->mid(Part * sEnvelope::FULL, sEnvelope::FULL)});
}

void cCustomControllerConfigClient::SendAddMeToRunnerInform(UBYTE DeviceType)
{
    if (mManagerVersion >= sManagerVersion::WITH_CHALLENGES)
        Send(M_ADD_RUNNER_TO_INFORM_LIST, DeviceType);
}

void cCustomControllerConfigClient::RequestNetObjectNameAndParameter(const std::string &Path, tListener *Listener)
{
    RemoveNetObjectNameAndParameterListener(Listener);
    // The id picks out the reply to this very request, the path all later updates. A late reply to
    // the listener's previous request no longer matches.
    mListeners[Listener] = {Path, mNextRequestId};
    Send(M_REQUEST_NAME_PARAM, sPathRequest{mNextRequestId++, Path});
}

void cCustomControllerConfigClient::RemoveNetObjectNameAndParameterListener(tListener *Listener)
{
    const auto Removed = mListeners.extract(Listener);
    if (!Removed)
        return;
    const std::string &Path = Removed.mapped().mPath;
    // The listener's own entry is already out of the map, so the manager is told to forget the
    // path only when no other listener shares it.
    if (std::ranges::none_of(mListeners, [&](const auto &Other) { return Other.second.mPath == Path; }))
        Send(M_FORGET_NAME_PARAM, sText{Path});
}

void cCustomControllerConfigClient::TellListeners(sResolution Resolution,
                                                  std::function<bool(const sSubscription &)> IsMeant)
{
    // For a remote manager the host name goes in front of each object. This happens before
    // queuing, as mManager may have been cleared by the time the closure runs.
    if (mManager.mConnectionId != LOCAL_CONNECTION) {
        const std::string Unit = NetworkGetHostNameFromConnId(mManager.mConnectionId);
        for (sObjectParameter &Entry : Resolution.mEntries)
            Entry.mObject = Unit + "/" + Entry.mObject;
    }
    const auto Tell = [this, Resolution, IsMeant] {
        // A listener may remove itself or others when it is called.
        for (auto Next = mListeners.begin(); Next != mListeners.end();) {
            tListener *const Listener = Next->first;
            if (IsMeant(Next->second))
                Listener->NetObjectNameAndParameterReceived(Resolution);
            // The search goes by key, because the call may have erased the entry that Next points
            // to.
            Next = mListeners.upper_bound(Listener);
        }
    };
    // The map is read on the object's own thread, and it has no lock here, so listeners should be
    // added and removed on that thread.
    QMetaObject::invokeMethod(this, Tell, Qt::QueuedConnection);
}

void cCustomControllerConfigClient::EntrypointMessage(cZuNetMessage &Message)
{
    // After a lost connection mManager holds the invalid id, which must not match a message that
    // carries the same one.
    if (Message.mConnectionId != mManager.mConnectionId || Message.mConnectionId == INVALID_CONNECTION) {
        if (Message.mMethod < NON_PARAMETER_BASE)
            cSeekObject::EntrypointMessage(Message);
        return;
    }
    if (mRequest && (Message.mMethod == M_REPLY_OK || Message.mMethod == M_REPLY_FAIL))
        return HandleRequestReply(Message);

    switch (Message.mMethod) {
    case M_MANAGER_STATUS:
        return TakeStatus(Message);
    case M_UPLOAD_PROGRESS:
        return TakeUploadProgress(Message);
    case M_NAME_PARAM_REPLY:
        if (sPathReply Reply; UnpackRecord(Message, Reply))
            TellListeners(Reply.mResolution, [Id = Reply.mRequestId](auto &Asked) { return Asked.mRequestId == Id; });
        return;
    case M_NAME_PARAM_UPDATE:
        if (sPathUpdate Update; UnpackRecord(Message, Update))
            TellListeners(Update.mResolution, [Path = Update.mPath](auto &Asked) { return Asked.mPath == Path; });
        return;
    case M_CONFIG_UPDATED:
        return Post(&tClient::ConfigUpdated);
    case M_SCENE_CHANGED:
        return Post(&tClient::SceneChanged);
    default:
        cSeekObject::EntrypointMessage(Message);
    }
}

void cCustomControllerConfigClient::HandleRequestReply(const cZuNetMessage &Reply)
{
    // Emptied first, because the handling may open the next request: a challenge leads to
    // M_AUTHENTICATE_PART2, and a part before the last sets the same method again.
    const UWORD Request = *std::exchange(mRequest, {});
    if (Request == M_GET_RUNNER_CONFIG || Request == M_GET_FULL_CONFIG)
        return TakeEnvelope(Reply, Request);
    if (Request == M_GET_RUNNER_LOGIN_TOKEN)
        return TakeLoginToken(Reply);

    // From a manager with challenges, OK to M_AUTHENTICATE only brings the challenge. In the other
    // cases left here OK means logged in.
    const bool IsChallenge = Request == M_AUTHENTICATE && mManagerVersion >= sManagerVersion::WITH_CHALLENGES;
    sText Challenge;
    if (Reply.mMethod == M_REPLY_FAIL || (IsChallenge && !UnpackRecord(Reply, Challenge)))
        Fail(LOGIN_REFUSED, &tClient::AuthenticationFailed);
    else if (IsChallenge)
        SendRequest(M_AUTHENTICATE_PART2, mDigests.ProofsFor(FromBase64(Challenge.mText)));
    else
        Post(&tClient::Authenticated);
}

void cCustomControllerConfigClient::TakeEnvelope(const cZuNetMessage &Reply, UWORD Request)
{
    sEnvelope Envelope;
    // Parts must arrive without gaps from 0: after parts 0 and 1, part 3 fails the download.
    if (Reply.mMethod == M_REPLY_FAIL || !UnpackRecord(Reply, Envelope) || Envelope.mPart != mNextDownloadPart++)
        return Fail(TRANSFER_REFUSED, &tClient::DownloadConfigFailed);
    Post(&tClient::DownloadProgress, FractionOf(Envelope.mPart, Envelope.mLast));
    // Further parts come as more replies to the same request, so mRequest is set again until the
    // last. SendRequest would ask anew and count from part 0. After a failure mRequest stays
    // empty.
    if (!AddToDownloadedConfigDataStorage(Envelope.mContent))
        Post(&tClient::DownloadConfigFailed);
    else if (Envelope.mPart == Envelope.mLast)
        Post(&tClient::DownloadConfigSuccessful);
    else
        mRequest = Request;
}

void cCustomControllerConfigClient::TakeLoginToken(const cZuNetMessage &Reply)
{
    if (sToken Token; Reply.mMethod == M_REPLY_OK && UnpackRecord(Reply, Token))
        return Post(&tClient::LoginTokenReceived, Token.mBytes, Token.mFor);
    sTokenFailure Failure;
    // An unreadable reply or a code beyond FAIL_TOKEN_REJECTED becomes that code, with unit key
    // and digest left empty.
    if (Reply.mMethod == M_REPLY_OK || !UnpackRecord(Reply, Failure) || Failure.mCode > FAIL_TOKEN_REJECTED)
        Failure = {FAIL_TOKEN_REJECTED};
    Post(&tClient::LoginTokenFailure, eReplyFailureCodes(Failure.mCode), Failure.mUnitKey, Failure.mPasswordDigest);
}

void cCustomControllerConfigClient::TakeUploadProgress(const cZuNetMessage &Message)
{
    UWORD Part = 0, Last = 0;
    if (!Message.GetValues(Part, Last))
        return;
    Post(&tClient::UploadProgress, FractionOf(Part, Last));
    // Each progress notice moves the window forward; once the final status has taken mUpload away,
    // nothing more is sent.
    if (mUpload)
        SendUploadParts(Part + PARTS_AHEAD);
}

void cCustomControllerConfigClient::TakeStatus(const cZuNetMessage &Message)
{
    // Taking the data out ends the upload whatever the status says.
    if (!std::exchange(mUpload, {})) {
        ERR_TRACE("M_MANAGER_STATUS received when no upload in progress");
        return;
    }
    UWORD Status = STATUS_FILE_ERROR;
    Message.GetValues(Status);
    if (Status == STATUS_OK)
        Post(&tClient::UploadConfigSuccessful);
    else
        Fail(Status == STATUS_BUSY ? MANAGER_BUSY : TRANSFER_REFUSED, &tClient::UploadConfigFailed);
}

void cCustomControllerConfigClient::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    if (ConnectionId != mManager.mConnectionId)
        return;
    // The connection's id will be somebody else's.
    mManager = {};
    // The general signal goes first, then one for a transfer that was cut off. Both share this
    // reason, and an open login request gets no signal of its own.
    Fail(CONNECTION_LOST, &tClient::ConnectionTerminated);
    if (mRequest == M_GET_RUNNER_CONFIG || mRequest == M_GET_FULL_CONFIG)
        Post(&tClient::DownloadConfigFailed);
    else if (mUpload)
        Post(&tClient::UploadConfigFailed);
    // Reset after the branches have read them. A leftover request would take the next manager's
    // first OK for its own reply.
    mRequest.reset();
    mUpload.reset();
}
