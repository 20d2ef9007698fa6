/*
 * Serves the configuration to runners, editors and other units over net object messages.
 * EntrypointMessage finds the sender's peer record and calls the handler for the method; the
 * handler checks the peer's rights before it gives anything away. Logging in goes by challenge and
 * proof, or by a token that another unit has left. Long work is done elsewhere: the reply worker
 * takes queued answers, authenticators fetch tokens, and an upload is finished over several ticks,
 * with ActionTick watching over them. The peer records also say who hears of new files, scenes and
 * changed paths.
 */
#include "ConfigManager.h"

#include "base/Trace.h"
#include "zunet/transport/ClientConnectionThread.h"

namespace CustomController {

namespace {

/// A run of recalls gives one notice, a second after the last.
constexpr int SETTLE_TICKS = 51;
// The administrator's place in the list of user profiles.
constexpr std::size_t ADMINISTRATOR = 0;

// What a client can make the unit keep. Runners and editors need a small part of it.
constexpr int MOST_CLIENTS_OF_A_CONNECTION = 100;
constexpr std::size_t MOST_PATHS_BEFORE_LOGIN = 100;
constexpr std::size_t LONGEST_PATH_BEFORE_LOGIN = 1000;
constexpr std::size_t MOST_AUTHENTICATORS = 4;
constexpr int MOST_WAITING_REQUESTS_OF_A_CONNECTION = 10;
constexpr std::size_t MOST_TOKENS_OF_AN_ADDRESS = 100;

/// False, with a trace, when the request holds less or more than the record.
bool UnpackExactly(const cZuNetMessage &Request, auto &Record)
{
    // Unpacking alone would let surplus bytes pass, so the size of the record is compared with the
    // length of the message as well.
    if (UnpackRecord(Request, Record) && FieldsSize(Record) == Request.mLength)
        return true;
    ERR_TRACE("Unexpected message size %d %d", Request.mMethod, Request.mLength);
    return false;
}

bool FitsInMessage(const auto &Record)
{
    // A message's length is a UWORD, so a record of more than 65535 bytes cannot be sent.
    return FieldsSize(Record) <= std::numeric_limits<UWORD>::max();
}

} // namespace

void cConfigManagerVersion::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod == M_GET_MANAGER_VERSION)
        SendValues(Message.mConnectionId, Message.mSource, M_REPLY_OK,
                   sManagerVersion{sManagerVersion::WITH_CHALLENGES});
    else
        cNetObject::EntrypointMessage(Message);
}

cUserListServer::cUserListServer(std::function<sUserList()> GetUsers)
    : cNetObject(USER_LIST_SERVER.mName, USER_LIST_SERVER.mParameters), mGetUsers(std::move(GetUsers))
{
}

void cUserListServer::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD)
{
    // The list is fetched at the time of asking, so a newcomer sees the users as they are then.
    SendValues(ConnectionId, Handle, DestinationMethod, mGetUsers());
}

cConfigManager::cConfigManager(const QString &ConfigPath)
    : cNetObject(MANAGER.mName, MANAGER.mParameters, true), mConfigPath(ConfigPath)
{
    // The answer is kept in a member and would otherwise be missing until the first upload.
    CheckForAllowUserLists();
}

void cConfigManager::Send(sObjectAddress Client, UWORD Method, const auto &...Values)
{
    SendValues(Client.mConnectionId, Client.mHandle, Method, Values...);
}

