#include "UpdaterBackend.h"

#include "base/FileLocations.h"
#include "base/UnitTypeNames.h"
#include "model/identity/Encryption.h"
#include "zunet/objects/SystemBuilder.h"

using namespace nUpdate;
using namespace nZemUnitType;
using namespace std::chrono_literals;

namespace {

constexpr int SECONDS_BEFORE_SEARCH = 30;
constexpr UBYTE ATTEMPTS_AFTER_RESTART = 60;
constexpr int SECONDS_FOR_STATUS = 5;

/// "V1.30" is 1, 3 and 0; what is no digit is -1.
std::array<int, 3> DigitsOf(const QString &Version)
{
    if (!Version.startsWith('V') || Version.size() < 5)
        return {};
    return {Version[1].digitValue(), Version[3].digitValue(), Version[4].digitValue()};
}

QString Latin1(const std::string &Text)
{
    return QString::fromLatin1(Text.c_str());
}

/// What a sender of another thread, or one that Then deletes, has signalled counts only while the sender is there.
void WhileThere(const std::shared_ptr<void> &Owner, auto *Sender, auto Signal, QObject *Receiver, auto Then)
{
    // It takes as many of the signal's arguments as Then does.
    const auto IfStillThere = [ Then, Which = std::weak_ptr(Owner) ](
        const auto &...Arguments) requires std::invocable<decltype(Then), decltype(Arguments)...>
    {
        if (!Which.expired())
            Then(Arguments...);
    };
    QObject::connect(Sender, Signal, Receiver, IfStillThere, Qt::QueuedConnection);
}

} // namespace

cUpdaterBackend::cUpdaterBackend(cMainView &MainView) : mMainView(MainView)
{
    connect(&mSeconds, &QTimer::timeout, this, &cUpdaterBackend::ProgressTick);
    connect(&mLinkWatch, &QTimer::timeout, this, &cUpdaterBackend::StartUploadOnceLinked);
}

bool cUpdaterBackend::hasPackagedFirmware() const
{
    return QFile(cFileLocations::PackagedFirmwareVersionPath()).open(QIODevice::ReadOnly);
}

QString cUpdaterBackend::unitTypeString() const
{
    return mUnitType == NUMBER_OF_ZEM_UNIT_TYPES ? "" : UNIT_MODEL_NAMES[mUnitType];
}

bool cUpdaterBackend::isDowngrade() const
{
    auto Uploaded = DigitsOf(mUploadedUnit);
    auto Current = DigitsOf(mCurrentUnit);
    if (Uploaded.back() < 0 || Current.back() < 0)
        Uploaded.back() = Current.back();
    return Uploaded < Current;
}

void cUpdaterBackend::checkDottedAddress(const QString &UnitName)
{
    mAddressCheck = std::make_shared<cDottedIPAddressConnectionCheck>(UnitName);
    const auto Answer = [this](auto Signal, bool Reachable) {
        WhileThere(mAddressCheck, mAddressCheck.get(), Signal, this, [this, Reachable] {
            mAddressCheck.reset();
            emit dottedAddressChecked(Reachable);
            if (!Reachable)
                emit mMainView.ShowDialog(tr("Unable to contact unit"), false);
        });
    };
    Answer(&cDottedIPAddressConnectionCheck::ConnectedSuccessSignal, true);
    Answer(&cDottedIPAddressConnectionCheck::ConnectionFailureSignal, false);
    mAddressCheck->RunTest();
}

void cUpdaterBackend::uploadPackagedFirmware(const QString &UnitName, const QString &AdminPassword)
{
    UploadFirmwareFile(UnitName, {}, AdminPassword);
}

void cUpdaterBackend::uploadFirmware(const QString &UnitName, const QUrl &Location, const QString &AdminPassword)
{
    UploadFirmwareFile(UnitName, Location.isLocalFile() ? Location.toLocalFile() : Location.toString(), AdminPassword);
}

void cUpdaterBackend::UploadFirmwareFile(const QString &UnitName, const QString &Path, const QString &AdminPassword)
{
    if (mMirror)
        ERR_TRACE("Attempting to begin upload of update file while still linked to previous update unit");
    Release();
    mUnitName = cTexts::UNIT_NAME.kept(UnitName);
    mPath = Path;
    mDigest = cEncryption::EncryptPassword(AdminPassword);
    mCurrentUnit = mCurrentController = mUploadedUnit = mUploadedController = "";
    mRestartSeconds = 0;
    FindUnit(cDiscoveryObject::USUAL_ATTEMPTS, &cUpdaterBackend::LinkToUnit);
    Enter(eFinding, tr("Connecting to Unit..."));
}

