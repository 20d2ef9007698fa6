#pragma once

#include "Object.h"

/// What the detector of a gate or a compressor listens to, and the filter in front of it.
namespace nSideChain {

inline constexpr sBlock SOURCE_OF_GATE{"Gate side chain, Input Channel ", 1, "SC Select Gate, Input Channel "};
inline constexpr sBlocks SOURCE_OF_COMPRESSOR{
    .mOfInput = {"Compressor side chain, Input Channel ", 1, "SC Select Compressor, Input Channel "},
    .mOfZone = {"Compressor side chain, Zone ", 1, "SC Select Compressor, Zone Channel "},
    .mOfWay = {"Compressor side chain, XOver Zone ", 1, nullptr}};

/// 0 for an input or 1 for a zone, then the channel's number.
inline constexpr sListParameter<UBYTE> SOURCE{.mId = 0x1000, .mCount = 2};

/// Band 0 is a high-pass, band 1 a low-pass.
inline constexpr UBYTE BANDS = 2;

/// The filter's parameters, counted from its first.
enum eFilterParameter : UWORD {
    eBypass,
    eBandPass, ///< Both bands become one narrow band-pass.
    eBandPassFrequency,
    eSettings,   ///< a record of everything
    eBandRecord, ///< one for each band
    /// Gain, frequency, width, type, kind of Q and bypass: one of each for each band.
    eBandSettings = eBandRecord + BANDS,
    eBandFrequency = eBandSettings + BANDS,
    eBandType = eBandSettings + 3 * BANDS,
    NUMBER_OF_PARAMETERS = eBandSettings + 6 * BANDS
};

/// What pages edit of a filter. A gate's filter is an object of its own, a compressor's is part of the compressor.
struct sFilter {
    UWORD mFirst;
    sFlagParameter mBypass{UWORD(mFirst + eBypass)};
    sFlagParameter mBandPass{UWORD(mFirst + eBandPass)};
    sWordParameter mBandPassFrequency{UWORD(mFirst + eBandPassFrequency), FrequencyWordOf(50), FrequencyWordOf(12000)};
    sWordParameter mHighPassFrequency{UWORD(mFirst + eBandFrequency), FrequencyWordOf(20), FrequencyWordOf(5000)};
    sWordParameter mLowPassFrequency{UWORD(mFirst + eBandFrequency + 1), FrequencyWordOf(120), FrequencyWordOf(20000)};
    /// Each an nPEQ::eParametricEqType.
    sByteParameter mHighPassType{UWORD(mFirst + eBandType)};
    sByteParameter mLowPassType{UWORD(mFirst + eBandType + 1)};
};

inline constexpr sBlock FILTER_OF_GATE{"SCF Gate, Input Channel ", NUMBER_OF_PARAMETERS};
inline constexpr sFilter GATE_FILTER{0x1000};

} // namespace nSideChain
