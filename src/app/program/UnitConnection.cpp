#include "UnitConnection.h"

#include "PageBackends.h"

#include "app/finding/RecentUnits.h"
#include "app/services/EventLogViews.h"
#include "base/FileLocations.h"
#include "base/Trace.h"
#include "base/UnitTypeNames.h"
#include "base/Version.h"
#include "model/protocol/EchoCanceller.h"
#include "model/protocol/EventLog.h"
#include "zunet/transport/NetworkConnection.h"
#include "zunet/transport/TestDottedIPAddress.h"

#include <QEventLoopLocker>

using namespace nZemUnitType;

namespace {

/// How long a unit that has nothing to show but its log may take to send that.
constexpr int LOG_MILLISECONDS = 10000;

/// How long the unit may take to answer behind the last edits.
constexpr int LAST_EDITS_MILLISECONDS = 5000;

/// Waits until what the user has just changed has gone out. That leaves with the ticks, which a busy computer gives
/// late, so it counts them and not the time. Made and deleted under the poll lock.
class cLastEdits : public QObject, public cNetObject {
public:
    /// Then is called on the parent's thread, unless that has gone.
    cLastEdits(QObject *Parent, std::function<void()> Then)
        : QObject(Parent), cNetObject("SM Last Edits", 0, true), mThen(std::move(Then))
    {
    }
    ~cLastEdits() override { Unregister(); }

    void ActionTick() override
    {
        if (--mTicksLeft == 0)
            QMetaObject::invokeMethod(parent(), mThen, Qt::QueuedConnection);
    }

private:
    const std::function<void()> mThen;
    int mTicksLeft = 5;
    /// Without its window the program goes on until the connection has ended.
    const QEventLoopLocker mStays;
};

/// Units of a model that we know, of this program's version and all of its test versions.
bool IsCompatible(const sUnitInformation &Unit)
{
    const auto IsOurs = [](int Digit, int Place) { return Digit == VERSION_DIGITS[Place] - '0'; };
    return Unit.mUnitType != NUMBER_OF_ZEM_UNIT_TYPES && IsOurs(Unit.mVersionMajor, 0) &&
           (Unit.mVersionLetter != 0 || (IsOurs(Unit.mVersionMinor, 1) && IsOurs(Unit.mVersionThird, 2)));
}

QString HardwareFailureText(UBYTE BootStatus)
{
    switch (BootStatus) {
    case FAILURE_LPC_CONNECTION:
        return QObject::tr("Failed to connect to LPC");
    case FAILURE_MIX_FPGA:
        return QObject::tr("Failed to program Mixer FPGA");
    case FAILURE_TETHER_FPGA:
        return QObject::tr("Failed to program Tether FPGA");
    case FAILURE_IO_PORT_FPGA:
        return QObject::tr("Failed to program I/O Port FPGA");
    default:
        return QObject::tr("Unknown error");
    }
}

/// Follows the text of the end, where the unit did not answer before it.
QString AboutLastChanges()
{
    return '\n' + QObject::tr("It did not answer. Your last changes may arrive late or not at all.");
}

QString DIPSwitchWarning(const sUnitInformation &Unit)
{
    QStringList Set;
    for (std::size_t Switch = 0; Switch < std::size(Unit.mDIPSwitches); ++Switch) {
        if (Unit.mDIPSwitches[Switch])
            Set.append(QString::number(Switch + 1));
    }
    if (Set.isEmpty())
        return {};
    return (Set.size() == 1 ? QObject::tr("DIP Switch %1 Set") : QObject::tr("DIP Switches %1 Set"))
        .arg(Set.join(", "));
}

} // namespace

cUnitConnection::cUnitConnection(cNetworkConnection &Network, cMainView &MainView, cRecentUnits &RecentUnits,
                                 cEventLogViews &EventLogs)
    : mNetwork(Network), mMainView(MainView), mRecentUnits(RecentUnits), mEventLogs(EventLogs)
{
    connect(&mSilence, &QTimer::timeout, this, &cUnitConnection::TimedOut);
    connect(&MainView, &cMainView::IsBusyChanged, this, &cUnitConnection::DisconnectShutOutUser, Qt::QueuedConnection);
    connect(&Network, &cNetworkConnection::LostComms, this, &cUnitConnection::HostLostComms, Qt::QueuedConnection);
    connect(
        &Network, &cNetworkConnection::UnitLowTTLWarning, this,
        [this](UWORD ConnectionId, bool Low) {
            if (IsConnected() && IsOurs(ConnectionId))
                FollowSilence(Low);
        },
        Qt::QueuedConnection);
    connect(&Network, &cNetworkConnection::ConnectionDisconnected, this, [this](UWORD ConnectionId) {
        // A lost connection first reports its end and then its loss. It holds the lock until both are on their way
        // here, so that the loss comes first now.
        {
            const cPollLock Lock;
        }
        QMetaObject::invokeMethod(
            this, [=, this] { HostDisconnected(ConnectionId); }, Qt::QueuedConnection);
    });
}

