#pragma once

#include "model/identity/EmailConnectionProfile.h"

#include <QList>
#include <QString>

#include <memory>

struct sFileAttachment {
    QString mPath;
    QString mContentType = {};
    /// By which a body in HTML shows the file.
    QString mContentId = {};
};

struct sEmail {
    cEmailConnectionProfile mProfile;
    sRecipient mRecipient;
    QString mSubject;
    QString mBody = {};
    bool mIsHTML = false;
    QList<sFileAttachment> mAttachments = {};
    /// Somebody waits to see what becomes of it.
    bool mPassToUser = false;
};

/// One session with a mail server, opened by its first mail. A server that TLS can't verify gets no password. Calls
/// wait for the server, unless their thread is asked to stop.
class cSMTPClient {
public:
    enum eStep { eLookUp, eConnect, eLogIn, eSend, eDone };
    struct sOutcome {
        /// The one that has failed.
        eStep mStep;
        QString mText;
    };

    /// Authorities are certificates in PEM; without any, those of the system count.
    cSMTPClient(const cEmailConnectionProfile &Profile, const QByteArray &Authorities);

    sOutcome Send(const sEmail &Email);

private:
    void HangUp();
    void Overhear(bool IsOurs, const QByteArray &Line);
    sOutcome OutcomeOf(int Code) const;

    eStep mStep = eConnect;
    QByteArray mLastResponse;
    bool mQuitting = false;
    /// Why the last mail failed, such as a certificate that is not valid yet by the unit's clock.
    char mReason[256] = {};
    /// Last: it says goodbye when it goes, and that is overheard.
    const std::unique_ptr<void, void (*)(void *)> mSession;
};