void cConfigManager::EntrypointMessage(cZuNetMessage &Message)
{
    // Indexed by the method's distance from M_GET_RUNNER_CONFIG. The order must follow the numbers
    // of the methods, and a new method needs both an entry here and a new upper end in the range
    // test below.
    static constexpr void (cConfigManager::*HANDLERS[])(const cZuNetMessage &, sConfigPeer &) = {
        &cConfigManager::ReplyToGetRunnerConfig,
        &cConfigManager::ReplyToGetFullConfig,
        &cConfigManager::StoreConfig,
        &cConfigManager::ReplyToRequestNameParam,
        &cConfigManager::Authenticate,
        &cConfigManager::ForgetNameParam,
        &cConfigManager::AddSyncClientToInformList,
        &cConfigManager::AuthenticatePart2,
        &cConfigManager::GetRunnerLoginToken,
        &cConfigManager::SetRunnerLoginToken,
        &cConfigManager::AuthenticateByToken,
        &cConfigManager::AddRunnerToInformList,
    };

    UWORD Scene = NO_SCENE;
    if (Message.mMethod >= M_GET_RUNNER_CONFIG && Message.mMethod <= M_ADD_RUNNER_TO_INFORM_LIST) {
        // What was still on its way when its connection ended is nobody's.
        if (Message.mConnectionId == INVALID_CONNECTION)
            return;
        // Stands in for a client that gets no record. It has no rights, and what a handler stores
        // in it is gone on return; a challenge given out this way can therefore not be answered.
        sConfigPeer Forgotten;
        sConfigPeer *const Known = FindPeer(sObjectAddress::SenderOf(Message));
        (this->*HANDLERS[Message.mMethod - M_GET_RUNNER_CONFIG])(Message, Known ? *Known : Forgotten);
    } else if (Message.mMethod == LAST_RECALLED_SCENE.mId) {
        if (Message.GetValues(Scene))
            LastSceneRecalledChanged(Scene);
    } else if (Message.mMethod == SCENE_HEADER_CHANGED.mId) {
        if (Message.GetValues(Scene))
            SceneHeaderChanged(Scene);
    } else {
        cNetObject::EntrypointMessage(Message);
    }
}

/// Null for one client too many.
cConfigManager::sConfigPeer *cConfigManager::FindPeer(sObjectAddress Client)
{
    // A known client is found before any counting, so the limit touches newcomers only.
    if (const auto Known = mPeers.find(Client); Known != mPeers.end())
        return &Known->second;
    const auto IsBeside = [&](const auto &Entry) { return Entry.first.mConnectionId == Client.mConnectionId; };
    if (std::ranges::count_if(mPeers, IsBeside) >= MOST_CLIENTS_OF_A_CONNECTION) {
        // A program has another client for each backup, and does not say when it has gone.
        const auto IsToldNothing = [&](const auto &Entry) {
            // A record may go if its client waits for no notices: no device type, no sync client,
            // no remembered paths. A login held in it is lost, and that client has to log in
            // again.
            const sConfigPeer &Peer = Entry.second;
            return IsBeside(Entry) && !Peer.mDeviceType && !Peer.mIsSyncClient && Peer.mPaths.empty();
        };
        const auto Gone = std::ranges::find_if(mPeers, IsToldNothing);
        // When the other clients on the connection all wait for something, the newcomer is the one
        // turned away.
        if (Gone == mPeers.end())
            return nullptr;
        mPeers.erase(Gone);
    }
    return &mPeers[Client];
}

bool cConfigManager::HasRight(const sConfigPeer &Peer, eRight Right) const
{
    if (!Peer.mUser)
        return false;
    // Rights are worked out from the present profiles at each call, not fixed at login, so a user
    // who is made inactive loses the right to run layouts at once.
    const cUserProfile User = GetUserProfiles()[*Peer.mUser];
    if (User.mName != Peer.mProven.mName && User.mPassword != Peer.mProven.mPassword)
        return false;
    switch (Right) {
    case RUN_LAYOUTS:
        return User.mActive;
    case READ_AND_REPLACE_ALL:
        // A token lets its holder run layouts and no more: this right and the next ask for a login
        // with a password.
        return User.mActive && !Peer.mHasOnlyToken && User.HasPermission(cUserProfile::CONFIG_PERMISSION);
    case LEAVE_TOKENS:
        return !Peer.mHasOnlyToken && Peer.mUser == ADMINISTRATOR;
    }
    return false;
}

void cConfigManager::ActionTick()
{
    // The countdown rests at 0, and the scene is announced on the step from 1 to 0, once per run.
    if (mSettleTicks > 0 && --mSettleTicks == 0)
        AnnounceScene();
    if (mUpload)
        WatchUpload();
    // Finished ones are removed first, so that waiting requests can take their places in the same
    // tick.
    mAuthenticators.remove_if(std::mem_fn(&cSecondaryUnitAuthenticator::IsFinished));
    StartAuthenticators();
}