cUnitConnection::~cUnitConnection()
{
    blockSignals(true);
    if (IsConnected())
        mEnquiry->RequestSyncFS();
    ClearModels();
}

void cUnitConnection::SetState(eState State)
{
    mState = State;
    // The check of an address has its own limit.
    if (IsConnecting() && State != eCheckingAddress && !mOfflineUnit)
        mSilence.start();
    else
        mSilence.stop();
    emit StateChanged();
}

/// Signs of life arrive as soon as the network is back. What it has lost of the edits and values takes up to half a
/// minute longer, and the answer to a question comes behind all that.
void cUnitConnection::FollowSilence(bool Silent)
{
    mAnswer.reset();
    if (Silent)
        return SetUnitSilent(true);
    mAnswer.emplace("SM Answer After Silence", mUnit.ConnectedUnitPath(nIdentity::OBJECT.mName), 0);
    mAnswer->OnAnswer(M_REPLY_OK, [this](const cZuNetMessage &) { SetUnitSilent(false); });
    mAnswer->Request(M_GET_UNIT_NAME);
}

void cUnitConnection::SetUnitSilent(bool Silent)
{
    if (std::exchange(mUnit.mIsSilent, Silent) != Silent)
        emit SilenceChanged();
    if (mState == eDisconnecting)
        Disconnect();
}

void cUnitConnection::SetUnitName(const QString &UnitName, const QString &UnitNameOrAddress)
{
    mUnitName = UnitName;
    mUnitNameOrAddress = UnitNameOrAddress;
    emit UnitNameChanged();
}

template <class tSender, class tSignal>
void cUnitConnection::Then(tSender &Sender, tSignal Signal, void (cUnitConnection::*Step)())
{
    connect(
        &Sender, Signal, &Sender, [this, Step] { (this->*Step)(); }, Qt::QueuedConnection);
}

void cUnitConnection::RunOffline(eZemUnitType UnitType)
{
    if (mState != eNotConnected)
        return;
    mOfflineUnit = cOfflineUnit::Start(UnitType);
    if (!mOfflineUnit) {
        emit mMainView.ShowDialog(tr("Unable to run offline unit of type %1\n"
                                     "Another instance of that offline unit type is already running.")
                                      .arg(UNIT_MODEL_NAMES[UnitType]),
                                  false);
        return;
    }
    if (!mOfflineUnit->KeepsSettings())
        emit mMainView.ShowDialog(tr("This offline unit forgets everything when you disconnect, because nothing can be "
                                     "written to %1. A backup in another folder keeps your work.")
                                      .arg(QDir::cleanPath(cFileLocations::DataDirectory())),
                                  false, {tr("Nothing will be kept")});
    DIAGNOSTIC_TRACE("Connecting to Offline %s...", UNIT_MODEL_NAMES[UnitType]);
    connectToUnit({}, "Admin", {});
}

void cUnitConnection::connectToUnit(const QString &UnitNameOrAddress, const QString &UserName, const QString &Password)
{
    // An address that is still being checked may be replaced. Only the unit of this process has no name.
    if (mState > eCheckingAddress || (UnitNameOrAddress.isEmpty() && !mOfflineUnit))
        return;
    if (!mOfflineUnit)
        DIAGNOSTIC_TRACE("Attempting connection to %s...", qUtf8Printable(UnitNameOrAddress));
    mUserName = UserName;
    mPassword = cEncryption::EncryptPassword(Password);
    mUnit.mPathPrefix = cTexts::UNIT_NAME.Bytes(UnitNameOrAddress);
    if (!mOfflineUnit)
        mUnit.mPathPrefix += '/';
    SetUnitName(UnitNameOrAddress, UnitNameOrAddress);
    mRestartRequested = false;
    mEventLogs.ForgetUnit();
    mProgress.Restart();
    mBusy.Set(true);
    if (IsStringADottedIPAddress(UnitNameOrAddress.toStdString()))
        CheckAddress();
    else
        Enquire();
}

