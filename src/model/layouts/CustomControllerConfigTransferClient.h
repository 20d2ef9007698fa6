#pragma once

#include "EditorCustomControllerConfigClient.h"

#include "model/identity/UserProfile.h"
#include "zunet/objects/PollLocked.h"

/// Carries a unit's custom-controller configuration into a folder and back, for backups, and knows whether the unit has
/// one. Made and deleted under the poll lock; deleting it abandons a transfer. Its signals come from the event loop.
class cCustomControllerConfigTransferClient : public QObject, private cNetObject {
    Q_OBJECT

public:
    explicit cCustomControllerConfigTransferClient(const std::string &ManagerPath);
    ~cCustomControllerConfigTransferClient() override { Unregister(); }

    bool UnitHasConfig() const { return mUnitHasConfig; }

    /// Both log in as that user, and are false while a transfer runs. One that hears nothing for 30 s fails.
    bool DownloadConfig(const QString &Folder, const cUserProfile &User);
    bool UploadConfig(const QString &Folder, const cUserProfile &User);
    /// From 0 to 1; 0 without a transfer.
    float Progress() const { return mProgress; }

signals:
    void progressChanged();
    void uploadComplete();
    void downloadComplete();
    /// Reason is for the user.
    void uploadError(const QString &Reason);
    void downloadError(const QString &Reason);
    void unitHasConfigChanged();

private:
    enum eDirection { DOWNLOAD, UPLOAD };

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;

    bool Start(eDirection Direction, const QString &Folder, const cUserProfile &User);
    void LogIn();
    void Transfer();
    void Heard();
    void StoreDownload();
    QString FailureText() const;
    void End(const QString &Error = {});

    const std::string mManagerPath;
    std::atomic<bool> mUnitHasConfig = false;

    /// Exactly while a transfer runs.
    std::optional<cPollLocked<cEditorCustomControllerConfigClient>> mClient;
    /// Takes the client's signals: those that are still on their way at the end of a transfer are dropped.
    QObject mReceiver;
    eDirection mDirection = DOWNLOAD;
    CustomController::sLoginDigests mLogin;
    QString mFilePath;
    float mProgress = 0;
    /// Until the transfer is given up; 0 without one. Under the poll lock.
    int mTicksLeft = 0;
};