void cConfigManager::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    // Connection numbers can come again, so whatever is kept under this one has to go before a new
    // client could inherit it.
    std::erase_if(mPeers, [&](const auto &Entry) { return Entry.first.mConnectionId == ConnectionId; });
    std::erase_if(mTokenRequests, [&](const auto &Request) { return Request.mRunner.mConnectionId == ConnectionId; });
    mReplyWorker.ConnectionEnded(ConnectionId);
    if (mUpload && mUpload->mOwner.mConnectionId == ConnectionId) {
        // An upload whose parts have all arrived is still finished, but without an owner. One that
        // lacks parts can get no more of them and is dropped.
        mUpload->mOwner = {};
        if (!mUpload->IsComplete())
            mUpload.reset();
    }
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
}

void cConfigManager::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod == CONFIGURATION_PRESENT.mId)
        SendValues(ConnectionId, Handle, DestinationMethod, QFile::exists(mConfigPath));
    else
        ERR_TRACE("No matching method at this level.");
}

// Logging in.

void cConfigManager::Authenticate(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    // Old clients send name and password.
    if (Request.mLength > 0)
        return Reply(Request, false);
    // A new request replaces an earlier challenge, so only the latest can be answered.
    Peer.mChallenge = RandomSecret();
    Send(sObjectAddress::SenderOf(Request), M_REPLY_OK, sText{ToBase64(*Peer.mChallenge)});
}

void cConfigManager::AuthenticatePart2(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    // Taken out whatever the outcome, so a challenge serves for one attempt and another guess
    // needs another Authenticate.
    const std::optional<QByteArray> Challenge = std::exchange(Peer.mChallenge, {});
    sTwoTexts Proofs;
    if (!Challenge || !UnpackRecord(Request, Proofs))
        return Reply(Request, false);

    const std::vector<cUserProfile> Users = GetUserProfiles();
    // The client does not say who it is. The proofs for each active user are computed from the
    // stored digests and this challenge, and name and password must both agree.
    const auto Proven = std::ranges::find_if(Users, [&](const cUserProfile &User) {
        if (!User.mActive)
            return false;
        const sLoginDigests Digests = sLoginDigests::Of(User.mName, User.mPassword);
        return FromBase64(Proofs.mFirst) == SaltHash(Digests.mName, *Challenge) &&
               FromBase64(Proofs.mSecond) == SaltHash(Digests.mPassword, *Challenge);
    });
    // A failed attempt leaves an earlier login of this peer as it was. Success also lifts the
    // limits of a login by token.
    if (Proven != Users.end()) {
        Peer.mUser = Proven - Users.begin();
        Peer.mHasOnlyToken = false;
        Peer.mProven = *Proven;
    }
    Reply(Request, Proven != Users.end());
}

// Asks another unit for a token on behalf of a runner. Failures are answered here, each with its
// own code; otherwise the request is queued and nothing is sent yet, because the other unit has to
// answer first.
void cConfigManager::GetRunnerLoginToken(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    const sObjectAddress Runner = sObjectAddress::SenderOf(Request);
    if (!HasRight(Peer, RUN_LAYOUTS))
        return Send(Runner, M_REPLY_FAIL, sTokenFailure{FAIL_NOT_AUTHENTICATED});

    sTwoTexts Unit;
    QFile File(mConfigPath);
    // The file is opened only for a request that could be unpacked. Either failure ends like a
    // unit without a password.
    const bool CanLookUp = UnpackRecord(Request, Unit) && File.open(QFile::ReadOnly);
    const std::string Password = CanLookUp ? GetAdminPassword(File, Unit.mFirst) : std::string();
    if (Password.empty())
        return Send(Runner, M_REPLY_FAIL, sTokenFailure{FAIL_NO_UNIT_PASSWORD});

    // Whoever answers at the address gets proofs of that password, and could log in with them elsewhere. So it is the
    // one that this unit finds; what it is told counts only from somebody who may read the password anyway.
    const bool MayGetDigest = HasRight(Peer, READ_AND_REPLACE_ALL);
    const QHostAddress Found = cClientConnectionThreadWorker::ResolveHostName(Unit.mFirst, false);
    // The address that this unit resolves comes first. The one named by the client is a fallback
    // for those who may read the whole configuration; for others it stays empty and the request
    // fails.
    const std::string Address = !Found.isNull() ? Found.toString().toStdString() : MayGetDigest ? Unit.mSecond : "";
    const auto IsBeside = [&](const auto &Other) { return Other.mRunner.mConnectionId == Runner.mConnectionId; };
    if (Address.empty() || std::ranges::count_if(mTokenRequests, IsBeside) >= MOST_WAITING_REQUESTS_OF_A_CONNECTION)
        return Send(Runner, M_REPLY_FAIL, sTokenFailure{FAIL_UNIT_UNREACHABLE, Unit.mFirst});
    mTokenRequests.push_back({.mRunner = Runner,
                              .mManagerHandle = GetHandle(),
                              .mUnitKey = Unit.mFirst,
                              .mUnitAddress = Address,
                              .mPasswordDigest = Password,
                              .mMayGetDigest = MayGetDigest});
    StartAuthenticators();
}

