#pragma once

#include "CompressorParamAddressList.h"

#include "model/protocol/DirectOutput.h"
#include "unit/board/FDSPDriver.h"

#include <array>

/// One processor of the audio FPGA: every DSP word of the unit's blocks leaves through here.
class cFPGAAudioProc {
public:
    /// Unity gain of a coefficient.
    static constexpr ULONG UNITY = 0x10000000;

    cFPGAAudioProc(cFDSPDriver &FDSPDriver, eFPGAProcessors Processor) : mFDSPDriver(FDSPDriver), mProcessor(Processor)
    {
    }
    virtual ~cFPGAAudioProc() = default;

    /// The word's low four bits are not the coefficient's.
    void WriteCoefficientMemory(UWORD Address, ULONG Coefficient);
    /// Constants have a memory of their own.
    void WriteConstantsMemoryAsULONG(UWORD Address, ULONG Constant);
    /// Words in the DSP's order: b2, b1, b0, a2, a1.
    void WriteOneBiquad(UWORD Address, const std::array<ULONG, 5> &Words);
    /// A word as it is.
    void WriteWord(UWORD Address, ULONG Word) { mFDSPDriver.SetDSPCommand(mProcessor, Address, &Word, 1); }
    /// Switches one bit of a flag word.
    virtual void SetFlagMemory(UBYTE, UBYTE, bool) { }

protected:
    cFDSPDriver &mFDSPDriver;
    const eFPGAProcessors mProcessor;
};

/// Flag words as last written, since the DSP takes only whole words.
template <std::size_t tWords>
class cFlagMemory {
public:
    ULONG Set(UBYTE Word, UBYTE Bit, bool On)
    {
        const ULONG Mask = 1u << Bit;
        mWords[Word] = On ? mWords[Word] | Mask : mWords[Word] & ~Mask;
        return mWords[Word];
    }

    static constexpr UWORD FIRST_ADDRESS = 0x4000;

private:
    std::array<ULONG, tWords> mWords{};
};

/// The places of an input channel's blocks, as offsets from its base.
enum eInputProcOffset : UWORD {
    INPUT_STEREO_IMAGE_OWN = 0,
    INPUT_STEREO_IMAGE_PARTNER = 1,
    INPUT_MIC_MIXER_OUTPUT = 2,
    INPUT_TRIM = 3,
    INPUT_GATE_SIDE_CHAIN = 4,
    INPUT_GATE = 0,
    INPUT_INSERT_A_RETURN = 22,
    INPUT_INSERT_A_BYPASS = 23,
    INPUT_PARAMETRIC_EQ = 24,
    INPUT_COMPRESSOR_SIDE_CHAIN = 64,
    INPUT_MIC_MIXER_INPUT = 78,
    INPUT_INSERT_B_RETURN = 92,
    INPUT_INSERT_B_BYPASS = 93,
    INPUT_INSERT_A_SEND = 94,
    INPUT_INSERT_B_SEND = 95,
    INPUT_DIRECT_OUTPUT = 96,
};

class cFPGAInputProc : public cFPGAAudioProc {
public:
    static constexpr int NUMBER_OF_CHANNELS = 64;

    explicit cFPGAInputProc(cFDSPDriver &FDSPDriver);

    static UWORD GetAddress(UBYTE Channel, eInputProcOffset Offset) { return UWORD(Channel * 128 + Offset); }
    const sCompressorParamAddressList *GetCompressorParamAddressList(UBYTE Channel) const
    {
        return &mCompressorAddresses[Channel];
    }
    static UWORD GetListenPointPtr(UBYTE Listen) { return UWORD(24 + Listen); }
    static UWORD GetListenUnitPtr(UBYTE Listen) { return UWORD(26 + Listen); }
    void SetDirectOutSourcePoint(eInputChannelSourcePoint Point);
    void SetFlagMemory(UBYTE Channel, UBYTE Bit, bool On) override;

private:
    std::array<sCompressorParamAddressList, NUMBER_OF_CHANNELS> mCompressorAddresses;
    cFlagMemory<NUMBER_OF_CHANNELS> mFlags;
};

/// Where a signal generator's words lie.
struct sSigGenParameterList {
    UWORD mOscillatorCoefficient;
    UWORD mStartValue;
    UWORD mSineGain;
    UWORD mFirstFilter;
    UWORD mSecondFilter;
    UWORD mNoiseGain;
};

class cFPGAMonitorProc : public cFPGAAudioProc {
public:
    explicit cFPGAMonitorProc(cFDSPDriver &FDSPDriver) : cFPGAAudioProc(FDSPDriver, PROCESSOR_MONITOR) { }

    static UWORD GetRTABandCoefBaseAddress(UBYTE Bank, UBYTE Band) { return UWORD(Bank * 256 + Band * 5 + 14); }
    void SetMonitorPFLUtilityCoef(UBYTE Bank, UBYTE Offset, ULONG Coefficient)
    {
        WriteCoefficientMemory(UWORD(Bank * 256 + Offset), Coefficient);
    }
    static sSigGenParameterList GetSigGenParameterList(UBYTE Generator);
};

/// The dynamics processor. Its words lie with the channels whose gates and compressors use them.
class cFPGADynProc : public cFPGAAudioProc {
public:
    explicit cFPGADynProc(cFDSPDriver &FDSPDriver) : cFPGAAudioProc(FDSPDriver, PROCESSOR_DYNAMICS) { }
};
