#pragma once

#include <QString>

#include <memory>

/// Keeps other processes, whichever user of the computer runs them, from what only one may write. It ends with its
/// process, however that ends.
class cFileLock {
public:
    /// Null when another process has it. Where nothing can be written there is nothing to keep others from. The file
    /// stays behind, empty.
    static std::unique_ptr<cFileLock> Take(const QString &Path);
    ~cFileLock();
    cFileLock(const cFileLock &) = delete;
    cFileLock &operator=(const cFileLock &) = delete;

private:
    explicit cFileLock(int File) : mFile(File) { }

    const int mFile;
};
