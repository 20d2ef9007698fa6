#pragma once

#include "zunet/objects/PollLocked.h"
#include "zunet/transport/ZuNetFileSender.h"

#include <deque>

/// Sends files to an object of the unit, one after another. A failure drops those that wait, and the next ones go as if
/// nothing had happened. GUI thread; deleting it cancels what is under way.
class cUnitUpload : public QObject {
    Q_OBJECT

public:
    struct sMethods {
        /// The methods of a file's first packet, and of the others.
        UWORD mHeader;
        UWORD mBody = mHeader;
    };

    cUnitUpload(const std::string &Name, const std::string &TargetPath) : mName(Name), mTargetPath(TargetPath) { }
    ~cUnitUpload() override { DropAll(); }

    /// Sends the files behind those that wait.
    void Send(const QStringList &Files, sMethods Methods);
    /// The unit drops what it has of the present file. Neither Finished nor Failed follows.
    void Cancel();

    bool IsUploading() const { return !mQueue.empty(); }
    /// The present file first.
    QStringList Files() const;
    /// How many wait behind the present one.
    int FilesRemaining() const { return std::max(int(mQueue.size()) - 1, 0); }
    /// 0 to 1, of the present file.
    float Progress() const { return mProgress; }

signals:
    void FilesChanged();
    void ProgressChanged();
    /// The unit has taken the last file.
    void Finished();
    /// The first of these files can't be read or is refused, or the unit is silent; the others waited behind it. Reason
    /// is for the user.
    void Failed(const QStringList &Files, const QString &Reason);

private:
    struct sFile {
        QString mPath;
        sMethods mMethods;
    };

    void StartFile();
    void FileProgressed();
    void FileSent();
    void FileFailed();
    void DropAll();
    void QueueChanged();

    const std::string mName;
    const std::string mTargetPath;
    std::deque<sFile> mQueue;
    float mProgress = 0;
    /// Each file has a sender of its own.
    std::shared_ptr<cPollLocked<cZuNetFileSender>> mSender;
};
