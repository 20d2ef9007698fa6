/*
 * Keeps the security level of the unit's TCP MIDI connection and sends it a certificate with its
 * key. Levels and credential states come in through the mirror, while the files go out through a
 * separate upload. An upload can end by the unit's acceptance, the unit's refusal or a failure to
 * send, and all three lead to EndUpload(), which reports the first one only.
 */
#include "SSLMIDIBackend.h"

#include "app/context/PageContext.h"
#include "model/protocol/Identity.h"

#include <QFileInfo>

using namespace nIdentity;

cSSLMIDIBackend::cSSLMIDIBackend(cPageContext &Context)
    : mUpload("SM SSLMIDI File Sender", Context.Path(OBJECT.mName)),
      mMirror("SM SSLMIDI Backend", Context.Path(OBJECT.mName), OBJECT.mParameters)
{
    mMirror.Follow(TCP_MIDI_SECURITY, [this](UBYTE Level) {
        if (std::exchange(mSecurityLevel, Level) != Level)
            emit securityLevelChanged();
    });
    // Takes the three parts of one status message and signals just those that differ from what was
    // known.
    const auto TakeStatus = [this](UBYTE Level, bool Active, bool Pending) {
        if (std::exchange(mActiveSecurityLevel, Level) != Level)
            emit activeSecurityLevelChanged();
        if (std::exchange(mHasActiveCredentials, Active) != Active)
            emit hasActiveCredentialsChanged();
        if (std::exchange(mHasPendingCredentials, Pending) != Pending)
            emit hasPendingCredentialsChanged();
    };
    mMirror.Follow(TLS_STATUS, TakeStatus, cUnitMirror::eFromUnit);
    mMirror.Follow(
        TLS_UPLOAD_ACCEPTED, [this](const cZuNetMessage &) { EndUpload(tr("Upload successful")); },
        cUnitMirror::eNotice);
    mMirror.Follow(
        TLS_UPLOAD_FAILED,
        [this](const cZuNetMessage &Reason) { EndUpload(QString::fromLatin1(Reason.GetDataBufferString(0))); },
        cUnitMirror::eNotice);
    mMirror.LinkToUnit(CANCEL_TLS_UPLOAD);

    connect(&mUpload, &cUnitUpload::ProgressChanged, this, &cSSLMIDIBackend::uploadProgressChanged);
    connect(&mUpload, &cUnitUpload::Failed, this, [this](const QStringList &Files, const QString &Reason) {
        // The unit would pair the certificate that it has with the next upload's first file.
        if (Files.size() == 1)
            mMirror.Send(CANCEL_TLS_UPLOAD);
        EndUpload(tr("Upload failed") + '\n' + Reason);
    });
    // The way to cancel is offered only when an upload lasts longer than a second, so short ones
    // don't make it flash up.
    mCancelDelay.setSingleShot(true);
    mCancelDelay.setInterval(std::chrono::seconds(1));
    mCancelDelay.callOnTimeout(this, [this] {
        mDisplayCancelUpload = true;
        emit displayCancelUploadChanged();
    });
    Context.mShown.sslMIDIBackend = this;
}

void cSSLMIDIBackend::setSecurityLevel(int Level)
{
    // Storing the level before it is sent means that the unit's report of the same level finds no
    // difference and doesn't signal again.
    if (std::exchange(mSecurityLevel, Level) == Level)
        return;
    mMirror.Edit(TCP_MIDI_SECURITY, UBYTE(Level));
    emit securityLevelChanged();
}

bool cSSLMIDIBackend::validateCertificate(const QUrl &CertificateLocation) const
{
    constexpr qint64 LARGEST_FILE = 10000;
    // Only the size is checked, not the content: 10000 bytes pass, 10001 don't.
    return QFileInfo(CertificateLocation.toLocalFile()).size() <= LARGEST_FILE;
}

void cSSLMIDIBackend::uploadCertificate(const QUrl &CertificateLocation, const QUrl &KeyLocation)
{
    mUploading = true;
    emit uploadingChanged();
    mCancelDelay.start();
    // Ends what an earlier call may still be sending, before the new pair goes out with the
    // certificate first and the key second.
    mUpload.Cancel();
    mUpload.Send({CertificateLocation.toLocalFile(), KeyLocation.toLocalFile()}, {UPLOAD_TLS_CREDENTIALS.mId});
}

void cSSLMIDIBackend::cancelUpload()
{
    // Stops the sending here and tells the unit to give up as well. The upload counts as running
    // until EndUpload() is called with a result.
    mUpload.Cancel();
    mMirror.Send(CANCEL_TLS_UPLOAD);
}

void cSSLMIDIBackend::EndUpload(const QString &Result)
{
    // The unit tells everybody how anybody's upload has ended.
    if (!std::exchange(mUploading, false))
        return;
    mDisplayCancelUpload = false;
    // Otherwise the timer could still offer to cancel an upload that is over.
    mCancelDelay.stop();
    mUpload.Cancel();
    emit uploadingChanged();
    emit displayCancelUploadChanged();
    emit uploadResultSignal(Result);
}