void cUnitConnection::CheckAddress()
{
    SetState(eCheckingAddress);
    mAddressCheck = std::make_unique<cDottedIPAddressConnectionCheck>(mUnitNameOrAddress);
    Then(*mAddressCheck, &cDottedIPAddressConnectionCheck::ConnectedSuccessSignal, &cUnitConnection::Enquire);
    Then(*mAddressCheck, &cDottedIPAddressConnectionCheck::ConnectionFailureSignal, &cUnitConnection::TimedOut);
    mAddressCheck->RunTest();
}

void cUnitConnection::Enquire()
{
    SetState(eEnquiring);
    mAddressCheck.reset();
    const cPollLock Lock;
    mEnquiry = std::make_unique<cDiscoveryObject>(UnitPartOfPath(mUnit.mPathPrefix));
    Then(*mEnquiry, &cDiscoveryObject::InitialEnquiryCompleteSignal, &cUnitConnection::InitialEnquiryComplete);
}

void cUnitConnection::InitialEnquiryComplete()
{
    const sUnitInformation &Unit = mEnquiry->GetUnit();
    if (!mEnquiry->IsIdentityFound()) {
        TimedOut();
        return;
    }
    if (const QString WrongUnit = mEnquiry->WrongUnitText(); !WrongUnit.isEmpty())
        End(WrongUnit);
    else if (Unit.mBootStatus != NO_HARDWARE_FAILURE)
        ShowHardwareFailure();
    else if (!IsCompatible(Unit))
        End(tr("Unable to connect to %1 (Incompatible version)").arg(mUnitName));
    else
        TakeOverUnit();
}

void cUnitConnection::FollowEventLog()
{
    // The offline unit writes to the program's own log.
    if (!mOfflineUnit)
        mEventLogs.FollowUnit(mUnit.ConnectedUnitPath(nEventLog::OBJECT.mName));
}

void cUnitConnection::ShowHardwareFailure()
{
    FollowEventLog();
    // The unit's event log says more, and it is all that is left to see.
    const auto Show = [this] {
        End(tr("Error connecting to %1...\nHardware failure: %2")
                .arg(mUnitName, HardwareFailureText(mEnquiry->GetUnit().mBootStatus)));
    };
    connect(&mEventLogs, &cEventLogViews::UnitLogReceived, mEnquiry.get(), Show, Qt::QueuedConnection);
    QTimer::singleShot(LOG_MILLISECONDS, mEnquiry.get(), Show);
}

void cUnitConnection::TakeOverUnit()
{
    const sUnitInformation &Unit = mEnquiry->GetUnit();
    mUnit.mAddress = Unit.mActualIPAddress;
    mUnit.mType = Unit.mUnitType;
    mUnit.mNumberOfInputs = Unit.mNumberOfInputs;
    mUnit.mNumberOfMixes = Unit.mNumberOfMixes;
    mUnit.mNumberOfMicPres = Unit.mNumberOfMicPres;
    mUnit.mNumberOfLocalOutputs = Unit.mNumberOfLocalOutputs;
    mUnit.mNumberOfPlaybackSlots = Unit.mNumberOfPlaybackSlots;
    mUnit.mNumberOfAECChannels = Unit.mExpansionModuleType == EXPANSION_MODULE_AEC ? nEchoCanceller::CHANNELS : 0;
    mUnit.mNumberOfExpanderReturns = mUnit.mNumberOfAECChannels;
    emit UnitChanged();
    TakeUnitName();
    mMainView.SetDIPSwitchWarning(DIPSwitchWarning(Unit));

    SetState(eLoggingIn);
    const cPollLock Lock;
    mUserProfiles = std::make_unique<cUIUserProfileManager>(mUnit, mMainView);
    Then(*mUserProfiles, &cUIUserProfileManager::InitialInquiryCompleteSignal, &cUnitConnection::LogIn);
    Then(*mUserProfiles, &cUIUserProfileManager::CurrentUserRightsChanged, &cUnitConnection::FollowRights);
    connect(mUserProfiles.get(), &cUIUserProfileManager::EditRefused, &mMainView, [this](const QString &UserName) {
        emit mMainView.ShowDialog(
            tr("The unit could not save the change of %1. What was valid before, also the password, still is.\n"
               "Is the unit's disk full?")
                .arg(UserName),
            false, {tr("Nothing was changed")});
    });
}

void cUnitConnection::TakeUnitName()
{
    mUnit.mName = mEnquiry->GetUnit().mUnitName;
    SetUnitName(QString::fromLatin1(mUnit.mName.c_str()), mUnitNameOrAddress);
}

void cUnitConnection::LogIn()
{
    // Whoever runs the program has the unit inside it, whatever password it asks of others.
    const ULONG Password = mOfflineUnit ? mUserProfiles->GetAdministratorPassword() : mPassword;
    if (LogInAs(mUserName, Password))
        CreateStripsAndBanks();
    else
        End(tr("Unable to connect to %1 (invalid Admin password)").arg(mUnitNameOrAddress));
}

