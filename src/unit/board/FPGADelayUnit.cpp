#include "FPGADelayUnit.h"

#include "base/Trace.h"

void cFPGADelayUnit::WriteDelayAmount(UWORD Channel, ULONG Samples)
{
    constexpr ULONG MAX_SAMPLES = 65535;

    if (Channel >= mNumberOfChannels)
        ERR_TRACE("ChannelNumber out of range");
    else if (Samples > MAX_SAMPLES)
        ERR_TRACE("Delay value too high");
    else
        mFDSPDriver.SetDSPCommand(PROCESSOR_DELAY, Channel, &Samples, 1);
}
