/*
 * Works through a queue of files with a new sender for each. The front of the queue is the file
 * under way, and leaves it only when its sender has finished; then the next one starts. A failure
 * or Cancel empties the queue.
 */
#include "UnitUpload.h"

void cUnitUpload::Send(const QStringList &Files, sMethods Methods)
{
    for (const QString &File : Files)
        mQueue.push_back({File, Methods});
    // There is a sender just as long as a file is under way. New files then wait until FileSent
    // gets to them.
    if (!mSender)
        StartFile();
    QueueChanged();
}

void cUnitUpload::Cancel()
{
    DropAll();
    QueueChanged();
}

QStringList cUnitUpload::Files() const
{
    QStringList Files;
    for (const sFile &File : mQueue)
        Files.append(File.mPath);
    return Files;
}

void cUnitUpload::StartFile()
{
    // From here on, signals of the old sender that are still queued find an expired pointer and do
    // nothing.
    mSender.reset();
    mProgress = 0;
    if (mQueue.empty())
        return;
    const auto &[Path, Methods] = mQueue.front();
    mSender = std::make_shared<cPollLocked<cZuNetFileSender>>(mName, mTargetPath, Methods.mBody);
    cZuNetFileSender &Sender = **mSender;
    // What a sender has signalled may still be on its way when it has gone.
    const auto Follow = [&](auto Signal, void (cUnitUpload::*Then)()) {
        const auto IfStillThere = [this, Then, Which = std::weak_ptr(mSender)] {
            if (!Which.expired())
                (this->*Then)();
        };
        // Queued, since FileSent and FileFailed delete the sender, which must not happen inside
        // its own signal.
        connect(&Sender, Signal, this, IfStillThere, Qt::QueuedConnection);
    };
    Follow(&cZuNetFileSender::fileProgressChanged, &cUnitUpload::FileProgressed);
    Follow(&cZuNetFileSender::Finished, &cUnitUpload::FileSent);
    Follow(&cZuNetFileSender::errorEncountered, &cUnitUpload::FileFailed);
    Sender.SetDualFileTransferParameter(Methods.mHeader, Methods.mBody);
    Sender.SendFiles({Path});
}

void cUnitUpload::FileProgressed()
{
    // A sender that is done says 0.
    if (const float Progress = (*mSender)->fileProgress(); Progress > mProgress) {
        mProgress = Progress;
        emit ProgressChanged();
    }
}

void cUnitUpload::FileSent()
{
    mQueue.pop_front();
    StartFile();
    QueueChanged();
    // Asked after QueueChanged, because a listener may have added files by then, and Finished has
    // to wait for those.
    if (!IsUploading())
        emit Finished();
}

void cUnitUpload::FileFailed()
{
    // Names and reason are fetched first: Cancel clears the queue and deletes the sender.
    const QStringList Dropped = Files();
    const QString Reason = (*mSender)->ErrorText();
    Cancel();
    emit Failed(Dropped, Reason);
}

// Emits nothing, as the destructor calls it, too. Cancel adds the signals.
void cUnitUpload::DropAll()
{
    if (mSender)
        (*mSender)->CancelSend();
    mSender.reset();
    mQueue.clear();
    mProgress = 0;
}

void cUnitUpload::QueueChanged()
{
    emit FilesChanged();
    emit ProgressChanged();
}
