/*
 * Holds the email settings twice: mWorking is what the page edits, mOfUnit what the unit has told
 * or was last sent. Take brings in the unit's settings, applyUnitSettings sends the edited ones,
 * and sendTestEmail tries them without applying them. SAME_PASSWORD stands in the password field
 * for one that the unit keeps to itself. AccountChanged and PasswordChanged see to it that it is
 * there only whole and only for the unit's own account.
 */
#include "EmailNotificationBackend.h"

#include "model/protocol/Email.h"

using namespace nEmail;

namespace {

/// The unit tells no password, but this.
const QString SAME_PASSWORD = cEmailConnectionProfile::SAME_PASSWORD;

} // namespace

cEmailNotificationBackend::cEmailNotificationBackend(cPageContext &Context)
    : mMirror("SM Email Notification Backend", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    mMirror.Follow(SETTINGS, [this](const sEmailSettings &Settings) { Take(Settings); });
    const auto ShowResult = [this](const sResult &Result) { SetTestEmailStatus(TextOfUnit(Result.mText)); };
    mMirror.Follow(RESULT, ShowResult, cUnitMirror::eNotice);
    mMirror.LinkToUnit(SEND_TEST);
    using tSelf = cEmailNotificationBackend;
    // These four fields make up the account that AccountChanged compares; a change to sender or
    // recipient leaves the password alone.
    for (auto Signal : {&tSelf::smtpAddressStringChanged, &tSelf::smtpPortChanged, &tSelf::connectionTypeChanged,
                        &tSelf::loginNameChanged})
        connect(this, Signal, this, &tSelf::AccountChanged);
    connect(this, &tSelf::passwordChanged, this, &tSelf::PasswordChanged);
    Context.mShown.emailNotificationBackend = this;
}

/// The unit gives its password to no other account: for that it has to be typed.
void cEmailNotificationBackend::AccountChanged()
{
    const auto Account = [](const sValues &Values) {
        return std::tie(Values.smtpAddressString, Values.smtpPort, Values.connectionType, Values.loginName);
    };
    // Without a hidden password on the unit there is nothing to withdraw or bring back.
    if (mOfUnit.password != SAME_PASSWORD)
        return;
    // Editing the server empties the field; typing the old server again brings SAME_PASSWORD back,
    // provided the field is still empty. A password typed meanwhile stays in both cases.
    if (Account(mWorking) != Account(mOfUnit) && password() == SAME_PASSWORD)
        Setpassword("");
    else if (Account(mWorking) == Account(mOfUnit) && password().isEmpty())
        Setpassword(SAME_PASSWORD);
}

/// Of a password that nobody knows no part can be kept.
void cEmailNotificationBackend::PasswordChanged()
{
    // Takes out every character equal to the first of SAME_PASSWORD, which leaves what was typed
    // into it. If setting the result calls this again, none is left to remove.
    if (password() != SAME_PASSWORD)
        Setpassword(QString(password()).remove(SAME_PASSWORD[0]));
}

void cEmailNotificationBackend::applyUnitSettings()
{
    // Noted before sending, so that the unit's echo is measured against what was applied. Take can
    // then tell whether the password was edited afterwards.
    mOfUnit = mWorking;
    mMirror.Send(SETTINGS, WorkingSettings());
}

void cEmailNotificationBackend::sendTestEmail()
{
    // Set before sending, so that it can't overwrite the result.
    SetTestEmailStatus(tr("Sending test email..."));
    const sEmailSettings Settings = WorkingSettings();
    mMirror.Send(SEND_TEST, sTestEmail{Settings.mProfile, Settings.mRecipient});
}

void cEmailNotificationBackend::Take(const sEmailSettings &Settings)
{
    const cEmailConnectionProfile &Profile = Settings.mProfile;
    const sValues Told = {.smtpAddressString = TextOfUnit(Profile.mServer),
                          .smtpPort = Profile.mPort,
                          .connectionType = Profile.mConnectionType,
                          .loginName = TextOfUnit(Profile.mLogin),
                          .password = TextOfUnit(Profile.GetPassword()),
                          .senderEmail = TextOfUnit(Profile.mSender.mAddress),
                          .senderName = TextOfUnit(Profile.mSender.mName),
                          .authType = Profile.mAuthenticationType,
                          .loggingLevel = Settings.mTrigger,
                          .receiverEmail = TextOfUnit(Settings.mRecipient.mAddress),
                          .receiverName = TextOfUnit(Settings.mRecipient.mName)};
    // What was applied here comes back with its password hidden: then the user may be typing again.
    const bool HasSamePassword = mWorking.password == mOfUnit.password;
    // Levelled in advance, so that the comparison below turns on the other fields. If only the
    // password differs, as after applying, Show is not called and unsaved edits stay.
    mOfUnit.password = Told.password;
    if (HasSamePassword)
        Setpassword(Told.password);
    // mOfUnit must be new before Show, whose setters call AccountChanged. Settings that really
    // differ replace everything the user has not applied.
    if (std::exchange(mOfUnit, Told) != Told)
        Show(Told);
}

// The password comes after the four account fields: while these change one by one, AccountChanged
// may empty or refill it.
void cEmailNotificationBackend::Show(const sValues &Values)
{
    SetsmtpAddressString(Values.smtpAddressString);
    SetsmtpPort(Values.smtpPort);
    SetconnectionType(Values.connectionType);
    SetloginName(Values.loginName);
    Setpassword(Values.password);
    SetsenderEmail(Values.senderEmail);
    SetsenderName(Values.senderName);
    SetauthType(Values.authType);
    SetloggingLevel(Values.loggingLevel);
    SetreceiverEmail(Values.receiverEmail);
    SetreceiverName(Values.receiverName);
}

// An untouched password goes out as SAME_PASSWORD, just as it stands in the field.
sEmailSettings cEmailNotificationBackend::WorkingSettings() const
{
    cEmailConnectionProfile Profile;
    Profile.mServer = smtpAddressString().toStdString();
    Profile.mPort = UWORD(smtpPort());
    Profile.mConnectionType = UBYTE(connectionType());
    Profile.mAuthenticationType = UBYTE(authType());
    Profile.mLogin = loginName().toStdString();
    Profile.mSender = {senderEmail().toStdString(), senderName().toStdString()};
    Profile.SetPassword(password().toStdString());
    return {Profile, UBYTE(loggingLevel()), {receiverEmail().toStdString(), receiverName().toStdString()}};
}

void cEmailNotificationBackend::SetTestEmailStatus(const QString &Status)
{
    mTestEmailStatus = Status;
    emit testEmailStatusChanged();
}
