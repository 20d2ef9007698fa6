#pragma once

/// While it lives, this process can't do one thing with its files, as on a full or a broken disk. Logs still grow.
class cFailingDisk {
public:
    enum eFailure { eNone, eWrite, eFlush, eReplace };

    explicit cFailingDisk(eFailure Failure);
    ~cFailingDisk();
    cFailingDisk(const cFailingDisk &) = delete;
    cFailingDisk &operator=(const cFailingDisk &) = delete;

    /// Any thread.
    static int Refusals();
};
