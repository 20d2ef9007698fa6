#pragma once

#include "base/ReplaceFile.h"
#include "model/layouts/ConfigRecords.h"

#include <future>

namespace CustomController {

/// One new configuration on its way into the unit. It is gathered beside the present one, and takes its place only when
/// it is whole, on the disk, and empty or a configuration. Deleting the upload before that leaves nothing of it.
class cConfigUpload {
public:
    cConfigUpload(const QString &ConfigPath, sObjectAddress Owner, UWORD LastPart);
    ~cConfigUpload();

    /// STATUS_OK when the part is written. After STATUS_SEQUENCE_ERROR the right part may still come.
    eStatusCodes Take(const sEnvelope &Envelope);
    /// Once for each tick. True when the owner has given up half-way.
    bool IsAbandoned();
    /// Every part has come. Checking and storing them goes on beside the syscall thread.
    bool IsComplete() const { return mOutcome.valid(); }
    /// Told once, some time after the last part.
    std::optional<eStatusCodes> TakeOutcome();

    /// Nobody, when its connection has ended after the last part.
    sObjectAddress mOwner;

private:
    eStatusCodes Store();

    const UWORD mLastPart;
    int mNextPart = 0;
    int mSilentTicks = 0;
    cReplacementFile mFile;
    std::future<eStatusCodes> mOutcome;
};

} // namespace CustomController
