#include "UpdateUploader.h"

#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "base/Version.h"
#include "unit/board/DiskUtilities.h"

using namespace nUpdate;

namespace {

constexpr char INCOMING_FOLDER[] = "Incoming";
constexpr char PACKAGE[] = "Firmware.tar.xz";
constexpr char UNPACKED_FOLDER[] = "Firmware";
constexpr char RESTART_MARK[] = ".reboot_required";
constexpr const char *MARKS[] = {".update_requested", ".dsp_update_on_boot_requested", RESTART_MARK};

/// What went wrong, or nothing.
QString ReadVersion(const QString &Path, const char *Whose, std::string &Version)
{
    QFile File(Path);
    if (!File.open(QIODevice::ReadOnly)) {
        ERR_TRACE("Firmware upload failed - Could not locate %s version file", Whose);
        return QString("Could not locate %1 version file ").arg(Whose);
    }
    Version = File.readLine(MAX_TEXT_LENGTH).trimmed().toStdString();
    return {};
}

} // namespace

cUpdateUploader::cUpdateUploader(const std::string &ControllerVersion, const cUserProfileManager &UserProfiles,
                                 cCommandRunner &CommandRunner)
    : cNetObject(OBJECT.mName, OBJECT.mParameters, true), mRunning{VERSION_TEXT, ControllerVersion},
      mUserProfiles(UserProfiles), mCommandRunner(CommandRunner), mBase(cFileLocations::FirmwareUpdateBase()),
      mReceiver(mBase + INCOMING_FOLDER, RoomForUpload)
{
}

void cUpdateUploader::EntrypointMessage(cZuNetMessage &Message)
{
    // The sender has gone while the message waited, and its rights with it.
    if (Message.mConnectionId == INVALID_CONNECTION && Message.mMethod >= BEGIN.mId)
        return;
    UnpackWhatArrived();
    switch (Message.mMethod) {
    case BEGIN.mId:
        return BeginUpdate(Message.mConnectionId);
    case CANCEL.mId:
        return CancelUpdate(Message.mConnectionId);
    case PACKET.mId:
        return TakePacket(Message);
    case AUTHORISE.mId:
        return CheckAdminAuthorisation(Message);
    default:
        cNetObject::EntrypointMessage(Message);
    }
}

void cUpdateUploader::UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod)
{
    if (SourceMethod != STATUS.mId)
        return cNetObject::UpdateNewObject(ConnectionId, Handle, DestinationMethod, SourceMethod);
    const sStatus Status = {.mRestartRequired = QFile::exists(mBase + RESTART_MARK), .mRunning = mRunning};
    const UBYTE Spare = 0;
    SendValues(ConnectionId, Handle, DestinationMethod, Status, Spare);
}

void cUpdateUploader::ActionTick()
{
    UnpackWhatArrived();
    if (const UWORD Sender = mReceiver.GetConnection(); mReceiver.ActionTick())
        UploadFailed(Sender);
}

void cUpdateUploader::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cNetObject::ConnectionTerminated(ConnectionId, LostComms);
    // The id may soon be another peer's.
    mAuthorised.erase(ConnectionId);
    if (mAccepted == ConnectionId)
        mAccepted = INVALID_CONNECTION;
    if (mArrived == ConnectionId)
        mArrived = INVALID_CONNECTION;
    if (mReceiver.ConnectionTerminated(ConnectionId))
        UploadFailed(ConnectionId);
}

void cUpdateUploader::CheckAdminAuthorisation(const cZuNetMessage &Message)
{
    ULONG Digest = 0;
    if (Message.GetValues(Digest) &&
        Digest == mUserProfiles.GetUserProfile(cUserProfileManager::ADMINISTRATOR).mPassword)
        mAuthorised.insert(Message.mConnectionId);
    else
        InformConnection(Message.mConnectionId, REFUSED.mId, sReason{"Incorrect Admin password"});
}

void cUpdateUploader::TakePacket(const cZuNetMessage &Packet)
{
    if (mAuthorised.contains(Packet.mConnectionId) && !mAuthorised.contains(mReceiver.GetConnection()))
        mReceiver.Cancel();
    if (!mReceiver.IsReceiving() && Packet.mLength > 0) {
        // The password may still come: until then what lies here is safe.
        ClearIncomingFile();
        QDir().mkpath(mBase + INCOMING_FOLDER);
        HISTORY_TRACE("Firmware Upload beginning...");
    }
    const eFilePacket Result = mReceiver.TakePacket(Packet);
    Reply(Packet, cUploadReceiver::IsTaken(Result));
    if (Result == eFileFailed)
        UploadFailed(Packet.mConnectionId);
    else if (Result == eFileReceived)
        mArrived = Packet.mConnectionId;
}

void cUpdateUploader::UploadFailed(UWORD ConnectionId)
{
    HISTORY_TRACE("Firmware Upload error");
    Refuse(ConnectionId, "File upload error");
}

