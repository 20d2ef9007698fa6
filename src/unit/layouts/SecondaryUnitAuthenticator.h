#pragma once

#include "model/layouts/ConfigManagerVersionClient.h"
#include "model/layouts/ConfigProof.h"
#include "zunet/transport/TemporaryConnection.h"

namespace CustomController {

/// Where a connection comes from; empty for this process and for one that has ended.
std::string AddressOfConnection(UWORD ConnectionId);

/// Gets a runner into another unit without telling it the password: logs in there as the administrator, leaves a token
/// for the runner's address, and gives the runner that token.
class cSecondaryUnitAuthenticator : private cSeekObject {
public:
    struct sRequest {
        sObjectAddress mRunner;
        /// The runner gets its answer in the manager's name.
        UWORD mManagerHandle;
        /// The other unit as the configuration names it.
        std::string mUnitKey;
        std::string mUnitAddress;
        /// In base64.
        std::string mPasswordDigest;
        /// Or else a unit that is too old for tokens stays closed to the runner.
        bool mMayGetDigest;
    };

    /// Starts at once.
    explicit cSecondaryUnitAuthenticator(const sRequest &Request);
    ~cSecondaryUnitAuthenticator() override;

    /// The runner has its answer, or has gone.
    bool IsFinished() const { return mFinished; }

private:
    void ActionTick() override;
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;
    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

    void SeekManager();
    void VersionManagerCheckComplete(const sManagerVersion &Version);
    void HandleRequestReply(UWORD Request, const cZuNetMessage &Reply);
    void SendRequestToRemoteUnit(UWORD Method, const auto &...Values);
    void SendFailMessage(eReplyFailureCodes Code);
    void Finish(UWORD Method, const auto &Answer);

    const sRequest mRequest;
    const QByteArray mToken = RandomSecret();
    /// Null while the exchange uses a connection that somebody else has opened.
    std::shared_ptr<cTemporaryConnection> mOpenedConnection;
    cConfigManagerVersionClient mVersionClient;
    sObjectAddress mRemoteManager;
    /// The method whose answer is awaited.
    std::optional<UWORD> mPendingRequest;
    int mTicksLeft;
    bool mFinished = false;
};

} // namespace CustomController
