/*
 * Mirrors the user profiles of the connected unit and checks logins against them. The constructor
 * links one parameter for each profile; every message is unpacked in EntrypointMessage and queued
 * to ProfileReceived, which fills the user list. A login makes sense only after
 * InitialInquiryCompleteSignal, as the profiles may not be there before.
 */
#include "UIUserProfileManager.h"

#include "objects/SystemBuilder.h"

using namespace nZemUnitType;

namespace {

/// Every unit sends as many profiles; the smaller ones have fewer users.
constexpr UWORD NUMBER_OF_PROFILES = 32;

int NumberOfUsers(eZemUnitType UnitType)
{
    switch (UnitType) {
    case ZEM_16_MOBBET:
        return 4;
    case ZEM_32_TINDLE:
        return 16;
    default:
        return NUMBER_OF_PROFILES;
    }
}

} // namespace

cUIUserProfileManager::cUIUserProfileManager(const sConnectedUnit &Unit)
    : cNetObject("SM User Profile Manager", NUMBER_OF_PROFILES)
{
    // The place in the list is the user's id, which ProfileReceived relies on.
    for (int UserId = 0; UserId < NumberOfUsers(Unit.mType); ++UserId)
        mProfiles.append(new cUserProfileQObj(UserId == 0));
    // All 32 profiles are linked even for a unit with 4 users, because the last one marks the end
    // of the inquiry.
    for (UWORD Parameter = PARAMETER_BASE; Parameter < PARAMETER_BASE + NUMBER_OF_PROFILES; ++Parameter) {
        gSystemBuilder->AddLinkCommandToList({.mSourceParam = Parameter,
                                              .mDestParam = Parameter,
                                              .mSourcePath = Unit.ConnectedUnitPath("User Profile Manager"),
                                              .mDestinationPath = GetName(),
                                              .mSync = true},
                                             true);
    }
}

void cUIUserProfileManager::EntrypointMessage(cZuNetMessage &Message)
{
    const int UserId = Message.mMethod - PARAMETER_BASE;
    if (UserId < 0 || UserId >= NUMBER_OF_PROFILES) {
        cNetObject::EntrypointMessage(Message);
        return;
    }
    cUserProfile Profile;
    Profile.UnpackZuNetMessage(Message);
    // The lambda holds its own copy of the profile, so it doesn't depend on the message when it
    // runs later in this object's thread.
    QMetaObject::invokeMethod(
        this, [=, this] { ProfileReceived(UserId, Profile); }, Qt::QueuedConnection);
}

void cUIUserProfileManager::ProfileReceived(int UserId, const cUserProfile &Profile)
{
    // Ids beyond the unit's users have no entry and are passed over.
    if (cUserProfileQObj *User = mProfiles.itemAt(UserId))
        User->SetProfile(Profile);
    // The exchange returns the old flag, so a later update of the last profile doesn't signal
    // again.
    if (UserId == NUMBER_OF_PROFILES - 1 && !std::exchange(mInitialInquiryComplete, true))
        emit InitialInquiryCompleteSignal();
}

bool cUIUserProfileManager::VerifyCredentialsAndSetCurrentUser(const QString &UserName, ULONG Password)
{
    for (int UserId = 0; UserId < mProfiles.count(); ++UserId) {
        cUserProfileQObj *User = mProfiles.itemAt(UserId);
        if (User->isActive() && User->userName() == UserName && User->GetProfile().mPassword == Password) {
            mCurrentUser = User;
            emit currentUserProfileChanged();
            return true;
        }
    }
    // A failed attempt leaves mCurrentUser as it was.
    return false;
}
