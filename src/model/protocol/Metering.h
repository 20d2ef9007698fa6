#pragma once

#include "Mixer.h"

/// Publishes all meters of the unit in a few blocks, on every action tick.
namespace nMeteringSources {

inline constexpr sObject OBJECT{"Metering Sources", 9};

inline constexpr sFlagParameter PUBLISHING{0x1000};
inline constexpr sRecordParameter INPUT_BLOCK_1{0x1001};
inline constexpr sRecordParameter INPUT_BLOCK_2{0x1002};
inline constexpr sRecordParameter MIX_BLOCK{0x1003};
inline constexpr sRecordParameter MONITOR_BLOCK{0x1007};
inline constexpr sRecordParameter ECHO_CANCELLER_BLOCK{0x1008};

} // namespace nMeteringSources

/// A metering repeater takes those blocks and tells each meter as a parameter of its own: a level and its peak in
/// 1/256 dB, a gain reduction only the level and a 0. The unit has one, and so has each connected application.
namespace nMetering {

using tMeters = sIndexed<sMeterParameter>;
inline constexpr double REDUCTION_BOTTOM = -25;
inline constexpr int ANALYSER_BANDS = 31;

inline constexpr sObject OBJECT{"Metering Repeater", 1607};

/// Where the repeater takes a block of the sources.
constexpr UWORD MethodOfBlock(const sRecordParameter &Block)
{
    return UWORD(Block.mId - 1);
}

inline constexpr tMeters INPUT_POST_TRIM{{0x1008}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_POST_PEQ{{0x1048}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_POST_COMPRESSOR{{0x1088}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_POST_DELAY{{0x10C8}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_PRE_FADER{{0x1108}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_GATE_SIDE_CHAIN{{0x1148}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_COMPRESSOR_SIDE_CHAIN{{0x1188}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_GATE_REDUCTION{{0x11C8, REDUCTION_BOTTOM}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_COMPRESSOR_REDUCTION{{0x1208, REDUCTION_BOTTOM}, nMixer::MOST_INPUTS};
inline constexpr tMeters INPUT_POST_FADER{{0x1248}, nMixer::MOST_INPUTS};

inline constexpr tMeters MIX_POST_EXTERNAL_INPUT{{0x1288}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_POST_MATRIX{{0x12C8}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_POST_PEQ{{0x1308}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_POST_GEQ{{0x1348}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_POST_COMPRESSOR{{0x1388}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_POST_FADER{{0x13C8}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_POST_LIMITER{{0x1408}, nMixer::MOST_MIXES};
/// Nothing measures there.
inline constexpr tMeters MIX_POST_INSERT{{0x1448}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_COMPRESSOR_SIDE_CHAIN{{0x1488}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_COMPRESSOR_REDUCTION{{0x14C8, REDUCTION_BOTTOM}, nMixer::MOST_MIXES};
inline constexpr tMeters MIX_LIMITER_REDUCTION{{0x1508, REDUCTION_BOTTOM}, nMixer::MOST_MIXES};

inline constexpr tMeters SIGNAL_GENERATOR{{0x1548}, 8};
inline constexpr tMeters ANALYSER_LEFT{{0x1550}, ANALYSER_BANDS};
inline constexpr tMeters ANALYSER_RIGHT{{0x156F}, ANALYSER_BANDS};
/// Of each band the larger level of the two sides; a byte with the loudest band follows.
inline constexpr sListParameter<SWORD> ANALYSER{0x15CC, ANALYSER_BANDS};
inline constexpr sByteParameter LOUDEST_BAND{0x15CD};
inline constexpr sMeterParameter SILENCE{0x15D0};
inline constexpr sMeterParameter ZERO{0x15D1};
inline constexpr sMeterParameter HIGHEST{0x15D2};

/// The ballistics: see sMeteringBallistics.
inline constexpr sWordParameter ATTACK{.mId = 0x15D3, .mMin = 32939, .mMax = 43008};
inline constexpr sWordParameter DECAY{.mId = 0x15D4, .mMin = 31744, .mMax = 32743};
inline constexpr sWordParameter PEAK_HOLD{.mId = 0x15D5, .mMin = 1, .mMax = 500, .mZeroInfAtMax = true};
/// Forgets the peaks.
inline constexpr sRecordParameter PEAK_RESET{0x15D6};

/// Follows nMixer::INPUT_TOTAL.
inline constexpr sIndexed<sGainParameter> INPUT_GAIN{{0x15D7}, nMixer::MOST_INPUTS};
/// Four for each channel of the echo canceller.
inline constexpr tMeters ECHO_CANCELLER{{0x1617}, 48};

} // namespace nMetering
