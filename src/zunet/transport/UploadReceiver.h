#pragma once

#include "ZuNetFileTransfer.h"

/// What became of a packet.
enum eFilePacket {
    /// It does not belong to the file that is being received.
    ePacketRefused,
    ePacketTaken,
    /// It was the last: the file is complete.
    eFileReceived,
    /// There is no file any more: it was cancelled, or can't be written.
    eFileFailed,
};

/// Takes files for a net object, from one sender at a time. The object hands it every packet, answers M_REPLY_OK when
/// IsTaken and M_REPLY_FAIL otherwise, and passes on ticks and ended connections.
class cUploadReceiver {
public:
    using tRoom = cIncomingFile::tRoom;

    /// Without a rule for the room a file may fill the disk.
    explicit cUploadReceiver(const QString &Folder, const tRoom &Room = RoomOnDisk) : mFolder(Folder), mRoom(Room) { }

    /// The prefix goes before the file's name. An object with a method of its own for first packets says so: such a
    /// packet ends any other transfer.
    eFilePacket TakePacket(const cZuNetMessage &Message, const QString &Prefix = {}, bool IsHeader = false);
    static bool IsTaken(eFilePacket Packet) { return Packet == ePacketTaken || Packet == eFileReceived; }

    /// Both tell whether a file has been given up.
    bool ConnectionTerminated(UWORD ConnectionId);
    bool ActionTick();
    void Cancel() { mFile.reset(); }

    bool IsReceiving() const { return mFile != nullptr; }
    bool IsReceivingFrom(const cZuNetMessage &Packet) const
    {
        return mFile && Packet.mConnectionId == mConnectionId && Packet.mSource == mHandle;
    }
    /// Whose file it is; INVALID_CONNECTION while there is none.
    UWORD GetConnection() const { return mFile ? mConnectionId : INVALID_CONNECTION; }
    /// Of the present file; 0 without one.
    float Progress() const { return mFile ? mFile->Progress() : 0.0F; }
    /// Where the present or last file lies when it is complete.
    const QString &Path() const { return mPath; }

private:
    static qint64 RoomOnDisk(const QString &Path);

    const QDir mFolder;
    const tRoom mRoom;
    std::unique_ptr<cIncomingFile> mFile;
    QString mPath;
    UWORD mConnectionId = INVALID_CONNECTION;
    UWORD mHandle = INVALID_HANDLE;
    int mSilentTicks = 0;
};
