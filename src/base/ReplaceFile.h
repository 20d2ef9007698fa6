#pragma once

#include <QFile>

#include <functional>

/// A new file, beside the one that it replaces. It takes that one's place only when all of it is on the disk, else it
/// goes; one that a power cut has left goes with the next that is written to its folder. What lies in the program's own
/// folders can be read by its owner alone.
///
/// Nothing is buffered: a full disk is noticed by the write that fills it.
class cReplacementFile : public QFile {
public:
    /// Who loses nothing in a power cut need not wait for the disk, nor look for what an earlier one has left.
    enum eWaiting { eWaitForDisk, eDontWait };

    explicit cReplacementFile(const QString &Path, eWaiting Waiting = eWaitForDisk) : mPath(Path), mWaiting(Waiting) { }
    ~cReplacementFile() override { Drop(); }

    /// Whom it replaces.
    const QString &Path() const { return mPath; }
    /// Begins it. Its folder must be there.
    bool Create();
    /// False, also after any write that has failed, leaves the older file as it was; errorString tells why.
    bool Replace();
    /// For the user, after a failure.
    QString ErrorText() const;

protected:
    qint64 writeData(const char *Data, qint64 Size) override;

private:
    void Drop();

    QString mPath;
    eWaiting mWaiting;
    /// Written, but not yet sure to be on the disk.
    qint64 mWaitingBytes = 0;
    /// What was wrong with the first write that failed.
    QString mWriteError;
};

/// Makes that the content of the file, and its folder when it is missing. False when that fails: the file is as it was.
bool ReplaceFile(const QString &Path, const QByteArray &Content,
                 cReplacementFile::eWaiting Waiting = cReplacementFile::eWaitForDisk);
/// The same with what Write gives to the file; false from it leaves the file as it was, too.
bool ReplaceFile(const QString &Path, const std::function<bool(QIODevice &File)> &Write,
                 cReplacementFile::eWaiting Waiting = cReplacementFile::eWaitForDisk);

/// Until then a power cut, or a stick that is pulled out, can bring back what was renamed or removed there.
void FlushNames(const QString &Folder);

/// What the user calls the file, with its suffix: "Hall 1.2" has none yet.
QString CompleteFileName(const QString &File, const QString &Suffix);

/// For the user: the folder or file that takes nothing, and what the system says about it.
QString WriteErrorText(const QString &Place, const QString &Reason);
/// For the user: why the file can't be read to its end, as when its stick has been pulled out. Empty when it can.
QString ReadErrorText(const QString &Path);
