/*
 * Cuts a file into packets and puts it together again at the other end. The outgoing side works
 * out a header with packet count and size and packs it before the first bytes. The incoming side
 * reads that header and passes the rest of the same packet to Write, which also takes the later
 * ones. Both count packets and bytes left in their common base, and the announced packet count
 * decides which packet is the last.
 */
#include "ZuNetFileTransfer.h"

#include "base/Trace.h"

#include <QFileInfo>

#include <algorithm>
#include <limits>

namespace {

struct sFileHeader {
    UWORD mHeaderLength = 0;
    UWORD mPackets = 0;
    ULONG mFileSize = 0;
    std::string mName;

    template <class tRecord, class tFields>
    static void Fields(tRecord &Record, tFields &Fields)
    {
        // The order of these fields is their order in the packet, for the sender and the receiver
        // alike.
        Fields.Field(Record.mHeaderLength);
        Fields.Field(Record.mPackets);
        Fields.Field(Record.mFileSize);
        Fields.TerminatedText(Record.mName, cZuNetFileTransfer::MAX_PACKET_LENGTH);
    }
};

bool ReadHeader(const cZuNetMessage &Message, sFileHeader &Header)
{
    const UWORD Length = Message.mLength >= sizeof(UWORD) ? Message.GetDataBufferUWORD(0) : 0;
    // The header states its own length, which must lie within the message before it bounds the
    // reading. A count of 0 packets is refused because IsFinished could never become true.
    return Length <= Message.mLength && ReadFields(Header, Message.mData.get(), Length) && Header.mPackets > 0;
}

/// The peer chooses a name, never a folder. Empty when that leaves none.
QString NameWithoutFolders(const std::string &SentName)
{
    // Without a separator find_last_of gives npos, and npos + 1 is 0, so the whole name stays.
    // "a\b/c.wav" gives "c.wav".
    const QString Name = QString::fromStdString(SentName.substr(SentName.find_last_of("/\\") + 1));
    return Name == "." || Name == ".." ? QString() : Name;
}

/// Of a name that is too long for a disk, the end before the suffix goes.
QString CutFileName(const QString &Name)
{
    constexpr std::size_t MOST_BYTES = 255;
    constexpr int LONGEST_SUFFIX = 8;
    const int Dot = Name.lastIndexOf('.');
    // The suffix counts with its dot: ".flac" is 5 long and is kept, while a dot further from the
    // end than 8 characters is part of the beginning.
    const QString Suffix = Dot >= 0 && Name.size() - Dot <= LONGEST_SUFFIX ? Name.mid(Dot) : QString();
    const std::string Beginning = Name.left(Name.size() - Suffix.size()).toStdString();
    // The limit is in UTF-8 bytes, not characters. With ".wav" as suffix, 251 bytes remain for the
    // beginning.
    return QString::fromStdString(CutText(Beginning, MOST_BYTES - Suffix.toStdString().size())) + Suffix;
}

} // namespace

std::unique_ptr<cOutgoingFile> cOutgoingFile::Open(const QString &Path, QString *Error)
{
    const auto Refuse = [&](const QString &Reason) {
        if (Error)
            *Error = Reason;
        return nullptr;
    };
    std::unique_ptr<cOutgoingFile> File(new cOutgoingFile(Path));
    if (!File->mFile.open(QIODevice::ReadOnly)) {
        ERR_TRACE("Could not open file %s", qPrintable(Path));
        return Refuse(QObject::tr("It can't be read: %1.").arg(File->mFile.errorString()));
    }
    sFileHeader Header;
    Header.mName = QFileInfo(Path).fileName().toStdString();
    const std::size_t HeaderLength = FieldsSize(Header);
    const auto Size = std::uint64_t(File->mFile.size());
    // Rounds up, with the header sharing the first packet. A header of 30 bytes and a file of
    // 99999 give 140028 / 40000, so 3 packets. An empty file still needs one.
    const std::uint64_t Packets = (Size + HeaderLength + MAX_PACKET_LENGTH - 1) / MAX_PACKET_LENGTH;
    // This limit also keeps the size within a ULONG: 65535 packets of 40000 bytes are 2621400000
    // bytes.
    if (Packets > std::numeric_limits<UWORD>::max()) {
        ERR_TRACE("File too large to be sent: %s", qPrintable(Path));
        return Refuse(QObject::tr("It is too large to be sent."));
    }
    Header.mHeaderLength = UWORD(HeaderLength);
    Header.mPackets = File->mPackets = UWORD(Packets);
    Header.mFileSize = File->mBytesLeft = ULONG(Size);
    File->mHeader.resize(int(HeaderLength));
    WriteFields(Header, File->mHeader.data(), HeaderLength);
    return File;
}

