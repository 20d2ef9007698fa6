#pragma once

#include "base/Types.h"
#include "model/protocol/Texts.h"

#include <array>
#include <string>

/// An address and whose it is, in UTF-8.
struct sRecipient {
    /// Of every text of the e-mail settings, in bytes.
    static constexpr std::size_t MAX_LENGTH = cTexts::EMAIL.mBytes;

    std::string mAddress;
    std::string mName;

    bool operator==(const sRecipient &) const = default;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.TerminatedText(Record.mAddress, MAX_LENGTH);
        Fields.TerminatedText(Record.mName, MAX_LENGTH);
    }
    static void StoredFields(auto &Record, auto &Fields)
    {
        Fields.Text(Record.mAddress, MAX_LENGTH + 1);
        Fields.Text(Record.mName, MAX_LENGTH + 1);
    }
};

/// An account on a mail server. Its password rests and travels enciphered, under a key that units and programs share:
/// ZEM_EMAIL_KEY in the environment replaces the usual one.
class cEmailConnectionProfile {
public:
    enum eConnectionType : UBYTE { eTCP, eSSL, eStartTLS };
    enum eAuthenticationType : UBYTE { eAuthPlain, eAuthLogin };
    using tPasswordBlock = std::array<UBYTE, sRecipient::MAX_LENGTH + 1>;

    bool operator==(const cEmailConnectionProfile &) const = default;

    /// Chance fills the block behind the password, so that the block does not tell its length.
    void SetPassword(const std::string &Password);
    std::string GetPassword() const;

    /// What a unit tells instead of its password. Whoever sends it back means the password that the unit has.
    static constexpr char SAME_PASSWORD[] = "¶¶¶¶¶¶¶¶";
    /// Puts that in the password's place, unless there is none.
    void HidePassword();
    /// One account, and one way to it.
    bool IsSameAccount(const cEmailConnectionProfile &Other) const;
    /// Gives a profile that has come with it the password of the present one. For any other account nothing
    /// is left, and the answer is false.
    bool TakePasswordFrom(const cEmailConnectionProfile &Present);

    static void FieldsWithoutPassword(auto &Record, auto &Fields)
    {
        Fields.TerminatedText(Record.mServer, sRecipient::MAX_LENGTH);
        Fields.Field(Record.mPort, Record.mConnectionType, Record.mAuthenticationType);
        Fields.TerminatedText(Record.mLogin, sRecipient::MAX_LENGTH);
        Fields.Field(Record.mSender);
    }
    static void Fields(auto &Record, auto &Fields)
    {
        FieldsWithoutPassword(Record, Fields);
        Fields.Bytes(Record.mPassword.data(), Record.mPassword.size());
    }
    static void StoredFields(auto &Record, auto &Fields)
    {
        Fields.Text(Record.mServer, sRecipient::MAX_LENGTH + 1);
        Fields.Bytes(&Record.mPort, sizeof Record.mPort);
        Fields.Text(Record.mLogin, sRecipient::MAX_LENGTH + 1);
        Fields.Bytes(Record.mPassword.data(), Record.mPassword.size());
        Fields.Field(Record.mConnectionType, Record.mAuthenticationType);
        sRecipient::StoredFields(Record.mSender, Fields);
    }

    std::string mServer;
    UWORD mPort = 465;
    UBYTE mConnectionType = eTCP;
    UBYTE mAuthenticationType = eAuthPlain;
    std::string mLogin;
    sRecipient mSender;

private:
    static tPasswordBlock Encipher(tPasswordBlock Block);

    tPasswordBlock mPassword = Encipher({});
};

/// Whom a unit tells of which events, and through which server.
struct sEmailSettings {
    enum eTrigger : UBYTE { eNone, eErrors, eErrorsAndNotifications, eAll };

    cEmailConnectionProfile mProfile;
    UBYTE mTrigger = eNone;
    sRecipient mRecipient;

    static void Fields(auto &Record, auto &Fields)
    {
        Fields.Field(Record.mProfile, Record.mTrigger, Record.mRecipient);
    }
};

struct sTestEmail {
    cEmailConnectionProfile mProfile;
    sRecipient mRecipient;

    static void Fields(auto &Record, auto &Fields) { Fields.Field(Record.mProfile, Record.mRecipient); }
};