/// Each has a thread and opens a connection.
void cConfigManager::StartAuthenticators()
{
    // The request is copied or read from the front before the loop's step removes it. Of six
    // requests four start at once, and two wait until ActionTick has cleared a finished one away.
    for (; !mTokenRequests.empty() && mAuthenticators.size() < MOST_AUTHENTICATORS; mTokenRequests.pop_front())
        mAuthenticators.emplace_back(mTokenRequests.front());
}

void cConfigManager::SetRunnerLoginToken(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    sToken Token;
    const bool Accepted = HasRight(Peer, LEAVE_TOKENS) && UnpackRecord(Request, Token);
    // Makes room before adding, so an address has at most 100 tokens. Entries with equal keys keep
    // the order of their insertion, so the first of them is the oldest.
    if (Accepted && mLoginTokens.count(Token.mFor) >= MOST_TOKENS_OF_AN_ADDRESS)
        mLoginTokens.erase(mLoginTokens.lower_bound(Token.mFor));
    if (Accepted)
        mLoginTokens.emplace(Token.mFor, Token.mBytes);
    Reply(Request, Accepted);
}

void cConfigManager::AuthenticateByToken(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    // A token is looked up under the address that the connection comes from, so it is of no use
    // from elsewhere. Without an address there is nothing to look under.
    const std::string Address = AddressOfConnection(Request.mConnectionId);
    cFieldReader Reader(Request.mData.get(), Request.mLength);
    QByteArray Token;
    BytesField(Reader, Token, SECRET_SIZE);
    if (Address.empty() || !Reader.Complete())
        return Reply(Request, false);

    const auto [First, End] = mLoginTokens.equal_range(Address);
    const auto Stored = std::find_if(First, End, [&](const auto &Entry) { return Entry.second == Token; });
    if (Stored == End)
        return Reply(Request, false);
    // A token is good for one login.
    mLoginTokens.erase(Stored);
    // A peer that may already run layouts keeps its own user, since the token would only narrow
    // its rights. The token is spent all the same.
    if (!HasRight(Peer, RUN_LAYOUTS)) {
        Peer.mUser = ADMINISTRATOR;
        Peer.mHasOnlyToken = true;
        Peer.mProven = GetUserProfiles()[ADMINISTRATOR];
    }
    Reply(Request, true);
}

void cConfigManager::CheckForAllowUserLists()
{
    QFile File(mConfigPath);
    // A file that is missing or cannot be opened counts as not allowing the list.
    mUserListAllowed = File.open(QFile::ReadOnly) && AllowsUserList(File);
}

sUserList cConfigManager::GetUserList() const
{
    sUserList List;
    for (const cUserProfile &User : GetUserProfiles()) {
        // When the list is not allowed the answer is an empty list, not a refusal. The second
        // value tells whether the user has a password other than the blank one.
        if (mUserListAllowed && User.mActive)
            List.mUsers.push_back({User.mName, User.mPassword != cEncryption::GetBlankPassword()});
    }
    return List;
}

// The configuration.

void cConfigManager::ReplyToGetFullConfig(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    const bool MayRead = HasRight(Peer, READ_AND_REPLACE_ALL);
    if (MayRead && Request.mLength > 0)
        ERR_TRACE("Unexpected message size");
    else if (MayRead && mReplyWorker.AddFullReplyToQueue(sObjectAddress::SenderOf(Request)))
        return;
    Reply(Request, false);
}

