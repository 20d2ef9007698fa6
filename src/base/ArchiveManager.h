#pragma once

#include <QStringList>

#include <atomic>

class QIODevice;

/// Packs files and folders into tar archives and unpacks them. Every failure leaves a trace.
class cArchiveManager {
public:
    enum eCompressionType { eNoCompression = 0, eBzip2 = 1, eGzip = 2 };

    /// Grows while any thread reads or writes an archive. When it stands still, the disk or share hangs.
    inline static std::atomic<unsigned> mPieces = 0;

    /// Everything below the folder but what is hidden; the entries' paths begin with the folder's own name. The archive
    /// gets the suffix of its compression, and its folder is created when it is missing.
    static bool ArchiveDirectory(const QString &Folder, const QString &ArchiveFile, eCompressionType Compression);

    /// One entry for each input path, under the archive path of the same index. False when anything is missing in the
    /// archive. When the archive can't be written, the file that was there before stays as it is.
    static bool Archive(const QStringList &InputPaths, const QStringList &ArchivePaths, const QString &ArchiveFile,
                        eCompressionType Compression);

    /// The same, to an open file.
    static bool ArchiveDirectory(const QString &Folder, QIODevice &ArchiveFile, eCompressionType Compression);
    static bool Archive(const QStringList &InputPaths, const QStringList &ArchivePaths, QIODevice &ArchiveFile,
                        eCompressionType Compression);

    /// An archive of this one file, beside it.
    static bool ArchiveFile(const QString &File, eCompressionType Compression);

    struct sExtraction {
        /// Links, pipes and whatever else is neither a file nor a folder.
        int mLeftOut = 0;
        /// Why the folder could not take what the archive holds; empty when that was not the reason.
        QString mDiskError = {};
    };
    /// Takes every kind of archive and compression. All or nothing: when the archive is damaged, has an entry that
    /// would leave the folder or doesn't fit the disk, the folder stays as it was. An archive with anything but files
    /// and folders is refused, unless the caller asks what was left out.
    static bool Extract(const QString &ArchiveFile, const QString &OutputFolder, sExtraction *Extraction = nullptr);

    /// The paths of all entries.
    static QStringList GetFileList(const QString &ArchiveFile);

    /// "tar.gz" and the like, without a dot in front.
    static QString GetCompleteSuffix(eCompressionType Compression);
};
