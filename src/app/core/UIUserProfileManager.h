#pragma once

#include "ConnectedUnit.h"
#include "UserProfileQObj.h"

#include "lists/QQmlObjectListModel.h"
#include "objects/NetObject.h"

/// The users of the connected unit, and which of them is logged in. Built and deleted under the poll lock.
class cUIUserProfileManager : public cQObjectCppOwned, public cNetObject {
    Q_OBJECT
    Q_PROPERTY(QObject *userProfiles READ userProfiles CONSTANT)
    Q_PROPERTY(QObject *currentUserProfile READ currentUserProfile NOTIFY currentUserProfileChanged)

public:
    explicit cUIUserProfileManager(const sConnectedUnit &Unit);
    ~cUIUserProfileManager() override { Unregister(); }

    QObject *userProfiles() { return &mProfiles; }
    /// Null before the login.
    cUserProfileQObj *currentUserProfile() const { return mCurrentUser; }

    /// Logs the user in: only an active one, with the digest of his password.
    bool VerifyCredentialsAndSetCurrentUser(const QString &UserName, ULONG Password);

    void EntrypointMessage(cZuNetMessage &Message) override;

signals:
    /// Once, when all users are known.
    void InitialInquiryCompleteSignal();
    void currentUserProfileChanged();

private:
    void ProfileReceived(int UserId, const cUserProfile &Profile);

    QQmlObjectListModel<cUserProfileQObj> mProfiles;
    cUserProfileQObj *mCurrentUser = nullptr;
    bool mInitialInquiryComplete = false;
};