bool cUnitConnection::LogInAs(const QString &UserName, ULONG Password)
{
    if (!mUserProfiles->VerifyCredentialsAndSetCurrentUser(UserName, Password))
        return false;
    mUnit.mUser = &mUserProfiles->currentUserProfile()->GetProfile();
    mUserPermissions.setPermissions(mUserProfiles->currentUserProfile()->permissions());
    return true;
}

void cUnitConnection::FollowRights()
{
    mUserPermissions.setPermissions(mUserProfiles->currentUserProfile()->permissions());
    // A dialog may be open for what the user may not do any more. Who may do more now goes on with his.
    if (IsUserShutOut() || !mUserPermissions.hasPermission(cUserProfile::CONFIG_PERMISSION))
        emit mMainView.CloseAllPopups();
    emit UserChanged();
    if (IsUserShutOut() && IsConnecting())
        EndForShutOutUser();
    else
        DisconnectShutOutUser();
}

void cUnitConnection::DisconnectShutOutUser()
{
    // Half of what keeps the window busy, such as a restore, would stay with everybody else.
    if (IsUserShutOut() && !mMainView.IsBusy())
        disconnectFromUnit();
}

bool cUnitConnection::IsUserShutOut() const
{
    const cUserProfileQObj *User = mUserProfiles ? mUserProfiles->currentUserProfile() : nullptr;
    return User && !User->isActive();
}

void cUnitConnection::EndForShutOutUser()
{
    const QString Name = mUserProfiles->currentUserProfile()->userName();
    End(tr("%1 may not use %2 any more. Its administrator can change that.").arg(Name, mUnitName),
        {.mTitle = tr("Logged out"), .mIsFault = false});
}

void cUnitConnection::changeUser(const QString &UserName, const QString &Password)
{
    if (!GetUserProfiles())
        return;
    if (LogInAs(UserName, cEncryption::EncryptPassword(Password)))
        emit UserChanged();
    else
        emit mMainView.ShowDialog(tr("Invalid user/password"), false, {tr("Could not log in")});
}

void cUnitConnection::CreateStripsAndBanks()
{
    {
        const cPollLock Lock;
        mPages = std::make_unique<cPageBackends>(mUnit, mMainView);
    }
    FollowEventLog();
    cParamHub::mUpdateCallback = [this](int Values) {
        mProgress.ParamHubUpdateCallback(Values);
        if (mSilence.isActive())
            mSilence.start();
    };
    connect(&mPages->mContext.mChannels, &cChannelDirectory::InputCompleted, this,
            [this](int Input) { mProgress.InputChannelCompleted(Input, mUnit.mNumberOfInputs); });
    Then(mPages->mContext.mChannels, &cChannelDirectory::Completed, &cUnitConnection::unitConnectionCompleted);
    SetState(eLinking);
    emit PagesChanged();
    emit UserChanged();
}

void cUnitConnection::unitConnectionCompleted()
{
    DIAGNOSTIC_TRACE("Connection successful");
    cParamHub::mUpdateCallback = {};
    mPages->mContext.mMeteringRepeater.Switch(true);
    // The address of a unit may be another one's tomorrow.
    if (mUnitName == mUnitNameOrAddress)
        mRecentUnits.UpdateLastConnected(mUnitName);
    mProgress.Complete();
    SetState(eConnected);
    mBusy.Set(false);
}

void cUnitConnection::disconnectFromUnit()
{
    if (IsConnecting())
        ClearModels();
    if (mState != eConnected)
        return;
    SetState(eDisconnecting);
    mBusy.Set(true);
    const cPollLock Lock;
    new cLastEdits(mEnquiry.get(), [this] { AwaitLastEdits(); });
}

/// The unit's answer, or its silence, ends the connection.
void cUnitConnection::AwaitLastEdits()
{
    if (mOfflineUnit || mUnit.mIsSilent)
        return Disconnect();
    FollowSilence(false);
    QTimer::singleShot(LAST_EDITS_MILLISECONDS, mEnquiry.get(), [this] { SetUnitSilent(true); });
}

