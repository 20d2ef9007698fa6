/*
 * Works through a queue of paths with one file open and one packet unanswered at a time. A tick
 * opens a file when none is under way; each good reply sends the next packet, and the reply to the
 * last one closes the file and tries the next path. State changes under mMutex, while due signals
 * gather in an sNews that Tell emits once the lock is released. An error or a cancel sets mEnded,
 * which is never cleared.
 */
#include "ZuNetFileSender.h"

#include "base/Trace.h"

namespace {

constexpr char NOT_REACHED[] = QT_TRANSLATE_NOOP("cZuNetFileSender", "The unit can't be reached.");

} // namespace

cZuNetFileSender::cZuNetFileSender(const std::string &Name, const std::string &DestinationPath, UWORD Method)
    : cZuNetFileSender(Name, INVALID_CONNECTION, INVALID_HANDLE, Method)
{
    SeekObject(DestinationPath);
}

cZuNetFileSender::cZuNetFileSender(const std::string &Name, UWORD ConnectionId, UWORD Handle, UWORD Method)
    : cSeekObject(Name, 0, true, 0), mConnectionId(ConnectionId), mHandle(Handle), mHeaderMethod(Method),
      mBodyMethod(Method)
{
}

void cZuNetFileSender::SetDualFileTransferParameter(UWORD HeaderMethod, UWORD BodyMethod)
{
    std::lock_guard Lock(mMutex);
    mHeaderMethod = HeaderMethod;
    mBodyMethod = BodyMethod;
}

void cZuNetFileSender::SendFiles(const QStringList &Paths)
{
    {
        std::lock_guard Lock(mMutex);
        // Nothing is sent from here. If no file is under way, the first tick after the search for
        // the object opens one.
        mPaths += Paths;
    }
    emit filesRemainingChanged();
}

void cZuNetFileSender::CancelSend()
{
    {
        // The poll lock comes first because sending needs it. Taken after mMutex, it could
        // deadlock with a thread that holds the two the other way round.
        cPollLock PollLock;
        std::lock_guard Lock(mMutex);
        // With nothing open and nothing queued a cancel changes nothing, and the sender can still
        // be used.
        if (mEnded || (!mFile && mPaths.isEmpty()))
            return;
        mEnded = true;
        mPaths.clear();
        // Without values the message has length 0, which tells the receiver to drop its partial
        // file.
        if (mFile)
            SendValues(mConnectionId, mHandle, mBodyMethod);
        mFile.reset();
    }
    Tell({.mProgress = true, .mFilesRemaining = true});
}

void cZuNetFileSender::UnregisterAndDeleteLater()
{
    Unregister();
    deleteLater();
}

bool cZuNetFileSender::uploadingFiles() const
{
    std::lock_guard Lock(mMutex);
    return !mEnded && (mFile || !mPaths.isEmpty());
}

float cZuNetFileSender::fileProgress() const
{
    std::lock_guard Lock(mMutex);
    return mFile ? mFile->Progress() : 0.0F;
}

int cZuNetFileSender::filesRemaining() const
{
    std::lock_guard Lock(mMutex);
    return mPaths.size();
}

QStringList cZuNetFileSender::FilePathsRemaining() const
{
    std::lock_guard Lock(mMutex);
    return mPaths;
}

QString cZuNetFileSender::ErrorText() const
{
    std::lock_guard Lock(mMutex);
    return mError;
}

