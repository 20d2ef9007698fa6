/*
 * Feeds packets into one incoming file at a time and turns each outcome into an eFilePacket. The
 * connection and handle of the packet that opened the file decide which later packets belong to
 * it. Whatever ends a transfer resets mFile, so that pointer alone tells whether one is running.
 */
#include "UploadReceiver.h"

#include <QFileInfo>
#include <QStorageInfo>

qint64 cUploadReceiver::RoomOnDisk(const QString &Path)
{
    return QStorageInfo(QFileInfo(Path).path()).bytesAvailable();
}

eFilePacket cUploadReceiver::TakePacket(const cZuNetMessage &Message, const QString &Prefix, bool IsHeader)
{
    // The sender has gone, and its file with it, while this packet waited.
    if (Message.mConnectionId == INVALID_CONNECTION)
        return ePacketRefused;
    const bool SameConnection = Message.mConnectionId == mConnectionId;
    const bool SameSender = SameConnection && Message.mSource == mHandle;
    if (Message.mLength == 0) {
        if (!mFile || !SameSender)
            return ePacketRefused;
        mFile.reset();
        return eFileFailed;
    }
    // Another handle on the same connection gets past this check: its packet is read as a header
    // below and ends the present file.
    if (mFile && !SameConnection && !IsHeader)
        return ePacketRefused;

    mSilentTicks = 0;
    if (mFile && SameSender && !IsHeader) {
        if (!mFile->UnpackMessage(Message))
            mFile.reset();
    } else {
        mFile.reset();
        mFile = cIncomingFile::Open(Message, mFolder, Prefix, mRoom);
        mConnectionId = Message.mConnectionId;
        mHandle = Message.mSource;
        if (mFile)
            mPath = mFile->Path();
    }
    if (!mFile)
        return eFileFailed;
    if (!mFile->IsFinished())
        return ePacketTaken;
    // The last write has already put the file in its place, so letting go of it here loses
    // nothing. mPath stays for the caller.
    mFile.reset();
    return eFileReceived;
}

bool cUploadReceiver::ConnectionTerminated(UWORD ConnectionId)
{
    if (!mFile || ConnectionId != mConnectionId)
        return false;
    mFile.reset();
    return true;
}

bool cUploadReceiver::ActionTick()
{
    if (!mFile || ++mSilentTicks < cZuNetFileTransfer::TIME_LIMIT)
        return false;
    mFile.reset();
    return true;
}
