#pragma once

#include "ConnectionProgress.h"
#include "OfflineUnit.h"

#include "app/context/MainView.h"
#include "app/context/SilenceWatch.h"
#include "app/context/UserPermissionsQuery.h"
#include "app/finding/DiscoveryObject.h"
#include "app/finding/DottedIPAddressConnectionCheck.h"
#include "app/hub/UnitMirror.h"
#include "app/services/UIUserProfileManager.h"

#include <QTimer>

class cEventLogViews;
class cNetworkConnection;
class cPageBackends;
class cRecentUnits;

/// The program's one connection to a unit, from the wish for it to its end. GUI thread.
///
/// The states follow one another in this order. Whatever goes wrong is said in one dialog and leads back to the first,
/// where nothing of the connection is left.
class cUnitConnection : public QObject {
    Q_OBJECT

public:
    enum eState {
        eNotConnected,
        /// Something answers at the address that the user has typed.
        eCheckingAddress,
        /// The unit says who it is.
        eEnquiring,
        /// The unit tells its users, among them the one who logs in.
        eLoggingIn,
        /// What the pages need gets its first values.
        eLinking,
        eConnected,
        /// The last edits are on their way.
        eDisconnecting
    };

    cUnitConnection(cNetworkConnection &Network, cMainView &MainView, cRecentUnits &RecentUnits,
                    cEventLogViews &EventLogs);
    ~cUnitConnection() override;

    /// A unit by its name or its address.
    void connectToUnit(const QString &UnitNameOrAddress, const QString &UserName, const QString &Password);
    void RunOffline(nZemUnitType::eZemUnitType UnitType);
    /// Also gives up an attempt, at once and without a word.
    void disconnectFromUnit();
    void RequestRestart();
    /// Another user of the connected unit works on.
    void changeUser(const QString &UserName, const QString &Password);
    /// The unit has told its identity what it is called now.
    void TakeUnitName();

    bool IsConnecting() const { return mState > eNotConnected && mState < eConnected; }
    bool IsConnected() const { return mState >= eConnected; }
    bool IsUnitSilent() const { return mUnit.mIsSilent; }
    bool IsRunningOffline() const { return IsConnected() && mOfflineUnit; }

    /// The unit's own name, as it has told it last.
    const QString &GetUnitName() const { return mUnitName; }
    const QString &GetUnitNameOrAddress() const { return mUnitNameOrAddress; }
    const sConnectedUnit &GetUnit() const { return mUnit; }
    /// Null before the unit has said who it is.
    cDiscoveryObject *GetIdentity() const { return mState > eEnquiring ? mEnquiry.get() : nullptr; }
    /// What follows is null before the login.
    cUIUserProfileManager *GetUserProfiles() const { return mState > eLoggingIn ? mUserProfiles.get() : nullptr; }
    cPageBackends *GetPages() const { return mPages.get(); }

    cConnectionProgress mProgress;
    cUserPermissionsQuery mUserPermissions;

signals:
    void StateChanged();
    void SilenceChanged();
    void UnitNameChanged();
    /// The unit's type and numbers.
    void UnitChanged();
    void UserChanged();
    void PagesChanged();

private:
    void SetState(eState State);
    void FollowSilence(bool Silent);
    void SetUnitSilent(bool Silent);
    void SetUnitName(const QString &UnitName, const QString &UnitNameOrAddress);
    /// The next step follows through the event loop, so that it may delete the sender; it comes only while that lives.
    template <class tSender, class tSignal>
    void Then(tSender &Sender, tSignal Signal, void (cUnitConnection::*Step)());

    // The steps.
    void CheckAddress();
    void Enquire();
    void InitialEnquiryComplete();
    void FollowEventLog();
    void ShowHardwareFailure();
    void TakeOverUnit();
    void LogIn();
    bool LogInAs(const QString &UserName, ULONG Password);
    void FollowRights();
    void DisconnectShutOutUser();
    void CreateStripsAndBanks();
    void unitConnectionCompleted();
    void AwaitLastEdits();
    void Disconnect();

    // The ends.
    bool IsOurs(UWORD ConnectionId) const;
    void TimedOut();
    bool IsUserShutOut() const;
    void EndForShutOutUser();
    void HostDisconnected(UWORD ConnectionId);
    void HostLostComms(UWORD ConnectionId);
    void End(const QString &Text, sDialogKind Kind = {tr("Could not connect")});
    void ClearModels();

    cNetworkConnection &mNetwork;
    cMainView &mMainView;
    cRecentUnits &mRecentUnits;
    cEventLogViews &mEventLogs;

    cBusyHolder mBusy{mMainView};
    cSilenceWatch mSilence;
    eState mState = eNotConnected;
    /// Ends the silence.
    std::optional<cUnitMirror> mAnswer;
    bool mRestartRequested = false;
    QString mUserName;
    ULONG mPassword = 0;
    QString mUnitName;
    QString mUnitNameOrAddress;
    sConnectedUnit mUnit;

    // What exists only during a connection, in the order of making.
    std::unique_ptr<cOfflineUnit> mOfflineUnit;
    std::unique_ptr<cDottedIPAddressConnectionCheck> mAddressCheck;
    std::unique_ptr<cDiscoveryObject> mEnquiry;
    std::unique_ptr<cUIUserProfileManager> mUserProfiles;
    std::unique_ptr<cPageBackends> mPages;
};
