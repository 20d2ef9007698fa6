/*
 * Maps a mix and the offset of a block to an address in the mix processor, and keeps the
 * compressor addresses and flag words of all mixes. An address from GetAddress or from a
 * compressor's list is one for the writing methods of the base class.
 */
#pragma once

#include "FPGAAudioProc.h"

/// The places of an output mix's blocks, as offsets from its base.
enum eMixProcOffset : UWORD {
    MIX_EXTERNAL_INPUT_TRIM = 0,
    MIX_INSERT_RETURN = 1,
    MIX_INSERT_BYPASS = 2,
    MIX_PARAMETRIC_EQ = 3,
    // 140 words, up to 182: room for 28 biquads of five words.
    MIX_GRAPHIC_EQ = 43,
    MIX_GRAPHIC_EQ_DRY = 183,
    MIX_GRAPHIC_EQ_WET = 184,
    MIX_COMPRESSOR_SIDE_CHAIN = 185,
    MIX_COMPRESSOR = 195,
    MIX_INSERT_SEND = 212,
    MIX_DIRECT_OUT = 213,
    MIX_LIMITER_THRESHOLD = 214,
    MIX_LIMITER_ATTACK = 215,
    MIX_LIMITER_RELEASE = 216,
    MIX_LIMITER_BYPASS = 217,
};

/// The processor of all output mixes.
class cFPGAMixProc : public cFPGAAudioProc {
public:
    static constexpr int NUMBER_OF_CHANNELS = 64;
    /// Bits of a channel's flag word.
    static constexpr UBYTE COMPRESSOR_SIDE_CHAIN_STEREO_FLAG = 0;
    static constexpr UBYTE COMPRESSOR_SIDE_CHAIN_SELF_KEYED_FLAG = 1;

    explicit cFPGAMixProc(cFDSPDriver &FDSPDriver);

    // Mixes lie 256 words apart, so mix 9 begins at 2048 + 256 = 2304. Mix 63 ends below 0x4000,
    // where the flag words begin.
    static UWORD GetAddress(UBYTE Mix, eMixProcOffset Offset) { return UWORD(Mix / 8 * 2048 + Mix % 8 * 256 + Offset); }
    const sCompressorParamAddressList *GetCompressorParamAddressList(UBYTE Mix) const
    {
        return &mCompressorAddresses[Mix];
    }
    static UWORD GetListenPointPtr(UBYTE Listen) { return UWORD(22 + Listen); }
    static UWORD GetListenUnitPtr(UBYTE Listen) { return UWORD(26 + Listen); }
    void SetMixDirectOutCoefficient(UBYTE Mix, ULONG Coefficient)
    {
        WriteCoefficientMemory(GetAddress(Mix, MIX_DIRECT_OUT), Coefficient);
    }
    void SetFlagMemory(UBYTE Word, UBYTE Bit, bool On) override;
    void ForceUpdate() { mFDSPDriver.ForceUpdate(); }

private:
    std::array<sCompressorParamAddressList, NUMBER_OF_CHANNELS> mCompressorAddresses;
    cFlagMemory<NUMBER_OF_CHANNELS> mFlags;
};
