#include "ArchiveManager.h"

#include "ReplaceFile.h"
#include "Trace.h"

#include <archive.h>
#include <archive_entry.h>
#include <sys/stat.h>
#include <zlib.h>

#include <QDir>
#include <QDirIterator>
#include <QTemporaryDir>

#include <array>
#include <cerrno>
#include <filesystem>
#include <memory>

namespace {

using tPiece = std::array<char, 65536>;

/// Deletes with a function of libarchive or zlib.
template <auto tFree>
struct sFree {
    template <class tHandle>
    void operator()(tHandle *Handle) const
    {
        tFree(Handle);
    }
};
using tWriter = std::unique_ptr<archive, sFree<archive_write_free>>;
using tEntry = std::unique_ptr<archive_entry, sFree<archive_entry_free>>;

// Writing

la_ssize_t WritePiece(archive *Writer, void *File, const void *Piece, std::size_t Size)
{
    ++cArchiveManager::mPieces;
    auto *Target = static_cast<QIODevice *>(File);
    if (Target->write(static_cast<const char *>(Piece), qint64(Size)) == qint64(Size))
        return la_ssize_t(Size);
    archive_set_error(Writer, EIO, "%s", qPrintable(Target->errorString()));
    return ARCHIVE_FATAL;
}

/// False when the file's content is not all there.
bool AddEntry(archive *Writer, const QString &InputPath, const QString &ArchivePath)
{
    QFile File(InputPath);
    struct stat Status;
    if (stat(QFile::encodeName(InputPath), &Status) != 0 ||
        (!S_ISDIR(Status.st_mode) && !File.open(QIODevice::ReadOnly | QIODevice::Unbuffered))) {
        ERR_TRACE("Could not open file %s", qPrintable(InputPath));
        return false;
    }

    const QFileInfo Info(InputPath);
    const tEntry Entry(archive_entry_new());
    archive_entry_copy_stat(Entry.get(), &Status);
    archive_entry_set_pathname(Entry.get(), QFile::encodeName(ArchivePath));
    // Owners travel by name, as numbers mean somebody else on another computer.
    archive_entry_set_uid(Entry.get(), 0);
    archive_entry_set_gid(Entry.get(), 0);
    archive_entry_set_uname(Entry.get(), Info.owner().toLocal8Bit());
    archive_entry_set_gname(Entry.get(), Info.group().toLocal8Bit());
    // A name that the computer's language can't spell goes byte by byte, with a warning.
    if (const int Result = archive_write_header(Writer, Entry.get()); Result < ARCHIVE_WARN) {
        ERR_TRACE("Error %d writing archive header %s", Result, archive_error_string(Writer));
        return false;
    }

    tPiece Piece;
    qint64 Left = File.isOpen() ? Status.st_size : 0;
    while (Left > 0) {
        const qint64 Size = File.read(Piece.data(), std::min(Left, qint64(Piece.size())));
        if (Size <= 0) {
            ERR_TRACE("Could not read all of file %s", qPrintable(InputPath));
            return false;
        }
        if (archive_write_data(Writer, Piece.data(), std::size_t(Size)) != Size)
            return false;
        Left -= Size;
    }
    return true;
}

QString NameArchive(const QString &File, cArchiveManager::eCompressionType Compression)
{
    const QFileInfo Info(File);
    const QString Suffix = cArchiveManager::GetCompleteSuffix(Compression);
    return Info.completeSuffix() == Suffix ? File : Info.path() + "/" + Info.baseName() + "." + Suffix;
}

// Reading

/// An archive that is read through zlib: libarchive doesn't look at the checksums of gzip files. Files of other kinds
/// pass through unchanged.
class cArchiveReader {
public:
    explicit cArchiveReader(const QString &File)
        : mFile(gzopen(QFile::encodeName(File), "rb")), mReader(archive_read_new())
    {
        archive_read_support_format_all(mReader.get());
        archive_read_support_filter_all(mReader.get());
        if (!mFile || archive_read_open(mReader.get(), this, nullptr, ReadPiece, nullptr) != ARCHIVE_OK) {
            ERR_TRACE("Could not open tar file %s", qPrintable(File));
            mReader.reset();
        }
    }