/// Unpacking may take a minute. The reply to the last packet leaves before, when its handler has ended: a sender that
/// waits so long for it gives up.
void cUpdateUploader::UnpackWhatArrived()
{
    if (mArrived != INVALID_CONNECTION)
        ExtractAndNotify(std::exchange(mArrived, INVALID_CONNECTION));
}

void cUpdateUploader::ExtractAndNotify(UWORD ConnectionId)
{
    if (!mAuthorised.contains(ConnectionId)) {
        HISTORY_TRACE("Firmware update halted - incorrect admin password received from SystemManager");
        ClearIncomingFile();
        return Refuse(ConnectionId, "Authentication Error");
    }
    ClearPackage();
    if (!QFile::rename(mReceiver.Path(), mBase + PACKAGE))
        return UploadFailed(ConnectionId);
    sFirmware Uploaded;
    if (const QString Error = Extract(Uploaded); !Error.isEmpty())
        return Refuse(ConnectionId, Error);
    // The marks reach the disk at once. Without this a start after a power cut would install empty files.
    if (const auto Result = mCommandRunner.Run({"sync"}); Result.mExitCode != 0)
        ERR_TRACE("Sync failed %d %s", Result.mExitCode, qPrintable(Result.mErrorText.simplified()));

    mAccepted = ConnectionId;
    InformEverybody(ACCEPTED.mId, sVersions{mRunning, Uploaded});
    HISTORY_TRACE("Firmware update: Current Unit Firmware version %s", mRunning.mUnit.c_str());
    HISTORY_TRACE("Firmware update: Current LPC version %s", mRunning.mController.c_str());
    HISTORY_TRACE("Firmware update: New Unit Firmware version %s", Uploaded.mUnit.c_str());
    HISTORY_TRACE("Firmware update: New LPC version %s", Uploaded.mController.c_str());
    HISTORY_TRACE("Firmware upload complete - Waiting for confirmation to continue with update");
}

QString cUpdateUploader::Extract(sFirmware &Uploaded)
{
    QDir Folder(mBase + UNPACKED_FOLDER);
    if (!Folder.removeRecursively()) {
        HISTORY_TRACE("Firmware Upload failed - Could not remove old firmware folder");
        return "Could not remove old firmware folder ";
    }
    QString Error;
    if (const auto Result = mCommandRunner.Run({"tar", "-xJf", mBase + PACKAGE, "-C", mBase}); Result.mExitCode != 0) {
        const QString Output = Result.mErrorText.simplified();
        ERR_TRACE("Firmware upload - Extract failed %d %s", Result.mExitCode, qPrintable(Output));
        Error = QString("Could not extract firmware %1 %2").arg(Result.mExitCode).arg(Output);
    }
    if (!Folder.exists())
        return Error + "Could not extract firmware";
    if (!Error.isEmpty())
        return Error;
    Error = ReadVersion(Folder.filePath("VarrowUnitVersion"), "Unit", Uploaded.mUnit);
    return Error + ReadVersion(Folder.filePath("VarrowM4Version"), "LPC", Uploaded.mController);
}

void cUpdateUploader::BeginUpdate(UWORD ConnectionId)
{
    if (ConnectionId != mAccepted || !mAuthorised.contains(ConnectionId))
        return Refuse(ConnectionId, "Authentication Error");
    mAuthorised.clear();
    HISTORY_TRACE("Firmware update confirmed, starting update...");
    for (const char *Mark : MARKS) {
        if (!ReplaceFile(mBase + Mark, QByteArray()))
            ERR_TRACE("Could not write file %s", qPrintable(mBase + Mark));
    }
}

void cUpdateUploader::CancelUpdate(UWORD ConnectionId)
{
    const bool IsAdministrator = mAuthorised.erase(ConnectionId) > 0;
    const bool OwnsUpload = mReceiver.GetConnection() == ConnectionId;
    const bool OwnsPackage = mAccepted == ConnectionId;
    if (!IsAdministrator && !OwnsUpload && !OwnsPackage)
        return;
    HISTORY_TRACE("Firmware update cancelled...");
    if (IsAdministrator || OwnsUpload) {
        mReceiver.Cancel();
        ClearIncomingFile();
    }
    if (IsAdministrator || OwnsPackage)
        ClearPackage();
}

void cUpdateUploader::ClearIncomingFile()
{
    QDir(mBase + INCOMING_FOLDER).removeRecursively();
}

void cUpdateUploader::ClearPackage()
{
    mAccepted = INVALID_CONNECTION;
    // The marks stood for this package: nobody has confirmed the next one.
    for (const char *Mark : MARKS)
        QFile::remove(mBase + Mark);
    QDir(mBase + UNPACKED_FOLDER).removeRecursively();
    QFile::remove(mBase + PACKAGE);
}

void cUpdateUploader::Refuse(UWORD ConnectionId, const QString &Reason)
{
    InformConnection(ConnectionId, REFUSED.mId, sReason{("Error: " + Reason).toLatin1().toStdString()});
}
