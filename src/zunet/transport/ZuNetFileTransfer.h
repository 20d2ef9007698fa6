#pragma once

#include "base/ReplaceFile.h"
#include "zunet/objects/ZuNetMessage.h"

#include <QDir>

#include <functional>

/// One file on its way from an object to another, packet by packet: a message each, and an answer before the next one.
/// The first packet begins with the file's name and size. An empty message ends the transfer early.
class cZuNetFileTransfer {
public:
    static constexpr UWORD MAX_PACKET_LENGTH = 40000;
    /// Ticks (35 s) without a word from the other side, after which both give up.
    static constexpr int TIME_LIMIT = 1750;

    /// 0 to 1.
    float Progress() const { return mPackets == 0 ? 0.0F : float(mPacketsDone) / float(mPackets); }
    /// The last packet is packed or written.
    bool IsFinished() const { return mPackets != 0 && mPacketsDone == mPackets; }

protected:
    cZuNetFileTransfer() = default;
    ~cZuNetFileTransfer() = default;

    UWORD mPackets = 0;
    UWORD mPacketsDone = 0;
    ULONG mBytesLeft = 0;
};

class cOutgoingFile : public cZuNetFileTransfer {
public:
    /// Null, with a trace and a sentence for the user, for a file that can't be read or is too large to be sent.
    static std::unique_ptr<cOutgoingFile> Open(const QString &Path, QString *Error = nullptr);

    bool IsHeaderNext() const { return mPacketsDone == 0; }
    /// Makes the next packet the message's data. False, with a trace, when the file can't be read any more.
    bool PackMessage(cZuNetMessage &Message);

private:
    explicit cOutgoingFile(const QString &Path) : mFile(Path) { }

    QFile mFile;
    QByteArray mHeader;
};

/// Appears in its folder, in place of an older one, when all of it is there.
class cIncomingFile : public cZuNetFileTransfer {
public:
    /// How many bytes more may arrive at a path. Asked with each packet: others write to the same disk.
    using tRoom = std::function<qint64(const QString &Path)>;

    /// Takes the first packet. The file gets the sender's name behind the prefix. Null, with a trace, for a packet that
    /// is no header, for a file that announces more than there is room for, and for one that can't be written.
    static std::unique_ptr<cIncomingFile> Open(const cZuNetMessage &Message, const QDir &Folder, const QString &Prefix,
                                               const tRoom &Room);

    QString Path() const { return mFile.Path(); }
    /// Takes the next packet. False, with a trace, when the rest has no room any more, when the file can't be written
    /// or has ended too early: give it up.
    bool UnpackMessage(const cZuNetMessage &Message) { return Write(Message, 0); }

private:
    cIncomingFile(const QString &Path, const tRoom &Room) : mFile(Path), mRoom(Room) { }

    bool Write(const cZuNetMessage &Message, UWORD Offset);

    cReplacementFile mFile;
    const tRoom mRoom;
};
