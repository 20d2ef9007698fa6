#pragma once

#include "UserProfileManager.h"

#include "model/protocol/Update.h"
#include "unit/board/CommandRunner.h"
#include "zunet/transport/UploadReceiver.h"

#include <set>

/// "Update Uploader": takes a firmware package, unpacks it and leaves the marks on which the unit's next start installs
/// it. Only a connection that has proved the administrator's password gets further than the upload.
class cUpdateUploader : public cNetObject {
public:
    cUpdateUploader(const std::string &ControllerVersion, const cUserProfileManager &UserProfiles,
                    cCommandRunner &CommandRunner);
    ~cUpdateUploader() override { Unregister(); }

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

private:
    void CheckAdminAuthorisation(const cZuNetMessage &Message);
    void TakePacket(const cZuNetMessage &Packet);
    void UploadFailed(UWORD ConnectionId);
    void UnpackWhatArrived();
    void ExtractAndNotify(UWORD ConnectionId);
    /// What has gone wrong; empty when the versions have been read.
    QString Extract(nUpdate::sFirmware &Uploaded);
    void BeginUpdate(UWORD ConnectionId);
    void CancelUpdate(UWORD ConnectionId);
    void ClearIncomingFile();
    void ClearPackage();
    void Refuse(UWORD ConnectionId, const QString &Reason);

    const nUpdate::sFirmware mRunning;
    const cUserProfileManager &mUserProfiles;
    cCommandRunner &mCommandRunner;
    const QString mBase;
    /// Has a folder of its own: there the name that a sender chooses means nothing.
    cUploadReceiver mReceiver;
    std::set<UWORD> mAuthorised;
    /// The connection whose package has arrived and waits to be unpacked.
    UWORD mArrived = INVALID_CONNECTION;
    /// The connection whose package lies unpacked.
    UWORD mAccepted = INVALID_CONNECTION;
};
