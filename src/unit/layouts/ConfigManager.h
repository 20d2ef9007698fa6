#pragma once

#include "ConfigUpload.h"
#include "ReplyWorkerThread.h"
#include "SecondaryUnitAuthenticator.h"

#include "model/identity/UserProfile.h"

#include <deque>

namespace CustomController {

/// Tells clients which protocol the manager speaks.
class cConfigManagerVersion : public cNetObject {
public:
    cConfigManagerVersion() : cNetObject(MANAGER_VERSION.mName, MANAGER_VERSION.mParameters) { }
    ~cConfigManagerVersion() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
};

/// Fills the login screens of runners.
class cUserListServer : public cNetObject {
public:
    explicit cUserListServer(std::function<sUserList()> GetUsers);
    ~cUserListServer() override { Unregister(); }

    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    const std::function<sUserList()> mGetUsers;
};

/// Keeps the unit's configuration for custom controllers, takes new ones, and serves it to those who have logged in.
/// Whoever derives knows the unit: its users, its scenes, and what request paths stand for.
class cConfigManager : public cNetObject {
public:
    explicit cConfigManager(const QString &ConfigPath);

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

protected:
    using tResolver = std::function<sResolution(const std::string &Path)>;

    /// The administrator is the first.
    virtual std::vector<cUserProfile> GetUserProfiles() const = 0;
    virtual std::string GetSceneName(UWORD Scene) const = 0;
    virtual sResolution GetNetObjectNameAndParameter(const std::string &Path) const = 0;

    /// Tells those who have logged in of each of their paths that stands for something else now than it did before.
    void SendNameParamChanges(const tResolver &Before);

private:
    /// All that is known of a client; it goes with the client's connection.
    struct sConfigPeer {
        /// Who has logged in, and whether with a token. That lets a runner in, and no further.
        std::optional<std::size_t> mUser;
        bool mHasOnlyToken = false;
        /// The user at the login. Who has another name and another password since then is somebody else.
        cUserProfile mProven;
        /// Good for one answer.
        std::optional<QByteArray> mChallenge;
        /// Of a runner: the one with which it first registered.
        std::optional<UBYTE> mDeviceType;
        bool mIsSyncClient = false;
        /// Since it last began an upload. Only the first such part is traced.
        bool mHasSentStrayPart = false;
        std::set<std::string> mPaths;
    };
    /// What a client may do. Each right includes those before it.
    enum eRight { RUN_LAYOUTS, READ_AND_REPLACE_ALL, LEAVE_TOKENS };

    /// What it is now: rights are withdrawn while somebody is logged in.
    bool HasRight(const sConfigPeer &Peer, eRight Right) const;
    sConfigPeer *FindPeer(sObjectAddress Client);

    // Requests, in the order of their methods.
    void ReplyToGetRunnerConfig(const cZuNetMessage &Request, sConfigPeer &Peer);
    void ReplyToGetFullConfig(const cZuNetMessage &Request, sConfigPeer &Peer);
    void StoreConfig(const cZuNetMessage &Request, sConfigPeer &Peer);
    void ReplyToRequestNameParam(const cZuNetMessage &Request, sConfigPeer &Peer);
    void Authenticate(const cZuNetMessage &Request, sConfigPeer &Peer);
    void ForgetNameParam(const cZuNetMessage &Request, sConfigPeer &Peer);
    void AddSyncClientToInformList(const cZuNetMessage &Request, sConfigPeer &Peer);
    void AuthenticatePart2(const cZuNetMessage &Request, sConfigPeer &Peer);
    void GetRunnerLoginToken(const cZuNetMessage &Request, sConfigPeer &Peer);
    void SetRunnerLoginToken(const cZuNetMessage &Request, sConfigPeer &Peer);
    void AuthenticateByToken(const cZuNetMessage &Request, sConfigPeer &Peer);
    void AddRunnerToInformList(const cZuNetMessage &Request, sConfigPeer &Peer);

    /// The runner's layouts are those of who is logged in now, by the name that the user has now.
    sRunner RunnerOf(const sConfigPeer &Peer, UBYTE DeviceType) const;
    void WatchUpload();
    void UpdatedConfigFile(UWORD UploaderConnection);
    void StartAuthenticators();
    void CheckForAllowUserLists();
    sUserList GetUserList() const;

    void LastSceneRecalledChanged(UWORD Scene);
    void SceneHeaderChanged(UWORD Scene);
    void AnnounceScene();

    void Send(sObjectAddress Client, UWORD Method, const auto &...Values);

    const QString mConfigPath;
    bool mUserListAllowed = false;
    std::map<sObjectAddress, sConfigPeer> mPeers;
    /// By the address from which each may be used, once.
    std::multimap<std::string, QByteArray> mLoginTokens;
    std::optional<cConfigUpload> mUpload;

    UWORD mLastRecalledScene = NO_SCENE;
    /// Until runners hear of the last scene; 0 when they have.
    int mSettleTicks = 0;
    std::string mAnnouncedSceneName;

    cReplyWorkerThread mReplyWorker{mConfigPath, GetHandle()};
    cUserListServer mUserListServer{[this] { return GetUserList(); }};
    cConfigManagerVersion mVersion;
    std::list<cSecondaryUnitAuthenticator> mAuthenticators;
    /// What waits until an authenticator has finished.
    std::deque<cSecondaryUnitAuthenticator::sRequest> mTokenRequests;
};

} // namespace CustomController
