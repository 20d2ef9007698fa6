#pragma once

#include "SMTPClient.h"

#include <QThread>

#include <mutex>
#include <vector>

/// Sends mails one after another on a thread of its own, which never takes the poll lock. Those that wait when it is
/// deleted are not sent.
class cEmailNotificationSender : public QObject {
    Q_OBJECT

public:
    /// What the event log gets when there is no session, by the step that has failed.
    static constexpr const char *FAILURE_TRACES[] = {"Failed to resolve host!", "Failed to connect to host!",
                                                     "Failed to login!"};

    /// A server is trusted for the system's authorities, and for those in the files that match the pattern: without
    /// one, in "roots.pem" among the network settings.
    explicit cEmailNotificationSender(const QString &AuthoritiesPattern = {});
    ~cEmailNotificationSender() override;

    /// Any thread. Those of one call that follow each other with the same profile share a session. Of mails for whose
    /// result somebody waits only a few are taken: any number of tests must not hold up an alarm.
    void SendEmails(const std::vector<sEmail> &Emails);

signals:
    /// For each mail, from the sender's thread.
    void messageResult(bool PassToUI, bool Error, const QString &Result);

private:
    void SendMessages();
    QByteArray Authorities() const;

    const QString mAuthoritiesPattern;
    std::mutex mMutex;
    std::vector<sEmail> mQueue;
    int mWaitingTests = 0;
    QThread mThread;
    /// Lives in mThread.
    QObject mWorker;
};
