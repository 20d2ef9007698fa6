#include "UserProfileQObj.h"

void cUserProfileQObj::SetProfile(const cUserProfile &Profile)
{
    mProfile = Profile;
    emit userNameChanged();
    emit commentChanged();
    emit isActiveChanged();
    emit permissionsChanged();
}
