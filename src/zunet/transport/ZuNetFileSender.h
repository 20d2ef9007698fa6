#pragma once

#include "ZuNetFileTransfer.h"

#include "zunet/objects/SeekObject.h"

#include <QObject>
#include <QStringList>

#include <mutex>

/// Sends files to one object, one after another. After a failure, and after CancelSend, it sends nothing more: replace
/// it. Build it under a cPollLock. Signals come from the syscall thread, too.
class cZuNetFileSender : public QObject, public cSeekObject {
    Q_OBJECT
    Q_PROPERTY(float fileProgress READ fileProgress NOTIFY fileProgressChanged)
    Q_PROPERTY(int filesRemaining READ filesRemaining NOTIFY filesRemainingChanged)

public:
    /// The method carries all packets.
    cZuNetFileSender(const std::string &Name, const std::string &DestinationPath, UWORD Method);
    cZuNetFileSender(const std::string &Name, UWORD ConnectionId, UWORD Handle, UWORD Method);
    ~cZuNetFileSender() override { Unregister(); }

    /// For the next files: a method of its own for the first packet of each.
    void SetDualFileTransferParameter(UWORD HeaderMethod, UWORD BodyMethod);
    /// Puts the files at the end of the queue.
    void SendFiles(const QStringList &Paths);
    /// Drops the queue; the receiver drops what it has of the present file.
    void CancelSend();
    void UnregisterAndDeleteLater();

    /// Until everything has been received, or the sender has ended.
    bool uploadingFiles() const;
    /// 0 to 1, of the present file.
    float fileProgress() const;
    /// Without the present one.
    int filesRemaining() const;
    QStringList FilePathsRemaining() const;
    /// For the user, after errorEncountered: why.
    QString ErrorText() const;

    void EntrypointMessage(cZuNetMessage &Message) override;
    void ActionTick() override;
    void ConnectionTerminated(UWORD ConnectionId, bool LostComms) override;

signals:
    void fileProgressChanged();
    void filesRemainingChanged();
    /// A file can't be read or is not taken, or the receiver is not there or silent.
    void errorEncountered();
    /// A file has been received.
    void Finished();

protected:
    void FoundObject(const std::string &Path, UWORD ConnectionId, UWORD Handle) override;

private:
    /// Signals that are due. Their receivers ask for the new state at once, so they are emitted without the mutex.
    struct sNews {
        bool mProgress = false;
        bool mFilesRemaining = false;
        bool mError = false;
        bool mFinished = false;
    };

    void Tell(const sNews &News);
    void SendNextFile(sNews &News);
    void SendNextPacket(sNews &News);
    void Fail(sNews &News, const QString &Error);

    /// Guards what follows. Taken after the poll lock by all that sends.
    mutable std::mutex mMutex;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mHandle = INVALID_HANDLE;
    UWORD mHeaderMethod;
    UWORD mBodyMethod;
    QStringList mPaths;
    /// Until its last packet has been answered.
    std::unique_ptr<cOutgoingFile> mFile;
    int mSilentTicks = 0;
    bool mEnded = false;
    QString mError;
};
