#pragma once

#include "MessagingCoreTest.h"

#include "base/NonVolatileStorageManager.h"
#include "unit/dsp/FPGAAudioProc.h"

#include <QTemporaryDir>

/// One command as the DSP would get it.
struct sDSPCommand {
    eFPGAProcessors mProcessor;
    ULONG mAddress;
    std::vector<ULONG> mWords;

    bool operator==(const sDSPCommand &) const = default;
};

/// Keeps what the unit writes to the DSP.
class cRecordingFDSPDriver : public cFDSPDriver {
public:
    void SetDSPCommand(eFPGAProcessors Processor, ULONG Address, const ULONG *Words, UBYTE Count) override;

    /// The single words written since the last call, as (address, word).
    std::vector<std::pair<ULONG, ULONG>> TakeWords();

    std::vector<sDSPCommand> mCommands;
};

/// What unit objects stand on: a messaging core, stored memory that survives Restart, and a DSP that remembers.
class cUnitTest : public cMessagingCoreTest {
protected:
    cUnitTest();

    /// The next storage begins anew with what the last one held.
    void ReopenStorage();

    QTemporaryDir mFolder;
    std::unique_ptr<cNonVolatileStorageManager> mStorage;
    cRecordingFDSPDriver mFDSPDriver;
};
