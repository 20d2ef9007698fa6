#pragma once

#include "UserProfileQObj.h"

#include "app/context/CatchUp.h"
#include "app/hub/UnitMirror.h"
#include "ui/lists/QQmlObjectListModel.h"

/// The users of the connected unit, and which of them is logged in.
class cUIUserProfileManager : public cQObjectCppOwned {
    Q_OBJECT
    Q_PROPERTY(QObject *userProfiles READ userProfiles CONSTANT)
    Q_PROPERTY(QObject *currentUserProfile READ currentUserProfile NOTIFY currentUserProfileChanged)

public:
    cUIUserProfileManager(const sConnectedUnit &Unit, cMainView &MainView);

    QObject *userProfiles() { return &mProfiles; }
    /// Null before the login.
    cUserProfileQObj *currentUserProfile() const { return mCurrentUser; }

    ULONG GetAdministratorPassword() const { return mProfiles.itemAt(0)->GetProfile().mPassword; }
    /// Logs the user in: only an active one, with the digest of his password.
    bool VerifyCredentialsAndSetCurrentUser(const QString &UserName, ULONG Password);

    // Edits, by a user's row in the list. Only the administrator makes them, some with his password; false when nothing
    // has changed. He himself keeps his name, stays active and has every permission.
    Q_INVOKABLE bool changeUserPassword(int UserID, const QString &CurrentPassword, const QString &NewPassword);
    Q_INVOKABLE bool changeUserName(int UserID, const QString &CurrentPassword, const QString &NewName);
    Q_INVOKABLE void changeComment(int UserID, const QString &Comment);
    Q_INVOKABLE bool setUserActive(int UserID, const QString &CurrentPassword, bool Active);
    Q_INVOKABLE void setPermissions(int UserID, const QList<bool> &Permissions);
    /// Nobody else has the name.
    Q_INVOKABLE bool verifyNewUserName(int UserID, const QString &NewName) const;
    Q_INVOKABLE QString textForPermission(int Which) const;

signals:
    /// Once, when all users are known.
    void InitialInquiryCompleteSignal();
    void currentUserProfileChanged();
    /// Somebody else has changed what the user may do.
    void CurrentUserRightsChanged();
    /// The unit could not save an edit, and the user is as before.
    void EditRefused(const QString &UserName);

private:
    struct sEdit {
        int mUserId;
        cUserProfile mBefore;
    };

    void ProfileReceived(int UserId, const cUserProfile &Profile);
    bool IsCurrentPassword(const QString &Password) const;
    bool Edit(int UserId, const std::function<void(cUserProfile &)> &Change);

    QQmlObjectListModel<cUserProfileQObj> mProfiles;
    cUserProfileQObj *mCurrentUser = nullptr;
    bool mInitialInquiryComplete = false;
    /// The edits of each profile since the unit last told that.
    std::vector<sEdit> mEdits;
    cCatchUp mCatchUp;
    cUnitMirror mMirror;
};
