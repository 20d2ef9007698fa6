/*
 * Moves a unit's configuration between a file and the unit's manager, one transfer at a time.
 * Start makes the client and ties its signals to the steps: a found manager leads to LogIn, a
 * login to Transfer, and a finished download to StoreDownload. Success, failure and silence all
 * arrive at End, which deletes the client and emits one result signal. The steps run in the event
 * loop, while ActionTick counts down the silence, so mTicksLeft is shared under the poll lock.
 * Apart from transfers, a link keeps mUnitHasConfig up to date.
 */
#include "CustomControllerConfigTransferClient.h"

#include "base/FileLocations.h"
#include "base/ReplaceFile.h"
#include "zunet/objects/ActionTickDriver.h"
#include "zunet/objects/SystemBuilder.h"

#include <QCoreApplication>
#include <QDir>
#include <QXmlStreamReader>

using namespace CustomController;

namespace {

constexpr int MOST_SILENT_TICKS = 30000 / cActionTickDriver::TICK_MILLISECONDS;

/// A unit without layouts may have an empty file.
bool IsWhole(const QByteArray &Config)
{
    QXmlStreamReader Reader(Config);
    Reader.setNamespaceProcessing(false);
    // atEnd is also true after an error, so damaged XML ends the loop as well.
    while (!Reader.atEnd())
        Reader.readNext();
    // The reader reports an error for empty input, hence the separate test.
    return Config.isEmpty() || !Reader.hasError();
}

} // namespace

cCustomControllerConfigTransferClient::cCustomControllerConfigTransferClient(const std::string &ManagerPath)
    : cNetObject("SM CC Config Transfer Client", 0, true), mManagerPath(ManagerPath)
{
    gSystemBuilder->AddLinkCommandToList({.mSourceParam = CONFIGURATION_PRESENT.mId,
                                          .mDestParam = CONFIGURATION_PRESENT.mId,
                                          .mSourcePath = ManagerPath,
                                          .mDestinationPath = GetName(),
                                          .mSync = true});
}

void cCustomControllerConfigTransferClient::EntrypointMessage(cZuNetMessage &Message)
{
    if (Message.mMethod != CONFIGURATION_PRESENT.mId)
        return cNetObject::EntrypointMessage(Message);
    if (bool Present = false; Message.GetValues(Present)) {
        mUnitHasConfig = Present;
        // Queued, so that the signal comes from the event loop and not from the thread that
        // delivers the message. mUnitHasConfig is atomic for the same reason.
        QMetaObject::invokeMethod(this, &cCustomControllerConfigTransferClient::unitHasConfigChanged,
                                  Qt::QueuedConnection);
    }
}

void cCustomControllerConfigTransferClient::ActionTick()
{
    // Only the step from 1 to 0 gives up, so it happens once per transfer; 0 stands for no
    // countdown. The call is posted to mReceiver, which lets End drop it if the transfer finishes
    // first.
    if (mTicksLeft > 0 && --mTicksLeft == 0)
        QMetaObject::invokeMethod(
            &mReceiver, [this] { End(tr("The unit has stopped answering.")); }, Qt::QueuedConnection);
}

bool cCustomControllerConfigTransferClient::DownloadConfig(const QString &Folder, const cUserProfile &User)
{
    return Start(DOWNLOAD, Folder, User);
}

bool cCustomControllerConfigTransferClient::UploadConfig(const QString &Folder, const cUserProfile &User)
{
    return Start(UPLOAD, Folder, User);
}