void cUpdaterBackend::FindUnit(UBYTE Attempts, void (cUpdaterBackend::*Then)())
{
    const cPollLock Lock;
    mDiscovery.reset();
    mDiscovery = std::make_shared<cPollLocked<cDiscoveryObject>>(mUnitName.toLatin1().toStdString(), Attempts,
                                                                 "SM Updater Discovery Object");
    cDiscoveryObject *const Discovery = &**mDiscovery;
    WhileThere(mDiscovery, Discovery, &cDiscoveryObject::InitialEnquiryCompleteSignal, this,
               [=, this] { (this->*Then)(); });
    WhileThere(mDiscovery, Discovery, &cDiscoveryObject::ConnectionEnded, this, [this] { ConnectionEnded(); });
}

void cUpdaterBackend::LinkToUnit()
{
    if (!(*mDiscovery)->IsIdentityFound())
        return CannotBegin(tr("Could not connect to unit"));
    if (const QString WrongUnit = (*mDiscovery)->WrongUnitText(); !WrongUnit.isEmpty())
        return Enter(eFailed, WrongUnit);
    mUnitType = (*mDiscovery)->GetUnit().mUnitType;
    mMACAddress = (*mDiscovery)->GetUnit().mMACAddress;
    if (mPath.isEmpty() && mUnitType == NUMBER_OF_ZEM_UNIT_TYPES)
        return CannotBegin(tr("Unknown unit type"));
    if (mPath.isEmpty())
        mPath =
            mUnitType == ZEM_64_VARROW ? cFileLocations::VarrowFirmwarePath() : cFileLocations::TindleFirmwarePath();

    mMirror.emplace("SM Updater Backend", UploaderPath(), OBJECT.mParameters);
    const auto Accepted = [this](const sVersions &Versions) { ReadyToBegin(Versions); };
    const auto Refused = [this](const sReason &Reason) {
        const auto Tell = [this, Text = Latin1(Reason.mText)] {
            // Every subscriber hears of each refusal, also of those that others get.
            if (mPhase == eUploading)
                CannotBegin(Text);
        };
        // An upload that has failed is about to say why: the unit does not.
        QMetaObject::invokeMethod(this, Tell, Qt::QueuedConnection);
    };
    mMirror->Follow(ACCEPTED, Accepted, cUnitMirror::eNotice);
    mMirror->Follow(REFUSED, Refused, cUnitMirror::eNotice);
    for (const auto &Command : {BEGIN, CANCEL, AUTHORISE})
        mMirror->LinkToUnit(Command);
    mLinkWatch.start(10ms);
    Enter(eLinking, mStatus);
}

void cUpdaterBackend::StartUploadOnceLinked()
{
    if (gSystemBuilder->IsBusy())
        return;
    mLinkWatch.stop();
    // Ahead of the package: a small one is complete with its first packet.
    mMirror->Send(AUTHORISE, mDigest);
    mUpload = std::make_shared<cUnitUpload>("SM UpdaterFile Sender", UploaderPath());
    connect(mUpload.get(), &cUnitUpload::ProgressChanged, this, &cUpdaterBackend::UploadProgressed);
    WhileThere(mUpload, mUpload.get(), &cUnitUpload::Failed, this,
               [this](const QStringList &, const QString &Reason) { UploadFailed(Reason); });
    mPhase = eUploading;
    mUpload->Send({mPath}, {PACKET.mId});
}

void cUpdaterBackend::UploadProgressed()
{
    if (mPhase == eUploading)
        Enter(eUploading, mUpload->IsUploading() ? tr("Uploading... %1%").arg(uploadProgress() * 100, 0, 'f', 0)
                                                 : tr("Extracting firmware..."));
}

void cUpdaterBackend::ReadyToBegin(const sVersions &Versions)
{
    if (mPhase != eUploading)
        return;
    mCurrentUnit = Latin1(Versions.mRunning.mUnit);
    mCurrentController = Latin1(Versions.mRunning.mController);
    mUploadedUnit = Latin1(Versions.mUploaded.mUnit);
    mUploadedController = Latin1(Versions.mUploaded.mController);
    Enter(eReady, isDowngrade() ? "" : tr("Press OK to proceed with update"));
}

void cUpdaterBackend::CannotBegin(const QString &Reason)
{
    Enter(eFailed, tr("Unable to update (%1)").arg(Reason));
}

void cUpdaterBackend::UploadFailed(const QString &Reason)
{
    Enter(eFailed, tr("Unable to update (Upload failed)\n") + Reason);
}