void cConfigManager::ReplyToGetRunnerConfig(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    sRunnerRequest Wanted;
    if (!HasRight(Peer, RUN_LAYOUTS) || !UnpackExactly(Request, Wanted))
        return Reply(Request, false);
    // The first device type that a peer names stays with it for later notices, while this answer
    // is cut for the type named in the request.
    Peer.mDeviceType = Peer.mDeviceType.value_or(Wanted.mDeviceType);
    if (!mReplyWorker.AddRunnerReplyToQueue(sObjectAddress::SenderOf(Request), RunnerOf(Peer, Wanted.mDeviceType),
                                            Wanted.mHeldResourceIds))
        Reply(Request, false);
}

void cConfigManager::AddRunnerToInformList(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    // There is no reply, so a client without the right does not learn that it was left out.
    if (UBYTE DeviceType = 0; HasRight(Peer, RUN_LAYOUTS) && Request.GetValues(DeviceType))
        Peer.mDeviceType = Peer.mDeviceType.value_or(DeviceType);
}

sRunner cConfigManager::RunnerOf(const sConfigPeer &Peer, UBYTE DeviceType) const
{
    // The peer must have a user. The request handler has just checked that, and AnnounceScene may
    // rely on it because a device type is set only behind the same check.
    return {DeviceType, GetUserProfiles()[*Peer.mUser].mName};
}

void cConfigManager::AddSyncClientToInformList(const cZuNetMessage &, sConfigPeer &Peer)
{
    // Asking again without the right takes the client off the list.
    Peer.mIsSyncClient = HasRight(Peer, RUN_LAYOUTS);
}

// Takes one part of an upload. Part 0 opens it, further parts must come from the same client, and
// each accepted part is answered with its progress. The final status comes later from WatchUpload.
void cConfigManager::StoreConfig(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    const sObjectAddress Client = sObjectAddress::SenderOf(Request);
    sEnvelope Envelope;
    if (!HasRight(Peer, READ_AND_REPLACE_ALL))
        return Send(Client, M_MANAGER_STATUS, UWORD(STATUS_NOT_AUTHENTICATED));
    if (!UnpackExactly(Request, Envelope))
        return Send(Client, M_MANAGER_STATUS, UWORD(STATUS_SEQUENCE_ERROR));

    if (Envelope.mPart == 0) {
        // A new start makes the next stray part worth a trace again.
        Peer.mHasSentStrayPart = false;
        // There is one upload at a time, and a second start is refused even from the owner of the
        // first.
        if (mUpload)
            return Send(Client, M_MANAGER_STATUS, UWORD(STATUS_BUSY));
        mUpload.emplace(mConfigPath, Client, Envelope.mLast);
    } else if (!mUpload || Client != mUpload->mOwner) {
        // Clients send ahead of the answers: after a refusal a hundred more parts come, which would fill the log.
        const bool IsFirst = !std::exchange(Peer.mHasSentStrayPart, true);
        if (IsFirst && !mUpload)
            ERR_TRACE("Received unexpected sequence number %d", Envelope.mPart);
        else if (IsFirst)
            ERR_TRACE("Received unexpected data from connection %d, source %d", Client.mConnectionId, Client.mHandle);
        return;
    }

    const eStatusCodes Status = mUpload->Take(Envelope);
    if (Status == STATUS_OK)
        return Send(Client, M_UPLOAD_PROGRESS, Envelope.mPart, Envelope.mLast);
    // After a sequence error the upload stays open for the right part, until it is abandoned or
    // its connection ends. Other errors end it here, which frees the place for a new one.
    if (Status != STATUS_SEQUENCE_ERROR)
        mUpload.reset();
    Send(Client, M_MANAGER_STATUS, UWORD(Status));
}

void cConfigManager::WatchUpload()
{
    // Copied, because the owner is part of the upload and goes with it at the reset below.
    const sObjectAddress Owner = mUpload->mOwner;
    // Without an outcome yet, the next tick looks again.
    const std::optional<eStatusCodes> Status = mUpload->IsAbandoned() ? STATUS_SEQUENCE_ERROR : mUpload->TakeOutcome();
    if (!Status)
        return;
    mUpload.reset();
    Send(Owner, M_MANAGER_STATUS, UWORD(*Status));
    if (Status == STATUS_OK)
        UpdatedConfigFile(Owner.mConnectionId);
}

