#pragma once

#include "Encryption.h"

#include "model/protocol/Texts.h"

#include <string>

#include <QList>
#include <QObject>

class cZuNetMessage;

/// A user of a unit. Profile 0 of a unit is its administrator.
class cUserProfile {
    Q_GADGET
public:
    static constexpr std::size_t MAX_NAME_LENGTH = cTexts::USER_NAME.mBytes;
    static constexpr std::size_t MAX_COMMENT_LENGTH = cTexts::USER_COMMENT.mBytes;

    enum eUserPermissions { CONFIG_PERMISSION = 0, NUMBER_OF_PERMISSIONS = 1 };
    Q_ENUM(eUserPermissions)

    cUserProfile() = default;
    /// Texts are cut to their size; permissions that the list lacks are not granted.
    cUserProfile(const QString &Name, const QString &Comment, ULONG Password, const QList<bool> &Permissions,
                 bool Active);
    void CreateAdminProfile();
    bool operator==(const cUserProfile &) const = default;

    /// A permission that there is not can't be granted.
    void SetPermission(bool Granted, eUserPermissions Permission);
    bool HasPermission(eUserPermissions Permission) const;

    static void PackZuNetMessage(const cUserProfile &Profile, cZuNetMessage &Message);
    /// False, and a default profile, for a message that is short or of another version.
    bool UnpackZuNetMessage(const cZuNetMessage &Message);

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Version(1, "Version mismatch %d");
        Fields.TerminatedText(Record.mName, MAX_NAME_LENGTH);
        Fields.Field(Record.mPassword, Record.mActive);
        Fields.TerminatedText(Record.mComment, MAX_COMMENT_LENGTH);
        Fields.Field(Record.mSpare, Record.mPermissions);
    }

    static void Parts(auto Part)
    {
        Part([](auto &Profile) { return std::tie(Profile.mName); });
        Part([](auto &Profile) { return std::tie(Profile.mComment); });
        Part([](auto &Profile) { return std::tie(Profile.mPassword); });
        Part([](auto &Profile) { return std::tie(Profile.mActive); });
        Part([](auto &Profile) -> auto & { return Profile.mPermissions; });
    }

    /// UTF-8.
    std::string mName;
    std::string mComment;
    /// The digest of the password.
    ULONG mPassword = cEncryption::GetBlankPassword();
    /// Only an active profile may log in.
    bool mActive = false;
    /// Kept as it comes; nothing reads it.
    UWORD mSpare = 0xFFFF;
    bool mPermissions[NUMBER_OF_PERMISSIONS] = {true};
};
