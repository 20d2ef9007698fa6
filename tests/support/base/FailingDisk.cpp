/*
 * Stands in for write, fsync and rename in the whole process, so that one kind of failure can be
 * switched on while a cFailingDisk lives. Each asks the shared atomic mode, and otherwise reaches
 * the kernel by another way than the function it replaces, which would be itself.
 */
#include "FailingDisk.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>

namespace {

std::atomic<cFailingDisk::eFailure> Present = cFailingDisk::eNone;
std::atomic<int> RefusalsSoFar = 0;

bool Refuses(cFailingDisk::eFailure Failure, int Error)
{
    if (Present != Failure)
        return false;
    ++RefusalsSoFar;
    errno = Error;
    return true;
}

/// Neither a socket or a pipe, nor a log.
bool IsOrdinaryFile(int File)
{
    struct stat Status;
    return File > STDERR_FILENO && fstat(File, &Status) == 0 && S_ISREG(Status.st_mode) &&
           (fcntl(File, F_GETFL) & O_APPEND) == 0;
}

} // namespace

cFailingDisk::cFailingDisk(eFailure Failure)
{
    // Reset here and not in the destructor, so the count can still be read afterwards.
    RefusalsSoFar = 0;
    Present = Failure;
}

cFailingDisk::~cFailingDisk()
{
    Present = eNone;
}

int cFailingDisk::Refusals()
{
    return RefusalsSoFar;
}

// They stand before those of the C library, for Qt too.

extern "C" ssize_t write(int File, const void *Data, std::size_t Size)
{
    // The mode is asked first, which spares writes the system calls of IsOrdinaryFile while no
    // write failure is on.
    if (Present == cFailingDisk::eWrite && IsOrdinaryFile(File) && Refuses(cFailingDisk::eWrite, ENOSPC))
        return -1;
    return syscall(SYS_write, File, Data, Size);
}

extern "C" int fsync(int File)
{
    return Refuses(cFailingDisk::eFlush, EIO) ? -1 : int(syscall(SYS_fsync, File));
}

extern "C" int rename(const char *Old, const char *New) noexcept
{
    return Refuses(cFailingDisk::eReplace, EIO) ? -1 : renameat(AT_FDCWD, Old, AT_FDCWD, New);
}
