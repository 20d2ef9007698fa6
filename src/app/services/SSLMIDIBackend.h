#pragma once

#include "app/hub/UnitMirror.h"
#include "app/hub/UnitUpload.h"

#include <QTimer>
#include <QUrl>

class cPageContext;

/// How the unit takes MIDI over TCP, now and after its next start, and the upload of its certificate and key.
class cSSLMIDIBackend : public QObject {
    Q_OBJECT
    Q_PROPERTY(int securityLevel READ securityLevel WRITE setSecurityLevel NOTIFY securityLevelChanged)
    Q_PROPERTY(int activeSecurityLevel READ activeSecurityLevel NOTIFY activeSecurityLevelChanged)
    Q_PROPERTY(bool hasActiveCredentials READ hasActiveCredentials NOTIFY hasActiveCredentialsChanged)
    Q_PROPERTY(bool hasPendingCredentials READ hasPendingCredentials NOTIFY hasPendingCredentialsChanged)
    Q_PROPERTY(bool uploading READ uploading NOTIFY uploadingChanged)
    Q_PROPERTY(float uploadProgress READ uploadProgress NOTIFY uploadProgressChanged)
    Q_PROPERTY(bool displayCancelUpload READ displayCancelUpload NOTIFY displayCancelUploadChanged)

public:
    explicit cSSLMIDIBackend(cPageContext &Context);

    int securityLevel() const { return mSecurityLevel; }
    void setSecurityLevel(int Level);
    int activeSecurityLevel() const { return mActiveSecurityLevel; }
    bool hasActiveCredentials() const { return mHasActiveCredentials; }
    bool hasPendingCredentials() const { return mHasPendingCredentials; }
    bool uploading() const { return mUploading; }
    /// 0 to 1, of the present file.
    float uploadProgress() const { return mUpload.Progress(); }
    bool displayCancelUpload() const { return mDisplayCancelUpload; }

    /// Only the size is looked at; the unit judges the contents.
    Q_INVOKABLE bool validateCertificate(const QUrl &CertificateLocation) const;
    Q_INVOKABLE bool validateKey(const QUrl &KeyLocation) const { return validateCertificate(KeyLocation); }
    Q_INVOKABLE void uploadCertificate(const QUrl &CertificateLocation, const QUrl &KeyLocation);
    /// The upload ends with the unit's answer.
    Q_INVOKABLE void cancelUpload();

signals:
    void securityLevelChanged();
    void activeSecurityLevelChanged();
    void hasActiveCredentialsChanged();
    void hasPendingCredentialsChanged();
    void uploadingChanged();
    void uploadProgressChanged();
    void displayCancelUploadChanged();
    void uploadResultSignal(const QString &uploadResultMessage);

private:
    void EndUpload(const QString &Result);

    int mSecurityLevel = 0;
    int mActiveSecurityLevel = 0;
    bool mHasActiveCredentials = false;
    bool mHasPendingCredentials = false;
    bool mUploading = false;
    bool mDisplayCancelUpload = false;
    QTimer mCancelDelay;
    cUnitUpload mUpload;
    cUnitMirror mMirror;
};
