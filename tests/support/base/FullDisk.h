#pragma once

#include <sys/resource.h>

#include <csignal>

/// While it lives, no file of this process grows beyond that many bytes: writing fails as on a full disk.
class cFullDisk {
public:
    explicit cFullDisk(rlim_t Bytes)
    {
        getrlimit(RLIMIT_FSIZE, &mBefore);
        const rlimit Limit = {Bytes, mBefore.rlim_max};
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &Limit);
    }
    ~cFullDisk() { setrlimit(RLIMIT_FSIZE, &mBefore); }
    cFullDisk(const cFullDisk &) = delete;
    cFullDisk &operator=(const cFullDisk &) = delete;

private:
    rlimit mBefore;
};