void cZuNetFileSender::EntrypointMessage(cZuNetMessage &Message)
{
    // While the search runs, even M_REPLY_OK and M_REPLY_FAIL go to the base class. Afterwards
    // they are taken as answers to packets.
    if (IsSeeking() || (Message.mMethod != M_REPLY_OK && Message.mMethod != M_REPLY_FAIL)) {
        cSeekObject::EntrypointMessage(Message);
        return;
    }
    sNews News;
    {
        std::lock_guard Lock(mMutex);
        // A reply that arrives after a cancel or a failure finds no file and is ignored.
        if (!mFile || Message.mConnectionId != mConnectionId)
            return;
        if (Message.mMethod == M_REPLY_FAIL) {
            ERR_TRACE("Failure during file transfer");
            Fail(News, tr("The unit has refused it. Is its disk full, or is somebody else uploading to it?"));
        } else if (!mFile->IsFinished()) {
            SendNextPacket(News);
        } else {
            mFile.reset();
            // This overwrites the whole of News, so it must come before SendNextFile, which adds
            // to it. If the next file fails at once, Finished is still emitted for this one, ahead
            // of errorEncountered.
            News = {.mProgress = true, .mFinished = true};
            SendNextFile(News);
        }
    }
    Tell(News);
}

void cZuNetFileSender::ActionTick()
{
    sNews News;
    {
        std::lock_guard Lock(mMutex);
        if (mEnded || IsSeeking())
            return;
        if (!mFile)
            SendNextFile(News);
        else if (++mSilentTicks == cZuNetFileTransfer::TIME_LIMIT)
            Fail(News, tr("The unit has stopped answering."));
    }
    Tell(News);
}

void cZuNetFileSender::ConnectionTerminated(UWORD ConnectionId, bool LostComms)
{
    cSeekObject::ConnectionTerminated(ConnectionId, LostComms);
    sNews News;
    {
        std::lock_guard Lock(mMutex);
        if (ConnectionId != mConnectionId)
            return;
        // The id may soon be another peer's.
        mConnectionId = INVALID_CONNECTION;
        // Without an open file the loss is no error yet. A queued file fails in SendNextFile
        // unless the object has been found again by then.
        if (mFile)
            Fail(News, tr(NOT_REACHED));
    }
    Tell(News);
}

void cZuNetFileSender::FoundObject(const std::string &, UWORD ConnectionId, UWORD Handle)
{
    std::lock_guard Lock(mMutex);
    mConnectionId = ConnectionId;
    mHandle = Handle;
}

void cZuNetFileSender::Tell(const sNews &News)
{
    if (News.mFilesRemaining)
        emit filesRemainingChanged();
    if (News.mProgress)
        emit fileProgressChanged();
    if (News.mFinished)
        emit Finished();
    if (News.mError)
        emit errorEncountered();
}

void cZuNetFileSender::SendNextFile(sNews &News)
{
    if (mPaths.isEmpty())
        return;
    // This reason stands when there is no connection; otherwise Open puts its own in its place.
    QString Error = tr(NOT_REACHED);
    if (mConnectionId != INVALID_CONNECTION)
        mFile = cOutgoingFile::Open(mPaths.first(), &Error);
    if (!mFile) {
        Fail(News, Error);
        return;
    }
    // The path leaves the queue only after the file has opened, so one that can't be opened is
    // still listed in FilePathsRemaining.
    mPaths.removeFirst();
    News.mFilesRemaining = true;
    SendNextPacket(News);
}

void cZuNetFileSender::SendNextPacket(sNews &News)
{
    // Must be asked before PackMessage, which counts the packet and so makes IsHeaderNext false.
    const UWORD Method = mFile->IsHeaderNext() ? mHeaderMethod : mBodyMethod;
    if (!mFile->PackMessage(mSendMessage)) {
        // The receiver may hold part of the file; this spares it waiting for its time limit.
        SendValues(mConnectionId, mHandle, mBodyMethod);
        Fail(News, tr("It could not be read to its end."));
        return;
    }
    mSilentTicks = 0;
    SendTo(mConnectionId, mHandle, Method);
    News.mProgress = true;
}

void cZuNetFileSender::Fail(sNews &News, const QString &Error)
{
    // The caller holds mMutex. The queue is left alone, so the paths not yet begun can still be
    // asked for.
    mEnded = true;
    mError = Error;
    mFile.reset();
    News.mProgress = true;
    News.mError = true;
}