void cUnitConnection::Disconnect()
{
    if (mOfflineUnit) {
        DIAGNOSTIC_TRACE("Disconnecting from Offline unit");
        HostDisconnected(LOCAL_CONNECTION);
        // Others may have worked with the unit, too.
        for (UWORD ConnectionId = 1; ConnectionId <= NUMBER_OF_CONNECTIONS; ++ConnectionId)
            mNetwork.DisconnectConnectionID(ConnectionId);
        return;
    }
    DIAGNOSTIC_TRACE("Disconnecting from %s", qUtf8Printable(mUnitNameOrAddress));
    mEnquiry->RequestSyncFS();
    mNetwork.DisconnectConnectionID(mEnquiry->GetIdentityConnection());
}

void cUnitConnection::RequestRestart()
{
    // The unit would restart once the cable is back, in the middle of whatever it plays then.
    if (mUnit.mIsSilent) {
        emit mMainView.ShowDialog(
            tr("%1 does not answer. Look at the cable and the network first: the unit itself may play on.")
                .arg(mUnitName),
            false, {tr("The unit does not restart")});
        return;
    }
    if (cDiscoveryObject *Identity = GetIdentity()) {
        mRestartRequested = true;
        Identity->RequestReboot();
    }
}

void cUnitConnection::TimedOut()
{
    End(tr("Unable to connect to %1 (Timed out)").arg(mUnitName));
}

bool cUnitConnection::IsOurs(UWORD ConnectionId) const
{
    // The enquiry may just be finding the unit.
    const cPollLock Lock;
    return mEnquiry && mEnquiry->GetIdentityConnection() == ConnectionId;
}

void cUnitConnection::HostDisconnected(UWORD ConnectionId)
{
    if (!IsOurs(ConnectionId))
        return;
    emit mMainView.CloseAllPopups();
    if (mState == eDisconnecting && IsUserShutOut())
        return EndForShutOutUser();
    if (mUnit.mIsSilent && !mRestartRequested)
        return End(tr("Disconnected from %1").arg(mUnitName) + AboutLastChanges(),
                   {.mTitle = mState == eDisconnecting ? tr("Disconnected") : tr("Connection lost")});
    const sDialogKind Kind = mState == eDisconnecting ? sDialogKind{.mTitle = tr("Disconnected"), .mIsFault = false}
                             : mRestartRequested || mUnitName.isEmpty()
                                 ? sDialogKind{.mTitle = tr("The unit is restarting"), .mIsFault = false}
                                 : sDialogKind{tr("Connection lost")};
    End(mUnitName.isEmpty() ? tr("Unit being updated is rebooting") : tr("Disconnected from %1").arg(mUnitName), Kind);
}

void cUnitConnection::HostLostComms(UWORD ConnectionId)
{
    if (!IsOurs(ConnectionId))
        return;
    emit mMainView.CloseAllPopups();
    End(mUnitName.isEmpty()
            ? tr("Warning: Lost comms to unit selected for update")
            : tr("Lost connection to %1").arg(mUnitName) + (mUnit.mIsSilent ? AboutLastChanges() : QString()),
        sDialogKind{tr("Connection lost")});
}

void cUnitConnection::End(const QString &Text, sDialogKind Kind)
{
    emit mMainView.ShowDialog(Text, true, Kind);
    if (mPages) {
        mPages->mBackups.UnitHasGone();
        mPages->mScenes.mSceneManager.UnitHasGone();
        mPages->mServices.mAudioPlayback.UnitHasGone();
    }
    ClearModels();
}

void cUnitConnection::ClearModels()
{
    mUnit.mType = NUMBER_OF_ZEM_UNIT_TYPES;
    emit UnitChanged();
    SetUnitName({}, {});
    SetState(eNotConnected);
    mAnswer.reset();
    SetUnitSilent(false);

    // First the links that still wait: they must not open the connection again, or meet the next unit. One end of each
    // is here.
    const std::string Unit = UnitPartOfPath(mUnit.mPathPrefix);
    gSystemBuilder->DropCommands([&Unit](const sParameterLinkingCommand &Link) {
        return UnitPartOfPath(Link.mSourcePath) + UnitPartOfPath(Link.mDestinationPath) == Unit;
    });
    mNetwork.StopOpening(Unit);
    if (mNetwork.GetConnectionIDFromHostName(Unit) != INVALID_CONNECTION)
        mNetwork.ImmediateDisconnectFromHost(Unit);

    cParamHub::mUpdateCallback = {};
    // The pages look away before their backends go.
    std::unique_ptr<cPageBackends> Pages = std::move(mPages);
    emit PagesChanged();
    emit UserChanged();
    {
        const cPollLock Lock;
        Pages.reset();
        mUnit.mUser = nullptr;
        mUserProfiles.reset();
        mEnquiry.reset();
    }
    mEventLogs.LeaveUnit();
    mAddressCheck.reset();
    mOfflineUnit.reset();
    mBusy.Set(false);
}
