#pragma once

#include "Mixer.h"

/// Lowers what else a zone plays while one of its two priority inputs carries signal.
namespace nPriorityDucker {

inline constexpr int PRIORITIES = 2;
/// In place of a priority input: none.
inline constexpr UBYTE NO_INPUT = 255;

inline constexpr sObject OBJECT{"Multi Priority Ducker", 448};

/// By input: what it does where it is a priority input. The release is in dB a second.
inline constexpr sIndexed<sGainParameter> THRESHOLD{{.mId = 0x1000, .mMin = -42, .mMax = 18, .mDefault = -24},
                                                    nMixer::MOST_INPUTS};
inline constexpr sIndexed<sGainParameter> DEPTH{{.mId = 0x1040, .mMin = 0, .mMax = 100, .mDefault = 20},
                                                nMixer::MOST_INPUTS};
inline constexpr sIndexed<sGainParameter> RELEASE{{.mId = 0x1080, .mMin = 1, .mMax = 100, .mDefault = 10},
                                                  nMixer::MOST_INPUTS};

/// By [priority][zone]. The reduction, in 1/256 dB, is only told.
inline constexpr sGrid<sByteParameter> PRIORITY_INPUT{
    {.mId = 0x10C0, .mDefault = NO_INPUT}, PRIORITIES, nMixer::MOST_MIXES};
inline constexpr sGrid<sSignedParameter> REDUCTION{
    {.mId = 0x1140, .mMin = GainOf(-50), .mMax = 0}, PRIORITIES, nMixer::MOST_MIXES};

} // namespace nPriorityDucker