    /// Null when the file could not be opened.
    archive *Get() const { return mReader.get(); }

    /// Null at the end, and where the archive can't be read any further.
    archive_entry *NextEntry()
    {
        archive_entry *Entry = nullptr;
        const int Result = archive_read_next_header(mReader.get(), &Entry);
        mAtEnd = Result == ARCHIVE_EOF;
        // A name that the computer's language can't spell comes byte by byte, with a warning.
        if (Result < ARCHIVE_WARN)
            ERR_TRACE("Error reading header: %s", archive_error_string(mReader.get()));
        return Result >= ARCHIVE_WARN && !mAtEnd ? Entry : nullptr;
    }

    /// After the last entry: whether it was the last one, and the checksum, which lies behind it, is right.
    bool IsSound()
    {
        if (!mAtEnd || archive_format(mReader.get()) == ARCHIVE_FORMAT_EMPTY)
            return false;
        const void *Piece;
        la_ssize_t Size;
        while ((Size = ReadPiece(mReader.get(), this, &Piece)) > 0) {
        }
        return Size == 0;
    }

private:
    static la_ssize_t ReadPiece(archive *Reader, void *Client, const void **Piece)
    {
        ++cArchiveManager::mPieces;
        auto *This = static_cast<cArchiveReader *>(Client);
        *Piece = This->mPiece.data();
        const int Size = gzread(This->mFile.get(), This->mPiece.data(), unsigned(This->mPiece.size()));
        int Error = Z_OK;
        const char *Text = gzerror(This->mFile.get(), &Error);
        if (Error == Z_OK)
            return Size;
        archive_set_error(Reader, EIO, "%s", Text);
        return ARCHIVE_FATAL;
    }

