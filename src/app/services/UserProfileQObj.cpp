/*
 * Swaps in a new profile and notifies the pages only when it differs.
 */
#include "UserProfileQObj.h"

void cUserProfileQObj::SetProfile(const cUserProfile &Profile)
{
    if (std::exchange(mProfile, Profile) == Profile)
        return;
    emit userNameChanged();
    emit commentChanged();
    emit isActiveChanged();
    emit permissionsChanged();
}
