/*
 * Builds user profiles, guards access to their permissions and moves them in and out of messages.
 * Both permission accessors go through one range check, so a number outside the array is traced
 * and never used as an index.
 */
#include "UserProfile.h"

#include "base/Trace.h"
#include "zunet/objects/ZuNetMessage.h"

namespace {

bool IsPermission(int Permission)
{
    if (Permission >= 0 && Permission < cUserProfile::NUMBER_OF_PERMISSIONS)
        return true;
    ERR_TRACE("Unknown permission %d", Permission);
    return false;
}

} // namespace

cUserProfile::cUserProfile(const QString &Name, const QString &Comment, ULONG Password, const QList<bool> &Permissions,
                           bool Active)
    : mName(cTexts::USER_NAME.Bytes(Name)), mComment(cTexts::USER_COMMENT.Bytes(Comment)), mPassword(Password),
      mActive(Active)
{
    // value() gives false past the end of the list, where operator[] would read out of range.
    for (int i = 0; i < NUMBER_OF_PERMISSIONS; ++i)
        mPermissions[i] = Permissions.value(i);
}

void cUserProfile::CreateAdminProfile()
{
    *this = {};
    // The reset before this leaves the blank password's digest and the default permission in
    // place.
    mName = "Admin";
    mActive = true;
}

void cUserProfile::SetPermission(bool Granted, eUserPermissions Permission)
{
    if (IsPermission(Permission))
        mPermissions[Permission] = Granted;
}

bool cUserProfile::HasPermission(eUserPermissions Permission) const
{
    return IsPermission(Permission) && mPermissions[Permission];
}

void cUserProfile::PackZuNetMessage(const cUserProfile &Profile, cZuNetMessage &Message)
{
    PackRecord(Message, Profile);
}

bool cUserProfile::UnpackZuNetMessage(const cZuNetMessage &Message)
{
    *this = {};
    return UnpackRecord(Message, *this);
}