void cUpdaterBackend::ConnectionEnded()
{
    if (mPhase == eLinking || mPhase == eUploading)
        UploadFailed(tr("The connection to the unit has ended."));
    else if (mPhase == eReady)
        CannotBegin(tr("Could not connect to unit"));
}

void cUpdaterBackend::confirmUpdate()
{
    if (mPhase != eReady)
        return;
    mMirror->Send(BEGIN);
    mPhase = eRestarting;
    Release();
    Enter(eRestarting, mStatus);
}

void cUpdaterBackend::cancelUpdate()
{
    mAddressCheck.reset();
    if (mPhase != eIdle && mPhase < eSucceeded)
        Enter(mPhase < eRestarting ? eFailed : eIdle, mStatus);
}

void cUpdaterBackend::ProgressTick()
{
    if (mPhase == eLinking || mPhase == eUploading)
        ++mSilentSeconds;
    if (mPhase == eRestarting || mPhase == eVerifying)
        ++mRestartSeconds;
    if (mPhase == eRestarting && mRestartSeconds == SECONDS_BEFORE_SEARCH)
        reestablishConnectionAfterUpdate();
    if (mPhase == eVerifying && ++mSilentSeconds == SECONDS_FOR_STATUS)
        JudgeSilentUnit();
    emit changed();
}

void cUpdaterBackend::reestablishConnectionAfterUpdate()
{
    if (mPhase == eRestarting)
        FindUnit(ATTEMPTS_AFTER_RESTART, &cUpdaterBackend::AskForOutcome);
}

void cUpdaterBackend::AskForOutcome()
{
    if (!(*mDiscovery)->IsIdentityFound())
        return Enter(eFailed, tr("Failed to reconnect to unit (timed out)"));
    // Not all firmware tells its address.
    const std::string &Found = (*mDiscovery)->GetUnit().mMACAddress;
    if (!Found.empty() && !mMACAddress.empty() && Found != mMACAddress)
        return Enter(eFailed, tr("Another unit answered: this computer may be on another network. Log in to the "
                                 "updated unit to see its firmware."));
    mMirror.emplace("SM Updater Backend", UploaderPath(), OBJECT.mParameters);
    const auto Judge = [this](const sStatus &Status) { JudgeStatus(Status); };
    mMirror->Follow(STATUS, Judge, cUnitMirror::eFromUnit);
    Enter(eVerifying, mStatus);
}

void cUpdaterBackend::JudgeStatus(const sStatus &Status)
{
    mCurrentUnit = Latin1(Status.mRunning.mUnit);
    mCurrentController = Latin1(Status.mRunning.mController);
    const auto Fail = [&](const QString &Why) { Enter(eFailed, Why + QString(" (%1)").arg(Status.mCode)); };
    if (Status.mRestartRequired)
        Fail(tr("Unit did not reboot - manual reboot required"));
    else if (!Status.mProblem.mText.empty())
        Fail(Latin1(Status.mProblem.mText));
    else if (!unitBeingUpdatedIsDevMode() && mCurrentUnit != mUploadedUnit)
        Fail(tr("Failed to update"));
    else if (!mCurrentController.isEmpty() && mCurrentController != mUploadedController)
        Fail(tr("Failed to update LPC"));
    else
        Enter(eSucceeded, "");
}

/// Older firmware tells no status, but it has told its version when it was found.
void cUpdaterBackend::JudgeSilentUnit()
{
    mCurrentUnit = Latin1((*mDiscovery)->GetUnit().mVersionText);
    mCurrentController = "";
    if (mCurrentUnit.isEmpty() || DigitsOf(mCurrentUnit) == DigitsOf(mUploadedUnit))
        Enter(eSucceeded, "");
    else
        Enter(eFailed, tr("Failed to update"));
}

void cUpdaterBackend::Enter(ePhase Phase, const QString &Status)
{
    if (Phase == eIdle || Phase >= eSucceeded)
        Release();
    else if (!mSeconds.isActive())
        mSeconds.start(1s);
    mPhase = Phase;
    mStatus = Status;
    mSilentSeconds = 0;
    emit changed();
}

void cUpdaterBackend::Release()
{
    mSeconds.stop();
    mLinkWatch.stop();
    mUpload.reset();
    if (mPhase == eUploading || mPhase == eReady)
        mMirror->Send(CANCEL);
    mMirror.reset();
    mDiscovery.reset();
    mUnitType = NUMBER_OF_ZEM_UNIT_TYPES;
}

std::string cUpdaterBackend::UploaderPath() const
{
    return mUnitName.toLatin1().toStdString() + '/' + OBJECT.mName;
}
