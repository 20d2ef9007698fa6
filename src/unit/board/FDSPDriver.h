#pragma once

#include "base/Types.h"

/// The processors of the audio FPGA.
enum eFPGAProcessors {
    PROCESSOR_MIXER = 0,
    PROCESSOR_INPUT = 1,
    PROCESSOR_MIX = 2,
    PROCESSOR_MONITOR = 3,
    PROCESSOR_DELAY = 4,
    PROCESSOR_DYNAMICS = 5,
};

/// The road of every DSP word. On a desktop it ends here; tests record what comes by.
class cFDSPDriver {
public:
    virtual ~cFDSPDriver() = default;
    /// One to five words for consecutive addresses of a processor.
    virtual void SetDSPCommand(eFPGAProcessors, ULONG /*Address*/, const ULONG * /*Words*/, UBYTE /*Count*/) { }
    virtual void ForceUpdate() { }
};