bool cOutgoingFile::PackMessage(cZuNetMessage &Message)
{
    const ULONG HeaderLength = IsHeaderNext() ? ULONG(mHeader.size()) : 0;
    const ULONG Bytes = std::min(mBytesLeft, MAX_PACKET_LENGTH - HeaderLength);
    Message.SetLength(UWORD(HeaderLength + Bytes));
    char *const Data = reinterpret_cast<char *>(Message.mData.get());
    std::copy_n(mHeader.data(), HeaderLength, Data);
    // A file that has shrunk since Open gives too few bytes and fails here. One that has grown is
    // sent only up to the announced size.
    if (mFile.read(Data + HeaderLength, Bytes) != Bytes) {
        ERR_TRACE("File read failed while packing message");
        return false;
    }
    mBytesLeft -= Bytes;
    ++mPacketsDone;
    return true;
}

std::unique_ptr<cIncomingFile> cIncomingFile::Open(const cZuNetMessage &Message, const QDir &Folder,
                                                   const QString &Prefix, const tRoom &Room)
{
    sFileHeader Header;
    if (!ReadHeader(Message, Header)) {
        ERR_TRACE("Bad file header, Length: %d, ConnectionId: %d", Message.mLength, Message.mConnectionId);
        return nullptr;
    }
    const QString Name = NameWithoutFolders(Header.mName);
    if (Name.isEmpty()) {
        ERR_TRACE("Bad file name \"%s\", ConnectionId: %d", Header.mName.c_str(), Message.mConnectionId);
        return nullptr;
    }
    // The prefix is added before the cut, so that both together keep within the limit.
    std::unique_ptr<cIncomingFile> File(new cIncomingFile(Folder.absoluteFilePath(CutFileName(Prefix + Name)), Room));
    if (!File->mFile.Create()) {
        ERR_TRACE("Could not open file %s", qPrintable(File->Path()));
        return nullptr;
    }
    // Write needs both numbers: one to ask for room, the other to know the last packet.
    File->mPackets = Header.mPackets;
    File->mBytesLeft = Header.mFileSize;
    return File->Write(Message, Header.mHeaderLength) ? std::move(File) : nullptr;
}

bool cIncomingFile::Write(const cZuNetMessage &Message, UWORD Offset)
{
    // mBytesLeft still includes this packet, so the first call asks for room for the whole file.
    if (mBytesLeft > mRoom(Path())) {
        ERR_TRACE("No room for file %s, Bytes left: %u, ConnectionId: %d", qPrintable(Path()), mBytesLeft,
                  Message.mConnectionId);
        return false;
    }
    // Bytes beyond the announced size are dropped.
    const ULONG Bytes = std::min<ULONG>(Message.mLength - Offset, mBytesLeft);
    const char *const Data = reinterpret_cast<const char *>(Message.mData.get()) + Offset;
    mBytesLeft -= Bytes;
    ++mPacketsDone;
    // Replace runs only after the last packet has been written with no byte missing. Until then an
    // older file of that name stays as it is.
    if (mFile.write(Data, Bytes) != Bytes || (IsFinished() && (mBytesLeft > 0 || !mFile.Replace()))) {
        ERR_TRACE("Could not write file %s", qPrintable(Path()));
        return false;
    }
    return true;
}
