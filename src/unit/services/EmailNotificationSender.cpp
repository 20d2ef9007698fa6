#include "EmailNotificationSender.h"

#include "base/FileLocations.h"
#include "base/Trace.h"

#include <QSslCertificate>
#include <QSslConfiguration>

#include <curl/curl.h>

#include <optional>

namespace {

constexpr int MOST_WAITING_TESTS = 3;

} // namespace

cEmailNotificationSender::cEmailNotificationSender(const QString &AuthoritiesPattern)
    : mAuthoritiesPattern(AuthoritiesPattern)
{
    mWorker.moveToThread(&mThread);
    mThread.start(QThread::LowestPriority);
}

cEmailNotificationSender::~cEmailNotificationSender()
{
    mThread.requestInterruption();
    mThread.quit();
    mThread.wait();
}

void cEmailNotificationSender::SendEmails(const std::vector<sEmail> &Emails)
{
    bool IsRefused = false;
    {
        const std::lock_guard Lock(mMutex);
        for (const sEmail &Email : Emails) {
            const bool IsTooMuch = Email.mPassToUser && mWaitingTests == MOST_WAITING_TESTS;
            IsRefused |= IsTooMuch;
            if (IsTooMuch)
                continue;
            mWaitingTests += Email.mPassToUser;
            mQueue.push_back(Email);
        }
    }
    if (IsRefused)
        emit messageResult(true, true, "Other test mails are still being sent: wait for their results.");
    QMetaObject::invokeMethod(&mWorker, [this] { SendMessages(); });
}

void cEmailNotificationSender::SendMessages()
{
    std::vector<sEmail> Emails;
    {
        const std::lock_guard Lock(mMutex);
        Emails.swap(mQueue);
    }
    std::optional<cSMTPClient> Client;
    const cEmailConnectionProfile *Profile = nullptr;
    cSMTPClient::sOutcome Outcome = {cSMTPClient::eDone, {}};
    for (const sEmail &Email : Emails) {
        if (mThread.isInterruptionRequested())
            return;
        const bool IsNewProfile = !Profile || *Profile != Email.mProfile;
        Profile = &Email.mProfile;
        if (IsNewProfile)
            Client.emplace(*Profile, Authorities());
        // A profile that has got no session is not tried again: servers lock accounts for that.
        if (IsNewProfile || Outcome.mStep >= cSMTPClient::eSend)
            Outcome = Client->Send(Email);

        if (Outcome.mStep < cSMTPClient::eSend)
            DIAGNOSTIC_TRACE("%s", FAILURE_TRACES[Outcome.mStep]);
        else if (Outcome.mStep == cSMTPClient::eSend)
            TRACE("Failed to send mail!");
        {
            const std::lock_guard Lock(mMutex);
            mWaitingTests -= Email.mPassToUser;
        }
        emit messageResult(Email.mPassToUser || Outcome.mStep == cSMTPClient::eLookUp,
                           Outcome.mStep != cSMTPClient::eDone, Outcome.mText);
    }
}

QByteArray cEmailNotificationSender::Authorities() const
{
    QList<QSslCertificate> Own;
    if (!mAuthoritiesPattern.isEmpty())
        Own = QSslCertificate::fromPath(mAuthoritiesPattern, QSsl::Pem, QSslCertificate::PatternSyntax::Wildcard);
    else if (QFile File(cFileLocations::NetworkSettingsDirectory() + "roots.pem"); File.open(QIODevice::ReadOnly))
        Own = QSslCertificate::fromDevice(&File);
    if (Own.isEmpty())
        return {};
    // Ours take the place of the system's file of authorities, but not of its folder, where only the one in question
    // is read.
    if (!curl_version_info(CURLVERSION_NOW)->capath)
        Own += QSslConfiguration::systemCaCertificates();
    QByteArray All;
    for (const QSslCertificate &Certificate : Own)
        All += Certificate.toPem();
    return All;
}