bool cCustomControllerConfigTransferClient::Start(eDirection Direction, const QString &Folder, const cUserProfile &User)
{
    using tClient = cCustomControllerConfigClient;
    if (mClient)
        return false;
    const cPollLock Lock;
    mDirection = Direction;
    // Kept until LogIn, because the manager has to be found first.
    mLogin = sLoginDigests::Of(User.mName, User.mPassword);
    mFilePath = QDir(Folder).filePath(cFileLocations::CustomControllerConfigFilename());
    mTicksLeft = MOST_SILENT_TICKS;
    tClient &Client = *mClient.emplace("SM CC Config Client", CLIENT_VERSION);

    // Queued, because the end of a transfer deletes the client, which must have left its signal by then.
    const auto On = [&](auto Signal, auto Slot) { connect(&Client, Signal, &mReceiver, Slot, Qt::QueuedConnection); };
    On(&tClient::SeekSuccessful, [this] { LogIn(); });
    On(&tClient::Authenticated, [this] { Transfer(); });
    On(&tClient::DownloadConfigSuccessful, [this] { StoreDownload(); });
    On(&tClient::UploadConfigSuccessful, [this] { End(); });
    // ConnectionTerminated is also the name of a method with two arguments, so qOverload picks the
    // signal. FailureText runs before End does, while the client it asks still exists.
    for (const auto Failure : {&tClient::SeekFailed, &tClient::AuthenticationFailed, &tClient::DownloadConfigFailed,
                               &tClient::UploadConfigFailed, qOverload<>(&tClient::ConnectionTerminated)})
        On(Failure, [this] { End(FailureText()); });
    for (const auto Step : {&tClient::DownloadProgress, &tClient::UploadProgress}) {
        On(Step, [this](float Fraction) {
            Heard();
            mProgress = Fraction;
            emit progressChanged();
        });
    }
    // Comes after the connections, so that no answer is missed.
    Client.SeekManager(mManagerPath);
    return true;
}

void cCustomControllerConfigTransferClient::Heard()
{
    // ActionTick changes the same counter outside the event loop.
    const cPollLock Lock;
    mTicksLeft = MOST_SILENT_TICKS;
}

void cCustomControllerConfigTransferClient::LogIn()
{
    Heard();
    (*mClient)->Authenticate(ToBase64(mLogin.mName), ToBase64(mLogin.mPassword));
}

void cCustomControllerConfigTransferClient::Transfer()
{
    Heard();
    if (mDirection == DOWNLOAD)
        return (*mClient)->DownloadConfig();
    QFile File(mFilePath);
    const QByteArray Data = File.open(QFile::ReadOnly) ? File.readAll() : QByteArray();
    // Data is empty both for an empty file and for one that can't be opened; only the file's error
    // tells them apart. An empty file is uploaded.
    if (File.error() != QFile::NoError)
        return End(tr("%1 can't be read: %2.").arg(mFilePath, File.errorString()));
    (*mClient)->UploadConfig(Data);
}

void cCustomControllerConfigTransferClient::StoreDownload()
{
    const QByteArray Data = (*mClient)->DownloadedConfigData();
    // No unit would take it back.
    if (!IsWhole(Data))
        return End(tr("They are damaged on the unit. Send them again from their editor, or save without them."));
    cReplacementFile File(mFilePath, cReplacementFile::eDontWait);
    // Stops at the first step that fails. A write of fewer bytes than Data has counts as a
    // failure, so Replace is reached only with everything written.
    if (File.Create() && File.write(Data) == Data.size() && File.Replace())
        End();
    else
        End(File.ErrorText());
}

QString cCustomControllerConfigTransferClient::FailureText() const
{
    switch ((*mClient)->FailureReasonCode()) {
    case cCustomControllerConfigClient::CONNECTION_LOST:
        return tr("The connection to the unit has ended.");
    case cCustomControllerConfigClient::LOGIN_REFUSED:
        return tr("The unit does not accept your password any more.");
    case cCustomControllerConfigClient::MANAGER_BUSY:
        return tr("Somebody else is changing them.");
    case cCustomControllerConfigClient::TRANSFER_REFUSED:
        return mDirection == UPLOAD ? tr("The unit has not stored them. Is its disk full?")
                                    : tr("The unit can't read them.");
    default:
        return tr("The unit can't be reached.");
    }
}

void cCustomControllerConfigTransferClient::End(const QString &Error)
{
    {
        // The block ends before the signals are emitted, so their receivers don't run under this
        // lock.
        const cPollLock Lock;
        mTicksLeft = 0;
        mClient.reset();
    }
    // Slots still queued would use the deleted client, and a second failure would report twice.
    // This has to follow the reset: with no client and no countdown, nothing new is posted for
    // this transfer.
    QCoreApplication::removePostedEvents(&mReceiver);
    mProgress = 0;
    // Comes last, when mClient is empty, so a receiver may start the next transfer at once.
    if (Error.isEmpty())
        emit mDirection == DOWNLOAD ? downloadComplete() : uploadComplete();
    else
        emit mDirection == DOWNLOAD ? downloadError(Error) : uploadError(Error);
}
