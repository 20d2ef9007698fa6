/*
 * Fills the mixing matrix, one word for each source and mix. The three setters check the source
 * and choose its column; Write checks the mix and finds the address.
 */
#include "FPGAMixer.h"

namespace {

constexpr int FIRST_ZONE = 64;
constexpr int FIRST_RETURN = 128;

} // namespace

void cFPGAMixer::SetInputMixCoefficient(UBYTE Input, UBYTE Mix, ULONG Coefficient)
{
    if (Input < mNumberOfInputs)
        Write(Mix, Input, Coefficient << 4);
}

void cFPGAMixer::SetMixMixCoefficient(UBYTE SendingZone, UBYTE Mix, ULONG Coefficient, eMixMixSendSourceIndex Source)
{
    // The source goes into the low four bits that the shift has cleared. A coefficient must fit
    // into 28 bits, or its top is lost.
    if (SendingZone < mNumberOfMixes)
        Write(Mix, FIRST_ZONE + SendingZone, (Coefficient << 4) + Source);
}

void cFPGAMixer::SetExpanderMixCoefficient(UBYTE Return, UBYTE Mix, ULONG Coefficient)
{
    if (Return < NUMBER_OF_RETURNS)
        Write(Mix, FIRST_RETURN + Return, Coefficient << 4);
}

void cFPGAMixer::Write(UBYTE Mix, int Offset, ULONG Word)
{
    if (Mix < mNumberOfMixes)
        mFDSPDriver.SetDSPCommand(PROCESSOR_MIXER, ULONG(Mix / 8 * 2048 + Mix % 8 * 256 + Offset), &Word, 1);
}
