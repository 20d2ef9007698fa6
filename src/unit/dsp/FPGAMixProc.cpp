/*
 * Works out the compressor addresses of all mixes once, at construction, and writes flag words
 * from a kept copy, so that one bit can change without the others.
 */
#include "FPGAMixProc.h"

cFPGAMixProc::cFPGAMixProc(cFDSPDriver &FDSPDriver) : cFPGAAudioProc(FDSPDriver, PROCESSOR_MIX)
{
    for (int Mix = 0; Mix < NUMBER_OF_CHANNELS; ++Mix) {
        const auto At = [Base = GetAddress(UBYTE(Mix), MIX_COMPRESSOR)](int Offset) { return UWORD(Base + Offset); };
        // In the order of the struct's members; the hold word of mix 9 is at 2304 + 195 = 2499.
        mCompressorAddresses[std::size_t(Mix)] = {At(0), At(1),  At(2),  At(3),  At(4),  At(6),  At(7),  At(5), At(8),
                                                  At(9), At(12), At(11), At(10), At(14), At(15), At(16), At(13)};
    }
}

void cFPGAMixProc::SetFlagMemory(UBYTE Word, UBYTE Bit, bool On)
{
    WriteWord(UWORD(mFlags.FIRST_ADDRESS + Word), mFlags.Set(Word, Bit, On));
}
