#pragma once

#include "model/identity/UserProfile.h"
#include "model/protocol/Users.h"
#include "zunet/objects/NetObject.h"

#include <array>

/// "User Profile Manager": the unit's 32 users, a parameter and a file each. User 0 is the administrator, of whom only
/// password and comment change.
class cUserProfileManager : public cNetObject {
public:
    static constexpr UBYTE NUMBER_OF_USERS = nUsers::USERS;
    static constexpr UBYTE ADMINISTRATOR = 0;

    /// Resetting the administrator gives him the blank password.
    explicit cUserProfileManager(bool ResetAdministrator);
    ~cUserProfileManager() override;

    /// A blank profile, with a trace, for a user that there is not.
    cUserProfile GetUserProfile(int UserId) const;
    /// Both change the user only until the next start: no file is written and nobody is told.
    void SetUserProfile(const cUserProfile &Profile, int UserId);
    void SetDefaultUserProfile(int UserId);
    /// Writes only the file: the user stays who he is until the next start.
    static void WriteDefaultUserProfile(int UserId);
    /// The next start finds the users of a new unit.
    static void RemoveAllUserProfilesFiles();

    void EntrypointMessage(cZuNetMessage &Message) override;
    void UpdateNewObject(UWORD ConnectionId, UWORD Handle, UWORD DestinationMethod, UWORD SourceMethod) override;

private:
    void Store(int UserId, const cUserProfile &Profile);
    void ReadOrCreate(int UserId);

    std::array<cUserProfile, NUMBER_OF_USERS> mProfiles;
};