    std::unique_ptr<gzFile_s, sFree<gzclose_r>> mFile;
    std::unique_ptr<archive, sFree<archive_read_free>> mReader;
    tPiece mPiece;
    bool mAtEnd = false;
};

bool CopyContent(archive *Reader, archive *Disk)
{
    const void *Piece;
    std::size_t Size;
    la_int64_t Offset;
    int Result;
    while ((Result = archive_read_data_block(Reader, &Piece, &Size, &Offset)) == ARCHIVE_OK) {
        if (archive_write_data_block(Disk, Piece, Size, Offset) < ARCHIVE_OK)
            return false;
    }
    return Result == ARCHIVE_EOF;
}

/// Nothing else is in the archives that this program makes. In another's, a link leads to whatever its maker wants.
bool IsFileOrFolder(archive_entry *Entry)
{
    const auto Type = archive_entry_filetype(Entry);
    return !archive_entry_hardlink(Entry) && (Type == AE_IFREG || Type == AE_IFDIR);
}

/// Puts the entry below the folder. False for a path that names a place of its own; those that climb out are refused
/// when they are written.
bool MoveBelow(const QByteArray &Folder, archive_entry *Entry)
{
    const char *Path = archive_entry_pathname(Entry);
    if (!Path || *Path == '/')
        return false;
    archive_entry_set_pathname(Entry, Folder + '/' + Path);
    // A folder that its owner may not change could not be moved or removed.
    if (archive_entry_filetype(Entry) == AE_IFDIR)
        archive_entry_set_perm(Entry, archive_entry_perm(Entry) | S_IRWXU);
    return true;
}

bool Unpack(const QString &ArchiveFile, const QByteArray &Folder, cArchiveManager::sExtraction &Extraction)
{
    cArchiveReader Reader(ArchiveFile);
    if (!Reader.Get())
        return false;
    const tWriter Disk(archive_write_disk_new());
    archive_write_disk_set_options(Disk.get(), ARCHIVE_EXTRACT_OWNER | ARCHIVE_EXTRACT_PERM | ARCHIVE_EXTRACT_TIME |
                                                   ARCHIVE_EXTRACT_ACL | ARCHIVE_EXTRACT_FFLAGS |
                                                   ARCHIVE_EXTRACT_SECURE_SYMLINKS | ARCHIVE_EXTRACT_SECURE_NODOTDOT);
    archive_write_disk_set_standard_lookup(Disk.get());
    while (archive_entry *Entry = Reader.NextEntry()) {
        if (!IsFileOrFolder(Entry)) {
            ++Extraction.mLeftOut;
            continue;
        }
        archive_clear_error(Disk.get());
        // An owner that can't be restored is only a warning.
        if (!MoveBelow(Folder, Entry) || archive_write_header(Disk.get(), Entry) < ARCHIVE_WARN ||
            !CopyContent(Reader.Get(), Disk.get()) || archive_write_finish_entry(Disk.get()) < ARCHIVE_WARN) {
            ERR_TRACE("Fatal error: could not extract %s", archive_entry_pathname(Entry));
            // Refused paths have no error number of the system.
            if (const int Error = archive_errno(Disk.get()); Error > 0)
                Extraction.mDiskError = qt_error_string(Error);
            return false;
        }
    }
    if (!Reader.IsSound()) {
        ERR_TRACE("Archive %s is damaged", qPrintable(ArchiveFile));
        return false;
    }
    return archive_write_close(Disk.get()) >= ARCHIVE_WARN;
}

/// Replaces files; folders that are there already keep what else they hold.
std::error_code MoveContent(const std::filesystem::path &Source, const std::filesystem::path &Target)
{
    std::error_code Error;
    for (const auto &Entry : std::filesystem::directory_iterator(Source, Error)) {
        const std::filesystem::path Place = Target / Entry.path().filename();
        std::filesystem::rename(Entry, Place, Error);
        if (Error == std::errc::directory_not_empty || Error == std::errc::file_exists)
            Error = MoveContent(Entry, Place);
        if (Error)
            break;
    }
    return Error;
}

/// What lies below a folder, but for what is hidden.
struct sTree {
    explicit sTree(const QString &Folder) : mExists(QDir(Folder).exists())
    {
        const QDir Source = QDir(Folder).absolutePath();
        if (!mExists)
            ERR_TRACE("Input directory %s does not exist", qPrintable(Source.path()));
        QDirIterator Paths(Source.path(), QDir::AllEntries | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
        while (Paths.hasNext()) {
            mInputPaths += Paths.next();
            mArchivePaths += Source.dirName() + "/" + Source.relativeFilePath(mInputPaths.last());
        }
    }

    const bool mExists;
    QStringList mInputPaths;
    QStringList mArchivePaths;
};

bool HaveSameLength(const QStringList &InputPaths, const QStringList &ArchivePaths)
{
    if (InputPaths.size() != ArchivePaths.size())
        ERR_TRACE("InputFilePathList count %d does not match ArchiveFilePathList count %d", InputPaths.size(),
                  ArchivePaths.size());
    return InputPaths.size() == ArchivePaths.size();
}

} // namespace

QString cArchiveManager::GetCompleteSuffix(eCompressionType Compression)
{
    switch (Compression) {
    case eNoCompression:
        return "tar";
    case eBzip2:
        return "tar.bz2";
    case eGzip:
        return "tar.gz";
    }
    return {};
}

bool cArchiveManager::ArchiveDirectory(const QString &Folder, const QString &ArchiveFile, eCompressionType Compression)
{
    const sTree Tree(Folder);
    if (!Tree.mExists)
        return false;
    if (!QDir().mkpath(QFileInfo(ArchiveFile).path())) {
        ERR_TRACE("Archive destination doesn't exist. Failed to created it");
        return false;
    }
    return Archive(Tree.mInputPaths, Tree.mArchivePaths, NameArchive(ArchiveFile, Compression), Compression);
}

bool cArchiveManager::ArchiveDirectory(const QString &Folder, QIODevice &ArchiveFile, eCompressionType Compression)
{
    const sTree Tree(Folder);
    return Tree.mExists && Archive(Tree.mInputPaths, Tree.mArchivePaths, ArchiveFile, Compression);
}

bool cArchiveManager::ArchiveFile(const QString &File, eCompressionType Compression)
{
    return Archive({File}, {QFileInfo(File).fileName()}, NameArchive(File, Compression), Compression);
}

bool cArchiveManager::Archive(const QStringList &InputPaths, const QStringList &ArchivePaths,
                              const QString &ArchiveFile, eCompressionType Compression)
{
    if (!HaveSameLength(InputPaths, ArchivePaths))
        return false;
    cReplacementFile File(ArchiveFile);
    const bool Complete = File.Create() && Archive(InputPaths, ArchivePaths, File, Compression);
    // An archive that lacks some files is better than none.
    if (File.isOpen() && File.Replace())
        return Complete;
    ERR_TRACE("Could not write archive %s: %s", qPrintable(ArchiveFile), qPrintable(File.errorString()));
    return false;
}

bool cArchiveManager::Archive(const QStringList &InputPaths, const QStringList &ArchivePaths, QIODevice &ArchiveFile,
                              eCompressionType Compression)
{
    if (!HaveSameLength(InputPaths, ArchivePaths))
        return false;
    const tWriter Writer(archive_write_new());
    if (Compression == eGzip)
        archive_write_add_filter_gzip(Writer.get());
    else if (Compression == eBzip2)
        archive_write_add_filter_bzip2(Writer.get());
    // Plain tar, but for names that it has no room for.
    archive_write_set_format_pax_restricted(Writer.get());
    archive_write_set_bytes_in_last_block(Writer.get(), 1);
    bool Complete = archive_write_open(Writer.get(), &ArchiveFile, nullptr, WritePiece, nullptr) == ARCHIVE_OK;
    // A file that can't be read says nothing of the others, one that can't be written does.
    for (int i = 0; i < InputPaths.size() && archive_errno(Writer.get()) != EIO; ++i)
        Complete &= AddEntry(Writer.get(), InputPaths[i], ArchivePaths[i]);
    return archive_write_close(Writer.get()) == ARCHIVE_OK && Complete;
}

bool cArchiveManager::Extract(const QString &ArchiveFile, const QString &OutputFolder, sExtraction *Extraction)
{
    sExtraction Unasked;
    sExtraction &Result = Extraction ? *Extraction : Unasked;
    // Unpacked inside the folder, then moved into place: moving takes no room on the disk.
    const bool Made = QDir().mkpath(OutputFolder);
    const QTemporaryDir Unpacked(QFileInfo(OutputFolder).canonicalFilePath() + "/.extracting-XXXXXX");
    if (!Made || !Unpacked.isValid()) {
        ERR_TRACE("Could not make output directory %s", qPrintable(OutputFolder));
        Result.mDiskError = Unpacked.errorString();
        return false;
    }
    const QByteArray Folder = QFile::encodeName(Unpacked.path());
    if (!Unpack(ArchiveFile, Folder, Result))
        return false;
    if (Unasked.mLeftOut > 0) {
        ERR_TRACE("Archive %s has more than files and folders", qPrintable(ArchiveFile));
        return false;
    }
    if (const std::error_code Error =
            MoveContent(Folder.toStdString(), QFile::encodeName(OutputFolder).toStdString())) {
        ERR_TRACE("Could not write to output directory %s: %s", qPrintable(OutputFolder), Error.message().c_str());
        Result.mDiskError = QString::fromStdString(Error.message());
        return false;
    }
    return true;
}

QStringList cArchiveManager::GetFileList(const QString &ArchiveFile)
{
    QStringList Paths;
    cArchiveReader Reader(ArchiveFile);
    while (archive_entry *Entry = Reader.Get() ? Reader.NextEntry() : nullptr)
        Paths += QFile::decodeName(archive_entry_pathname(Entry));
    return Paths;
}
