#pragma once

#include "Mixer.h"

/// The unit's automatic mic mixers (AMMs): 1, 2, 4 or 8, which share as many slots as the unit has inputs. Each opens
/// those of its inputs that are spoken into. Inputs of stereo pairs take no part. What the unit refuses, it answers
/// with the value that holds.
namespace nAutoMicMixer {

inline constexpr int MOST_AMMS = 8;
inline constexpr UBYTE EMPTY_SLOT = 254;
/// What an input that is shut gets, in dB.
inline constexpr double dB_SHUT = -96;

inline constexpr sObject OBJECT{"Automatic Mic Mixer", 605};

inline constexpr sByteParameter NUMBER_OF_AMMS{.mId = 0x1041, .mDefault = 1};
/// The input in each slot, as many as the unit has inputs. Each AMM in turn has an equal share. An input that enters a
/// slot is switched on; one that leaves it loses solo, chair and priority.
inline constexpr sListParameter<UBYTE> SLOTS{0x1042, nMixer::MOST_INPUTS};
/// Only told: a GAIN for each input that the unit has.
inline constexpr sListParameter<SWORD> OUTPUT_GAINS{0x1000, nMixer::MOST_INPUTS};

// For all AMMs.
/// True gates, and lowers by the number of open mics; false shares the gain.
inline constexpr sFlagParameter GATING_MODE{.mId = 0x1086, .mDefault = true};
inline constexpr sFlagParameter FOLLOW_FADER{.mId = 0x115B, .mDefault = true};
/// Of the side chain.
inline constexpr sWordParameter HIGH_PASS{
    .mId = 0x1087, .mMin = FrequencyWordOf(20), .mMax = FrequencyWordOf(5000), .mDefault = FrequencyWordOf(20)};
inline constexpr sWordParameter LOW_PASS{
    .mId = 0x1088, .mMin = FrequencyWordOf(120), .mMax = FrequencyWordOf(20000), .mDefault = FrequencyWordOf(20000)};
/// Where the inputs are listened to: 0, 3, 4 or 7. The unit only keeps it.
inline constexpr sByteParameter LISTEN_SOURCE{0x125C};

// For all AMMs, while they gate.
inline constexpr sGainParameter GATE_DEPTH{.mId = 0x1043, .mMin = -90, .mMax = -10, .mDefault = -40};
/// In ticks of the hardware.
inline constexpr sWordParameter HOLD_TIME{.mId = 0x1044, .mMin = 50, .mMax = 250, .mDefault = 150};
/// 3, 4.5 or 6 dB for each doubling of the open mics.
inline constexpr sByteParameter ATTENUATION_PER_OPEN_MIC{0x1045};
/// For the others, while a chair speaks.
inline constexpr sGainParameter CHAIR_OVERRIDE{.mId = 0x1109, .mMin = -40, .mMax = -3, .mDefault = -10};
/// A sensitivity of 1 to 10, as a code.
constexpr UWORD ChairThresholdCode(int Sensitivity)
{
    return UWORD(0x8000 + 16 * Sensitivity);
}
constexpr int ChairSensitivity(UWORD Code)
{
    return (Code - 0x8000) / 16;
}
inline constexpr sWordParameter CHAIR_THRESHOLD{
    .mId = 0x1152, .mMin = ChairThresholdCode(1), .mMax = ChairThresholdCode(10), .mDefault = ChairThresholdCode(5)};

// For each AMM.
inline constexpr sIndexed<sFlagParameter> BEST_MIC{{.mId = 0x110A, .mDefault = true}, MOST_AMMS};
inline constexpr sIndexed<sFlagParameter> BYPASS{{0x1153}, MOST_AMMS};

// For each input.
inline constexpr sIndexed<sFlagParameter> INPUT_ON{{0x1001}, nMixer::MOST_INPUTS};
/// Only an input that is on can be a chair, or the one solo of its AMM.
inline constexpr sIndexed<sFlagParameter> SOLO{{0x1089}, nMixer::MOST_INPUTS};
inline constexpr sIndexed<sFlagParameter> CHAIR{{0x10C9}, nMixer::MOST_INPUTS};
/// Added to its level while the gain is shared.
inline constexpr sIndexed<sGainParameter> PRIORITY{{.mId = 0x1046, .mMin = -15, .mMax = 15}, nMixer::MOST_INPUTS};
/// Only passed on.
inline constexpr sIndexed<sGainParameter> RELAYED{{0x1112}, nMixer::MOST_INPUTS};
/// Follow nMixer::INPUT_TOTAL and nMixer::INPUT_MUTE.
inline constexpr sIndexed<sGainParameter> FADER_GAIN{{0x119C}, nMixer::MOST_INPUTS};
inline constexpr sIndexed<sFlagParameter> MIXER_MUTE{{0x121C}, nMixer::MOST_INPUTS};
inline constexpr sIndexed<sFlagParameter> OTHER_MUTE{{0x11DC}, nMixer::MOST_INPUTS};
/// Only told: the input is muted by one of the two.
inline constexpr sIndexed<sFlagParameter> MUTED{{0x115C}, nMixer::MOST_INPUTS};

} // namespace nAutoMicMixer