void cConfigManager::UpdatedConfigFile(UWORD UploaderConnection)
{
    // The new file may allow or forbid the user list, so the kept answer is renewed before clients
    // are told.
    CheckForAllowUserLists();
    InformEverybody(CONFIGURATION_PRESENT.mId, true);
    for (const auto &[Client, Peer] : mPeers) {
        // Runners are told wherever they are. Sync clients on the uploader's connection are left
        // out, since the file came from there.
        if (Peer.mDeviceType || (Peer.mIsSyncClient && Client.mConnectionId != UploaderConnection))
            Send(Client, M_CONFIG_UPDATED);
    }
}

// Request paths.

void cConfigManager::ReplyToRequestNameParam(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    sPathRequest Asked;
    if (!UnpackExactly(Request, Asked))
        return;
    if (Asked.mPath.empty()) {
        ERR_TRACE("Unexpected message size");
        return;
    }
    const bool IsLoggedIn = HasRight(Peer, RUN_LAYOUTS);
    // Before login the reply has an empty resolution, so it does not show whether the path exists.
    const sPathReply Answer = {Asked.mRequestId,
                               IsLoggedIn ? GetNetObjectNameAndParameter(Asked.mPath) : sResolution()};
    // Tested before the path is remembered, so a path whose answer cannot be sent is not watched
    // either.
    if (!FitsInMessage(Answer)) {
        ERR_TRACE("Message length error");
        return;
    }
    // A path asked for before login is kept, and SendNameParamChanges passes over it until the
    // peer has the right. Without a login the number and length of such paths are limited; a
    // logged in peer has no such limit here.
    if (IsLoggedIn || (Peer.mPaths.size() < MOST_PATHS_BEFORE_LOGIN && Asked.mPath.size() <= LONGEST_PATH_BEFORE_LOGIN))
        Peer.mPaths.insert(Asked.mPath);
    Send(sObjectAddress::SenderOf(Request), M_NAME_PARAM_REPLY, Answer);
}

void cConfigManager::ForgetNameParam(const cZuNetMessage &Request, sConfigPeer &Peer)
{
    if (sText Path; UnpackRecord(Request, Path))
        Peer.mPaths.erase(Path.mText);
}

void cConfigManager::SendNameParamChanges(const tResolver &Before)
{
    for (const auto &[Client, Peer] : mPeers) {
        if (!HasRight(Peer, RUN_LAYOUTS))
            continue;
        for (const std::string &Path : Peer.mPaths) {
            // Resolved as things stand now and compared with what Before gives for the same path,
            // so the caller must pass a resolver that still answers from the earlier state.
            // Unchanged paths send nothing.
            const sPathUpdate Update = {Path, GetNetObjectNameAndParameter(Path)};
            if (Update.mResolution == Before(Path))
                continue;
            if (FitsInMessage(Update))
                Send(Client, M_NAME_PARAM_UPDATE, Update);
            else
                ERR_TRACE("Invalid length");
        }
    }
}

// Scenes.

void cConfigManager::LastSceneRecalledChanged(UWORD Scene)
{
    // Each change starts the countdown afresh: changes at ticks 0 and 30 lead to one notice at
    // about tick 81. Recalling the same scene again leaves the countdown alone.
    if (std::exchange(mLastRecalledScene, Scene) != Scene)
        mSettleTicks = SETTLE_TICKS;
}

void cConfigManager::SceneHeaderChanged(UWORD Scene)
{
    // Headers change for other reasons than the name too. Comparing with the announced name lets
    // through only a new name of the current scene, which is announced without waiting.
    if (Scene == mLastRecalledScene && GetSceneName(Scene) != mAnnouncedSceneName)
        AnnounceScene();
}

void cConfigManager::AnnounceScene()
{
    cReplyWorkerThread::tRunners Runners;
    for (const auto &[Client, Peer] : mPeers) {
        // Clients that never gave a device type are no runners and get nothing.
        if (Peer.mDeviceType)
            Runners[Client] = RunnerOf(Peer, *Peer.mDeviceType);
    }
    // Kept so that SceneHeaderChanged can tell whether the runners already know the name.
    mAnnouncedSceneName = GetSceneName(mLastRecalledScene);
    mReplyWorker.SetCurrentSceneNumberAndName({mLastRecalledScene, mAnnouncedSceneName}, Runners);
}

} // namespace CustomController
