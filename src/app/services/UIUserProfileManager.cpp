#include "UIUserProfileManager.h"

#include "model/protocol/Users.h"

using namespace nZemUnitType;

namespace {

constexpr int ADMINISTRATOR = 0;

/// Every unit sends as many profiles; the smaller ones have fewer users.
int NumberOfUsers(eZemUnitType UnitType)
{
    switch (UnitType) {
    case ZEM_16_MOBBET:
        return 4;
    case ZEM_32_TINDLE:
        return 16;
    default:
        return nUsers::USERS;
    }
}

/// Names that look the same are the same: a copied one may end with a blank, or have "é" as an "e" and an accent.
QString AsSeen(const QString &Name)
{
    return Name.normalized(QString::NormalizationForm_C).simplified();
}

} // namespace

cUIUserProfileManager::cUIUserProfileManager(const sConnectedUnit &Unit, cMainView &MainView)
    : mCatchUp(MainView, Unit),
      mMirror("SM User Profile Manager", Unit.ConnectedUnitPath(nUsers::OBJECT.mName), nUsers::OBJECT.mParameters)
{
    for (int UserId = 0; UserId < NumberOfUsers(Unit.mType); ++UserId)
        mProfiles.append(new cUserProfileQObj(UserId == ADMINISTRATOR));
    for (int UserId = 0; UserId < nUsers::USERS; ++UserId) {
        mMirror.FollowRecord<cUserProfile>(nUsers::PROFILE[UserId], [this, UserId](const cZuNetMessage &Message) {
            cUserProfile Profile;
            Profile.UnpackZuNetMessage(Message);
            ProfileReceived(UserId, Profile);
        });
    }
}

void cUIUserProfileManager::ProfileReceived(int UserId, const cUserProfile &Profile)
{
    if (cUserProfileQObj *User = mProfiles.itemAt(UserId)) {
        const bool IsRefusal = Profile != User->GetProfile() && std::ranges::any_of(mEdits, [&](const sEdit &Edit) {
                                   return Edit.mUserId == UserId && Edit.mBefore == Profile;
                               });
        std::erase_if(mEdits, [&](const sEdit &Edit) { return Edit.mUserId == UserId; });
        const auto Rights = [User] { return std::pair(User->isActive(), User->permissions()); };
        const auto Before = Rights();
        User->SetProfile(Profile);
        if (IsRefusal)
            emit EditRefused(User->userName());
        if (User == mCurrentUser && Rights() != Before)
            emit CurrentUserRightsChanged();
    }
    if (UserId == nUsers::USERS - 1 && !std::exchange(mInitialInquiryComplete, true))
        emit InitialInquiryCompleteSignal();
}

bool cUIUserProfileManager::VerifyCredentialsAndSetCurrentUser(const QString &UserName, ULONG Password)
{
    // Units have names that were cut when they were given.
    const QString Name = AsSeen(cTexts::USER_NAME.kept(UserName));
    for (int UserId = 0; UserId < mProfiles.count(); ++UserId) {
        cUserProfileQObj *User = mProfiles.itemAt(UserId);
        if (User->isActive() && AsSeen(User->userName()) == Name && User->GetProfile().mPassword == Password) {
            mCurrentUser = User;
            emit currentUserProfileChanged();
            return true;
        }
    }
    return false;
}

bool cUIUserProfileManager::IsCurrentPassword(const QString &Password) const
{
    return mCurrentUser && mCurrentUser->GetProfile().mPassword == cEncryption::EncryptPassword(Password);
}

bool cUIUserProfileManager::Edit(int UserId, const std::function<void(cUserProfile &)> &Change)
{
    cUserProfileQObj *User = mProfiles.itemAt(UserId);
    if (!User || !mCurrentUser || !mCurrentUser->isAdmin())
        return false;
    const cUserProfile Before = User->GetProfile();
    cUserProfile Profile = Before;
    Change(Profile);
    if (Profile == Before)
        return true;
    // Two who add users may both take the first free one.
    mCatchUp.IfStill([User] { return User->userName(); },
                     [=, this] {
                         mEdits.push_back({UserId, Before});
                         User->SetProfile(Profile);
                         mMirror.EditRecord(nUsers::PROFILE[UserId], Before, Profile);
                     });
    return true;
}

bool cUIUserProfileManager::changeUserPassword(int UserID, const QString &CurrentPassword, const QString &NewPassword)
{
    return IsCurrentPassword(CurrentPassword) && cTexts::PASSWORD.fault(NewPassword).isEmpty() &&
           Edit(UserID, [&](cUserProfile &Profile) { Profile.mPassword = cEncryption::EncryptPassword(NewPassword); });
}

bool cUIUserProfileManager::changeUserName(int UserID, const QString &CurrentPassword, const QString &NewName)
{
    return IsCurrentPassword(CurrentPassword) &&
           Edit(UserID, [&](cUserProfile &Profile) { Profile.mName = cTexts::USER_NAME.Bytes(AsSeen(NewName)); });
}

void cUIUserProfileManager::changeComment(int UserID, const QString &Comment)
{
    Edit(UserID, [&](cUserProfile &Profile) { Profile.mComment = cTexts::USER_COMMENT.Bytes(Comment); });
}

bool cUIUserProfileManager::setUserActive(int UserID, const QString &CurrentPassword, bool Active)
{
    return IsCurrentPassword(CurrentPassword) && Edit(UserID, [&](cUserProfile &Profile) { Profile.mActive = Active; });
}

void cUIUserProfileManager::setPermissions(int UserID, const QList<bool> &Permissions)
{
    if (UserID == ADMINISTRATOR)
        return;
    Edit(UserID, [&](cUserProfile &Profile) {
        for (int i = 0; i < cUserProfile::NUMBER_OF_PERMISSIONS; ++i)
            Profile.mPermissions[i] = Permissions.value(i);
    });
}

bool cUIUserProfileManager::verifyNewUserName(int UserID, const QString &NewName) const
{
    const QString Name = AsSeen(NewName);
    if (Name.isEmpty() || !mProfiles.itemAt(UserID))
        return false;
    for (int UserId = 0; UserId < mProfiles.count(); ++UserId) {
        if (UserId != UserID && AsSeen(mProfiles.itemAt(UserId)->userName()) == Name)
            return false;
    }
    return true;
}

QString cUIUserProfileManager::textForPermission(int Which) const
{
    return Which == cUserProfile::CONFIG_PERMISSION ? tr("Unit configuration") : tr("Unknown Permission Item");
}
