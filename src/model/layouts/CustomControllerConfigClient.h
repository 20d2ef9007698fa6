#pragma once

#include "ConfigManagerVersionClient.h"
#include "ConfigProof.h"

#include <QObject>

#include <deque>
#include <map>
#include <set>

namespace CustomController {

/// Wants to know what a request path stands for, now and whenever that changes.
class cZuNetWidgetClientInterface {
public:
    virtual ~cZuNetWidgetClientInterface() = default;
    /// Objects of a unit in another process are named with that unit in front.
    virtual void NetObjectNameAndParameterReceived(const sResolution &Resolution) = 0;
};

} // namespace CustomController

/// Talks to the configuration manager of one unit. Seek it, log in after SeekSuccessful, and after Authenticated ask
/// for anything: one login, download or token at a time.
///
/// Made and deleted under the poll lock, which guards its state; its operations take that lock themselves. Signals and
/// listeners are called by the event loop of its own thread.
class cCustomControllerConfigClient : public QObject, protected cSeekObject {
    Q_OBJECT

public:
    using tListener = CustomController::cZuNetWidgetClientInterface;

    enum eFailureReason {
        NO_FAILURE = 0,
        MANAGER_NOT_FOUND = 2,
        CONNECTION_LOST = 3,
        TRANSFER_REFUSED = 4,
        LOGIN_REFUSED = 5,
        MANAGER_BUSY = 6,
        CLIENT_TOO_OLD = 7,
    };

    cCustomControllerConfigClient(const std::string &Name, CustomController::tVersion Version);

    /// By the path of a unit's manager.
    void SeekManager(const std::string &Path);
    /// Logs in with both digests in base64; an old manager gets them as they are.
    void Authenticate(const std::string &NameDigest, const std::string &PasswordDigest);
    void AuthenticateByToken(const QByteArray &Token);
    void RequestLoginToken(const std::string &UnitKey, const std::string &UnitAddress);

    void DownloadConfig();
    /// Waits for SetDownloadHasBeenProcessed of the one before it, whether that succeeded or not.
    void DownloadRunnerConfig(UBYTE DeviceType, const std::set<int> &HeldResourceIds);
    void SetDownloadHasBeenProcessed();
    void UploadConfig(const QByteArray &Data);
    /// For ConfigUpdated and SceneChanged without a download.
    void SendAddMeToRunnerInform(UBYTE DeviceType);

    /// A listener follows one path, until it asks for another or is removed.
    void RequestNetObjectNameAndParameter(const std::string &Path, tListener *Listener);
    void RemoveNetObjectNameAndParameterListener(tListener *Listener);

    int ManagerVersion() const { return mManagerVersion; }
    /// The reason of the last failure.
    eFailureReason FailureReasonCode() const { return mFailureReason; }

signals:
    void SeekSuccessful();
    void SeekFailed();
    void DownloadConfigSuccessful();
    void DownloadConfigFailed();
    void UploadConfigSuccessful();
    void UploadConfigFailed();
    void ConnectionTerminated();
    void ConfigUpdated();
    void SceneChanged();
    void DownloadProgress(float ProgressFraction);
    void Authenticated();
    void AuthenticationFailed();
    void UploadProgress(float ProgressFraction);
    void LoginTokenReceived(QByteArray Token, std::string UnitNameOrIpAddress);
    void LoginTokenFailure(CustomController::eReplyFailureCodes FailureCode, std::string UnitNameOrIpAddress,
                           std::string HashedPasswordFallback);

protected:
    /// Both are called under the poll lock. Bytes that can't be kept end the download.
    virtual void ClearDownloadedConfigDataStorage() = 0;
    virtual bool AddToDownloadedConfigDataStorage(const QByteArray &Data) = 0;

private:
    using tClient = cCustomControllerConfigClient;

    struct sSubscription {
        std::string mPath;
        ULONG mRequestId;
    };

    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;
    void EntrypointMessage(cZuNetMessage &Message) override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

    void VersionManagerCheckComplete(const CustomController::sManagerVersion &Version);
    void HandleRequestReply(const cZuNetMessage &Reply);
    void TakeEnvelope(const cZuNetMessage &Reply, UWORD Request);
    void TakeLoginToken(const cZuNetMessage &Reply);
    void TakeStatus(const cZuNetMessage &Message);
    void TakeUploadProgress(const cZuNetMessage &Message);
    void SendUploadParts(int UpToPart);
    void TellListeners(CustomController::sResolution Resolution, std::function<bool(const sSubscription &)> IsMeant);

    void Send(UWORD Method, const auto &...Values);
    /// For what is answered with M_REPLY_OK or M_REPLY_FAIL.
    void SendRequest(UWORD Method, const auto &...Values);
    /// Emits the signal from the event loop.
    void Post(auto Signal, auto... Arguments);
    void Fail(eFailureReason Reason, void (tClient::*Signal)());

    const CustomController::tVersion mVersion;
    CustomController::cConfigManagerVersionClient mVersionClient;
    CustomController::sObjectAddress mManager;
    std::atomic<int> mManagerVersion = CustomController::sManagerVersion::UNKNOWN;
    std::atomic<eFailureReason> mFailureReason = NO_FAILURE;
    CustomController::sLoginDigests mDigests;

    /// The method whose answer is awaited.
    std::optional<UWORD> mRequest;
    UWORD mNextDownloadPart = 0;
    /// The first is under way, or its data are not processed yet.
    std::deque<CustomController::sRunnerRequest> mRunnerDownloads;
    std::optional<QByteArray> mUpload;
    int mNextUploadPart = 0;

    // The client's own thread only.
    std::map<tListener *, sSubscription> mListeners;
    ULONG mNextRequestId = 0;
};
