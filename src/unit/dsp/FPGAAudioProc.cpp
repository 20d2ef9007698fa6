/*
 * Turns coefficients, constants, biquads and flags into words for one processor, and works out
 * where the words of a channel or generator lie. The writing methods all end in SetDSPCommand of
 * the shared driver, with the object's own processor number.
 */
#include "FPGAAudioProc.h"

#include "base/Trace.h"

namespace {

constexpr ULONG COEFFICIENT_MASK = 0xFFFFFFF0;
constexpr UWORD CONSTANTS_MEMORY = 0x8000;
constexpr UWORD DIRECT_OUTPUT_TAP = 28;

} // namespace

void cFPGAAudioProc::WriteCoefficientMemory(UWORD Address, ULONG Coefficient)
{
    WriteWord(Address, Coefficient & COEFFICIENT_MASK);
}

void cFPGAAudioProc::WriteConstantsMemoryAsULONG(UWORD Address, ULONG Constant)
{
    WriteWord(UWORD(CONSTANTS_MEMORY + Address), Constant);
}

void cFPGAAudioProc::WriteOneBiquad(UWORD Address, const std::array<ULONG, 5> &Words)
{
    std::array<ULONG, 5> Command;
    for (std::size_t i = 0; i < Words.size(); ++i)
        Command[i] = Words[i] & COEFFICIENT_MASK;
    // Masking has cleared this bit in all five words, so that only b2, the first, carries the
    // mark.
    Command[0] |= 1; // begins a section
    mFDSPDriver.SetDSPCommand(mProcessor, Address, Command.data(), UBYTE(Command.size()));
}

cFPGAInputProc::cFPGAInputProc(cFDSPDriver &FDSPDriver) : cFPGAAudioProc(FDSPDriver, PROCESSOR_INPUT)
{
    for (int Channel = 0; Channel < NUMBER_OF_CHANNELS; ++Channel) {
        // Channels lie 128 words apart: the hold word of channel 1 is at 128 + 0x4A = 202. The
        // list follows the struct's members, not the addresses, which is why 0x50 comes after
        // 0x52.
        const auto At = [Base = Channel * 128](int Offset) { return UWORD(Base + Offset); };
        mCompressorAddresses[std::size_t(Channel)] = {At(0x4A), At(0x4B), At(0x4C), At(0x4D), At(0x4F), At(0x51),
                                                      At(0x52), At(0x50), At(0x53), At(0x54), At(0x57), At(0x56),
                                                      At(0x55), At(0x59), At(0x5A), At(0x5B), At(0x58)};
    }
}

void cFPGAInputProc::SetDirectOutSourcePoint(eInputChannelSourcePoint Point)
{
    ULONG Tap = 0;
    switch (Point) {
    case SOURCE_POST_PREAMP:
        Tap = 32;
        break;
    case SOURCE_POST_GATE:
        Tap = 352;
        break;
    case SOURCE_POST_INSERT_A:
        Tap = 368;
        break;
    case SOURCE_POST_PEQ:
        Tap = 912;
        break;
    case SOURCE_POST_COMPRESSOR:
        Tap = 1376;
        break;
    case SOURCE_POST_INSERT_B:
        Tap = 1392;
        break;
    case SOURCE_POST_DELAY:
        break;
    default:
        ERR_TRACE("Unknown Direct Output Source");
    }
    // One word serves the whole processor. An unknown point is traced and then written as 0, the
    // value of SOURCE_POST_DELAY.
    WriteConstantsMemoryAsULONG(DIRECT_OUTPUT_TAP, Tap);
}

void cFPGAInputProc::SetFlagMemory(UBYTE Channel, UBYTE Bit, bool On)
{
    WriteWord(UWORD(mFlags.FIRST_ADDRESS + Channel), mFlags.Set(Channel, Bit, On));
}

sSigGenParameterList cFPGAMonitorProc::GetSigGenParameterList(UBYTE Generator)
{
    // Two generators share a bank of 256 words: generator 3 begins at 256 + 96 + 16 = 368.
    const auto At = [Base = Generator / 2 * 256 + 96 + Generator % 2 * 16](int Offset) { return UWORD(Base + Offset); };
    return {At(0), At(1), At(2), At(3), At(8), At(13)};
}
